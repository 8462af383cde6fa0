/*
 * Plays scenes aboard the ship in which wreckage drifts by, and checks how long it stays, when the
 * captain is told of it and what reaches the stores. It comes either from an attack or from a
 * debris field, and each kind has an event card from which the tests read the remaining rewards
 * and seconds. The captain is mostly set down beside a piece instead of being steered there, and
 * the frames that follow let the game collect it. Every test starts with him active, because his
 * position and body are used at once.
 */
#include <gtest/gtest.h>

#include "engine/physics/Body.h"
#include "engine/scene/ObjectFile.h"
#include "game/captain/carrying/ToCoCiagnieNaLinie.h"
#include "game/common/OnLayer.h"
#include "game/hints/Hints.h"
#include "game/hints/PointerManager.h"
#include "game/ship/attacks/DebrisField.h"
#include "game/ship/attacks/DebrisFieldScheduler.h"
#include "game/ship/attacks/ShipAttackDebris.h"
#include "game/ship/events/ShipEventGameplayBridge.h"
#include "game/ship/events/ShipEventManager.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/stores/Smiec.h"
#include "game/ship/stores/StatekPaliwo.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "tests/support/Device.h"
#include "tests/support/Way.h"

// Boarding can succeed before the captain has appeared, so this waits up to ten more seconds for
// him to be active.
static bool BeginOnHisFeet(Play& play) {
    return BeginAboard(play) && play.RunUntil([] { return MyFunction::Shared()->Player && MyFunction::Shared()->Player->Active(); }, 10);
}

// Looks the card up anew on every call, so a card that has ended reads as false and no test holds
// on to an old one.
static ShipEventManager::Held Card(const char* id) { return ShipEventManager::GetOrCreate()->TryGetEvent(id); }

static int Stock(Zasoby::ItemType type) { return ZasobyNaStatku::instance->IleTegoMamWZasobach(type); }

// The wreckage of an attack stays as long as that lasts, also while the map hides it, and half a minute more.
TEST(Debris, OfAnAttackCanBeHadForAWhile) {
    constexpr const char* Id = ShipEventGameplayBridge::ShipAttackDebrisEventId;
    Play play;
    ASSERT_TRUE(BeginOnHisFeet(play));
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    ShipAttackDebris::BeginAttack();
    EXPECT_EQ(ShipAttackDebris::SpawnBurstAt(captain->Position() + Vector3(0, 30), 20, 4), 15) << "never more than that";
    // The burst has used up the limit of 15, so even a single further piece is refused.
    EXPECT_FALSE(ShipAttackDebris::SpawnAt({}, true));
    // Forty seconds is more than the thirty that the wreckage gets after an attack. A card that is
    // still there, without a time limit, shows that the countdown hasn't begun.
    play.Run(40);
    ASSERT_TRUE(Card(Id));
    EXPECT_EQ(Card(Id)->RemainingSeconds(), std::nullopt);
    ASSERT_TRUE(OpenMap(play));
    EXPECT_TRUE(FindAll<ShipAttackDebris>().empty()) << "it lies on the map";
    // This call closes the attack, and from here on the card has its thirty seconds. The map is
    // open just now, so none of them are used up before he is back.
    EXPECT_TRUE(ShipAttackDebris::ConsumeSpawnedDuringAttack());
    UI_Space::instance->Btn_WlaczSwojaPlanete();
    ASSERT_TRUE(play.RunUntil([] { return MyShip_Manager::instance->ScenKontener->Active(); }, 5));
    EXPECT_EQ(Card(Id)->RemainingRewards(), 15);
    EXPECT_EQ(Card(Id)->RemainingSeconds(), 30);

    DataCr::instance->SaveInt("AttackDebrisTold", 2);   // he needs the arrow all the same
    ShipAttackDebris::TellHowToGetIt();
    play.Run(1);
    play.Picture("debris-to-fetch");
    // Gives the piece the arrow points to, or null if it points to none. It is asked again later
    // because the arrow moves on when a piece is gone.
    const auto ledTo = [&]() -> Ref<Object> {
        for (const Ref<ShipAttackDebris>& one : FindAll<ShipAttackDebris>()) {
            if (PointerManager::instance->IsThisTargetOnTheList(one->object)) return one->object;
        }
        return nullptr;
    };
    Ref<Object> piece = ledTo();
    ASSERT_TRUE(piece) << "nobody knows how to get it";
    // Taken before he reaches the piece, so that the checks below measure only what it brings him.
    const int ore = Stock(Zasoby::Ruda), coins = Stock(Zasoby::Coins);
    captain->Get<Body>()->SetPosition(piece->Position().XY() + Vector2(1.5f, 0));
    // The reference turns false once the piece is destroyed, so this waits for the piece to be
    // gone and not merely touched.
    EXPECT_TRUE(play.RunUntil([&] { return !piece; }, 8)) << "he takes it apart";
    play.Run(0.1f);
    EXPECT_TRUE(ledTo()) << "the arrow goes on to the next one";
    EXPECT_TRUE(play.RunUntil([&] { return Stock(Zasoby::Ruda) == ore + 1; }, 3)) << Stock(Zasoby::Ruda) - ore;
    EXPECT_TRUE(play.RunUntil([&] { return Stock(Zasoby::Coins) > coins; }, 3)) << "for an ore nobody goes out";
    play.Picture("debris-of-an-attack");
    ASSERT_TRUE(OpenMap(play));
    UI_Space::instance->Btn_WlaczSwojaPlanete();
    ASSERT_TRUE(play.RunUntil([] { return MyShip_Manager::instance->ScenKontener->Active(); }, 5));
    play.Run(30);
    EXPECT_FALSE(Card(Id));
    EXPECT_TRUE(play.log.empty()) << play.log.front();
}

// He looks at the map first.
TEST(Debris, OfABeatenAttackWaitsWhileTheMapHidesIt) {
    constexpr const char* Id = ShipEventGameplayBridge::ShipAttackDebrisEventId;
    Play play;
    ASSERT_TRUE(BeginOnHisFeet(play));
    ShipAttackDebris::BeginAttack();
    ShipAttackDebris::SpawnBurstAt(Captain()->Position() + Vector3(0, 30), 3, 4);
    ASSERT_TRUE(ShipAttackDebris::ConsumeSpawnedDuringAttack());
    play.Run(5);
    ASSERT_TRUE(OpenMap(play));
    // Five seconds have passed in view. If these forty counted too, the thirty would be long over;
    // as they don't, about 24 are left after the next second in view, and the last 25 use them up.
    play.Run(40);
    UI_Space::instance->Btn_WlaczSwojaPlanete();
    ASSERT_TRUE(play.RunUntil([] { return MyShip_Manager::instance->ScenKontener->Active(); }, 5));
    play.Run(1);
    ASSERT_TRUE(Card(Id));
    EXPECT_EQ(Card(Id)->RemainingRewards(), 3);
    EXPECT_GT(Card(Id)->RemainingSeconds(), 15);
    play.Run(25);
    EXPECT_FALSE(Card(Id));
}

// Nobody has to stop for trash on his way: only the first piece surprises him.
TEST(Debris, IsTakenInPassing) {
    Play play;
    ASSERT_TRUE(BeginOnHisFeet(play));
    Device hands(With::Gamepad);
    // Runs once at full push and once at half, since a slow walk must collect in passing as well.
    for (float pushed : {1.0f, 0.5f}) {
        SCOPED_TRACE(pushed);
        auto drop = [](float x) { Copy(Templates::Find("Ship/Wreckage"), {x, 0.5f})->Get<Smiec>()->AllowCollectionOutsideTutorial(); };
        Captain()->Get<Body>()->SetPosition({-1, 1.2f});
        drop(-2);
        // The first piece is used up before the walk begins, so the stop it causes can't spoil the
        // timing below.
        ASSERT_TRUE(play.RunUntil([&] { return !play.FindA<Smiec>(); }, 3));
        // All three lie between his start at -1 and the goal beyond -16. Getting there within five
        // seconds with none left means that he took each without halting.
        for (float x : {-6.0f, -9.0f, -12.5f}) drop(x);
        hands.Steer({-pushed, 0});
        EXPECT_TRUE(play.RunUntil([] { return Captain()->Position().x < -16; }, 5));
        hands.Steer({});
        EXPECT_FALSE(play.FindA<Smiec>());
    }
}

// It is gone in half a minute: he reads of it while a cable is torn and news wait.
TEST(Debris, OfAnAttackIsToldAtOnce) {
    Play play;
    ASSERT_TRUE(BeginOnHisFeet(play));
    ASSERT_TRUE(play.Find("Kuchnia")->Get<RoomHazards>()->SpawnRandomCable());
    // The cable's message has to be showing before the wreckage comes, or there would be nothing
    // for its own message to push aside.
    ASSERT_TRUE(play.RunUntil([] { return Hints::Tells("ShipEvents/CableDamage/Description"); }, 10));
    Hints::Tell("KitchenMeat", {}, {6});
    ASSERT_TRUE(ShipAttackDebris::SpawnAt(Captain()->Position() + Vector3(0, 30), true));
    ShipAttackDebris::TellHowToGetIt();
    EXPECT_TRUE(play.RunUntil([] { return Hints::Tells("ShipEvents/ShipAttackDebris/How"); }, 1));
}

// They fell from his lines, and through the hidden ship.
TEST(Debris, FindsComeAboardWhenTheMapOpens) {
    Play play;
    ASSERT_TRUE(BeginOnHisFeet(play));
    ASSERT_TRUE(DebrisFieldDebugSpawner::TrySpawn());
    play.Run(1);
    const Ref<ToCoCiagnieNaLinie> line = Captain()->Get<ToCoCiagnieNaLinie>();
    // The condition also does the work: in every frame it sets him one unit left of a find that
    // isn't on the tow line yet. The layer tells which are already caught, so he goes on to the
    // other until he tows two.
    ASSERT_TRUE(play.RunUntil([&] {
        for (const Ref<DebrisFieldLootItem>& find : FindAll<DebrisFieldLootItem>()) {
            if (find->object->layer != OnLayer::TowLine) Captain()->Get<Body>()->SetPosition(find->object->Position().XY() + Vector2(-1, 0));
        }
        return line->ListaObiektowKtoreNiose.size() == 2;
    }, 5));
    ASSERT_TRUE(OpenMap(play));
    UI_Space::instance->BtnGoToMyShip();
    EXPECT_TRUE(play.RunUntil([] { return Stock(Zasoby::BuildingTokens) == 1; }, 5));
}

// Both finds of a field hang on his line one after the other; once they are home, it leaves.
TEST(Debris, FieldHoldsTwoFinds) {
    constexpr const char* Id = ShipEventGameplayBridge::DebrisFieldEventId;
    Play play;
    ASSERT_TRUE(BeginOnHisFeet(play));
    // With an empty tank an errand for fuel is already running, so the field's arrow has something
    // to take over from.
    StatekPaliwo::instance->PobierzCalePaliwo();
    ASSERT_TRUE(play.RunUntil([] { return Hints::LeadsHim(); }, 10)) << "he is sent for fuel";
    ASSERT_TRUE(DebrisFieldDebugSpawner::TrySpawn());
    EXPECT_FALSE(DebrisFieldDebugSpawner::TrySpawn()) << "one is enough";
    play.Run(1);
    const Ref<DebrisFieldController> field = DebrisFieldController::ActiveInstance;
    EXPECT_EQ(Card(Id)->RemainingSeconds(), 29);
    EXPECT_TRUE(play.RunUntil([&] { return PointerManager::instance->IsThisTargetOnTheList(field->object); }, 8)) << "fuel can wait";
    EXPECT_TRUE(play.RunUntil([] { return Hints::Tells("ShipEvents/DebrisField/How"); }, 2));
    Body& captain = *MyFunction::Shared()->Player->Get<Body>();
    // The number is what should remain after each trip, first 1 and then 0. The break below takes
    // a single find per round, so they come home one by one.
    for (int left : {1, 0}) {
        for (const Ref<DebrisFieldLootItem>& find : field->object->GetAllBelow<DebrisFieldLootItem>()) {
            captain.SetPosition(find->object->Position().XY() + Vector2(-1, 0));
            play.Run(1.5f);
            break;
        }
        if (left == 1) play.Picture("debris-field");
        captain.SetPosition(Hangar::instance->object->Position().XY() + Vector2(16.5f, 1.2f));   // in the shaft beside it
        // Setting his position leaves behind what he tows, so the finds are put where he is;
        // otherwise they would have to be dragged all the way from the field.
        for (const auto& towed : captain.object->Get<ToCoCiagnieNaLinie>()->ListaObiektowKtoreNiose) towed.transform->SetPosition(captain.object->Position());
        EXPECT_TRUE(play.RunUntil([&] { return field->RemainingRewards() == left; }, 5)) << left;
    }
    // The field starts to leave as soon as nothing remains on it, but its object lives on for a
    // while; the last wait covers its removal.
    EXPECT_EQ(field->State(), DebrisFieldState::Departing);
    EXPECT_TRUE(play.RunUntil([] { return ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::BuildingTokens) == 1; }, 15));
    EXPECT_FALSE(Card(Id));
    EXPECT_TRUE(play.RunUntil([&] { return !field; }, 5)) << "out of sight it is gone";
    EXPECT_TRUE(play.log.empty()) << play.log.front();
}
