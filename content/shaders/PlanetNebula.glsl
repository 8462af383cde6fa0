// A glowing cloud in space on a square: thick parts shine more than they cover.
value vec4 _ShadowColor = 0.06, 0.03, 0.12, 0.45;
value vec4 _BodyColor = 0.35, 0.2, 0.55, 1;
value vec4 _CoreColor = 0.75, 0.45, 0.88, 1;
value float _Opacity = 1;
value float _Brightness = 1;
value float _Softness = 1;                   // 0: curdled, 5: mere mist
value vec4 _Place = 0, 0, 0, 0;              // x, y: where in the pattern this cloud lies

// How thick the mist is, 0 to 1.
float Thick(vec2 p, vec2 bend) {
    float d = texture(clouds, p + bend).r * 0.7 + texture(clouds, p * 2.7 + bend * 2.2).g * 0.3;
    return clamp((d - 0.47) * 3.4 / (1.0 + 0.25 * _Softness) + 0.5, 0.0, 1.0);
}

vec4 Surface() {
    vec2 at = uv - 0.5, p = at * 0.5 + _Place.xy;
    vec4 broad = texture(clouds, p * 0.7);
    vec2 bend = (broad.ba - 0.5) * 0.5;
    float thick = Thick(p, bend), lit = thick - Thick(p + vec2(-0.02, 0.02), bend);
    // It thins out to nothing before the square ends.
    float room = smoothstep(1.0, 0.15, length(at) * 2.0 + (broad.r - 0.5) * 0.5);
    thick *= room;
    vec3 tone = mix(_ShadowColor.rgb, _BodyColor.rgb, smoothstep(0.05, 0.65, thick));
    tone = mix(tone, _CoreColor.rgb, clamp(smoothstep(0.55, 1.0, thick) * 0.7 + max(lit, 0.0) * 1.6 * room, 0.0, 1.0));
    vec4 c = Smooth(vec4(tone * _Brightness, thick * _Opacity) * color);
    c.a *= 0.75;
    return c;
}
