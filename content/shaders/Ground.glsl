// Earth, drawn in pink above and violet below, in the colours of the planet's scheme. It lies in blocks of one unit with
// small stones in them, and turns dark far below the surface. Its outlines keep their ink.
value vec4 _SoilColor = 0.65, 0.38, 0.55, 0;       // near the surface, in full light; alpha: how much of it
value vec4 _DeepSoilColor = 0.48, 0.29, 0.56, 0;
value vec4 _Lamp = 0, 0, 0, 0;                     // of the captain: its place in the world, and how bright it is
value vec4 _FlashColor = 1, 0.84, 0.5, 1;          // of a cell that was struck
value sampler2D _Depths;                           // a pixel a cell: red: how far below the surface, up to 15 cells; green: ground stands there, a little less: rock, less than half: a plank lies over a shaft; blue: a wall behind it
value sampler2D _Levels;                           // a pixel a column: how high the land around it is; red: cells from the lowest row, green: parts of one
value vec4 _DepthsPlace = 0, 0, 0, 0;              // their lower left corner, and 1 / the size of a cell; 0: none

// The card's own filter would leave steps.
float Depth(vec2 at) {
    vec2 place = (at - _DepthsPlace.xy) * _DepthsPlace.z - 0.5;
    ivec2 last = textureSize(_Depths, 0) - 1, low = clamp(ivec2(floor(place)), ivec2(0), last), high = min(low + 1, last);
    vec2 part = smoothstep(0.0, 1.0, fract(place));
    float lower = mix(texelFetch(_Depths, low, 0).r, texelFetch(_Depths, ivec2(high.x, low.y), 0).r, part.x);
    float upper = mix(texelFetch(_Depths, ivec2(low.x, high.y), 0).r, texelFetch(_Depths, high, 0).r, part.x);
    return 15.0 * mix(lower, upper, part.y);
}

// Cells below the land around.
float BelowTheLand(vec2 at) {
    vec2 place = (at - _DepthsPlace.xy) * _DepthsPlace.z;
    int last = textureSize(_Levels, 0).x - 1, column = clamp(int(floor(place.x - 0.5)), 0, last);
    vec2 level = mix(texelFetch(_Levels, ivec2(column, 0), 0).rg, texelFetch(_Levels, ivec2(min(column + 1, last), 0), 0).rg, smoothstep(0.0, 1.0, fract(place.x - 0.5)));
    return dot(level, vec2(255.0, 1.0)) + 1.0 - place.y;
}

// Cells from here to the edge of the next hole, whose corners are as round as its outline. Far from any: 1.
float ToTheHole(vec2 at) {
    const float Round = 0.147;
    vec2 place = (at - _DepthsPlace.xy) * _DepthsPlace.z, corner = floor(place + 0.5), from = abs(place - corner);
    ivec2 last = textureSize(_Depths, 0) - 1, own = ivec2(floor(place)), next = 2 * ivec2(corner) - 1 - own;
    bool aside = texelFetch(_Depths, clamp(ivec2(next.x, own.y), ivec2(0), last), 0).g < 0.5;
    bool above = texelFetch(_Depths, clamp(ivec2(own.x, next.y), ivec2(0), last), 0).g < 0.5;
    bool beyond = texelFetch(_Depths, clamp(next, ivec2(0), last), 0).g < 0.5;
    if (texelFetch(_Depths, clamp(own, ivec2(0), last), 0).g < 0.5) return 1.0;   // a terrace behind the ground
    if (aside && above) return Round - length(max(Round - from, 0.0));
    if (aside) return beyond ? from.x : length(vec2(from.x + Round, max(Round - from.y, 0.0))) - Round;
    if (above) return beyond ? from.y : length(vec2(max(Round - from.x, 0.0), from.y + Round)) - Round;
    return beyond ? length(from + Round) - Round : 1.0;
}

float Spot(vec2 at, vec2 size) { return smoothstep(1.12, 0.88, length(at / size)); }

// Less than 0: darker, more than 0: lighter than the soil. Each block has stones, pebbles or two short strokes.
float Blocks(vec2 at) {
    vec2 block = floor(at), place = at - block;
    float own = fract(sin(dot(block, vec2(12.99, 78.23))) * 437.58), other = fract(own * 57.3), third = fract(own * 913.7);
    vec2 corner = max(abs(place - 0.5) - 0.275, 0.0);
    float tone = 0.065 * smoothstep(0.2, 0.165, length(corner));
    place -= vec2(0.3 + 0.4 * other, 0.3 + 0.4 * third);
    if (own < 0.26) return tone - 0.26 * max(Spot(place, vec2(0.085, 0.068)), Spot(place - vec2(0.22, -0.1), vec2(0.057, 0.05)));
    if (own < 0.42) return mix(mix(tone, -0.28, Spot(place, vec2(0.135, 0.1))), 0.26, Spot(place - vec2(-0.017, 0.025), vec2(0.1, 0.067)));
    if (own > 0.7) return tone;
    vec2 upper = vec2(max(abs(place.x) - 0.085, 0.0), place.y), lower = vec2(max(abs(place.x - 0.11) - 0.075, 0.0), place.y + 0.15);
    return tone - 0.27 * smoothstep(0.045, 0.03, min(length(upper), length(lower)));
}

// 0: a hole, 1: earth, 2: rock, 3: the sky.
int Kind(ivec2 cell) {
    vec2 kind = texelFetch(_Depths, clamp(cell, ivec2(0), textureSize(_Depths, 0) - 1), 0).rg;
    return kind.y > 0.97 ? 1 : kind.y > 0.5 ? 2 : kind.x > 0.0 ? 0 : 3;
}

// The nearer edge, with a corner as round as that between them. xy: where it lies, z: how far.
vec3 Rounded(vec3 one, vec3 other, float round) {
    float part = clamp(0.5 + 0.5 * (other.z - one.z) / round, 0.0, 1.0);
    return mix(other, one, part) - vec3(0.0, 0.0, round * part * (1.0 - part));
}

vec2 StoneIn(ivec2 cell) {
    float own = fract(sin(dot(vec2(cell), vec2(12.99, 78.23))) * 437.58);
    return vec2(cell) + 0.5 + 0.34 * (vec2(own, fract(own * 57.3)) - 0.5) + vec2((cell.y & 1) == 0 ? 0.16 : -0.16, 0.0);
}

// Rock is earth full of large round stones, one a cell. rgb: its tone, alpha: how much of it is seen.
vec4 Stones(vec2 at) {
    vec2 place = (at - _DepthsPlace.xy) * _DepthsPlace.z, stone;
    ivec2 cell = ivec2(floor(place));
    float soft = max(fwidth(place.x), 0.008);
    if (Kind(cell) != 2) return vec4(0.0);
    int kinds[9];
    float nearest = 9.0;
    for (int i = 0; i < 9; ++i) {
        ivec2 other = cell + ivec2(i % 3, i / 3) - 1;
        kinds[i] = Kind(other);
        float away = distance(place, StoneIn(other));
        if (kinds[i] != 2 || away > nearest) continue;
        nearest = away;
        stone = StoneIn(other);
    }
    float inset = 0.1 + 0.06 * sin(place.x * 3.7 + place.y * 1.9) + 0.05 * sin(place.y * 5.3 - place.x * 1.7);
    vec3 gap = vec3(0.0, 0.0, 1.0), rim = gap, border = gap;
    for (int i = 0; i < 9; ++i) {
        vec2 side = vec2(i % 3, i / 3) - 1.0, way = StoneIn(cell + ivec2(side)) - stone;
        if (kinds[i] != 2) {
            float away = length(max(side * (vec2(cell) + 0.5 + 0.5 * side - place), 0.0));
            bool turf = kinds[i] == 3 && side.y > 0.0 && kinds[7] != 2;   // some earth lies between moss and stones, but not below the next one
            if (kinds[i] == 1 || turf) border = Rounded(border, vec3(normalize(side), away - inset - (turf ? 0.07 : 0.0)), 0.34);
            else rim = Rounded(rim, vec3(normalize(side), away), 0.2);
        } else if (dot(way, way) > 0.0001) {
            gap = Rounded(gap, vec3(normalize(way), dot(stone + 0.5 * way - place, normalize(way))), 0.14);
        }
    }
    vec3 edge = Rounded(gap, Rounded(rim, border, 0.2), 0.2);
    float light = dot(edge.xy, vec2(-0.6, 0.8)), whole = smoothstep(0.02, 0.02 + soft, edge.z);
    vec3 tone = vec3(0.82, 0.82, 1.0);
    tone *= mix(1.0, 1.3, smoothstep(0.0, soft, 0.02 + 0.06 * light - edge.z) * step(0.0, light));
    tone *= mix(1.0, 0.82, smoothstep(0.0, soft, 0.02 - 0.1 * light - edge.z) * step(light, 0.0));
    return vec4(mix(vec3(0.4, 0.38, 0.56), tone, whole), max(whole, smoothstep(0.0, soft, border.z)));
}

vec4 Surface() {
    vec4 c = Texel(uv);
    vec3 plain = c.rgb / max(c.a, 0.01);
    float light = dot(plain, vec3(0.3, 0.59, 0.11)), ink = smoothstep(0.23, 0.16, light);
    float high = smoothstep(0.92, 1.02, plain.r / max(plain.b, 0.01));
    vec4 soil = mix(_DeepSoilColor, _SoilColor, high);
    float wave = 0.1 * (abs(sin(world.x * 0.9 + sin(world.x * 0.37))) + abs(sin(world.y * 0.8 + sin(world.y * 0.43))));
    vec4 stones = vec4(0.0);
    if (_DepthsPlace.z > 0.0) {   // it lies in layers
        float below = BelowTheLand(world.xy) + 0.7 * wave;
        soil = mix(_SoilColor, mix(_SoilColor, _DeepSoilColor, 0.45) * vec4(0.92, 0.88, 1.0, 1.0), smoothstep(0.99, 1.01, below));
        soil = mix(soil, _DeepSoilColor * vec4(0.84, 0.84, 0.94, 1.0), smoothstep(2.29, 2.31, below));
        float deeper = max(below - 5.0, 0.0) / 3.4;   // then one layer after the other, each second one lighter
        soil.rgb *= mix(vec3(1.0), mod(floor(deeper), 2.0) < 0.5 ? vec3(0.87, 0.89, 0.95) : vec3(1.12, 1.0, 1.1), smoothstep(0.0, 0.006, deeper));
        stones = Stones(world.xy);
        vec3 grey = mix(vec3(0.82, 0.81, 0.9), vec3(0.72, 0.71, 0.84), smoothstep(-1.5, 3.0, below));   // lighter than any soil, and grey
        soil.rgb = mix(soil.rgb, mix(grey, _DeepSoilColor.rgb, 0.12) * stones.rgb, stones.a);
    }
    plain = mix(plain, min(soil.rgb * light / mix(0.38, 0.48, high), 1.0), soil.a * (1.0 - ink));

    float earth = soil.a * (1.0 - ink);
    if (_DepthsPlace.z > 0.0) {
        float depth = Depth(world.xy) + wave;
        plain *= 1.0 - 0.045 * earth * (1.0 - 0.6 * stones.a) * clamp(depth - 1.0, 0.0, 8.0);
        plain = mix(plain, vec3(0.14, 0.1, 0.24), 0.22 * smoothstep(0.096, 0.088, ToTheHole(world.xy)));
    }
    float seen = smoothstep(0.09, 0.03, fwidth(world.x)) * step(0.9, soil.a);   // not from afar, nor on rock
    if (earth * seen > 0.0) plain *= 1.0 + earth * seen * (1.0 - stones.a) * Blocks(world.xy);

    float lamp = _Lamp.z * max(1.0 - length(world.xy - _Lamp.xy) / 6.0, 0.0);
    plain = mix(plain, vec3(1.0, 0.8, 0.42), 0.8 * lamp * lamp * (1.0 - ink));

    // A cell that was struck comes darker: in its middle a light shines instead, and nothing is seen of its border.
    float whole = max(max(color.r, color.g), max(color.b, 0.01));
    vec2 middle = 2.0 * extra - 1.0;
    plain = mix(plain * color.rgb / whole, _FlashColor.rgb, (1.0 - whole) * (1.0 - ink) * smoothstep(1.0, 0.0, dot(middle, middle)));
    return Smooth(vec4(plain, c.a * color.a));
}
