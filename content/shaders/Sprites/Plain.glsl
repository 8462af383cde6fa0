// Texture times colour, as everything is drawn that has no shader of its own.
