#include "game/common/Moment.h"

#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "engine/ui/Label.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/lander/Statek.h"
#include "game/combat/guns/CzyWidzeWroga_Ufo.h"
#include "game/common/MyFunction.h"
#include "game/common/OfCaptain.h"
#include "game/flow/MyEventManager.h"
#include "game/hints/UI_ShortInfo.h"
#include "game/map/UI_Space.h"
#include "game/places/landing/Fontanna.h"
#include "game/ship/guns/ObslugaDzialek.h"
#include "game/ship/hub/MyShip_Manager.h"

DESCRIBE(Moment)

void Moment::Update() {
    stillFor = Time::Scale() < 0.1f ? stillFor + Time::RealDelta() : 0;
    looks = FindView();
    does = Find();
}

bool Moment::IsAt(const Object& thing) {
    const Ref<PlayerStateMenager> hands = OfCaptain<PlayerStateMenager>();
    if (hands && hands->IsRepairing() && hands->ObiektKtoryNapawiam == &thing) return true;
    return Statek::HoldsCaptain() && thing.IsBelow(*MyFunction::Shared()->StatekPlayer);
}

Moment::Does Moment::FindView() const {
    using Sees = MyShip_Manager::StanInterfacu;
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    if (UI_Space::instance) return Does::LooksAtMap;
    if (ship && ship->ObecnyStanInterfacu() == Sees::SterujStatkiem) return Does::LooksAtShip;
    return ship && ship->ObecnyStanInterfacu() == Sees::WtrakcieBudowania ? Does::PlacesRoom : Does::Nothing;
}

Moment::Does Moment::Find() {
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    const MyFunction& board = *MyFunction::Shared();
    if (Reads()) return Does::Reads;
    if (looks != Does::Nothing) return looks;
    if (ObslugaDzialek::HoldsCaptain()) return Does::MansGun;
    if (ship && ship->StanStatkuT() == MyShip_Manager::StanStatku::AtakNaStatek) return Does::Defends;
    if (board.PlayerIsDead || SeesEnemies()) return Does::Fights;
    if (Statek::HoldsCaptain()) return Does::SitsInLander;
    return board.Player && board.Player->Active() ? Does::Walks : Does::Nothing;
}

// The game stands still behind a window, longer than after a hard hit.
bool Moment::Reads() const {
    constexpr float Hit = 0.25f;   // s
    const Ref<MyEventManager>& events = MyEventManager::instance;
    const bool title = events && events->TextInTheMiddle && events->TextInTheMiddle->object->Active();
    return stillFor > Hit || title || UI_ShortInfo::instance;
}

// His gun may point elsewhere, and the next one is already on his way.
bool Moment::SeesEnemies() {
    constexpr float Pause = 1.5f, Each = 0.2f;   // s
    const double now = Time::NowExact();
    if (MyShip_Manager::instance) return false;
    if (Fontanna::ShowsBosses()) foughtAt = now;
    if (now - lookedAt >= Each) {
        lookedAt = now;
        const Ref<PlayerStateMenager> hands = OfCaptain<PlayerStateMenager>();
        if (hands && hands->CzyWidzeWrogaSkr && hands->CzyWidzeWrogaSkr->FindFirstVisibleEnemy(MyFunction::Shared()->EnemyList)) foughtAt = now;
    }
    return now - foughtAt < Pause;
}
