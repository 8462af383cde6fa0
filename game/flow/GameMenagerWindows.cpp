/*
 * Opens windows over the game through InGameUILoader objects. A loader passes the root component
 * of its window to a callback, which fills the window in, or logs an error when the component is
 * missing. The message windows share OpenMessage and the same loader, and differ only in the
 * layout method they call; the short texts share OpenShortInfo. The result of loading matters
 * where something has to be undone or answered when no window comes: a copied reward, a flag that
 * blocks a second opening, or a caller waiting for onFinished.
 */
#include "engine/Engine.h"
#include "engine/language/Language.h"
#include "engine/services/Web.h"
#include "engine/ui/Control.h"
#include "game/common/MyFunction.h"
#include "game/controls/MenuFocus.h"
#include "game/flow/GameMenager.h"
#include "game/flow/startup/ObslugaReklam.h"
#include "game/hints/UI_ShortInfo.h"
#include "game/interface/InGameUILoader.h"
#include "game/interface/Themes.h"
#include "game/save/DataCr.h"
#include "game/ui/windows/Coins_UI.h"
#include "game/ui/windows/ComercialBreak_UI.h"
#include "game/ui/pieces/Makers.h"
#include "game/ui/windows/NeedMoney_UI.h"
#include "game/ui/windows/Reward_Page_UI.h"
#include "game/ui/windows/WindowTwoBtn_UI.h"

// Opens the message window and lets `fill` lay it out. `missing` is logged when the window lacks its component.
static bool OpenMessage(const Ref<InGameUILoader>& loader, const char* missing, std::function<void(::WindowTwoBtn_UI&)> fill,
                        std::function<void()> otherwise = nullptr) {
    // The lambda captures by value, so it does not depend on the caller's strings and actions
    // still existing when the loader runs it.
    return loader->LoadAndGetRootObj<::WindowTwoBtn_UI>([=](Ref<::WindowTwoBtn_UI> window) {
        if (window) return fill(*window);
        Log::Error(missing);
        if (otherwise) otherwise();
    });
}

// The returned value is the loader's answer, which AskForRateApp uses to decide whether it must
// call onFinished itself.
bool GameMenager::Window2ButtonsInfo(const std::string& Title, const std::string& Text, const std::string& BtnYestText,
                                     const std::string& BtnNoText, Action OnYes, Action OnNo, Action onClosed, bool keysBeginAtNo) {
    auto fill = [=](::WindowTwoBtn_UI& window) {
        window.OnClosed = onClosed;
        window.JakieOkno(Title, Text, BtnYestText, BtnNoText, OnYes, OnNo);
        if (!keysBeginAtNo) return;
        // The focus component is searched for below the window's object and dereferenced
        // unchecked, so a window opened with keysBeginAtNo must contain one.
        MenuFocusBootstrap& focus = *window.object->GetBelow<MenuFocusBootstrap>(true);
        focus.ExplicitDefault = window.BtnLeft->_button;
        // ExplicitDefault is set before the focus goes off and on again, so that the restart
        // already finds the left button as its default.
        for (const bool on : {false, true}) focus.SetEnabled(on);   // it begins anew
    };
    // onClosed is also passed as the fallback: when the window lacks its component there is
    // nothing to close, and the caller still hears that the question is over.
    return OpenMessage(WindowTwoBtn_UI, "WindowTwoBtn_UI is null", fill, onClosed);
}

bool GameMenager::WindowWithTwoTextAndTwoButtons(const std::string& Title, const std::string& TextUp, const std::string& TextLeft,
                                                 const std::string& TextRight, const std::string& BtnLeftText,
                                                 const std::string& BtnRightText, Action OnLeft, Action OnRight) {
    return OpenMessage(WindowTwoBtn_UI, "WindowTwoText_UI is null", [=](::WindowTwoBtn_UI& window) {
        window.OknoTwoTextAndTwoButtons(Title, TextUp, TextLeft, TextRight, BtnLeftText, BtnRightText, OnLeft, OnRight);
    });
}

bool GameMenager::WindowThreTextAndOnaButtons(const std::string& Title, const std::string& TextUp, const std::string& TextLeft,
                                              const std::string& TextRight, const std::string& BtnLeftText, Action OnRight) {
    return OpenMessage(WindowTwoBtn_UI, "WindowTwoText_UI is null", [=](::WindowTwoBtn_UI& window) {
        window.OknoThreTextAndOnaButtons(Title, TextUp, TextLeft, TextRight, BtnLeftText, OnRight);
    });
}

bool GameMenager::WindowOneButtonOneText(const std::string& Title, const std::string& Text, const std::string& BtnRightText, Action OnYes) {
    Log::Message("WindowOneButtonOneText");
    return OpenMessage(WindowTwoBtn_UI, "WindowOneButtonOneText_UI is null",
                       [=](::WindowTwoBtn_UI& window) { window.JedenTextJedenButton(Title, Text, BtnRightText, OnYes); });
}

// --- Short texts -----------------------------------------------------------------------------------------------------

static void OpenShortInfo(const Ref<InGameUILoader>& loader, void (UI_ShortInfo::*show)(const std::string&, bool), const std::string& text,
                          bool typed) {
    // All three placements use the same loader, so a text that is still shown has to be unloaded
    // before the next one is loaded.
    if (UI_ShortInfo::instance) loader->UnloadUI();   // the new one takes its place
    loader->LoadAndGetRootObj<UI_ShortInfo>([=](Ref<UI_ShortInfo> info) {
        // The member pointer selects the placement, and is called on the component once the window
        // exists.
        if (info) ((*info).*show)(text, typed);
        else Log::Error("UI_ShortInfo is null");
    });
}

void GameMenager::OpenShowInfoOpisTop(const std::string& Text, bool Animuj) {
    OpenShortInfo(UI_ShowInfoLoader, &UI_ShortInfo::SetOpisTextSizeUp, Text, Animuj);
}
void GameMenager::OpenShowInfoOpisMiddle(const std::string& Text, bool Animuj) {
    OpenShortInfo(UI_ShowInfoLoader, &UI_ShortInfo::SetOpisTextSizeMiddle, Text, Animuj);
}
void GameMenager::OpenShowInfoOpisDown(const std::string& Text, bool Animuj) {
    OpenShortInfo(UI_ShowInfoLoader, &UI_ShortInfo::SetOpisTextSizeDown, Text, Animuj);
}

// --- Shortages and rewards -------------------------------------------------------------------------------------------

void GameMenager::RewardPage(Ref<Object> ObjToSpam, const std::string& Text) {
    // The page receives an inactive copy, made before loading starts, so the callback does not
    // need the original object. Until Inicjuj takes it, this method has to destroy the copy on
    // each path that fails.
    Ref<Object> copy = CopyInactive(ObjToSpam);
    Log::Message("ObjToSpam2" + copy->name);
    bool opens = Reward_Page_UI->LoadAndGetRootObj<::Reward_Page_UI>([copy, Text](Ref<::Reward_Page_UI> page) {
        if (page) return page->Inicjuj(copy, Text);
        Log::Error("DajNagrode Reward_Page_UI is null");
        Destroy(copy);
    });
    // Here the loader has refused, so no page will take the copy. The other failure, a page
    // without its component, is handled in the callback above.
    if (!opens) Destroy(copy);
}

void GameMenager::BrakujeKasu(Zasoby::ItemType Typ, int Ile) {
    bool currency = Typ == Zasoby::Gems || Typ == Zasoby::Coins;   // the store that has them is one for phones
    // A shortage of gems or coins is only logged when not on a phone; for other item types the
    // window opens on every platform.
    if (currency && !Engine::IsPhone()) return Log::Message("BrakujeKasu - nie otwieram okna");
    if (OtwieramOknoBrakujeKasu) return;
    // The flag holds the loader's answer: true makes further calls return early, while a refused
    // load leaves it false, so the next shortage can try again.
    OtwieramOknoBrakujeKasu = NeedMoney_UI->LoadAndGetRootObj<::NeedMoney_UI>([this, Typ, Ile](Ref<::NeedMoney_UI> window) {
        if (window) return window->WhatNeed(Typ, Ile);
        Log::Error("NeedMoney_UI is null");
        OtwieramOknoBrakujeKasu = false;
    });
}

void GameMenager::OpecCoinStoreOnOferty() {
    // The category is chosen before loading, so the store can already find it while it is being
    // set up.
    MyFunctionSkr->KategoriaSklepu = KategorieSklepu::Oferty;
    Coins_Page->LoadAndGetRootObj<Coins_UI>([](Ref<Coins_UI> store) {
        if (store) store->UstawNaOferty();
        else Log::Error("Coins_Page_UI is null");
    });
}

// --- The game's own questions ----------------------------------------------------------------------------------------

void GameMenager::AskForRateApp(Action onFinished) {
    Ref<DataCr> data = DataCr::instance;
    // The order of the tests matters, as data must exist before its level and flag are read. Level
    // 3 is still too early and level 4 is the first that asks.
    bool due = Engine::IsPhone() && data && data->InstDataKlas->Level > 3 && !data->LoadBool("OcenilAplikacje");
    // Both buttons save the flag, so a No counts as an answer just like a Yes, and later calls
    // skip the question.
    auto answered = [] { DataCr::instance->SaveBool("OcenilAplikacje", true); };
    auto rate = [answered] {
        answered();
        Web::OpenPage(Makers::Ours().storePage);
    };
    // When the question is not due, the short circuit keeps the window from being loaded and
    // leaves asked false.
    bool asked = due && Window2ButtonsInfo(Language::Text("Do you like this game?"), Language::Text("RATE APP OPIS"), Language::Text("Yes"),
                                           Language::Text("No"), rate, answered, onFinished);
    // With a window open, onFinished arrives through its OnClosed. Without one it is called here,
    // so that whoever waits can go on.
    if (!asked && onFinished) onFinished();
}

void GameMenager::OknoExitGame() {
    // The last argument puts the key focus on the left button, so that confirming at once does not
    // quit the game.
    Window2ButtonsInfo(Language::Text("Quit"), Language::Text("Are you sure?"), Language::Text("Yes"), Language::Text("No"), Engine::Quit,
                       nullptr, nullptr, true);
}

void GameMenager::TryOpenComercialBreak() {
    // The instance is tested before it is asked, and off phones the advertising object is not
    // consulted at all.
    bool due = Engine::IsPhone() && ObslugaReklam::instance && ObslugaReklam::instance->CzyPokazacInterstitial();
    // The flag covers a window that this method has opened; asking the loader also covers a scene
    // that is already loaded.
    if (!due || ComercialBreakOpen || ComercialBreak_UI->CzyTakaScenaJestJuzWczytana()) return;
    ComercialBreakOpen = ComercialBreak_UI->LoadAndGetRootObj<::ComercialBreak_UI>([this](Ref<::ComercialBreak_UI> window) {
        if (window) return;
        Log::Error("ComercialBreak_UI is null");
        ComercialBreakOpen = false;
    });
}
