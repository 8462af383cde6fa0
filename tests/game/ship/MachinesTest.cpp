/*
 * Runs the ship's machines through simulated time and checks what they take in, hold back, make
 * and remember. The fixture brings the player aboard before a test starts; the test then finds a
 * machine or copies one from a template, puts goods straight on its shelves, lets play.Run pass
 * the seconds and reads its state, its tray or the ship's stock. Crew, stock, battery and saved
 * data are reached through singletons, so they exist for a test only once that start has
 * succeeded. Leaving and coming home is played by destroying a room and copying its template anew.
 */
#include <gtest/gtest.h>

#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/language/Language.h"
#include "engine/scene/ObjectFile.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/common/Actions.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/interiors/Room.h"
#include "game/items/loot/ZbieraczLootow.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/records/ZalogantData.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/machines/Bateria.h"
#include "game/ship/machines/ChodowlaRoslin.h"
#include "game/ship/machines/ChodowlaRoslinZNasion.h"
#include "game/ship/machines/MaszynaElektrownia.h"
#include "game/ship/machines/MaszynaPrzetwarzajaca.h"
#include "game/ship/machines/ProdukcjaGadzetow.h"
#include "game/ship/machines/WsadZlozony.h"
#include "game/ship/machines/WynalazkiMaker.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "tests/support/Way.h"

namespace {

class Machines : public testing::Test {
protected:
    using Stan = MaszynaPrzetwarzajaca::Stan;
    Play play;
    // A fatal failure here makes gtest skip the test body, so no test looks for rooms in a play
    // that never began.
    void SetUp() override { ASSERT_TRUE(BeginAboard(play)); }
    // The results of both lookups are dereferenced unchecked, so the room must already be in the
    // scene and have such a machine below it.
    MaszynaPrzetwarzajaca& machine(const std::string& room) { return *play.Find(room)->GetBelow<MaszynaPrzetwarzajaca>(); }
    // One that the ship of a new game lacks.
    Ref<Object> RoomBelow(const char* name) {
        Ref<Object> room = Copy(Templates::Find(name));
        // Tests that put the player beside this room count from the same offset: the generator's
        // position plus (2, -28.8) is 1.2 above the room's own origin.
        room->SetPosition(play.Find("Generator")->Position() + Vector3(0, -30));
        MyShip_Manager::instance->SO_ShipRooms->AllRoomsStatku.push_back(room->Get<Room>());   // or its goods would drift in space
        // The new objects need a moment of play before they are used: BatteryRoom reads
        // Bateria::instance right after this returns.
        play.Run(0.1f);
        return room;
    }
    // The captain takes no gadget that lies near him.
    static void LeaveThemThere() { Captain()->GetBelow<ZbieraczLootow>()->SetEnabled(false); }
    Bateria& BatteryRoom() {
        RoomBelow("Ship/Bateria");
        return *Bateria::instance;
    }
};

}

// A load is three potatoes. With two the boiler reports one missing; the third completes the load,
// but a full tray holds it at the stage before processing, with all three still on the intake. One
// free place on the tray is enough to start it.
TEST_F(Machines, PotatoesBecomeFuelAndTheBoilerWaitsForRoomOnItsTray) {
    MaszynaPrzetwarzajaca& boiler = machine("BoilRoom");
    Pulki &intake = *boiler.InputPulki, &tray = *boiler.OutputPulki;
    intake.AddPrzedmiotOdrazu(2);
    play.Run(3);
    EXPECT_EQ(boiler.WJakimStanie(), Stan::CzekamNaWsad);
    EXPECT_EQ(boiler.IlePotrzebujeT(), 1);
    tray.AddPrzedmiotOdrazu(tray.MaxLiczbaPrzedmiotowKtoreMogePrzyjac());
    intake.AddPrzedmiotOdrazu(1);
    play.Run(3);
    EXPECT_EQ(boiler.WJakimStanie(), Stan::PobieramToCoWeWsadzie);
    EXPECT_EQ(intake.IleMamTowaru(), 3);
    // Leaves the tray one short of its maximum, and the fuel from this load fills exactly that
    // place, hence the maximum again at the end.
    tray.UsunPierwszyObiekt();
    EXPECT_TRUE(play.RunUntil([&] { return boiler.WJakimStanie() == Stan::Przetwarzam; }, 3));
    EXPECT_EQ(intake.IleMamTowaru(), 0);
    // An empty intake is not an open one: it refuses potatoes while the boiler is processing, and
    // takes them again afterwards even though the tray is full.
    EXPECT_FALSE(intake.CzyMogePrzyjacZasob(Zasoby::Potato));
    // The wait is split so that the picture shows the boiler at work. Half, one second, then half
    // plus two make the whole processing time and three seconds to spare.
    play.Run(boiler.IleSekundTrwaPrzetwarzanie / 2);
    MyFunction::Shared()->Player->SetPosition(boiler.object->Position() + Vector3(-0.5f, 1.2f));
    play.Run(1);
    play.Picture("machine-works");
    play.Run(boiler.IleSekundTrwaPrzetwarzanie / 2 + 2);
    EXPECT_EQ(tray.IleMamTowaru(), tray.MaxLiczbaPrzedmiotowKtoreMogePrzyjac());
    EXPECT_TRUE(intake.CzyMogePrzyjacZasob(Zasoby::Potato));
}

// So its card says.
TEST_F(Machines, TheKitchenTakesTheFruitOfTheVioletGarden) { EXPECT_TRUE(machine("Kuchnia").InputPulki->CzyAkceptujeZasob(Zasoby::SpaceOwoc3)); }

// With a potato left in his hands he could take no fuel.
TEST_F(Machines, WhoComesForFuelLeavesHisPotatoesToTheBoiler) {
    // Without a crew nobody else brings potatoes or carries the fuel away, so what ends up in his
    // hands depends on the captain and the boiler alone.
    ZalogaManager::instance->UsunCalaZespZaloge();
    MaszynaPrzetwarzajaca& boiler = machine("BoilRoom");
    const Ref<Object> captain = MyFunction::Shared()->Player;
    ToCoNiose& hands = *captain->Get<ToCoNiose>();
    auto standAt = [&](const Pulki& table) { captain->SetPosition(table.object->Position() + Vector3(0, 0.5f)); };
    for (int flight = 0; flight < 3; ++flight) {
        // One potato here and three in his hands make four, one more than a load, so the boiler
        // has to accept the surplus as well before he can take fuel.
        boiler.InputPulki->AddPrzedmiotOdrazu(1);
        for (int i = 0; i < 3; ++i) hands.TakeZasoby(1, Zasoby::Potato);
        standAt(*boiler.InputPulki);
        play.Run(1);
        standAt(*boiler.OutputPulki);
        EXPECT_TRUE(play.RunUntil([&] { return hands.IleMamZasobu(Zasoby::Fuel) == 1; }, 12)) << "flight " << flight;
        // Each flight must begin with no fuel in his hands, or the wait for exactly one would be
        // met by the fuel of the flight before.
        hands.UsuwamWszsytkoCoMam();
    }
}

TEST_F(Machines, AFullBoilerSaysWhyItTakesNothing) {
    ZalogaManager::instance->UsunCalaZespZaloge();
    MaszynaPrzetwarzajaca& boiler = machine("BoilRoom");
    // Both shelves have to be full: with room on the tray the boiler would start on its load and
    // empty the intake, and then it would have no reason to refuse him.
    for (Pulki* table : {boiler.InputPulki.get(), boiler.OutputPulki.get()}) table->AddPrzedmiotOdrazu(table->MaxLiczbaPrzedmiotowKtoreMogePrzyjac());
    Captain()->Get<ToCoNiose>()->TakeZasoby(1, Zasoby::Potato);
    Captain()->SetPosition(boiler.InputPulki->object->Position() + Vector3(0, 0.5f));
    play.Run(1.5f);
    play.Picture("told-boiler");
    EXPECT_EQ(LastTold(), Language::Text("MachineFull"));
}

// Life shots on the healer's tray revive whoever fell: nobody has to carry them anywhere. What lay there in older games counts, too.
TEST_F(Machines, TheShipPaysFromATrayThatIsAStorage) {
    auto shots = [] { return ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::LifeShot); };
    Ref<Object> room = Copy(Templates::Find("Ship/MedJuicer"), play.Find("Generator")->Position() + Vector3(0, -30));
    MaszynaPrzetwarzajaca& healer = *room->GetBelow<MaszynaPrzetwarzajaca>();
    // Nothing has been processed yet, so the count of one comes from the tray alone.
    healer.OutputPulki->AddPrzedmiotOdrazu(1);
    play.Run(1);
    EXPECT_EQ(shots(), 1);
    // Three pieces make one more shot, so the stock goes from one to two.
    healer.InputPulki->AddPrzedmiotOdrazu(3);
    EXPECT_TRUE(play.RunUntil([&] { return shots() == 2; }, static_cast<float>(healer.IleSekundTrwaPrzetwarzanie) + 10));
    // Paying from the stock must take the shot off the tray itself: two less one leaves one, both
    // on the tray and in the count.
    ZasobyNaStatku::instance->PobierzZasoby(Zasoby::LifeShot, 1);
    EXPECT_EQ(healer.OutputPulki->IleMamTowaru(), 1);
    EXPECT_EQ(shots(), 1);
}

// Found ones fly to the same tray: they may fill it while the healer works.
TEST_F(Machines, WhatWasMadeWaitsForRoomOnItsTray) {
    auto shots = [] { return ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::LifeShot); };
    const Ref<Object> room = Copy(Templates::Find("Ship/MedJuicer"), play.Find("Generator")->Position() + Vector3(0, -30));
    MaszynaPrzetwarzajaca& healer = *room->GetBelow<MaszynaPrzetwarzajaca>();
    play.Run(1);
    const int most = healer.OutputPulki->MaxLiczbaPrzedmiotowKtoreMogePrzyjac();
    // One place stays free on purpose. With a full tray the healer would not start at all, and the
    // case under test is a tray that fills up after the start.
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::LifeShot, most - 1);
    play.Run(5);
    healer.InputPulki->AddPrzedmiotOdrazu(3);
    ASSERT_TRUE(play.RunUntil([&] { return healer.WJakimStanie() == Stan::Przetwarzam; }, 10));
    // This one takes the last place while the healer works, so the finished shot has nowhere to go
    // and the count stays at the maximum, without it.
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::LifeShot, 1);
    play.Run(static_cast<float>(healer.IleSekundTrwaPrzetwarzanie) + 5);
    EXPECT_EQ(shots(), most);
    // Frees one place. Nothing else is delivered, so a count back at the maximum shows that the
    // healer had kept its finished shot.
    ZasobyNaStatku::instance->PobierzZasoby(Zasoby::LifeShot, 1);
    EXPECT_TRUE(play.RunUntil([&] { return shots() == most; }, 3));
}

// It came to lie in the chest, where nobody eats.
TEST_F(Machines, SoupThatTheCrewHeldWhenTheCaptainFlewOffIsBackOnItsTray) {
    const auto bowls = static_cast<int>(ZalogaManager::instance->Zespamowani.size());
    for (const Ref<ObslugaZachowania>& one : ZalogaManager::instance->Zespamowani) one->object->Get<ToCoNiose>()->TakeZasoby(1, Zasoby::Zupa);
    play.Run(0.2f);
    ASSERT_TRUE(GoToAPlanet(play) && StepOut(play));
    GameMenager::instance->BtnKoniecGryPoSukcesie();
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
    play.Run(1);
    // The kitchen is looked up anew at each check, because the ship's scene has been loaded again
    // and a reference from before the flight would point to a destroyed machine.
    EXPECT_TRUE(play.RunUntil([&] { return machine("Kuchnia").OutputPulki->IleMamTowaru() == bowls; }, 8));
    // Soup on the kitchen's tray does not count as stock, unlike the healer's shots, so zero here
    // means that none went to the chest.
    EXPECT_EQ(ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::Zupa), 0);
}

// As when the map opens and closes again, at any moment.
TEST_F(Machines, AMachineThatWasSwitchedOffGoesOnAndLosesNothing) {
    ZalogaManager::instance->UsunCalaZespZaloge();   // they would cook on
    MaszynaPrzetwarzajaca& pot = machine("Kuchnia");
    pot.InputPulki->AddPrzedmiotOdrazu(6);
    // Forty rounds of a second each, nine tenths of it switched on, interrupt the cooking at many
    // different stages.
    for (int moment = 0; moment < 40; ++moment) {
        play.Run(0.9f);
        pot.object->SetActive(false);
        play.Run(0.1f);
        pot.object->SetActive(true);
    }
    play.Run(30);
    // Six pieces make six soups. A piece lost at a switch would give fewer, one processed twice
    // would give more.
    EXPECT_EQ(pot.OutputPulki->IleMamTowaru(), 6);
    EXPECT_EQ(pot.InputPulki->IleMamTowaru(), 0);
    EXPECT_EQ(pot.WJakimStanie(), Stan::CzekamNaWsad);
}

TEST_F(Machines, TheFirstPotatoesAreRipeAtOnceAndTheNextOnesOnceAllAreTaken) {
    ChodowlaRoslin& farm = *play.Find("PotatoGreenhouse")->GetBelow<ChodowlaRoslin>();
    play.Run(3);
    ASSERT_EQ(farm.OutputPulki->IleMamTowaru(), 3);
    // Takes two of the three. The one that is left keeps new potatoes from growing, so the count
    // stays at one.
    for (int taken = 0; taken < 2; ++taken) farm.OutputPulki->PobieramZasobZPulki(nullptr, 1, true);
    play.Run(2);
    EXPECT_EQ(farm.OutputPulki->IleMamTowaru(), 1);
    farm.OutputPulki->PobieramZasobZPulki(nullptr, 1, true);
    // Halfway through the growing time the tray must still be empty: only the first crop is ripe
    // at once.
    play.Run(farm.CzasRosnieciaWSekundach / 2);
    EXPECT_EQ(farm.OutputPulki->IleMamTowaru(), 0);
    play.Run(farm.CzasRosnieciaWSekundach / 2 + 3);
    EXPECT_EQ(farm.OutputPulki->IleMamTowaru(), 3);
}

// What he left on the tray doesn't keep the next ones from growing while he is away.
TEST_F(Machines, ThreePotatoesAreRipeForWhoComesHome) {
    // Each round leaves its number of potatoes behind, and the next room shows what came of it:
    // the second round checks the three that were left, the room after the loop checks the one.
    // Exactly three are expected, so what was left is not added to the new crop.
    for (int left : {3, 1}) {
        Ref<Object> room = RoomBelow("Ship/PotatoGreenhouse");
        const Pulki& tray = *room->GetBelow<ChodowlaRoslin>()->OutputPulki;
        ASSERT_TRUE(play.RunUntil([&] { return tray.CzyMamTowar(); }, 20));
        EXPECT_EQ(tray.IleMamTowaru(), 3);
        while (tray.IleMamTowaru() > left) room->GetBelow<ChodowlaRoslin>()->OutputPulki->PobieramZasobZPulki(nullptr, 1, true);
        DestroyNow(room);
    }
    Ref<Object> room = RoomBelow("Ship/PotatoGreenhouse");
    play.Run(1.5f);
    EXPECT_EQ(room->GetBelow<ChodowlaRoslin>()->OutputPulki->IleMamTowaru(), 3);
}

// A load that was burning when the ship was left goes on, and what the battery holds stays.
TEST_F(Machines, UraniumBecomesEnergyThatFliesToTheBattery) {
    MaszynaElektrownia& plant = *play.Find("Generator")->GetBelow<MaszynaElektrownia>();
    // With no battery aboard the uranium stays unburnt. Once the battery room exists, the plant
    // closes and the piece lies on its inside shelf.
    plant.InputPulki->AddPrzedmiotOdrazu(1);
    play.Run(3);
    EXPECT_FALSE(plant.Zamkniety) << "its energy would have no place";
    BatteryRoom();
    play.Run(2.5f);
    EXPECT_TRUE(plant.Zamkniety);
    EXPECT_EQ(plant.InsidePulka->IleMamTowaru(), 1);
    MyFunction::Shared()->Player->SetPosition(plant.object->Position() + Vector3(-1.5f, 1.2f));
    play.Run(1);
    play.Picture("power-plant");
    // Switched off in the middle of burning, the plant must deliver nothing, and the load must
    // still be there to finish afterwards.
    plant.object->SetActive(false);
    play.Run(5);
    EXPECT_EQ(Bateria::instance->PoziomNaladowania, 0);
    plant.object->SetActive(true);
    play.Run(7);
    EXPECT_FALSE(plant.Zamkniety);
    // One piece of uranium gives one unit of energy, and the saved value has to follow the
    // battery's level.
    EXPECT_EQ(Bateria::instance->PoziomNaladowania, 1);
    EXPECT_EQ(Dane_Miejsca_Manager::instance->LoadFloat("Bateria"), 1);
}

TEST_F(Machines, AFullBatteryTakesNothingUntilSomeEnergyIsUsed) {
    Bateria& battery = BatteryRoom();
    // Only half a unit of room is left, so whatever the uranium brings beyond that is cut off at
    // the maximum. No time passes before the checks: the battery uses up the piece within the call
    // that adds it.
    battery.DodajEnergie(battery.MaxPoziomBateri - 0.5f);
    battery.InputPulki->AddPrzedmiotOdrazu(1);
    EXPECT_EQ(battery.PoziomNaladowania, battery.MaxPoziomBateri);
    EXPECT_EQ(battery.InputPulki->IleMamTowaru(), 0);
    EXPECT_FALSE(battery.InputPulki->CzyMogePrzyjacZasob(Zasoby::Uranium));
    battery.OdejmijEnergie(1);
    EXPECT_TRUE(battery.InputPulki->CzyMogePrzyjacZasob(Zasoby::Uranium));
    MyFunction::Shared()->Player->SetPosition(battery.object->Position() + Vector3(-1.5f, 1.2f));
    play.Run(1);
    play.Picture("battery");
}

// Each gadget is still the same one after a restart, and the one that is taken is the one that goes.
// One of the crew becomes the inventor, walks to the workbench and is needed there for the gadget to get done.
TEST_F(Machines, AnInventorMakesGadgetsOfNothingButTime) {
    const Ref<Object> room = play.Find("Generator");
    // Called a second time after the first bench is destroyed, to play the restart.
    const auto bench = [&] { return Copy(Templates::Find("Machines/Inventor"), room->Position() + Vector3(6, 0), {}, room)->Get<WynalazkiMaker>(); };
    // Raised before the bench exists, so an inventor is chosen while the whole crew is still
    // defending the ship, and he must not leave his post for it.
    Actions::AlarmBroncieStatku.Raise();
    Ref<WynalazkiMaker> workshop = bench();
    ASSERT_TRUE(play.RunUntil([&] { return !workshop->PracownikName.empty(); }, 3));
    for (const Ref<ObslugaZachowania>& one : ZalogaManager::instance->Zespamowani) EXPECT_TRUE(dynamic_cast<CrewStates::ObronaStatku*>(one->obecnyStan.get())) << "first they drive off the attackers";
    Actions::FinishObronaStatku.Raise();
    ASSERT_TRUE(play.RunUntil([&] { return workshop->Obecny(); }, 60)) << "he found his way";
    MyFunction::Shared()->Player->SetPosition(room->Position() + Vector3(3, 1.2f));
    LeaveThemThere();
    // Sets the time to fifteen seconds and keeps the same number for the wait, which allows two
    // seconds more.
    const auto each = static_cast<float>(workshop->CzasProdukcjiJednegoPrzedmiotuWSekundach = 15);
    ASSERT_TRUE(play.RunUntil([&] { return workshop->WyprodukowaneObiekty.size() == 1; }, each + 2));
    play.Run(1);
    play.Picture("inventor");
    workshop->SetObecny(false);   // called away: the next one waits for him
    // At one second a gadget, the four seconds below would be plenty for another one if the work
    // went on without him.
    workshop->CzasProdukcjiJednegoPrzedmiotuWSekundach = 1;
    Ref<BehaviourTree> mind;
    for (const Ref<ObslugaZachowania>& one : ZalogaManager::instance->Zespamowani) {
        // Pausing his mind keeps him from going back to the bench by himself. The inventor is
        // known by name only, so mind is set only if someone in the spawned crew bears that name,
        // and ResumeTree below relies on it.
        if (one->ZalogantDataLoaded->Name == workshop->PracownikName) (mind = one->BehaviorTreeSkr)->PauseTree();
    }
    play.Run(4);
    EXPECT_EQ(workshop->WyprodukowaneObiekty.size(), 1u);
    mind->ResumeTree();
    ASSERT_TRUE(play.RunUntil([&] { return workshop->WyprodukowaneObiekty.size() == 3; }, 20));
    play.Run(5);
    EXPECT_EQ(workshop->WyprodukowaneObiekty.size(), 3u) << "he rests until all are taken";

    std::vector<std::string> ids;
    // Copied out, because the list goes away with the workshop that is destroyed next.
    for (const auto& one : workshop->WyprodukowaneObiekty) ids.push_back(one.id);
    const std::string name = workshop->PracownikName;
    DestroyNow(workshop->object);
    workshop = bench();
    play.Run(0.5f);
    ASSERT_EQ(workshop->WyprodukowaneObiekty.size(), 3u);
    EXPECT_EQ(workshop->WyprodukowaneObiekty[2].id, ids[2]);
    EXPECT_EQ(workshop->PracownikName, name);
    // The bench must keep its inventor's name even while nobody who bears it is aboard.
    ZalogaManager::instance->UsunCalaZespZaloge();   // they are still in the lander, on their way home
    play.Run(2);
    EXPECT_EQ(workshop->PracownikName, name);
    ZalogaManager::instance->SpamujCalaZalge();
    // Index 0 each time, since a collected gadget leaves the list and the rest move up.
    for (int left = 3; left > 0; --left) workshop->WyprodukowaneObiekty[0].object->Get<ICollect>()->Collect(MyFunction::Shared()->Player);
    EXPECT_TRUE(play.RunUntil([&] { return workshop->StanProdukcji() == WynalazkiMaker::Stan::WProdukcji; }, 3));
}

TEST_F(Machines, GadgetsLieInTheWorkshopUntilTheyAreTaken) {
    MyFunction::Shared()->Player->SetPosition(play.Find("Generator")->Position() + Vector3(2, -28.8f));
    LeaveThemThere();
    Ref<Object> room = RoomBelow("Ship/ProdGadzetow");
    Ref<ProdukcjaGadzetow> workshop = room->GetBelow<ProdukcjaGadzetow>();
    auto deliver = [&] {
        // One piece on each shelf makes a full load, enough for one gadget.
        for (const Ref<Pulki>& shelf : workshop->Input_WsadZlozony->ListaPulkiInput) shelf->AddPrzedmiotOdrazu(1);
    };
    // Captures the workshop variable by reference, so after the room is rebuilt it reads the new
    // workshop's list.
    auto ids = [&] {
        std::vector<std::string> all;
        for (const auto& one : workshop->WyprodukowaneObiekty) all.push_back(one.id);
        return all;
    };
    for (int i = 0; i < 3; ++i) {
        deliver();
        play.Run(workshop->CzasProdukcjiJednegoPrzedmiotuWSekundach / 2);
        if (i == 1) play.Picture("workshop-works");
        play.Run(workshop->CzasProdukcjiJednegoPrzedmiotuWSekundach / 2 + 3);
    }
    play.Picture("workshop-full");
    std::vector<std::string> made = ids();
    ASSERT_EQ(made.size(), 3u);
    // A fourth load, while three gadgets already lie there: it has to stay whole on the shelves.
    deliver();
    play.Run(3);
    EXPECT_TRUE(workshop->Input_WsadZlozony->CzyPelnyWsad()) << "it waits until there is room";

    DestroyNow(room);
    workshop = RoomBelow("Ship/ProdGadzetow")->GetBelow<ProdukcjaGadzetow>();
    // Compares the order as well as the ids, as the next step takes a gadget by its index.
    EXPECT_EQ(ids(), made);
    workshop->WyprodukowaneObiekty[1].object->Get<ICollect>()->Collect(MyFunction::Shared()->Player);
    made.erase(made.begin() + 1);
    EXPECT_EQ(ids(), made);
    play.Run(3);
    // Nothing was delivered after the rebuild, so this production runs on the fourth load, which
    // must have outlasted the old room too.
    EXPECT_EQ(workshop->StanProdukcji(), ProdukcjaGadzetow::Stan::WProdukcji);
    EXPECT_TRUE(play.log.empty());
}

// Seeds that were found come out of the chest by themselves. Another kind is sown when the captain has taken the fruit.
TEST_F(Machines, ASeedBearsAFruitAndMakesRoomForTheNext) {
    ZasobyNaStatku& stock = *ZasobyNaStatku::instance;
    stock.DodajZasobDoSkrzyni(Zasoby::NasionaRosliny1, 1);
    stock.DodajZasobDoSkrzyni(Zasoby::NasionaRosliny3, 1);
    Ref<Object> room = RoomBelow("Ship/Grzadka");
    Ref<ChodowlaRoslinZNasion> bed = room->GetBelow<ChodowlaRoslinZNasion>();
    using Stan = ChodowlaRoslinZNasion::Stan;
    // Stan is the bed's own here and hides the fixture's alias.
    ASSERT_TRUE(play.RunUntil([&] { return bed->StanProdukcji() == Stan::WProdukcji; }, 20));
    play.Run(bed->CzasRosnieciaWSekundach / 2);
    // Which seed is sown first is left open. The index is 0 or 2, so 2 - first gives the other
    // one: 2 for 0, and 0 for 2.
    const int first = bed->KtoraRoslinaZasiana, other = 2 - first;   // the first box or the third
    // Two seeds went into the chest and one is in the ground, whichever kind it was.
    EXPECT_EQ(stock.IleTegoMamWZasobach(Zasoby::NasionaRosliny1) + stock.IleTegoMamWZasobach(Zasoby::NasionaRosliny3), 1);
    DestroyNow(room);
    room = RoomBelow("Ship/Grzadka");
    bed = room->GetBelow<ChodowlaRoslinZNasion>();
    Ref<Object> captain = MyFunction::Shared()->Player;
    captain->SetPosition(room->Position() + Vector3(1.4f, 1.2f));
    play.Run(2);
    play.Picture("bed-grows");
    // The limit covers little more than the second half of the growing time, so the new bed has to
    // go on from where the destroyed one stopped.
    ASSERT_TRUE(play.RunUntil([&] { return bed->StanProdukcji() == Stan::CzekamNaZbior; }, bed->CzasRosnieciaWSekundach / 2 + 3));
    play.Run(1);
    play.Picture("bed-ripe");
    EXPECT_EQ(bed->OutputPulki->IleMamTowaru(), 1);
    EXPECT_EQ(bed->OutputPulki->CoPrzyjmujeNaPulke, first == 0 ? Zasoby::SpaceOwoc1 : Zasoby::SpaceOwoc3);
    // Of the four plants just the one that was sown may be visible.
    for (int i = 0; i < 4; ++i) EXPECT_EQ(bed->ListaRoslin[static_cast<size_t>(i)]->Active(), i == first) << i;
    // Moves him along the bed to where he takes the fruit; with the tray empty, the seed that is
    // left gets sown.
    captain->SetPosition(room->Position() + Vector3(4.6f, 1.2f));
    ASSERT_TRUE(play.RunUntil([&] { return bed->StanProdukcji() == Stan::WProdukcji; }, 10));
    EXPECT_EQ(bed->KtoraRoslinaZasiana, other);
    EXPECT_TRUE(play.log.empty());
}
