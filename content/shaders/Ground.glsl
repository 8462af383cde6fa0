// Earth: pockets of lighter and darker soil, larger than its cells, lie wherever they are in the world.
vec4 Surface() {
    vec4 c = Texel(uv) * Smooth(color);
    vec2 at = world.xy + 0.9 * sin(world.yx * vec2(0.83, 0.47));
    float layer = sin(at.y * 0.61 + sin(at.x * 0.17) * 2.0) + sin(at.x * 0.29 + at.y * 0.11);
    float shade = 0.09 * smoothstep(0.55, 0.62, layer) - 0.09 * smoothstep(0.62, 0.69, -layer);
    return vec4(c.rgb * (1.0 + shade), c.a);
}
