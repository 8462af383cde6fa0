// A ray of light along a line: a white core in its colour, with a soft edge, that runs away from where it starts.
value vec4 _Ray = 1, 0.35, 0.18, 1;

vec4 Surface() {
    float away = abs(extra.y * 2.0 - 1.0);
    float runs = 0.05 * sin(extra.x * 70.0 - time * 40.0) + 0.03 * sin(extra.x * 31.0 - time * 57.0);
    float core = 1.0 - smoothstep(0.2 + runs, 0.32 + runs, away);
    float ray = 1.0 - smoothstep(0.46 + runs, 0.56 + runs, away);
    float halo = (1.0 - away) * (1.0 - away) * 0.7;
    vec3 light = mix(_Ray.rgb, vec3(1.0, 0.97, 0.86), core);
    return Smooth(vec4(light, max(ray, halo)) * color);
}
