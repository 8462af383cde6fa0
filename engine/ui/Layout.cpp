/*
 * Arranges rectangles in lines and grids and fits them to their content. A change only queues
 * work: Mark climbs to the outermost group in an unbroken chain of groups, and UpdateAll rebuilds
 * it later. A rebuild settles the width, then the height, each in two passes: Measure goes from
 * the leaves up and stores in `wanted` what groups need, Place goes from the top down and hands
 * out sizes. Lines read `wanted` while placing, so Measure has to come first. Sizes that change
 * during a rebuild queue no further one, but components still hear of them by OnRectChanged.
 */
#include "engine/ui/Layout.h"

#include <algorithm>
#include <utility>

#include "engine/object/Describe.h"
#include "engine/ui/As.h"
#include "engine/ui/Canvas.h"

DESCRIBE(Padding, left, right, top, bottom)
DESCRIBE(LayoutElement, minimum, preferred, flexible, ignoresLayout)
DESCRIBE(LayoutGroup, padding, childAlignment)
DESCRIBE_FROM(LineLayout, LayoutGroup, spacing, controlsWidth, controlsHeight, expandsWidth, expandsHeight)
DESCRIBE_FROM(RowLayout, LineLayout)
DESCRIBE_FROM(ColumnLayout, LineLayout)
DESCRIBE_FROM(GridLayout, LayoutGroup, cellSize, spacing, columns, centresLastRow)
DESCRIBE_ENUM(SizeFitter::Fit, Free, Minimum, Preferred)
DESCRIBE(SizeFitter, width, height)
DESCRIBE_ENUM(Alignment, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)

namespace {

float Along(Vector2 value, Axis axis) { return axis == Axis::X ? value.x : value.y; }

LayoutGroup* GroupOf(const RectTransform& rect) { return EnabledOn<LayoutGroup>(*rect.object); }
SizeFitter* FitterOf(const RectTransform& rect) { return EnabledOn<SizeFitter>(*rect.object); }
// A switched-off LayoutElement does not count, so its rectangle takes part again.
bool IgnoresLayout(const RectTransform& rect) {
    const LayoutElement* element = EnabledOn<LayoutElement>(*rect.object);
    return element && element->IgnoresLayout();
}

}

// --- LayoutElement

void LayoutElement::Set(Vector2& value, Vector2 sizes) {
    if (value.x == sizes.x && value.y == sizes.y) return;
    value = sizes;
    if (RectTransform* rect = RectTransform::Of(*object)) Layout::MarkParent(*rect);
}

void LayoutElement::Set(Vector2& value, Axis axis, float size) {
    Set(value, axis == Axis::X ? Vector2(size, value.y) : Vector2(value.x, size));
}

void LayoutElement::SetIgnoresLayout(bool on) {
    if (ignoresLayout == on) return;
    ignoresLayout = on;
    RectTransform* rect = RectTransform::Of(*object);
    if (rect && rect->ParentRect()) Layout::Mark(*rect->ParentRect());
}

Wanted LayoutElement::Wants(Axis axis) { return {Along(minimum, axis), Along(preferred, axis), Along(flexible, axis)}; }

void LayoutElement::OnEnable() {
    if (RectTransform* rect = RectTransform::Of(*object)) Layout::MarkParent(*rect);
}
void LayoutElement::OnDisable() { OnEnable(); }

// --- Groups

void LayoutGroup::Changed() {
    if (RectTransform* rect = RectTransform::Of(*object)) Layout::Mark(*rect);
}
void LayoutGroup::OnEnable() { Changed(); }
void LayoutGroup::OnDisable() { Changed(); }

void LayoutGroup::SetPadding(const Padding& value) {
    if (padding == value) return;
    padding = value;
    Changed();
}

void LayoutGroup::SetChildAlignment(Alignment value) {
    if (childAlignment == value) return;
    childAlignment = value;
    Changed();
}

// Measure and Place both take their children from here, in the object's own order, so they agree
// on who takes part.
std::vector<RectTransform*> LayoutGroup::Children() const {
    std::vector<RectTransform*> children;
    for (Object* child : object->Children()) {
        if (!child->ActiveSelf()) continue;
        RectTransform* rect = RectTransform::Of(*child);
        if (rect && !IgnoresLayout(*rect)) children.push_back(rect);
    }
    return children;
}

float LayoutGroup::PaddingAlong(Axis axis) const {
    return static_cast<float>(axis == Axis::X ? padding.left + padding.right : padding.top + padding.bottom);
}
float LayoutGroup::PaddingBefore(Axis axis) const {
    return static_cast<float>(axis == Axis::X ? padding.left : padding.top);
}
float LayoutGroup::AlignmentAlong(Axis axis) const {
    Vector2 fraction = Fraction(childAlignment);
    // Places count from the top edge, while the fraction grows upwards, so the vertical one is
    // turned round.
    return axis == Axis::X ? fraction.x : 1 - fraction.y;
}

void LineLayout::SetSpacing(float value) {
    if (spacing == value) return;
    spacing = value;
    Changed();
}

void LineLayout::SetExpands(bool width, bool height) {
    if (expandsWidth == width && expandsHeight == height) return;
    expandsWidth = width;
    expandsHeight = height;
    Changed();
}

// A child whose size the line does not control wants just the size it has. Expanding raises the
// weight to at least 1, so even a child that asks for no extra room gets a share.
Wanted LineLayout::ChildWants(RectTransform& child, Axis axis) const {
    Wanted wants;
    if (Controls(axis)) {
        wants = Layout::Ask(child, axis);
    } else {
        wants.minimum = wants.preferred = Along(child.Size(), axis);
        wants.flexible = 0;
    }
    if (Expands(axis)) wants.flexible = std::max(wants.flexible, 1.0f);
    return wants;
}

// Along the line the children add up, across it the largest one counts. With a padding of 10 on
// both sides, a spacing of 5 and three children of 30, the line prefers 20 + 3 * 35 - 5 = 120.
void LineLayout::Measure(Axis axis) {
    float around = PaddingAlong(axis);
    Wanted total{around, around, 0};
    std::vector<RectTransform*> children = Children();
    for (RectTransform* child : children) {
        Wanted one = ChildWants(*child, axis);
        if (axis == Direction()) {
            total.minimum += one.minimum + spacing;
            total.preferred += one.preferred + spacing;
            total.flexible += one.flexible;
        } else {
            total.minimum = std::max(total.minimum, one.minimum + around);
            total.preferred = std::max(total.preferred, one.preferred + around);
            total.flexible = std::max(total.flexible, one.flexible);
        }
    }
    if (axis == Direction() && !children.empty()) {
        // The loop added a gap after each child, but none follows the last one. Without children
        // there is no gap to take back.
        total.minimum -= spacing;
        total.preferred -= spacing;
    }
    total.preferred = std::max(total.minimum, total.preferred);
    wanted[static_cast<int>(axis)] = total;
}

// Across the line each child is placed by itself; along it they share the room by the sums that
// Measure stored. In both cases a child that is not controlled keeps its own size and is only
// aligned within the length worked out for it.
void LineLayout::Place(Axis axis) {
    float room = Along(RectTransform::Of(*object)->Size(), axis), align = AlignmentAlong(axis);
    bool controls = Controls(axis);

    if (axis != Direction()) {
        float inner = room - PaddingAlong(axis);
        for (RectTransform* child : Children()) {
            Wanted one = ChildWants(*child, axis);
            // A flexible child fills the inner room, another one stops at its preferred size, and
            // neither goes below its minimum. With a room of 100, a padding of 10 on both sides
            // and a preferred 50, a centred child gets 50 and starts at 10 + 30 / 2 = 25; a
            // flexible one gets 80.
            float length = Clamp(inner, one.minimum, one.flexible > 0 ? std::max(room, one.minimum) : one.preferred);
            float at = PaddingBefore(axis) + (inner - length) * align;
            if (!controls) {
                float own = Along(child->Size(), axis);
                at += (length - own) * align;
                length = own;
            }
            child->PlaceFromEdge(axis, at, length);
        }
        return;
    }

    const Wanted& total = wanted[static_cast<int>(axis)];
    // Room beyond the preferred sizes goes to the children by weight. A surplus of 80 with weights
    // 1 and 3 makes 20 for each weight, so they grow by 20 and 60. If nobody is flexible, the
    // whole line moves by its alignment instead.
    float at = PaddingBefore(axis), perWeight = 0, surplus = room - total.preferred;
    if (surplus > 0) {
        if (total.flexible > 0)
            perWeight = surplus / total.flexible;
        else
            at += surplus * align;
    }
    // Between the minimum and the preferred sizes all shrink by the same part of their way.
    float share =
        total.preferred == total.minimum ? 0 : Clamp01((room - total.minimum) / (total.preferred - total.minimum));
    for (RectTransform* child : Children()) {
        Wanted one = ChildWants(*child, axis);
        // With a total minimum of 60, a preferred 120 and a room of 90, `share` is 0.5, and a
        // child between 10 and 30 gets 20. Below the total minimum `share` stays 0: children keep
        // their minimum and run over the edge.
        float length = Lerp(one.minimum, one.preferred, share) + one.flexible * perWeight;
        if (controls) {
            child->PlaceFromEdge(axis, at, length);
        } else {
            float own = Along(child->Size(), axis);
            child->PlaceFromEdge(axis, at + (length - own) * align, own);
        }
        at += length + spacing;
    }
}

void GridLayout::SetSpacing(Vector2 value) {
    if (spacing == value) return;
    spacing = value;
    Changed();
}

// A fixed number of columns wins; otherwise as many as fit the present width, at least one and no
// more than there are children. One spacing is added to the room because the last column needs no
// gap: a room of 320 with cells of 100 and a spacing of 10 gives 330 / 110 = 3. The small addition
// keeps rounding from losing a column that just fits.
int GridLayout::ColumnsNow(int count) const {
    if (columns > 0) return columns;
    float room = RectTransform::Of(*object)->Size().x - PaddingAlong(Axis::X);
    return Clamp(FloorToInt((room + spacing.x + 0.001f) / std::max(cellSize.x + spacing.x, 0.001f)), 1,
                 std::max(count, 1));
}

void GridLayout::Measure(Axis axis) {
    int count = static_cast<int>(Children().size());
    // Without fixed columns the grid prefers to be about as many cells wide as high: 5 children
    // ask for 3 columns. Its minimum is a single column, since it can break into more rows.
    float cells = static_cast<float>(columns > 0 ? std::min(columns, std::max(count, 1))
                                                 : CeilToInt(std::sqrt(static_cast<float>(count))));
    Wanted& total = wanted[static_cast<int>(axis)];
    if (axis == Axis::X) {
        float preferred = PaddingAlong(axis) + cells * (cellSize.x + spacing.x) - (count ? spacing.x : 0);
        total = {columns > 0 ? preferred : PaddingAlong(axis) + cellSize.x, preferred, 0};
    } else {
        // The rows follow from the width the grid has now, so that must be placed before the
        // height is measured. The division rounds up: 7 children in 3 columns need (7 + 2) / 3 = 3
        // rows.
        int now = ColumnsNow(count), rows = (count + now - 1) / now;
        float height =
            PaddingAlong(axis) + static_cast<float>(rows) * (cellSize.y + spacing.y) - (rows ? spacing.y : 0);
        total = {height, height, 0};
    }
}

void GridLayout::Place(Axis axis) {
    std::vector<RectTransform*> children = Children();
    int count = static_cast<int>(children.size());
    // Only columns and rows in use are aligned: 2 children in a grid of 4 columns are aligned as a
    // block of 2.
    int perRow = ColumnsNow(count), shown = axis == Axis::X ? std::min(perRow, count) : (count + perRow - 1) / perRow;
    float cell = Along(cellSize, axis), step = cell + Along(spacing, axis);
    float needed = static_cast<float>(shown) * step - (shown ? Along(spacing, axis) : 0);
    float room = Along(RectTransform::Of(*object)->Size(), axis) - PaddingAlong(axis);
    float first = PaddingBefore(axis) + (room - needed) * AlignmentAlong(axis);
    for (int i = 0; i < count; ++i) {
        const int row = i / perRow, missing = std::max(0, (row + 1) * perRow - count);
        float place = static_cast<float>(axis == Axis::X ? i % perRow : row);
        // With 7 children in 3 columns the last row lacks 2, so its only child moves one step to
        // the right, to the middle. A single row is left out, as `first` has aligned it already.
        if (centresLastRow && axis == Axis::X && row > 0) place += static_cast<float>(missing) / 2;
        children[static_cast<size_t>(i)]->PlaceFromEdge(axis, first + place * step, cell);
    }
}

void SizeFitter::Set(Fit newWidth, Fit newHeight) {
    width = newWidth;
    height = newHeight;
    OnEnable();
}
void SizeFitter::OnEnable() {
    if (RectTransform* rect = RectTransform::Of(*object)) Layout::Mark(*rect);
}
void SizeFitter::OnDisable() { OnEnable(); }

// --- Layout

Wanted Layout::Ask(const RectTransform& rect, Axis axis) {
    Wanted best;
    int priority[3] = {-1, -1, -1};
    auto take = [](float& value, int& known, float offered, int from) {
        if (offered < 0 || from < known) return;
        value = from > known ? offered : std::max(value, offered);
        known = from;
    };
    for (Component* component : rect.object->Components()) {
        LayoutSource* source = As<LayoutSource>(component);
        if (!source || !component->Enabled()) continue;
        Wanted offered = source->Wants(axis);
        int from = source->Priority();
        take(best.minimum, priority[0], offered.minimum, from);
        take(best.preferred, priority[1], offered.preferred, from);
        take(best.flexible, priority[2], offered.flexible, from);
    }
    best.minimum = std::max(best.minimum, 0.0f);
    // Nothing prefers less than its minimum; lines rely on this when they go from one to the
    // other.
    best.preferred = std::max(best.preferred, best.minimum);
    best.flexible = std::max(best.flexible, 0.0f);
    return best;
}

// Children come first, so that nested groups have their sums ready when the group above asks for
// them.
void Layout::Measure(RectTransform& rect, Axis axis) {
    for (Object* child : rect.object->Children()) {
        if (!child->ActiveSelf()) continue;
        if (RectTransform* below = RectTransform::Of(*child)) Measure(*below, axis);
    }
    if (LayoutGroup* group = GroupOf(rect)) group->Measure(axis);
}

// The rectangle gets its own size first, since its group divides that among the children, and they
// in turn divide theirs. A fitter on a child runs after the group above has placed it, so its size
// replaces the one the group gave.
void Layout::Place(RectTransform& rect, Axis axis) {
    if (SizeFitter* fitter = FitterOf(rect)) {
        SizeFitter::Fit fit = fitter->Along(axis);
        if (fit != SizeFitter::Fit::Free) {
            Wanted wants = Ask(rect, axis);
            rect.SetSize(axis, fit == SizeFitter::Fit::Minimum ? wants.minimum : wants.preferred);
        }
    }
    if (LayoutGroup* group = GroupOf(rect)) group->Place(axis);
    for (Object* child : rect.object->Children()) {
        if (!child->ActiveSelf()) continue;
        if (RectTransform* below = RectTransform::Of(*child)) Place(*below, axis);
    }
}

void Layout::Rebuild(const Ref<RectTransform>& top) {
    if (!top) return;
    // While this is above zero, Mark and MarkParent do nothing; otherwise each size set by Place
    // would queue its group again.
    ++running;
    // Widths first: wrapped texts know their height only then.
    for (Axis axis : {Axis::X, Axis::Y}) {
        Measure(*top, axis);
        Place(*top, axis);
    }
    --running;
}

void Layout::UpdateAll() {
    Canvas::FollowScreens();
    // Callbacks may mark or resize more, so it goes on until both lists are empty. The limit of
    // ten ends a round trip in which two elements keep changing each other; what is left then
    // waits for the next call.
    for (int round = 0; round < 10 && (!waiting.empty() || !resized.empty()); ++round) {
        // The list is taken out before the loop, so that what is added meanwhile lands in a fresh
        // one and cannot disturb the iteration.
        std::vector<Ref<RectTransform>> now = std::exchange(waiting, {});
        for (const Ref<RectTransform>& rect : now) {
            if (!rect) continue;
            // Cleared for inactive rectangles too, or Mark would take them for queued and never
            // add them again.
            rect->waitsForLayout = false;
            if (rect->object->Active()) Rebuild(rect);
        }
        for (const Ref<RectTransform>& rect : std::exchange(resized, {})) {
            // A rectangle may be listed several times, or be back at its old size. Comparing with
            // the size last told makes one call of several entries, and none if nothing changed in
            // the end.
            if (!rect || rect->toldSize == rect->Size()) continue;
            rect->toldSize = rect->Size();
            rect->object->Notify(Callback::OnRectChanged);
        }
    }
}

// The size of a child can change that of each group around it, so the outermost one is rebuilt,
// which includes those below. For a row in a column in a plain panel that is the column. The flag
// keeps it from being queued twice, and a rectangle with neither group nor fitter has nothing to
// rebuild.
void Layout::Mark(RectTransform& rect) {
    if (running || !rect.object->Active()) return;
    RectTransform* top = &rect;
    for (RectTransform* parent = top->ParentRect(); parent && GroupOf(*parent); parent = top->ParentRect())
        top = parent;
    if (top->waitsForLayout || (top == &rect && !GroupOf(rect) && !FitterOf(rect))) return;
    top->waitsForLayout = true;
    waiting.emplace_back(top);
}

void Layout::MarkParent(RectTransform& rect) {
    if (running) return;
    // A fitter sizes the rectangle by its own content, so it has work to do even without a group
    // above.
    if (FitterOf(rect)) Mark(rect);
    RectTransform* parent = rect.ParentRect();
    if (parent && GroupOf(*parent)) Mark(*parent);
}

void Layout::SizeChanged(RectTransform& rect) {
    for (Component* component : rect.object->Components()) {
        if (!component->GetType()[Callback::OnRectChanged]) continue;
        // Noted even during a rebuild, as sizes given by a layout have to be told as well. One
        // component with the callback is enough, since Notify goes to the whole object.
        resized.emplace_back(&rect);
        break;
    }
    if (running) return;
    if (GroupOf(rect)) Mark(rect);
    MarkParent(rect);
}
