#include "game/ui/windows/Team_UI.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/animation/Tween.h"
#include "engine/input/Controllers.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/ui/Control.h"
#include "engine/ui/ScrollView.h"
#include "game/controls/MenuFocus.h"
#include "game/crew/roster/ZalogantData.h"
#include "game/flow/GameMenager.h"
#include "game/interface/InGameUILoader.h"
#include "game/save/Actions.h"
#include "game/save/DataCr.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ui/pieces/CrewProfileCard.h"
#include "game/ui/pieces/Rows.h"

DESCRIBE(Team_UI, Wind_Prefab, KontenerDoSpamowaina, scrollRect, MojaScenaLoader, BtnExitObj, ExitButton, BtnExit)

void Team_UI::Start() {
    standstill.Begin(0.001f);
    if (const Ref<MyShip_Manager>& ship = MyShip_Manager::instance) {
        ship->WylaczZaznaczonyRoom();
        ship->SetObecnyStanInterfacu(MyShip_Manager::StanInterfacu::TylkoResourcyNaGorze);
        GameMenager::instance->StopSterowanieZajaca();
    }
    BuildRow();
}

void Team_UI::OnDestroy() {
    if (!Engine::Playing()) return;
    if (const Ref<MyShip_Manager>& ship = MyShip_Manager::instance) {
        ship->SetObecnyStanInterfacu(MyShip_Manager::StanInterfacu::SterujLudkiem);
        if (GameMenager::instance) GameMenager::instance->StartSterowanieZajaca();
    }
    standstill.End();
}

// --- The row

void Team_UI::BuildRow() {
    if (!DataCr::instance) return;
    PlayerData& saved = *DataCr::instance->InstDataKlas;
    std::vector<Shared<ZalogantData>> everybody;
    for (const auto& [name, member] : saved.DictMyZaloganci) everybody.push_back(member);
    std::ranges::stable_partition(everybody, [](const Shared<ZalogantData>& member) { return member->Zdrowie <= 0; });
    saved.PlayerZalogData->Name = "Player";
    everybody.insert(everybody.begin(), saved.PlayerZalogData);
    for (const Shared<ZalogantData>& one : everybody) {
        Ref<CrewProfileCard> card = Copy(Wind_Prefab, KontenerDoSpamowaina->object)->Get<CrewProfileCard>();
        card->Inicjalizacja(one, one == saved.PlayerZalogData);
        Zespamowane.push_back(card);
    }
    Arrange();
    ScrollTo(0);
    KontenerDoSpamowaina->object->Add<MenuFocusBootstrap>();   // keys begin at the first card
}

// As large as the view is high; in its middle, as long as all of them can be seen.
void Team_UI::Arrange() {
    KontenerDoSpamowaina->ArrangeChildren();
    RectTransform& row = *RectTransform::Of(*KontenerDoSpamowaina->object);
    shown = scrollRect->viewport->Size();
    float scale = shown.y / row.Size().y;
    row.object->SetLocalScale(scale);
    margin = std::max((shown.x / scale - row.Size().x) / 2, 24.0f);
    row.SetSize(Axis::X, row.Size().x + 2 * margin);
    for (const Ref<CrewProfileCard>& card : Zespamowane) {
        RectTransform& rect = *RectTransform::Of(*card->object);
        rect.SetAnchoredPosition(rect.AnchoredPosition() + Vector2(margin, 0));
    }
}

void Team_UI::ScrollTo(int index) {
    if (index < 0 || index >= static_cast<int>(Zespamowane.size())) return;
    const RectTransform& card = *RectTransform::Of(*Zespamowane[static_cast<size_t>(index)]->object);
    const RectTransform& row = *RectTransform::Of(*KontenerDoSpamowaina->object);
    float hidden = row.Size().x - shown.x / row.object->LocalScale().x;
    float goal = hidden > 0 ? Clamp01((card.AnchoredPosition().x - card.Size().x / 2 - margin) / hidden) : 0;
    Tweens::To(scrollRect, [this] { return scrollRect->HorizontalPosition(); }, [this](float at) { scrollRect->SetHorizontalPosition(at); }, goal, 0.5f)
        .SetEase(Ease::InOutQuad)
        .SetRealTime();
}

Ref<CrewProfileCard> Team_UI::CardOf(const Shared<ZalogantData>& record) const {
    auto found = std::ranges::find_if(Zespamowane, [&](const Ref<CrewProfileCard>& card) { return card->ZalogantDataWczytana == record; });
    return found == Zespamowane.end() ? nullptr : *found;
}

void Team_UI::BtnBuyClick(Shared<ZalogantData> zalogantData) {
    Ref<CrewProfileCard> card = CardOf(zalogantData);
    if (!card) return;
    if (!card->CzyMnieStac) {
        ZasobyNaStatku::PlayRefused();
        return GameMenager::instance->BrakujeKasu(Zasoby::Coins, card->Cena);
    }
    if (ZasobyNaStatku::instance) ZasobyNaStatku::instance->PobierzZasoby(Zasoby::Coins, card->Cena);
    card->GetUpgradeEfekt();
    Actions::SprawdzNaCoMnieStac.Raise();
}

// --- Leaving

void Team_UI::Update() {
    if (scrollRect->viewport->Size() != shown) Arrange();   // the phone was turned
    if (!MojaScenaLoader->CzyScenaJestNajwyzsza()) return;
    if (Input::WentDown(Key::Escape)) return BtnExit();
    const InputPlayer* player = Controllers::Player(0);
    if (!player || !player->WentDown("UICancel")) return;
    if (ExitButton->IsSelected()) BtnExit();
    else ExitButton->Select();
}

void Team_UI::BtnExit() { MojaScenaLoader->UnloadUI(); }
