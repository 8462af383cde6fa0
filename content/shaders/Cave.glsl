// The wall of a cave. It is dark and plain, so that whoever stands before it is seen; what shines on it keeps its light.
value vec4 _Lamp = 0, 0, 0, 0;   // as for Ground
value vec4 _EveningColor = 1, 0.7, 0.55, 1;   // of the light that falls into its mouths
value sampler2D _Depths;         // as for Ground
value vec4 _DepthsPlace = 0, 0, 0, 0;

// x: ground stands there; y: how much of the sky shows there.
vec2 There(ivec2 cell) {
    vec4 there = texelFetch(_Depths, clamp(cell, ivec2(0), textureSize(_Depths, 0) - 1), 0);
    return vec2(step(0.5, there.g), 1.0 - max(there.g, there.b));
}

// x: how much evening light falls in here; y: how much of the wall is seen. It has no edge towards the sky.
vec2 Mouth(vec2 at) {
    if (_DepthsPlace.z == 0.0) return vec2(0.0, 1.0);
    vec2 place = (at - _DepthsPlace.xy) * _DepthsPlace.z, part = fract(place), away = min(part, 1.0 - part);
    ivec2 cell = ivec2(floor(place)), next = 2 * ivec2(step(0.5, part)) - 1;
    vec2 own = There(cell);
    if (own.y == 1.0) return vec2(0.0);   // the last pixels of a tile beside it
    if (own.x < 0.5 && texelFetch(_Depths, clamp(cell, ivec2(0), textureSize(_Depths, 0) - 1), 0).g > 0.2) return vec2(0.5 * part.y * part.y, 1.0);   // a plank lies over it
    vec2 aside = There(cell + ivec2(next.x, 0)), above = There(cell + ivec2(0, next.y));
    float inside = min(mix(0.5, away.x, aside.y), mix(0.5, away.y, above.y));   // cells from the sky
    if (own.x > 0.5) return vec2(0.0, step(0.15, inside));
    if (aside.x * above.x < 0.5) inside = min(inside, mix(0.5, length(away), There(cell + next).y));
    return vec2(0.35 * smoothstep(0.5, 0.0, inside), (1.0 - own.y) * smoothstep(0.0, 0.5, inside));
}

// Less than 0: darker, more than 0: lighter than the wall, which lies in blocks as the ground does, with a dark spot here and there.
float Blocks(vec2 at) {
    vec2 block = floor(at), place = at - block, corner = max(abs(place - 0.5) - 0.275, 0.0);
    float own = fract(sin(dot(block, vec2(12.99, 78.23))) * 437.58);
    float spot = own < 0.25 ? smoothstep(1.12, 0.88, length((place - vec2(0.3 + 0.4 * fract(own * 57.3), 0.3 + 0.4 * fract(own * 913.7))) / vec2(0.105, 0.075))) : 0.0;
    return mix(0.2 * smoothstep(0.2, 0.165, length(corner)), -0.3, spot);
}

vec4 Surface() {
    vec4 c = Texel(uv);
    vec3 plain = c.rgb / max(c.a, 0.01);
    vec3 tone = plain * 0.82;   // far darker than any soil
    float shines = smoothstep(0.5, 0.62, max(plain.r, plain.b)), line = smoothstep(0.2, 0.28, plain.b);
    float seen = smoothstep(0.09, 0.03, fwidth(world.x)) * line * (1.0 - shines);   // not from afar
    tone *= mix(min(color.rgb * 1.25, 1.0), vec3(1.0), shines) * (1.0 + seen * Blocks(world.xy));
    float lamp = _Lamp.z * max(1.0 - length(world.xy - _Lamp.xy) / 6.0, 0.0);
    tone = mix(tone, mix(vec3(0.6, 0.24, 0.36), vec3(1.0, 0.74, 0.38), lamp), 0.85 * lamp * lamp * line);
    vec2 mouth = Mouth(world.xy);
    tone = mix(tone, _EveningColor.rgb, mouth.x);
    return Smooth(vec4(tone, c.a * color.a * mouth.y));
}
