#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "engine/object/Object.h"

class ShipEvent;
class ShipEventItem;

// A card for each event aboard, the most urgent one on top. A press flies the view there.
class ShipEventHUD : public Component {
public:
    Ref<Object> itemTemplate, itemsContainer;
    float collapseDelay = 4.5f, stackSpacing = 12;   // s, canvas units
    bool autoCollapse = true;
    Ref<Object> AtakNaStatekKomunitkat;              // seen as long as the ship is attacked
    Ref<Object> SukcessKomunitkat;                   // the ship is defended; it goes by itself

    const std::vector<Ref<ShipEventItem>>& Items() const { return items; }   // from the top
    static bool ShouldHideHUD();
    Event<const std::shared_ptr<ShipEvent>&> AlertClicked;   // its card was pressed
    void SetAutoCollapse(bool on);                   // whether large cards shrink by themselves
    void SetCollapseDelay(float seconds);            // after so long; 0: never
    void CollapseAll();
    bool ExpandEvent(const std::string& id);         // false: there is no card for it

    void OnEnable();
    void LateUpdate();
    void OnDisable();

private:
    void AddItem(const std::shared_ptr<ShipEvent>& event, bool animate);
    void HandleEventAdded(const std::shared_ptr<ShipEvent>& event) { AddItem(event, true); }
    void HandleEventUpdated(const std::shared_ptr<ShipEvent>& event);
    void HandleEventRemoved(const std::shared_ptr<ShipEvent>& event);
    Ref<ShipEventItem> Find(const std::string& id) const;
    void UpdateCollapsing();
    void Relayout(bool animated);
    void PressNext();
    void FinishObronaStatku() { SukcessKomunitkat->SetActive(true); }
    std::vector<Ref<ShipEventItem>> items;
    size_t Next() const;
    size_t pressed = 0;       // card, by whoever has no pointer
    float pressedAt = -100;   // s of real time
};
