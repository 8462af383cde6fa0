#pragma once

// A part of a room that shows itself while the room is selected: the range of a gun.
class I_ShowOnSelected {
public:
    virtual ~I_ShowOnSelected() = default;
    virtual void OnSelected() = 0;
    virtual void OnDeselected() = 0;
};
