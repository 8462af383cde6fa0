// Letters from distance fields, sharp at every size. Widths are parts of the font size; outline and lip together reach up
// to 0.13. A text is drawn twice: outlines and lips of all its letters (extra.x is 0), then their faces (1).
value vec4 _OutlineColor = 0.14, 0.1, 0.24, 1;
value float _Outline = 0;
value vec4 _LipColor = 0.14, 0.1, 0.24, 0;   // the letter's lower side, as buttons have one; dark letters have none
value float _Lip = 0.05;
value vec4 _LowerTone = 1, 1, 1, 1;          // times the colour of the letter's lower part
value float _ToneHeight = 0.45;              // how far up that is, in heights of a capital letter

#ifndef VERTEX
const float PageSize = 1024.0, Em = 56.0, Spread = 8.0;

// How far this pixel lies within the letter.
float Inside(vec2 at) { return (Texel(at).a * 255.0 - 128.0) / 127.0 * Spread; }

vec4 Surface() {
    vec2 across = vec2(length(vec2(dFdx(uv.x), dFdy(uv.x))), length(vec2(dFdx(uv.y), dFdy(uv.y))));
    float texels = max((across.x + across.y) * 0.5 * PageSize, 0.0001);
    float face = Inside(uv);
    if (extra.x > 0.5) {
        float sharp = max(fwidth(extra.y), 0.0001);
        float upper = clamp((extra.y - _ToneHeight) / sharp + 0.5, 0.0, 1.0);
        float small = 1.0 - smoothstep(22.0, 34.0, Em / texels);   // such letters stay whole
        vec3 tone = mix(_LowerTone.rgb, vec3(1.0), max(upper, small));
        return Smooth(vec4(color.rgb * tone, color.a)) * clamp(face / texels + 0.5, 0.0, 1.0);
    }
    float lip = _LipColor.a * smoothstep(0.3, 0.5, max(color.g, color.b));
    float moved = lip > 0.0 ? Inside(uv + vec2(0.0, _Lip * Em / PageSize)) : face;
    vec4 c = Smooth(vec4(_LipColor.rgb, lip * color.a)) * clamp(moved / texels + 0.5, 0.0, 1.0);
    if (_Outline > 0.0) {
        float around = clamp((max(face, moved) + _Outline * Em) / texels + 0.5, 0.0, 1.0);
        c += Smooth(vec4(_OutlineColor.rgb, _OutlineColor.a * color.a)) * around * (1.0 - c.a);
    }
    return c;
}
#endif
