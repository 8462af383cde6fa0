// Earth, drawn in pink above and violet below, in the colours of the planet's scheme. Strata of several tones, larger than
// its cells, run through it wherever they are in the world. Its outlines keep their ink.
value vec4 _SoilColor = 0.65, 0.38, 0.55, 0;       // near the surface, in full light; alpha: how much of it
value vec4 _DeepSoilColor = 0.48, 0.29, 0.56, 0;
value vec4 _Lamp = 0, 0, 0, 0;                     // of the captain: its place in the world, and how bright it is

vec4 Surface() {
    vec4 c = Texel(uv);
    vec3 plain = c.rgb / max(c.a, 0.01);
    float light = dot(plain, vec3(0.3, 0.59, 0.11)), ink = smoothstep(0.23, 0.16, light);
    float high = smoothstep(0.92, 1.02, plain.r / max(plain.b, 0.01));
    vec4 soil = mix(_DeepSoilColor, _SoilColor, high);
    plain = mix(plain, min(soil.rgb * light / mix(0.38, 0.48, high), 1.0), soil.a * (1.0 - ink));

    float lamp = _Lamp.z * max(1.0 - length(world.xy - _Lamp.xy) / 7.0, 0.0);
    plain = mix(plain, vec3(1.0, 0.78, 0.45), 0.5 * lamp * lamp * (1.0 - ink));

    // A cell that was struck comes darker: in its middle it lights up instead, and nothing is seen of its border.
    float whole = max(max(color.r, color.g), max(color.b, 0.01)), struck = 1.0 - whole;
    vec2 middle = 2.0 * extra - 1.0;
    vec3 tint = color.rgb / whole * (1.0 + 0.6 * struck * smoothstep(1.0, 0.0, dot(middle, middle)));

    vec2 at = world.xy + vec2(0.0, 1.1 * sin(world.x * 0.23) + 0.5 * sin(world.x * 0.61 + 1.7) + 1.6 * sin(world.x * 0.071));
    float stratum = at.y * 0.21, number = floor(stratum), place = fract(stratum);
    float tone = 0.17 * (fract(number * 0.618) - 0.5) + 0.07 * smoothstep(0.9, 0.93, place);   // a light seam closes each
    return Smooth(vec4(plain * tint * (1.0 + tone * soil.a * (1.0 - ink)), c.a * color.a));
}
