// Planet water. uv: the local x, and the depth below the moving surface.
value vec4 _Shallow = 0.08, 0.7, 0.8, 0.28;
value vec4 _Deep = 0.015, 0.12, 0.27, 0.6;
value vec4 _Surface = 0.45, 1, 1, 0.9;
value float _Thickness = 0.09;
// Holes that fill: left, right, how high the water stands in it, top.
value vec4 _Hole1 = 0, 0, 0, 0;
value vec4 _Hole2 = 0, 0, 0, 0;
value vec4 _Hole3 = 0, 0, 0, 0;
value vec4 _Hole4 = 0, 0, 0, 0;
value vec4 _Hole5 = 0, 0, 0, 0;
value vec4 _Hole6 = 0, 0, 0, 0;

float Above(vec4 hole) {
    bool inside = world.x > hole.x && world.x < hole.y && world.y > hole.z && world.y < hole.w;
    return inside ? world.y - hole.z : 0.0;
}

// Short strokes of light that lie on the water, in rows that drift apart.
float Glints(float x, float depth, float soft) {
    float row = floor(depth / 0.42), along = x * 0.31 + 0.37 * row + time * (0.03 + 0.012 * row), own = fract(sin(floor(along) * 12.99 + row * 78.23) * 437.58);
    float size = 0.14 + 0.3 * own, away = max(abs(fract(along) - 0.5) - size * 0.5, 0.0) / 0.31;
    float stroke = smoothstep(0.05 + soft, 0.05 - soft, length(vec2(away, fract(depth / 0.42) * 0.42 - 0.21)));
    return stroke * step(0.45, own) * step(0.5, row) * smoothstep(4.5, 1.0, row);
}

vec4 Surface() {
    float dry = max(max(max(Above(_Hole1), Above(_Hole2)), max(Above(_Hole3), Above(_Hole4))), max(Above(_Hole5), Above(_Hole6)));
    if (dry > 0.12) return vec4(0.0);
    float x = uv.x, depth = uv.y, soft = max(fwidth(depth), 0.0001);
    vec4 water = mix(_Shallow, _Deep, 1.0 - exp(-depth * 0.16));
    water.a = 1.0 - pow(1.0 - water.a, 3.0);   // what lies beyond is hardly seen
    // It darkens in steps, each with a wavy border.
    float wave = 0.12 * sin(x * 0.9 + time * 0.5) + 0.07 * sin(x * 2.1 - time * 0.7);
    water.rgb += _Surface.rgb * (0.2 * smoothstep(0.75 + soft, 0.75 - soft, depth + wave) + 0.08 * smoothstep(2.2 + soft, 2.2 - soft, depth - 1.6 * wave));
    // Light from above: slanting bands that drift and fade with depth.
    float slant = x - depth * 0.45;
    float bands = texture(clouds, vec2(slant * 0.045 + time * 0.008, time * 0.012)).r;
    water.rgb += _Surface.rgb * 0.22 * smoothstep(0.5, 0.62, bands) * exp(-depth * 0.22);
    water.rgb = mix(water.rgb, vec3(0.86, 1.0, 1.0), 0.55 * Glints(x, depth, soft));
    // Foam: a line with lobes below it.
    float lobe = abs(sin(x * 1.7 + 0.6 * sin(x * 0.6) + time * 0.25));
    float top = smoothstep(soft, -soft, depth - _Thickness * (1.0 + 1.7 * lobe));
    water = mix(water, vec4(mix(_Surface.rgb, vec3(1.0), 0.6), max(_Surface.a, 0.95)), top);
    if (dry > 0.0) water = vec4(mix(_Surface.rgb, vec3(1.0), 0.6), 0.95);
    return Smooth(water * color);
}
