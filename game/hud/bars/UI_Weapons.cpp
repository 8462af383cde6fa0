/*
 * Shows the held weapon, its shots and its magazine, and turns presses into fire or a change of
 * weapon. Signals bring another weapon, new ammo, loot and reloading; Update polls the rest: size,
 * ring, picture, trigger. The words beside the weapon form a queue: Tell shows one, HideWord ends
 * it and takes the next from finds, and a delayed HideWord call keeps this going. Ammo, ring and
 * picture stay untouched until ChangeWeapon has stored a weapon in WybranaBron.
 */
#include "game/hud/bars/UI_Weapons.h"

#include <algorithm>
#include <utility>

#include "engine/animation/Tween.h"
#include "engine/input/Controllers.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/combat/damage/ShowsAttacker.h"
#include "game/combat/guns/PickUp_Weapon.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/common/Actions.h"
#include "game/common/Moment.h"
#include "game/common/MyFunction.h"
#include "game/common/OfCaptain.h"
#include "game/controls/ControlSystemManager.h"
#include "game/flow/GameMenager.h"
#include "game/hints/Hints.h"
#include "game/interface/texts/TextSize.h"
#include "game/interiors/fights/Arena.h"
#include "game/save/DataCr.h"
#include "game/ui/windows/Standstill.h"

DESCRIBE(UI_Weapons, Kontener, TextIleAmmo, IkoNieskonczonosci, WeaponImage, ProgressBar, BiblioBroni, tool, alarm, trigger, another, anotherImage, word, wordImage, gadgets, MaxWifthOfIcon, NextWeapon, HideWord)

void UI_Weapons::OnEnable() {
    Actions::ShowWeaponUI.Add(this, &UI_Weapons::ShowWeaponUI);
    Actions::ChangeWeapon.Add(this, &UI_Weapons::ChangeWeapon);
    Actions::CollectLoot.Add(this, &UI_Weapons::Found);
    Actions::ChangeAmmo.Add(this, &UI_Weapons::ChangeAmmo);
    Actions::StartReload.Add(this, &UI_Weapons::StartReload);
    Actions::EndReload.Add(this, &UI_Weapons::EndReload);
    // The captain may have been there before.
    Ref<Object> captain = MyFunction::Shared()->Player;
    Ref<PlayerWeapon> holder = captain ? captain->Get<PlayerWeapon>() : nullptr;
    ShowWeaponUI(holder && holder->ActiveAndEnabled());
    if (holder) ChangeWeapon(holder->WybranaBrom);
}

void UI_Weapons::OnDisable() {
    Actions::ShowWeaponUI.Remove(this, &UI_Weapons::ShowWeaponUI);
    Actions::ChangeWeapon.Remove(this, &UI_Weapons::ChangeWeapon);
    Actions::CollectLoot.Remove(this, &UI_Weapons::Found);
    Actions::ChangeAmmo.Remove(this, &UI_Weapons::ChangeAmmo);
    Actions::StartReload.Remove(this, &UI_Weapons::StartReload);
    Actions::EndReload.Remove(this, &UI_Weapons::EndReload);
}

// On phones.
static bool FiresByItself() { return ControlSystemManager::UsesTouch(); }

void UI_Weapons::ShowWeaponUI(bool Show) {
    Kontener->SetActive(Show);
    // Comes after the switch above: HideWord looks at Kontener and empties the queue if it is off.
    HideWord();
}

static constexpr float Glance = 1.5f;   // s in which a few words are read

static std::string NameOf(const WeaponObject& weapon) { return Language::Text("Weapon_" + weapon.weaponName); }

static bool SeesEnemies() {
    MyFunction& board = *MyFunction::Shared();
    return std::ranges::any_of(board.EnemyList, [&](const Ref<Object>& one) { return one && one->Active() && board.CzyWKamerze(one->Position()); });
}

// Where he is locked in, it stands there how to get out.
static bool MustWait() { return ArenaManager::LocksHimIn(); }

void UI_Weapons::Tell(Word one) {
    constexpr float Read = 3;   // s
    told = std::move(one);
    word->object->SetActive(true);   // first: on an upright phone it takes another place then
    word->Text->SetText(told.text);
    wordImage->SetSprite(told.weapon->IconGun);
    constexpr float Widest = 340;   // canvas units
    word->FitEvenly(Widest);
    // The call left over from the word before would cut this one short.
    CancelCalls();
    // Of three quick finds the first two get 1.5 s once others wait, and the last, with nothing
    // behind it, gets 3 s. Enemies in view shorten only words that aren't about a find.
    CallLater("HideWord", (!told.found && SeesEnemies()) || !finds.empty() ? Glance : Read);
}

// Of several at once each has its turn.
void UI_Weapons::Found(Ref<Object> loot) {
    const Ref<PickUp_Weapon> found = loot ? loot->Get<PickUp_Weapon>() : nullptr;
    if (!found || !found->WeponObj) return;
    // ChangeWeapon compares this with the current game time: a change at the very moment of a find
    // brings no word of its own, since the find already has one.
    foundAt = Time::Now();
    constexpr float Large = 1.8f, Settles = 0.6f;   // times, s
    // Shots for the weapon in hand swap nothing, so they must not make NextWeapon ignore a press.
    if (found->WeponObj != WybranaBron) givenAt = Time::RealNow();
    WeaponImage->object->SetLocalScale(Large);
    Tweens::Scale(WeaponImage->object, 1, Settles).SetEase(Ease::OutBack);
    const WeaponClass* owned = BiblioBroni->GetWeaponClassByGun(found->WeponObj);
    const std::string name = NameOf(*found->WeponObj);
    Word find{found->WeponObj, name + " +" + std::to_string(found->Shots()), true, foundAt};
    // A weapon that he doesn't own, or has no shots for, is announced as such; for others the text
    // stays the name and the number, such as +12 for twelve shots.
    if (!owned || owned->Ile <= 0) find.text = GameMenager::TakesFoundShots() ? name + ": " + Language::Text("Weapon/Found") : Language::Text("Weapon/New") + ": " + name;
    // A find may push aside a word about a change of weapon, but not another find that is still
    // being read.
    if (!MustWait() && (!word->object->Active() || !told.found)) return Tell(std::move(find));
    finds.push_back(std::move(find));
    // Only the first in the queue shortens the word on show. If later ones restarted the call too,
    // a stream of finds would put it off again and again.
    if (finds.size() > 1) return;
    CancelCalls();
    CallLater("HideWord", Glance);
}

void UI_Weapons::HideWord() {
    told = {};
    word->object->SetActive(false);
    if (!Kontener->ActiveSelf()) finds.clear();
    std::erase_if(finds, [](const Word& find) { return find.weapon->IsOldNews(find.foundAt); });
    if (finds.empty()) return;
    // While he is locked in the queue is kept, and this call repeats itself every 1.5 s until he
    // is out.
    if (MustWait()) return CallLater("HideWord", Glance);
    // Taken out of the queue before Tell, which gives less time as long as finds isn't empty.
    Word next = std::move(finds.front());
    finds.erase(finds.begin());
    Tell(std::move(next));
}

// Weapons change by themselves where one has run dry. Found shots are gone once he is home.
void UI_Weapons::TellOfChange(const Ref<WeaponObject>& taken) {
    // WybranaBron is still the weapon he held until now: ChangeWeapon calls this before it stores
    // the new one, and only when there was one.
    const WeaponClass* before = BiblioBroni->GetWeaponClassByGun(WybranaBron);
    if (before && before->Ile < 1 && !WybranaBron->InfonityAmmo) return Tell({WybranaBron, NameOf(*WybranaBron) + ": " + Language::Text("Weapon/Empty")});
    Tell({taken, NameOf(*taken) + (taken->InfonityAmmo || !GameMenager::TakesFoundShots() ? "" : ": " + Language::Text("Weapon/Found"))});
}

void UI_Weapons::ChangeWeapon(Ref<WeaponObject> weaponObject) {
    // Nothing is told for the very first weapon, for the same one again, or for one that was
    // picked up just now.
    if (weaponObject && WybranaBron && weaponObject != WybranaBron && foundAt != Time::Now()) {
        std::erase_if(finds, [&](const Word& find) { return find.weapon == weaponObject; });   // it is told now
        TellOfChange(weaponObject);
    }
    // The reload belonged to the weapon before. Left on, the flag would keep the ring of the new
    // one empty until some EndReload.
    reloading = false;
    WybranaBron = weaponObject;
    if (!weaponObject) return;
    ShowHand();
    WeaponClass* owned = BiblioBroni->GetWeaponClassByGun(weaponObject);
    // Needs the new WybranaBron, from which ChangeAmmo learns whether to show a number or the sign
    // for endless shots. A weapon he doesn't own counts as 0.
    ChangeAmmo(owned ? owned->Ile : 0);
}

void UI_Weapons::ChangeAmmo(int ammo) {
    if (!WybranaBron) return;
    TextIleAmmo->SetText(WybranaBron->InfonityAmmo ? "" : std::to_string(ammo));
    IkoNieskonczonosci->SetActive(WybranaBron->InfonityAmmo);
}

// Whatever a finger on it then does: on somebody whom he sees it fires.
static bool Digs(bool pressed) {
    const Ref<PlayerStateMenager> hands = OfCaptain<PlayerStateMenager>();
    // With touch, a target in range makes this false even in the digging state, so the gun is
    // shown and not the tool.
    return hands && hands->CurrentState() == hands->KopanieState.get() && !(pressed && hands->HasAttackTargetInRange());
}

// After that his gun doesn't come by itself for a moment.
static bool GunWaits() {
    const Ref<PlayerStateMenager> hands = OfCaptain<PlayerStateMenager>();
    return hands && hands->GunWaits() && hands->PlayerWeaponSkr && hands->PlayerWeaponSkr->HideGunB;
}

static bool IsAttacked() {
    const MyFunction& board = *MyFunction::Shared();
    if (board.PlayerIsDead || !board.Player) return false;
    const Ref<ShowsAttacker> hits = board.Player->GetBelow<ShowsAttacker>();
    return Moment::Fights() || (hits && hits->HasJustHurtHim());
}

void UI_Weapons::ShowHand() {
    if (!WybranaBron) return;
    // A gun that waits shows in two ways: without touch the tool takes its picture, with touch the
    // gun stays and the alarm lights up, but only while he is attacked.
    const bool pressed = FiresByItself(), digs = Digs(pressed), mustDraw = pressed && !digs && GunWaits() && IsAttacked();
    const bool hammers = tool && (digs || (!pressed && GunWaits()));
    // Asked before the alarm is switched, so the hint goes out once as it lights up and not on
    // each frame. Its condition holds as long as the alarm is lit.
    if (mustDraw && !alarm->ActiveSelf()) Hints::Tell("GunPutAway", [self = Ref<UI_Weapons>(this)] { return self && self->alarm->Active(); });
    alarm->SetActive(mustDraw);
    TextIleAmmo->object->Parent()->SetActive(!hammers);
    const Ref<Sprite>& held = hammers ? tool : WybranaBron->IconGun;
    // This runs every frame; the size is worked out again only when the picture changes.
    if (WeaponImage->GetSprite() == held) return;
    WeaponImage->SetSprite(held);
    WeaponImage->SetNativeSize();
    RectTransform* place = RectTransform::Of(*WeaponImage->object);
    float width = place->SizeDelta().x;
    // Both sides shrink by one factor, so the shape is kept: at a limit of 120, a picture of 240
    // by 100 becomes 120 by 50. Narrower ones keep their native size.
    if (width > MaxWifthOfIcon) place->SetSizeDelta(place->SizeDelta() * (MaxWifthOfIcon / width));
}

void UI_Weapons::StartReload(float) { reloading = true; }
void UI_Weapons::EndReload() { reloading = false; }

// A press that comes right after a found gun was meant for the one that he held before: he has what he wanted.
void UI_Weapons::NextWeapon() {
    constexpr float Notices = 0.4f;   // s
    // Raised even for a press that is then ignored below.
    Actions::WlaczStateWalki.Raise();
    if (Time::RealNow() - givenAt < Notices) return;
    Actions::NextWeapon.Raise();
}

// Empty while he reloads; then it fills up at once.
void UI_Weapons::ShowMagazine() {
    constexpr float Speed = 4;   // rings/s
    if (!WybranaBron) return;
    // With 3 of 12 shots left the ring aims at a quarter. The divisor is at least 1, so a magazine
    // size of 0 can't divide by zero.
    float left = reloading ? 0 : static_cast<float>(WybranaBron->AmmoInMagazineT) / static_cast<float>(std::max(WybranaBron->MagazineT, 1));
    // At 4 rings a second, going from empty to full takes a quarter of a second.
    ProgressBar->SetFillAmount(MoveTowards(ProgressBar->FillAmount(), left, Speed * Time::Delta()));
    // Goes by what is drawn, not by the shots, so the ring stays in sight until it has filled up.
    ProgressBar->object->Parent()->SetActive(ProgressBar->FillAmount() < 1);
}

void UI_Weapons::PullTrigger() const {
    trigger->Target()->pointerTarget = FiresByItself();
    const Ref<Object> captain = MyFunction::Shared()->Player;
    const Ref<PlayerWeapon> holder = captain ? captain->Get<PlayerWeapon>() : nullptr;
    if (!holder || trigger->Now() != Control::State::Pressed) return;
    // Pulling the trigger under a lit alarm counts the hint as learnt.
    if (alarm->ActiveSelf()) Hints::Learnt("GunPutAway");
    holder->OnFireHold(true);
}

// A finger needs it large. Else it is only looked at, and hides less of the fight.
void UI_Weapons::FitItsUse() {
    constexpr float OnlySeen = 0.68f;
    const float size = FiresByItself() ? 1 : OnlySeen;
    if (object->LocalScale().x == size) return;
    object->SetLocalScale(size);
    for (const Ref<Object>& read : {Ref<Object>(word->object), gadgets}) {
        // Cancels the scale set above, as 0.68 times 1 / 0.68 is 1: these two stay as large as
        // before.
        if (read) read->SetLocalScale(1 / size);
    }
}

void UI_Weapons::Update() {
    FitItsUse();
    ShowMagazine();
    ShowHand();
    // He was locked in while reading about a find. It goes back to the head of the queue, and
    // HideWord takes it off the screen and starts the waiting.
    if (told.found && MustWait()) {
        finds.insert(finds.begin(), std::exchange(told, {}));
        HideWord();
    }
    const Ref<WeaponObject> first = BiblioBroni->WeaponsInf.empty() ? nullptr : BiblioBroni->WeaponsInf[0].JakaBron;
    // With an empty list, or when After leads from the first weapon back to itself, there is
    // nothing to change to.
    another->object->SetActive(Kontener->Active() && first && BiblioBroni->After(first) != first);
    if (const Ref<WeaponObject> next = BiblioBroni->After(WybranaBron)) anotherImage->SetSprite(next->IconGun);
    // Everything above stays up to date behind a window too; only the input ends here.
    if (!Kontener->Active() || BehindAWindow()) return;
    PullTrigger();
    if (ControlSystemManager::GetNextWeaponButtonDown(Controllers::Player(0))) NextWeapon();
}
