// Distant ground, cities and mountains, which sink into the sky. Corner colours shade; extra.y is the depth below the
// ridge (less than 0), for ground.
value vec4 _PlanetTint = 1, 1, 1, 1;
value float _TintStrength = 1;
value vec4 _SkyTint = 1, 1, 1, 1;
value float _SkyTintStrength = 0;
value vec4 _FogColor = 0.5, 0.4, 0.6, 1;
value float _FogAmount = 0;
value float _Brightness = 1;
value float _WindowBrightness = 1;
value float _TerrainEdgeWidth = 0;
value float _Softness = 0;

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
    tone *= color.rgb * _Brightness * mix(vec3(1.0), _PlanetTint.rgb, _TintStrength);
    tone = mix(tone, dot(tone, vec3(0.333)) * 2.0 * _SkyTint.rgb, _SkyTintStrength * 0.85);
    tone = mix(tone, _FogColor.rgb, _FogAmount);
    tone = mix(tone, lit * _WindowBrightness, window * (1.0 - _FogAmount * 0.6));
    if (_TerrainEdgeWidth > 0.0) cover *= smoothstep(0.0, _TerrainEdgeWidth, -extra.y);
    return Smooth(vec4(tone, cover));
}
