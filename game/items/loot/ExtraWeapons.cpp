/*
 * Shows buttons for the gadgets the captain has with him and turns a press, a key or a gamepad
 * step into aiming. The manager picks a gadget and calls Activate on its asset, which puts a
 * launcher under the captain and slows time. A piece and the cooldown are spent only when the
 * asset raises used, which the button listens for. While BombaLauncher::instance is set, its
 * bombLauncherSo tells which gadget is being aimed. To change gadgets that launcher has to go
 * first, since OnClicked refuses while one hangs under the captain.
 */
#include "game/items/loot/ExtraWeapons.h"

#include <algorithm>
#include <utility>

#include "engine/input/Controllers.h"
#include "engine/input/Gestures.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/RectTransform.h"
#include "game/common/MyFunction.h"
#include "game/controls/ControlSystemManager.h"
#include "game/controls/IStopSterowanie.h"
#include "game/flow/camera/CameraEffects.h"
#include "game/flow/GameMenager.h"
#include "game/items/loot/BombaLauncher.h"
#include "game/items/windows/SO_CharacterEquipment.h"
#include "game/items/windows/SO_Equipment_Item.h"
#include "game/save/DataCr.h"
#include "game/ui/windows/Standstill.h"

DESCRIBE(ExtraWeaponSO, icon, CoolDownTime, Kolor)
DESCRIBE_FROM(BombLauncherSO, ExtraWeaponSO, ObjektLauncher)
DESCRIBE(ExtraWeapon_Ikon, button, Prel, IkonKontener, Tlo, count, KontToScale, key)
DESCRIBE(ExtraWeapon_Manager, myFuncion, ExtraWeapon_Ikon_IkonPrefab, SpamujToCoMam)

// --- The bomb

static void StopControls(const Ref<Object>& player, bool stop) {
    for (const Ref<IStopSterowanie>& control : player->GetAllBelow<IStopSterowanie>(true)) control->iSterowanie(stop);
}

void BombLauncherSO::Activate(const Ref<Object>& player) {
    StopControls(player, true);
    Ref<BombaLauncher> launcher = Copy(ObjektLauncher, player)->Get<BombaLauncher>();
    launcher->bombLauncherSo = this;
    MyFunction::Shared()->SlowMooo(0.02f, 0.1f);
    if (GameMenager::instance && GameMenager::instance->PostProcessVolume) GameMenager::instance->PostProcessVolume->On();
}

// The player may be gone by now: time and the picture effect are reset in any case, and only the
// controls and the camera need him.
void BombLauncherSO::Deactivate(const Ref<Object>& player) {
    MyFunction::Shared()->EndSlowMotion();
    MyFunction::Shared()->Set_time(1);
    if (player) {
        StopControls(player, GameMenager::instance && GameMenager::instance->IsPlayerInputStopped());   // a window may have opened
        MyFunction::Shared()->KameraBackToPlayer(1);
    }
    if (GameMenager::instance && GameMenager::instance->PostProcessVolume) GameMenager::instance->PostProcessVolume->Off();
}

// --- One button

void ExtraWeapon_Ikon::Show(const Ref<SO_Gadzets>& shown, float cooling) {
    gadget = shown;
    CoolDownTime = cooling;
    gadget->extraWeapon->used.Add(this, &ExtraWeapon_Ikon::Use);
    IkonKontener->SetSprite(gadget->extraWeapon->icon);
    Tlo->SetColor(gadget->extraWeapon->Kolor);
    Look();
}

void ExtraWeapon_Ikon::Use() {
    CoolDownTime = gadget->extraWeapon->CoolDownTime;
    gadget->Dodaj(-1);
    Look();
}

bool ExtraWeapon_Ikon::IsUsable() const {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    return IsReady() && gadget->Ile() > 0 && captain && captain->Active();
}

void ExtraWeapon_Ikon::Look() {
    // Remembered so that Update can compare and redraw only when the answer changes, for instance
    // when the captain becomes inactive.
    usable = IsUsable();
    count->SetText(std::to_string(gadget->Ile()));
    Color color = IkonKontener->GetColor();
    color.a = usable ? 1 : 0.35f;
    IkonKontener->SetColor(color);
    // Ends the endless pulse and goes back to size 1 first; a pulse cut off halfway would
    // otherwise leave the button too large.
    _tweenScale.Kill();
    KontToScale->SetLocalScale(1);
    if (usable) _tweenScale = Tweens::Scale(KontToScale, 1.3f, 0.5f).SetEase(Ease::OutQuad).SetLoops(-1, LoopKind::ThereAndBack);
}

void ExtraWeapon_Ikon::Update() {
    if (!IsReady()) {
        CoolDownTime -= Time::Delta();
        // The share that has cooled down: with 5 s in all and 2 s left it is 1 - 2 / 5 = 0.6. Once
        // ready it drops to 0 instead of staying at 1.
        Prel->SetFillAmount(IsReady() ? 0 : 1 - CoolDownTime / gadget->extraWeapon->CoolDownTime);
    }
    if (IsUsable() != usable) Look();
}

// --- All of them

void ExtraWeapon_Manager::SpamujToCoMam() {
    // The old buttons are kept in this local list while the new ones are made, since the remaining
    // cooldown is read from them below.
    const std::vector<Ref<ExtraWeapon_Ikon>> before = std::exchange(ListaZespamowanych, {});
    for (const Ref<ExtraWeapon_Ikon>& icon : before) Destroy(icon->object);
    if (!DataCr::instance) return;
    for (const Ref<SO_Equipment_Item>& item : Assets::Find<SO_CharacterEquipment>("Captain/Equipment")->Equipped(TypEkwipunku::Gadzets)) {
        Ref<SO_Gadzets> gadget = dynamic_cast<SO_Gadzets*>(item.get());
        // Gear that is no gadget fails the cast; a gadget without a weapon or with no piece left
        // gets no button either.
        if (!gadget || !gadget->extraWeapon || gadget->Ile() < 1) continue;
        Ref<ExtraWeapon_Ikon> icon = Copy(ExtraWeapon_Ikon_IkonPrefab, object)->Get<ExtraWeapon_Ikon>();
        // Matched by gadget, not by position, because the gear may have changed: one with 3 s left
        // goes on from 3, a newly equipped one starts ready at 0.
        const auto same = std::ranges::find(before, gadget, &ExtraWeapon_Ikon::gadget);
        icon->Show(gadget, same == before.end() ? 0 : (*same)->CoolDownTime);   // a look at his gear makes none ready
        ListaZespamowanych.push_back(icon);
    }
}

// The last one counts until it would be ready again: the press that threw it may go on.
bool ExtraWeapon_Manager::HasAny() {
    const auto has = [](const Ref<ExtraWeapon_Ikon>& one) { return one->gadget->Ile() > 0 || !one->IsReady(); };
    // OnDisable leaves instance set, so whether it is active has to be asked as well.
    return instance && instance->ActiveAndEnabled() && std::ranges::any_of(instance->ListaZespamowanych, has);
}

void ExtraWeapon_Manager::OnEnable() {
    instance = this;
    Gestures::touchStarted.Add(this, &ExtraWeapon_Manager::OnTouchStarted);
    CallLater("SpamujToCoMam", 0.1f);
}

void ExtraWeapon_Manager::OnDisable() {
    Gestures::touchStarted.Remove(this, &ExtraWeapon_Manager::OnTouchStarted);
    CancelCalls();
}

void ExtraWeapon_Manager::OnTouchStarted(const Gesture& gesture) {
    if (!gesture.overInterface) return;
    for (int i = 0; i < std::ssize(ListaZespamowanych); ++i) {
        const ExtraWeapon_Ikon& icon = *ListaZespamowanych[static_cast<size_t>(i)];
        if (gesture.picked != icon.object || !icon.button->Usable()) continue;
        const Ref<ExtraWeaponSO>& pressed = icon.gadget->extraWeapon;
        // A reference to the static itself, not a copy: after OnClicked it shows the launcher that
        // is there then, so a press that has just begun the aiming is passed on as well.
        const Ref<BombaLauncher>& aims = BombaLauncher::instance;
        if (aims && aims->bombLauncherSo != pressed && icon.IsUsable()) DestroyNow(aims->object);   // he wants this one instead
        OnClicked(i);
        if (aims && aims->bombLauncherSo == pressed) aims->PressedOnButton(gesture);
        return;
    }
}

void ExtraWeapon_Manager::OnClicked(int Index) {
    Ref<Object> captain = myFuncion->Player;
    if (!captain || myFuncion->PlayerIsDead || captain->GetBelow<BombaLauncher>()) return;
    const ExtraWeapon_Ikon& icon = *ListaZespamowanych.at(static_cast<size_t>(Index));
    if (icon.IsUsable()) icon.gadget->extraWeapon->Activate(captain);
}

// While he aims, the answer is the aimed gadget, whether usable or not; otherwise it is the first
// usable one in list order.
int ExtraWeapon_Manager::NextReady() const {
    const Ref<BombaLauncher>& aims = BombaLauncher::instance;
    const auto meant = [&](const Ref<ExtraWeapon_Ikon>& one) { return aims ? one->gadget->extraWeapon == aims->bombLauncherSo : one->IsUsable(); };
    const auto next = std::ranges::find_if(ListaZespamowanych, meant);
    return next == ListaZespamowanych.end() ? -1 : static_cast<int>(next - ListaZespamowanych.begin());
}

void ExtraWeapon_Manager::AutoWlaczenie() {
    if (const int next = NextReady(); next >= 0) OnClicked(next);
}

void ExtraWeapon_Manager::Update() {
    const int next = NextReady();
    for (int i = 0; i < std::ssize(ListaZespamowanych); ++i) ListaZespamowanych[static_cast<size_t>(i)]->key->SetActive(i == next);
    const InputPlayer* player = Controllers::Player(0);
    const bool stopped = BehindAWindow() || (GameMenager::instance && GameMenager::instance->IsPlayerInputStopped());
    if (player && player->WentDown("Gadget") && !stopped) AutoWlaczenie();
    if (!BombaLauncher::instance || next < 0 || !player || !ControlSystemManager::UsesPhysicalJoystick()) return;
    // Right gives 1, left -1, neither or both 0. Adding count below keeps the remainder from going
    // negative: with 3 gadgets, left from 0 gives (0 - 1 + 3) % 3 = 2.
    const int count = static_cast<int>(ListaZespamowanych.size()), aside = player->WentDown("UIRight") - player->WentDown("UILeft");
    int other = next;
    // Passes over unusable gadgets and ends at the latest back at next, after one round; without a
    // step it ends at once.
    do other = (other + aside + count) % count;
    while (other != next && !ListaZespamowanych[static_cast<size_t>(other)]->IsUsable());
    if (other == next) return;
    // Copied before the launcher is destroyed, so that the new one can go on from the same aim.
    const std::optional<LaunchParametr> aimed = BombaLauncher::instance->byStick;
    DestroyNow(BombaLauncher::instance->object);   // he wants that one instead
    OnClicked(other);
    if (BombaLauncher::instance) BombaLauncher::instance->byStick = aimed;
}
