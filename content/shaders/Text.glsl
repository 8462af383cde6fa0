// Letters from distance fields, sharp at every size. Widths are parts of the font size, up to 0.13.
value vec4 _OutlineColor = 0.14, 0.1, 0.24, 1;
value float _Outline = 0;
value vec4 _ShadowColor = 0, 0, 0, 0;
value vec2 _Shadow = 0, -0.05;

#ifndef VERTEX
const float PageSize = 1024.0, Em = 56.0, Spread = 8.0;

// How much of this pixel lies within `grow` around the letter.
float Covered(vec2 at, float grow, float texels) {
    float distance = (Texel(at).a * 255.0 - 128.0) / 127.0 * Spread;
    return clamp((distance + grow * Em) / texels + 0.5, 0.0, 1.0);
}

vec4 Surface() {
    vec2 across = vec2(length(vec2(dFdx(uv.x), dFdy(uv.x))), length(vec2(dFdx(uv.y), dFdy(uv.y))));
    float texels = max((across.x + across.y) * 0.5 * PageSize, 0.0001);
    vec4 c = Smooth(color) * Covered(uv, 0.0, texels);
    if (_Outline > 0.0) c += Smooth(vec4(_OutlineColor.rgb, _OutlineColor.a * color.a)) * Covered(uv, _Outline, texels) * (1.0 - c.a);
    if (_ShadowColor.a > 0.0) {
        vec2 moved = uv - _Shadow * Em / PageSize;
        c += Smooth(vec4(_ShadowColor.rgb, _ShadowColor.a * color.a)) * Covered(moved, _Outline, texels) * (1.0 - c.a);
    }
    return c;
}
#endif
