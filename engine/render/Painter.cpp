/*
 * Turns sorted draw lists into few OpenGL calls and shows the result in the window. Draw walks a
 * list once: AddItem gathers corners and triangles in shared streams and joins neighbouring items
 * into a Call, or points the Call at a mesh kept on the card. Then the streams are sent and Run
 * issues the calls in order. Painting goes to picture, and Resolve copies it to resolved for the
 * effects, the window, Read and Save. BeginPicture comes before the drawing and EndPicture after
 * it, with a graphics context current.
 */
#include "engine/render/Painter.h"

#include <epoxy/gl.h>
#include <png.h>

#include <algorithm>
#include <bit>
#include <cstring>
#include <memory>
#include <utility>

#include "engine/data/Log.h"
#include "engine/object/Object.h"
#include "engine/render/Camera.h"
#include "engine/render/Effects.h"
#include "engine/render/Material.h"
#include "engine/render/PackedPicture.h"
#include "engine/render/PageStack.h"
#include "engine/render/Surface.h"
#include "engine/render/Target.h"
#include "engine/time/ProcessorClock.h"
#include "engine/time/Time.h"
#include "engine/window/Window.h"

namespace {

// --- What travels to the graphics card

struct Corner {
    Vector3 position;
    Vector2 uv;
    uint16_t color[4];   // 4096 is 1, so that tints may reach 16
    Vector2 extra;
    Color32 overlay;
    uint8_t look[4];     // saturation, brightness, lit, additive
    float texture;       // an atlas page, FirstSingle and up: a texture of its own, NoTexture
};
// One float tells the shader where to look: 3 is layer 3 of the page stack, 102 the third single
// texture of the call, 200 no texture. Layers therefore have to stay below 100.
constexpr float FirstSingle = 100, NoTexture = 200;
constexpr int MostSingles = 4;
// The low three bits of a variant hold the number of singles, at most 4. A masked program with
// four singles and pages is 4 + 8 + 16 = 28.
constexpr int WithPages = 8, WithMask = 16;   // kinds of programs, beside the number of singles
// Texture inputs of a shader take the units from 7 upwards, so eight of them fit before
// SendingUnit.
constexpr int PagesUnit = 0, SinglesUnit = 1, LightsUnit = 5, CloudsUnit = 6, ValuesUnit = 7, SendingUnit = 15;   // the last one that every card has
constexpr uint32_t KeptMesh = 600;   // corners from which on an unchanged mesh stays on the card

struct Program {
    const Shader* shader;
    std::vector<std::string> keywords;
    int variant;           // singles in use, +8 with atlas pages, +16 for masks
    uint32_t handle = 0;
    // A location of -1 is an input the linked program does not use; OpenGL ignores what is sent to
    // it.
    int view = -1, model = -1, tint = -1, place = -1, time = -1, screen = -1;
    // Locations in the order of shader->inputs, since SendInputs walks both with one index.
    std::vector<int> inputs;
    int viewNumber = -1;   // which view it was last told
};

// Triangles that go out in one call.
struct Call {
    const Material* material;      // only where its shader has a say
    const ShaderValues* values;
    const Texture* singles[MostSingles];
    int singleCount;
    bool pages;
    int clip;
    int8_t maskStep;
    uint8_t maskLevel;
    Masking masking;
    const DrawItem* alone;         // with its own matrix; its mesh may live on the card
    bool onCard;
    // Counted in indices, three for a triangle. They lie in the shared stream, or in the mesh's
    // own triangles when onCard.
    uint32_t first, count;
};

// A list that grows without clearing what is about to be written.
template <class T>
struct Stream {
    // Raw memory that is moved with memcpy, so T has to be plain data.
    std::unique_ptr<T[]> items;
    size_t count = 0, room = 0;

    // Returns where the new items start; the caller has to write all of them. The pointer holds
    // until the next Add, which may move everything. With 100 items and room for 120, adding 50
    // makes room for 300.
    T* Add(size_t more) {
        if (count + more > room) {
            room = (count + more) * 2;
            std::unique_ptr<T[]> larger(static_cast<T*>(operator new[](room * sizeof(T))));
            if (count) std::memcpy(static_cast<void*>(larger.get()), items.get(), count * sizeof(T));
            items = std::move(larger);
        }
        count += more;
        return items.get() + count - more;
    }
    ptrdiff_t Bytes() const { return static_cast<ptrdiff_t>(count * sizeof(T)); }
};

// Held by pointer, so that a Program& stays valid while the list grows.
std::vector<std::unique_ptr<Program>> programs;
Stream<Corner> corners;
Stream<uint32_t> triangles;
std::vector<Call> calls;
uint32_t streamArray = 0, streamCorners = 0, streamTriangles = 0;
uint32_t whitePixel = 0, clouds = 0;
// Names wait here until the next BeginPicture deletes them, so Forget itself makes no OpenGL call.
std::vector<uint32_t> deadTextures, deadBuffers, deadArrays;
int viewNumber = 0;

Target picture, resolved, lightMap, kept;   // picture has several samples a pixel, resolved is what others read
int samples = 4;
int drawWidth = 0, drawHeight = 0;

// --- Textures

void SendSingle(const Texture& texture) {
    Texture::Device& device = texture.OnDevice();
    // Without a handle the whole picture is sent, otherwise just the changed rectangle, whose high
    // edges are not part of it.
    bool fresh = device.handle == 0;
    if (fresh) glGenTextures(1, &device.handle);
    glBindTexture(GL_TEXTURE_2D, device.handle);
    int x = fresh ? 0 : device.lowX, y = fresh ? 0 : device.lowY;
    int width = fresh ? texture.Width() : device.highX - x, height = fresh ? texture.Height() : device.highY - y;
    static std::vector<Color32> sent;
    if (fresh) {
        sent = texture.HandOver();
    } else {
        sent.clear();
        // Rows are packed close together, because OpenGL takes the width being sent as the length
        // of a row. A change 10 wide in a texture 512 wide becomes rows of 10 pixels.
        for (int row = y; row < y + height; ++row) {
            const Color32* from = &texture.Pixels()[static_cast<size_t>(row) * static_cast<size_t>(texture.Width()) + static_cast<size_t>(x)];
            sent.insert(sent.end(), from, from + width);
        }
    }
    // The blend function set in Start expects colours that are already multiplied with their
    // alpha.
    for (Color32& pixel : sent) pixel = Premultiplied(pixel);
    DriverTime time;
    if (fresh) glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, sent.data());
    else glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, sent.data());
    if (fresh) std::vector<Color32>().swap(sent);   // those of later changes are small
    int wrap = texture.wrap == Texture::Wrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    bool points = texture.filter == Texture::Filter::Point;
    // Needed after a partial change too, or the smaller levels would go on showing the old pixels.
    if (texture.smallerCopies) glGenerateMipmap(GL_TEXTURE_2D);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, points ? GL_NEAREST : GL_LINEAR);
    // Has to be set even without smaller copies: OpenGL's default reads smaller levels, and a
    // texture that lacks them counts as incomplete.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, points ? GL_NEAREST : texture.smallerCopies ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
    time.Count();
}

// Pictures of their own are large, most of them the title's and the skies'. Those from files leave the card when they were
// not seen for a while, and come back when they are drawn again.
std::vector<Texture::Device*> fromFiles;
int pictureNumber = 0;

// Looks only at every 600th picture, so a texture leaves after 1200 to 1799 pictures without being
// drawn.
void LetGoUnseen() {
    constexpr int LongUnseen = 1200, LookEvery = 600;   // pictures
    if (++pictureNumber % LookEvery) return;
    Texture::LetGoUnseen();
    std::erase_if(fromFiles, [](Texture::Device* device) {
        if (pictureNumber - device->shown < LongUnseen) return false;
        // With the handle at 0 and a changed area that is not empty, the next Send treats the
        // texture as fresh. The old name is deleted when the next picture begins.
        deadTextures.push_back(std::exchange(device->handle, 0));
        device->highX = device->highY = 1;              // all of it is sent anew
        return true;
    });
}

// Brings it up to date on the card.
void Send(const Texture& texture) {
    Texture::Device& device = texture.OnDevice();
    // Comes before the early return, so that an unchanged texture counts as seen as well.
    device.shown = pictureNumber;
    if (device.highX <= device.lowX) return;
    // Binding on a unit of its own leaves the textures bound for drawing in place.
    glActiveTexture(GL_TEXTURE0 + SendingUnit);
    if (!device.handle && texture.FromFile()) fromFiles.push_back(&device);
    SendSingle(texture);
    device.lowX = device.lowY = device.highX = device.highY = 0;
}

// Four different patterns of clouds in one texture that repeats without a seam, for shaders. In halves, since steps of
// bytes would show as squares where one cloud fills the view.
void MakeClouds() {
    constexpr int Size = 256;
    std::vector<float> pixels(Size * Size * 4);
    // The same numbers give the same value from 0 to 1, so neighbouring cells agree on the corner
    // they share.
    auto hash = [](uint32_t x, uint32_t y, uint32_t channel) {
        uint32_t h = x * 374761393u + y * 668265263u + channel * 2246822519u;
        h = (h ^ h >> 13) * 1274126177u;
        return static_cast<float>((h ^ h >> 16) & 0xFFFF) / 65535;
    };
    for (uint32_t channel = 0; channel < 4; ++channel) {
        for (int y = 0; y < Size; ++y) {
            for (int x = 0; x < Size; ++x) {
                float sum = 0, weight = 0.5f;
                // Five layers of noise, from 4 to 64 cells a side, each twice as fine and half as
                // strong as the one before. The weights add up to 0.96875, so the sum stays below
                // 1.
                for (uint32_t cells = 4; cells <= 64; cells *= 2, weight /= 2) {
                    float px = static_cast<float>(x) * static_cast<float>(cells) / Size, py = static_cast<float>(y) * static_cast<float>(cells) / Size;
                    auto cx = static_cast<uint32_t>(px), cy = static_cast<uint32_t>(py);
                    float fx = SmoothStep(0, 1, px - static_cast<float>(cx)), fy = SmoothStep(0, 1, py - static_cast<float>(cy));
                    // The remainder closes the seam: at x = 255 with 4 cells, px is about 3.98,
                    // and the cell after 3 is 0 again, where x = 0 starts. The last argument
                    // differs for each layer and channel, which keeps the four patterns apart.
                    auto at = [&](uint32_t dx, uint32_t dy) { return hash((cx + dx) % cells, (cy + dy) % cells, channel * 7 + cells); };
                    sum += weight * Lerp(Lerp(at(0, 0), at(1, 0), fx), Lerp(at(0, 1), at(1, 1), fx), fy);
                }
                pixels[static_cast<size_t>((y * Size + x) * 4) + channel] = Clamp01(sum);
            }
        }
    }
    glGenTextures(1, &clouds);
    glActiveTexture(GL_TEXTURE0 + CloudsUnit);
    glBindTexture(GL_TEXTURE_2D, clouds);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA16F, Size, Size, 0, GL_RGBA, GL_FLOAT, pixels.data());
    glGenerateMipmap(GL_TEXTURE_2D);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
}

// --- Programs

}

// Has to be the very start of a shader's text, since GLSL allows only comments and blanks before
// the version line. The first call needs a current context; its answer is kept.
const char* SurfaceText::Head() {
    static const bool desktop = epoxy_is_desktop_gl();
    if (desktop) return "#version 330 core\n";
    return "#version 300 es\nprecision highp float;\nprecision highp int;\nprecision highp sampler2D;\nprecision mediump sampler2DArray;\n";
}

namespace {

// Returns the shader even when it does not compile. FindProgram keeps the program all the same, so
// the error is logged when it is built and not with each picture.
uint32_t Compile(uint32_t kind, const std::string& text, const std::string& name) {
    uint32_t shader = glCreateShader(kind);
    const char* source = text.c_str();
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    int good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (!good) {
        char why[600] = {};
        glGetShaderInfoLog(shader, sizeof(why), nullptr, why);
        Log::Error("The shader " + name + " does not compile: " + why);
    }
    return shader;
}

// Looks for a program with the same shader, variant and keywords, and builds it at the first
// request. Keywords are compared in order, so the same words in another order make another
// program. Building takes frames, which is why Start and Prepare call this early.
Program& FindProgram(const Material* material, int variant) {
    static const std::vector<std::string> None;
    const Shader* shader = material ? material->shader.get() : nullptr;
    const std::vector<std::string>& keywords = shader ? material->keywords : None;
    for (const auto& program : programs) {
        if (program->shader == shader && program->variant == variant && program->keywords == keywords) return *program;
    }
    programs.push_back(std::make_unique<Program>(Program{shader, keywords, variant}));
    Program& program = *programs.back();
    std::string head = SurfaceText::Head() + std::string("#define SINGLES ") + std::to_string(variant & 7) + "\n";
    if (variant & WithPages) head += "#define PAGES\n";
    if (variant & WithMask) head += "#define MASK\n";
    for (const std::string& keyword : keywords) head += "#define " + keyword + "\n";
    if (shader && shader->movesCorners) head += "#define MOVES\n";
    if (shader && shader->coversPartly) head += "#define COVERS\n";
    std::string name = shader ? shader->name : "plain";
    std::string own = shader ? "#line 1\n" + shader->source : "";
    // The shader's own text joins the vertex half only if it moves corners. The fragment half has
    // either that text or the plain one.
    uint32_t vertex = Compile(GL_VERTEX_SHADER, head + SurfaceText::Vertex + (shader && shader->movesCorners ? own : "") + SurfaceText::VertexEnd, name);
    uint32_t fragment = Compile(GL_FRAGMENT_SHADER, head + SurfaceText::Fragment + (shader ? own : SurfaceText::Plain) + SurfaceText::FragmentEnd, name);
    program.handle = glCreateProgram();
    glAttachShader(program.handle, vertex);
    glAttachShader(program.handle, fragment);
    const char* attributes[] = {"position", "cornerUv", "cornerColor", "cornerExtra", "cornerOverlay", "cornerLook", "cornerTexture"};
    // Locations 0 to 6 are what SetCornerLayout and BindMesh fill by number. They take effect at
    // linking, so they have to be bound before it.
    for (uint32_t i = 0; i < std::size(attributes); ++i) glBindAttribLocation(program.handle, i, attributes[i]);
    glLinkProgram(program.handle);
    // An attached shader is only marked for deletion and lives on as long as its program.
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    auto find = [&](const char* input) { return glGetUniformLocation(program.handle, input); };
    program.view = find("view");
    program.model = find("model");
    program.tint = find("tint");
    program.place = find("texturePlace");
    program.time = find("time");
    program.screen = find("screen");
    // glUniform calls reach the program in use. The units below stay with the program, so they are
    // told once.
    glUseProgram(program.handle);
    glUniform1i(find("pages"), PagesUnit);
    const char* singles[] = {"single0", "single1", "single2", "single3"};
    for (int i = 0; i < MostSingles; ++i) glUniform1i(find(singles[i]), SinglesUnit + i);
    glUniform1i(find("lights"), LightsUnit);
    int cloudsInput = find("clouds");
    if (cloudsInput >= 0) {
        glUniform1i(cloudsInput, CloudsUnit);
        // The cloud texture is made for the first program that reads it.
        if (!clouds) MakeClouds();
    }
    if (shader) {
        // Texture inputs get their units in the order of shader->inputs. SendInputs counts the
        // same way and has to stay in step.
        int unit = ValuesUnit;
        for (const Shader::Input& input : shader->inputs) {
            program.inputs.push_back(find(input.name.Text().c_str()));
            if (input.parts == 0) glUniform1i(program.inputs.back(), unit++);
        }
    }
    return program;
}

// A value comes from the renderer if it has one, else from the material, else from the shader's
// own start. A missing texture becomes the white pixel, which changes nothing when multiplied.
void SendInputs(const Program& program, const Call& call) {
    int unit = ValuesUnit;
    for (size_t i = 0; i < program.inputs.size(); ++i) {
        const Shader::Input& input = program.shader->inputs[i];
        const ShaderValues::Entry* entry = call.values ? call.values->Find(input.name) : nullptr;
        if (!entry) entry = call.material->values.Find(input.name);
        if (input.parts == 0) {
            const Texture* texture = entry ? entry->texture.get() : nullptr;
            // Comes before the unit is chosen, because Send may switch to SendingUnit.
            if (texture) Send(*texture);
            glActiveTexture(static_cast<uint32_t>(GL_TEXTURE0 + unit++));
            glBindTexture(GL_TEXTURE_2D, texture ? texture->OnDevice().handle : whitePixel);
            continue;
        }
        Vector4 value = entry ? entry->value : input.start;
        if (input.parts == 1) glUniform1f(program.inputs[i], value.x);
        else if (input.parts == 2) glUniform2f(program.inputs[i], value.x, value.y);
        else if (input.parts == 3) glUniform3f(program.inputs[i], value.x, value.y, value.z);
        else glUniform4f(program.inputs[i], value.x, value.y, value.z, value.w);
    }
}

// --- Putting items together

// The renderer's own values, when the shader reads any of them.
const ShaderValues* Heard(const Shader& shader, const ShaderValues* values) {
    // Null for values that the shader does not read, so that items differing only in those can
    // still share a call.
    if (!values || values->Empty()) return nullptr;
    for (const ShaderValues::Entry& entry : values->All()) {
        if (shader.Find(entry.name)) return values;
    }
    return nullptr;
}

// How an item has to be drawn.
struct Way {
    const Material* material;       // none: the plain shader does
    const ShaderValues* values;
    const Texture* texture;
    bool single;                    // the texture is on no page
    bool keptOnCard, alone;

    explicit Way(const DrawItem& item) {
        const Shader* shader = item.material ? item.material->shader.get() : nullptr;
        // A plain shader counts as none, so its items join those without a material; the
        // material's texture is still used below.
        if (shader && shader->plain) shader = nullptr;
        material = shader ? item.material : nullptr;
        values = shader ? Heard(*shader, item.values) : nullptr;
        texture = item.texture ? item.texture : item.material ? item.material->texture.get() : nullptr;
        single = texture && !texture->IsAtlasPage();
        const bool large = item.mesh && item.vertexCount >= KeptMesh;
        // A mesh goes to the card once it is met again unchanged. One with 700 corners at version
        // 3 is streamed the first time, while version 3 is noted below, and kept the next time.
        // Above 20000 corners it is kept at once, changed or not.
        keptOnCard = large && (item.mesh->OnDevice().version == item.mesh->Version() || item.vertexCount > 20000);
        // These corners stay in the object's space and Run gives the matrix to the shader. One
        // call has one matrix, so nothing else can join.
        alone = keptOnCard || (shader && shader->movesCorners);
        if (large && !keptOnCard) item.mesh->OnDevice().version = item.mesh->Version();   // kept if it stays as it is
    }
};

// Material and values are compared by address. Everything that Run and SetMasks set once for a
// call has to be equal here; a new setting of that kind needs a test too.
bool Fits(const Call& call, const DrawItem& item, const Way& way) {
    return !call.alone && !way.alone && call.clip == item.clip && call.maskStep == item.maskStep && call.maskLevel == item.maskLevel &&
           call.masking == item.masking && call.material == way.material && call.values == way.values;
}

// Where the call has the texture, or would get it; MostSingles when it is full.
int SlotOf(const Call& call, const Texture* texture) {
    // With two textures in the call, a known one gives 0 or 1 and a new one gives 2, the slot it
    // would take. With four, a new one gives 4, which is MostSingles.
    return static_cast<int>(std::find(call.singles, call.singles + call.singleCount, texture) - call.singles);
}

Call& CallFor(const DrawItem& item, const Way& way) {
    // Only the last call is asked. Joining an earlier one would paint the item before others that
    // belong beneath it.
    if (!calls.empty() && Fits(calls.back(), item, way) && !(way.single && SlotOf(calls.back(), way.texture) == MostSingles)) return calls.back();
    // The address of an item that is alone is kept, so the list must not change until Draw has run
    // its calls.
    calls.push_back({way.material, way.values, {}, 0, false, item.clip, item.maskStep, item.maskLevel, item.masking,
                     way.alone ? &item : nullptr, way.keptOnCard, static_cast<uint32_t>(triangles.count), 0});
    return calls.back();
}

// As the shader knows it.
float UseTexture(Call& call, const Way& way) {
    if (!way.texture) return NoTexture;
    if (!way.single) {
        call.pages = true;
        // Sends the page at once if it is not on the card, so a call never waits for it later.
        return static_cast<float>(PageStack::LayerOf(*way.texture));
    }
    const int slot = SlotOf(call, way.texture);
    // CallFor has opened a new call if the last was full, so a new texture finds a free slot.
    if (slot == call.singleCount) call.singles[call.singleCount++] = way.texture;
    // Updates happen while items are gathered, before any call of this list runs.
    Send(*way.texture);
    return FirstSingle + static_cast<float>(slot);
}

// Writes the item's corners with all that differs between items baked in: place, tint, look and
// texture. That is what lets items with different matrices and colours go out in one call.
void AddCorners(const DrawItem& item, const Way& way, float source) {
    Corner corner{};
    uint32_t tint[4];
    const float parts[] = {item.color.r, item.color.g, item.color.b, item.color.a};
    for (int i = 0; i < 4; ++i) {
        // A part of 1 becomes 4096. A part of 20 is cut to 15.99 and becomes 65495, which still
        // fits into 16 bits.
        tint[i] = static_cast<uint32_t>(Clamp(parts[i], 0.0f, 15.99f) * 4096 + 0.5f);
        corner.color[i] = static_cast<uint16_t>(tint[i]);
    }
    corner.overlay = item.look.overlay;
    corner.look[0] = item.look.saturation;
    corner.look[1] = item.look.brightness;
    corner.look[2] = item.look.lit;
    corner.look[3] = item.look.additive;
    corner.texture = source;
    const Material* material = item.material;
    // Offset and scale apply to a texture of its own; uv on an atlas page go through unchanged.
    const bool placed = material && (material->textureOffset != Vector2() || material->textureScale != Vector2(1, 1)) && way.single;

    Corner* to = corners.Add(item.vertexCount);
    static const Matrix Same;
    // An item that is alone keeps its own space here, or its matrix would be applied a second time
    // in the shader.
    const Matrix m = item.matrix && !way.alone ? *item.matrix : Same;
    for (const Vertex *from = item.vertices, *end = from + item.vertexCount; from != end; ++from, ++to) {
        *to = corner;
        const Vector3 p = from->position;
        to->position = {m.right.x * p.x + m.up.x * p.y + m.forward.x * p.z + m.origin.x,
                        m.right.y * p.x + m.up.y * p.y + m.forward.y * p.z + m.origin.y,
                        m.right.z * p.x + m.up.z * p.y + m.forward.z * p.z + m.origin.z};
        to->uv = from->uv;
        to->extra = from->extra;
        // White corners keep the tint as it is, which spares the multiplication for each of them.
        if (std::bit_cast<uint32_t>(from->color) != 0xFFFFFFFFu) {
            const uint8_t own[] = {from->color.r, from->color.g, from->color.b, from->color.a};
            // Rounded to the nearest: a corner at 128 with a tint of 4096 gives (524288 + 127) /
            // 255 = 2056, about half of 4096.
            for (int i = 0; i < 4; ++i) to->color[i] = static_cast<uint16_t>((own[i] * tint[i] + 127) / 255);
        }
        if (placed) to->uv = {to->uv.x * material->textureScale.x + material->textureOffset.x, to->uv.y * material->textureScale.y + material->textureOffset.y};
    }
}

// Decides how the item is drawn, finds its call and fills it. A kept mesh adds nothing to the
// streams, just its range of triangles.
void AddItem(const DrawItem& item) {
    if (item.triangleCount == 0) return;
    const Way way(item);
    Call& call = CallFor(item, way);
    const float source = UseTexture(call, way);
    if (way.keptOnCard) {
        // The item's triangles have to lie inside the mesh's own array, since the distance from
        // its start is the place to draw from.
        call.first = static_cast<uint32_t>(item.triangles - item.mesh->triangles.data());
        call.count = item.triangleCount;
        return;
    }
    const auto base = static_cast<uint32_t>(corners.count);
    AddCorners(item, way, source);
    uint32_t* out = triangles.Add(item.triangleCount);
    // An item counts its corners from 0. If 500 corners are in the stream already, its corner 3
    // becomes 503.
    for (uint32_t i = 0; i < item.triangleCount; ++i) out[i] = item.triangles[i] + base;
    call.count += item.triangleCount;
}

// Describes Corner to the card. The layout and the buffer it reads are stored in the bound vertex
// array, so streamArray and streamCorners have to be bound first.
void SetCornerLayout() {
    auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
    constexpr int Step = sizeof(Corner);
    for (uint32_t i = 0; i < 7; ++i) glEnableVertexAttribArray(i);
    glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, Step, at(offsetof(Corner, position)));
    glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, Step, at(offsetof(Corner, uv)));
    // OpenGL divides by 65535, so 4096 arrives as about 0.0625; the tint that Run sends for
    // streamed corners brings it back to 1.
    glVertexAttribPointer(2, 4, GL_UNSIGNED_SHORT, GL_TRUE, Step, at(offsetof(Corner, color)));
    glVertexAttribPointer(3, 2, GL_FLOAT, GL_FALSE, Step, at(offsetof(Corner, extra)));
    glVertexAttribPointer(4, 4, GL_UNSIGNED_BYTE, GL_TRUE, Step, at(offsetof(Corner, overlay)));
    // Not scaled: the shader gets 0 to 255, the same numbers that BindMesh passes.
    glVertexAttribPointer(5, 4, GL_UNSIGNED_BYTE, GL_FALSE, Step, at(offsetof(Corner, look)));
    glVertexAttribPointer(6, 1, GL_FLOAT, GL_FALSE, Step, at(offsetof(Corner, texture)));
}

// Makes a kept mesh ready to draw and sends it again only when its version has moved on. Run has
// to bind streamArray again afterwards.
void BindMesh(const DrawItem& item, float source) {
    const Mesh& mesh = *item.mesh;
    Mesh::Device& device = mesh.OnDevice();
    if (!device.array) {
        glGenVertexArrays(1, &device.array);
        glGenBuffers(1, &device.vertices);
        glGenBuffers(1, &device.triangles);
        // Differs from the mesh's version, so that new buffers are filled below.
        device.sent = -1;
    }
    glBindVertexArray(device.array);
    glBindBuffer(GL_ARRAY_BUFFER, device.vertices);
    // The binding for triangles belongs to the vertex array, which is why the array is bound
    // first.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, device.triangles);
    if (device.sent != mesh.Version()) {
        device.sent = device.version = mesh.Version();
        glBufferData(GL_ARRAY_BUFFER, static_cast<ptrdiff_t>(mesh.vertices.size() * sizeof(Vertex)), mesh.vertices.data(), GL_DYNAMIC_DRAW);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<ptrdiff_t>(mesh.triangles.size() * sizeof(uint32_t)), mesh.triangles.data(), GL_DYNAMIC_DRAW);
        auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
        for (uint32_t i = 0; i < 4; ++i) glEnableVertexAttribArray(i);
        glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, position)));
        glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, uv)));
        glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, color)));
        glVertexAttribPointer(3, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, extra)));
    }
    const Look& look = item.look;
    // Inputs 4 to 6 have no array here, so one value serves all corners. These values belong to
    // the context and not to the vertex array, so they are set for each call.
    glVertexAttrib4f(4, look.overlay.r / 255.0f, look.overlay.g / 255.0f, look.overlay.b / 255.0f, look.overlay.a / 255.0f);
    glVertexAttrib4f(5, look.saturation, look.brightness, look.lit, look.additive);
    // Has to be chosen by the caller in the numbering of Corner::texture.
    glVertexAttrib1f(6, source);
}

// Sets the stencil for one call. Mask shapes change the count around a pixel and stay unseen;
// other items are shown where the count equals their level and the bit of the sprite masks suits
// them.
void SetMasks(const Call& call) {
    bool writes = call.maskStep != 0;
    glColorMask(!writes, !writes, !writes, !writes);
    // A shape's soft edge covers a part of the pixel's samples.
    if (writes) glEnable(GL_SAMPLE_ALPHA_TO_COVERAGE);
    else glDisable(GL_SAMPLE_ALPHA_TO_COVERAGE);
    if (!writes && call.maskLevel == 0 && call.masking == Masking::Ignored) {
        glDisable(GL_STENCIL_TEST);
        return;
    }
    // The highest bit belongs to sprite masks, the others count how many shapes lie around a pixel.
    constexpr uint32_t World = 0x80;
    glEnable(GL_STENCIL_TEST);
    // Sprite masks set their own bit wherever they cover and leave the count alone, so they need
    // no level.
    if (call.maskStep == DrawItem::WorldMask) {
        glStencilMask(World);
        glStencilFunc(GL_ALWAYS, World, World);
        glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
        return;
    }
    // A shape may change just the seven counting bits, and an item that is shown changes nothing.
    glStencilMask(writes ? 0x7F : 0);
    // An item at level 2 that is shown inside wants 0x82 and compares all eight bits. With masking
    // set otherwise, but not ignored, it wants 0x02: the same count with the sprite bit clear.
    int wanted = call.maskLevel | (call.masking == Masking::ShownInside ? static_cast<int>(World) : 0);
    uint32_t compared = (call.maskLevel || writes ? 0x7Fu : 0u) | (call.masking != Masking::Ignored ? World : 0u);
    glStencilFunc(GL_EQUAL, wanted, compared);
    // A shape at level 1 touches only pixels that count 1 and raises them to 2, so nested shapes
    // keep just their common part. A negative step takes the count back down.
    glStencilOp(GL_KEEP, GL_KEEP, call.maskStep > 0 ? GL_INCR : call.maskStep < 0 ? GL_DECR : GL_KEEP);
}

// Issues one call: program, values, textures, clipping and masks first, then the triangles. The
// textures have been sent and the streams filled by then.
void Run(const Call& call, const DrawList& list, const View& view) {
    // Two or three singles use the program for four.
    const int singles = call.singleCount > 1 ? MostSingles : call.singleCount;   // few programs: each takes frames to compile
    int variant = singles | (call.pages ? WithPages : 0) | (call.maskStep ? WithMask : 0);
    Program& program = FindProgram(call.material, variant);
    glUseProgram(program.handle);
    // A program keeps its values between uses, so view, time and size are told once for each view.
    if (program.viewNumber != viewNumber) {
        program.viewNumber = viewNumber;
        glUniformMatrix4fv(program.view, 1, GL_FALSE, view.matrix.data());
        // Starts over each hour, since a float loses fine steps as it grows.
        glUniform1f(program.time, static_cast<float>(std::fmod(Time::Now(), 3600.0)));
        glUniform2f(program.screen, static_cast<float>(drawWidth), static_cast<float>(drawHeight));
    }
    const Matrix same;
    // Streamed corners are in the world already and get the identity; only an item that is alone
    // brings its matrix.
    const Matrix& m = call.alone && call.alone->matrix ? *call.alone->matrix : same;
    const float model[16] = {m.right.x, m.right.y, m.right.z, 0, m.up.x, m.up.y, m.up.z, 0, m.forward.x, m.forward.y, m.forward.z, 0,
                             m.origin.x, m.origin.y, m.origin.z, 1};
    glUniformMatrix4fv(program.model, 1, GL_FALSE, model);
    // Undoes the division by 65535 of the 16-bit colours. Corners of a kept mesh hold plain bytes,
    // so they get the item's colour itself.
    constexpr float Full = 65535.0f / 4096;
    Vector2 offset, scale(1, 1);
    if (call.onCard) {
        const Color& c = call.alone->color;
        glUniform4f(program.tint, c.r, c.g, c.b, c.a);
        // Streamed corners had offset and scale worked into their uv by AddCorners; a kept mesh
        // gets them from here.
        if (call.alone->material) {
            offset = call.alone->material->textureOffset;
            scale = call.alone->material->textureScale;
        }
    } else {
        glUniform4f(program.tint, Full, Full, Full, Full);
    }
    glUniform4f(program.place, scale.x, scale.y, offset.x, offset.y);
    if (program.shader) SendInputs(program, call);
    for (int i = 0; i < call.singleCount; ++i) {
        glActiveTexture(static_cast<uint32_t>(GL_TEXTURE0 + SinglesUnit + i));
        glBindTexture(GL_TEXTURE_2D, call.singles[i]->OnDevice().handle);
    }
    if (call.clip >= 0) {
        const auto& [area, depth] = list.Clip(call.clip);
        // Two opposite corners of the area are turned into pixels. Either may end up lower or
        // further left, so the smaller one is taken below.
        Vector2 a = view.ToPixel({area.Min(), depth}, drawWidth, drawHeight), b = view.ToPixel({area.Max(), depth}, drawWidth, drawHeight);
        int x = RoundToInt(std::min(a.x, b.x)), y = RoundToInt(std::min(a.y, b.y));
        glEnable(GL_SCISSOR_TEST);
        // An empty area gets the size 0 and hides everything, as OpenGL refuses a negative size.
        glScissor(x, y, std::max(RoundToInt(std::max(a.x, b.x)) - x, 0), std::max(RoundToInt(std::max(a.y, b.y)) - y, 0));
    } else {
        glDisable(GL_SCISSOR_TEST);
    }
    SetMasks(call);
    if (call.onCard) {
        // A kept mesh is alone in its call, so its single texture is in slot 0.
        float source = call.singleCount ? FirstSingle : NoTexture;
        if (call.pages) {
            const Texture* texture = call.alone->texture ? call.alone->texture : call.alone->material->texture.get();
            source = static_cast<float>(PageStack::LayerOf(*texture));
        }
        BindMesh(*call.alone, source);
    }
    // With a buffer bound, the last argument is a distance in bytes and not an address: index 30
    // lies at byte 120.
    glDrawElements(GL_TRIANGLES, static_cast<int>(call.count), GL_UNSIGNED_INT, reinterpret_cast<const void*>(static_cast<size_t>(call.first) * sizeof(uint32_t)));
    // Brings back the stream's layout and triangles for the next call.
    if (call.onCard) glBindVertexArray(streamArray);
    ++Painter::count.calls;
}

// --- Targets

void PaintOn(const Target& target) {
    glBindFramebuffer(GL_FRAMEBUFFER, target.frame);
    glViewport(0, 0, target.width, target.height);
    // Run reads these for the shader's screen size and for clipping, so targets for drawing are
    // changed through here.
    drawWidth = target.width;
    drawHeight = target.height;
}

void BindLights(uint32_t texture) {
    glActiveTexture(GL_TEXTURE0 + LightsUnit);
    glBindTexture(GL_TEXTURE_2D, texture);
}

// Copies the colours; from a target with several samples to one without, it also merges the
// samples. Scissors would cut the copy, so they go off. The framebuffers stay bound differently
// afterwards, and PaintOn has to follow before more is drawn.
void Transfer(const Target& from, const Target& to) {
    glDisable(GL_SCISSOR_TEST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from.frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to.frame);
    glBlitFramebuffer(0, 0, from.width, from.height, 0, 0, from.width, from.height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

void Resolve() { Transfer(picture, resolved); }

}

// --- Views

View View::Of(const Camera& camera) {
    View view;
    view.eye = camera.object->Position();
    Quaternion rotation = camera.object->Rotation();
    Vector3 right = rotation * Vector3(1, 0, 0), up = rotation * Vector3(0, 1, 0);
    view.forward = rotation * Vector3(0, 0, 1);
    bool perspective = camera.kind == Camera::Kind::Perspective;
    // How far up the picture reaches from its middle: at distance 1 for a perspective camera, at
    // any distance for the other kind.
    float half = perspective ? std::tan(camera.fieldOfView * DegToRad / 2) : camera.halfHeight;
    Vector3 rows[] = {right / (half * camera.Aspect()), up / half, perspective ? view.forward : Vector3()};
    for (int column = 0; column < 4; ++column) {
        auto part = [&](Vector3 row) {
            // The last column moves the eye to the origin. With the eye at y = 10, no rotation and
            // a half height of 5, a point at y = 15 gives 15 / 5 - 10 / 5 = 1, the upper edge.
            if (column == 3) return -Dot(row, view.eye);
            return column == 0 ? row.x : column == 1 ? row.y : row.z;
        };
        // In perspective w is the distance d along the view and z becomes d - 2 * near. OpenGL
        // cuts what has z below -w, so d has to be at least near. Otherwise w is 1 and z is 0, and
        // nothing is cut by depth.
        float w = perspective ? part(rows[2]) : column == 3 ? 1.0f : 0.0f;
        // z only cuts what is nearer than the near distance; the order of drawing does the rest.
        float z = perspective ? w - (column == 3 ? 2 * camera.nearDistance : 0) : 0;
        float* to = &view.matrix[static_cast<size_t>(column * 4)];
        to[0] = part(rows[0]);
        to[1] = part(rows[1]);
        to[2] = z;
        to[3] = w;
    }
    return view;
}

// Maps pixels counted from the lower left to the range -1 to 1: with a width of 800, x = 0 gives
// -1, 400 gives 0 and 800 gives 1.
View View::Pixels(int width, int height) {
    View view;
    view.matrix = {2 / static_cast<float>(width), 0, 0, 0, 0, 2 / static_cast<float>(height), 0, 0, 0, 0, 0, 0, -1, -1, 0, 1};
    return view;
}

Vector2 View::ToPixel(Vector3 p, int width, int height) const {
    auto row = [&](size_t i) { return matrix[i] * p.x + matrix[4 + i] * p.y + matrix[8 + i] * p.z + matrix[12 + i]; };
    // Keeps a point at or behind the eye from dividing by zero or turning over; it lands far
    // outside instead.
    float w = std::max(row(3), 1e-4f);
    return {(row(0) / w + 1) / 2 * static_cast<float>(width), (row(1) / w + 1) / 2 * static_cast<float>(height)};
}

// --- The painter

void Painter::Start() {
    // Does its work once until Stop is called. It needs a current context.
    if (ready) return;
    int most = 0;
    glGetIntegerv(GL_MAX_SAMPLES, &most);
    // A card that offers fewer samples gets what it has.
    samples = std::min(samples, most);
    glGenVertexArrays(1, &streamArray);
    glBindVertexArray(streamArray);
    glGenBuffers(1, &streamCorners);
    glGenBuffers(1, &streamTriangles);
    glBindBuffer(GL_ARRAY_BUFFER, streamCorners);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, streamTriangles);
    // Follows the binding of both streamArray and streamCorners, as the layout remembers them.
    SetCornerLayout();
    glGenTextures(1, &whitePixel);
    glActiveTexture(GL_TEXTURE0 + ValuesUnit);
    glBindTexture(GL_TEXTURE_2D, whitePixel);
    const uint32_t white = 0xFFFFFFFF;
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &white);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    glEnable(GL_BLEND);
    // The source is not multiplied with alpha again. A corner with colour but no alpha therefore
    // adds light and covers nothing.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    PageStack::Start();
    for (int singles : {0, 1, MostSingles}) {   // nobody shall wait for these in play
        for (int pages : {0, WithPages}) FindProgram(nullptr, singles | pages);
    }
    FindProgram(nullptr, WithPages | WithMask);
    ready = true;
}

// Leaves the objects on the card alone. Until the next Start, Prepare, Keep and Save do nothing.
void Painter::Stop() { ready = false; }

// Builds the program a material will need before it is first drawn. The choice mirrors Run: pages
// for packed pictures, else one single if the material has a texture, else none.
void Painter::Prepare(const Material& material, bool packed) {
    if (!ready) return;
    FindProgram(&material, packed ? WithPages : material.texture ? 1 : 0);
}

void Painter::Forget(Texture::Device& device) {
    if (device.handle) deadTextures.push_back(device.handle);
    // LetGoUnseen goes through these addresses, so a device that is about to vanish has to leave
    // the list.
    std::erase(fromFiles, &device);
    device.handle = 0;
}

void Painter::Forget(Mesh::Device& device) {
    if (device.array) deadArrays.push_back(device.array);
    for (uint32_t buffer : {device.vertices, device.triangles}) {
        if (buffer) deadBuffers.push_back(buffer);
    }
    device = {};
}

// Starts a picture: deletes what was given up, makes the targets fit, clears them and lets the
// page stack and the unseen textures take their turn. Drawing before this would be wiped away.
void Painter::BeginPicture(int width, int height) {
    count = {};
    DriverTime time;
    if (!deadTextures.empty()) glDeleteTextures(static_cast<int>(deadTextures.size()), deadTextures.data());
    if (!deadBuffers.empty()) glDeleteBuffers(static_cast<int>(deadBuffers.size()), deadBuffers.data());
    if (!deadArrays.empty()) glDeleteVertexArrays(static_cast<int>(deadArrays.size()), deadArrays.data());
    deadTextures.clear();
    deadBuffers.clear();
    deadArrays.clear();
    picture.Make(width, height, {.samples = samples, .masks = true});
    resolved.Make(width, height);
    PaintOn(picture);
    // Other painting may have left its own array and buffer bound.
    glBindVertexArray(streamArray);
    glBindBuffer(GL_ARRAY_BUFFER, streamCorners);
    // Clearing obeys scissors, colour mask and stencil mask, so each is opened first; the last
    // call of a view may have narrowed them.
    glDisable(GL_SCISSOR_TEST);
    glColorMask(1, 1, 1, 1);
    glStencilMask(0xFF);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    NoDarkness();
    PageStack::BeginPicture();
    LetGoUnseen();
    time.Count();
}

// Opens scissors and colour mask before clearing, for the same reason as in BeginPicture. Alpha is
// set to 1 whatever the colour has.
static void Fill(Color color) {
    glDisable(GL_SCISSOR_TEST);
    glColorMask(1, 1, 1, 1);
    glClearColor(color.r, color.g, color.b, 1);
    glClear(GL_COLOR_BUFFER_BIT);
}

void Painter::Clear(Color color) {
    DriverTime time;
    Fill(color);
    time.Count();
}

// Clears the counts and the bit of the sprite masks together, so shapes drawn earlier no longer
// limit what follows.
void Painter::ClearMasks() {
    glDisable(GL_SCISSOR_TEST);
    glStencilMask(0xFF);
    glClear(GL_STENCIL_BUFFER_BIT);
}

// Paints one list through one view on the current target. All items are gathered before the first
// call, so the streams are sent once however many calls there are.
void Painter::Draw(const DrawList& list, const View& view) {
    // The room is kept, so a list of like size needs no new memory.
    corners.count = triangles.count = 0;
    calls.clear();
    // Starts reading all missing pages first; otherwise AddItem would ask for one and wait for it
    // before the next is begun.
    PageStack::ReadFor(list);
    for (uint32_t place : list.sorted) AddItem(list.items[place]);
    if (calls.empty()) return;
    DriverTime time;
    // Makes each program take the new view, size and time at its next use.
    ++viewNumber;
    // A kept mesh may have left its own corners bound here in an earlier view. The buffer for
    // triangles comes with streamArray, which has to be bound already.
    glBindBuffer(GL_ARRAY_BUFFER, streamCorners);
    glBufferData(GL_ARRAY_BUFFER, corners.Bytes(), corners.items.get(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, triangles.Bytes(), triangles.items.get(), GL_STREAM_DRAW);
    glActiveTexture(GL_TEXTURE0 + PagesUnit);
    glBindTexture(GL_TEXTURE_2D_ARRAY, PageStack::Handle());
    for (const Call& call : calls) Run(call, list, view);
    count.vertices += static_cast<int>(corners.count);
    // The last call's masks would otherwise reach into clears and effects that follow.
    glDisable(GL_STENCIL_TEST);
    glDisable(GL_SAMPLE_ALPHA_TO_COVERAGE);
    glColorMask(1, 1, 1, 1);
    time.Count();
}

// Paints the lights on a map a quarter as wide and high, softens it and leaves it bound for the
// drawing that comes after. A picture of 1920 by 1080 gets a map of 480 by 270, and dark is what
// remains where no light falls.
void Painter::DrawLights(const DrawList& lights, const View& view, Color dark) {
    DriverTime time;
    lightMap.Make(std::max(picture.width / 4, 1), std::max(picture.height / 4, 1), {.fine = true});
    // The old map must not be read while it is painted on, which OpenGL leaves undefined.
    BindLights(whitePixel);
    PaintOn(lightMap);
    Fill(dark);
    time.Count();
    Draw(lights, view);
    // Draw counts its own time, so the clock was stopped before it and begins anew here.
    time = {};
    Effects::Soften(lightMap);
    PaintOn(picture);
    glBindVertexArray(streamArray);
    BindLights(lightMap.color);
    time.Count();
}

// The effects read resolved and paint on picture, because a target cannot be read and painted at
// once. Target and vertex array are set back afterwards so that drawing can go on.
void Painter::Apply(const PictureLook& look) {
    DriverTime time;
    Resolve();
    Effects::Apply(look, resolved, picture);
    PaintOn(picture);
    glBindVertexArray(streamArray);
    time.Count();
}

// Copies the picture as it was last resolved, by Apply or EndPicture; what was drawn since is not
// in it. Nothing happens before the first picture.
void Painter::Keep() {
    if (!ready || resolved.width == 0) return;
    DriverTime time;
    kept.Make(resolved.width, resolved.height);
    Transfer(resolved, kept);
    time.Count();
}

// Lays the copy made by Keep over the current picture, then readies target and vertex array for
// more drawing.
void Painter::LayKept(float strength) {
    DriverTime time;
    Effects::Lay(kept, strength, picture);
    PaintOn(picture);
    glBindVertexArray(streamArray);
    time.Count();
}

// White in place of the light map leaves colours as they are when they are multiplied with it.
void Painter::NoDarkness() { BindLights(whitePixel); }

void Painter::EndPicture() {
    DriverTime time;
    // Done for a hidden window too, so that Read and Save find the finished picture. It also turns
    // the scissors off, which would cut the copy to the window.
    Resolve();
    if (!Window::Hidden()) {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, resolved.frame);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
        glBlitFramebuffer(0, 0, resolved.width, resolved.height, 0, 0, resolved.width, resolved.height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
        Window::Present();
    }
    time.Count();
}

// Gives the picture as last resolved, lowest row first, and waits until the card is done with it.
std::vector<Color32> Painter::Read() {
    std::vector<Color32> pixels(static_cast<size_t>(resolved.width) * static_cast<size_t>(resolved.height));
    glBindFramebuffer(GL_READ_FRAMEBUFFER, resolved.frame);
    glReadPixels(0, 0, resolved.width, resolved.height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    // What blending left in alpha would make parts of a saved picture see-through.
    for (Color32& pixel : pixels) pixel.a = 255;
    return pixels;
}

bool Painter::Save(const std::string& file) {
    if (!ready || resolved.width == 0) return false;
    png_image image{.version = PNG_IMAGE_VERSION};
    image.width = static_cast<png_uint_32>(resolved.width);
    image.height = static_cast<png_uint_32>(resolved.height);
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;   // the tests leave hundreds of pictures
    // A negative row length tells libpng that the lowest row comes first in memory, as Read
    // delivers it. For a width of 800 it is -3200, counted in parts of a colour.
    int fromBelow = -resolved.width * 4;
    bool good = png_image_write_to_file(&image, file.c_str(), false, Read().data(), fromBelow, nullptr);
    if (!good) Log::Error("The picture " + file + " cannot be written: " + image.message);
    return good;
}
