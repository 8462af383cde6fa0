/*
 * Plays the life of the crew aboard and on trips: work, meals, sleep, talk, fire, death, and their
 * coming and going. A test usually sets one need or condition in a member's record, lets time run
 * until his behaviour answers, and then compares the figure, the rooms and stores, and the record.
 * Figures come and go with the scene and with death, while records stay in the roster; many tests
 * are about the two agreeing. Most begin aboard with a crew of three, and many end with an empty
 * log.
 */
#include <algorithm>
#include <set>

#include <gtest/gtest.h>

#include "engine/ai/PathAgent.h"
#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Feedback.h"
#include "engine/animation/Skeleton.h"
#include "engine/audio/SoundClip.h"
#include "engine/audio/SoundSource.h"
#include "engine/physics/Body.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/carrying/ToCoCiagnieNaLinie.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/captain/lander/MiniStatek_Obsluga.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/crew/looks/WygladPostaci.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/crew/talk/CrewConversation.h"
#include "game/crew/talk/CrewConversationApproach.h"
#include "game/flow/GameMenager.h"
#include "game/hints/PointerManager.h"
#include "game/interiors/Room.h"
#include "game/items/loot/ItemLoot.h"
#include "game/items/loot/ZbieraczZasobow.h"
#include "game/items/store/SO_StoreShipPart.h"
#include "game/save/DataCr.h"
#include "game/save/GameSettingsService.h"
#include "game/save/records/AchievementState.h"
#include "game/save/records/PlayerData.h"
#include "game/save/records/ZalogantData.h"
#include "game/scenery/hanging/Ropes.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/hub/MyShipPage.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/EdytorMyShip.h"
#include "game/ship/layout/Iko_Plus_PartStatek.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/machines/IMaszyna.h"
#include "game/ship/machines/KomoraHibernacyjna.h"
#include "game/ship/machines/MaszynaPrzetwarzajaca.h"
#include "game/ship/rooms/Jadalnia.h"
#include "game/ship/rooms/Kokpit.h"
#include "game/ship/rooms/Sypialnia.h"
#include "game/ship/rooms/WorkSpot.h"
#include "game/ship/stores/AsortymentStatkuSO.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ShelfHooks.h"
#include "game/ship/stores/StatekPaliwo.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "tests/support/Way.h"

namespace {

// Gives the first figure whose record names this room as his workplace, or null. Callers use the
// result at once, so they rely on the crew of the beginning, which has a mechanic in "Generator"
// and a cook in "Kuchnia". The reference turns false once the figure is destroyed, which the tests
// of death make use of.
Ref<ObslugaZachowania> WorkerOf(const std::string& room) {
    for (const Ref<ObslugaZachowania>& one : ZalogaManager::instance->Zespamowani) {
        if (one->ZalogantDataLoaded->GdziePracuje == room) return one;
    }
    return nullptr;
}

}

TEST(Crew, LivesAboardAndIsSaved) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(1);
    play.Picture("crew-hello");
    ZalogaManager& crew = *ZalogaManager::instance;
    ASSERT_EQ(crew.Zespamowani.size(), 3u);
    Ref<ObslugaZachowania> mechanic = WorkerOf("Generator");
    // Where he works is compared as a room, not as a point, since any spot in it will do.
    ASSERT_TRUE(play.RunUntil([&] { return crew.SO_ShipRooms->RoomAt(mechanic->object->Position().XY()) == crew.WorkplaceOf(*mechanic->ZalogantDataLoaded); }, 60));
    play.Run(1);
    // 1.15 is the height of a figure whose feet are on this deck's floor at 0. Other tests use the
    // same number, and -4.85 for the deck 6 below.
    EXPECT_NEAR(mechanic->object->Position().y, 1.15f, 0.1f);

    DataCr::instance->SaveZmienne(true);
    const auto& roster = DataCr::instance->InstDataKlas->DictMyZaloganci;
    ASSERT_EQ(roster.size(), 3u);
    // No time passes between saving and this check, so the places have to be equal, not just near.
    EXPECT_EQ(mechanic->ZalogantDataLoaded->Pozycja(), mechanic->object->Position());
    EXPECT_EQ(*mechanic->ZalogantDataLoaded->BhKtoryWykonuje, "StanPracuje_");
    EXPECT_TRUE(play.log.empty());
}

// Members of older games have no workplace, and places of another ship.
TEST(Crew, ComesAboardFromOlderGames) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Shared<ZalogantData> old = ZalogaManager::TrzoeNowegoZaloganta();
    // Far outside of the ship. A saved place that lies in no room must not be used; he appears in
    // the room where he will work instead.
    old->SetPozycja({120, -4000, 0});
    Ref<ObslugaZachowania> member = ZalogaManager::instance->SpamujZaloganta(old);
    play.Run(0.2f);
    EXPECT_EQ(ZalogaManager::instance->SO_ShipRooms->RoomAt(member->object->Position().XY()), ZalogaManager::instance->WorkplaceOf(*old));
    EXPECT_EQ(old->GdziePracuje.empty(), false) << "there is work for everybody";
    EXPECT_TRUE(play.log.empty());
}

TEST(Crew, ThePilotLeavesHisSeatToTheCaptain) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Ref<Object> cockpit = ZalogaManager::instance->SO_ShipRooms->GetByRodzaj(ShipRooms::RodzajCzesciStatku::Kokpit);
    // Marks the spots without a seat as taken, by the cockpit itself because any object will do.
    // So the seat is the only work left for the pilot there.
    for (const Ref<WorkSpot>& spot : cockpit->GetAllBelow<WorkSpot>()) {
        if (!spot->seat) spot->worker = cockpit;   // taken
    }
    Shared<ZalogantData> pilot = ZalogaManager::TrzoeNowegoZaloganta();
    pilot->GdziePracuje = "Kokpit";
    const Ref<Object> figure = ZalogaManager::instance->SpamujZaloganta(pilot)->object;
    const auto sits = [&] { return figure->GetBelow<Animator>()->Current(0).name == "Siedzi"; };
    ASSERT_TRUE(play.RunUntil(sits, 20));
    play.Picture("crew-pilot");
    // The captain takes the helm. The pilot has to end his sitting animation and also go away,
    // more than 1.5 from the helm, and then stand with his feet on the cockpit's floor.
    Kokpit::instance->SetPlayerWKokpicie();
    EXPECT_TRUE(play.RunUntil([&] { return !sits() && Distance(figure->Position(), Kokpit::instance->object->Position()) > 1.5f; }, 10));
    play.Run(2);
    EXPECT_NEAR(figure->Position().y, cockpit->Position().y + 1.15f, 0.1f);
    EXPECT_TRUE(play.log.empty());
}

// Twenty people, each with a face, hat and suit of his own. Who comes from an older game looks as before.
TEST(Crew, NobodyLooksLikeAnother) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    // These two are in no roster. That is why the second drawing is told of the first one;
    // otherwise it couldn't know which looks to avoid.
    Shared<ZalogantData> asleep = ZalogaManager::NewZalogantInicjacja(), another = ZalogaManager::NewZalogantInicjacja();
    asleep->GdziePracuje = another->GdziePracuje = "Kuchnia";   // one of all likes it
    WygladPostaci::LosujWyglad(*asleep);
    WygladPostaci::LosujWyglad(*another, {asleep});
    EXPECT_NE(asleep->WybraneWlosy, another->WybraneWlosy);
    std::set<std::string> hairs;
    for (const auto& [name, member] : DataCr::instance->InstDataKlas->DictMyZaloganci) hairs.insert(*member->WybraneWlosy);
    // The hair stands for the whole look here. The set begins with the crew's own and grows to 20,
    // and an insertion that finds its value already there fails at once.
    while (hairs.size() < 20) {
        Shared<ZalogantData> member = ZalogaManager::TrzoeNowegoZaloganta();
        WygladPostaci::LosujWyglad(*member);
        ASSERT_TRUE(hairs.insert(*member->WybraneWlosy).second) << *member->WybraneWlosy;
    }
    // All 20 looks are in use by now, so the next one has to share. Drawing must still end and
    // give one of them.
    Shared<ZalogantData> late = ZalogaManager::NewZalogantInicjacja(), old = ZalogaManager::NewZalogantInicjacja();
    WygladPostaci::LosujWyglad(*late);
    EXPECT_TRUE(hairs.contains(*late->WybraneWlosy));
    old->WybranyHelm = "figures/cook";
    Ref<Skeleton> figure = ZalogaManager::instance->SpamujZaloganta(old)->object->GetBelow<Skeleton>();
    // An older record names a helmet only. The hat follows from it, and the face gets a default.
    EXPECT_EQ(figure->FindSlot("hat")->Part(), "hat-toque");
    EXPECT_EQ(figure->FindSlot("face")->Part(), "face-dark");
    const std::pair<const char*, const char*> Faces[] = {{"GlowaWlosy3", "face-deep"}, {"GlowaWlosy4", "face-pale"}, {"GlowaWlosy7", "face-light"}, {"GlowaWlosy14", "face-tan"}};
    for (auto [hair, face] : Faces) {   // their saved games know two faces only
        old->WybraneWlosy = hair;
        old->WybranaTwarz = "Glowa2_white";
        // The saved face is the same in all four rounds, so the differences can come from the hair
        // alone.
        WygladPostaci::WczytahWyglad(*figure, *old);
        EXPECT_EQ(figure->FindSlot("face")->Part(), face) << hair;
    }
    EXPECT_TRUE(play.log.empty());
}

// Whatever a damaged saved game says of them, all come aboard, live and work, and each is saved once.
TEST(Crew, SurvivesADamagedSavedGame) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    // Three kinds of damage: a record that is null, one with a null name, an unknown behaviour and
    // a place that is no number, and one with a name that belongs to another entry and with values
    // far out of range.
    Shared<PlayerData> damaged = PlayerData::Read(R"({"DictMyZaloganci": {
        "Ada": null,
        "Bo": {"Name": null, "BhKtoryWykonuje": "Dances", "PozycjaX": "NaN"},
        "Cy": {"Name": "Ada", "Glod": "NaN", "Energia": "Infinity", "Morale": -1e30, "MaxZdrowie": -3, "LevelUp": 2000000000}
    }})", "test");
    ASSERT_TRUE(damaged);
    ZalogaManager& crew = *ZalogaManager::instance;
    // The old figures go first, then the roster is replaced, then health is filled up, and only
    // then do the figures appear. In another order old figures would stand beside the new roster,
    // or new ones would begin with the health of the damaged records.
    crew.UsunCalaZespZaloge();
    DataCr::instance->InstDataKlas->DictMyZaloganci = damaged->DictMyZaloganci;
    crew.DodajZycieZalogantom();
    crew.SpamujCalaZalge();
    play.Run(1);
    ASSERT_EQ(crew.Zespamowani.size(), 3u);
    for (const Ref<ObslugaZachowania>& one : crew.Zespamowani) {
        const ZalogantData& data = *one->ZalogantDataLoaded;
        EXPECT_TRUE(one->obecnyStan) << *data.Name;
        EXPECT_TRUE(crew.SO_ShipRooms->RoomAt(one->object->Position().XY())) << *data.Name;
        EXPECT_GT(data.Zdrowie, 0) << *data.Name;
        // NaN fails these comparisons as well, so this also shows that no need was left as
        // something that isn't a number.
        EXPECT_TRUE(data.Glod >= 0 && data.Energia >= 0 && data.Morale >= 0) << *data.Name;
    }
    crew.ZapiszDaneOZalodze();
    // Two entries carry the name "Ada". If they were saved under it, one would replace the other
    // and 2 would be left.
    EXPECT_EQ(DataCr::instance->InstDataKlas->DictMyZaloganci.size(), 3u);
}

// Looks through the shelves of the stores for the one that takes this type. It throws where there
// is none, so that a test fails there and nobody goes on with an invalid reference.
static Pulki& ShelfFor(Zasoby::ItemType type) {
    for (const Ref<OnEnablAddMagazineShelf>& one : MyFunction::Shared()->ObiektyMagazynShelfs) {
        if (one->PulkaSkrypt->CoPrzyjmujeNaPulke == type) return *one->PulkaSkrypt;
    }
    throw std::runtime_error("no such shelf");
}

// Hungry, the mechanic fetches a bowl from the pot and takes a seat; tired, he flies up to the bedroom and sleeps in the bed.
// The next one finds it taken and lies down on a floor, until it is free.
TEST(Crew, EatsAndSleeps) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(16);   // nobody is hungry earlier
    Ref<ObslugaZachowania> mechanic = WorkerOf("Generator");
    ZalogantData& needs = *mechanic->ZalogantDataLoaded;
    Pulki& soup = ShelfFor(Zasoby::Zupa);
    // Two bowls, of which he may take only one.
    soup.ZaladujTowarNaPulke(2);
    needs.Glod = 85;
    Ref<Jadalnia> table = play.FindA<Jadalnia>();
    EXPECT_TRUE(play.RunUntil([&] { return needs.Glod < 70; }, 40));
    // He is in the middle of his meal: hunger has fallen from 85 to below 70, and the seat is his
    // until he is done.
    EXPECT_EQ(table->OkupantSiedziska1, Ref<Object>(mechanic->object));
    play.Picture("crew-eats");
    EXPECT_TRUE(play.RunUntil([&] { return needs.Glod <= 0; }, 15));
    play.Run(1.5f);
    // The meal has to clean up after itself: the seat is free, one bowl is left on the shelf and
    // his hands are empty.
    EXPECT_FALSE(table->OkupantSiedziska1);
    EXPECT_EQ(needs.Morale, 85);
    EXPECT_EQ(soup.IleMamTowaru(), 1);
    EXPECT_FALSE(mechanic->object->Get<ToCoNiose>()->CzyMamZasob(Zasoby::Zupa));

    needs.Energia = 10;
    Ref<Sypialnia> bed = play.FindA<Sypialnia>();
    // The result doesn't matter here. It only finds the moment for a picture of him on his way up.
    play.RunUntil([&] { return mechanic->object->Position().y > 3; }, 25);
    play.Picture("crew-ladder");
    EXPECT_TRUE(play.RunUntil([&] { return needs.Energia > 20; }, 25));
    EXPECT_EQ(bed->KtoTutajSpi, Ref<Object>(mechanic->object));
    ZalogantData& cook = *WorkerOf("Kuchnia")->ZalogantDataLoaded;
    cook.Energia = 0;
    // The cook's energy rises although the bed still belongs to the mechanic, so he sleeps
    // somewhere else and hasn't pushed him out.
    EXPECT_TRUE(play.RunUntil([&] { return cook.Energia > 5; }, 15));
    EXPECT_EQ(bed->KtoTutajSpi, Ref<Object>(mechanic->object));
    MyShip_Manager::instance->Click_Btn_SterujStatkiem();
    play.Run(1);
    play.Picture("crew-sleeps");
    EXPECT_TRUE(play.RunUntil([&] { return !bed->KtoTutajSpi; }, 30));
    EXPECT_EQ(needs.Morale, 90);
    // The bed is free now, but who has fallen asleep on the floor must not move over to it.
    play.Run(3);
    EXPECT_FALSE(bed->KtoTutajSpi) << "he stays on the floor";
    EXPECT_TRUE(play.log.empty());
}

// From the machine room he walks to the shaft, flies up through its hatch, and walks on above, his feet on the floor.
TEST(Crew, WalksThroughRoomsAndFliesThroughHatches) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const ZalogaManager& crew = *ZalogaManager::instance;
    Ref<ObslugaZachowania> mechanic = WorkerOf("Generator");
    ASSERT_TRUE(play.RunUntil([&] { return crew.SO_ShipRooms->RoomAt(mechanic->object->Position().XY()) == crew.WorkplaceOf(*mechanic->ZalogantDataLoaded); }, 60));
    mechanic->ZalogantDataLoaded->Energia = 10;   // to bed
    Ref<Sypialnia> bed = play.FindA<Sypialnia>();
    float highest = 0, lowest = 0;   // of his feet, above the floor of a room
    bool flew = false;
    // The condition also does the measuring: it is called again and again on his way and collects
    // the extremes. In the shaft he may leave the floor, and asleep he lies in bed, so both are
    // left out. It ends when Stop is set, which here means that he has lain down.
    ASSERT_TRUE(play.RunUntil([&] {
        const Vector3 at = mechanic->object->Position();
        const Ref<Room> room = crew.SO_ShipRooms->RoomAt(at.XY());
        const bool shaft = room && room->object->Get<JakaCzesciaJestem>()->JakiRodzajCZesci == ShipRooms::RodzajCzesciStatku::KorytarzPionowy;
        // Being in no room counts as 10 above the floor, which breaks the limit of 0.15 below and
        // fails the test.
        const float feet = room ? at.y - CharacterAnimationController::FeetBelow - room->GetBounds().Min().y : 10;
        const bool asleep = mechanic->object->Get<CharacterAnimationController>()->Stop;
        flew |= shaft && feet > 1;
        if (!shaft && !asleep) {
            highest = std::max(highest, feet);
            lowest = std::min(lowest, feet);
        }
        return asleep;
    }, 40));
    EXPECT_EQ(bed->KtoTutajSpi, Ref<Object>(mechanic->object));
    // Without this the limits could hold for somebody who got upstairs without using the shaft.
    EXPECT_TRUE(flew);
    EXPECT_LT(highest, 0.15f);
    EXPECT_GT(lowest, -0.1f);
    EXPECT_TRUE(play.log.empty());
}

// He is about to cheer when he falls asleep: then he sleeps.
TEST(Crew, SleepsThroughHisOwnCheers) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(1);
    Ref<ObslugaZachowania> cook = WorkerOf("Kuchnia");
    cook->ZalogantDataLoaded->Energia = 0;
    Ref<CharacterAnimationController> figure = cook->object->Get<CharacterAnimationController>();
    ASSERT_TRUE(play.RunUntil([&] {
        // Asks for the cheering again at each check until he lies down, so one request is certain
        // to come right before he falls asleep. It must not replace the sleeping animation
        // afterwards.
        if (!figure->Stop) figure->PlayAnimation("Store_Happy", false);
        return cook->ZalogantDataLoaded->Energia > 1;
    }, 30));
    play.Run(3);
    EXPECT_EQ(figure->animator->Current().name, "SpiWLozku");
    EXPECT_TRUE(figure->Stop);
}

// Nobody tells them: they carry meat to the pot until soup is ready. Who is taken off the ship with his hands full brings it back.
TEST(Crew, CooksWhatTheStoresHold) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ZalogaManager& crew = *ZalogaManager::instance;
    // The shelf and the count of the stores are filled separately and have to agree, 6 and 6.
    ShelfFor(Zasoby::Mieso).ZaladujTowarNaPulke(6);
    ZasobyNaStatku::instance->DodajeZasobyDoMagazynow(Zasoby::Mieso, 6);
    // Adds up what all of them hold and reads the list of figures anew on each call, since it is
    // emptied and filled again below.
    auto held = [&] {
        int count = 0;
        for (const Ref<ObslugaZachowania>& one : crew.Zespamowani) count += one->object->Get<ToCoNiose>()->IleMamZasobu(Zasoby::Mieso);
        return count;
    };
    ASSERT_TRUE(play.RunUntil([&] { return held() > 0; }, 60));
    play.Run(0.5f);
    play.Picture("crew-carries");
    const int before = held();
    // The figures go while one still holds meat, and new ones are made from the records. What was
    // in his hands has to survive in his record, so the sum afterwards is the same.
    crew.UsunCalaZespZaloge();
    play.Run(0.1f);
    crew.SpamujCalaZalge();
    play.Run(0.1f);
    EXPECT_EQ(held(), before);
    // All 6 pieces have to end as soup. A piece lost when the figures were replaced would leave
    // the shelf at 5.
    EXPECT_TRUE(play.RunUntil([&] { return ShelfFor(Zasoby::Zupa).IleMamTowaru() == 6; }, 150));
    EXPECT_TRUE(play.log.empty());
}

// Potatoes make soup, too, but the lander waits for its fuel.
TEST(Crew, BringsPotatoesToTheBoilerBeforeThePot) {
    // Who goes where first may depend on chance, so four games with different seeds have to agree.
    for (uint32_t seed = 1; seed <= 4; ++seed) {
        Play play("", {.seed = seed});
        ASSERT_TRUE(BeginAboard(play));
        const AsortymentStatkuSO& machines = *MyShip_Manager::instance->Asortyment_Statku;
        const Pulki &boiler = *machines.BoilRoomListPolki.at(0)->InpuShelf(), &pot = *play.Find("Kuchnia")->GetBelow<MaszynaPrzetwarzajaca>()->InputPulki;
        // Stops at the first delivery to either of the two. The pot must still be empty then.
        EXPECT_TRUE(play.RunUntil([&] { return boiler.CzyMamTowar() || pot.CzyMamTowar(); }, 60));
        EXPECT_FALSE(pot.CzyMamTowar()) << seed;
    }
}

// The captain may fill the tank while they are on their way: cans that leave the stores and come back look lost.
TEST(Crew, LeavesFuelInTheStoresOnceTheTankIsFull) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    StatekPaliwo& tank = *StatekPaliwo::instance;
    const Pulki& rack = ShelfFor(Zasoby::Fuel);
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Fuel, 2);
    // The tank is emptied only after the crew has settled, so that somebody sets out for the two
    // cans anew.
    play.Run(3);
    tank.PobierzCalePaliwo();
    const auto anyOfThem = [](const auto& does) { return std::ranges::any_of(ZalogaManager::instance->Zespamowani, [&](const Ref<ObslugaZachowania>& one) { return does(*one->object); }); };
    // Waits until somebody's path leads to within 3 of the rack, which is before he has a can in
    // his hands. Then the tank is filled in one go, to its full capacity.
    ASSERT_TRUE(play.RunUntil([&] { return anyOfThem([&](Object& one) { return Distance(one.Get<PathAgent>()->destination.XY(), rack.object->Position().XY()) < 3; }); }, 60));
    tank.InputPulki->AddPrzedmiotOdrazu(tank.PojemnoscBaku);
    // The wait is meant to run out: for 20 s nobody may hold fuel, neither the one on his way nor
    // another.
    EXPECT_FALSE(play.RunUntil([&] { return anyOfThem([](Object& one) { return one.Get<ToCoNiose>()->IleMamZasobu(Zasoby::Fuel) > 0; }); }, 20));
}

// They would hide him, and his way back.
TEST(Crew, StaysOutOfTheShaftThatHeDigs) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    // 7 to the left of the lander, so that he doesn't dig beneath it.
    Captain()->Get<Body>()->SetPosition(MyFunction::Shared()->StatekPlayer->Position().XY() + Vector2(-7, 0));
    play.Hold(Key::S);
    play.Hold(Key::LeftCtrl);
    play.Run(12);
    // Starts at 100, so an empty list of companions fails the limit of 20 at the end instead of
    // passing unnoticed.
    float nearest = 100;   // world units
    // Samples 40 times, every 0.2 s, since a companion who only passes the shaft for a moment
    // would be overlooked by a single look at the end.
    for (int i = 0; i < 40; ++i) {
        play.Run(0.2f);
        for (const Ref<Object>& one : MiniStatek_Obsluga::instance->PomocnicyZesp) nearest = std::min(nearest, Distance(one->Position(), Captain()->Position()));
    }
    EXPECT_GT(nearest, 4);
    EXPECT_LT(nearest, 20) << "they come along";
}

// Those who come along can fall. The trip goes on without them, and at home they are well again. Whoever is tired goes to bed,
// whatever the lander needs.
TEST(Crew, ComesHomeWholeAndRests) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    MiniStatek_Obsluga& lander = *MiniStatek_Obsluga::instance;
    ASSERT_EQ(lander.PomocnicyZesp.size(), 3u);
    const Ref<Object> first = lander.PomocnicyZesp[0], second = lander.PomocnicyZesp[1];
    // The records are held separately, because the first figure is gone after the blow while his
    // record is still needed at home.
    const Shared<ZalogantData> fallen = first->Get<ObslugaZachowania>()->ZalogantDataLoaded, hurt = second->Get<ObslugaZachowania>()->ZalogantDataLoaded;
    DamageInfo blow(nullptr, 1000, 1, {1, 0}, 1, DamageType::Pocisk), scratch(nullptr, 3, 1, {1, 0}, 1, DamageType::Pocisk);
    first->Get<ITakeDamage>()->TakeDamage(blow);
    second->Get<ITakeDamage>()->TakeDamage(scratch);
    play.Run(0.2f);
    play.Picture("companion-fell");
    EXPECT_FALSE(first && first->Active());
    EXPECT_EQ(hurt->Zdrowie, hurt->MaxZdrowie - 3);
    // Places the companions anew. The fallen one must not be among them, so two remain of three.
    lander.SpamujPomocnikowNaPozycji(MyFunction::Shared()->Player->Position());   // as at the trip's next place
    play.Run(1);
    EXPECT_EQ(lander.PomocnicyZesp.size(), 2u);
    // All records say that he was on his way to bed with two potatoes in his hands, but only the
    // hurt one has the energy to work. So a saved behaviour alone must not send him to sleep, and
    // full hands must not keep the others from it.
    for (const auto& [name, one] : *DataCr::instance->InstDataKlas->DictMyZaloganci) {
        one->BhKtoryWykonuje = "StanIdeSpac_";
        one->ListaRzeczyKtoreNiosa->assign(2, Zasoby::Potato);
        one->Energia = one == hurt ? 90 : 10;
    }
    GameMenager::instance->BtnKoniecGryPoSukcesie();
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 10));
    ASSERT_TRUE(play.RunUntil([] { return ZalogaManager::instance->Zespamowani.size() == 3; }, 15));
    const std::vector<Ref<ObslugaZachowania>> crew = ZalogaManager::instance->Zespamowani;
    for (const auto& one : {fallen, hurt}) EXPECT_EQ(one->Zdrowie, one->MaxZdrowie);
    const auto rests = [](const Ref<ObslugaZachowania>& one) { return dynamic_cast<const StanIdeSpac*>(one->obecnyStan.get()) != nullptr; };
    play.Run(1);
    // The lander still needs fuel. Without that nothing would tempt the tired ones to stay up, and
    // the next check would prove little.
    EXPECT_FALSE(StatekPaliwo::instance->CzyZatankowany());
    // Holds for each of the three: the one with energy 90 doesn't go to bed, the two with 10 do,
    // the fallen one included.
    for (const Ref<ObslugaZachowania>& one : crew) EXPECT_EQ(rests(one), one->ZalogantDataLoaded != hurt);
}

// The captain stands by the cook, who tells him how he is. When the captain leaves, the talk is over.
TEST(Crew, TalksWithTheCaptain) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Ref<ObslugaZachowania> cook = WorkerOf("Kuchnia");
    Ref<CrewConversation> talk = cook->object->Get<CrewConversation>();
    MyFunction::Shared()->Player->Get<Body>()->SetPosition({16.5f, 1.2f});   // in the kitchen
    auto talking = [&] { return talk->IsConversing(); };
    ASSERT_TRUE(play.RunUntil(talking, 30));
    // His needs are fine at this time, so he has nothing to complain of.
    EXPECT_EQ(talk->Topic, CrewConversationTopic::Content);
    play.Run(0.8f);
    play.Picture("crew-talk");
    // This talk ends by itself, with the captain still beside him, and he goes back to work.
    EXPECT_TRUE(play.RunUntil([&] { return !talk->IsConversing(); }, 5));
    EXPECT_TRUE(dynamic_cast<StanPracuje*>(cook->obecnyStan.get()));

    cook->ZalogantDataLoaded->Morale = 20;
    ASSERT_TRUE(play.RunUntil(talking, 400)) << "he may carry potatoes first";
    EXPECT_EQ(talk->Topic, CrewConversationTopic::LowMorale);
    // The captain walks off in the middle of the second talk. 1.5 s later it has to be over,
    // without having been told to the end.
    play.Hold(Key::D);
    play.Run(1.5f);
    EXPECT_FALSE(talking());
    play.Release(Key::D);
    play.Run(1);
    EXPECT_TRUE(play.log.empty());
}

// Goes by what is really playing: a source counts if its clip's name begins with the folder of the
// crew's voices. A source without a clip is passed over before its name is read.
static bool CrewSpeaks() {
    return std::ranges::any_of(FindAll<SoundSource>(), [](const Ref<SoundSource>& one) { return one->Playing() && one->clip && one->clip->name.starts_with("voice/crew/"); });
}

// The same talk without a sound; nor does anybody say what he thinks of a broken wall.
TEST(Crew, IsSilentWhereItsVoicesAreOff) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Ref<ObslugaZachowania> cook = WorkerOf("Kuchnia");
    // With voices on first, which shows that both calls do make a sound; the silence of the second
    // round would mean nothing otherwise.
    for (bool on : {true, false}) {
        // Waits for silence before each call. A voice still playing from before would be taken for
        // the answer to this one.
        ASSERT_TRUE(play.RunUntil([] { return !CrewSpeaks(); }, 30));
        GameSettingsService::SetVoiceReactionsEnabled(on);
        cook->VoiceSomethingWrong();
        play.Run(0.1f);
        EXPECT_EQ(CrewSpeaks(), on);
        ASSERT_TRUE(play.RunUntil([] { return !CrewSpeaks(); }, 30));
        cook->Gadaj();
        play.Run(0.1f);
        EXPECT_EQ(CrewSpeaks(), on);
    }
}

// Nor do companions cry out in fights, sleepers as they wake, or castaways in the shuttle.
TEST(Crew, CriesOutOnlyWhereItsVoicesAreOn) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    // Off comes before on here, so no voice of the first round can run on into the second. The
    // next figure has to wait for the silence after the loop.
    for (const auto& [who, cry] : {std::pair{"Characters/Companion", "Cry"}, {"Machines/Pod", "Shuts"}}) {
        const Ref<FeedbackPlayer> voice = Copy(Templates::Find(who), Captain()->Position())->FindChild(cry)->Get<FeedbackPlayer>();
        for (bool on : {false, true}) {
            GameSettingsService::SetVoiceReactionsEnabled(on);
            voice->Play();
            play.Run(0.1f);
            EXPECT_EQ(CrewSpeaks(), on) << who;
        }
        ASSERT_TRUE(play.RunUntil([] { return !CrewSpeaks(); }, 30));
    }
    ShipDistanceResourceHandler& rescue = *Captain()->GetBelow<ShipDistanceResourceHandler>(true);
    const Ref<ObjectPullerLina> line = rescue.object->Get<ObjectPullerLina>();
    // The rescue is checked without letting time pass, so the cry has to start within TakeAllIn
    // itself. Each round needs a castaway of its own on the line.
    for (bool on : {false, true}) {
        GameSettingsService::SetVoiceReactionsEnabled(on);
        line->Target = Object::Create("Castaway");
        rescue.DodajDoListy(line);
        rescue.TakeAllIn();
        EXPECT_EQ(CrewSpeaks(), on);
    }
}

// He walks up to the captain, who stands further along the deck, and says what is on his mind. While it burns somewhere aboard
// all talk of that, and of nothing else.
TEST(Crew, WalksUpToTheCaptain) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Ref<ObslugaZachowania> cook = WorkerOf("Kuchnia");
    // Goes through a copy of the list, so the loop holds even if the list changes while figures
    // are switched off. The cook is left alone, and whoever comes is surely him.
    for (const Ref<ObslugaZachowania>& other : std::vector(ZalogaManager::instance->Zespamowani)) {
        if (other != cook) other->object->SetActive(false);
    }
    Ref<CrewConversation> talk = cook->object->Get<CrewConversation>();
    Ref<CrewConversationApproach> approach = cook->object->Get<CrewConversationApproach>();
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const float home = captain->Position().x;
    const Ref<Pulki> cans = StatekPaliwo::Boilers().front()->OutputShel();
    cans->AddPrzedmiotOdrazu(cans->MaxLiczbaPrzedmiotowKtoreMogePrzyjac());   // or he would carry potatoes first
    // Nobody moves the captain, so the approach has to begin by the cook's own decision. If it
    // doesn't, the message gives the last reason he had.
    ASSERT_TRUE(play.RunUntil([&] { return approach->IsApproaching(); }, 60)) << approach->LastAttemptReason;
    EXPECT_TRUE(play.RunUntil([&] { return talk->IsConversing(); }, 8));
    EXPECT_EQ(talk->Topic, CrewConversationTopic::Content);
    // He stops about 1.8 from the captain, on either side: near enough to talk, but not in him.
    EXPECT_NEAR(std::fabs(cook->object->Position().x - home), 1.8f, 0.4f);
    EXPECT_FALSE(approach->IsApproaching());
    play.Run(0.8f);
    play.Picture("crew-comes");
    EXPECT_TRUE(play.RunUntil([&] { return !talk->IsConversing(); }, 8));
    // After the talk he is back at work and not still in some state of the approach.
    EXPECT_TRUE(dynamic_cast<StanPracuje*>(cook->obecnyStan.get()));

    // He tells of it once his hands are free. It burns where he brings nothing, or he would wait there with it.
    Ref<RoomHazards> bedroom = ZalogaManager::instance->SO_ShipRooms->GetByRodzaj(ShipRooms::RodzajCzesciStatku::Sypialnia)->Get<RoomHazards>();
    // The fire is in the bedroom and not in his kitchen. So he isn't fleeing, and the talk is
    // really about what happens elsewhere.
    ASSERT_TRUE(bedroom->Ignite(2));
    ASSERT_TRUE(play.RunUntil([&] { return talk->IsConversing(); }, 150)) << approach->LastAttemptReason;
    EXPECT_EQ(talk->Topic, CrewConversationTopic::Fire);
    play.Run(0.6f);
    play.Picture("crew-tells-of-a-fire");
    for (const Ref<RoomHazards>& room : RoomHazards::ActiveRooms()) room->ExtinguishAllFires();
    // This talk doesn't run its course. It has to break off within 0.6 s, as its subject is gone.
    EXPECT_TRUE(play.RunUntil([&] { return !talk->IsConversing(); }, 0.6f)) << "it is out";
    EXPECT_TRUE(play.log.empty());
}

// Shots kill him too. He lies there in his own suit, the ship has what he held, and a life shot brings him back on the spot.
TEST(Crew, DiesAndIsRevivedWhereHeFell) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(1);
    ZalogaManager& crew = *ZalogaManager::instance;
    Ref<ObslugaZachowania> cook = WorkerOf("Kuchnia");
    // A copy, since the figure is gone when the name is needed to find the corpse and to revive
    // him.
    const std::string name = *cook->ZalogantDataLoaded->Name;
    // Puts one piece of meat in his hands. After his death the stores have to hold exactly that
    // one.
    cook->object->Get<ToCoNiose>()->TakeZasoby(0, Zasoby::Mieso);
    DamageInfo shot(nullptr, 4, 7, {1, 0}, 2, DamageType::Pocisk);
    cook->object->Get<DeathEffectManager>()->TakeDamage(shot, true);
    // He has 10: the first shot of 4 leaves 6, and the next one of 9 is more than enough.
    EXPECT_EQ(cook->ZalogantDataLoaded->Zdrowie, 6);
    shot.Damage = 9;
    cook->object->Get<DeathEffectManager>()->TakeDamage(shot, true);
    play.Run(1.5f);
    play.Picture("crew-fell");
    EXPECT_FALSE(cook);
    EXPECT_EQ(ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::Mieso), 1);
    Ref<Object> corpse = MyShipPage::instance->ZwlokiZabitychPomocnikow.at(name);
    ASSERT_TRUE(corpse);
    // The corpse keeps his look, here the cook's hat, and isn't just some figure.
    EXPECT_EQ(corpse->GetBelow<Skeleton>()->FindSlot("hat")->Part(), "hat-toque");
    const Vector3 there = corpse->Position();
    ASSERT_TRUE(crew.TryReviveCrew(name, false));
    play.Run(0.1f);
    // New figures are added at the end of the list, so the last one has to be him, and within 1 of
    // where he lay.
    ASSERT_EQ(crew.Zespamowani.back()->ZalogantDataLoaded->Name, name);
    EXPECT_NEAR(crew.Zespamowani.back()->object->Position().x, there.x, 1);
    EXPECT_TRUE(play.log.empty());
}

// Flames take one life after the other. Who has none left lies there, black with soot, until he is revived; when the fire is
// out the crew's screen offers that.
TEST(Crew, FallsInTheFlames) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(1);
    const Ref<ObslugaZachowania> cook = WorkerOf("Kuchnia"), mechanic = WorkerOf("Generator");
    const std::string name = *cook->ZalogantDataLoaded->Name;
    const Ref<RoomHazards> kitchen = ZalogaManager::instance->WorkplaceOf(*cook->ZalogantDataLoaded)->object->Get<RoomHazards>();
    // Every cell of the kitchen burns, so the fire can't die down at one spot before both have
    // lost their health.
    for (int cell = 0; cell < kitchen->Layout.CellCount(); ++cell) kitchen->Ignite(cell);
    ASSERT_TRUE(play.RunUntil([&] {
        for (const Ref<ObslugaZachowania>& one : {cook, mechanic}) {
            // Puts each one back into the flames at every check. The reference of somebody who has
            // died is false by then and is passed over, and the wait ends when both are.
            if (one) one->object->SetPosition(kitchen->CellWorld(kitchen->Columns() + 2));   // they would flee
        }
        return !cook && !mechanic;
    }, 60));
    play.Run(1);
    play.Picture("crew-burnt");
    const Ref<Object> corpse = MyShipPage::instance->ZwlokiZabitychPomocnikow.at(name);
    ASSERT_TRUE(corpse && corpse->Active());
    // Only the cook is revived. The mechanic stays dead, and so the window has a reason to open
    // once the fires are out.
    ASSERT_TRUE(ZalogaManager::instance->TryReviveCrew(name, false));
    for (const Ref<RoomHazards>& room : RoomHazards::ActiveRooms()) room->ExtinguishAllFires();
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("Team_UI"); }, 5)) << "the other one";
    EXPECT_TRUE(play.log.empty());
}

// The whole way of a sleeper: from the ground on the tow line into the lander, aboard into the chest, into a pod as soon as
// there is one, and out of it on his own feet.
TEST(Crew, GrowsByWhomTheCaptainBringsHome) {
    Play play;
    ASSERT_TRUE(BeginOnAPlanet(play));
    Ref<Object> captain = MyFunction::Shared()->Player;
    Destroy(FindObject("LandedPod(Clone)"));   // this is about one alone
    Ref<Object> buried = DigOut("BuriedPod");
    ASSERT_TRUE(buried);
    play.Run(1.2f);   // it drops to the floor
    Ref<ItemLoot> capsule = buried->GetBelow<ItemLoot>();
    play.Picture("capsule");
    // Near enough for the tow line to catch the capsule. Further on the captain is moved like this
    // again to start whatever needs him close by.
    captain->SetPosition(capsule->object->Position() + Vector3(0.4f, 1));
    play.Run(1.5f);
    play.Picture("capsule-towed");
    ToCoCiagnieNaLinie::WszyscyOddaja();   // as when he boards the lander
    play.Run(3);
    GameMenager::instance->BtnKoniecGryPoSukcesie();
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
    // The sleeper goes into the chest because there is no pod yet. The count of 1 is what the new
    // pod takes further down.
    ASSERT_TRUE(play.RunUntil([] { return ZasobyNaStatku::instance->ResWSkrzyni->GetItemsAmmount(Zasoby::KomoraHiber) == 1; }, 30));

    DataCr::instance->InstDataKlas->OdblokowanyLevel = 1;   // no new room is shown to him meanwhile
    EdytorMyShip& layout = *FindAll<EdytorMyShip>().front();
    // Builds the chamber as the player does: choose the room by its index, then click the first
    // place that is offered for it.
    layout.WlaczEdytorDoklejaniaDanegoPokoju(layout.GetIndexFromName("KomoraHibernacji"));
    ASSERT_FALSE(layout.MyShipSpamer->Buttons().empty());
    layout.MyShipSpamer->Buttons().front()->Get<Iko_Plus_PartStatek>()->OnKlikniety();
    play.Run(1);
    Ref<KomoraHibernacyjna> pod = FindAll<KomoraHibernacyjna>().front();
    using Stan = KomoraHibernacyjna::Stan;
    ASSERT_TRUE(play.RunUntil([&] { return pod->WJakimStanie() == Stan::Przetwarzam; }, 10));
    // The sleeper has gone from the stores into the pod. If the count stayed at 1, he would exist
    // twice.
    EXPECT_EQ(ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::KomoraHiber), 0);
    play.Run(1);
    // Read again, because the scene has changed since and the figure on the planet was another
    // one.
    captain = MyFunction::Shared()->Player;
    // 5 away he can see the pod but doesn't wake the sleeper. At 1.2, further down, the pod opens
    // for him.
    captain->SetPosition(pod->object->Position() + Vector3(-5, 1.2f));
    play.Run(1.5f);
    play.Picture("pod-thaws");
    ASSERT_TRUE(play.RunUntil([&] { return pod->WJakimStanie() == Stan::GotwyDoODbioru; }, 8));
    // Thawed but not yet woken, he doesn't count as a member.
    EXPECT_EQ(ZalogaManager::instance->Zespamowani.size(), 3u);
    EXPECT_TRUE(play.RunUntil([&] { return PointerManager::instance->IsThisTargetOnTheList(pod->object); }, 8));
    captain->SetPosition(pod->object->Position() + Vector3(-1.2f, 1.2f));
    ASSERT_TRUE(play.RunUntil([&] { return pod->WJakimStanie() == Stan::AnimWychodzi; }, 3));
    play.Run(0.5f);
    // Switching the room off cuts the waking short. The pod has to fall back to the state before
    // it, and must neither hang halfway nor lose him.
    pod->object->SetActive(false);   // the map opens just then: he has to be woken again
    pod->object->SetActive(true);
    ASSERT_EQ(pod->WJakimStanie(), Stan::GotwyDoODbioru);
    ASSERT_TRUE(play.RunUntil([&] { return pod->WJakimStanie() == Stan::AnimWychodzi; }, 3));
    play.Run(1.7f);
    play.Picture("pod-opens");
    ASSERT_TRUE(play.RunUntil([&] { return pod->WJakimStanie() == Stan::CzekamNaWsad; }, 3));
    play.Run(0.5f);
    play.Picture("pod-empty");
    EXPECT_FALSE(PointerManager::instance->IsThisTargetOnTheList(pod->object));
    // Exactly one more, both as a figure and in the roster, although his waking began twice.
    EXPECT_EQ(ZalogaManager::instance->Zespamowani.size(), 4u);
    EXPECT_EQ(DataCr::instance->InstDataKlas->DictMyZaloganci.size(), 4u);
    // The pod stays empty: 5 s later it must not have begun again with a sleeper who isn't there.
    play.Run(5);
    EXPECT_EQ(pod->WJakimStanie(), Stan::CzekamNaWsad);
    auto earned = [](AchievementId id) { return DataCr::instance->InstDataKlas->Achievements->Unlocked->Contains(id); };
    EXPECT_TRUE(earned(AchievementId::NewRecruit) && earned(AchievementId::GrowingCrew));
    EXPECT_TRUE(play.log.empty());
}

// His room burns: he runs next door and stays there, sad, until somebody puts the fire out. Then he cheers and goes back.
TEST(Crew, RunsFromAFireAndCheersWhenItIsOut) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(3);
    Ref<ObslugaZachowania> mechanic = WorkerOf("Generator");
    Ref<RoomHazards> machines = ZalogaManager::instance->WorkplaceOf(*mechanic->ZalogantDataLoaded)->object->Get<RoomHazards>();
    auto there = [&] { return machines->ContainsWorldPosition(mechanic->object->Position()); };
    // If he weren't in his room when it catches fire, his absence afterwards would prove nothing.
    ASSERT_TRUE(there());
    ASSERT_TRUE(machines->Ignite(2));
    EXPECT_TRUE(play.RunUntil([&] { return !there(); }, 8));
    play.Run(1);
    play.Picture("crew-flees");
    // Together with the second before the picture he has been out for 5 s, long enough to see that
    // he doesn't run back into the fire.
    play.Run(4);
    EXPECT_FALSE(there());
    // Noted just before the fire is put out, so that the 5 points for cheering can be told from
    // what the fire itself did to him.
    float morale = mechanic->ZalogantDataLoaded->Morale;

    machines->ExtinguishAllFires();
    play.Run(0.9f);
    play.Picture("crew-cheers");
    EXPECT_EQ(mechanic->ZalogantDataLoaded->Morale, morale + 5);
    EXPECT_TRUE(play.RunUntil(there, 20)) << "back to work";
    EXPECT_TRUE(play.log.empty());
}

// Whoever leaves the crew is forgotten; whoever only leaves the ship comes back with the next visit.
TEST(Crew, LeavesForGoodOrForAWhile) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(0.5f);
    ZalogaManager& crew = *ZalogaManager::instance;
    auto roster = [] { return DataCr::instance->InstDataKlas->DictMyZaloganci.size(); };
    ASSERT_EQ(crew.Zespamowani.size(), 3u);
    const std::string last = *crew.Zespamowani.back()->ZalogantDataLoaded->Name;
    // This takes only the figure off the ship: 3 figures become 2, while the roster keeps its 3
    // records.
    crew.Zespamowani.front()->UsunMnieZBazyDanych();
    EXPECT_EQ(crew.Zespamowani.size(), 2u);
    EXPECT_EQ(roster(), 3u);
    // This one dismisses the last figure for good. Figures go from 2 to 1 and the roster from 3 to
    // 2, without his name, which was noted before he went.
    crew.DeleteZalogant();
    EXPECT_EQ(crew.Zespamowani.size(), 1u);
    EXPECT_EQ(roster(), 2u);
    EXPECT_FALSE(DataCr::instance->InstDataKlas->DictMyZaloganci->Contains(last));
    play.Run(1);
    EXPECT_TRUE(play.log.empty()) << play.log.front();
}

// The game is closed after somebody's death: he is alive when it goes on, and stays of the crew.
TEST(Crew, WhoWasDeadWhenTheGameWasClosedStays) {
    // Declared before both games, so the folder outlives them and the second one finds what the
    // first one saved.
    OwnFolder folder;
    Engine::Options options;
    options.dataFolder = folder.path;
    {
        // The block ends the first game before the second begins, which is what closing it means
        // here. He has been counted among the dead by then, so his death is part of what is saved.
        Play play("", options);
        ASSERT_TRUE(BeginAboard(play));
        ZalogaManager::instance->Zespamowani.front()->object->Get<DeathEffectManager>()->TestDeath();
        play.Run(1);
        EXPECT_EQ(DataCr::instance->InstDataKlas->DeathZaloganci->size(), 1u);
    }
    Play play("", options);
    ASSERT_TRUE(BeginAboard(play));
    EXPECT_EQ(ZalogaManager::instance->Zespamowani.size(), 3u);
    // A trip changes scenes and brings the roster into use again. He must not be dropped on this
    // occasion either.
    ASSERT_TRUE(GoToAPlanet(play));
    EXPECT_EQ(DataCr::instance->InstDataKlas->DictMyZaloganci->size(), 3u);
}

// The bed is taken. Who can't go on any more falls asleep where he is, but not in somebody.
TEST(Crew, TheExhaustedDontSleepInEachOther) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(1);
    const Ref<ObslugaZachowania> one = WorkerOf("Generator"), other = WorkerOf("Kuchnia");
    // The captain is entered as the sleeper in every bed, so only the floor is left to both.
    for (const Ref<Sypialnia>& bed : ZalogaManager::instance->SO_ShipRooms->ListaSypialni) bed->OkupujLozko(Captain());
    for (const Ref<ObslugaZachowania>& tired : {one, other}) {
        // Both are sent to the very same spot and are out of energy there. Energy that rises above
        // 1 shows that each has really fallen asleep, and more than 2 between them that one has
        // moved aside first.
        tired->object->Get<PathAgent>()->StayAt({-8, 1.15f});
        tired->ZalogantDataLoaded->Energia = 0;
    }
    EXPECT_TRUE(play.RunUntil([&] { return one->ZalogantDataLoaded->Energia > 1 && other->ZalogantDataLoaded->Energia > 1; }, 30));
    EXPECT_GT(Distance(one->object->Position(), other->object->Position()), 2);
}

TEST(Crew, TakesABedThatGetsFreeOnHisWayToTheFloor) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(1);
    const Ref<ObslugaZachowania> tired = WorkerOf("Generator");
    const Ref<Sypialnia> bed = play.FindA<Sypialnia>();
    // With the bed taken he sets out for the floor. 14 is low enough for that within 5 s.
    bed->OkupujLozko(Captain());
    tired->ZalogantDataLoaded->Energia = 14;
    ASSERT_TRUE(play.RunUntil([&] { return dynamic_cast<StanIdeSpac*>(tired->obecnyStan.get()); }, 5));
    play.Run(0.5f);
    RoomHazards& bedroom = *bed->object->GetAbove<RoomHazards>();
    // The fire has to burn before the bed gets free. The other way round he could choose the bed
    // for a moment, and the test would not show whether he is put off by the fire.
    ASSERT_TRUE(bedroom.Ignite(1));
    bed->ZwolnijLozko();
    play.Run(0.5f);
    EXPECT_FALSE(tired->WaitingForFireSafety) << "the floor is quieter than a burning bedroom";
    bedroom.ExtinguishAllFires();
    // The blanket is shown when somebody lies in the bed. Energy still below 20 then means that he
    // came straight here and didn't first sleep his fill on the floor.
    EXPECT_TRUE(play.RunUntil([&] { return bed->Koldra->ActiveSelf(); }, 30));
    EXPECT_LT(tired->ZalogantDataLoaded->Energia, 20) << "he lay on the floor before";
}

// There is no soup. While the hungry one waits for it, somebody comes to stand in him: he makes room.
TEST(Crew, WhoWaitsForSoupMakesRoom) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(16);   // nobody is hungry earlier
    const Ref<ObslugaZachowania> hungry = WorkerOf("Generator"), other = WorkerOf("Kuchnia");
    hungry->ZalogantDataLoaded->Glod = 85;
    const Ref<PathAgent> his = hungry->object->Get<PathAgent>(), others = other->object->Get<PathAgent>();
    ASSERT_TRUE(play.RunUntil([&] { return dynamic_cast<StanChceJesc*>(hungry->obecnyStan.get()); }, 20));
    play.Run(1);
    // The other one is only a piece on the board: without his behaviour he stays where he is put.
    other->object->Get<BehaviourTree>()->SetEnabled(false);
    hungry->object->Get<CrewConversation>()->SetEnabled(false);           // he has no time for the captain
    hungry->object->Get<CrewConversationApproach>()->SetEnabled(false);
    for (int i = 0; i < 5; ++i) {
        // Waits until he stands again before the next one comes, or he would be on his way already
        // and get clear without making room. Five rounds show that he can do it repeatedly and
        // isn't caught in a corner.
        ASSERT_TRUE(play.RunUntil([&] { return his->ReachedEndOfPath(); }, 20));
        others->StayAt(his->Position());
        EXPECT_TRUE(play.RunUntil([&] { return Distance(his->Position(), others->Position()) > 1.5f; }, 3)) << i;
    }
}

// That he looks for his way again and again turns nobody back on a ladder.
TEST(Crew, GoOnUpTheLadder) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Ref<Object> one = ZalogaManager::instance->Zespamowani.front()->object;
    // Without his behaviour nobody else sets a destination for him. The same is done in the next
    // two tests.
    one->Get<BehaviourTree>()->SetEnabled(false);
    const Ref<PathAgent> climber = one->Get<PathAgent>();
    climber->GoOn();
    // Looks for the way 50 times a second, so many searches fall into the climb. If each one began
    // at the ladder's foot again, he would never arrive.
    climber->searchEvery = 0.02f;
    climber->Teleport({6, -4.85f});
    climber->destination = {-5.5f, 1.15f, 0};
    climber->Search();
    EXPECT_TRUE(play.RunUntil([&] { return climber->ReachedDestination(); }, 15));
}

// One comes up while the other goes down: one of them waits beside it.
TEST(Crew, TakeTurnsOnTheLadder) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Ref<PathAgent> climbers[2];
    const Vector2 above(-5.5f, 1.15f), below(6, -4.85f);
    // The two swap places between the decks, so both need the ladder at the same time, in opposite
    // directions.
    for (size_t i = 0; i < 2; ++i) {
        const Ref<Object> one = ZalogaManager::instance->Zespamowani.at(i)->object;
        one->Get<BehaviourTree>()->SetEnabled(false);
        climbers[i] = one->Get<PathAgent>();
        climbers[i]->GoOn();
        climbers[i]->Teleport(i == 0 ? above : below);
        climbers[i]->destination = Vector3(i == 0 ? below : above);
        climbers[i]->Search();
    }
    float apart = Infinity;   // while one climbs
    EXPECT_TRUE(play.RunUntil([&] {
        const Vector2 off = climbers[0]->Position() - climbers[1]->Position();
        const auto climbs = [](const Ref<PathAgent>& one) { return std::fabs(one->Velocity().y) > 1; };
        // Distances count only while at least one of them climbs. If nobody did, the value would
        // stay infinite and fail the limit of 6, so the test can't pass without the meeting it is
        // about.
        if (climbs(climbers[0]) || climbs(climbers[1])) apart = std::min(apart, off.Length());
        return climbers[0]->ReachedDestination() && climbers[1]->ReachedDestination();
    }, 20));
    EXPECT_LT(apart, 6) << "they met";
    EXPECT_GT(apart, 1);
}

// Also who comes to it a little too low: his feet would be in the floor all the while.
TEST(Crew, WhoWaitsForTheLadderStandsOnTheFloor) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Vector2 above(-5.5f, 1.15f), below(6, -4.85f);
    // Finds the ladder whose foot stands on the lower deck, to place both by its real head and not
    // by fixed numbers.
    const auto ladder = std::ranges::find_if(Ladder::Present, [&](const Ref<Ladder>& one) { return std::fabs(one->Foot().y - below.y) < 0.5f; });
    ASSERT_NE(ladder, Ladder::Present.end());
    const Vector2 head = (*ladder)->Head();
    const auto send = [&](size_t who, Vector2 from, Vector2 to, float pace) {
        const Ref<Object> one = ZalogaManager::instance->Zespamowani.at(who)->object;
        one->Get<BehaviourTree>()->SetEnabled(false);
        const Ref<PathAgent> agent = one->Get<PathAgent>();
        agent->GoOn();
        agent->pace = pace;
        agent->Teleport(from);
        agent->destination = Vector3(to);
        agent->Search();
        return agent;
    };
    // The first one is on the ladder, 4 below its head, and so slow that he blocks it for the
    // whole test.
    send(0, head - Vector2(0, 4), above, 0.05f);   // and takes his time
    play.Run(0.2f);
    // The second one arrives at the head 0.35 too low. While he waits he has to step back more
    // than 2 and also get up to the floor's height.
    const Ref<PathAgent> waits = send(1, head - Vector2(0.8f, 0.35f), below, 0.9f);
    play.Run(2);
    EXPECT_GT(std::fabs(waits->Position().x - head.x), 2);
    EXPECT_NEAR(waits->Position().y, head.y, 0.05f);
}

// The room where he eats is taken off, then the one where he sleeps: he gets up and goes to another one.
TEST(Crew, GetsUpWhenHisRoomGoes) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    EdytorMyShip& layout = *MyShip_Manager::instance->EdytorMyShipSkr;
    MyShip_Spamer& builder = *MyShip_Manager::instance->MyShipSpamer;
    // Builds a room at the first place offered and returns it: the newest one is the last of the
    // list.
    const auto build = [&](const char* room) {
        layout.WlaczEdytorDoklejaniaDanegoPokoju(layout.GetIndexFromName(room));
        builder.Buttons().front()->Get<Iko_Plus_PartStatek>()->OnKlikniety();
        play.Run(0.5f);
        return builder.ListaZespRooms.back();
    };
    // Found before anything is built, so these are surely the old rooms and not the new ones.
    const Ref<Jadalnia> full = play.FindA<Jadalnia>();
    const Ref<Sypialnia> bed = play.FindA<Sypialnia>();
    const Ref<Room> diningRoom = build("Jadalnia");
    build("Sypialnia");
    play.Run(15);
    const Ref<ObslugaZachowania> mechanic = WorkerOf("Generator");
    const Ref<CharacterAnimationController> figure = mechanic->object->Get<CharacterAnimationController>();
    ZalogantData& needs = *mechanic->ZalogantDataLoaded;
    ShelfFor(Zasoby::Zupa).ZaladujTowarNaPulke(1);
    // The captain takes both seats of the old room, so he has to eat in the new one, which is then
    // removed.
    for (const Ref<Object>& seat : {full->Siedzisko1, full->Siedzisko2}) full->OkupujWybraneSiedzisko(Captain(), seat);
    needs.Glod = 85;
    ASSERT_TRUE(play.RunUntil([&] { return needs.Glod < 75; }, 60));
    ASSERT_TRUE(figure->Stop) << "he sits";
    // The room goes while he sits in it. Within a second he has to be free to move again, for Stop
    // would otherwise hold him at a seat that is gone.
    ASSERT_TRUE(builder.UsunPokoj(diningRoom, true));
    play.Run(1);
    EXPECT_FALSE(figure->Stop);
    // There was just one bowl. That his hunger still falls to 0 shows that it wasn't lost with the
    // room.
    EXPECT_TRUE(play.RunUntil([&] { return needs.Glod <= 0; }, 30)) << "he has kept his soup";

    needs.Energia = 14;
    ASSERT_TRUE(play.RunUntil([&] { return needs.Energia > 20; }, 60));
    // He sleeps in the old bed, and that room is removed this time. The one built above is left
    // for him.
    ASSERT_EQ(bed->KtoTutajSpi, Ref<Object>(mechanic->object));
    ASSERT_TRUE(builder.UsunPokoj(bed->object->Get<Room>(), true));
    play.Run(1);
    EXPECT_FALSE(figure->Stop);
    EXPECT_TRUE(play.RunUntil([&] { return needs.Energia > 30; }, 30)) << "in the other bed";
    EXPECT_TRUE(play.log.empty());
}

TEST(Crew, WhoIsReadyToWakeJoinsItWhenHisChamberGoes) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    EdytorMyShip& layout = *MyShip_Manager::instance->EdytorMyShipSkr;
    MyShip_Spamer& builder = *MyShip_Manager::instance->MyShipSpamer;
    for (int i = 0; i < 2; ++i) {   // the last one stays
        layout.WlaczEdytorDoklejaniaDanegoPokoju(layout.GetIndexFromName("KomoraHibernacji"));
        ASSERT_FALSE(builder.Buttons().empty());
        builder.Buttons().front()->Get<Iko_Plus_PartStatek>()->OnKlikniety();
        play.Run(0.5f);
    }
    const Ref<Room> room = builder.ListaZespRooms.back();
    const Ref<KomoraHibernacyjna> pod = room->object->GetBelow<KomoraHibernacyjna>();
    pod->InputPulki->AddPrzedmiotOdrazu(1);
    ASSERT_TRUE(play.RunUntil([&] { return pod->WJakimStanie() == KomoraHibernacyjna::Stan::GotwyDoODbioru; }, 10));
    // Copied while the pod exists, as it is destroyed together with its room.
    const std::string name = *pod->ZalogantData_W_Hiber->Name;
    // The room goes after thawing but before waking. He must neither return to the stores as a
    // sleeper nor be lost, so he becomes the fourth member and stands in a room that is left.
    ASSERT_TRUE(builder.UsunPokoj(room, true));
    play.Run(1);
    EXPECT_EQ(ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::KomoraHiber), 0) << "nobody sleeps anew";
    ASSERT_TRUE(DataCr::instance->InstDataKlas->DictMyZaloganci->Contains(name));
    ASSERT_EQ(ZalogaManager::instance->Zespamowani.size(), 4u);
    EXPECT_TRUE(ZalogaManager::instance->SO_ShipRooms->RoomAt(ZalogaManager::instance->Zespamowani.back()->object->Position().XY()));
    EXPECT_TRUE(play.log.empty());
}

// Who has just been woken cheers and goes to work: he wouldn't stay for a talk.
TEST(Crew, DoesntTalkWhileHeGreets) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(16);
    ZalogaManager& crew = *ZalogaManager::instance;
    // 2 from the captain, where he could well start a talk. That he doesn't is due to the
    // greeting.
    const Ref<ObslugaZachowania> one = crew.TworzeZalogantaZKomory(Captain()->Position() + Vector3(-2, 0), crew.NewZalogantInicjacja());
    one->Greet();
    play.Run(1.5f);
    EXPECT_FALSE(one->object->Get<CrewConversation>()->IsConversing());
    // Switching the figure off breaks the greeting off in the middle. He must not wait for its end
    // for ever, so he has to have moved more than 2 within 20 s.
    one->object->SetActive(false);   // the captain looks at the map meanwhile
    one->object->SetActive(true);
    const Vector3 greeted = one->object->Position();
    EXPECT_TRUE(play.RunUntil([&] { return Distance(one->object->Position(), greeted) > 2; }, 20)) << "he goes to work";
}

// Whoever dies in his sleep leaves his bed as he found it.
TEST(Crew, DiesInBed) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(1);
    const Ref<ObslugaZachowania> cook = WorkerOf("Kuchnia");
    const Ref<Sypialnia> bed = play.FindA<Sypialnia>();
    cook->ZalogantDataLoaded->Energia = 10;
    // The blanket shows that he really lies in bed. The bed itself is looked at and not his state,
    // because the bed is what has to be put in order after he has died.
    ASSERT_TRUE(play.RunUntil([&] { return bed->Koldra->ActiveSelf(); }, 40));
    DamageInfo shot(nullptr, 100, 7, {1, 0}, 2, DamageType::Pocisk);
    cook->object->Get<DeathEffectManager>()->TakeDamage(shot, true);
    play.Run(1);
    play.Picture("crew-died-in-bed");
    EXPECT_FALSE(cook);
    EXPECT_FALSE(bed->Koldra->ActiveSelf());
    EXPECT_TRUE(play.log.empty());
}

// There is no soup: the captain can fly for some all the sooner.
TEST(Crew, FillsTheLanderAlsoWhenHungry) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ZasobyNaStatku& stores = *ZasobyNaStatku::instance;
    // Takes all potatoes, which could become soup or fuel, so neither can be made while the test
    // runs.
    stores.PobierzZasoby(Zasoby::Potato, stores.IleTegoMamWZasobach(Zasoby::Potato));
    play.Run(16);   // nobody is hungry earlier
    for (const Ref<ObslugaZachowania>& one : ZalogaManager::instance->Zespamowani) one->ZalogantDataLoaded->Glod = 90;
    // Gives them time to find out that there is nothing to eat. Only then is the tank emptied, and
    // the 6 cans have to reach it although all of them are still hungry.
    play.Run(10);
    StatekPaliwo::instance->PobierzCalePaliwo();
    stores.DodajZasobDoSkrzyni(Zasoby::Fuel, 6);
    EXPECT_TRUE(play.RunUntil([] { return StatekPaliwo::instance->CzyZatankowany(); }, 40));
    EXPECT_TRUE(play.log.empty());
}
