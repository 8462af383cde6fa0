/*
 * Draws the engine's panels with Dear ImGui. Each frame needs its steps in order: BeginFrame feeds
 * in screen, time and input and opens the ImGui frame, Describe lets the listeners of
 * Panels::drawing call the Panel functions and closes it, and Painting then turns the result into
 * DrawItems. The context exists only while somebody listens; BeginFrame creates it on demand and
 * tears it down when the list is empty. The Panel functions share a control counter and the row
 * flags, which decide names and placing.
 */
#include "engine/panels/Panels.h"

#include <imgui.h>
#include <imgui_internal.h>
#include <imgui_stdlib.h>

#include <charconv>
#include <cstring>
#include <utility>

#include "engine/Engine.h"
#include "engine/input/Input.h"
#include "engine/render/DrawList.h"
#include "engine/render/Rendering.h"
#include "engine/render/Texture.h"
#include "engine/time/Time.h"
#include "engine/window/Screen.h"

namespace {

constexpr const char* FontFile = "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf";
constexpr float LargeFont = 32;   // of banners, pixels

ImGuiContext* context = nullptr;
Ref<Texture> letters;
// begun holds from NewFrame until Describe, described once there is something to paint, and typing
// is what Input was last told.
bool begun = false, described = false, typing = false;
int controls = 0;      // described so far in this frame
bool inRow = false, firstInRow = false;

class Painting : public Overlay {
public:
    Painting() { paintOrder = 100000; }
    void Paint(DrawList& list) override;

private:
    std::vector<std::vector<Vertex>> vertices;   // one list a panel; they stay until the frame is drawn
    std::vector<std::vector<uint32_t>> triangles;
} painting;

void Painting::Paint(DrawList& list) {
    if (!described) return;
    ImGui::SetCurrentContext(context);
    const ImDrawData& data = *ImGui::GetDrawData();
    auto height = static_cast<float>(Screen::height);
    vertices.resize(static_cast<size_t>(data.CmdListsCount));
    triangles.resize(vertices.size());
    for (size_t i = 0; i < vertices.size(); ++i) {
        const ImDrawList& panel = *data.CmdLists[i];
        vertices[i].clear();
        for (const ImDrawVert& corner : panel.VtxBuffer) {
            auto part = [&](int shift) { return static_cast<uint8_t>(corner.col >> shift); };
            // ImGui counts y downwards from the top, the engine upwards from the bottom: on a
            // screen 1080 high, 100 becomes 980.
            vertices[i].push_back({{corner.pos.x, height - corner.pos.y},
                                   {corner.uv.x, corner.uv.y},
                                   {part(IM_COL32_R_SHIFT), part(IM_COL32_G_SHIFT), part(IM_COL32_B_SHIFT), part(IM_COL32_A_SHIFT)},
                                   {}});
        }
        triangles[i].assign(panel.IdxBuffer.begin(), panel.IdxBuffer.end());
        for (const ImDrawCmd& command : panel.CmdBuffer) {
            const ImVec4& cut = command.ClipRect;
            DrawItem& item = list.Add();
            // The indices of a command count from its VtxOffset, so the vertices handed over start
            // there and the count is what remains of the list.
            item.vertices = vertices[i].data() + command.VtxOffset;
            item.vertexCount = static_cast<uint32_t>(vertices[i].size()) - command.VtxOffset;
            item.triangles = triangles[i].data() + command.IdxOffset;
            item.triangleCount = command.ElemCount;
            item.texture = letters.get();
            // ClipRect holds left, top, right and bottom, while a Rect wants its lower left corner
            // and size. At height 1080, {10, 20, 110, 70} becomes {10, 1010, 100, 50}.
            item.clip = list.AddClip({cut.x, height - cut.w, cut.z - cut.x, cut.w - cut.y});
        }
    }
}

// Does nothing without a context, so it may be called repeatedly. Resetting the flags keeps
// Describe and Paint from touching the destroyed context.
void Stop() {
    if (!context) return;
    Rendering::Leave(painting);
    ImGui::SetCurrentContext(context);
    if (letters) Discard(letters);
    ImGui::DestroyContext(context);
    context = nullptr;
    begun = described = typing = false;
}

const EngineHook clear(Engine::Moment::ClearState, [] {
    Panels::drawing.Clear();
    Stop();
});

void Start() {
    context = ImGui::CreateContext();
    Rendering::Join(painting);
    ImGuiIO& io = ImGui::GetIO();
    // Without a file name ImGui does not keep window positions on disk.
    io.IniFilename = nullptr;
    // The fonts only point to these ranges, so they must live until GetTexDataAsRGBA32 has built
    // the atlas below.
    ImVector<ImWchar> ranges;
    ImFontGlyphRangesBuilder builder;
    builder.AddRanges(io.Fonts->GetGlyphRangesDefault());
    static const ImWchar more[] = {0x0100, 0x017F, 0x2010, 0x2026, 0x2190, 0x2193, 0x25A0, 0x25CF, 0};
    builder.AddRanges(more);
    builder.BuildRanges(&ranges);
    // 14 pixels at 96 dots per inch, 28 at 192, and never below 14.
    float size = std::max(14.0f, Screen::dotsPerInch / 96 * 14);
    // The order counts: the first font is ImGui's default, and Banner takes the second as
    // Fonts[1]. The fallback adds a font as well, so that index stays filled.
    for (float each : {size, LargeFont}) {
        if (!io.Fonts->AddFontFromFileTTF(FontFile, each, nullptr, ranges.Data)) io.Fonts->AddFontDefault();
    }
    unsigned char* pixels;
    int width, height;
    io.Fonts->GetTexDataAsRGBA32(&pixels, &width, &height);
    letters = Texture::Make(width, height);
    std::memcpy(letters->Pixels().data(), pixels, letters->Pixels().size_bytes());
    letters->Changed();

    const std::pair<ImGuiKey, Key> keys[] = {
        {ImGuiKey_Tab, Key::Tab},         {ImGuiKey_LeftArrow, Key::Left}, {ImGuiKey_RightArrow, Key::Right},
        {ImGuiKey_UpArrow, Key::Up},      {ImGuiKey_DownArrow, Key::Down}, {ImGuiKey_Home, Key::Home},
        {ImGuiKey_End, Key::End},         {ImGuiKey_Delete, Key::Delete},  {ImGuiKey_Backspace, Key::Backspace},
        {ImGuiKey_Enter, Key::Enter},     {ImGuiKey_Escape, Key::Escape},  {ImGuiKey_A, Key::A},
        {ImGuiKey_C, Key::C},             {ImGuiKey_V, Key::V},            {ImGuiKey_X, Key::X},
        {ImGuiKey_Y, Key::Y},             {ImGuiKey_Z, Key::Z}};
    // BeginFrame fills KeysDown by the engine's key numbers; this tells ImGui which of those
    // entries is its Tab, Enter and so on.
    for (auto [theirs, ours] : keys) io.KeyMap[theirs] = static_cast<int>(ours);

    ImGuiStyle& style = ImGui::GetStyle();
    style.WindowRounding = style.FrameRounding = style.ChildRounding = 6;
    style.WindowBorderSize = 0;
    style.Colors[ImGuiCol_WindowBg] = {0.09f, 0.08f, 0.17f, 0.94f};
    style.Colors[ImGuiCol_TitleBgActive] = {0.24f, 0.2f, 0.45f, 1};
}

// Each control gets its own name, so that two may carry the same text.
struct Control {
    Control() {
        if (inRow && !firstInRow) ImGui::SameLine();
        firstInRow = false;
        // The name is the control's position in the frame's sequence. If a control earlier in the
        // frame appears or vanishes, those after it change names, and ImGui no longer knows the
        // one being edited.
        ImGui::PushID(controls++);
    }
    ~Control() { ImGui::PopID(); }
};

// The text on the left, what is edited on the right.
void LabelBefore(std::string_view text) {
    if (text.empty()) return;
    ImGui::AlignTextToFramePadding();
    ImGui::TextUnformatted(text.data(), text.data() + text.size());
    const ImGuiStyle& style = ImGui::GetStyle();
    // Outside a row the edited part starts at 130 or, after a long text, just behind it. With 8
    // pixels each of padding and spacing, a text of 50 gives 66 and so 130, while one of 200 gives
    // 216.
    const float end = ImGui::CalcTextSize(text.data(), text.data() + text.size()).x + style.WindowPadding.x + style.ItemSpacing.x;
    ImGui::SameLine(inRow ? 0 : std::max(130.0f, end));
}

// A width of -1 reaches to the right edge; in a row that would leave no room for the next control.
void FillWidth() { ImGui::SetNextItemWidth(inRow ? 120.0f : -1.0f); }

bool Choice(std::string_view text, bool chosen, float width) {
    if (chosen) ImGui::PushStyleColor(ImGuiCol_Button, ImGui::GetStyleColorVec4(ImGuiCol_ButtonActive));
    bool pressed = ImGui::Button(std::string(text).c_str(), {width, 0});
    if (chosen) ImGui::PopStyleColor();
    return pressed;
}

}

void Panels::BeginFrame() {
    if (drawing.Empty()) {
        if (context) {
            // The pointer and the keyboard go back to the game before Stop, which resets typing
            // and with it the knowledge that Input must be told.
            Input::TakePointer(false);
            if (typing) Input::StopTyping();
            Stop();
        }
        return;
    }
    if (!context) Start();
    ImGui::SetCurrentContext(context);
    ImGuiIO& io = ImGui::GetIO();
    io.DisplaySize = {static_cast<float>(Screen::width), static_cast<float>(Screen::height)};
    // ImGui demands a time step above zero, even if no time has passed.
    io.DeltaTime = std::max(Time::RealDelta(), 0.0001f);
    // The bottom row of pixels, y = 0, becomes 1079 on a screen 1080 high.
    io.MousePos = {Input::Pointer().x, static_cast<float>(Screen::height) - 1 - Input::Pointer().y};
    for (int i = 0; i < static_cast<int>(MouseButton::Count); ++i) io.MouseDown[i] = Input::Raw(static_cast<MouseButton>(i)).held;
    // The first touch stands in for the left mouse button and replaces its state while there are
    // touches.
    if (!Input::RawTouches().empty()) io.MouseDown[0] = Input::RawTouches()[0].phase < TouchPhase::Ended;
    io.MouseWheel = Input::RawWheel();
    // A key counts as down only in a frame that brings a stroke of it, so all are released first.
    // Strokes that carry text alone have Key::None, whose entry stays false.
    std::fill(std::begin(io.KeysDown), std::end(io.KeysDown), false);
    for (const KeyStroke& stroke : Input::KeyStrokes()) {
        io.KeysDown[static_cast<int>(stroke.key)] = stroke.key != Key::None;
        io.KeyCtrl = stroke.ctrl;
        io.KeyShift = stroke.shift;
        io.AddInputCharactersUTF8(stroke.text.c_str());
    }
    ImGui::NewFrame();
    begun = true;
    controls = 0;
    // NewFrame works out the wishes for mouse and text, so they are read only after it.
    Input::TakePointer(io.WantCaptureMouse);
    io.MouseDrawCursor = io.WantCaptureMouse && !Input::PointerShown() && Input::RawTouches().empty();   // the game's own lies below
    // Input hears only of changes; otherwise typing would be started anew in each frame.
    if (io.WantTextInput == typing) return;
    typing = io.WantTextInput;
    if (typing) Input::StartTyping({});
    else Input::StopTyping();
}

// Takes the focus from the field being edited. Input is told to stop typing by a later BeginFrame,
// once ImGui no longer wants text.
void Panels::StopEditing() {
    if (!context) return;
    ImGui::SetCurrentContext(context);
    ImGui::ClearActiveID();
}

// Works once for each BeginFrame, since begun is cleared at the start. Panel functions need the
// open ImGui frame and so belong in listeners of drawing.
void Panels::Describe() {
    if (!begun) return;
    begun = false;
    drawing.RaiseGuarded();
    ImGui::Render();
    described = true;
}

namespace Panel {

// The caller must keep place between frames: it sets the position only when the window appears,
// and afterwards receives the position the user dragged it to. The size is set each frame and the
// height cut at the lower screen edge: at y = 700 on a screen 1080 high, 500 becomes 380.
void Window(std::string_view title, Rect& place, const Content& content) {
    ImGui::SetNextWindowPos({place.x, place.y}, ImGuiCond_Appearing);
    ImGui::SetNextWindowSize({place.width, std::min(place.height, static_cast<float>(Screen::height) - place.y)});
    ImGui::Begin(std::string(title).c_str(), nullptr, ImGuiWindowFlags_NoResize | ImGuiWindowFlags_NoCollapse);
    ImVec2 moved = ImGui::GetWindowPos();
    place.x = moved.x;
    place.y = moved.y;
    content();
    ImGui::End();
}

void Area(Rect place, const Content& content) {
    ImGui::SetNextWindowPos({place.x, place.y});
    ImGui::SetNextWindowSize({place.width, place.height});
    ImGui::PushID(controls++);
    // ImGui tells windows apart by title alone, regardless of PushID, so the number has to be part
    // of the name.
    ImGui::Begin(("area" + std::to_string(controls)).c_str(), nullptr, ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoMove);
    content();
    ImGui::End();
    ImGui::PopID();
}

void Scroll(float height, const Content& content) {
    // Its ID also keeps several children called "scroll" apart.
    Control control;
    ImGui::BeginChild("scroll", {0, height});
    content();
    ImGui::EndChild();
}

void Row(const Content& content) {
    // Made before inRow is set, so that a row inside a row is itself placed beside its neighbour.
    // The group then makes the whole row one item for what follows.
    Control control;
    ImGui::BeginGroup();
    bool outer = std::exchange(inRow, true);
    firstInRow = true;
    content();
    inRow = outer;
    firstInRow = false;
    ImGui::EndGroup();
}

void Box(const Content& content) {
    Control control;
    ImDrawList* list = ImGui::GetWindowDrawList();
    // The background needs the size of the content but must lie beneath it. The content is
    // therefore drawn first, into channel 1, and the background later into channel 0, which
    // merging puts underneath. A draw list can be split only once at a time, so a Box must not
    // stand directly in another Box.
    list->ChannelsSplit(2);
    list->ChannelsSetCurrent(1);
    ImVec2 corner = ImGui::GetCursorScreenPos();
    float right = corner.x + ImGui::GetContentRegionAvail().x;
    const float padding = inRow ? ImGui::GetStyle().FramePadding.y : 6;   // as high as a button beside it
    ImGui::SetCursorScreenPos({corner.x + 6, corner.y + padding});
    ImGui::BeginGroup();
    // Inside the box controls stand below each other, even if the box itself is part of a row.
    bool outer = std::exchange(inRow, false);
    content();
    inRow = outer;
    ImGui::EndGroup();
    // In a row the box is as wide as its content; elsewhere it keeps the full width available.
    if (inRow) right = ImGui::GetItemRectMax().x + 6;
    float bottom = ImGui::GetItemRectMax().y + padding;
    list->ChannelsSetCurrent(0);
    list->AddRectFilled(corner, {right, bottom}, ImGui::GetColorU32(ImGuiCol_FrameBg), 6);
    list->ChannelsMerge();
    // Going back and laying a Dummy over the whole box makes it a single item, so a following
    // control is placed by the box's outline and not by its content. The 2 pixels add a gap below.
    ImGui::SetCursorScreenPos(corner);
    ImGui::Dummy({right - corner.x, bottom + 2 - corner.y});
}

void Enabled(bool on, const Content& content) {
    ImGui::BeginDisabled(!on);
    content();
    ImGui::EndDisabled();
}

void Space(float pixels) { ImGui::Dummy({pixels, pixels}); }

void Label(std::string_view text, float width) {
    Control control;
    float from = ImGui::GetCursorPosX();
    ImGui::PushTextWrapPos(width > 0 ? from + width : 0);
    ImGui::TextUnformatted(text.data(), text.data() + text.size());
    ImGui::PopTextWrapPos();
    // Moves on to the end of the column even after a short text, so that columns line up across
    // rows. A width of 0 wraps at the window's edge and reserves nothing.
    if (width > 0 && inRow) ImGui::SameLine(from + width), ImGui::Dummy({0, 0});
}

void Header(std::string_view text) {
    Control control;
    // The text goes in as an argument, so a percent sign in it is harmless, and with its length,
    // as a string_view need not end in a zero.
    ImGui::TextColored({1, 0.78f, 0.36f, 1}, "%.*s", static_cast<int>(text.size()), text.data());
}

void Banner(std::string_view text, Rect place, float fontSize, Color color) {
    Area(place, [&] {
        ImGui::PushFont(ImGui::GetIO().Fonts->Fonts[1]);
        // The font was made at 32 pixels, so a size of 48 means a scale of 1.5.
        ImGui::SetWindowFontScale(fontSize / LargeFont);
        // Measured with the same 8 pixel margins the text is later wrapped to. In a place 400
        // wide, a text of 200 starts at 100 and one that fills 384 starts at 8.
        ImVec2 size = ImGui::CalcTextSize(text.data(), text.data() + text.size(), false, place.width - 16);
        ImGui::SetCursorPos({std::max((place.width - size.x) / 2, 8.0f), (place.height - size.y) / 2});
        ImGui::PushTextWrapPos(place.width - 8);
        ImGui::PushStyleColor(ImGuiCol_Text, {color.r, color.g, color.b, color.a});
        ImGui::TextUnformatted(text.data(), text.data() + text.size());
        ImGui::PopStyleColor();
        ImGui::PopTextWrapPos();
        ImGui::PopFont();
    });
}

bool Button(std::string_view text, float width, float height) {
    Control control;
    // Without a width of its own, a button fits its text in a row and fills the line elsewhere.
    return ImGui::Button(std::string(text).c_str(), {width > 0 ? width : inRow ? 0.0f : -1.0f, height});
}

bool Toggle(std::string_view text, bool& on) {
    Control control;
    return ImGui::Checkbox(std::string(text).c_str(), &on);
}

bool Toolbar(int& chosen, const std::vector<std::string>& texts) { return Grid(chosen, texts, static_cast<int>(texts.size())); }

bool Grid(int& chosen, const std::vector<std::string>& texts, int columns) {
    Control control;
    columns = std::max(columns, 1);
    float gap = ImGui::GetStyle().ItemSpacing.x;
    // The gaps come off first: 320 pixels, 3 columns and a gap of 10 give buttons 100 wide.
    float width = (ImGui::GetContentRegionAvail().x - gap * static_cast<float>(columns - 1)) / static_cast<float>(columns);
    bool used = false;
    for (int i = 0; i < static_cast<int>(texts.size()); ++i) {
        if (i % columns != 0) ImGui::SameLine();
        ImGui::PushID(i);
        // Pressing the choice already made also counts as used, so true does not mean that chosen
        // has changed.
        if (Choice(texts[static_cast<size_t>(i)], i == chosen, width)) {
            chosen = i;
            used = true;
        }
        ImGui::PopID();
    }
    return used;
}

bool Slider(std::string_view text, float& value, float low, float high) {
    Control control;
    LabelBefore(text);
    FillWidth();
    // The part after ## is not shown; Control's ID keeps the equal names apart. AlwaysClamp holds
    // typed numbers within the limits too.
    return ImGui::SliderFloat("##value", &value, low, high, "%.3f", ImGuiSliderFlags_AlwaysClamp);
}

bool Slider(std::string_view text, int& value, int low, int high) {
    Control control;
    LabelBefore(text);
    FillWidth();
    return ImGui::SliderInt("##value", &value, low, high, "%d", ImGuiSliderFlags_AlwaysClamp);
}

bool Field(std::string_view text, std::string& value) {
    Control control;
    LabelBefore(text);
    FillWidth();
    return ImGui::InputText("##value", &value);
}

bool Field(std::string_view text, int& value, int least) {
    std::string written = std::to_string(value);
    if (!Field(text, written)) return false;
    int read = 0;
    // The whole text must be a number that fits an int. Empty text, "-" or "12a" returns false and
    // leaves value alone, while ImGui keeps the half-typed text as long as the field is active.
    // With least = 5, typing 3 stores 5.
    auto [end, error] = std::from_chars(written.data(), written.data() + written.size(), read);
    if (error != std::errc() || end != written.data() + written.size()) return false;
    value = std::max(read, least);
    return true;
}

}
