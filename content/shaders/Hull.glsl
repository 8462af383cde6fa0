// The hull, darker towards its keel. Where no other room lies beside a plate its corner is rounder.
value vec4 _HullYRange = 0, 1, 0, 0;         // lowest and highest y in the world
value float _HullShadeStrength = 0;          // 0: as drawn, 1: all of it
value vec4 _HullPlate = 0, 0, 0, 0;          // left, bottom, right and top of the plate in the world
value vec4 _HullRound = 0, 0, 0, 0;          // radii: upper left, upper right, lower right, lower left; 0: as drawn

float Round() {
    vec2 low = world.xy - _HullPlate.xy, high = _HullPlate.zw - world.xy;
    vec2 sides = high.x < low.x ? _HullRound.yz : _HullRound.xw;
    float radius = high.y < low.y ? sides.x : sides.y;
    vec2 beyond = max(vec2(radius) - min(low, high), 0.0);
    float pixel = max(length(dFdx(world.xy)), 0.0001);
    return radius > 0.0 && min(beyond.x, beyond.y) > 0.0 ? clamp((radius - length(beyond)) / pixel + 0.5, 0.0, 1.0) : 1.0;
}

vec4 Surface() {
    float high = clamp((world.y - _HullYRange.x) / max(_HullYRange.y - _HullYRange.x, 0.001), 0.0, 1.0);
    vec4 c = Texel(uv) * Smooth(color) * Round();
    c.rgb *= mix(1.0, mix(0.88, 1.02, smoothstep(0.0, 1.0, high)), _HullShadeStrength);
    return c;
}
