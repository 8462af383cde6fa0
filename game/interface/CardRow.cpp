/*
 * Fits a row of cards to the height of its window, scrolls a chosen one to the middle and keeps
 * track of which is there. Arrange has to run before ScrollTo, which relies on the window size and
 * row scale that it sets. Update repeats both when the viewport changes, then works out the middle
 * card anew.
 */
#include "game/interface/CardRow.h"

#include <algorithm>

#include "engine/animation/Tween.h"
#include "engine/object/Describe.h"
#include "engine/ui/ScrollView.h"
#include "game/interface/Rows.h"

DESCRIBE(CardRow, cards, view)

void CardRow::Arrange() {
    cards->ArrangeChildren();
    RectTransform& row = *RectTransform::Of(*cards->object);
    shown = view->viewport->Size();
    float scale = shown.y / row.Size().y;
    row.object->SetLocalScale(scale);
    // In the row's own units: a window of 1200 x 300 and a row of 1000 x 600 give scale 0.5, a
    // window 2400 wide and margins of 700. A row of 3000 gets the minimum of 24.
    margin = std::max((shown.x / scale - row.Size().x) / 2, 24.0f);
    row.SetSize(Axis::X, row.Size().x + 2 * margin);
    for (const Ref<RectTransform>& card : cards->children) card->SetAnchoredPosition(card->AnchoredPosition() + Vector2(margin, 0));
    if (cards->children.size() > 1) view->sensitivity = (cards->children[1]->AnchoredPosition().x - cards->children[0]->AnchoredPosition().x) * scale;
}

void CardRow::ScrollTo(int card, float seconds) {
    if (card < 0 || card >= std::ssize(cards->children)) return;
    const RectTransform &one = *cards->children[static_cast<size_t>(card)], &row = *RectTransform::Of(*cards->object);
    float window = shown.x / row.object->LocalScale().x, hidden = row.Size().x - window;
    // With a window of 2400 and a row of 3048, 648 are hidden; a card at 1524 gives 324 / 648 =
    // 0.5. A row that fits has nothing to divide by and stays at 0.
    float goal = hidden > 0 ? Clamp01((one.AnchoredPosition().x - window / 2) / hidden) : 0;
    view->Stop();
    Tweens::Kill(view);
    middle = card;
    if (seconds <= 0) return view->SetHorizontalPosition(goal);
    Tweens::To(view, [this] { return view->HorizontalPosition(); }, [this](float at) { view->SetHorizontalPosition(at); }, goal, seconds)
        .SetEase(Ease::InOutQuad)
        .SetRealTime();
}

void CardRow::Update() {
    const std::vector<Ref<RectTransform>>& all = cards->children;
    if (all.empty()) return;
    if (view->viewport->Size() != shown) {
        Arrange();
        ScrollTo(middle, 0);
    }
    const float scrolled = view->HorizontalPosition(), here = view->viewport->WorldCenter().x;
    auto away = [here](const Ref<RectTransform>& card) { return std::fabs(card->WorldCenter().x - here); };
    constexpr float End = 0.01f;   // there he looks at the first or last one
    // At the ends the clamped scroll can't bring the outermost card to the centre, so the nearest
    // one might be its neighbour.
    if (scrolled < End || scrolled > 1 - End) middle = scrolled < End ? 0 : static_cast<int>(all.size()) - 1;
    else middle = static_cast<int>(std::ranges::min_element(all, {}, away) - all.begin());
}
