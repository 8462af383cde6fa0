/*
 * Plays whole games in simulated time and checks what happens when the ship is attacked: how
 * attackers come and get in, how the captain or his crew man a gun, how the sight is aimed by
 * mouse, stick or finger, and how an attack ends. A test builds a Play, begins aboard, then sets
 * game state directly or feeds input, and lets time run until a condition holds or its seconds are
 * up. The managers are reached through their static instances, so these are used after the Play
 * has begun. Alarm and ManAGun bring the captain to a gun without a wave of attackers, while
 * BeginInTheSecondArea waits for a real one.
 */
#include <algorithm>

#include <gtest/gtest.h>

#include "engine/ai/PathAgent.h"
#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/camera/CameraRig.h"
#include "engine/language/Language.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/WorldText.h"
#include "game/captain/lander/Statek.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/Life.h"
#include "game/common/Actions.h"
#include "game/common/Values.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/enemies/leech/PirateLeechBoss2D.h"
#include "game/enemies/leech/body/PirateLeechPart2D.h"
#include "game/combat/shots/Projectiles.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/hints/PointerManager.h"
#include "game/hud/buttons/BottomButtonManager.h"
#include "game/hud/buttons/DropButtonManager.h"
#include "game/interaction/Boards.h"
#include "game/interface/Themes.h"
#include "game/interiors/Room.h"
#include "game/items/store/MyResources.h"
#include "game/progress/missions/ObronaStatku.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/records/AchievementState.h"
#include "game/save/SavedKeys.h"
#include "game/ship/attacks/LeechEncounter.h"
#include "game/ship/attacks/ManagerEventowyNaStatku.h"
#include "game/ship/attacks/StaysBetweenWalls.h"
#include "game/ship/attacks/WaveSpamerWokolStatku.h"
#include "game/ship/events/ShipEventGameplayBridge.h"
#include "game/ship/events/ShipEventManager.h"
#include "game/ship/events/ShipEventNavigation.h"
#include "game/ship/guns/Dzialko.h"
#include "game/ship/guns/GunnerSeat.h"
#include "game/ship/guns/ObslugaDzialek.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/layout/EdytorMyShip.h"
#include "game/ship/layout/Iko_Plus_PartStatek.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/rooms/Hangar.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ship/walls/BoxLife.h"
#include "game/ship/walls/Room_DestrManager.h"
#include "game/ui/settings/SettingsDialogController.h"
#include "game/ui/windows/UI_Inventory.h"
#include "tests/game/players/Gear.h"
#include "tests/support/Way.h"

// Aboard in the second area, where the first attack comes soon.
static bool BeginInTheSecondArea(Play& play, bool newGame = true) {
    // With newGame false the caller has already begun aboard and changed that game, as MayBeALeech
    // does with the number of attacks; beginning is then skipped so that its change stands.
    if (newGame && !BeginAboard(play)) return false;
    // Both the level and the unlocked level become 2, since the assignment is chained from right
    // to left. It has to come before the manager is switched on again below.
    DataCr::instance->InstDataKlas->Level = DataCr::instance->InstDataKlas->OdblokowanyLevel = 2;
    // Off and on again, so that what the manager does on being enabled happens once more, this
    // time with level 2 in place.
    for (bool on : {false, true}) ManagerEventowyNaStatku::instance->object->SetActive(on);
    // False after 20 s without an attack. Callers wrap this in ASSERT_TRUE, so a missing attack
    // ends their test here and not in some later, unclear check.
    return play.RunUntil([] { return ManagerEventowyNaStatku::instance->JestAtakNaStatek; }, 20);
}

// Kills at once, whatever life is left. The attacker must exist and have a DeathEffectManager, as
// neither is checked; callers with doubtful references test them first.
static void Beat(const Ref<Object>& attacker) { attacker->Get<DeathEffectManager>()->TestDeath(); }

// The radar calls, and the captain takes the first gun.
static void Alarm() {
    // Set before the alarm is raised. The value matters: AnAlarmForNothingLetsTheCaptainGo sets it
    // to -20 while he mans the gun, and expects that he is let go.
    ManagerEventowyNaStatku::instance->CzasDoAtakuNaStatek->Value = 5;   // and stays so in the first area
    Actions::AlarmBroncieStatku.Raise();
}

// The alarm comes first, then the first gun is chosen directly, so the captain needn't walk there.
// No wave is started: tests that need an enemy put one in themselves. There must be at least one
// gun, since front() of an empty list is undefined.
static ObslugaDzialek& ManAGun() {
    Alarm();
    ObslugaDzialek& guns = *ObslugaDzialek::instance;
    guns.WybieramDzialko(guns.Dzialka.front());
    return guns;
}

// Also from the lowest deck, on a phone held flat: half of the view would show empty space, and signs of enemies would lie over rooms.
TEST(ShipAttack, HeSeesTheGunThatHeShallRunTo) {
    Play play("", FlatPhone());
    // The tests that play on a phone accept the terms before they begin aboard.
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    RestInTheHangar();
    ManagerEventowyNaStatku::instance->AtakNaStatek();
    const Ref<Room>& gun = ObslugaDzialek::instance->Dzialka.front();
    constexpr float Barrel = 3.5f;   // world units above its room
    for (int second = 1; second <= 10; ++second) {
        // One look per second for ten seconds, so that a view which shows the gun at first and
        // then moves off it fails as well.
        play.Run(1);
        // In viewport terms 1 is the upper edge of the picture, whatever its size in pixels. The
        // point tested is the middle of the room's top plus the height of the barrel, so seeing
        // the room alone isn't enough.
        EXPECT_LT(Camera::Main()->WorldToViewport(Vector3(gun->GetBounds().center.x, gun->GetBounds().Max().y + Barrel)).y, 1) << second;
    }
}

// Follows one attack from its start to its end: the first attacker appears, the map hides him
// without ending the attack, one gets into the hull, all are beaten, and the ship returns to its
// usual state.
TEST(ShipAttack, ComesIsHiddenByTheMapAndEndsWhenAllAreBeaten) {
    Play play;
    ASSERT_TRUE(BeginInTheSecondArea(play));
    MyShip_Manager& ship = *MyShip_Manager::instance;
    ManagerEventowyNaStatku& attacks = *ManagerEventowyNaStatku::instance;
    WaveSpamerWokolStatku& spawner = *WaveSpamerWokolStatku::instance;
    EXPECT_EQ(ship.StanStatkuT(), MyShip_Manager::StanStatku::AtakNaStatek);
    play.Find("Dzialko")->SetActive(false);   // else the crew shoots them before they are there
    ASSERT_TRUE(play.RunUntil([&] { return !spawner.ZespamowaniWrogowie.empty(); }, 12));
    play.Run(1);
    play.Picture("attack-comes");
    // A copy of the reference, not a reference into the list: the list may change while the map is
    // opened and closed, and this must go on meaning the same attacker.
    Ref<Object> first = spawner.ZespamowaniWrogowie.front();

    ASSERT_TRUE(OpenMap(play));
    EXPECT_FALSE(first->Active());
    // Hiding the attackers must not count as beating them, so the attack goes on while the map
    // covers the ship.
    EXPECT_TRUE(attacks.JestAtakNaStatek);
    UI_Space::instance->Btn_WlaczSwojaPlanete();
    // The ship's scene comes back some time after the button, and the attacker can be expected to
    // show only with it.
    ASSERT_TRUE(play.RunUntil([&] { return ship.ScenKontener->Active(); }, 5));
    EXPECT_TRUE(first->Active());

    const Bounds hull = ship.MyShipSpamer->GetTilemapBoundsWithMargin(0);
    ASSERT_TRUE(play.RunUntil([&] { return std::ranges::any_of(spawner.ZespamowaniWrogowie, [&](const Ref<Object>& one) { return hull.Contains(one->Position()); }); }, 40)) << "they get in";
    play.Run(0.5f);
    play.Picture("attack-inside");
    ASSERT_TRUE(play.RunUntil([&] {
        // Walks over a copy, because beating somebody may take him out of the spawner's list,
        // which would break a loop over the list itself. It is repeated each frame until the
        // attack ends, so those who come later are beaten too; the test for life skips whoever is
        // already dying.
        for (const Ref<Object>& attacker : std::vector(spawner.ZespamowaniWrogowie)) {
            if (attacker && attacker->Get<Life>()->LifeT > 0) Beat(attacker);
        }
        return !attacks.JestAtakNaStatek;
    }, 50));
    EXPECT_EQ(Dane_Miejsca_Manager::instance->LoadInt(SavedKeys::AttacksWon), 1);
    // The end of the attack flag is not the end of the attack state: the ship gets 4 s to return
    // to None. The interface has a state of its own, which must then be something other than None.
    play.Run(4);
    EXPECT_EQ(ship.StanStatkuT(), MyShip_Manager::StanStatku::None);
    EXPECT_NE(ship.ObecnyStanInterfacu(), MyShip_Manager::StanInterfacu::None);
    play.Picture("attack-over");
    // The text after the check is evaluated on failure alone, so front() is not called on an empty
    // log. A failure thus prints the first thing logged.
    EXPECT_TRUE(play.log.empty()) << play.log.front();
}

// Whoever goes on with a closed game can look about before one that was due; whoever comes home from a trip can't.
TEST(ShipAttack, GivesTimeToWhoGoesOnWithAClosedGame) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ManagerEventowyNaStatku& attacks = *ManagerEventowyNaStatku::instance;
    // Without a trip, a saved time that has run out is raised to 30: both 0 and -90 give 30. It is
    // no lower limit, for 3 stays 3. After a trip -90 is kept as it is, so the attack is still
    // due.
    struct { int saved; bool fromATrip; int left; } cases[] = {{0, false, 30}, {-90, false, 30}, {3, false, 3}, {-90, true, -90}};
    for (const auto& [saved, fromATrip, left] : cases) {
        Dane_Miejsca_Manager::instance->SaveInt("CzasDoAtakuNaStatek", saved);
        MyShip_Manager::instance->SO_ShipRooms->SetBylNaMisji(fromATrip);
        // Start is called by hand so that the manager takes up the saved time anew. Both the time
        // and the trip flag have to be written before it.
        attacks.Start();
        EXPECT_EQ(attacks.CzasDoAtakuNaStatek->Value, left) << saved;
    }
}

TEST(ShipAttack, GrowsWithAreaAndVictories) {
    // WaveLevel is static and gets plain numbers, so no game is started. Level 10 expects 40
    // without a victory and 14 with two; level 7 without one expects 7.
    struct { int level, won, wave; } cases[] = {{10, 0, 40}, {10, 2, 14}, {7, 0, 7}};
    for (auto& [level, won, wave] : cases) EXPECT_EQ(ManagerEventowyNaStatku::WaveLevel(level, won), wave) << level;
}

// So its card says.
TEST(ShipAttack, TheHeavyGunShootsFartherAndFasterThanTheOther) {
    Play play;
    // Compares the templates themselves, so neither gun has to be built into the ship.
    const ShipGuns::Dzialko &heavy = *Templates::Find("Ship/Dzialko2")->GetBelow<ShipGuns::Dzialko>(true), &other = *Templates::Find("Ship/Dzialko")->GetBelow<ShipGuns::Dzialko>(true);
    EXPECT_GT(heavy.Dystans, other.Dystans);
    // The faster gun is expected to have the lower SetFireRate: here a smaller number means
    // quicker fire.
    EXPECT_LT(heavy.SetFireRate, other.SetFireRate);
}

// Who comes into a gun's room mans it. It fires at whoever is near his mark, and Escape gives him back his legs.
TEST(ShipAttack, IsBeatenWithTheGun) {
    Play play;
    ASSERT_TRUE(BeginInTheSecondArea(play));
    WaveSpamerWokolStatku& spawner = *WaveSpamerWokolStatku::instance;
    ObslugaDzialek& guns = *ObslugaDzialek::instance;
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    // He is only put down beside the gun, 3 to the side and 1 up; no gun is chosen for him. That
    // he has one within 2 s shows that being in the room is enough.
    captain->Get<Body>()->SetPosition(play.Find("Dzialko")->Position().XY() + Vector2(3, 1));
    ASSERT_TRUE(play.RunUntil([&] { return guns.WybraneDzialko.Alive(); }, 2));
    play.Run(1);
    play.Picture("gun-manned");
    captain->Get<DeathEffectManager>()->Niesmiertelny = true;   // one who got in may shoot him
    bool shown = false;
    std::vector<int> left;   // as it stands beside his mark
    bool won = play.RunUntil([&] {
        // The leading 0 keeps std::stoi from throwing on an empty label: "" becomes 0, and "7"
        // becomes 07, which is still 7. Without a manned gun the count is 0 as well, and the next
        // line leaves it out.
        const int now = guns.WybraneDzialko ? std::stoi("0" + guns.left->Text()) : 0;
        // Only a change is noted, so a count that stands for many frames appears once, as in 3, 2,
        // 1.
        if (now > 0 && (left.empty() || left.back() != now)) left.push_back(now);
        // The sight is put on the first attacker who still exists, then the loop ends, so one is
        // aimed at per frame. Empty references are passed over.
        for (const Ref<Object>& attacker : spawner.ZespamowaniWrogowie) {
            if (!attacker) continue;
            guns.Celownik->SetPosition(attacker->Position());
            // Takes one picture, when the sight shows and an attacker is less than 23 from the
            // captain. The flag gets what Picture returns, so after a false it would be tried
            // again in the next frame.
            if (!shown && guns.CelownikWidze->Active() && Distance(attacker->Position().XY(), captain->Position().XY()) < 23) shown = play.Picture("gun-fires");
            break;
        }
        return !ManagerEventowyNaStatku::instance->JestAtakNaStatek;
    }, 120);
    EXPECT_TRUE(won);
    EXPECT_FALSE(guns.WybraneDzialko) << "nobody is left to shoot at";
    // At least two counts must have been seen, the last of them 1, and none above the one before
    // it: 3, 2, 1 passes, 2, 3, 1 does not. As repeated values were not noted, the row really
    // falls at each step.
    EXPECT_TRUE(left.size() > 1 && left.back() == 1 && std::ranges::is_sorted(left, std::greater())) << left.size();

    guns.WybieramDzialko(guns.Dzialka.front());
    Alarm();
    // Heights in pixels from the lower edge. At 850 the sign for out of reach must be off, at 60
    // it must be on; the limit of 100 in the check merely tells these two apart.
    for (float height : {850.0f, 60.0f}) {   // over the ship, and below it, where he can't shoot
        Input::PointerMovedTo({800, height});
        play.Run(0.3f);
        EXPECT_EQ(guns.outOfReach->Active(), height < 100);
    }
    play.Press(Key::Escape);
    EXPECT_FALSE(guns.WybraneDzialko);
    // Escape is also a key for windows, so leaving the gun must not open the settings with the
    // same press.
    EXPECT_FALSE(SettingsDialogController::IsOpen);
    float before = captain->Position().x;
    play.Hold(Key::D);
    play.Run(0.5f);
    play.Release(Key::D);
    // Half a second of walking must carry him more than 0.5 to the right, which proves that he
    // takes the keys again and not merely that the gun was let go.
    EXPECT_GT(captain->Position().x, before + 0.5f);
    EXPECT_TRUE(play.log.empty()) << play.log.front();
}

// Wherever they come from, they fly past the gun before they get in, and what they leave comes to him.
TEST(ShipAttack, TheGunReachesAllOfThem) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ShipGuns::Dzialko& gun = *play.FindA<ShipGuns::Dzialko>();
    const ShipRooms& rooms = *MyShip_Manager::instance->SO_ShipRooms;
    // Offsets from the gun: from far below, from both sides beneath it, and from straight above.
    for (Vector2 from : {Vector2(10, -60), Vector2(-45, -20), Vector2(70, -30), Vector2(0, 36)}) {
        Ref<Object> raider = Pools::Get("P").Take(Templates::Find("Enemies/Abordazysta"), gun.object->Position() + Vector3(from));
        // Stops as soon as the gun finds somebody or the raider is in a room. The result is
        // dropped because the next check decides: had he got into a room unseen, the gun would not
        // name him and the test would fail.
        play.RunUntil([&] { return gun.FindEnemy() || rooms.RoomAt(raider->Position().XY()); }, 30);
        EXPECT_EQ(gun.FindEnemy(), raider) << "from " << from.x << " " << from.y;
        Beat(raider);
        play.Run(1);
    }
    const MyResources& purse = *MojeZasoby::instance->myResources;
    // Four raiders were beaten where the captain wasn't, and he hasn't moved. Coins in the purse
    // therefore mean that what they left came to him.
    EXPECT_TRUE(play.RunUntil([&] { return purse.GetItemsAmmount(Zasoby::Coins) > 0; }, 5)) << "their coins float where he can't go";
}

static bool HasArrow(const Ref<Object>& place) { return PointerManager::instance->IsThisTargetOnTheList(place); }
// The arrow of a room leads to the object of its RoomBoundry, so that is the target to ask for.
static bool HasArrow(const Ref<Room>& room) { return HasArrow(room->RoomBoundry->object); }

// Below the ship no gun reaches anybody. Boarders come in from there, but a leech stays: he is sent out to it, and no gun holds him up.
TEST(ShipAttack, ALeechThatNoGunReachesIsShotFromOutside) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Alarm();
    const ObslugaDzialek& guns = *ObslugaDzialek::instance;
    const Ref<Room>& gun = guns.Dzialka.front();
    // Compares the latest message with the text looked up by its key, so the test doesn't depend
    // on the wording.
    const auto told = [] { return LastTold() == Language::Text("GunReachesNobody"); };
    const Bounds hull = MyShip_Manager::instance->MyShipSpamer->GetTilemapBoundsWithMargin(0);
    // The extents are half of the hull's size, so this is 8 below its lower edge, in the middle:
    // with extents.y of 10 it would be 18 under the centre.
    const Ref<Object> boarder = Copy(Templates::Find("Enemies/Target"), hull.center - Vector3(0, hull.extents.y + 8));
    // Here the time must run out: for the whole 10 s he may not be told that no gun reaches
    // anybody.
    EXPECT_FALSE(play.RunUntil(told, 10)) << "he will come in";
    EXPECT_TRUE(HasArrow(gun));
    Destroy(boarder);
    WaveSpamerWokolStatku& attackers = *WaveSpamerWokolStatku::instance;
    // Asks for one leech instead of leaving it to the spawner's choice. It must be set before the
    // attack begins, as it holds for the next one.
    attackers.forceNextLeechCount = 1;
    ManagerEventowyNaStatku::instance->AtakNaStatek();
    play.Run(0.1f);
    EXPECT_EQ(LastTold(), Language::Text("ShootThemYourself"));
    float offered = 0;   // s, while the gun doesn't reach it
    ASSERT_TRUE(play.RunUntil([&] {
        // Adds up the frames in which an arrow leads to the gun though it reaches nobody. A sum is
        // used, since the arrow may take a moment to follow the gun's reach; under 0.3 s
        // altogether is let pass.
        if (HasArrow(gun) && !gun->object->GetBelow<ShipGuns::Dzialko>()->ReachesSomebody()) offered += Time::Delta();
        return told();
    }, 45));
    EXPECT_LT(offered, 0.3f);
    play.Run(2.5f);
    play.Picture("gun-reaches-nobody");
    const Ref<Object> leech = attackers.Encounter()->Root;
    EXPECT_TRUE(HasArrow(leech));
    EXPECT_FALSE(HasArrow(gun));
    // Back to the gun's room while only the leech is there: he must stay on his feet, or the gun
    // would hold him up on his way out.
    Captain()->Get<Body>()->SetPosition(gun->GetBounds().center.XY());
    play.Run(0.5f);
    EXPECT_FALSE(guns.WybraneDzialko);
    // Somebody whom the gun does reach, 12 above the middle of its room. This alone must now seat
    // the captain, within half a second and without his moving, and the arrow to the leech must
    // go.
    Copy(Templates::Find("Enemies/Target"), gun->GetBounds().center + Vector3(0, 12));
    EXPECT_TRUE(play.RunUntil([&] { return guns.WybraneDzialko.Alive(); }, 0.5f));
    EXPECT_FALSE(HasArrow(leech));
}

// He reads at once how to shoot, and sees his mark.
TEST(ShipAttack, ABeginnerAtTheGunKnowsWhatToDo) {
    // Several seeds, as the games differ with them and the mark might lie well in one by luck.
    for (uint32_t seed : {1, 2, 3}) {
        Play play("", FlatPhone(seed));
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginInTheSecondArea(play));
        ObslugaDzialek& guns = *ObslugaDzialek::instance;
        play.Run(0.5f);   // he still reads that he is to run there
        guns.WybieramDzialko(guns.Dzialka.front());
        play.Run(0.5f);
        EXPECT_EQ(LastTold(), Language::Text("GunAim/Phone"));
        const RectTransform& told = *MagaerKomunikatow::instance->TextSizeSkr->_rectTransform;
        // The message's lower edge, from the lower corner of its rectangle. It is compared with a
        // screen position below, so it is taken in pixels, once, before the looks begin.
        const float under = told.object->PointToWorld(Vector3(told.GetRect().Min())).y;
        for (int i = 0; i < 20; ++i) {
            play.Run(0.2f);
            // The mark must stay more than 20 pixels beneath the message. Twenty looks at 0.2 s
            // cover 4 s, so a view that drifts under the text later is caught too.
            ASSERT_LT(Camera::Main()->WorldToScreen(guns.Celownik->Position()).y, under - 20) << "seed " << seed << ", look " << i;
        }
        play.Picture("gun-beginner");
    }
}

// Without an alarm, whoever comes to the seat isn't put at the gun but is told that it rests.
TEST(ShipAttack, TheGunSaysWhenItIsOfUse) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Captain()->Get<Body>()->SetPosition(play.FindA<GunnerSeat>()->object->Position().XY() + Vector2(0, 1));
    EXPECT_TRUE(play.RunUntil([] { return LastTold() == Language::Text("GunRests"); }, 4));
    play.Run(1.5f);
    play.Picture("gun-rests");
}

// The counterpart of the test above: he stands at the same seat when the defence ends, yet the
// hint must not come. The wait of 5 s is longer than the 4 s in which it is expected there.
TEST(ShipAttack, WhoHasJustFiredTheGunIsntToldWhatItIsFor) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ObslugaDzialek& guns = *ObslugaDzialek::instance;
    Alarm();
    Captain()->Get<Body>()->SetPosition(play.FindA<GunnerSeat>()->object->Position().XY() + Vector2(0, 1));
    ASSERT_TRUE(play.RunUntil([&] { return guns.WybraneDzialko.Alive(); }, 3));
    // There was an alarm but no real attack, so the ship's state is reset by hand before the
    // defence is finished.
    MyShip_Manager::instance->SetStanStatkuT(MyShip_Manager::StanStatku::None);
    guns.FinishObronaStatku();
    EXPECT_FALSE(play.RunUntil([] { return LastTold() == Language::Text("GunRests"); }, 5));
}

// On whichever way he comes into its room. Once a gun reaches somebody, the others let him pass.
TEST(ShipAttack, AGunOfUseSeatsHimAtOnce) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const MyShip_Manager& ship = *MyShip_Manager::instance;
    // A second gun is built as a player would do it: the editor is opened for the room found by
    // its name, then the first of the plus signs is clicked.
    ship.EdytorMyShipSkr->WlaczEdytorDoklejaniaDanegoPokoju(ship.EdytorMyShipSkr->GetIndexFromName("Dzialko"));
    ship.MyShipSpamer->Buttons().front()->Get<Iko_Plus_PartStatek>()->OnKlikniety();
    play.Run(0.5f);
    Alarm();
    const ObslugaDzialek& guns = *ObslugaDzialek::instance;
    // The two indices below rely on this count, so the test stops here if the room wasn't built.
    ASSERT_EQ(guns.Dzialka.size(), 2u);
    const Ref<Room> first = guns.Dzialka[0], second = guns.Dzialka[1];
    // Puts him just inside the room's lower left corner, 0.8 from the side and 1.2 above the
    // floor.
    const auto comesInto = [&](const Ref<Room>& room) { Captain()->Get<Body>()->SetPosition(room->GetBounds().Min().XY() + Vector2(0.8f, 1.2f)); };
    EXPECT_TRUE(HasArrow(first) && HasArrow(second)) << "nobody is there yet";
    // A reach of 1 makes the second gun useless against a target 12 above the other one, so
    // exactly one gun has somebody to shoot at.
    second->object->GetBelow<ShipGuns::Dzialko>()->Dystans = 1;
    Copy(Templates::Find("Enemies/Target"), first->GetBounds().center + Vector3(0, 12));
    play.Run(0.2f);
    EXPECT_TRUE(HasArrow(first));
    EXPECT_FALSE(HasArrow(second));
    comesInto(second);
    // A full second in the useless gun's room must not seat him, while the other has to take him
    // within 0.1 s, although he is walking.
    play.Run(1);
    EXPECT_FALSE(guns.WybraneDzialko);
    comesInto(first);
    play.Hold(Key::D);
    play.Run(0.1f);
    EXPECT_EQ(guns.WybraneDzialko, first);
}

// Neither the keys nor the thumb with which he came aim: they would drive the sight to the edge.
TEST(ShipAttack, WhatBroughtHimToTheGunDoesNotAim) {
    for (bool phone : {false, true}) {
        Play play("", phone ? FlatPhone() : Engine::Options());
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginAboard(play));
        const Vector2 thumb(250, 200);
        if (phone) Input::TouchBegan(0, thumb);
        else play.Hold(Key::A);
        // The key or thumb is down before the gun is manned, so it is already held when aiming
        // begins.
        play.Run(0.2f);
        const ObslugaDzialek& guns = ManAGun();
        const float gun = guns.WybraneDzialko->GetBounds().center.x;
        play.Run(1);
        // After a second of holding, the sight must still be within 0.5 of the middle of the gun's
        // room.
        EXPECT_NEAR(guns.Celownik->Position().x, gun, 0.5f) << phone;
        // New input has to aim. On the phone that is a second finger, 8 to the left of the sight,
        // while the first still rests; with keys, A is let go and pressed again.
        if (phone) Input::TouchBegan(1, Camera::Main()->WorldToScreen(guns.Celownik->Position() - Vector3(8, 0)).XY());
        else play.Release(Key::A), play.Hold(Key::A);
        play.Run(0.3f);
        // Left is towards smaller x, so the sight must have moved more than 4 that way within 0.3
        // s.
        EXPECT_LT(guns.Celownik->Position().x, gun - 4) << phone;
    }
}

// Ten seconds after an alarm no two of the crew may stand within 1.9 of each other on the same
// deck, for five different seeds.
TEST(ShipAttack, TheCrewOnGuardKeepsApart) {
    for (uint32_t seed : {1, 2, 3, 4, 5}) {
        Play play("", {.seed = seed});
        ASSERT_TRUE(BeginAboard(play));
        Captain()->Get<Body>()->SetPosition(play.FindA<GunnerSeat>()->object->Position().XY());   // not in their cockpit
        ManAGun();
        play.Run(10);
        std::vector<float> feet;
        // Packs deck and place into one number, so that one sorted row serves for the whole ship.
        // At x 4 and height 6.2 it gives 4 + 100 * 2 = 204, at height 3.1 it gives 104. People
        // above each other thus lie far apart, as long as the ship is much narrower than 100.
        for (const Ref<ObslugaZachowania>& one : ZalogaManager::instance->Zespamowani) feet.push_back(one->object->Position().x + 100 * std::round(one->object->Position().y / 3));
        std::ranges::sort(feet);
        // Once sorted, it is enough to compare neighbours. Starting at 1 also keeps an empty crew
        // from being read.
        for (size_t i = 1; i < feet.size(); ++i) EXPECT_GT(feet[i] - feet[i - 1], 1.9f) << "seed " << seed;
    }
}

// Nobody sits at the gun while there is nothing outside to shoot at, or somebody beside him bites.
TEST(ShipAttack, WhoHasAnEnemyAboardFightsHim) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const GunnerSeat& seat = *play.FindA<GunnerSeat>();
    // The gun itself is off, or it would shoot the one outside, who has to last until he is moved
    // in below.
    play.FindA<ShipGuns::Dzialko>()->SetEnabled(false);
    Alarm();
    ASSERT_TRUE(play.RunUntil([&] { return seat.Gotowy; }, 15));
    auto comes = [&](Vector3 place) {
        const Ref<Object> enemy = Pools::Get("P").Take(Templates::Find("Enemies/Abordazysta"), place);
        // Without behaviour and path he stays where he is put, so it is certain whether he counts
        // as outside, elsewhere aboard, or beside the gunner.
        enemy->Get<BehaviourTree>()->SetEnabled(false);
        enemy->Get<PathAgent>()->SetEnabled(false);
        enemy->Get<Body>()->SetKind(BodyKind::Kinematic);   // or shots would push him into a hatch
        return enemy;
    };
    const Ref<Object> outside = comes(seat.object->Position() + Vector3(14, 12));
    const Vector3 kitchen = play.Find("Kuchnia")->Get<Room>()->GetBounds().center;
    // An enemy in the kitchen leaves the gunner in his seat, and others must deal with him. One 3
    // beside the seat makes him get up, and he must be back within 8 s after that one is dead.
    for (Vector3 place : {kitchen, seat.object->Position() + Vector3(3, 1)}) {
        const bool beside = place != kitchen;
        const Ref<Object> inside = comes(place);
        play.Run(0.5f);
        EXPECT_EQ(seat.Gotowy, !beside);
        EXPECT_TRUE(play.RunUntil([&] { return inside->Get<Life>()->LifeT < 1; }, 20));
        EXPECT_TRUE(play.RunUntil([&] { return seat.Gotowy; }, 8)) << "there is still one outside";
    }
    // The last one outside is moved in, so there is nothing left to shoot at and the seat must be
    // empty. The crew then has to beat him on foot.
    outside->SetPosition(kitchen);
    play.Run(0.5f);
    EXPECT_FALSE(seat.CzyJestPomocnik());
    EXPECT_TRUE(play.RunUntil([&] { return outside->Get<Life>()->LifeT < 1; }, 20));
}

// Also those for whom no place is left beside him. Some man the guns.
TEST(ShipAttack, AllOfALargeCrewGoForABoarder) {
    Play play("", {.seed = 1});
    // The later game is taken up before going aboard; the && keeps this order and stops at the
    // first of the two that fails.
    ASSERT_TRUE(TakeLaterGame(22) && BeginAboard(play));
    Alarm();
    const Vector3 place = play.Find("Kuchnia")->Get<Room>()->GetBounds().center;
    const Ref<Object> boarder = Copy(Templates::Find("Enemies/Target"), place);
    // So much life that he outlasts the 15 s; if he died, the crew would have no reason to stay
    // near.
    boarder->Get<Life>()->LifeMax = boarder->Get<Life>()->LifeT = 100000;
    play.Run(15);
    const std::vector<Ref<ObslugaZachowania>>& crew = ZalogaManager::instance->Zespamowani;
    ASSERT_EQ(crew.size(), 16u);
    EXPECT_GE(std::ranges::count_if(crew, [&](const Ref<ObslugaZachowania>& one) {
        const Vector3 way = one->object->Position() - place;
        // Height counts double: 10 aside and 4 up make 18 and are near enough, 10 aside and 6 up
        // make 22 and are not. Half of the 16 must be that close, which leaves the rest free for
        // the guns.
        return std::fabs(way.x) + 2 * std::fabs(way.y) < 20;   // a deck is a long way
    }), 8);
}

// They fly in through the hull. Aboard they follow the captain into every room, but by doors and hatches alone, however hard a hit
// throws them.
TEST(ShipAttack, NoBoarderPassesAWallAboard) {
    for (uint32_t seed : {1, 4, 5}) {   // the gunship tears other holes each time
        Play play("", {.seed = seed});
        ASSERT_TRUE(BeginAboard(play));
        ShipRooms& rooms = *MyShip_Manager::instance->SO_ShipRooms;
        // Nobody of the crew may shoot or draw the enemy away, so the captain is the one he goes
        // after.
        for (const Ref<ObslugaZachowania>& one : ZalogaManager::instance->Zespamowani) one->object->SetActive(false);
        rooms.WybranyZalogantDoAtaku = Captain();
        Captain()->Get<DeathEffectManager>()->Niesmiertelny = true;
        Hangar::instance->MojStatek->WylaczBtnEnter();   // he stands before the lander for long
        const ContactFilter walls(Layers::Mask({"ShipWalls"}), false);
        for (const char* kind : {"Enemies/Abordazysta", "Enemies/CiezkiAbordazysta", "Enemies/Kanonierka"}) {
            const Ref<Object> enemy = Pools::Get("P").Take(Templates::Find(kind), MyShip_Manager::instance->MyShipSpamer->GetTilemapBoundsWithMargin(0).center + Vector3(-6, 22));
            enemy->Get<DeathEffectManager>()->Niesmiertelny = true;   // or shots end its way
            // These are kept across the three rooms below: the enemy isn't set back but goes on
            // from where he reached the captain last.
            Vector2 before = enemy->Position().XY();
            bool comesIn = true;
            int passed = 0, frame = 0;
            const StaysBetweenWalls& keepsIn = *enemy->Get<StaysBetweenWalls>();
            for (const char* name : {"Kuchnia", "Hangar", "Sypialnia"}) {
                const Ref<Room> room = play.Find(name)->Get<Room>();
                EXPECT_TRUE(play.RunUntil([&] {
                    // Set anew in every frame, so that a push or a fall can't take the captain out
                    // of the room in which he is sought.
                    Captain()->Get<Body>()->SetPosition(room->GetBounds().center.XY() - Vector2(0, 1.5f));
                    // A hard push every 240 frames, but only while the enemy is held between the
                    // walls. The direction is made from the frame number, 240, 480, 720 and so on,
                    // so it changes from push to push.
                    if (++frame % 240 == 0 && keepsIn.Holds()) enemy->Get<Body>()->AddImpulse(Direction(static_cast<float>(frame)) * 40);
                    const Vector2 now = enemy->Position().XY();
                    // While he is outside, or has just come in and still has a wall within 1.1,
                    // crossing a wall is his way in and isn't counted. The phase ends at the first
                    // frame in which he is aboard and clear of walls.
                    if (!rooms.IsAboard(before) || !rooms.IsAboard(now)) comesIn = true;   // or it was thrown out through a hole
                    else if (!Physics::OverlapCircle(now, 1.1f, walls)) comesIn = false;
                    const bool throughTheHull = !keepsIn.Holds() && rooms.RoomAt(before) == rooms.RoomAt(now);   // in a hole of it he may touch the blocks beside
                    // The ray follows his whole step since the last frame, because a fast one may
                    // be on the far side of a wall without ever being seen inside it. The result
                    // is added as 0 or 1, so the sum is the number of frames with a forbidden
                    // step.
                    passed += !comesIn && !throughTheHull && Physics::Ray(before, now - before, Distance(now, before), walls);
                    before = now;
                    // Being in the room doesn't count until his way in is over; otherwise flying
                    // in straight through its wall would pass as arriving.
                    return !comesIn && room->Contains(now);
                }, 200)) << kind << " " << name << " at " << before.x << " " << before.y;
            }
            EXPECT_EQ(passed, 0) << kind;
            // Taken back before he is beaten, so that he is gone when the next kind comes.
            enemy->Get<DeathEffectManager>()->Niesmiertelny = false;
            Beat(enemy);
            play.Run(1);
        }
    }
}

// One torn block of a floor leaves a hole too narrow for the broad ones: they would hang in it, so they go by the hatch.
TEST(ShipAttack, NoBoarderSticksInASmallHole) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Bounds above = play.Find("Generator")->Get<Room>()->GetBounds(), below = play.Find("Hangar")->Get<Room>()->GetBounds();
    int torn = 0;
    for (const Ref<BoxLife>& block : FindAll<BoxLife>()) {
        const Vector3 at = block->Middle();
        // Picks the blocks with x between -5.95 and -4.55 that lie within 1 of the upper room's
        // floor. What is torn is thus one narrow gap between the two rooms.
        if (std::fabs(at.x + 5.25f) > 0.7f || std::fabs(at.y - above.Min().y) > 1) continue;
        block->WylaczTakJakbyBylZabity();
        ++torn;
    }
    // Were no block found, the floor would be whole and the test would prove nothing.
    ASSERT_GT(torn, 0);
    play.Run(0.5f);
    for (const char* kind : {"Enemies/Abordazysta", "Enemies/CiezkiAbordazysta", "Enemies/Kanonierka"}) {
        const Ref<Object> enemy = Pools::Get("P").Take(Templates::Find(kind), Vector3(-5.25f, above.center.y));
        enemy->Get<BehaviourTree>()->SetEnabled(false);
        enemy->Get<PathSeeker>()->graphMask = 1;
        // Start and goal lie straight above each other with the hole between them, which makes it
        // the tempting way. Behaviour is off, so nothing else sets another goal.
        enemy->Get<PathAgent>()->destination = Vector3(-5.25f, below.center.y);
        EXPECT_TRUE(play.RunUntil([&] { return enemy->Get<PathAgent>()->ReachedDestination(); }, 20)) << kind << " at " << enemy->Position().x << " " << enemy->Position().y;
        enemy->SetActive(false);
    }
}

// Several at once don't get in each other's way at doors and hatches: on whichever deck he stands, most of them are there soon.
TEST(ShipAttack, BoardersReachHimOnEveryDeck) {
    Play play("", {.seed = 3});
    ASSERT_TRUE(BeginAboard(play));
    MyShip_Manager::instance->SetStanStatkuT(MyShip_Manager::StanStatku::AtakNaStatek);   // else the build menu may hold them up
    for (const Ref<ObslugaZachowania>& one : ZalogaManager::instance->Zespamowani) one->object->SetActive(false);
    MyShip_Manager::instance->SO_ShipRooms->WybranyZalogantDoAtaku = Captain();
    Captain()->Get<DeathEffectManager>()->Niesmiertelny = true;
    const Vector3 above = MyShip_Manager::instance->MyShipSpamer->GetTilemapBoundsWithMargin(0).center + Vector3(-6, 26);
    std::vector<Ref<Object>> boarders;
    // Four in a row, 4 apart, above the ship. They are not set back between the rooms, so each
    // deck is reached from the one before.
    for (float aside : {0.0f, 4.0f, 8.0f, 12.0f}) boarders.push_back(Pools::Get("P").Take(Templates::Find("Enemies/Abordazysta"), above + Vector3(aside, 0)));
    for (const char* name : {"Kokpit", "Magazyn", "KorytarzPionowy", "Sypialnia", "Generator", "Dzialko"}) {
        const Bounds room = play.Find(name)->Get<Room>()->GetBounds();
        Captain()->Get<Body>()->SetPosition({room.center.x, room.Min().y + 1.15f});
        EXPECT_TRUE(play.RunUntil([&] {
            const Vector3 him = Captain()->Position();
            // Near means within 8 and less than 4 in height. The second test is needed because
            // somebody one deck up can be close in a straight line and still have a long way.
            // Three of the four are enough.
            return std::ranges::count_if(boarders, [&](const Ref<Object>& one) { return Distance(one->Position(), him) < 8 && std::fabs(one->Position().y - him.y) < 4; }) >= 3;
        }, 40)) << name;
    }
}

// One boarder is after the crew alone: his first volley hurts, and leaves the captain time to come.
TEST(ShipAttack, ScatterersHuntTheCrewAndSpareTheCaptain) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));                       // in an attack the crew mans the guns and fights back
    const Ref<Life> captains = MyFunction::Shared()->Player->Get<Life>();
    const int his = captains->LifeT;
    const std::vector<Ref<ObslugaZachowania>>& crew = ZalogaManager::instance->Zespamowani;
    const size_t members = crew.size();
    // Put close to the first of the crew, so the captain is spared by choice if that one is hit.
    Copy(Templates::Find("Enemies/AbordazystaSrut"), crew.front()->object->Position() + Vector3(4, 1), {}, nullptr);
    auto hurt = [](const Ref<ObslugaZachowania>& one) { return one->object->Get<Life>()->LifeT < one->object->Get<Life>()->LifeMax; };
    ASSERT_TRUE(play.RunUntil([&] { return std::ranges::any_of(crew, hurt); }, 40));
    // Time for the rest of the volley to land. The crew must still be as many as before, so it may
    // wound but not kill, and the captain's life must be unchanged.
    play.Run(0.8f);
    play.Picture("attack-crew-hurt");
    EXPECT_EQ(crew.size(), members);
    EXPECT_EQ(captains->LifeT, his);
}

// From the sixth attack at the latest a leech comes. It waits while the map is open, and the attack is over when nothing
// of it is left.
TEST(ShipAttack, MayBeALeech) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    // Five are counted as started, so the next is the sixth. It is set before the attack begins,
    // and the call below must not begin a new game.
    DataCr::instance->InstDataKlas->ShipAttacks->AttacksStarted = 5;
    ASSERT_TRUE(BeginInTheSecondArea(play, false));
    ManagerEventowyNaStatku& attacks = *ManagerEventowyNaStatku::instance;
    ASSERT_TRUE(play.RunUntil([] { return !PirateLeechBoss2D::ActiveWorms.empty(); }, 5));
    const Ref<PirateLeechBoss2D> leech = PirateLeechBoss2D::ActiveWorms.front();
    const Ref<ShipGuns::Dzialko> gun = play.FindA<ShipGuns::Dzialko>();
    gun->SetEnabled(false);   // else the crew shoots at it
    const Vector2 place = gun->object->Position().XY();
    EXPECT_FALSE(gun->FindEnemy());
    // The same gun finds nobody within its own reach but finds the leech with an endless one from
    // the given place. FindEnemy answers here although the gun is switched off.
    EXPECT_TRUE(gun->FindEnemy(&place, Infinity)) << "a gunner's view leads to it";
    play.Run(1);
    EXPECT_TRUE(MyFunction::Shared()->CzyWKamerze(leech->object->Position())) << "however far from him it comes";
    ASSERT_TRUE(OpenMap(play));
    EXPECT_FALSE(leech->object->Active());
    EXPECT_TRUE(attacks.JestAtakNaStatek);
    UI_Space::instance->Btn_WlaczSwojaPlanete();
    ASSERT_TRUE(play.RunUntil([&] { return leech->object->Active(); }, 5));
    float widest = 0;                                // between two links, all the way from the portal
    ASSERT_TRUE(play.RunUntil([&] {
        Vector3 before = leech->object->Position();
        // Goes along the chain from the head, measuring each link to the one before, and keeps the
        // widest gap over all frames until more than two of the brood are out. A gap that opens
        // for a moment therefore counts as well.
        for (const Ref<PirateLeechPart2D>& part : leech->Chain()) {
            widest = std::max(widest, Distance(part->object->Position(), before));
            before = part->object->Position();
        }
        return leech->SpawnedSwarmCount > 2;
    }, 45));
    // With a spacing of 2 between segments, for instance, no gap may reach 3.2.
    EXPECT_LT(widest, 1.6f * leech->segmentSpacing) << "its body hangs together";
    EXPECT_GT(leech->LastBreachPanelCount, 0);
    EXPECT_TRUE(play.RunUntil([] {
        return std::ranges::any_of(ZalogaManager::instance->Zespamowani, [](const Ref<ObslugaZachowania>& one) {
            // A place in the list may hold an empty reference, so both the member and his life are
            // tested before they are read.
            const Ref<Life> life = one ? one->object->Get<Life>() : nullptr;
            return life && life->LifeT < life->LifeMax;
        });
    }, 45)) << "its brood finds the crew";
    EXPECT_TRUE(play.RunUntil([&] {
        // The list is copied, since damage may remove a leech from it or add to it during the
        // loop. Hits are repeated each frame until the attack is over.
        for (PirateLeechBoss2D* one : std::vector(PirateLeechBoss2D::ActiveWorms)) one->DamageSegment(1, 100);
        return !attacks.JestAtakNaStatek;
    }, 15));
    EXPECT_TRUE(DataCr::instance->InstDataKlas->ShipAttacks->LastAttackWasPirateLeech);
    EXPECT_TRUE(DataCr::instance->InstDataKlas->Achievements->Unlocked->Contains(AchievementId::BigGameHunter));
    EXPECT_TRUE(play.log.empty()) << play.log.front();
}

// The nearest of the crew runs there and switches it on. The captain may take the seat; what hits him there hurts.
TEST(ShipAttack, BringsTheCrewToTheGuns) {
    Play play;
    ASSERT_TRUE(BeginInTheSecondArea(play));
    const ShipRooms& rooms = *MyShip_Manager::instance->SO_ShipRooms;
    ASSERT_EQ(rooms.ListaGunnerSeats.size(), 1u);
    GunnerSeat& seat = *rooms.ListaGunnerSeats.front();
    ASSERT_TRUE(play.RunUntil([&] { return seat.Gotowy; }, 15));
    EXPECT_FALSE(play.FindA<ShipGuns::Dzialko>()->Stop);
    play.Run(1);
    const Ref<Object> sign = seat.object->FindChild("Take over");
    EXPECT_TRUE(sign->Active()) << "the captain may sit down there, too";
    play.Picture("gun-crew");

    const Ref<Object> captain = MyFunction::Shared()->Player;
    // He taps the sign itself, at its place on the screen, without having walked to the seat.
    play.Tap(Camera::Main()->WorldToScreen(sign->Position()).XY());   // from afar
    ASSERT_TRUE(play.RunUntil([&] { return seat.Pomocnik == captain; }, 1));
    EXPECT_FALSE(sign->Active());
    play.Run(4);   // the other one leaves
    int life = captain->Get<DeathEffectManager>()->HitPoints();
    // Starts 2 to his right and is turned by 180 degrees, so it flies left at him. At a speed of 9
    // it covers 4.5 in the half second that follows, enough to meet him.
    Ref<Object> shot = Pools::Get("P").Take(Templates::Find("Shots/EnemyBullet"), captain->Position() + Vector3(2, 0));
    shot->SetAngle(180);
    shot->Get<PociskSpeedRig>()->SetupSpeed(9);
    play.Run(0.5f);
    EXPECT_LT(captain->Get<DeathEffectManager>()->HitPoints(), life);
    ObslugaDzialek::instance->OpuscDzialko();
    // Both tests are needed: an empty seat also differs from the captain, and he himself would be
    // alive.
    EXPECT_TRUE(play.RunUntil([&] { return seat.Pomocnik.Alive() && seat.Pomocnik != captain; }, 8)) << "somebody takes over";
    EXPECT_TRUE(play.log.empty()) << play.log.front();
}

// A rocket and a gunship tear walls open; all but the rocket come in, or nobody without a gun could win.
TEST(ShipAttack, EveryAttackerGetsAtTheShip) {
    // For each kind: whether it must leave new holes, whether it must end up in a room, and how
    // long it may take.
    struct { const char* kind; bool tears, boards; float seconds; } cases[] = {
        {"Enemies/Abordazysta", false, true, 25}, {"Enemies/Rakieta", true, false, 12}, {"Enemies/Kanonierka", true, true, 45}, {"Enemies/CiezkiAbordazysta", false, true, 30}};
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(play.RunUntil([] { return MyFunction::Shared()->Player && MyFunction::Shared()->Player->Active(); }, 10));
    const ShipRooms& rooms = *MyShip_Manager::instance->SO_ShipRooms;
    // The holes of the whole ship, as the sum of the repair points of its rooms.
    auto holes = [&] {
        size_t sum = 0;
        for (const Ref<Room_DestrManager>& room : rooms.AllRoomDestroyed) sum += room->RepairPoints().size();
        return sum;
    };
    const Bounds hull = MyShip_Manager::instance->MyShipSpamer->GetTilemapBoundsWithMargin(0);
    for (auto& [kind, tears, boards, seconds] : cases) {
        // Counted anew for each attacker, as the holes of earlier ones are still there.
        size_t before = holes();
        Ref<Object> attacker = Pools::Get("P").Take(Templates::Find(kind), hull.center + Vector3(-30, 30));
        // A boarder has arrived once he is in a room. The rocket has done so once it is no longer
        // active, which is also why it isn't beaten afterwards.
        bool there = play.RunUntil([&] { return boards ? rooms.RoomAt(attacker->Position().XY()).Alive() : !attacker->Active(); }, seconds);
        EXPECT_TRUE(there) << kind;
        if (tears) EXPECT_GT(holes(), before) << kind;
        if (attacker->Active()) Beat(attacker);
    }
    EXPECT_TRUE(play.log.empty()) << play.log.front();
}

// At a gun the mark goes where the player points, whatever he holds, and each hand finds the way out.
TEST(ShipAttack, TheGunObeysMouseStickAndFinger) {
    enum class Hand { Mouse, Pad, Finger };
    for (Hand hand : {Hand::Mouse, Hand::Pad, Hand::Finger}) {
        SCOPED_TRACE(static_cast<int>(hand));
        Engine::Options options;
        options.phone = hand == Hand::Finger;
        Play play("", options);
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginAboard(play));
        // Null for mouse and finger, so the pad parts below are chosen by this pointer. It is
        // connected before the gun is manned.
        Controller* pad = hand == Hand::Pad ? &Controllers::Connect("pad", "Pad") : nullptr;
        ObslugaDzialek& guns = ManAGun();
        play.Run(0.6f);
        const float before = guns.Celownik->Position().x;
        // A point 8 to the right of the sight, turned into pixels before any input, as the view
        // may move once aiming begins.
        const Vector2 aside = Camera::Main()->WorldToScreen(guns.Celownik->Position() + Vector3(8, 0)).XY();
        if (hand == Hand::Mouse) Input::PointerMovedTo(aside);
        if (hand == Hand::Finger) Input::TouchBegan(0, aside);
        if (pad) Controllers::AxisMoved(*pad, PadAxis::RightX, 1);
        play.Run(0.3f);
        EXPECT_GT(guns.Celownik->Position().x, before + 4);
        if (hand == Hand::Finger) Input::TouchEnded(0, aside);
        if (pad) {   // pushed on, it stops at the picture's edge
            Controllers::AxisMoved(*pad, PadAxis::RightX, 0);
            Controllers::AxisMoved(*pad, PadAxis::RightY, 1);
            // Pushed upwards for 3 s and looked at every 0.1 s, the sight must stay in the lower
            // nine tenths of the picture, and in the end not lie under the message.
            for (int i = 0; i < 30; ++i) {
                play.Run(0.1f);
                ASSERT_LT(Camera::Main()->WorldToScreen(guns.Celownik->Position()).y, Screen::height * 0.9f) << i;
            }
            play.Picture("gun-sight-at-the-edge");
            const Rect told = MagaerKomunikatow::instance->TextSizeSkr->_rectTransform->WorldRect();
            EXPECT_FALSE(told.Contains(Camera::Main()->WorldToScreen(guns.Celownik->Position()).XY()));
        }
        play.Frame();
        if (hand == Hand::Mouse) play.Press(Key::Escape);
        if (hand == Hand::Finger) HoldUpright(), play.Run(0.2f);   // a phone may be turned meanwhile
        // The button's place is read after the phone has been turned, since the layout differs
        // upright.
        if (hand == Hand::Finger) play.Tap(BottomButtonManager::instance->Btn->object->Get<RectTransform>()->WorldCenter());
        if (pad) play.Press(*pad, PadButton::B);
        play.Run(0.1f);
        EXPECT_FALSE(guns.WybraneDzialko);
    }
}

// While the stick moves the sight over some distance, the picture must stand nearly still.
TEST(ShipAttack, TheViewRestsWhileAStickAims) {
    Play play;
    ASSERT_TRUE(BeginInTheSecondArea(play));
    ObslugaDzialek& guns = *ObslugaDzialek::instance;
    Controller& pad = Controllers::Connect("pad", "Pad");
    guns.WybieramDzialko(guns.Dzialka.front());
    const Ref<Object> raider = Pools::Get("P").Take(Templates::Find("Enemies/Abordazysta"), guns.Celownik->Position());
    raider->Get<Body>()->SetSimulated(false);   // the view follows whoever leaves it
    raider->Get<DeathEffectManager>()->Niesmiertelny = true;
    play.Run(2);
    const auto seen = [&] { return Camera::Main()->WorldToScreen(guns.WybraneDzialko->object->Position()).x; };   // whoever flies in moves it up and down
    const float before = seen();
    // Right, back and right again. Each time the sight must move more than 3 from where it was,
    // while the gun's place on the screen stays within 10 pixels of its first value, so small
    // drifts can't add up unnoticed.
    for (float way : {0.7f, -0.7f, 0.7f}) {
        const float mark = guns.Celownik->Position().x;
        Controllers::AxisMoved(pad, PadAxis::RightX, way);
        play.Run(0.6f);
        EXPECT_GT(std::abs(guns.Celownik->Position().x - mark), 3);
        EXPECT_LT(std::abs(seen() - before), 10) << "pixels";
    }
}

// Flies only where the test puts him, and takes many shots.
static Ref<Life> ToughRaiderAt(Vector3 place) {
    // Returns his Life, from which callers reach him again through its object. Life and its
    // maximum are set together, so he counts as unhurt at 1000.
    const Ref<Object> raider = Pools::Get("P").Take(Templates::Find("Enemies/Abordazysta"), place);
    raider->Get<BehaviourTree>()->SetEnabled(false);
    const Ref<Life> life = raider->Get<Life>();
    life->LifeMax = life->LifeT = 1000;
    return life;
}

// No thumb keeps up with whoever flies past. Once it has pushed the sight near him that stays on him, and shots meet him, until it is pushed to another.
TEST(ShipAttack, TheSightKeepsToWhomAStickPushesItNear) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Controller& pad = Controllers::Connect("pad", "Pad");
    const ObslugaDzialek& guns = ManAGun();
    play.Run(1.5f);
    const Vector3 gun = play.FindA<ShipGuns::Dzialko>()->object->Position();
    struct { Vector3 place; Ref<Life> life; } raiders[] = {{gun + Vector3(-14, 10), nullptr}, {gun + Vector3(-2, 10), nullptr}};
    for (auto& [place, life] : raiders) life = ToughRaiderAt(place);
    const auto fly = [&](float seconds) {
        // Never true, so it runs for the whole time and serves to move both raiders in each frame,
        // by 5 per second. The new places are written back into the array, so the checks below see
        // where they are now.
        play.RunUntil([&] {
            for (auto& [place, life] : raiders) life->object->SetPosition(place += Vector3(5 * Time::Delta(), 0));
            return false;
        }, seconds);
    };
    const auto push = [&](Vector2 way) {
        Controllers::AxisMoved(pad, PadAxis::RightX, way.x);
        Controllers::AxisMoved(pad, PadAxis::RightY, way.y);
    };
    for (const auto& [place, life] : raiders) {
        // Full tilt in the direction of this raider as seen from the sight. In the second round
        // this also has to tear it off the first one.
        push((place - guns.Celownik->Position()).XY().Normalized());
        fly(0.5f);
        // The stick is let go for the whole second in which the sight is judged, so what keeps it
        // within 0.5 of a raider who flies on by 5 is not the thumb.
        push({});
        const int before = life->LifeT;
        fly(1);
        EXPECT_LT(Distance(guns.Celownik->Position().XY(), place.XY()), 0.5f);
        // He must have lost at least 2, for instance from 1000 to 998 or less.
        EXPECT_LT(life->LifeT, before - 1);
    }
}

// He goes on pushing it towards somebody whom the gun doesn't reach yet: it waits there, catches him as he comes, and turns back at once.
TEST(ShipAttack, TheSightPushedOnWaitsWhereTheGunsReachEnds) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Controller& pad = Controllers::Connect("pad", "Pad");
    const ObslugaDzialek& guns = ManAGun();
    play.Run(1.5f);
    const Vector3 gun = play.FindA<ShipGuns::Dzialko>()->object->Position();
    Controllers::AxisMoved(pad, PadAxis::RightX, 1);
    // Long enough for the sight to come to a stop, so its place now is the end of the gun's reach
    // to this side.
    play.Run(2.5f);
    const float farthest = guns.Celownik->Position().x;
    Controllers::AxisMoved(pad, PadAxis::RightX, -1);
    play.Run(0.2f);
    // It must be back by more than 3 after 0.2 s. If pushing on had carried some hidden mark
    // farther out, the way back would first be spent on that.
    EXPECT_LT(guns.Celownik->Position().x, farthest - 3);

    Controllers::AxisMoved(pad, PadAxis::RightX, 1);
    // He starts 44 to the right and comes nearer by 5 per second, so within the 4 s he gets to
    // about 24. One hit is enough.
    Vector3 place = gun + Vector3(44, 2);
    const Ref<Life> life = ToughRaiderAt(place);
    EXPECT_TRUE(play.RunUntil([&] {
        life->object->SetPosition(place -= Vector3(5 * Time::Delta(), 0));
        return life->LifeT < 1000;
    }, 4));
}

// The view rests while he points, and shots meet whoever flies past near his finger.
TEST(ShipAttack, WhomAFingerPressesOnStaysUnderIt) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    ManAGun();
    play.Run(1.5f);
    const Vector3 place = play.FindA<ShipGuns::Dzialko>()->object->Position() + Vector3(-14, 9);
    const Ref<Object> enemy = Pools::Get("P").Take(Templates::Find("Enemies/Abordazysta"), place);
    enemy->Get<BehaviourTree>()->SetEnabled(false);
    // Projects the fixed place where the enemy started, not the enemy himself, so any change of it
    // is a movement of the view.
    const auto seen = [&] { return Camera::Main()->WorldToScreen(place).XY(); };
    const Vector2 pressed = seen();
    Input::TouchBegan(0, pressed + Vector2(30, -30));
    float farthest = 0;
    Vector3 flies = place;
    const bool hit = play.RunUntil([&] {
        enemy->SetPosition(flies += Vector3(9 * Time::Delta(), 0));
        // The finger keeps 30 pixels to the right of and below him as he flies at 9 per second:
        // near him, but not on him. It is computed after his move, from the same place.
        Input::TouchMoved(0, Camera::Main()->WorldToScreen(flies).XY() + Vector2(30, -30));
        farthest = std::max(farthest, Distance(seen(), pressed));
        return enemy->Get<Life>()->LifeT < 1;
    }, 3);
    play.Picture("gun-under-a-finger");
    EXPECT_TRUE(hit);
    EXPECT_LT(farthest, 15) << "pixels";
}

// Also who just comes into the picture, far beyond the place where the sight stops without anybody.
TEST(ShipAttack, TheSightFollowsWhomItHasCaughtToThePicturesEdge) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const ObslugaDzialek& guns = ManAGun();
    play.Run(1.5f);
    const Ref<Object> enemy = Pools::Get("P").Take(Templates::Find("Enemies/Abordazysta"), guns.Celownik->Position());
    enemy->Get<BehaviourTree>()->SetEnabled(false);
    // Parts of the picture's width and height: close to the left edge, then close to the top.
    for (Vector2 part : {Vector2(0.01f, 0.8f), Vector2(0.4f, 0.99f)}) {
        const Vector2 pressed(part.x * static_cast<float>(Screen::width), part.y * static_cast<float>(Screen::height));
        const Vector3 place(Camera::Main()->ScreenToPlane(pressed, 0).XY());
        enemy->SetPosition(place);
        Input::PointerMovedTo(pressed);
        play.Frame();
        // A single frame has passed, so the sight must jump to him and not glide there.
        EXPECT_LT(Distance(guns.Celownik->Position().XY(), place.XY()), 0.5f) << part.x << " " << part.y;
    }
}

// However near an edge he presses: nobody is out of its reach there.
TEST(ShipAttack, TheSightAboveAFingerStaysInThePicture) {
    for (const Engine::Options& phone : {FlatPhone(), UprightPhone()}) {
        Play play("", phone);
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginAboard(play));
        const ObslugaDzialek& guns = ManAGun();
        play.Run(1.5f);
        const float right = static_cast<float>(phone.width), top = static_cast<float>(phone.height);
        const auto sight = [&] { return Camera::Main()->WorldToScreen(guns.Celownik->Position()).XY(); };
        Input::TouchBegan(0, {right / 2, top / 2});
        play.Run(0.1f);
        EXPECT_GT(sight().y, top / 2 + 80) << "his finger doesn't hide it";
        // Steps up to the very top, then a corner, the right edge and the lower edge, each in
        // parts of the picture's size.
        for (Vector2 pressed : {Vector2(0.5f, 0.85f), Vector2(0.5f, 0.93f), Vector2(0.5f, 1), Vector2(0, 1), Vector2(1, 0.5f), Vector2(0.5f, 0)}) {
            Input::TouchMoved(0, {pressed.x * right, pressed.y * top});
            play.Frame();
            // Leaves a margin of 20 pixels on all four sides, so the whole mark can be seen and
            // not just its middle.
            EXPECT_TRUE(Rect(20, 20, right - 40, top - 40).Contains(sight())) << pressed.x << " " << pressed.y;
            if (pressed.y > 0.9f) EXPECT_GT(sight().y, 0.93f * top);
            // Holds while a message may still stand at the top. Once it is gone, the count must go
            // up beside the sight, above 0.93 of the height, which is checked after the loop.
            EXPECT_LT(Camera::Main()->WorldToScreen(guns.left->object->Parent()->Position()).y, 0.81f * top) << "a message would hide how many are left";
        }
        ASSERT_TRUE(play.RunUntil([] { return !MagaerKomunikatow::instance->Shown(); }, 10));
        Input::TouchMoved(0, {right / 2, top});
        play.Run(0.1f);
        EXPECT_GT(Camera::Main()->WorldToScreen(guns.left->object->Parent()->Position()).y, 0.93f * top) << "beside the sight";
        play.Picture("gun-sight-at-the-top");
    }
}

// A finger that is held still must not keep the view from turning to an enemy who is outside the
// picture.
TEST(ShipAttack, AFingerThatRestsHidesNobody) {
    Play play("", {.width = 810, .height = 1560, .phone = true});
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    ManAGun();
    play.Run(1.5f);
    Input::TouchBegan(0, {200, 300});
    play.Run(0.5f);
    const Ref<Object> enemy = Pools::Get("P").Take(Templates::Find("Enemies/Abordazysta"), play.FindA<ShipGuns::Dzialko>()->object->Position() + Vector3(20, 12));
    enemy->Get<BehaviourTree>()->SetEnabled(false);
    const auto seen = [&] { return MyFunction::Shared()->CzyWKamerze(enemy->Position()); };
    // He doesn't move by himself, so if he is hidden now and seen within 4 s, it was the view that
    // moved.
    ASSERT_FALSE(seen());
    EXPECT_TRUE(play.RunUntil(seen, 4));
}

// A card shows him a fire elsewhere; then he sees his mark again.
TEST(ShipAttack, ACardLeavesTheGunItsView) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ObslugaDzialek& guns = ManAGun();
    // The fire has to burn before the card is asked for, since the event is looked up by its id
    // below.
    ASSERT_TRUE(play.Find("Kuchnia")->Get<RoomHazards>()->Ignite(1));
    play.Run(0.5f);
    const CameraRig& rig = *MyFunction::Shared()->CameraRig();
    ASSERT_TRUE(ShipEventNavigation::GetOrCreate()->Navigate(ShipEventManager::Instance->TryGetEvent(ShipEventGameplayBridge::FireEventId)));
    play.Run(1);
    // After 1 s the view has left the gun for the fire; 3 s later it must be back, with the gun
    // still manned all the same.
    EXPECT_FALSE(rig.HasTarget(guns.view));
    play.Run(3);
    EXPECT_TRUE(rig.HasTarget(guns.view) && guns.WybraneDzialko);
}

// Above it and along the roof, but not through its own decks.
TEST(ShipAttack, TheGunHitsWhatItPointsAt) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ObslugaDzialek& guns = ManAGun();
    play.Run(0.5f);
    const Vector3 at = play.FindA<ShipGuns::Dzialko>()->object->Position();
    for (const auto& [place, hit] : {std::pair(at + Vector3(0, 14), true), {at + Vector3(16, 6), true}, {at + Vector3(-15, 2), true}, {at + Vector3(3, -6), false}, {at + Vector3(-12, -14), false}}) {
        Ref<Object> enemy = Pools::Get("P").Take(Templates::Find("Enemies/Abordazysta"), place);
        enemy->Get<BehaviourTree>()->SetEnabled(false);
        EXPECT_EQ(play.RunUntil([&] {
            // Both he and the sight are put back in every frame, so a hit can't push him out of
            // the line of fire.
            enemy->SetPosition(place);
            guns.Celownik->SetPosition(place);
            return enemy->Get<Life>()->LifeT < 1;
        }, 5), hit) << place.x << " " << place.y;
        // Those the gun can't hit are still alive, so they are taken away before the next place is
        // tried.
        enemy->SetActive(false);
    }
}

// One enemy is moved outside, into the ship below the gun, and out again. The sight must vanish
// while nobody is outside and return with him, so aiming pauses and the gun isn't given up.
TEST(ShipAttack, TheLastOnesInsideEndTheAiming) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ObslugaDzialek& guns = ManAGun();
    play.Run(0.5f);
    const Vector3 gun = play.FindA<ShipGuns::Dzialko>()->object->Position();
    const Ref<Object> enemy = Pools::Get("P").Take(Templates::Find("Enemies/Abordazysta"), gun);
    enemy->Get<BehaviourTree>()->SetEnabled(false);
    for (const auto& [place, aims] : {std::pair(gun + Vector3(16, 6), true), {gun - Vector3(0, 12), false}, {gun + Vector3(16, 6), true}}) {
        // Runs the full second and holds him in his place meanwhile.
        play.RunUntil([&] { enemy->SetPosition(place); return false; }, 1);
        EXPECT_EQ(guns.Celownik->Active(), aims) << place.y;
        if (!aims) EXPECT_EQ(LastTold(), Language::Text("GunInside"));
    }
}

// With one of the crew it fires at whoever comes, also beside its barrel; who is in a room is left to the captain.
TEST(ShipAttack, TheGunAloneShootsAsFarAsWithTheCaptain) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ShipGuns::Dzialko& gun = *play.FindA<ShipGuns::Dzialko>();
    // Switched on by hand, so that the gun fires without waiting for one of the crew to reach it.
    gun.Stop = false;
    const Vector3 at = gun.object->Position(), kitchen = play.Find("Kuchnia")->Get<Room>()->GetBounds().center;
    // Two places close to the barrel, one about 20.6 away, and one in a room. For the last the
    // whole 6 s must pass without his death.
    struct { Vector3 place; bool shot; } cases[] = {{at + Vector3(0, 1.5f), true}, {at + Vector3(2, 0.5f), true}, {at + Vector3(5, 20), true}, {kitchen, false}};
    for (const auto& [place, shot] : cases) {
        Ref<Object> enemy = Pools::Get("P").Take(Templates::Find("Enemies/Abordazysta"), place);
        enemy->Get<BehaviourTree>()->SetEnabled(false);
        EXPECT_EQ(play.RunUntil([&] {
            enemy->SetPosition(place);
            return enemy->Get<Life>()->LifeT < 1;
        }, 6), shot) << place.x << " " << place.y;
        enemy->SetActive(false);
    }
}

// His crew shoots only at whom he can see, which is few on an upright phone.
TEST(ShipAttack, ABoarderThatNobodyFightsIsGoneAfterSomeMinutes) {
    Play play("", UprightPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    // With the crew gone nobody aboard fights him, so what ends his stay is time alone.
    ZalogaManager::instance->UsuwamZEspamowaneZalogantowIKasuje();
    for (const char* kind : {"Enemies/Abordazysta", "Enemies/Kanonierka"}) {
        const Ref<Object> boarder = Pools::Get("P").Take(Templates::Find(kind), play.Find("Dzialko")->Position() + Vector3(2, 2));
        boarder->Get<Life>()->LifeT = 1000;   // a phone's gun fires by itself at whoever comes near
        // He must still be there after 100 s and be gone 120 s later at most, so his stay ends
        // somewhere between 100 and 220 s.
        play.Run(100);
        EXPECT_TRUE(boarder->Active()) << kind;
        EXPECT_TRUE(play.RunUntil([&] { return !boarder->Active(); }, 120)) << kind;
    }
}

// One comes to a ship without a gun, too: he is sent out to it. If nobody hits it for long, its drills wear out.
TEST(ShipAttack, ALeechThatNobodyReachesGoes) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ManagerEventowyNaStatku& attacks = *ManagerEventowyNaStatku::instance;
    const WaveSpamerWokolStatku& spawner = *WaveSpamerWokolStatku::instance;
    // Without its room the ship has no gun at all, so the message that no gun reaches anybody must
    // come here too.
    ASSERT_TRUE(MyShip_Manager::instance->MyShipSpamer->UsunPokoj(play.Find("Dzialko")->Get<Room>(), true));
    for (const Ref<LoadScenOnInput>& board : FindAll<LoadScenOnInput>()) board->CzyWlaczony = false;   // the leech's brood pushes him about below them
    Captain()->Get<DeathEffectManager>()->Niesmiertelny = true;
    DataCr::instance->InstDataKlas->ShipAttacks->AttacksStarted = 5;
    attacks.AtakNaStatek();
    play.Run(0.2f);
    EXPECT_EQ(LastTold(), Language::Text("ShootThemYourself"));
    ASSERT_TRUE(play.RunUntil([&] { return spawner.Encounter() != nullptr; }, 5));
    EXPECT_TRUE(play.RunUntil([] { return LastTold() == Language::Text("GunReachesNobody"); }, 45));
    // The leech has to stay for the whole 100 s after the message and go within the next 90.
    EXPECT_FALSE(play.RunUntil([&] { return !attacks.JestAtakNaStatek; }, 100)) << "he has time to fly out";
    EXPECT_TRUE(play.RunUntil([&] { return !attacks.JestAtakNaStatek; }, 90));
    EXPECT_TRUE(PirateLeechBoss2D::ActiveWorms.empty());
    EXPECT_TRUE(play.log.empty()) << play.log.front();
}

// Hits in between must start its time anew: it gets one every 100 s and has to be there each time,
// 300 s in all. Then it is left alone and must go within 240 s.
TEST(ShipAttack, ALeechStaysAsLongAsItIsHitNowAndThen) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ManagerEventowyNaStatku& attacks = *ManagerEventowyNaStatku::instance;
    play.FindA<ShipGuns::Dzialko>()->SetEnabled(false);
    WaveSpamerWokolStatku::instance->forceNextLeechCount = 1;
    attacks.AtakNaStatek();
    ASSERT_TRUE(play.RunUntil([&] { return !PirateLeechBoss2D::ActiveWorms.empty(); }, 5));
    for (int hits = 0; hits < 3; ++hits) {
        play.Run(100);
        ASSERT_FALSE(PirateLeechBoss2D::ActiveWorms.empty()) << hits;
        // Damage of 3 is small against the 100 with which MayBeALeech beats one: it shall notice
        // the hit and live on.
        PirateLeechBoss2D::ActiveWorms.front()->DamageSegment(1, 3);
    }
    EXPECT_TRUE(play.RunUntil([&] { return !attacks.JestAtakNaStatek; }, 240));
    EXPECT_TRUE(play.log.empty()) << play.log.front();
}

// The next trip strikes them off: so they are shown before he can leave, on the map as well.
TEST(ShipAttack, WhoFellInItCanBeRevivedBeforeTheCaptainLeaves) {
    for (bool onTheMap : {false, true}) {
        Play play;
        ASSERT_TRUE(BeginInTheSecondArea(play));
        // One LifeShot in the store for the revival that is tried below.
        ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::LifeShot, 1);
        // Copied as text before he is beaten, because his object may be gone when he is to be
        // revived by name.
        const std::string fallen = ZalogaManager::instance->Zespamowani.front()->object->name;
        Beat(ZalogaManager::instance->Zespamowani.front()->object);
        Actions::SprawdzNaCoMnieStac.Raise();   // there are new rooms
        play.Run(1);
        // The defence is ended directly, without a wave being beaten, so just what follows from
        // its end is tested.
        MissionsManager::instance->ObronaStatku->NaUkonczenieMisji();
        if (onTheMap) ASSERT_TRUE(OpenMap(play));   // the lander brought him there at once
        ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("Team_UI"); }, 5)) << onTheMap;
        play.Run(1);
        play.Picture(onTheMap ? "crew-fell-map" : "crew-fell");
        EXPECT_FALSE(play.IsOpen("Budowanie_UI_")) << "new rooms wait for it";
        EXPECT_TRUE(ZalogaManager::instance->TryReviveCrew(fallen, true));
        play.Run(1);
        play.Press(Key::Escape);
        ASSERT_TRUE(play.RunUntil([&] { return !play.IsOpen("Team_UI"); }, 2));
        play.Run(1);
        play.Picture(onTheMap ? "crew-revived-map" : "crew-revived");
        // Closing the window must leave him where he was: on the map if he had opened it, else in
        // the ship.
        EXPECT_EQ(UI_Space::instance.Alive(), onTheMap);
        if (onTheMap) MyShip_Manager::instance->WylaczMape();
        play.Run(1);
        play.Picture("crew-revived-after");
        // Counts living references, not the length of the list, which may hold empty places. Three
        // means that the fallen one is back.
        EXPECT_EQ(std::ranges::count_if(ZalogaManager::instance->Zespamowani, [](const auto& one) { return one.Alive(); }), 3);
        EXPECT_TRUE(play.log.empty()) << play.log.front();
    }
}

// The stick on a phone's screen comes back over the ship whenever a window closes. It is no window.
TEST(ShipAttack, WhoFellInItIsShownOnAPhoneToo) {
    Play play("", UprightPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginInTheSecondArea(play));
    // Opening and closing a window brings up the stick on the screen before anybody falls; without
    // this the case in question would not arise.
    SettingsDialogController::Show();
    play.Run(1);
    SettingsDialogController::Close();
    play.Run(1);
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::LifeShot, 1);
    Beat(ZalogaManager::instance->Zespamowani.front()->object);
    play.Run(1);
    MissionsManager::instance->ObronaStatku->NaUkonczenieMisji();
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("Team_UI"); }, 6));
}

// If the expected attack fails to come, the captain must be released from the gun and the defence
// be over, without his doing anything.
TEST(ShipAttack, AnAlarmForNothingLetsTheCaptainGo) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ObslugaDzialek& guns = ManAGun();
    play.Run(0.5f);
    EXPECT_TRUE(guns.WybraneDzialko);
    ManagerEventowyNaStatku::instance->CzasDoAtakuNaStatek->Value = -20;   // it waits for something else
    play.Run(0.5f);
    EXPECT_FALSE(guns.WybraneDzialko || guns.ObronaStatku);
}

// The gun is chosen by hand for the first alarm alone. At the second he hasn't left its room, and
// must be at the gun again within a second.
TEST(ShipAttack, WhoStaysAtTheGunMansItAgainNextTime) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ObslugaDzialek& guns = *ObslugaDzialek::instance;
    for (int attack = 0; attack < 2; ++attack) {
        Alarm();
        if (attack == 0) guns.WybieramDzialko(guns.Dzialka.front());
        play.Run(1);   // he comes from afar
        EXPECT_TRUE(guns.WybraneDzialko) << attack;
        // Ends the defence and thereby frees the gun, so the next round starts with nobody at it.
        guns.FinishObronaStatku();
        play.Run(0.3f);
        EXPECT_FALSE(guns.WybraneDzialko);
    }
}

// The key that leaves the gun is the one that drops what he carries: it never does both.
TEST(ShipAttack, WhoLeavesTheGunDropsNothing) {
    Play play;
    ASSERT_TRUE(BeginInTheSecondArea(play));
    ObslugaDzialek& guns = *ObslugaDzialek::instance;
    Controller& pad = Controllers::Connect("pad", "Pad");
    // Counts how often the drop action runs, so a single press that did both would show here as 1.
    int dropped = 0;
    const Ref<Object> owner = Object::Create("Goods");
    DropButtonManager& button = *DropButtonManager::instance;
    button.RequestAction(owner, "Water", [&dropped] { ++dropped; }, 60);
    guns.WybieramDzialko(guns.Dzialka.front());
    play.Run(0.5f);
    // While he is at the gun the button for dropping is hidden. It must be back after he has left,
    // with the goods still in his hands.
    EXPECT_FALSE(button.dropButton->object->Active());
    play.Press(pad, PadButton::B);
    play.Run(0.2f);
    EXPECT_FALSE(guns.WybraneDzialko);
    EXPECT_TRUE(button.dropButton->object->Active());
    EXPECT_EQ(dropped, 0);
}

// He has looked into his bag, or at the settings.
TEST(ShipAttack, TheKeyThatClosesAWindowLeavesHimAtTheGun) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const ObslugaDzialek& guns = ManAGun();
    play.Run(0.5f);
    const auto open = [] { return SettingsDialogController::IsOpen || UI_Inventory::instance; };
    for (const char* button : {"Settings", "Inventory"}) {
        SCOPED_TRACE(button);
        // Made into a std::string so that the text is compared; two plain pointers would compare
        // addresses.
        button == std::string("Settings") ? SettingsDialogController::Show() : MyShip_Manager::instance->BtnInventoryClick();
        play.Run(1);
        EXPECT_TRUE(open());
        play.Press(Key::Escape);
        play.Run(1);
        EXPECT_FALSE(open());
        // Escape has closed the window and nothing more. The same key pressed once again, with no
        // window open, must then leave the gun.
        EXPECT_TRUE(guns.WybraneDzialko);
    }
    play.Press(Key::Escape);
    EXPECT_FALSE(guns.WybraneDzialko);
}
