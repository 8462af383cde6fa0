// The hull, darker towards its keel.
value vec4 _HullYRange = 0, 1, 0, 0;         // lowest and highest y in the world
value float _HullShadeStrength = 0;          // 0: as drawn, 1: all of it

vec4 Surface() {
    float high = clamp((world.y - _HullYRange.x) / max(_HullYRange.y - _HullYRange.x, 0.001), 0.0, 1.0);
    vec4 c = Texel(uv) * Smooth(color);
    c.rgb *= mix(1.0, mix(0.88, 1.02, smoothstep(0.0, 1.0, high)), _HullShadeStrength);
    return c;
}
