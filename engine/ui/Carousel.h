#pragma once

#include <vector>

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "engine/ui/RectTransform.h"

class Carousel;
class Sprite;
struct PointerEvent;

// What components on a carousel's cell hear. Cells are used again for other items.
class CarouselCell {
public:
    virtual void ShowItem(Carousel& carousel, int item) = 0;
    virtual void ItemSelected() {}
    virtual void ItemDeselected() {}

protected:
    ~CarouselCell() = default;
};

// A cell that shows a picture for each item.
class PictureCell : public Component, public CarouselCell {
public:
    std::vector<Ref<Sprite>> pictures;
    void ShowItem(Carousel& carousel, int item) override;
};

// A row of cells that turns to the selected item; swipes and taps select too. Cells stand in its own rectangle.
class Carousel : public Component {
public:
    using Needs = Types<RectTransform>;
    AuthoredEvent<int> selected;

    Ref<Object> cellTemplate;   // may be written to until the items are set
    int firstCount = 0;         // items it starts with by itself; 0: SetCount begins
    float distance = 300;       // between the middles of neighbours, canvas units
    float farScale = 0.7f;      // of cells beside the selected one
    Ref<Object> previous, next; // buttons that turn it; shown while there is more that way

    int Count() const { return count; }
    void SetCount(int items);                 // shows the first one; cells are made here
    int Selected() const { return chosen; }   // -1 without items
    void Select(int item);
    void SelectNext() { Select(chosen + 1); }
    void SelectPrevious() { Select(chosen - 1); }

    void Start();
    void OnDragBegin(PointerEvent& event);
    void OnDrag(PointerEvent& event);
    void OnDragEnd(PointerEvent& event);
    void OnPointerClick(PointerEvent& event);
    void Update();

private:
    struct Cell {
        Ref<Object> object;
        int item = -1;
    };
    void Tell(int item, bool isSelected);
    void Show();

    std::vector<Cell> cells;
    int count = 0, chosen = -1;
    float place = 0, gripPlace = 0;   // the item in the middle
    Vector2 grip;
    bool dragging = false;
};
