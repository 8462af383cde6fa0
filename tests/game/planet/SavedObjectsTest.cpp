/*
 * Places, saves, restores and removes objects through the registry of saved objects, and checks
 * two lookups beside it: templates by name, and the grid that keeps buildings apart. The fixture
 * makes one template, a hangar with a Reader inside, and an empty registry. The first three tests
 * place copies of it and ask the registry or the Reader what name they got. That name holds the
 * template and the position, so it also decides what counts as the same object.
 */
#include <gtest/gtest.h>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/object/Record.h"
#include "game/planet/grid/GridData.h"
#include "game/planet/building/SO_BazaPrefabow.h"
#include "game/save/OB_ObiektyZespamowane.h"
#include "game/save/ObiektZapisywalny.h"
#include "game/save/records/PlanetCell.h"
#include "tests/support/Play.h"

// Reads its name while it wakes, as machines do that look up what they kept.
class Reader : public Component {
public:
    std::string nameOnWaking;
    void OnCreate() { nameOnWaking = object->GetAbove<IGetName>()->Name(); }
};
DESCRIBE(Reader, nameOnWaking)

struct SavedObjects : testing::Test {
    // Stands before the objects, so that it exists when they are made and goes after them.
    Play play;
    Ref<Object> hangar = Object::Create("Hangar");
    Ref<OB_ObiektyZespamowane> registry = new OB_ObiektyZespamowane;

    SavedObjects() {
        hangar->MarkTemplate();
        hangar->Add<ObiektZapisywalny>()->NazwaPrefabu = "Hangar";
        // The Reader sits in a child, so the name has to be there on the parent before the child
        // wakes.
        Object::Create("Inside", hangar)->Add<Reader>();
    }
    ~SavedObjects() override { Discard(registry); }
};

TEST_F(SavedObjects, HaveTheirNameBeforeTheyWakeAndKeepIt) {
    // The z of -0.001 rounds to nothing and must read 0.00, not -0.00.
    Ref<Object> placed = registry->Place(hangar, "Hangar", {1.5f, -2, -0.001f});
    const std::string name = "Hangar(1.50, -2.00, 0.00)";
    EXPECT_EQ(placed->GetBelow<Reader>()->nameOnWaking, name);
    placed->SetPosition({7, 7});
    placed->SetActive(false);
    placed->SetActive(true);
    EXPECT_EQ(placed->Get<ObiektZapisywalny>()->Name(), name);

    // Neither is one that nobody registered without a name.
    EXPECT_EQ(Copy(hangar, {3, 4}, {})->GetBelow<Reader>()->nameOnWaking, "Hangar(3.00, 4.00, 0.00)");
}

TEST_F(SavedObjects, ComeBackAsTheyWereSaved) {
    registry->Place(hangar, "Hangar", {1.5f, 2}, Quaternion::AroundZ(90));
    // 1.501 is written as 1.50 too, so the name is taken already and nothing is placed.
    EXPECT_FALSE(registry->Place(hangar, "Hangar", {1.501f, 2}));   // on the same spot
    EXPECT_TRUE(play.LogHas("Taki obiekt juz istnieje: Hangar(1.50, 2.00, 0.00)"));
    registry->Place(hangar, "Hangar", {5, 2});
    EXPECT_EQ(registry->IleTakichJest("Hangar"), 2);

    std::string saved = ToJson(*registry->ComposeObiekty[0]);
    // No position is written as a field; still the restored one wakes with the old coordinates in
    // its name.
    EXPECT_EQ(saved.find("\"Position\""), std::string::npos);
    // Emptied first, so that what the registry finds at the end is the restored object and not the
    // old entry.
    registry->ClearAllSO();
    Shared<ComposeObiekt> record = FromJson<ComposeObiekt>(saved);
    record->SetScale({2, 2, 2});
    Ref<Object> back = registry->Restore(*record, hangar);
    EXPECT_EQ(back->GetBelow<Reader>()->nameOnWaking, "Hangar(1.50, 2.00, 0.00)");
    EXPECT_NEAR(back->Angle(), 90, 0.01f);
    EXPECT_EQ(back->LocalScale().x, 2);
    EXPECT_EQ(registry->GetObiektByPrefabName("Hangar"), back);
    registry->UsunWszystkieZespamowaneObiekty();
    play.Frame();
    EXPECT_FALSE(back);
}

TEST_F(SavedObjects, LeaveTheRegistryWhenTheyAreGoneForGood) {
    Ref<ObiektZapisywalny> first = registry->Place(hangar, "Hangar", {1, 2})->Get<ObiektZapisywalny>();
    registry->Place(hangar, "Hangar", {5, 2});
    first->UsunMnieZBazyDanych();
    EXPECT_FALSE(registry->SprawdzCZyJuzTakiJest(first->Name()));
    EXPECT_EQ(registry->ComposeObiekty->size(), 1u);
}

TEST_F(SavedObjects, TemplatesAreFoundByTheNamesOfSavedGames) {
    Ref<SO_BazaPrefabow> known = new SO_BazaPrefabow;
    Ref<Object> shed = Object::Create("Shed");
    // "Hangar" is no key here and "Shed" has an empty entry; both are found by the name of the
    // object itself, the shed under the key "Hut".
    known->Prefabs = {{"Garage", hangar}, {"Shed", nullptr}, {"Hut", shed}};
    for (auto [name, expected] : {std::pair{"Garage", hangar}, {"Hangar", hangar}, {"Shed", shed}, {"Hut", shed}, {"", Ref<Object>()}}) {
        Ref<Object> found;
        EXPECT_EQ(known->TryGetPrefab(name, found), static_cast<bool>(expected)) << name;
        EXPECT_EQ(found, expected) << name;
    }
    EXPECT_FALSE(known->GetPrefab("Palace"));
    EXPECT_TRUE(play.LogHas("Nie znaleziono prefabu o nazwie: Palace"));
    Discard(known);
}

TEST(GridData, KeepsThingsApart) {
    Ref<GridData> grid = new GridData;
    // Takes up x and y from 3 to 4, so {4, 4} is occupied, {5, 3} is free, and z = 1 is a layer of
    // its own.
    grid->AddObjectAt({3, 3}, {2, 2}, 1, 7, nullptr);
    EXPECT_FALSE(grid->CanPlaceObjecetAt({4, 4}, {1, 1}));
    EXPECT_TRUE(grid->CanPlaceObjecetAt({5, 3}, {1, 1}));
    EXPECT_TRUE(grid->CanPlaceObjecetAt({4, 4, 1}, {1, 1}));
    // Would cover 2 to 3 and so meets the other one at {3, 3}.
    EXPECT_THROW(grid->AddObjectAt({2, 2}, {2, 2}, 1, 8, nullptr), std::runtime_error);
    EXPECT_EQ(grid->GetRepresentationIndex({4, 4}), 7);
    grid->placements->emplace_back(Cell(9, 9), PlacmentData({{9, 9}}, 0, 5, nullptr));   // planets append by themselves
    EXPECT_EQ(grid->GetRepresentationIndex({9, 9}), 5);
    grid->RemoveObjectAt({4, 4});
    EXPECT_EQ(grid->GetRepresentationIndex({4, 4}), 7) << "nothing begins there";
    grid->RemoveObjectAt({3, 3});
    EXPECT_TRUE(grid->CanPlaceObjecetAt({3, 3}, {2, 2}));
    Discard(grid);
}
