/*
 * Checks the bubbles that show which resources are needed, in a small scene built by code. The
 * fixture makes a main camera and a manager that gets its bubble prefab from a template. One test
 * asks the manager for bubbles directly, the other goes through a shelf's trigger; both then read
 * the manager's list of spawned icons. Time passes only where a test runs play, so list checks
 * made right after a call see its immediate effect.
 */
#include <gtest/gtest.h>

#include "engine/physics/Contact.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "game/hud/counters/ManagerPotrzebuje.h"
#include "game/ship/stores/Pulki.h"
#include "tests/support/Play.h"

namespace {

class Needs : public testing::Test {
protected:
    Play play;
    // Members initialize in declaration order, so play exists before this object is created, and
    // both exist before the constructor body sets the prefab.
    Ref<ManagerPotrzebuje> manager = Object::Create("needs")->Add<ManagerPotrzebuje>();

    Needs() {
        Ref<Object> eye = Object::Create("Camera");
        eye->tag = "MainCamera";
        eye->SetPosition({0, 1, -6});
        eye->Add<Camera>();
        manager->PrefabIkoPotrzebuje = Templates::Find("Hud/Need");
    }
};

}

TEST_F(Needs, AlternativesStandInARowForASecond) {
    manager->PokazAlternatywy({Zasoby::Ruda, Zasoby::Ruda, Zasoby::Gems}, {0, 0});
    manager->PokazCoPotrzebuje(Zasoby::Water, {0, 0});   // there is one already
    manager->PokazCoPotrzebuje(Zasoby::Fuel, {2.6f, 0});
    // Three requests leave two bubbles: the second shares the first one's position and adds
    // nothing, while the one at 2.6 gets its own.
    ASSERT_EQ(manager->ZespamowaneIkonki.size(), 2u);
    Ref<Iko_Potrzebuje> row = manager->ZespamowaneIkonki[0]->Get<Iko_Potrzebuje>();
    // Ruda was passed twice but is kept once, in first-seen order.
    EXPECT_EQ(row->typyIkon, (std::vector<Zasoby::ItemType>{Zasoby::Ruda, Zasoby::Gems}));
    Ref<Object> body = row->SpriteRenderer->object->Parent();
    // The centre comes from the template because the live icon has been shifted left to make room
    // for the alternative.
    const float middle = Templates::Find("Hud/Need")->FindChild("Body/Icon")->LocalPosition().x, left = row->SpriteRenderer->object->LocalPosition().x;
    float right = body->FindChild("AlternatywnyZasob")->LocalPosition().x;
    EXPECT_NEAR((left + right) / 2, middle, 0.01f);
    EXPECT_NEAR(body->FindChild("Lub")->LocalPosition().x, middle, 0.01f);
    play.Run(0.5f);
    play.Picture("needs");
    // Together with the half second above, 1.5 seconds have passed, by which time both bubbles
    // must have left the list.
    play.Run(1);
    EXPECT_TRUE(manager->ZespamowaneIkonki.empty());

    manager->PokazCoPotrzebuje(Zasoby::Gems, {0, 0});    // the same bubble, back to one icon
    play.Run(0.3f);
    // The row is fetched again because the earlier bubble has left the list; at() throws if no new
    // one appeared.
    row = manager->ZespamowaneIkonki.at(0)->Get<Iko_Potrzebuje>();
    EXPECT_NEAR(row->SpriteRenderer->object->LocalPosition().x, middle, 0.001f);
    EXPECT_GT(row->SpriteRenderer->object->WorldScale().x, 0.5f);
    EXPECT_TRUE(play.log.empty());
}

TEST_F(Needs, ShelvesTellTheHeroWhatTheyTakeUnlessTheyAreLocked) {
    Ref<PokazCzegoPolkaPotrzbuje> area = Object::Create("shelf")->Add<PokazCzegoPolkaPotrzbuje>();
    area->Polka = area->object->Add<Pulki>();
    area->Polka->CoPrzyjmujeNaPulke = Zasoby::Wood;
    area->Polka->DodatkoweAkceptowaneTypy = {Zasoby::Wood, Zasoby::Ruda};
    Contact contact;
    contact.object = Object::Create("somebody");
    area->OnTriggerBegin(contact);
    EXPECT_TRUE(manager->ZespamowaneIkonki.empty());
    // The same contact is reused, so only the tag and then the lock differ between the three
    // attempts.
    contact.object->tag = "Player";
    area->Polka->Zablokowany = true;
    area->OnTriggerBegin(contact);
    EXPECT_TRUE(manager->ZespamowaneIkonki.empty());
    area->Polka->Zablokowany = false;
    area->OnTriggerBegin(contact);
    ASSERT_EQ(manager->ZespamowaneIkonki.size(), 1u);
    // Wood is both the main type and an extra one, yet it is listed once, ahead of Ruda.
    EXPECT_EQ(manager->ZespamowaneIkonki[0]->Get<Iko_Potrzebuje>()->typyIkon, (std::vector<Zasoby::ItemType>{Zasoby::Wood, Zasoby::Ruda}));
}
