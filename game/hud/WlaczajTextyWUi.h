#pragma once

#include "engine/object/Component.h"

class Label;

// Large texts over a run: all is done, the lander is full, it is over. The last one is followed by what he reached, with a
// mark at each record.
class WlaczajTextyWUi : public Component {
public:
    Ref<Object> TextLevelClearObj, TextGameOverObj, TextShipIsFull;
    Ref<Label> TextNaKoniec;

    void TextLevelClear();
    void TextGameOver();
    void ShipIsFull();
    void WlaczNapisyKoncowe();

    void OnEnable();
    void OnDisable();
};
