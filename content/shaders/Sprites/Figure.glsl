// Enemies. A flash leaves their ink and their glowing eyes alone: whoever is hit again and again can still be seen
// winding up.
vec4 Surface() { return Texel(uv) * Smooth(color); }

float Cover(vec4 colour) {
    vec3 full = colour.rgb / max(colour.a, 0.01);
    float light = dot(full, vec3(0.299, 0.587, 0.114));
    float ink = 1.0 - smoothstep(0.14, 0.3, light);
    float eye = smoothstep(0.5, 0.62, full.r - full.g);
    return 1.0 - max(ink, eye);
}
