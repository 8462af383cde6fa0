#include <gtest/gtest.h>

#include "engine/scene/ObjectFile.h"
#include "engine/time/Time.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/ship/machines/Bateria.h"
#include "game/ship/machines/ChodowlaRoslin.h"
#include "game/ship/machines/MaszynaElektrownia.h"
#include "game/ship/machines/MaszynaPrzetwarzajaca.h"
#include "game/ship/stores/Pulki.h"
#include "tests/support/Way.h"

namespace {

class Machines : public testing::Test {
protected:
    using Stan = MaszynaPrzetwarzajaca::Stan;
    Play play;
    void SetUp() override {
        Time::SetUtcMicroseconds(Time::UtcMicroseconds());   // the calendar goes with the game from now on
        ASSERT_TRUE(BeginAboard(play));
    }
    MaszynaPrzetwarzajaca& machine(const std::string& room) { return *play.Find(room)->GetBelow<MaszynaPrzetwarzajaca>(); }
    Bateria& BatteryRoom() {
        Ref<Object> room = Copy(Templates::Find("Ship/Bateria"));
        room->SetPosition(play.Find("Generator")->Position() + Vector3(0, -30));
        play.Run(0.1f);
        return *Bateria::instance;
    }
};

}

TEST_F(Machines, ThreePotatoesBecomeFuelAndTheBoilerWaitsForRoomOnItsTray) {
    MaszynaPrzetwarzajaca& boiler = machine("BoilRoom");
    Pulki &intake = *boiler.InputPulki, &tray = *boiler.OutputPulki;
    intake.AddPrzedmiotOdrazu(2);
    play.Run(3);
    EXPECT_EQ(boiler.WJakimStanie(), Stan::CzekamNaWsad);
    EXPECT_EQ(boiler.IlePotrzebujeT(), 1);
    tray.AddPrzedmiotOdrazu(3);
    intake.AddPrzedmiotOdrazu(1);
    play.Run(3);
    EXPECT_EQ(boiler.WJakimStanie(), Stan::PobieramToCoWeWsadzie);
    EXPECT_EQ(intake.IleMamTowaru(), 3);
    tray.UsunPierwszyObiekt();
    play.Run(3);
    EXPECT_EQ(boiler.WJakimStanie(), Stan::Przetwarzam);
    EXPECT_EQ(intake.IleMamTowaru(), 0);
    EXPECT_FALSE(intake.CzyMogePrzyjacZasob(Zasoby::Potato));
    play.Run(boiler.IleSekundTrwaPrzetwarzanie / 2);
    MyFunction::Shared()->Player->SetPosition(boiler.object->Position() + Vector3(-0.5f, 1.2f));
    play.Run(1);
    play.Picture("machine-works");
    play.Run(boiler.IleSekundTrwaPrzetwarzanie / 2 + 2);
    EXPECT_EQ(tray.IleMamTowaru(), 3);
    EXPECT_TRUE(intake.CzyMogePrzyjacZasob(Zasoby::Potato));
}

// As when the map opens and closes again, at any moment.
TEST_F(Machines, AMachineThatWasSwitchedOffGoesOnAndLosesNothing) {
    MaszynaPrzetwarzajaca& pot = machine("Kuchnia");
    pot.InputPulki->AddPrzedmiotOdrazu(6);
    for (int moment = 0; moment < 40; ++moment) {
        play.Run(0.9f);
        pot.object->SetActive(false);
        play.Run(0.1f);
        pot.object->SetActive(true);
    }
    play.Run(30);
    EXPECT_EQ(pot.OutputPulki->IleMamTowaru(), 4);
    EXPECT_EQ(pot.InputPulki->IleMamTowaru(), 0);
    EXPECT_EQ(pot.WJakimStanie(), Stan::CzekamNaWsad);
}

TEST_F(Machines, TheFirstPotatoesAreRipeAtOnceAndTheNextOnesOnceAllAreTaken) {
    ChodowlaRoslin& farm = *play.Find("PotatoGreenhouse")->GetBelow<ChodowlaRoslin>();
    play.Run(3);
    ASSERT_EQ(farm.OutputPulki->IleMamTowaru(), 3);
    for (int taken = 0; taken < 2; ++taken) farm.OutputPulki->PobieramZasobZPulki(nullptr, 1, true);
    play.Run(2);
    EXPECT_EQ(farm.OutputPulki->IleMamTowaru(), 1);
    farm.OutputPulki->PobieramZasobZPulki(nullptr, 1, true);
    play.Run(farm.CzasRosnieciaWSekundach / 2);
    EXPECT_EQ(farm.OutputPulki->IleMamTowaru(), 0);
    play.Run(farm.CzasRosnieciaWSekundach / 2 + 3);
    EXPECT_EQ(farm.OutputPulki->IleMamTowaru(), 3);
}

// A load that was burning when the ship was left goes on, and what the battery holds stays.
TEST_F(Machines, UraniumBecomesEnergyThatFliesToTheBattery) {
    MaszynaElektrownia& plant = *play.Find("Generator")->GetBelow<MaszynaElektrownia>();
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
    plant.object->SetActive(false);
    play.Run(5);
    EXPECT_EQ(Bateria::instance->PoziomNaladowania, 0);
    plant.object->SetActive(true);
    play.Run(7);
    EXPECT_FALSE(plant.Zamkniety);
    EXPECT_EQ(Bateria::instance->PoziomNaladowania, 1);
    EXPECT_EQ(Dane_Miejsca_Manager::instance->LoadFloat("Bateria"), 1);
}

TEST_F(Machines, AFullBatteryTakesNothingUntilSomeEnergyIsUsed) {
    Bateria& battery = BatteryRoom();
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
