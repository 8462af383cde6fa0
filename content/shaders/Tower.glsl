// A building in any colour, whose lit windows keep their own: they are the brightest parts of the picture.
vec4 Surface() {
    vec4 c = Texel(uv);
    float window = smoothstep(0.84, 0.95, min(c.r, c.g) / max(c.a, 0.01));
    return c * mix(Smooth(color), vec4(color.a), window);
}
