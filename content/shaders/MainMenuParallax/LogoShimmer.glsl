// A gleam that runs over the letters every few seconds; the dark around them stays dark.
value float _Every = 6;        // s
value float _Width = 0.10;     // part of the picture
value float _Strength = 0.65;

vec4 Surface() {
    vec4 pixel = Texel(uv) * Smooth(color);
    float front = mod(time, _Every) * 1.5 - 0.3;
    float gleam = smoothstep(_Width, 0.0, abs(extra.x + extra.y * 0.25 - front)) * _Strength;
    float light = smoothstep(0.3, 0.7, max(pixel.r, pixel.g));
    return vec4(mix(pixel.rgb, vec3(pixel.a), gleam * light), pixel.a);
}
