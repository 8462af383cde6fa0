/*
 * Shows a bar whose button is titled after the given room, and passes clicks on to the ship's
 * manager, if there is one.
 */
#include "game/hud/BottomButtonManager.h"

#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/ui/Control.h"
#include "game/flow/interface/Themes.h"
#include "game/flow/interface/UITweener.h"
#include "game/ship/MyShip_Manager.h"
#include "game/ship/RoomInfo.h"

DESCRIBE(BottomButtonManager, UITweenerSkr, Btn, OnClick)

void BottomButtonManager::ShowButtom(Ref<RoomInfo> roomInfo) {
    UITweenerSkr->objectToAnimate->SetActive(true);
    UITweenerSkr->Show();
    // A NameRoom of "Kitchen" gives the key "_Kitchen_Tytul"; an empty title becomes three dots,
    // so the button doesn't look blank.
    std::string term = "_" + roomInfo->NameRoom + "_Tytul", title = Language::Text(term);
    Log::Message("Tytul: " + term, this);
    Btn->SetOneLineText(title.empty() ? "..." : title);
    Btn->_button->Select();
}

void BottomButtonManager::Hide() { UITweenerSkr->Disable(nullptr); }

void BottomButtonManager::OnClick() {
    if (MyShip_Manager::instance) MyShip_Manager::instance->BtnBottomClicked();
}
