// Shows only what glows in a picture: its reds and oranges.
vec4 Surface() {
    vec4 texel = Texel(uv);
    vec3 plain = texel.rgb / max(texel.a, 0.01);
    return texel * smoothstep(0.35, 0.5, plain.r - plain.g) * smoothstep(0.4, 0.6, plain.r - plain.b) * Smooth(color);
}
