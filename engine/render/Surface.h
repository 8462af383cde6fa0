/*
 * Holds the GLSL that goes around a shader's own code. In each stage the opening text declares
 * inputs and helpers, the shader's functions follow, and the closing text has the main that calls
 * them. A shader has to supply Surface, and also Place or Cover where MOVES or COVERS is defined.
 * PAGES, SINGLES and MASK switch further parts on, so such defines must stand before the text that
 * tests them.
 */
#pragma once

// What surrounds every shader. content/shaders/README.md tells what a shader of the game may use of it.
namespace SurfaceText {

const char* Head();   // the language the graphics context speaks

// Texel is plain white in this stage, so code shared by both stages still compiles. VERTEX lets
// such code tell them apart.
inline constexpr const char* Vertex = R"(
uniform mat4 view, model;
uniform vec4 tint, texturePlace;
uniform float time;
uniform vec2 screen;
in vec3 position;
in vec2 cornerUv, cornerExtra;
in vec4 cornerColor, cornerOverlay, cornerLook;
in float cornerTexture;
out vec2 uv, extra;
out vec4 color;
flat out vec4 overlay, look;
flat out float source;
out vec3 world;
#define VERTEX
vec4 Texel(vec2 at) { return vec4(1.0); }
vec4 Smooth(vec4 straight) { return vec4(straight.rgb * straight.a, straight.a); }
)";

// Place works on the position before the model matrix, so it moves points in the object's own
// space.
inline constexpr const char* VertexEnd = R"(
void main() {
    uv = cornerUv * texturePlace.xy + texturePlace.zw;
    extra = cornerExtra;
    color = cornerColor * tint;
    overlay = cornerOverlay;
    look = cornerLook;
    source = cornerTexture;
    vec3 place = position;
#ifdef MOVES
    place = Place(place);
#endif
    vec4 at = model * vec4(place, 1.0);
    world = at.xyz;
    gl_Position = view * at;
}
)";

inline constexpr const char* Fragment = R"(
uniform sampler2DArray pages;
uniform sampler2D single0, single1, single2, single3, lights, clouds;
uniform float time;
uniform vec2 screen;
in vec2 uv, extra;
in vec4 color;
flat in vec4 overlay, look;
flat in float source;
in vec3 world;
out vec4 result;

vec4 Texel(vec2 at) {
#ifdef PAGES
    if (source < 99.5) return texture(pages, vec3(at, source));
#endif
#if SINGLES > 0
    if (source < 100.5) return texture(single0, at);
#endif
#if SINGLES > 1
    if (source < 101.5) return texture(single1, at);
#endif
#if SINGLES > 2
    if (source < 102.5) return texture(single2, at);
#endif
#if SINGLES > 3
    if (source < 103.5) return texture(single3, at);
#endif
    return vec4(1.0);
}
vec4 Smooth(vec4 straight) { return vec4(straight.rgb * straight.a, straight.a); }
)";

// Smooth multiplies the colour by its alpha: red at alpha 0.5 becomes (0.5, 0, 0, 0.5).
inline constexpr const char* Plain = R"(
vec4 Surface() { return Texel(uv) * Smooth(color); }
)";

// Colours are premultiplied here, hence the overlay times c.a. In `look`, 128 leaves saturation
// (x) and brightness (y) as they are, and 64 halves them. z is the share of lighting up to 255. w
// lowers alpha alone, so with premultiplied blending 255 only adds light.
inline constexpr const char* FragmentEnd = R"(
// Darkness and lights at this pixel. Lights only bring out colours as they were drawn: beyond that they would burn out.
vec3 Light() {
    vec3 light = texture(lights, gl_FragCoord.xy / screen).rgb;
    return min(mix(light, light.ggg, 0.5), 1.06);
}
void main() {
    vec4 c = Surface();
#ifdef MASK
    if (c.a < 0.05) discard;
#endif
    float grey = dot(c.rgb, vec3(0.299, 0.587, 0.114));
    c.rgb = mix(vec3(grey), c.rgb, look.x / 128.0) * (look.y / 128.0);
#ifdef COVERS
    c.rgb = mix(c.rgb, overlay.rgb * c.a, overlay.a * Cover(c));
#else
    c.rgb = mix(c.rgb, overlay.rgb * c.a, overlay.a);
#endif
    if (look.z > 0.0) c.rgb *= mix(vec3(1.0), Light(), look.z / 255.0);
    result = vec4(c.rgb, c.a * (1.0 - look.w / 255.0));
}
)";

}
