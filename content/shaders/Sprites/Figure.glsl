// Figures. On his crew lies a golden lamp, which tints what is white: only the captain is white. Enemies who aren't near him stand in
// the dusk, unless they strike (`OthersStepBack`). A flash leaves ink and glowing eyes alone: whoever is hit again and again can still
// be seen winding up.
value vec4 _Lamp = 1, 1, 1, 0;   // its colour; alpha: how strong it is
value vec4 _Dusk = 0, 0, 0, 0;   // its colour; alpha: how deep it is
value vec4 _Him = 0, 0, -2, -1;  // where the captain is; how far from him the dusk begins, and is full. At first it is everywhere
value float _Shown = 0;          // 1: who is drawn isn't in it
value float _Alive = 0;          // 1: in the dusk he only loses light, and the stronger it or the lamp is, the less a white flash shows

float Depth() {
    float far = (distance(world.xy, _Him.xy) - _Him.z) / max(_Him.w - _Him.z, 0.01);
    return _Dusk.a * (1.0 - _Shown) * clamp(far, 0.0, 1.0);
}

vec4 Surface() {
    vec4 own = Texel(uv) * Smooth(color);
    float most = max(own.r, max(own.g, own.b)), white = min(own.r, min(own.g, own.b)) / max(most, 0.001);
    own.rgb *= mix(vec3(1.0), _Lamp.rgb, _Lamp.a * white);
    float tint = max(color.r, max(color.g, color.b));   // who is charred stays black
    vec3 dark = mix(_Dusk.rgb * tint * own.a, own.rgb * vec3(0.49, 0.49, 0.91), _Alive);
    return vec4(mix(own.rgb, dark, Depth()), own.a);
}

float Cover(vec4 colour) {
    vec3 full = colour.rgb / max(colour.a, 0.01);
    float light = dot(full, vec3(0.299, 0.587, 0.114));
    float ink = 1.0 - smoothstep(0.14, 0.3, light);
    float eye = smoothstep(0.5, 0.62, full.r - full.g);
    return (1.0 - max(ink, eye)) * (1.0 - _Alive * max(Depth(), _Lamp.a) * overlay.r);
}
