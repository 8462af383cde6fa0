// The wall of a cave. In it, wherever they are in the world, open larger hollows than its cells, one behind the other: the
// farther, the more of the air's colour. What shines on the wall keeps its light.
value vec4 _AirColor = 0.4, 0.3, 0.62, 1;
value vec4 _Lamp = 0, 0, 0, 0;   // as for Ground
value vec4 _EveningColor = 1, 0.7, 0.55, 1;   // of the light that falls into its mouths
value sampler2D _Depths;         // as for Ground
value vec4 _DepthsPlace = 0, 0, 0, 0;

bool Sky(ivec2 cell) {
    vec4 there = texelFetch(_Depths, clamp(cell, ivec2(0), textureSize(_Depths, 0) - 1), 0);
    return there.g + there.b < 0.5;
}

// x: how much evening light falls in here; y: 0 where the wall would stand out beyond a cliff.
vec2 Mouth(vec2 at) {
    if (_DepthsPlace.z == 0.0) return vec2(0.0, 1.0);
    vec2 place = (at - _DepthsPlace.xy) * _DepthsPlace.z, part = fract(place);
    ivec2 own = ivec2(floor(place));
    float left = Sky(own - ivec2(1, 0)) ? part.x : 1.0, right = Sky(own + ivec2(1, 0)) ? 1.0 - part.x : 1.0;
    float above = Sky(own + ivec2(0, 1)) ? 1.0 - part.y : 1.0, aside = min(left, right);
    bool ground = texelFetch(_Depths, clamp(own, ivec2(0), textureSize(_Depths, 0) - 1), 0).g > 0.5;
    if (ground) return vec2(0.0, step(0.15, aside));
    float light = max(1.0 - min(above, aside) / 0.6, 0.0);
    return vec2(0.85 * light * light, 1.0);
}

// How much of a hollow is at this place of the wall; stalactites hang into it, stones stand in it.
float Hollow(vec2 at, float narrower) {
    const vec2 Apart = vec2(15.0, 9.5);
    float row = floor(at.y / Apart.y);
    at.x += row * 6.3;
    vec2 cell = vec2(floor(at.x / Apart.x), row), place = at - (cell + 0.5) * Apart;
    float own = fract(sin(dot(cell, vec2(12.99, 78.23))) * 437.58);
    vec2 size = Apart * (vec2(0.36, 0.33) + vec2(0.14, 0.12) * own) * narrower;
    place -= vec2(own - 0.5, 0.5 - own) * 1.5;
    float across = place.x / size.x, arch = sqrt(max(1.0 - across * across, 0.0)) * size.y;
    float tooth = abs(fract(place.x * 0.36 + own * 5.0) - 0.5) * 2.0, stone = abs(fract(place.x * 0.23 + own * 3.0) - 0.5) * 2.0;
    float roof = arch - pow(tooth, 2.5) * 2.6 * narrower, floor = -arch * 0.62 + pow(stone, 3.0) * 0.9 * narrower;
    return smoothstep(0.0, 0.07, min(roof - place.y, place.y - floor));
}

// Less than 0: darker, more than 0: lighter than the wall, which lies in blocks as the ground does, with a dark spot here and there.
float Blocks(vec2 at) {
    vec2 block = floor(at), place = at - block, corner = max(abs(place - 0.5) - 0.275, 0.0);
    float own = fract(sin(dot(block, vec2(12.99, 78.23))) * 437.58);
    float spot = own < 0.55 ? smoothstep(1.12, 0.88, length((place - vec2(0.3 + 0.4 * fract(own * 57.3), 0.3 + 0.4 * fract(own * 913.7))) / vec2(0.117, 0.083))) : 0.0;
    return mix(0.2 * smoothstep(0.2, 0.165, length(corner)), -0.3, spot);
}

vec4 Surface() {
    vec4 c = Texel(uv);
    vec3 plain = c.rgb / max(c.a, 0.01);
    vec3 tone = plain * 0.72;   // far darker than any soil
    float shines = smoothstep(0.5, 0.62, max(plain.r, plain.b)), line = smoothstep(0.2, 0.28, plain.b);
    float air = (1.0 - shines) * line * (0.15 * Hollow(world.xy, 1.0) + 0.17 * Hollow(world.xy, 0.66));
    float seen = smoothstep(0.09, 0.03, fwidth(world.x)) * line * (1.0 - shines);   // not from afar
    tone = mix(tone * mix(min(color.rgb * 1.25, 1.0), vec3(1.0), shines) * (1.0 + seen * Blocks(world.xy)), _AirColor.rgb, air);
    float lamp = _Lamp.z * max(1.0 - length(world.xy - _Lamp.xy) / 6.0, 0.0);
    tone = mix(tone, tone + vec3(0.5, 0.34, 0.1), lamp * lamp * line);
    vec2 mouth = Mouth(world.xy);
    return Smooth(vec4(mix(tone, _EveningColor.rgb, mouth.x), c.a * color.a * mouth.y));
}
