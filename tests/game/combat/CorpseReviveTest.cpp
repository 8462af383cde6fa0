/*
 * Follows the fallen from death to revival or departure, and checks how their corpses look and
 * lie. Aboard, a corpse is filed under the name of the crew member in MyShipPage, and the same
 * name leads to his revival through ZalogaManager; on a planet the lander takes the corpse along.
 * The tests of play begin a game aboard or on a planet, cause a death and let time run before they
 * look, since the game answers over several frames. The last two need no game, only a corpse and a
 * block to lie on or drift beside.
 */
#include <gtest/gtest.h>

#include "engine/animation/Skeleton.h"
#include "engine/language/Language.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/SkeletonRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "game/captain/lander/MiniStatek_Obsluga.h"
#include "game/captain/lander/Statek.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/ZwlokiAnim.h"
#include "game/common/Actions.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/interaction/InteractionController.h"
#include "game/save/records/ZalogantData.h"
#include "game/ship/hub/MyShipPage.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "tests/support/Way.h"

// Who falls aboard lies there until the captain comes with a life shot.
TEST(Corpses, OfTheCrewCanBeRevivedWhereTheyFell) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(1);
    Ref<ObslugaZachowania> member = play.FindA<ObslugaZachowania>();
    ASSERT_TRUE(member);
    Shared<ZalogantData> data = member->ZalogantDataLoaded;
    std::string name = data->Name.value_or("");
    Ref<Object> fallen = Pools::Get("P").Take(Templates::Find("Characters/CaptainCorpse"), member->object->Position() + Vector3(0, 0.5f));
    // The death is staged by hand: the health in his record goes to zero before the event is
    // raised with the corpse and the name, and whoever listens has to file the one under the
    // other.
    data->Zdrowie = 0;
    Actions::PomocnikIsDead.Raise(fallen, name);
    play.Run(1);
    ASSERT_TRUE(MyShipPage::instance->ZwlokiZabitychPomocnikow.contains(name));
    Ref<Object> corpse = MyShipPage::instance->ZwlokiZabitychPomocnikow[name];
    ASSERT_TRUE(corpse && corpse->Active());
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::LifeShot, 1);
    // The captain is only put near the corpse. The interaction controller has to pick it by itself
    // before the click means anything.
    MyFunction::Shared()->Player->Get<Body>()->SetPosition(corpse->Position().XY() + Vector2(0.8f, 0.5f));
    const Ref<InteractionController>& hands = InteractionController::instance;
    EXPECT_TRUE(play.RunUntil([&] { return hands->WybranyObiekt == corpse; }, 3));
    play.Picture("corpse");
    // The place is noted before the click, because the corpse may be gone once he is revived.
    Vector3 fell = corpse->Position();
    hands->OnClick();
    play.Run(0.3f);
    EXPECT_FALSE(ZalogaManager::CanReviveCrew(name));
    EXPECT_FALSE(MyShipPage::instance->ZwlokiZabitychPomocnikow.contains(name));
    EXPECT_FALSE(hands->WybranyObiekt == corpse);
    EXPECT_EQ(ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::LifeShot), 0);
    // He is looked up by his record and not by the earlier reference, which belongs to the one who
    // fell.
    EXPECT_LT(Distance(ZalogaManager::instance->GetByZalogantData(data)->object->Position(), fell), 3);
}

// Who flies off loses him: the map says so as soon as it has been read who fell.
TEST(Corpses, TheMapWarnsOfWhoLiesAboard) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.FindA<ObslugaZachowania>()->object->Get<DeathEffectManager>()->TestDeath();
    play.Run(1);
    // Another message is put up first, so the warning has to get through although something else
    // was being told.
    MagaerKomunikatow::instance->WyswietlKomunikat("Something else", 8);
    ASSERT_TRUE(OpenMap(play));
    EXPECT_TRUE(play.RunUntil([] { return LastTold() == Language::Text("CrewLies"); }, 8)) << LastTold();
    EXPECT_TRUE(MagaerKomunikatow::instance->Shown());
    // The revival is called directly, without the captain or the map being left, to show that the
    // warning goes away with its cause.
    ASSERT_TRUE(ZalogaManager::instance->TryReviveCrew(DataCr::instance->InstDataKlas->DeathZaloganci->front(), false));
    EXPECT_TRUE(play.RunUntil([] { return !MagaerKomunikatow::instance->Shown(); }, 3)) << "nobody lies there any more";
}

// The floor below him is hidden with the ship.
TEST(Corpses, LieWhereTheyFellWhenTheShipIsSeenAgain) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::LifeShot, 1);
    ZalogaManager::instance->Zespamowani.front()->object->Get<DeathEffectManager>()->TestDeath();
    // The corpse gets two seconds to come to rest before its place is noted, since a place taken
    // in mid-fall would be no measure for the 0.5 allowed below.
    play.Run(2);
    const std::string name = DataCr::instance->InstDataKlas->DeathZaloganci->front();
    const Ref<Object> corpse = MyShipPage::instance->ZwlokiZabitychPomocnikow.at(name);
    const Vector3 fell = corpse->Position();
    ASSERT_TRUE(OpenMap(play));
    // Time runs on while the ship is hidden: a corpse that went on falling without its floor would
    // be far from its place on return.
    play.Run(2);
    UI_Space::instance->BtnGoToMyShip();
    play.Run(2);
    EXPECT_LT(Distance(corpse->Position(), fell), 0.5f);
    Captain()->Get<Body>()->SetPosition(corpse->Position().XY() + Vector2(0.8f, 0.5f));
    const InteractionController& hands = *InteractionController::instance;
    EXPECT_TRUE(play.RunUntil([&] { return hands.WybranyObiekt == corpse; }, 3)) << "he can still be revived";
}

// On a trip the lander takes them home, where they are well again.
TEST(Corpses, OfCompanionsAreTakenAlong) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    ASSERT_FALSE(MiniStatek_Obsluga::instance->PomocnicyZesp.empty());
    const Ref<Object> companion = MiniStatek_Obsluga::instance->PomocnicyZesp[0];
    DamageInfo hit;
    // The damage is meant to kill at one blow, through the same call that takes ordinary hits.
    hit.Damage = 1000;
    hit.DamageTypeT = DamageType::Pocisk;
    companion->Get<DeathEffectManager>()->TakeDamage(hit);
    play.Run(1.5f);
    const std::vector<Ref<ZwlokiAnim>> corpses = FindAll<ZwlokiAnim>();
    // With exactly one corpse about, the first in the list must be the companion's.
    ASSERT_EQ(corpses.size(), 1u);
    const Ref<Object> corpse = corpses[0]->object;
    play.Picture("companion-fell");
    MyFunction::Shared()->StatekPlayer->Get<Statek>()->WsiadlDoStatku(true);
    play.Run(0.2f);
    play.Picture("companion-taken-along");
    play.Run(0.5f);
    // Either end will do: the object is destroyed, or it is only switched off.
    EXPECT_FALSE(corpse && corpse->Active());
}

// The world scale of the drawn skeleton is compared, so the scale of its parents counts too.
// Nobody has to die for it: a corpse is taken from the pool and handed to the living body, which
// has to fit it to its own size. Each round has a game of its own.
TEST(Corpses, AreAsLargeAsTheyLived) {
    for (bool aboard : {true, false}) {
        Play play;
        ASSERT_TRUE(aboard ? BeginAboard(play) : BeginOnACalmPlanet(play));
        std::vector<Ref<Object>> people = {Captain()};
        if (aboard) people.push_back(ZalogaManager::instance->Zespamowani.front()->object);
        for (const Ref<Object>& one : people) {
            const DeathEffectManager& body = *one->Get<DeathEffectManager>();
            const float lived = body.SkeletonSkr->object->WorldScale().x;
            const Ref<Object> corpse = Pools::Get("P").Take(body.Zwloki, one->Position());
            one->Get<DeathEffectManager>()->SetZwloki(corpse);
            play.Run(0.1f);
            EXPECT_NEAR(corpse->Get<ZwlokiAnim>()->SkelAnim->object->WorldScale().x, lived, 0.01f) << aboard << one->name;
        }
    }
}

// Whatever is drawn of them: hats, horns, tails. And they stay about where they were hit, on a floor as smooth as all are.
TEST(Corpses, LieOnTheGroundNotInIt) {
    Play play;
    const Ref<Object> ground = Object::Create("Ground");
    ground->layer = 19;
    // The block is 2 high about zero, so its top lies at 1, the height at which the lowest drawn
    // point is expected.
    ground->Add<BoxCollider>()->SetSize({60, 2});
    ground->Get<BoxCollider>()->SetFriction(0);
    for (const char* kind : {"Enemies/HatCorpse", "Enemies/SquidCorpse", "Characters/CrewCorpse"}) {
        const Ref<Object> corpse = Copy(Templates::Find(kind));
        corpse->SetPosition({0, 3, 0});
        // At 8 to the side, with no friction to slow it, a corpse would slide about 20 in 2.5
        // seconds. To stay under 9 it has to be braked by something other than the floor.
        corpse->Get<Body>()->SetVelocity({8, 4});
        play.Run(2.5f);
        EXPECT_LT(corpse->Position().x, 9) << kind;
        EXPECT_NEAR(corpse->GetBelow<SkeletonRenderer>()->WorldBounds().Min().y, 1, 0.1f) << kind;
        // It goes at once, so that the next kind doesn't land on it.
        DestroyNow(corpse);
    }
}

TEST(Corpses, DriftBesideAWallNotInIt) {
    Play play;
    const Ref<Object> wall = Object::Create("Wall");
    wall->layer = 19;
    wall->Add<BoxCollider>()->SetSize({2, 40});
    const Ref<Object> corpse = Copy(Templates::Find("Characters/CrewCorpse"));
    // The wall's right face is at 1, so the corpse begins with its centre 0.8 away from it.
    corpse->SetPosition({1.8f, 0, 0});
    corpse->Get<Body>()->gravityScale = 0;
    // The drawn edge is checked 60 times in 3 seconds, so that a short dip into the wall is
    // noticed too. It may reach 0.3 beyond the face.
    for (int i = 0; i < 60; ++i) {
        play.Run(0.05f);
        ASSERT_GT(corpse->GetBelow<SkeletonRenderer>()->WorldBounds().Min().x, 0.7f) << i;
    }
}
