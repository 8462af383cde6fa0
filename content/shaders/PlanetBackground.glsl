// Distant ground, cities and mountains. Near ones have the sky's colour, far ones take the light of the horizon, and a
// rim of it runs along each ridge. Corner colours shade. For ground, extra is what its layer shades and the depth below the
// ridge (less than 0), and uv its place in the layer.
value vec4 _PlanetTint = 1, 1, 1, 1;
value float _TintStrength = 1;
value vec4 _SkyTint = 1, 1, 1, 1;
value float _SkyTintStrength = 0;            // 0: mere fog, no light
value vec4 _HorizonColor = 1, 0.7, 0.6, 1;
value vec4 _PatchColor = 0.9, 0.5, 0.7, 1;
value vec4 _FogColor = 0.5, 0.4, 0.6, 1;
value float _FogAmount = 0;
value float _Brightness = 1;
value float _WindowBrightness = 1;
value float _TerrainEdgeWidth = 0;
value float _Softness = 0;
value float _Shadow = 0;                     // how dark it stands before the hills behind it

// Banks of cloud in the depth, one before the other: 1 along their upper edges, 0 where the next one begins.
float Banks(vec2 at) {
    const float High = 10.0, Wide = 7.0;
    float most = 0.0;
    for (float row = 0.0; row < 2.0; ++row) {
        float bank = floor(at.y / High) + row, x = at.x / Wide + bank * 0.37, top = 0.0;
        for (float k = -1.0; k < 2.0; ++k) {
            float puff = floor(x) + k, size = 0.55 + 0.4 * fract(sin(puff * 12.99 + bank * 78.23) * 437.58), away = (x - puff - 0.5) / size;
            top = max(top, sqrt(max(1.0 - away * away, 0.0)) * size * Wide * 0.6);
        }
        float below = bank * High + High * 0.5 + top - at.y;
        most = max(most, smoothstep(0.0, 0.12, below) * max(1.0 - below / High, 0.0));
    }
    return most;
}

// What evening light makes of it; shade: how bright it is drawn.
vec3 Evening(float shade) {
    float away = smoothstep(0.05, 1.0, _FogAmount);
    if (_TerrainEdgeWidth > 0.0) away *= 0.25;   // the ridge beyond is paler
    vec3 near = max(mix(vec3(dot(_SkyTint.rgb, vec3(0.333))), _SkyTint.rgb, 1.4), 0.0);
    near *= vec3(0.64, 0.52, 0.6) / max(max(near.r, near.g), max(near.b, 0.01));
    vec3 far = mix(_HorizonColor.rgb, _PatchColor.rgb, 0.25) * 0.82;
    vec3 tone = mix(near, far, 0.14 + 0.86 * away * (0.5 + 0.32 * shade));
    tone *= mix(1.0, shade, _TerrainEdgeWidth > 0.0 ? 0.42 : 0.15);   // strata are seen also in the nearest hills
    tone *= mix(0.74, 1.0, smoothstep(0.1, 0.6, away));   // each row of hills stands out before the next
    if (_TerrainEdgeWidth > 0.0) {
        float pixel = fwidth(extra.y);
        tone = mix(tone, _HorizonColor.rgb, (0.32 + 0.25 * away) * smoothstep(-0.22 - pixel, -0.22 + pixel, extra.y));
    }
    tone = mix(tone, mix(near * 0.72, far * 0.62, away), _Shadow);
    tone = max(mix(vec3(dot(tone, vec3(0.3, 0.59, 0.11))), tone, 1.15), 0.0);   // between two hues lies grey
    tone = mix(tone, near * 0.5, smoothstep(14.0, 70.0, -extra.y) * 0.9);   // the depth is dark
    if (_TerrainEdgeWidth > 0.0 && extra.y < -9.0) tone = mix(tone, _HorizonColor.rgb, 0.3 * smoothstep(9.0, 18.0, -extra.y) * Banks(uv));
    return tone;
}

vec4 Surface() {
    vec2 x = dFdx(uv) * _Softness, y = dFdy(uv) * _Softness;
    vec4 c = Texel(uv);
    if (_Softness > 0.0) c = c * 0.28 + (Texel(uv + x) + Texel(uv - x) + Texel(uv + y) + Texel(uv - y)) * 0.18;
    float cover = c.a * color.a;
    vec3 tone = c.a > 0.0 ? c.rgb / c.a : vec3(0.0);
    float window = 0.0;
#ifdef PACKED_CITY
    // Lit windows are the brightest parts of a building.
    window = smoothstep(0.84, 0.95, min(tone.r, tone.g));
#endif
    vec3 lit = tone;
    tone *= color.rgb * _Brightness;
    float shade = dot(tone, vec3(0.333));
    if (_TerrainEdgeWidth > 0.0) shade = mix(extra.x, shade, 0.3);   // slopes would leave upright streaks
    tone *= mix(vec3(1.0), _PlanetTint.rgb, _TintStrength);
    tone = mix(mix(tone, _FogColor.rgb, _FogAmount), Evening(shade), clamp(_SkyTintStrength * 1.25, 0.0, 1.0));
    tone = mix(tone, lit * _WindowBrightness, window * (1.0 - _FogAmount * 0.6));
    if (_TerrainEdgeWidth > 0.0) cover *= smoothstep(0.0, min(_TerrainEdgeWidth, 1.5 * fwidth(extra.y)), -extra.y);
    return Smooth(vec4(tone, cover));
}
