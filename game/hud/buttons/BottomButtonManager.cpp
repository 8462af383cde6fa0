/*
 * Slides in a bar with one or two buttons and decides what the main one does. Each method that
 * shows something calls Show first, which resets the marks, the size and the place, and then sets
 * its own style, text and click; done the other way round, Show would undo part of it. OnClick
 * runs the action stored last. LateUpdate leaves the width alone unless serviceButtonCount says
 * that the ship's own buttons are shown.
 */
#include "game/hud/buttons/BottomButtonManager.h"

#include <algorithm>

#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "game/interface/Themes.h"
#include "game/interface/UITweener.h"
#include "game/ship/guns/ObslugaDzialek.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/walls/RoomInfo.h"

DESCRIBE(BottomButtonManager, UITweenerSkr, BtnKontener, Btn, extinguishButton, CzyMnieStacText, affordable, about, backKey, OnClick, OnClickExtinguish)

static constexpr float OneButton = 400, TwoButtons = 832, Height = 116;   // canvas units

void BottomButtonManager::Show(bool main, bool extinguish) {
    serviceButtonCount = 0;
    CzyMnieStacText->object->SetActive(false);
    affordable->SetActive(false);
    about->SetActive(false);
    backKey->SetActive(false);
    Btn->object->SetActive(main);
    extinguishButton->object->SetActive(extinguish);
    BtnKontener->object->SetActive(true);
    BtnKontener->SetSize({OneButton, Height});
    constexpr float Middle = 0.5f;
    PutAt(Middle, 0);
    UITweenerSkr->Show();
    // The main button is shared, and ShowExitDzialkoBtn turns its keys off, so they have to come
    // back here.
    if (main) Btn->_button->takesKeys = true;   // until it is shown for the first time it has none
    (main ? Btn : extinguishButton)->_button->Select();
}

void BottomButtonManager::PutAt(float part, float x, float lower) {
    constexpr float Usual = -120;   // out of sight: the bar slides up from there
    RectTransform& place = *object->Get<RectTransform>();
    place.SetAnchors({part, 0});
    place.SetAnchoredPosition({x, Usual - lower});
}

void BottomButtonManager::OnClick() {
    // The stored actions may use MyShip_Manager::instance unchecked, so it is tested here. An
    // empty function would throw when called.
    if (MyShip_Manager::instance && click) click();
}

void BottomButtonManager::OnClickExtinguish() {
    if (MyShip_Manager::instance) MyShip_Manager::instance->BtnExtinguishAllClicked();
}

void BottomButtonManager::ShowButtom(Ref<RoomInfo> roomInfo, bool improvable) {
    const std::string term = "_" + roomInfo->NameRoom + "_Tytul", title = Language::Text(term);
    Log::Message("Tytul: " + term, this);
    Show(true, false);
    Btn->ChangeStyle(improvable ? Style::Secondary : Style::Primary);
    affordable->SetActive(improvable);
    about->SetActive(!improvable);
    Btn->SetOneLineText(title.empty() ? "..." : title);
    click = [] { MyShip_Manager::instance->BtnBottomClicked(); };
}

void BottomButtonManager::ShoFixButton(Ref<Room_DestrManager> room_DestrManager) {
    MyShip_Manager& ship = *MyShip_Manager::instance;
    Show(true, false);
    // This local hides the member of the same name; that mark was already switched off by Show.
    bool affordable = ship.CzyMnieStacNaNaprawPokoju();
    CzyMnieStacText->object->SetActive(!affordable);
    Btn->ChangeStyle(affordable ? Style::Secondary : Style::Disable);
    Btn->SetTextUpAndIconAndText(Language::Text("fix"), Zasoby::Ruda, std::to_string(ship.KosztNaprawyPokju(room_DestrManager)));
    click = [] { MyShip_Manager::instance->BtnFixClicked(); };
}

void BottomButtonManager::ShowShipServiceButtons(int repairCost, bool showFix, bool showFire, bool canExtinguish) {
    Show(showFix, showFire);
    Btn->ChangeStyle(Style::Secondary);
    Btn->SetTextUpAndIconAndText(Language::Text("FixAll"), Zasoby::Ruda, std::to_string(repairCost));
    click = [] { MyShip_Manager::instance->BtnFixAllClicked(); };
    extinguishButton->ChangeStyle(canExtinguish ? Style::Secondary : Style::Disable);
    extinguishButton->_button->SetInteractable(canExtinguish);
    extinguishButton->SetTextUpAndIconAndText(Language::Text("ExtinguishAll"), Zasoby::Water, std::to_string(MyShip_Manager::ExtinguishAllWaterCost));
    // Only both together make the bar wide; otherwise it keeps the width of one button.
    serviceButtonCount = showFix && showFire ? 2 : 1;
    // Show has just set the width of one button. Without this call, two would stand at that width
    // until the next regular LateUpdate.
    LateUpdate();
}

void BottomButtonManager::ShowExitDzialkoBtn() {
    Show(true, false);
    Btn->ChangeStyle(Style::Secondary);
    Btn->SetOneLineText(Language::Text("LeaveGun"));
    backKey->SetActive(true);
    Btn->_button->takesKeys = false;   // who aims and fires must not press it
    // Show has just selected the button; this undoes it.
    EventSystem::Current()->Select(nullptr);
    click = [] { ObslugaDzialek::instance->OpuscDzialko(); };
    // Small and in the corner: he has to see who comes from below.
    constexpr Vector2 Small(340, 84);
    constexpr float FromEdge = 20, Lower = 36;
    BtnKontener->SetSize(Small);
    // With part 0, x counts from the left edge: 20 + 340 / 2 = 190 is the middle of the small
    // button, which leaves 20 units free beside it.
    PutAt(0, FromEdge + Small.x / 2, Lower);
}

// Never wider than the screen.
void BottomButtonManager::LateUpdate() {
    if (serviceButtonCount == 0) return;
    float wanted = serviceButtonCount == 2 ? TwoButtons : OneButton;
    // Leaves 48 units free in all, but doesn't go below 100: in a parent 800 wide, two buttons get
    // 752 instead of 832.
    if (RectTransform* around = RectTransform::Of(*object->Parent())) wanted = std::min(wanted, std::max(around->Size().x - 48, 100.0f));
    BtnKontener->SetSize(Axis::X, wanted);
}

void BottomButtonManager::Hide() {
    // From now on LateUpdate no longer touches the width, even while the bar slides out.
    serviceButtonCount = 0;
    UITweenerSkr->Disable(nullptr);
}
