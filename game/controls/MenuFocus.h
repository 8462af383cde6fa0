#pragma once

#include "engine/object/Component.h"

class Control;
class Controller;
class InputPlayer;
struct SelectEvent;

// Selects what a window begins with, and shows it, unless he has the mouse or a finger in use.
void SelectForKeys(const Ref<Control>& control);

// Keeps something selected for whoever plays with keys or a gamepad, and nothing for the mouse.
class InputDeviceWatcher : public Component {
public:
    static inline Ref<InputDeviceWatcher> Instance;

    void SetCurrentDefault(Ref<Control> sel) { _currentDefault = sel; }   // of the menu that is open
    void ClearCurrentDefault(Ref<Control> sel);                           // if it is still that one
    void SetLastSelected(Ref<Object> go);
    void ReselectUI();   // what was selected last, else the menu's default

    void OnCreate();
    void OnDestroy();

private:
    void OnControllerChange(const Controller& controller);

    InputPlayer* _player = nullptr;
    Ref<Object> _lastSelected;
    Ref<Control> _currentDefault;
};

// Gives a menu a control that is selected first, for whoever plays with keys or a gamepad.
class MenuFocusBootstrap : public Component {
public:
    Ref<Control> ExplicitDefault;   // none: the first one that can be used
    bool SelectOnEnable = true;

    Ref<Control> FindFirstSelectable() const;
    void ReselectNow();

    void OnEnable();
    void OnDisable();

private:
    Routine SelectFirst();
    Ref<Control> _resolvedDefault;
};

class RememberAsLastSelected : public Component {
public:
    void OnSelect(SelectEvent& event);
};
