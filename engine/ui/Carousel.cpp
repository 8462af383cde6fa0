/*
 * Lays a few reusable cells in a row and slides them so that the chosen item comes to the middle.
 * SetCount makes the cells, Select changes the chosen item and tells cells, buttons and listeners,
 * and Update eases place, a fractional item index, towards it. A drag writes place directly; when
 * it ends, Select picks an item and Update takes over again.
 */
#include "engine/ui/Carousel.h"

#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Picture.h"

DESCRIBE(Carousel, selected, cellTemplate, firstCount, distance, farScale, previous, next, SelectNext, SelectPrevious)
DESCRIBE(PictureCell, pictures)

void PictureCell::ShowItem(Carousel&, int item) {
    Ref<Picture> picture = object->Get<Picture>();
    if (picture && item < static_cast<int>(pictures.size())) picture->SetSprite(pictures[static_cast<size_t>(item)]);
}

void Carousel::Start() {
    if (firstCount > 0 && count == 0) SetCount(firstCount);
}

void Carousel::SetCount(int items) {
    for (const Cell& cell : cells) Destroy(cell.object);
    cells.clear();
    count = items;
    chosen = -1;
    place = 0;
    if (!cellTemplate || items <= 0) return;
    // As many as can be seen, and one on each side that comes in.
    int seen = CeilToInt(RectTransform::Of(*object)->Size().x / std::max(distance, 1.0f)) + 2;
    // A width of 900 with distance 300 gives seen = 3 + 2 = 5, so 20 items share five cells, while
    // 2 items get two.
    for (int i = 0; i < std::min(items, std::max(seen, 3)); ++i) {
        Ref<Object> cell = Copy(cellTemplate, object);
        cell->SetActive(true);
        cells.push_back({cell, -1});
    }
    // Show comes first: it gives the cells their items, so that Tell in Select finds the one with
    // item 0.
    Show();
    Select(0);
}

void Carousel::Tell(int item, bool isSelected) {
    // Goes through a copy, since a listener may call SetCount and replace the cells meanwhile.
    for (const Cell& cell : std::vector<Cell>(cells)) {
        if (cell.item != item || !cell.object) continue;
        for (const Ref<CarouselCell>& one : cell.object->GetAllBelow<CarouselCell>(true))
            isSelected ? one->ItemSelected() : one->ItemDeselected();
    }
}

void Carousel::Select(int item) {
    if (count == 0) return;
    item = Clamp(item, 0, count - 1);
    if (item == chosen) return;
    int before = std::exchange(chosen, item);
    Tell(before, false);
    Tell(chosen, true);
    if (previous) previous->SetActive(chosen > 0);
    if (next) next->SetActive(chosen < count - 1);
    selected.Raise(chosen);
}

void Carousel::Show() {
    int used = static_cast<int>(cells.size());
    int first = Clamp(RoundToInt(place) - used / 2, 0, count - used);
    for (int item = first; item < first + used; ++item) {
        // With 5 cells, 20 items and place 7.4 the row is items 5 to 9. At 7.6 it is 6 to 10, and
        // by the remainder only the cell of item 5 changes, to item 10.
        Cell& cell = cells[static_cast<size_t>(item % used)];
        if (!cell.object) continue;
        if (cell.item != item) {
            cell.item = item;
            for (const Ref<CarouselCell>& one : cell.object->GetAllBelow<CarouselCell>(true)) {
                one->ShowItem(*this, item);
                if (item == chosen) one->ItemSelected();
            }
        }
        float aside = static_cast<float>(item) - place;
        if (RectTransform* rect = RectTransform::Of(*cell.object)) rect->Pin({0.5f, 0.5f}, {aside * distance, 0});
        cell.object->SetLocalScale(Lerp(1, farScale, std::fabs(aside)));
    }
}

void Carousel::Update() {
    if (cells.empty()) return;
    float goal = dragging ? place : static_cast<float>(chosen);
    // Rests once place equals the goal exactly, which the snap below 0.002 brings about.
    if (!dragging && place == goal) return;
    if (!dragging)
        place =
            std::fabs(goal - place) < 0.002f ? goal : place + (goal - place) * (1 - std::exp(-12 * Time::RealDelta()));
    Show();
}

void Carousel::OnDragBegin(PointerEvent& event) {
    dragging = event.Left() && RectTransform::Of(*object)->ScreenToLocal(event.position, grip);
    gripPlace = place;
}

void Carousel::OnDrag(PointerEvent& event) {
    Vector2 now;
    if (!dragging || !RectTransform::Of(*object)->ScreenToLocal(event.position, now)) return;
    // Ends 0.4 beyond the first and last item, so that rounding still gives a valid one: with 5
    // items from -0.4 to 4.4.
    place = Clamp(gripPlace - (now.x - grip.x) / std::max(distance, 1.0f), -0.4f, static_cast<float>(count) - 0.6f);
}

void Carousel::OnDragEnd(PointerEvent&) {
    if (!dragging) return;
    dragging = false;
    // A short flick turns it by one.
    float way = place - gripPlace;
    // Grabbed at 2 and let go at 2.2 it goes to 3; at 2.05 it falls back to 2, and at 3.6 it goes
    // to 4.
    Select(std::fabs(way) > 0.12f && std::fabs(way) < 0.5f ? RoundToInt(gripPlace) + (way > 0 ? 1 : -1)
                                                           : RoundToInt(place));
}

void Carousel::OnPointerClick(PointerEvent& event) {
    Vector2 local;
    if (event.Left() && RectTransform::Of(*object)->ScreenToLocal(event.position, local))
        Select(RoundToInt(place + local.x / std::max(distance, 1.0f)));
}
