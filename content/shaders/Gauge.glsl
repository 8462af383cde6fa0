// A picture that fills from below.
value float _FillAmount = 1;
value vec4 _FillTint = 0.3, 0.95, 1, 1;
value vec4 _EmptyTint = 0.12, 0.28, 0.32, 0.7;

vec4 Surface() {
    float soft = max(fwidth(extra.y), 0.0001);
    float level = _FillAmount + 0.012 * sin(extra.x * 14.0 + time * 3.0) * step(0.01, _FillAmount) * step(_FillAmount, 0.99);
    float full = smoothstep(level + soft, level - soft, extra.y);
    vec4 tint = mix(_EmptyTint, _FillTint, full);
    tint.rgb += 0.25 * full * smoothstep(level - 0.05 - soft, level - 0.05 + soft, extra.y);
    return Texel(uv) * Smooth(tint * color);
}
