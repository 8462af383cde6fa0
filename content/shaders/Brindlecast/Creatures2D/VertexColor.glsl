// The colours of the mesh's corners.
