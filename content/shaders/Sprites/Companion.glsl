// The crew on trips, and all that is theirs. In a fight they fade into the dusk, lines and all, and flash less.
value vec4 _Dusk = 0, 0, 0, 0;   // its colour; alpha: how deep they are in it

vec4 Surface() {
    vec4 own = Texel(uv) * Smooth(color);
    return vec4(mix(own.rgb, _Dusk.rgb * own.a, _Dusk.a), own.a);
}

float Cover(vec4 colour) { return 1.0 - _Dusk.a; }
