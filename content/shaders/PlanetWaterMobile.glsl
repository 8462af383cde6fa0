// Planet water. uv: the local x, and the depth below the moving surface.
value vec4 _Shallow = 0.08, 0.7, 0.8, 0.28;
value vec4 _Deep = 0.015, 0.12, 0.27, 0.6;
value vec4 _Surface = 0.45, 1, 1, 0.9;
value float _Thickness = 0.09;

vec4 Surface() {
    float x = uv.x, depth = uv.y, soft = max(fwidth(depth), 0.0001);
    vec4 water = mix(_Shallow, _Deep, 1.0 - exp(-depth * 0.16));
    // Light from above: slanting bands that drift and fade with depth.
    float slant = x - depth * 0.45;
    float bands = texture(clouds, vec2(slant * 0.045 + time * 0.008, time * 0.012)).r;
    water.rgb += _Surface.rgb * 0.22 * smoothstep(0.5, 0.62, bands) * exp(-depth * 0.22);
    // A second line under the surface, thick and thin, like a drawn wave.
    float under = _Thickness * 3.2 + 0.09 * sin(x * 1.1 + time * 1.3) + 0.05 * sin(x * 2.3 - time);
    float gap = texture(clouds, vec2(x * 0.04 - time * 0.01, 0.37)).g;
    float thin = _Thickness * 0.9 * smoothstep(0.42, 0.58, gap);
    float second = smoothstep(thin + soft, thin - soft, abs(depth - under)) * step(0.004, thin);
    water = mix(water, vec4(_Surface.rgb, _Surface.a * 0.7), second * 0.6);
    float top = smoothstep(_Thickness + soft, _Thickness - soft, depth);
    water = mix(water, _Surface, top);
    return Smooth(water * color);
}
