// Earth, drawn in pink above and violet below, in the colours of the planet's scheme. Pockets of lighter and darker soil,
// larger than its cells, lie wherever they are in the world.
value vec4 _SoilColor = 0.65, 0.38, 0.55, 0;       // near the surface, in full light; alpha: how much of it
value vec4 _DeepSoilColor = 0.48, 0.29, 0.56, 0;

vec4 Surface() {
    vec4 c = Texel(uv);
    vec3 plain = c.rgb / max(c.a, 0.01);
    float high = smoothstep(0.48, 0.6, plain.r), bright = dot(plain, vec3(0.3, 0.59, 0.11)) / mix(0.38, 0.48, high);
    vec4 soil = mix(_DeepSoilColor, _SoilColor, high);
    c = vec4(mix(c.rgb, min(soil.rgb * bright, 1.0) * c.a, soil.a), c.a) * Smooth(color);
    vec2 at = world.xy + 0.9 * sin(world.yx * vec2(0.83, 0.47));
    float layer = sin(at.y * 0.61 + sin(at.x * 0.17) * 2.0) + sin(at.x * 0.29 + at.y * 0.11);
    float shade = 0.09 * smoothstep(0.55, 0.62, layer) - 0.09 * smoothstep(0.62, 0.69, -layer);
    return vec4(c.rgb * (1.0 + shade), c.a);
}
