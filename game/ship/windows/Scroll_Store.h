#pragma once

#include <vector>

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "engine/ui/Carousel.h"

class BudowanieUI;
class CustomButton;
class FeedbackPlayer;
class Label;
class Picture;
class PodstronaSklepu;
class SO_StoreItem;

// A shop page as a carousel: one item in the middle, its name, price and button around it. All of it shows what the item's
// card in the menu does.
class Scroll_Store : public Component {
public:
    Ref<BudowanieUI> menu;
    Ref<Carousel> scrollView;                       // its cells carry a myStoreCell
    Ref<PodstronaSklepu> SO_PodstronaSklepu;
    int SelectedIndex = 0;
    AuthoredEvent<Ref<SO_StoreItem>> OnSelectEvent; // title, price and button listen

    void Show(const std::vector<Ref<SO_StoreItem>>& items);
    void ShowUnlocked();                            // what can be had has changed
    void OnSelectionChanged(int index);
};

// Shows an item of the page: a picture or the thing itself, with a padlock while it can't be had.
class myStoreCell : public Component, public CarouselCell {
public:
    Ref<Scroll_Store> ScrollStoreSkr;
    Ref<Picture> KontToSpamIkon;                    // holds the icon
    Ref<Object> padlock;                            // while it is locked
    Ref<Object> light;                              // behind it: half as bright when it is too dear, red when it is locked
    Ref<SO_StoreItem> SoStoreItem;

    void ShowItem(Carousel& carousel, int item) override;
    void ShowState();
};

// The button below: places the selected item.
class BudujBtn : public Component {
public:
    Ref<SO_StoreItem> SoStoreItem;
    Ref<CustomButton> customButton;
    Ref<Label> later;                               // in its place while the item is locked: from when on it can be had
    Ref<BudowanieUI> menu;
    Ref<FeedbackPlayer> refused;                    // he can't have it

    void OnSelekted(Ref<SO_StoreItem> item);
    void OnClick();
};

// The name of the selected item, or its description.
class TitleText : public Component {
public:
    Ref<Label> customText;
    Ref<BudowanieUI> menu;
    bool describes = false;
    void OnSelekted(Ref<SO_StoreItem> item);
};
