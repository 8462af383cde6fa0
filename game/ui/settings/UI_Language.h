#pragma once

#include <string>
#include <vector>

#include "engine/object/Component.h"

class CustomButton;
class Label;

// A button for each language of the game; the one that is pressed counts at once and from now on.
class UI_Language : public Component {
public:
    Ref<Label> WybranyJezykTekst;              // shows the present one
    Ref<CustomButton> ButtonPref;              // copied for each
    std::vector<std::string> ListaJezykow;     // their codes
    std::vector<Ref<Object>> BtnZespamowane;   // their buttons

    void OnClick(int Index);

    void Start();
    void OnEnable();

private:
    void SelectCurrent();
};
