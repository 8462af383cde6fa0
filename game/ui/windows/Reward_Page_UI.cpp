/*
 * Puts a ready picture and its amount into a small window, which closes after 1.5 real seconds, or
 * earlier on cancel while it is the topmost scene. Both ways out go through BtnExit.
 */
#include "game/ui/windows/Reward_Page_UI.h"

#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectTransform.h"
#include "game/dialogs/views/DialogNavigationUtility.h"
#include "game/interface/InGameUILoader.h"
#include "game/ui/windows/Revive_UI.h"

DESCRIBE(Reward_Page_UI, MyLoader, Kontener, text, BtnExit)

void Reward_Page_UI::Inicjuj(Ref<Object> copy, const std::string& amount) {
    Log::Message("Inicjuj");
    copy->SetParent(Kontener->object, false);
    copy->SetActive(true);
    copy->SetLocalPosition({});
    copy->SetLocalScale(1);
    copy->SetSiblingIndex(0);
    text->SetText(amount);
    StartRoutine(CloseSoon());
}

Routine Reward_Page_UI::CloseSoon() {
    co_await RealSeconds(1.5f);
    // Revive_UI doesn't count while this page exists; afterwards the player gets the full time
    // again.
    if (Revive_UI::instance) Revive_UI::instance->ResetCzasOdliczania();
    BtnExit();
}

void Reward_Page_UI::Update() {
    if (DialogNavigationUtility::IsCancelPressedThisFrame() && MyLoader->CzyScenaJestNajwyzsza()) BtnExit();
}

void Reward_Page_UI::BtnExit() { MyLoader->UnloadUI(); }
