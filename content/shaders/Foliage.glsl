// Moss and leaves, drawn in teal, in the colour of the planet's scheme. Trunks, flowers and lines keep theirs.
value vec4 _LeafColor = 0.31, 0.73, 0.68, 0;   // of moss in full light; alpha: how much of it

vec4 Surface() {
    vec4 c = Texel(uv);
    vec3 plain = c.rgb / max(c.a, 0.01);
    float leaf = smoothstep(0.08, 0.2, min(plain.g, plain.b) - plain.r) * _LeafColor.a;
    vec3 dyed = _LeafColor.rgb * plain.g / 0.725;
    return vec4(mix(c.rgb, min(dyed, 1.0) * c.a, leaf), c.a) * Smooth(color);
}
