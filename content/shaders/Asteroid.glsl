// Rocks before the map, tinted by the clouds around them.
value float _Softness = 0;
value float _SmoothReconstruction = 0;
value float _PaletteBlend = 0;
value vec4 _PaletteColor = 1, 1, 1, 1;

vec4 Surface() {
    vec2 x = dFdx(uv) * _Softness, y = dFdy(uv) * _Softness;
    vec4 rock = Texel(uv);
    if (_Softness > 0.0) {
        rock = rock * 0.28 + (Texel(uv + x) + Texel(uv - x) + Texel(uv + y) + Texel(uv - y)) * 0.18;
        if (_SmoothReconstruction > 0.5) {
            rock = rock * 0.5 + (Texel(uv + x + y) + Texel(uv - x - y) + Texel(uv + x - y) + Texel(uv - x + y)) * 0.125;
        }
    }
    float light = dot(rock.rgb, vec3(0.299, 0.587, 0.114));
    rock.rgb = mix(rock.rgb, light * 1.5 * _PaletteColor.rgb, _PaletteBlend * 0.7);
    return rock * Smooth(color);
}
