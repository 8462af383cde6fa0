// Cloth on a pole. Corner colours: red is the distance from the pole, green the height in the cloth; 0 stays put.
value vec4 _Wave = 0.05, 4.5, 5.5, 0.25;     // height, speed, frequency, flutter
value vec4 _Response = 0, 0, 0.0075, 0;      // phase, bend, wind
value vec4 _Motion = 1, 1, 0, 0;             // direction at the pole and at the tail, lift, fold
value vec4 _Tint = 1, 1, 1, 1;

#ifdef VERTEX
vec3 Place(vec3 position) {
    float far = cornerColor.r;
    if (far <= 0.0) return position;
    float length = position.x, beat = far * _Wave.z - time * _Wave.y + _Response.x;
    // The cloth follows a direction that turns from the pole to the tail.
    float along = _Motion.x * far + (_Motion.y - _Motion.x) * far * far * 0.5;
    float lift = (_Motion.z + _Response.y) * far * far + _Motion.w * sin(far * 3.14159) * (cornerColor.g - 0.5);
    float wave = sin(beat) * _Wave.x * far * 3.0 + sin(beat * 2.3 + cornerColor.g * 2.0) * _Wave.x * _Wave.w * far * 4.0;
    position.x = length / far * along + cos(beat + 1.0) * _Response.z * far * 4.0;
    position.y += (lift + wave) * length / far;
    extra = vec2(cos(beat) * far, 1.0);      // the slope shades the folds
    return position;
}
#else
vec4 Surface() {
    vec4 cloth = Texel(uv);
    float shade = 1.0 + extra.x * 0.16;
    vec3 tint = mix(vec3(1.0), _Tint.rgb * shade, extra.y);
    return vec4(cloth.rgb * tint, cloth.a) * mix(1.0, _Tint.a, extra.y);
}
#endif
