// A cloud in space on a square: dark edges, a coloured body, bright cores.
value vec4 _ShadowColor = 0.06, 0.03, 0.12, 0.45;
value vec4 _BodyColor = 0.35, 0.2, 0.55, 1;
value vec4 _CoreColor = 0.75, 0.45, 0.88, 1;
value float _Opacity = 1;
value float _Softness = 1;

vec4 Surface() {
    vec2 at = uv - 0.5, drift = vec2(time * 0.0012, 0.0);
    // Each cloud shows another piece of the pattern.
    vec2 piece = floor(world.xy / 60.0) * 0.37 + at * 0.42;
    vec2 bent = texture(clouds, piece * 0.7 + drift).rg - 0.5;
    vec4 pattern = texture(clouds, piece + bent * 0.22 - drift);
    float far = length(at) * 2.0;
    float room = smoothstep(1.0, 0.25, far + (pattern.b - 0.5) * 0.7);
    float edge = 0.10 + 0.12 * _Softness;
    float body = smoothstep(0.46 - edge, 0.46 + edge, pattern.r) * room;
    float core = smoothstep(0.56 - edge * 0.7, 0.56 + edge, pattern.g * 0.7 + pattern.r * 0.3) * room * body;
    vec3 tone = mix(_ShadowColor.rgb, _BodyColor.rgb, smoothstep(0.0, 0.7, body));
    tone = mix(tone, _CoreColor.rgb, core);
    float cover = (body * 0.75 + room * 0.2 * _ShadowColor.a) * _Opacity;
    return Smooth(vec4(tone, cover) * color);
}
