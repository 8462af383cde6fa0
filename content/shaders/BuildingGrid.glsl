// Lines of a building grid over a sprite.
value vec4 _GridSize = 10, 10, 0, 0;         // cells across and up

vec4 Surface() {
    vec2 at = extra * _GridSize.xy, wide = max(fwidth(at), 0.0001);
    vec2 near = abs(fract(at - 0.5) - 0.5) / wide;
    float line = 1.0 - clamp(min(near.x, near.y) - 0.75, 0.0, 1.0);
    return Smooth(vec4(color.rgb, color.a * mix(0.08, 0.6, line)));
}
