/*
 * Decides which thing near the captain he can use now, shows its buttons or ring and passes his
 * presses on to it. A look every 0.25 s gathers in TeKtoreWidzi what he sees, BestToUse picks one
 * of these, and SetAsCurrentInteractable gives it the focus. Between looks Update drops a focus
 * whose owner refuses and reads the keys, while LateUpdate keeps the prompt in its place. An owner
 * can also claim the focus by force: SprawdzajWUpdateCzyCoWidzi is then false and looks are
 * suspended. Claims made while a fire is being put out are turned down.
 */
#include "game/interaction/InteractionController.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/input/Controllers.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/window/Screen.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/combat/damage/ZwlokiAnim.h"
#include "game/common/MyFunction.h"
#include "game/common/OfCaptain.h"
#include "game/common/Values.h"
#include "game/hints/ArrowSign.h"
#include "game/hints/ArrowsKeepOff.h"
#include "game/hints/PointerManager.h"
#include "game/interaction/Boards.h"
#include "game/interaction/Btn_Ship.h"
#include "game/interaction/OnEnableAddToObiektyInteractable.h"
#include "game/interface/Rows.h"
#include "game/interface/ScreenPieces.h"
#include "game/interface/texts/TermOrText.h"
#include "game/interface/Themes.h"
#include "game/items/loot/LootBox_Launcher.h"
#include "game/planet/building/BuildPlanetManager.h"
#include "game/ship/hazards/ShipHazardView.h"
#include "game/ship/machines/KomoraHibernacyjna.h"
#include "game/ship/stores/Smiec.h"
#include "game/ship/walls/ForFix.h"
#include "game/ui/windows/Standstill.h"

DESCRIBE(InteractionController, PanelButtony, DolPivot, myFunction, Btn, Btn2, Btn_Text, Btn_Text2, BtnsLayout, MaskaTegoCoMaWybrac, MaskaCoWidzi, PlayerPoz,
         CirclePrelObj, CheckForInteractable, OnClick, OnClickBtn2)

static constexpr float LookEvery = 0.25f, FarthestSight = 30;   // s, world units

void InteractionController::OnEnable() { CallLater("CheckForInteractable", 0, LookEvery); }

// The focus goes too, so that its owner hears OnUnfocused and no prompt stays on the screen.
void InteractionController::OnDisable() {
    CancelCalls("CheckForInteractable");
    WylaczCurrentInteractable();
}

float InteractionController::DistanceTo(Object& thing) const { return (thing.Position() - PlayerPoz->position).Length(); }

// --- Who gets the focus ------------------------------------------------------------------------------------------------

bool InteractionController::CanScanForInteractions() {
    if (SprawdzajWUpdateCzyCoWidzi) return true;
    // A forced focus lasts only while its owner is an enabled component and its object is active.
    // Without this test an owner that vanished without releasing it would keep all looks
    // suspended. No owner, or one that is no component, counts as gone.
    const Component* owner = dynamic_cast<const Component*>(currentInteractable.get());
    if (owner && owner->ActiveAndEnabled() && WybranyObiekt && WybranyObiekt->Active()) return false;
    WlaczSpradzanie();
    WylaczCurrentInteractable();
    Log::Warning("[Interactions] Released an unavailable forced interaction owner.", this);
    return true;
}

// Hazards judge by distance alone, corpses by their own test of sight, and the rest by distance
// and then by rays. With onlyHazards, as during an attack on the ship, nothing but hazards can be
// seen.
bool InteractionController::Sees(const OnEnableAddToObiektyInteractable& thing, bool onlyHazards) const {
    if (Ref<ShipHazardView> hazard = thing.object->Get<ShipHazardView>()) return hazard->CanInteract(DistanceTo(*hazard->object));
    if (onlyHazards) return false;
    // The layers of usable things are taken out, so that they don't hide the corpse: 0b1110
    // without 0b0010 leaves 0b1100.
    if (Ref<ZwlokiAnim> corpse = thing.object->Get<ZwlokiAnim>()) return corpse->IsVisibleForRevive(PlayerPoz->position, LayerMask(MaskaCoWidzi.bits & ~MaskaTegoCoMaWybrac.bits));
    constexpr float UntilNextLook = 2;   // world units that he may come nearer
    // The list holds more than he can reach: with Dystans 3 a thing is kept up to 5 units away,
    // and with a pull from 8 units up to 10, but none beyond 30. Whoever reads TeKtoreWidzi to use
    // something must therefore test Dystans again, as BestToUse and WakeBoards do.
    const float distance = DistanceTo(*thing.object), reach = std::max(thing.Dystans, thing.PrzyciagajGracza ? thing.DystansPrzyciagania : 0);
    if (distance > std::min(FarthestSight, reach + UntilNextLook)) return false;
    const Ref<ForFix> hole = thing.object->Get<ForFix>();
    if (hole && !hole->CanInteract(distance)) return false;   // without ore it neither draws him nor keeps a board shut
    const Vector2 here = PlayerPoz->position.XY(), eye = hole ? hole->SeenFrom(here) : here, middle = thing.object->Position().XY();
    auto seen = [&](Vector2 place) {
        // The first collider on the way decides. Any usable one will do, whichever thing it
        // belongs to, so usable things don't hide each other; a wall hides everything but a hole
        // close to the point that was hit.
        RayHit hit = Physics::Ray(eye, (place - eye).Normalized(), distance, MaskaCoWidzi);
        constexpr float RestOfTheWall = 1.3f;   // world units from the hole: from beside it one sees that only
        return hit && (MaskaTegoCoMaWybrac.Has(hit.collider->object->layer) || (hole && Distance(hit.point, middle) < RestOfTheWall));
    };
    constexpr float Rim = 0.6f;   // who looks along a wall sees the hole in it from the side
    // Up to three rays for a hole, one for anything else. The rim points lie on his side of it:
    // with the eye at x = 2 and the hole at x = 6, the second ray goes to x = 5.4.
    return seen(middle) || (hole && (seen(middle + Vector2(Sign(eye.x - middle.x) * Rim, 0)) || seen(middle + Vector2(0, Sign(eye.y - middle.y) * Rim))));
}

// However near they are: a hole or a fire before the board that hangs there, the pod that stands there and who lies there, the lander
// before a board beside it unless an arrow leads him to one or a gift waits there, and all before what grows over them.
static bool ComesBefore(IInteractable& one, IInteractable& other, bool led) {
    const bool trouble = dynamic_cast<ForFix*>(&one) || dynamic_cast<ShipHazardView*>(&one);
    const bool board = dynamic_cast<UsedByStaying*>(&other), waits = board || dynamic_cast<KomoraHibernacyjna*>(&other) || dynamic_cast<ZwlokiAnim*>(&other);
    const bool gift = dynamic_cast<LootBox_Launcher*>(&other);
    // Distance plays no part here: BestToUse compares it only where neither thing comes before the
    // other. `led` takes the lander's precedence away before all boards, not just before the one
    // the arrow points to.
    return (other.GivesWay() && !one.GivesWay()) || (waits && trouble) || (board && !gift && !led && dynamic_cast<Btn_Ship*>(&one));
}

bool InteractionController::SeesTrouble() const {
    // A hazard counts as soon as it is listed, since Sees lets it in only if it can be used. A
    // hole is listed from farther off, so its reach is tested here.
    return std::ranges::any_of(TeKtoreWidzi, [this](const Ref<OnEnableAddToObiektyInteractable>& thing) {
        if (!thing) return false;   // gone since the last look
        if (thing->object->Get<ShipHazardView>()) return true;
        return thing->object->Get<ForFix>() && DistanceTo(*thing->object) <= thing->Dystans;
    });
}

// One within his reach, by an arrow.
bool InteractionController::IsLedToABoard() const {
    // Needs a list filled in this same look: the entries aren't tested for null, as
    // CheckForInteractable has just done so.
    return std::ranges::any_of(TeKtoreWidzi, [this](const Ref<OnEnableAddToObiektyInteractable>& thing) {
        const bool led = thing->object->Get<UsedByStaying>() && PointerManager::instance && PointerManager::instance->IsThisTargetOnTheList(thing->object);
        return led && DistanceTo(*thing->object) <= thing->Dystans;
    });
}

void InteractionController::TellAtTheBoards() const {
    // Goes through all registered things and not TeKtoreWidzi, because boards are left out of that
    // list during an attack. For the same reason Sees is asked here without onlyHazards.
    for (const Ref<OnEnableAddToObiektyInteractable>& thing : myFunction->ObiektyInteractable) {
        const Ref<LoadScenOnInput> board = thing && DistanceTo(*thing->object) <= thing->Dystans ? thing->object->Get<LoadScenOnInput>() : nullptr;
        if (board && Sees(*thing, false)) board->StaysShut("BoardWaits");
    }
}

Ref<Object> InteractionController::BestToUse() const {
    constexpr float AfterWork = 3;        // s
    const bool trouble = SeesTrouble();   // no board takes him away from it
    const bool led = IsLedToABoard();
    Ref<IInteractable> best;
    Ref<Object> itsObject;
    float nearest = Infinity;
    for (const Ref<OnEnableAddToObiektyInteractable>& thing : TeKtoreWidzi) {
        const float distance = DistanceTo(*thing->object);
        const Ref<IInteractable> usable = distance <= thing->Dystans ? thing->object->Get<IInteractable>() : nullptr;
        if (!usable) continue;
        auto* board = dynamic_cast<UsedByStaying*>(usable.get());
        // Comes before CanInteract, so a board isn't even asked while there is trouble; it is put
        // off anew at each look that finds some.
        if (board && trouble) {
            board->Later(AfterWork);
            continue;
        }
        if (!usable->CanInteract(distance)) continue;
        // With a pod 1 unit away as the best so far, a hole 2 units away replaces it, as trouble
        // comes first; in the other order the pod is skipped. Between equals the nearer one wins,
        // and at the same distance the earlier in the list.
        if (best && (ComesBefore(*best, *usable, led) || (!ComesBefore(*usable, *best, led) && distance >= nearest))) continue;
        best = usable;
        itsObject = thing->object;
        nearest = distance;
    }
    return itsObject;
}

void InteractionController::CheckForInteractable() {
    if (!CanScanForInteractions()) return;
    const Ref<PlayerStateMenager> captain = OfCaptain<PlayerStateMenager>();
    const bool attacked = captain && captain->IsShipUnderAttack();
    if (attacked && captain->HasAttackTargetInRange()) {
        TeKtoreWidzi.clear();   // nor does a hole draw him out of the fight
        return WylaczCurrentInteractable();
    }
    if (attacked) TellAtTheBoards();
    Ref<ShipHazardView> fire;
    // While he puts out a fire within reach the look ends here: the focus stays, and TeKtoreWidzi
    // keeps the entries of an earlier look, some of which may be gone by now.
    if (HasExtinguishingFocus(fire) && fire->CanInteract(DistanceTo(*fire->object))) return;

    // Looks that returned above aren't counted, so this number can't stand in for time.
    if (captain && captain->object->Active()) ++looks;
    TeKtoreWidzi.clear();
    for (const Ref<OnEnableAddToObiektyInteractable>& thing : myFunction->ObiektyInteractable) {
        if (thing && Sees(*thing, attacked)) TeKtoreWidzi.push_back(thing);
    }
    const Ref<Object> best = BestToUse();
    // Whatever has the focus already isn't given it again: its ring would start anew every 0.25 s,
    // and one of 0.5 s would never run out. It also means that ButtonSetsT is asked only when a
    // focus begins.
    if (best && best == WybranyObiekt) return ResumeInterruptedRepair(captain);
    WylaczCurrentInteractable();
    if (!best) return;
    const Ref<IInteractable> usable = best->Get<IInteractable>();
    SetAsCurrentInteractable(usable, best, usable->ButtonSetsT());
}

void InteractionController::ResumeInterruptedRepair(Ref<PlayerStateMenager> actor) {
    IInteractable* thing = currentInteractable.get();
    if (!actor || actor->HasAttackTargetInRange() || !(dynamic_cast<ShipHazardView*>(thing) || dynamic_cast<ForFix*>(thing) || dynamic_cast<Smiec*>(thing))) return;
    // Without this the work would be started again at each look. OnFocused comes here with no
    // OnUnfocused before it, so these three kinds must bear repeated calls.
    if (actor->IsRepairing() && actor->ObiektKtoryNapawiam == WybranyObiekt) return;
    currentInteractable->OnFocused(actor->object);
}

// --- The focus ---------------------------------------------------------------------------------------------------------

void InteractionController::WylaczCurrentInteractable() {
    // The focus is cleared first and its owner told last: if OnUnfocused leads back here, there is
    // nobody left to tell a second time.
    Ref<IInteractable> former = std::exchange(currentInteractable, nullptr);
    WybranyObiekt = nullptr;
    FallowTarget = OnlyCircklePrel = false;
    for (const Ref<CustomButton>& button : {Btn, Btn2}) {
        if (button) button->object->SetActive(false);
    }
    if (CirclePrelObj) CirclePrelObj->object->SetActive(false);
    if (former) former->OnUnfocused();
}

static void ShowButton(const CustomButton& button, const Ref<SetSizeToText>& box, bool shown, bool twoLines, const std::string& up, const std::string& down) {
    button.object->SetActive(shown);
    if (!shown) return;
    button.TextUpKontener->SetActive(twoLines);
    button.buttonTextUp->SetText(TermOrText(up));
    button.buttonTextDown->SetText(TermOrText(down));
    if (box) box->SetSizeOfImageToText();
}

void InteractionController::SetAsCurrentInteractable(Ref<IInteractable> interactable, Ref<Object> obiekt, std::optional<ButtonSets> buttonSets) {
    // Nothing but the burning thing itself gets past a fire that is being put out. The former
    // owner isn't told here, so callers run WylaczCurrentInteractable first. Without buttonSets
    // the thing still gets the focus, but neither buttons nor a ring.
    Ref<ShipHazardView> fire;
    if (HasExtinguishingFocus(fire) && interactable != fire) return;
    currentInteractable = interactable;
    WybranyObiekt = obiekt;
    const ButtonSets prompt = buttonSets.value_or(ButtonSets());
    bool buttons = buttonSets && !prompt.OnlyCirklePrel;
    Offset = prompt.ButtonOffset;
    FallowTarget = buttons && prompt.FallowTarget;
    OnlyCircklePrel = prompt.OnlyCirklePrel;
    ShowButton(*Btn, Btn_Text, buttons && !prompt.TylkoDrugiButton, prompt.CzyTesktUpWlaczony, prompt.TekstUp, prompt.TekstDown);
    ShowButton(*Btn2, Btn_Text2, buttons && prompt.DrugiPrzyciskWlacozny, prompt.CzyTesktUpDrugiWlaczony, prompt.TekstUpDrugiPrzycisk, prompt.TekstDownDrugiPrzycisk);
    Btn->ChangeStyle(prompt.affordable ? Style::Primary : Style::Disable);
    if (buttons) BtnsLayout->LayoutElements();
    CirclePrelObj->object->SetActive(OnlyCircklePrel);
    if (OnlyCircklePrel) {
        if (const Ref<Sprite> sign = ArrowSign::PictureOf(*obiekt)) CirclePrelObj->Goes->Get<Picture>()->SetSprite(sign);
        CirclePrelObj->Odliczaj(prompt.TimeForCirklePrel, [this] {
            // Hidden before the click, as the click may move the focus: hiding it afterwards could
            // switch off a ring just started for something else.
            CirclePrelObj->object->SetActive(false);
            OnClick();
        });
    }
    // Set once, since PlacePrompt leaves a panel that doesn't float alone. OnFocused comes last,
    // so that an owner who gives up the focus in it finds everything set up.
    if (!FallowTarget) PanelButtony->object->SetPosition(DolPivot->object->Position());
    PlacePrompt();
    interactable->OnFocused(myFunction->Player ? myFunction->Player : Ref<Object>(object));
}

void InteractionController::Use(int button) {
    if (currentInteractable) currentInteractable->OnClick(button);
}

// --- Each frame --------------------------------------------------------------------------------------------------------

// Over the thing, whole on the screen, and above the buttons in its lower corners: a thumb there means those.
static void PlaceOver(const RectTransform& element, const Camera& world, Vector3 place) {
    const RectTransform* parent = element.ParentRect();
    const Vector2 size = element.WorldRect().Size();
    Vector2 middle = world.WorldToScreen(place).XY(), at;
    for (const Rect& other : ArrowsKeepOff::Beside(*element.object)) {
        const bool isLow = other.Center().y < Screen::Size().y / 2;
        // A prompt 100 pixels high with its middle at 80, over a corner button that ends at 120,
        // moves up to 170. The next button is tested against this new place.
        if (isLow && other.Overlaps(Rect::FromCorners(middle - size / 2, middle + size / 2))) middle.y = other.Max().y + size.y / 2;
    }
    if (!parent || !parent->ScreenToLocal(middle, at)) return;
    Rect room = parent->GetRect();
    Vector2 half = element.Size() / 2;
    // The upper limit never falls below the lower one: an element 300 wide in a room from 0 to 200
    // gets 150 for both, so it starts at the left edge and runs over on the right.
    at.x = Clamp(at.x, room.Min().x + half.x, std::max(room.Max().x - half.x, room.Min().x + half.x));
    at.y = Clamp(at.y, room.Min().y + half.y, std::max(room.Max().y - half.y, room.Min().y + half.y));
    element.object->SetLocalPosition({at.x, at.y, element.object->LocalPosition().z});
}

void InteractionController::PlacePrompt() {
    Ref<Camera> camera = myFunction->WorldCamera();
    if (!camera || !WybranyObiekt) return;
    if (!FallowTarget && !OnlyCircklePrel) return;
    constexpr float Aside = 1.5f, Low = 1.5f, Helmet = 2.3f;   // world units from his middle: they don't hide his face
    Vector3 place = WybranyObiekt->Position() + Vector3(0, Offset, 0);
    const RectTransform& element = FallowTarget ? *PanelButtony : *CirclePrelObj->object->Get<RectTransform>();
    const Rect shown = element.WorldRect();
    const float pixels = camera->WorldToScreen(place + Vector3(0, 1)).y - camera->WorldToScreen(place).y;   // a world unit
    const Vector3 captain = PlayerPoz->position;
    // Pixels are turned into world units here. At 45 pixels a unit, a ring of 90 pixels hides him
    // within 1.5 + 1 units to either side; with him at y = 2 it is then lifted to at least 2 + 2.3
    // + 1 = 5.3.
    const bool hidesHim = std::abs(place.x - captain.x) < Aside + shown.width / 2 / pixels && place.y > captain.y - Low;
    const bool setsUp = dynamic_cast<BuildPlanetManager*>(currentInteractable.get());   // he looks at the building above the buttons
    if (hidesHim && !setsUp) place.y = std::max(place.y, captain.y + Helmet + shown.height / 2 / pixels);
    PlaceOver(element, *camera, place);
}

// Whoever presses the button there wants to see it again.
void InteractionController::WakeBoards() {
    for (const Ref<OnEnableAddToObiektyInteractable>& thing : TeKtoreWidzi) {
        const Ref<UsedByStaying> board = thing && DistanceTo(*thing->object) <= thing->Dystans ? thing->object->Get<UsedByStaying>() : nullptr;
        if (board) board->Now();
    }
    // Looks at once, so that the press is answered now and not at the next regular look.
    CheckForInteractable();
}

void InteractionController::Update() {
    const bool ran = std::exchange(runs, UsedByStaying::CaptainRuns());
    if (ran && !runs) CheckForInteractable();   // who stops is answered at once
    // Behind a window no key counts, but a focus that its owner refuses is still dropped below.
    const InputPlayer* player = BehindAWindow() ? nullptr : Controllers::Player(0);
    if (!currentInteractable && player && player->WentDown("Use")) WakeBoards();
    if (!currentInteractable || !WybranyObiekt) return;
    // Holds for a forced owner too. Once it has lost the focus like this, the next look finds no
    // owner and turns regular looks on again.
    if (!currentInteractable->CanInteract(DistanceTo(*WybranyObiekt))) return WylaczCurrentInteractable();
    if (!player) return;
    if (OnlyCircklePrel && player->WentDown("Use")) {
        CirclePrelObj->object->SetActive(false);
        return OnClick();
    }
    auto pressed = [&](const char* action, const CustomButton& button) {
        return player->WentDown(action) && button.object->Active() && EventSystem::Reachable(*button._button);
    };
    // One press a frame at most: the first click may already have given the focus to something
    // else, for which the second wasn't meant.
    if (pressed("Use", *Btn)) OnClick();
    else if (pressed("Use2", *Btn2)) OnClickBtn2();
}

void InteractionController::LateUpdate() { PlacePrompt(); }

// --- Who claims it -----------------------------------------------------------------------------------------------------

void InteractionController::StopSprzwdzanieiWlaczTenButton(Ref<IInteractable> interactable, Ref<Object> obiekt, std::optional<ButtonSets> buttonSets) {
    Ref<ShipHazardView> fire;
    // The claim is dropped without a word to the caller. Otherwise StopSpradzanie takes the focus
    // from its former owner before the new one gets it.
    if (HasExtinguishingFocus(fire)) return;
    StopSpradzanie();
    SetAsCurrentInteractable(interactable, obiekt, std::move(buttonSets));
}

void InteractionController::ReleaseForcedInteraction(Ref<IInteractable> owner) {
    // Only who holds the forced focus can release it; a late call by a former owner changes
    // nothing.
    if (SprawdzajWUpdateCzyCoWidzi || !owner || owner != currentInteractable) return;
    WlaczSpradzanie();
    WylaczCurrentInteractable();
}

void InteractionController::StopSpradzanie() {
    SprawdzajWUpdateCzyCoWidzi = false;
    WylaczCurrentInteractable();
}

// --- Fires -------------------------------------------------------------------------------------------------------------

void InteractionController::RetargetShipHazard(Ref<ShipHazardView> previous, Ref<ShipHazardView> next) {
    // The focus passes on without OnUnfocused or OnFocused, and the prompt isn't set up anew.
    // `next` must not be null.
    if (!previous || previous != currentInteractable) return;
    currentInteractable = next;
    WybranyObiekt = next->object;
}

bool InteractionController::HasExtinguishingFocus(Ref<ShipHazardView>& fire) const {
    // `fire` is set even if the answer is no: to a hazard that has the focus but isn't being put
    // out, or to null.
    fire = dynamic_cast<ShipHazardView*>(currentInteractable.get());
    return fire && fire->IsExtinguishing();
}
