/*
 * Runs the state of a character with full hands. Entering puts the gun away and starts the
 * carrying animation; after that the update looks for shelves that take the goods and then for the
 * lander. What it finds is handed to ToCoNiose, which does the sending. When a shelf takes
 * nothing, the player's own character may get rid of spare fuel or be told the reason. EnterState
 * has to come first, as it fetches the ToCoNiose that the other steps work on.
 */
#include "game/captain/carrying/NiesieState.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/object/Object.h"
#include "engine/time/Time.h"
#include "game/captain/FigureLayer.h"
#include "game/captain/carrying/MenagerMagazynuStatku.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/captain/carrying/ZbieraZMagazynu.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/common/MyFunction.h"
#include "game/hints/Hints.h"
#include "game/interaction/OnEnableAddToObiektyInteractable.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/machines/MaszynaPrzetwarzajaca.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ShelfHooks.h"
#include "game/ship/stores/StatekPaliwo.h"

static void Hands(PlayerStateMenager& character, const char* state) {
    if (Ref<Animator> animator = character.object->GetBelow<Animator>()) animator->CrossFadeSeconds(state, 0.4f, FigureLayer::Work);
}

void NiesieState::EnterState(PlayerStateMenager& character) {
    toCoNiose = character.object->Get<ToCoNiose>();
    if (character.PlayerWeaponSkr) character.PlayerWeaponSkr->HideGun();
    Hands(character, "Niesie");
}

void NiesieState::OnExitState(PlayerStateMenager& character) { Hands(character, "Idle"); }

void NiesieState::UpdateState(PlayerStateMenager& character) {
    // Without ToCoNiose nothing is looked for. Otherwise more than half a second of game time has
    // to pass: after a check at 10.0, a frame at 10.5 is skipped and one at 10.6 goes through.
    if (!toCoNiose || Time::Now() - LastTimeCheck <= 0.5f) return;
    LastTimeCheck = Time::Now();
    LookForShelves(character);
    LookForTheLander(character);
}

void NiesieState::LookForShelves(PlayerStateMenager& character) {
    Vector3 here = character.object->Position();
    // Potatoes for the boiler don't end in the pot that he runs past.
    const Ref<ZbieraZMagazynu> feet = character.object->Get<ZbieraZMagazynu>();
    const bool still = !feet || feet->StandsStill();
    // The loop walks a copy of the list, so a shelf that comes or goes during the calls below
    // can't upset it. A runner is served only by shelves marked InPassing.
    for (const Ref<OnEnableAddIshelf>& shelf : std::vector(character.myFunction->ObiektyShelf)) {
        if (!shelf || !shelf->MyIShelf || !(still || shelf->InPassing) || !shelf->Reaches(here)) continue;
        const auto& items = toCoNiose->items;
        // One fitting item among all he carries is enough, whatever its place in the list.
        bool takes = std::any_of(items.begin(), items.end(), [&shelf](const auto& item) { return shelf->MyIShelf->CzyMogePrzyjacZasob(item.typ); });
        toCoNiose->ShelfWZasiegu = takes ? shelf : nullptr;
        if (takes) toCoNiose->ZacznijWyslacZasoby();
        if (takes || !still || character.object != MyFunction::Shared()->Player) continue;   // the crew finds out by itself
        if (!PutsSpareFuelAway(*shelf->object)) TellWhyNothingFits(*shelf->object);
    }
}

// What a full tank leaves over goes to the stores.
bool NiesieState::PutsSpareFuelAway(const Object& intake) {
    const Ref<StatekPaliwo>& tank = StatekPaliwo::instance;
    const auto& chutes = MyFunction::Shared()->ObiektyKosz;
    // The intake is compared by address, so only the tank's own input counts. False leaves it to
    // the caller to explain why nothing was taken.
    if (!tank || tank->InputPulki->object != &intake || !tank->CzyZatankowany() || toCoNiose->CoNiose != Zasoby::Fuel || chutes.empty()) return false;
    toCoNiose->WyslijDoKosza(chutes.front());
    return true;
}

// A machine that can't put its products out takes nothing more, however long he waits before it; nor does the lander fly on
// potatoes.
void NiesieState::TellWhyNothingFits(const Object& intake) {
    const Ref<StatekPaliwo>& tank = StatekPaliwo::instance;
    const bool calm = MyShip_Manager::instance && MyShip_Manager::instance->StanStatkuT() == MyShip_Manager::StanStatku::None;
    // The potato hint needs a ship manager that reports None, and a tank that still wants fuel.
    if (calm && tank && tank->InputPulki->object == &intake && !tank->CzyZatankowany() && toCoNiose->CoNiose == Zasoby::Potato) return Hints::Tell("PotatoesAtTheTank");
    const Ref<MaszynaPrzetwarzajaca> machine = intake.GetAbove<MaszynaPrzetwarzajaca>();
    // A full tray is named as the reason only if the machine would otherwise accept these goods;
    // for things it never takes, nothing is said.
    if (!machine || machine->TrayHasRoom() || !machine->InputPulki->CzyAkceptujeZasob(toCoNiose->CoNiose)) return;
    Hints::Tell("MachineFull");
}

void NiesieState::LookForTheLander(PlayerStateMenager& character) {
    const Ref<MenagerMagazynuStatku>& hold = MenagerMagazynuStatku::instance;
    constexpr float Reach = 15;
    if (!hold || !hold->JestemNaInnejPlanecie || Distance(hold->object->Position(), character.object->Position()) >= Reach) return;
    // What the shop on his own planet waits for isn't taken out of his hands.
    const Zasoby::ItemType next = toCoNiose->items.empty() ? Zasoby::None : toCoNiose->items.back().typ;
    // Distance plays no part here: a listed shelf that accepts the item holds it back even if he
    // is nowhere near it.
    if (std::ranges::any_of(character.myFunction->ObiektyShelf, [next](const auto& shelf) { return shelf && shelf->MyIShelf && shelf->MyIShelf->CzyMogePrzyjacZasob(next); })) return;
    toCoNiose->WysylajNaStatekZasob();
}
