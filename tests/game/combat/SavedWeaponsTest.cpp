/*
 * Loads guns from saved data into a BiblioBroni, writes them back and compares both sides as text.
 * Saved fills the store first and wakes the loader last, so the guns are in place when a test
 * begins. Owned reads what he holds, while Written saves and then reads the store, both in the
 * same form. The last test does the same for the other loader, which starts from his equipment and
 * keeps the amounts under keys of their own.
 */
#include <gtest/gtest.h>

#include "game/combat/guns/BiblBroniLoaderVer2.h"
#include "game/combat/guns/BilbBroniLoader.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/save/DataCr.h"
#include "game/save/records/CharacterEquipData.h"
#include "tests/support/Play.h"

namespace {

struct Saved : Play {
    Ref<DataCr> store = Object::Create("Data")->Add<DataCr>();
    Ref<BiblioBroni> mine = new BiblioBroni;
    Ref<BiblBroniLoaderVer2> loader;

    explicit Saved(std::vector<WeaponComoser> guns) {
        Frame();
        Shared<InventoryData>& inventory = DataCr::instance->InstDataKlas->Inventory;
        inventory = New;
        inventory->Guns = New;
        for (const WeaponComoser& gun : guns) inventory->Guns->push_back(gun);
        Ref<Object> captain = Object::Create("Captain");
        // The loader starts its work on waking, so it needs its list of weapons and the place to
        // put them beforehand.
        captain->SetActive(false);
        loader = captain->Add<BiblBroniLoaderVer2>();
        loader->AllBilibWeapons = Assets::Find<BiblioBroni>("Weapons/All");
        loader->MyBilbBroni = mine;
        captain->SetActive(true);
    }
    std::string Owned() const {
        std::string text;
        for (const WeaponClass& one : mine->WeaponsInf) text += one.JakaBron->weaponName + " " + std::to_string(one.Ile) + ", ";
        return text;
    }
    std::string Written() {
        // Saves before it reads, so calling this changes the store.
        loader->SaveStanBroni();
        std::string text;
        for (const WeaponComoser& one : *DataCr::instance->InstDataKlas->Inventory->Guns) text += one.Name + " " + std::to_string(one.Ile) + ", ";
        return text;
    }
};

}

TEST(SavedWeapons, ComeBackInTheirOrder) {
    Saved play({{"Pistol", 0}, {"Launcher", 3}, {"Rifle", 12}});
    EXPECT_EQ(play.Owned(), "Pistol 0, Launcher 3, Rifle 12, ");
    EXPECT_EQ(play.Written(), play.Owned());
}

TEST(SavedWeapons, BrokenListsLeaveHimArmedAndLoseNothing) {
    struct Case {
        std::vector<WeaponComoser> saved;
        const char *owned, *written;
    };
    // A missing Pistol is added, and it stands first wherever it was saved. Doubles are summed, 5
    // + 4 = 9; -20 becomes 0; two Launcher entries of 2000000000 exceed what an int holds and end
    // at 9999. An unknown name is not owned but is written back at the end with its 7, while an
    // entry without a name is dropped.
    const Case cases[] = {
        {{}, "Pistol 0, ", "Pistol 0, "},
        {{{"Rifle", 5}}, "Pistol 0, Rifle 5, ", "Pistol 0, Rifle 5, "},
        {{{"Rifle", 5}, {"Pistol", 0}, {"Rifle", 4}}, "Pistol 0, Rifle 9, ", "Pistol 0, Rifle 9, "},
        {{{"Pistol", 0}, {"Of another version", 7}, {"", 3}, {"Rifle", -20}, {"Launcher", 2000000000}, {"Launcher", 2000000000}},
         "Pistol 0, Rifle 0, Launcher 9999, ", "Pistol 0, Rifle 0, Launcher 9999, Of another version 7, "},
    };
    for (const Case& c : cases) {
        Saved play(c.saved);
        EXPECT_EQ(play.Owned(), c.owned);
        EXPECT_EQ(play.Written(), c.written);
    }
}

TEST(SavedWeapons, OfTheEquipmentAreTheTwoHeWears) {
    Saved play({});
    DataCr::instance->InstDataKlas->CharacterEquipData = New;
    DataCr::instance->InstDataKlas->CharacterEquipData->EqipDataItemsList->push_back({"Rifle", TypEkwipunku::BronExtra});
    // The amount is kept apart from the equipment, under the weapon's name with this ending.
    DataCr::instance->SaveInt("Rifle_IloscKtoraPosiadam", 30);
    Ref<Object> captain = Object::Create("Another");
    captain->SetActive(false);
    Ref<BilbBroniLoader> loader = captain->Add<BilbBroniLoader>();
    // Both loaders share this list, and the first has already put a Pistol in it.
    loader->MyBilbBroni = play.mine;
    captain->SetActive(true);
    EXPECT_EQ(play.Owned(), "Pistol 0, Rifle 30, ");
    // Index 1 is the Rifle, as the Pistol leads the list. Loading after the save must replace what
    // is there: 18 has to stay 18, with no second Rifle beside it.
    play.mine->WeaponsInf[1].Ile = 18;
    loader->SaveStanBroni();
    loader->LoadWeapons();
    EXPECT_EQ(play.Owned(), "Pistol 0, Rifle 18, ");
}
