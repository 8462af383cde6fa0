#include "engine/render/Effects.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <string>

#include "engine/data/Log.h"
#include "engine/render/PostVolume.h"
#include "engine/render/Surface.h"
#include "engine/render/Target.h"

namespace {

// Whole-picture passes on the graphics card: blurring, laying one picture over another, and the
// final colour treatment. Each effect links its program on first use and keeps it, sets its
// uniforms and textures, then lets Pass draw one triangle that covers the target. Apply first
// makes a small, soft copy of the picture when glow or blur asks for it, and mixes that in during
// its last pass. The small targets are shared by all calls and resized as needed. A pass must not
// read the texture it draws into, which is why blurs go back and forth between two targets.
constexpr const char* Corners = R"(out vec2 uv;
void main() {
    uv = vec2((gl_VertexID << 1) & 2, gl_VertexID & 2);
    gl_Position = vec4(uv * 2.0 - 1.0, 0.0, 1.0);
}
)";

// Nine samples in a row from five reads.
constexpr const char* BlurText = R"(uniform sampler2D source;
uniform vec2 way;
in vec2 uv;
out vec4 result;
void main() {
    vec4 sum = texture(source, uv) * 0.227027;
    sum += (texture(source, uv + way * 1.384615) + texture(source, uv - way * 1.384615)) * 0.316216;
    sum += (texture(source, uv + way * 3.230769) + texture(source, uv - way * 3.230769)) * 0.070270;
    result = sum;
}
)";

// With saturation, contrast, brightness and tint at 1 and the rest at 0, the picture comes out
// unchanged. The order matters: glow is added before the colour changes, so they act on it too,
// and blackness comes last, so it also darkens the vignette. Glow squares the soft picture, which
// favours bright places: 0.9 adds 0.81, but 0.2 only 0.04.
constexpr const char* LookText = R"(uniform sampler2D picture, soft;
uniform vec4 change;      // saturation, contrast, brightness, vignette
uniform vec4 more;        // glow, blur, colour shift, blackness
uniform vec3 tint, edge;
uniform float aspect;
in vec2 uv;
out vec4 result;
void main() {
    vec2 out_ = uv - 0.5;
    vec3 c = texture(picture, uv).rgb;
    if (more.z != 0.0) {
        vec2 shift = out_ * dot(out_, out_) * more.z * 0.016;
        c.r = texture(picture, uv + shift).r;
        c.b = texture(picture, uv - shift).b;
    }
    vec3 spread = texture(soft, uv).rgb;
    c = mix(c, spread, more.y);
    c += spread * spread * more.x;
    c = mix(vec3(dot(c, vec3(0.299, 0.587, 0.114))), c, change.x);
    c = ((c - 0.5) * change.y + 0.5) * change.z * tint;
    float far = length(out_ * vec2(min(aspect, 2.0), 1.0));
    c = mix(c, edge, change.w * smoothstep(0.35, 1.0, far));
    result = vec4(c * (1.0 - more.w), 1.0);
}
)";

// Colour and alpha are both scaled by the strength, so the result is already multiplied by its
// alpha.
constexpr const char* LayText = R"(uniform sampler2D picture;
uniform float strength;
in vec2 uv;
out vec4 result;
void main() { result = vec4(texture(picture, uv).rgb, 1.0) * strength; }
)";

uint32_t Link(const char* text) {
    uint32_t program = glCreateProgram();
    // Corners makes a triangle from the vertex number alone: (-1, -1), (3, -1) and (-1, 3), of
    // which the view cuts out the full square with uv from 0 to 1.
    for (auto [kind, source] : {std::pair<uint32_t, const char*>{GL_VERTEX_SHADER, Corners}, {GL_FRAGMENT_SHADER, text}}) {
        uint32_t shader = glCreateShader(kind);
        const char* texts[] = {SurfaceText::Head(), source};
        glShaderSource(shader, 2, texts, nullptr);
        glCompileShader(shader);
        glAttachShader(program, shader);
        // Only marks it for deletion: it lives on while it is attached to the program.
        glDeleteShader(shader);
    }
    glLinkProgram(program);
    int good = 0;
    // A shader that failed to compile also makes linking fail, so this one check covers both.
    glGetProgramiv(program, GL_LINK_STATUS, &good);
    if (!good) {
        char why[1000] = {};
        glGetProgramInfoLog(program, sizeof(why), nullptr, why);
        Log::Error(std::string("A picture effect does not compile: ") + why);
    }
    return program;
}

// The core profile draws nothing without a bound vertex array, even when no attributes are read.
uint32_t nothing = 0;   // a full triangle needs no corners
Target half, across;

// Scissor and stencil tests stay off afterwards and blending stays on, whatever was set before.
// With blends set, blending isn't switched on here and the blend function is left as it is, so
// both must be in place already.
void Pass(const Target& to, bool blends = false) {
    if (!nothing) glGenVertexArrays(1, &nothing);
    glBindVertexArray(nothing);
    to.Bind();
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_STENCIL_TEST);
    if (!blends) glDisable(GL_BLEND);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    glEnable(GL_BLEND);
}

// x and y are one step in uv units; one of them is 0, since a blur in two directions takes two
// passes. The sampler is never set, as uniforms start at 0, which is the texture unit used here.
void Blur(uint32_t source, const Target& to, float x, float y) {
    static const uint32_t program = Link(BlurText);
    static const int way = glGetUniformLocation(program, "way");
    glUseProgram(program);
    glUniform2f(way, x, y);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, source);
    Pass(to);
}

}

void Effects::Soften(const Target& target) {
    static Target other;
    other.Make(target.width, target.height, {.fine = true});
    Blur(target.color, other, 1.0f / static_cast<float>(target.width), 0);
    Blur(other.color, target, 0, 1.0f / static_cast<float>(target.height));
}

void Effects::Lay(const Target& picture, float strength, const Target& over) {
    static const uint32_t program = Link(LayText);
    static const int part = glGetUniformLocation(program, "strength");
    glUseProgram(program);
    glUniform1f(part, strength);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, picture.color);
    Pass(over, true);
}

void Effects::Apply(const PictureLook& look, const Target& from, const Target& to) {
    bool soft = look.glow > 0 || look.blur > 0;
    if (soft) {
        // A quarter of each side makes the blur cheap and wide: 1920 by 1080 becomes 480 by 270.
        // The lower limit keeps a picture less than 4 pixels wide or high from getting a side of
        // 0.
        half.Make(std::max(from.width / 4, 1), std::max(from.height / 4, 1));
        across.Make(half.width, half.height);
        float x = 1.0f / static_cast<float>(half.width), y = 1.0f / static_cast<float>(half.height);
        Blur(from.color, half, x, 0);
        // The second round steps two texels at a time and so reaches further. Each round ends in
        // half, which is what the last pass reads.
        for (float width : {1.0f, 2.0f}) {
            Blur(half.color, across, 0, y * width);
            Blur(across.color, half, x * width, 0);
        }
    }
    static const uint32_t program = Link(LookText);
    static const auto find = [](const char* name) { return glGetUniformLocation(program, name); };
    static const int picture = find("picture"), spread = find("soft"), change = find("change"), more = find("more"), tint = find("tint"), edge = find("edge"),
                     aspect = find("aspect");
    glUseProgram(program);
    glUniform1i(picture, 0);
    glUniform1i(spread, 1);
    glUniform4f(change, look.saturation, look.contrast, look.brightness, look.vignette);
    glUniform4f(more, look.glow, look.blur, look.colorShift, look.blackness);
    glUniform3f(tint, look.tint.r, look.tint.g, look.tint.b);
    glUniform3f(edge, look.vignetteColor.r, look.vignetteColor.g, look.vignetteColor.b);
    glUniform1f(aspect, static_cast<float>(from.width) / static_cast<float>(from.height));
    glActiveTexture(GL_TEXTURE1);
    // With neither glow nor blur the soft copy may be stale or not made yet, so the picture itself
    // fills the slot.
    glBindTexture(GL_TEXTURE_2D, soft ? half.color : from.color);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, from.color);
    Pass(to);
}
