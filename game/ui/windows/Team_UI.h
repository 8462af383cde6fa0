#pragma once

#include <vector>

#include "engine/data/Shared.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/ui/windows/Standstill.h"

class Button;
class CardRow;
class CrewProfileCard;
class HorizontalLayoutGrupCusNew;
class InGameUILoader;
class RectTransform;
struct ZalogantData;

// The crew screen: a card for the captain and for each of the crew, in a row. The ship stands still meanwhile.
class Team_UI : public Component {
public:
    static inline Ref<Team_UI> instance;   // while it is open

    Ref<Object> Wind_Prefab;                                 // template of a card
    Ref<HorizontalLayoutGrupCusNew> KontenerDoSpamowaina;    // the row
    Ref<CardRow> scrollRect;
    Ref<InGameUILoader> MojaScenaLoader;
    Ref<Object> BtnExitObj;
    Ref<Button> ExitButton;
    std::vector<Ref<CrewProfileCard>> Zespamowane;           // from left to right

    Ref<CrewProfileCard> CardOf(const Shared<ZalogantData>& record) const;   // none: nobody of the crew
    void BtnBuyClick(Shared<ZalogantData> zalogantData);     // his next level, for coins
    void ScrollTo(int index);
    void BeginAt(const Ref<CrewProfileCard>& card);          // the view and the keys
    void BtnExit();

    void OnCreate() { instance = this; }
    void Start();
    void Update();
    void OnDestroy();

private:
    void BuildRow();
    Standstill standstill;
};
