/*
 * Lays out the children of a row along x and sizes the row to fit. In each class one method
 * collects the children and then calls the other, which only places them. The second is enough
 * after a change of size or visibility; after adding or removing a child, the first is needed.
 */
#include "game/ui/Rows.h"

#include "engine/object/Describe.h"
#include "engine/ui/RectTransform.h"

DESCRIBE(CustomHorizontalLayoutGroup, spacing, offsetX, ReverseChildOrder, MyRectTransform, LayoutElements)
DESCRIBE(HorizontalLayGroupCustom, spacing, ArrangeChildren)
DESCRIBE(HorizontalLayoutGrupCusNew, spacing, ArrangeChildren)

namespace {

std::vector<Ref<RectTransform>> ChildrenOf(const Object& row) {
    std::vector<Ref<RectTransform>> result;
    for (Object* child : row.Children()) {
        // Children without a rectangle take no part in the layout.
        if (RectTransform* rect = RectTransform::Of(*child)) result.emplace_back(rect);
    }
    return result;
}

bool Shown(const Ref<RectTransform>& child) { return child && child->object->ActiveSelf(); }

void SetX(RectTransform& rect, float x) { rect.SetAnchoredPosition({x, rect.AnchoredPosition().y}); }

}

void CustomHorizontalLayoutGroup::LayoutElements() {
    children = ChildrenOf(*object);
    UpdateChilds();
}

void CustomHorizontalLayoutGroup::UpdateChilds() {
    // Starting one gap below zero leaves gaps only between children: 40 and 60 wide with spacing 5
    // make 105. An empty row would be negative, hence the clamp.
    float width = -spacing;
    for (const Ref<RectTransform>& child : children) {
        if (Shown(child)) width += child->Size().x + spacing;
    }
    width = std::max(width, 0.0f);
    float at = -width / 2, way = ReverseChildOrder ? -1.0f : 1.0f;
    for (const Ref<RectTransform>& child : children) {
        if (!Shown(child)) continue;
        // In that row of 105 the centres come to -32.5 and 22.5; reversed, to 32.5 and -22.5.
        SetX(*child, way * (at + child->Size().x / 2));
        at += child->Size().x + spacing;
    }
    if (MyRectTransform) MyRectTransform->SetSize(Axis::X, width + offsetX);
}

void HorizontalLayGroupCustom::ArrangeChildren() {
    children = ChildrenOf(*object);
    UpdateChilds();
}

void HorizontalLayGroupCustom::UpdateChilds() {
    float sum = 0;
    for (const Ref<RectTransform>& child : children) {
        if (!Shown(child)) continue;
        // Counts leftwards from zero: 40 and 60 wide with spacing 5 land at -20 and -75.
        SetX(*child, -(sum + child->Size().x / 2));
        sum += child->Size().x + spacing;
    }
    // Here the gap after the last child counts too, so that row is 110 wide.
    if (RectTransform* own = RectTransform::Of(*object)) own->SetSize(Axis::X, sum);
}

void HorizontalLayoutGrupCusNew::ArrangeChildren() {
    children = ChildrenOf(*object);
    UpdateChildren();
}

void HorizontalLayoutGrupCusNew::UpdateChildren() {
    float sum = 0;
    for (const Ref<RectTransform>& child : children) {
        // Only missing children are skipped; an inactive one keeps its place in the row.
        if (!child) continue;
        child->SetAnchoredPosition({sum + child->Size().x / 2, 0});
        sum += child->Size().x + spacing;
    }
    RectTransform* own = RectTransform::Of(*object);
    if (!own) return;
    // Takes off the gap after the last child; the clamp keeps an empty row at 0 instead of
    // -spacing.
    own->SetSize(Axis::X, std::max(sum - spacing, 0.0f));
    own->SetPivot({0.5f, 0.5f});
    own->SetAnchoredPosition({0, 0});
}
