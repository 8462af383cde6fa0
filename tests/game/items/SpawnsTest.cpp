/*
 * Tests what MyFunction, shared by the whole game, puts into the world or onto the screen: pieces
 * of a blasted wall, icons, and a key that flies to the hero; the numbers over the captain and
 * breaking glass are tested beside it. Some tests build bare objects by hand, others begin a real
 * game. Many effects take time, so the tests run the clock between checks and look at both the way
 * and the end. Pieces and numbers are used again, which is why they have to be switched off or
 * returned in time.
 */
#include <gtest/gtest.h>

#include "engine/camera/CameraRig.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/Life.h"
#include "game/combat/guns/PickUp_Weapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/common/MyFunction.h"
#include "game/common/Values.h"
#include "game/effects/MyPartikle.h"
#include "game/hud/bars/HealthBar.h"
#include "game/items/loot/PickUps.h"
#include "game/scenery/breaking/Szyba.h"
#include "game/ship/plants/RoomPlantGrowth.h"
#include "game/ship/hazards/RoomHazards.h"
#include "tests/support/Way.h"

namespace {

// Adds up the damage it is given and remembers the last kind. It doesn't die: after 1000 damage
// HitPoints is -990 and the sum can still be read.
class Fragile : public Component, public ITakeDamage {
public:
    int ID() const override { return 0; }
    int HitPoints() const override { return 10 - taken; }
    void TakeDamage(DamageInfo& damageInfo) override {
        taken += damageInfo.Damage;
        type = damageInfo.DamageTypeT;
    }
    int taken = 0;
    DamageType type = DamageType::Pocisk;
};

// The Ref may be dropped, as is done with the second box of the blast test: the scene keeps the
// object.
Ref<Object> BackgroundBox(Vector3 at) {
    Ref<Object> box = Object::Create("Background");
    box->layer = 8;
    box->SetPosition(at);
    box->Add<BoxCollider>();
    return box;
}

}
DESCRIBE(Fragile)

TEST(Blackboard, ABlastDestroysTheBackgroundAndLeavesPiecesOfPlainWalls) {
    Play play;
    Ref<MyFunction> board = MyFunction::Shared();
    Ref<Fragile> fragile = BackgroundBox({0, 0, 0})->Add<Fragile>();
    BackgroundBox({0.2f, 0, 0});
    // At (5, 5) the blast is out of reach and does nothing. At (0.1, 0.1) it reaches both boxes:
    // the fragile one takes 1000, and the plain one leaves a piece.
    board->RozwalTlo(fragile->object, {5, 5, 0}, true);
    EXPECT_EQ(fragile->taken, 0);
    board->RozwalTlo(fragile->object, {0.1f, 0.1f, 0}, true);
    EXPECT_EQ(fragile->taken, 1000);
    EXPECT_EQ(fragile->type, DamageType::Rozerwanie);
    EXPECT_EQ(Pools::Get("P").Count(board->SkrawekSciany), 1);
    EXPECT_EQ(Pools::Get("P").Count(board->SkrawekSVG), 1);
    play.Run(8);
    EXPECT_EQ(Pools::Get("P").Count(board->SkrawekSciany), 0);
}

TEST(Blackboard, IconsFillTheirParentWithoutBeingStretched) {
    Play play;
    Object::Create("Particles")->Add<MyPartikle>();
    struct Case {
        Vector2 icon, parent, fitted;
    };
    Ref<Canvas> canvas = Object::Create("Canvas")->Add<Canvas>();
    // The smaller of the two ratios decides, so the shape is kept. For 100 x 50 in 200 x 60 these
    // are 2 and 1.2, which gives 120 x 60; for 50 x 100 in the same cell 4 and 0.6, which gives 30
    // x 60.
    for (Case c : {Case{{100, 50}, {200, 60}, {120, 60}}, Case{{100, 50}, {200, 200}, {200, 100}}, Case{{50, 100}, {200, 60}, {30, 60}}}) {
        Ref<RectTransform> cell = RectTransform::Create("Cell", canvas->object), icon = RectTransform::Create("Icon", cell->object);
        cell->SetSize(c.parent);
        icon->SetSize(c.icon);
        icon->SetAnchoredPosition({7, 7});
        MyFunction::UpdateIconSizeAndPoz(icon);
        // Hidden until it has been fitted, so that nobody sees it at the wrong size or place.
        EXPECT_FALSE(icon->object->Active());
        play.Run(0.1f);
        EXPECT_TRUE(icon->object->Active());
        EXPECT_LT(Distance(icon->Size(), c.fitted), 0.01f);
        EXPECT_EQ(icon->AnchoredPosition(), Vector2());
    }
}

TEST(Blackboard, ARoomShownAsAnIconNeitherBurnsNorGrows) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    size_t rooms = RoomHazards::ActiveRooms().size();
    Ref<Object> icon = MyFunction::PrzygotujIkonke(MyFunction::CzyWObiekcieJestTagZIkonka(play.Find("KomoraRozkwitu")));
    play.Run(0.5f);
    EXPECT_EQ(RoomHazards::ActiveRooms().size(), rooms);
    EXPECT_FALSE(icon->GetBelow<RoomPlantGrowth>(true));
    // The message is built when the check fails, so log[0] isn't read from an empty log.
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

TEST(Blackboard, AWeaponThatLiesAboutIsItsOwnIcon) {
    Play play;
    Ref<Object> lying = Copy(Templates::Find("Props/WeaponPickUp"));
    Ref<WeaponObject> launcher = Assets::Find<WeaponObject>("Weapons/Launcher");
    // Set after copying, so the icon has to follow the weapon that lies there and not the one in
    // the template.
    lying->Get<PickUp_Weapon>()->WeponObj = launcher;
    Ref<Object> icon = MyFunction::CzyWObiekcieJestTagZIkonka(lying);
    ASSERT_TRUE(icon);
    EXPECT_EQ(icon->Get<SpriteRenderer>()->sprite, launcher->IconGun);
}

TEST(Blackboard, AKeyFliesToTheHeroAndLiesThere) {
    Play play;
    Ref<Object> view = Object::Create("Main Camera");
    view->tag = "MainCamera";
    view->Add<Camera>();
    view->Add<CameraRig>();
    Ref<MyFunction> board = MyFunction::Shared();
    board->PlayerPoz->position = {6, 2, 0};
    board->SpamKey({0, 0, 0}, true);
    Ref<Object> key = play.FindA<CircleCollider>()->object;
    play.Run(0.3f);
    // Halfway it is above the hero's height of 2, so it flies in an arc. As a trigger it passes
    // through things; on landing it becomes solid.
    EXPECT_GT(key->Position().y, 2);
    EXPECT_TRUE(key->Get<Collider>()->Trigger());
    play.Run(0.32f);
    EXPECT_NEAR(key->Position().x, 6, 0.7f);
    EXPECT_NEAR(key->Position().y, 2, 0.3f);
    EXPECT_FALSE(key->Get<Collider>()->Trigger());
}

TEST(Blackboard, NumbersTellWhatTheCaptainLostAndGained) {
    Play play;
    ASSERT_TRUE(BeginOnAPlanet(play));
    Ref<Object> captain = MyFunction::Shared()->Player;
    const Life& life = *captain->Get<Life>();
    const int before = life.LifeT;
    captain->Get<DeathEffectManager>()->TestHurt();
    const int hurt = life.LifeT;
    play.Run(0.3f);
    Ref<HitPoints> number = play.FindA<HitPoints>();
    ASSERT_TRUE(number);
    EXPECT_LT(hurt, before);
    // A loss carries its minus sign: from 20 to 17 it reads "-3". A gain of 3 is a plain "3".
    EXPECT_EQ(number->TextM->Text(), std::to_string(hurt - before));
    play.Picture("hit-points");
    play.Run(0.6f);
    EXPECT_FALSE(number->object->Active());
    Copy(Templates::Find("Props/Heart"), captain->Position())->Get<PickUp_Life>()->Collect(captain);
    play.Run(0.3f);
    // The same object must show the second number, so it has to be switched off after the first
    // and taken again.
    EXPECT_TRUE(number->object->Active());
    EXPECT_EQ(number->TextM->Text(), std::to_string(life.LifeT - hurt));
    play.Picture("hit-points-healed");
}

TEST(Glass, BreaksAtATouchAndAgainWithEveryHit) {
    Play play;
    Ref<Object> pane = Object::Create("Pane"), stone = Object::Create("Stone");
    // Kept off while its fields are filled, so that the glass doesn't start without them.
    pane->SetActive(false);
    Ref<Szyba> glass = pane->Add<Szyba>();
    glass->MyFunctionSkr = MyFunction::Shared();
    glass->MyKol = pane->Add<BoxCollider>();
    glass->MyKol->SetTrigger(true);
    glass->ZCzymKoliduje = LayerMask(1 << 10);
    glass->SpamujSkrawwekSVG = true;
    for (int i = 0; i < 3; ++i) glass->SpamPoz.push_back(Object::Create("Point", pane));
    pane->SetActive(true);
    stone->layer = 10;
    stone->Add<CircleCollider>();
    stone->Add<Body>()->SetKind(BodyKind::Kinematic);
    stone->SetPosition({0.5f, 0, 0});
    play.Run(0.1f);
    EXPECT_FALSE(glass->MyKol->Enabled());
    // Two pieces for each of the three points. A later hit adds six more, although the collider is
    // off by then.
    EXPECT_EQ(glass->ZespSrkawki.size(), 6u);
    DamageInfo hit(stone, 1, 0, DamageType::Pocisk);
    glass->TakeDamage(hit);
    EXPECT_EQ(glass->ZespSrkawki.size(), 12u);
    // The stone is moved away first, or it would break the pane again as soon as that is whole.
    stone->SetPosition({9, 0, 0});
    pane->SetActive(false);
    pane->SetActive(true);
    EXPECT_TRUE(glass->MyKol->Enabled());
}
