/*
 * Answers Actions::CoinFlies: a coin from the GUI pool is placed over the point in the world and
 * flies to the counter of coins. On arrival it goes back to the pool and the counter gives a short
 * punch. Real time drives both tweens, so a paused game doesn't hold them up.
 */
#include "game/hud/counters/FlyingCoin.h"

#include "engine/animation/Tween.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/ui/Picture.h"
#include "engine/ui/RectTransform.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/flow/GameMenager.h"
#include "game/hud/counters/TextResources_Manager.h"
#include "game/interface/IleTextAndIcon.h"

DESCRIBE(FlyingCoin, seconds)

// None while no coins are counted.
static Ref<Object> Counter() {
    if (!GameMenager::instance) return nullptr;
    // The mini ship's row is tried first. Inactive rows and counters are passed over, so that no
    // coin flies to a hidden place.
    for (const Ref<TextResources_Manager>& row : {GameMenager::instance->TextResources_Manager_InMiniShip, GameMenager::instance->TextResources_Manager_MyShip}) {
        const Ref<IleTextAndIcon>* counter = row && row->object->Active() ? row->ZespamowaneDict.Find(Zasoby::Coins) : nullptr;
        if (counter && (*counter)->object->Active()) return (*counter)->icon->object;
    }
    return nullptr;
}

void FlyingCoin::Fly() {
    Ref<Object> counter = Counter();
    if (!counter) return GiveBackOrDestroy(object);
    Vector3 from = object->Position();
    // The counter's position is read at each step, so the coin still lands on it if the row is
    // rearranged during the flight.
    auto move = [from, counter, coin = Ref<Object>(object)](float way) {
        if (coin && counter) coin->SetPosition(from + (counter->Position() - from) * way);
    };
    Tweens::To(object, [] { return 0.0f; }, move, 1, seconds).SetRealTime().SetEase(Ease::InQuad).OnComplete([coin = Ref<Object>(object), counter] {
        if (coin) GiveBackOrDestroy(coin);
        if (counter) Tweens::PunchScale(counter, Vector3(0.25f, 0.25f, 0), 0.25f).SetRealTime();
    });
}

static const auto flies = Actions::CoinFlies.Add([](Vector3 from) {
    MyFunction& board = *MyFunction::Shared();
    if (!board.CoinUIFlyPref || !board.UIPool() || !board.WorldCamera()) return;
    const Ref<Object> coin = Pools::Get("GUI").Take(board.CoinUIFlyPref, board.UIPool()->object);
    // A coin that can't be placed over the world goes straight back without flying.
    if (board.PlaceOverWorld(*coin->Get<RectTransform>(), from)) coin->Get<FlyingCoin>()->Fly();
    else GiveBackOrDestroy(coin);
});
