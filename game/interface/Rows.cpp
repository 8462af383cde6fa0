/*
 * Places children in rows or a column, and sizes rectangles, a grid's height included, to what the
 * children take. The rows keep a list of children: one method collects it and lays out, another
 * only lays out again, so a new child usually calls for the collecting one.
 * CustomHorizontalLayoutGroup and the column read the children afresh at each layout.
 * HorizontalLayGroupCustom also checks its width in LateUpdate and shrinks to fit its parent.
 */
#include "game/interface/Rows.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Tween.h"
#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/window/Screen.h"

DESCRIBE(CustomHorizontalLayoutGroup, spacing, offsetX, ReverseChildOrder, MyRectTransform, LayoutElements)
DESCRIBE(CustomHorizontalLayoutWithText, spacing, offsetX, MyRectTransform, ignoreTag, LayoutElements)
DESCRIBE(HorizontalLayGroupCustom, spacing, lines, ArrangeChildren)
DESCRIBE(HorizontalLayoutGrupCusNew, spacing, ArrangeChildren)
DESCRIBE_FROM(AutoHeightGridLayoutGroup, GridLayout, AdjustHeight)
DESCRIBE(VerticalLayoutGroupCustom, spacing, StartFromBottom, Centruj, Animuj, ArrangeChildren)

namespace {

std::vector<Ref<RectTransform>> ChildrenOf(const Object& row) {
    std::vector<Ref<RectTransform>> result;
    for (Object* child : row.Children()) {
        if (RectTransform* rect = RectTransform::Of(*child)) result.emplace_back(rect);
    }
    return result;
}

bool Shown(const Ref<RectTransform>& child) { return child && child->object->ActiveSelf(); }

void SetX(RectTransform& rect, float x) { rect.SetAnchoredPosition({x, rect.AnchoredPosition().y}); }

// Side by side with the middle at 0; answers the width.
float PlaceAroundOrigin(const std::vector<Ref<RectTransform>>& row, float spacing, float (*widthOf)(const RectTransform&)) {
    // Starts one spacing short, since n children have n - 1 gaps. Widths 100 and 50 with spacing
    // 10 make 160, from -80 to 80, with the children at -30 and 55.
    float width = row.empty() ? 0 : -spacing;
    for (const Ref<RectTransform>& child : row) width += widthOf(*child) + spacing;
    float at = -width / 2;
    for (const Ref<RectTransform>& child : row) {
        float own = widthOf(*child);
        SetX(*child, at + own / 2);
        at += own + spacing;
    }
    return width;
}

void Glide(const Ref<RectTransform>& rect, Vector2 place, bool slowly) {
    if (!slowly) return rect->SetAnchoredPosition(place);
    // An earlier glide of the same rectangle would go on writing its own target.
    Tweens::Kill(rect);
    Tweens::To(rect, [rect] { return rect->AnchoredPosition(); }, [rect](Vector2 now) { rect->SetAnchoredPosition(now); }, place, 0.2f).SetEase(Ease::InOutQuad);
}

}

void CustomHorizontalLayoutGroup::LayoutElements() {
    children = ChildrenOf(*object);
    UpdateChilds();
}

void CustomHorizontalLayoutGroup::UpdateChilds() {
    // Collected afresh, so children isn't used for placing; IleTextAndIcon looks at whether it is
    // empty.
    std::vector<Ref<RectTransform>> row = ChildrenOf(*object);
    std::erase_if(row, [](const auto& child) { return !Shown(child); });
    if (ReverseChildOrder) std::reverse(row.begin(), row.end());
    float width = PlaceAroundOrigin(row, spacing, [](const RectTransform& child) { return child.SizeDelta().x; });
    Ref<ScrollView> view = object->GetAbove<ScrollView>();
    float least = view ? RectTransform::Of(*view->object)->Size().x : 0;   // few children stand in its middle
    if (MyRectTransform) MyRectTransform->SetSize(Axis::X, std::max(width + offsetX, least));
}

void CustomHorizontalLayoutWithText::LayoutElements() {
    children = ChildrenOf(*object);
    UpdateChilds();
}

bool CustomHorizontalLayoutWithText::IsValidChild(const Ref<RectTransform>& child) const {
    return Shown(child) && child->object->tag != ignoreTag;
}

float CustomHorizontalLayoutWithText::GetChildWidth(const RectTransform& child) {
    Ref<Label> text = child.object->GetBelow<Label>();
    return text ? text->PreferredWidth() : child.SizeDelta().x;
}

void CustomHorizontalLayoutWithText::UpdateChilds() {
    std::vector<Ref<RectTransform>> row;
    // Hidden children as well as tagged ones, with their places noted before SetSize below can
    // shift them.
    std::vector<std::pair<Ref<RectTransform>, Vector2>> others;
    for (const Ref<RectTransform>& child : children) {
        if (IsValidChild(child)) row.push_back(child);
        else if (child) others.emplace_back(child, child->AnchoredPosition());
    }
    float width = PlaceAroundOrigin(row, spacing, GetChildWidth);
    if (MyRectTransform) MyRectTransform->SetSize(Axis::X, width + offsetX);
    for (const auto& [child, place] : others) child->SetAnchoredPosition(place);   // the new width moved them
}

void HorizontalLayGroupCustom::ArrangeChildren() {
    children = ChildrenOf(*object);
    UpdateChilds();
}

void HorizontalLayGroupCustom::UpdateChilds() {
    RectTransform* own = RectTransform::Of(*object);
    float all = 0;
    for (const Ref<RectTransform>& child : children) all += Shown(child) ? child->Size().x + spacing : 0;
    // 0 without a parent; then nothing limits a line and the row stays in one.
    const float room = own && own->ParentRect() ? own->ParentRect()->Size().x : 0;
    upright = Screen::Upright();
    constexpr float Readable = 0.6f;   // scale
    // Upright, 500 of children in a room of 320 need 300 at the least readable scale, so they stay
    // in one line and LateUpdate scales it to 0.64.
    const int allowed = upright && all * Readable <= room ? 1 : lines;
    // If the allowed lines can't hold everything at the parent's width, each may be longer: 800 in
    // two lines with a room of 300 gives 400, and LateUpdate shrinks the result.
    const float most = room > 0 ? std::max(room, all / static_cast<float>(allowed)) : all;   // of a line
    float sum = 0, longest = 0, y = 0;
    int line = 1;
    for (const Ref<RectTransform>& child : children) {
        if (!Shown(child)) continue;
        const float width = child->Size().x + spacing;
        // A child that is too wide by itself doesn't leave an empty line before it, and the last
        // allowed line takes all that remain.
        if (line < allowed && sum > 0 && sum + child->Size().x > most) {
            ++line;
            sum = 0;
            y -= child->Size().y;
        }
        // Leftwards from the right edge: widths 100 and 60 with spacing 5 stand at -50 and -135.
        SetX(*child, -(sum + child->Size().x / 2));
        // Asks lines and not allowed, so a row that went from two lines to one gets its children
        // back to 0.
        if (lines > 1) child->SetAnchoredPosition({child->AnchoredPosition().x, y});
        sum += width;
        longest = std::max(longest, sum);
    }
    if (!own) return;
    own->SetSize(Axis::X, longest);
    // Read back, so that LateUpdate notices when something else changes the width.
    arranged = own->Size().x;
}

void HorizontalLayGroupCustom::LateUpdate() {
    const RectTransform* own = RectTransform::Of(*object);
    if (!own || !own->ParentRect()) return;
    if (own->Size().x != arranged || upright != Screen::Upright()) UpdateChilds();   // a turned screen gave it its authored width
    float width = own->Size().x, room = own->ParentRect()->Size().x;
    float scale = room > 0 && width > room ? room / width : 1;
    if (!Approximately(object->LocalScale().x, scale)) object->SetLocalScale(scale);
}

void HorizontalLayoutGrupCusNew::ArrangeChildren() {
    children = ChildrenOf(*object);
    UpdateChildren();
}

void HorizontalLayoutGrupCusNew::UpdateChildren() {
    float sum = 0;
    for (const Ref<RectTransform>& child : children) {
        if (!child) continue;
        child->SetAnchoredPosition({sum + child->Size().x / 2, 0});
        sum += child->Size().x + spacing;
    }
    RectTransform* own = RectTransform::Of(*object);
    if (!own) return;
    // The last child adds no gap, and an empty row would come out at -spacing without the limit.
    own->SetSize(Axis::X, std::max(sum - spacing, 0.0f));
    own->SetPivot({0.5f, 0.5f});
    own->SetAnchoredPosition({0, 0});
}

void AutoHeightGridLayoutGroup::AdjustHeight() {
    RectTransform& own = *RectTransform::Of(*object);
    const int perRow = ColumnsNow(static_cast<int>(object->ChildCount()));
    // Rounds up: 7 children at 3 per row make (7 + 2) / 3 = 3 rows.
    const auto rows = static_cast<float>((static_cast<int>(object->ChildCount()) + perRow - 1) / perRow);
    own.SetSizeDelta({own.SizeDelta().x, cellSize.y * rows + spacing.y * (rows - 1) + PaddingAlong(Axis::Y)});
}

void VerticalLayoutGroupCustom::ArrangeChildren() {
    MyRect = RectTransform::Of(*object);
    // Takes off what the last centring added, or a repeated call would raise the column again.
    StartPoz = MyRect->AnchoredPosition() - Vector2(0, raised);
    float y = StartFromBottom ? -MyRect->Size().y / 2 : 0, length = 0;
    for (const Ref<RectTransform>& child : ChildrenOf(*object)) {
        if (!Shown(child)) continue;
        float height = child->Size().y;
        // Heights 40 and 60 with spacing 5 put the middles at -20 and -75 when y starts at 0.
        Glide(child, {child->AnchoredPosition().x, -(y + height / 2)}, Animuj);
        y += height + spacing;
        length += height + spacing;
    }
    MyRect->SetSizeDelta({MyRect->SizeDelta().x, y});
    if (!Centruj) return;
    // Unlike y, length starts at 0 even with StartFromBottom, so this is half of what the children
    // take.
    raised = length / 2;
    Glide(MyRect, StartPoz + Vector2(0, raised), Animuj);
}
