/*
 * Tests the effects from pooled particles to colour flashes, mostly by what can be counted:
 * instances out of a pool, particles alive, events fired. World supplies the camera, and Effects
 * adds the particle services that myPart and MyPartikle are reached through. EfektRozw is tested
 * by its events, which show when it fires and in which order. Timed effects are moved on with
 * Run() and Frame(), so the moments at which results are read matter as much as the results.
 */
#include <gtest/gtest.h>

#include "engine/camera/CameraRig.h"
#include "engine/object/Pool.h"
#include "engine/render/Camera.h"
#include "engine/render/Lighting.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "game/effects/EfektRozw.h"
#include "game/effects/MyPartikle.h"
#include "game/effects/MySetColor.h"
#include "game/effects/ParticleEffects.h"
#include "game/effects/PartikleTrailowe.h"
#include "game/effects/myPart.h"
#include "tests/support/Play.h"

namespace {

// The base of Effects, so the camera exists before the particle services are copied in.
struct World : Play {
    World() {
        Ref<Object> eye = Object::Create("Main Camera");
        eye->tag = "MainCamera";
        eye->SetPosition({0, 0, -30});
        eye->Add<Camera>();
        eye->Add<CameraRig>();
    }
};
struct Effects : World {
    Ref<Object> services = Copy(Templates::Find("Services/Particles"));
    // How many copies of that particle template are out of the "Part" pool at the moment.
    int Out(const char* name) const { return Pools::Get("Part").Count(Templates::Find(std::string("Particles/") + name)); }
};

Ref<EfektRozw> MakeEffect(const char* name = "Effect") { return Object::Create(name)->Add<EfektRozw>(); }

}

TEST(NamedEffects, FrequentOnesShareAFewInstances) {
    Effects play;
    myPart& effects = *myPart::instance;
    // The 31st call gets no instance of its own: the flash is capped at 30, and the small blood
    // below at 5.
    for (int i = 0; i < 31; ++i) effects.FlashBlueSpam({static_cast<float>(i), 0, 0});
    EXPECT_EQ(play.Out("FlashBlue"), 30);
    for (int i = 0; i < 6; ++i) effects.KrewSmallKolorSpamP({}, Color::Red);
    EXPECT_EQ(play.Out("KrewSmallKolor"), 5);
    effects.KrewKolorSpamP({1, 0, 0}, {2, 0, 0}, Color::Red);
    // Two calls at different places and in different colours share a single instance.
    effects.KrewKolorSpamP({1, 0, 0}, {5, 0, 0}, Color::Blue);
    EXPECT_EQ(play.Out("KrewKolor"), 1);
    play.Run(1);
    EXPECT_EQ(play.Out("FlashBlue"), 0);                 // they go back by themselves
    play.Frame();
    // The pool goes while the effects object lives on, so the calls below must manage without the
    // instances they had before.
    Pools::Destroy("Part");                              // between two runs
    play.Frame();
    effects.KrewKolorSpamP({1, 0, 0}, {5, 0, 0}, Color::Blue);
    effects.KrewSmallKolorSpamP({}, Color::Red);
    EXPECT_EQ(play.Out("KrewKolor"), 1);
    EXPECT_EQ(play.log, std::vector<std::string>());
}

TEST(NamedEffects, TrailingSmokeEndsWithItsTarget) {
    Effects play;
    Ref<Object> rocket = Object::Create("Rocket");
    myPart::instance->SpamSmokeOgon(rocket, {0, 1, 0}, 5);
    play.Run(0.5f);
    Ref<DymFallow> smoke = play.FindA<DymFallow>();
    ASSERT_TRUE(smoke);
    EXPECT_TRUE(smoke->Parti->IsPlaying());
    rocket->SetPosition({4, 0, 0});
    play.Frame();
    // The offset given at the start is kept: the rocket at (4, 0, 0) plus (0, 1, 0).
    EXPECT_EQ(smoke->object->Position(), Vector3(4, 1, 0));
    // Switching the target off is enough to stop the smoke; it needn't be destroyed.
    rocket->SetActive(false);
    play.Frame();
    EXPECT_FALSE(smoke->Parti->IsPlaying());
}

TEST(EffectLibrary, LeavesOutWhatIsFarOutsideTheView) {
    struct Case {
        float x, y, halfHeight, aspect, scale;
        bool inside;
    };
    // The scale counts by its size, not its sign: at 0.2 either way 2.5 is inside and 2.51 is not,
    // while -3 still lets 4 in. A view without height leaves nothing out, not even 99.
    for (Case c : {Case{1.75f, 0.5f, 10, 2, 1, true}, Case{2.75f, 0.5f, 10, 2, 1, false}, Case{2.5f, 0.5f, 10, 2, -0.2f, true},
                   Case{2.51f, 0.5f, 10, 2, 0.2f, false}, Case{4, 0.5f, 10, 2, -3, true}, Case{99, 99, 0, 2, 1, true}}) {
        EXPECT_EQ(IsInsideVisualEmissionViewport(c.x, c.y, c.halfHeight, c.aspect, 0.5f, 40, c.scale), c.inside) << c.x << " " << c.scale;
    }
}

TEST(EffectLibrary, KeepsWhatTheLastCallerSet) {
    World play;
    Ref<Object> source = Object::Create("Burst");
    Ref<ParticleSystem> particles = source->Add<ParticleSystem>();
    particles->emission.bursts = {{.count = 12}};
    particles->startLifetime = 5;
    // Only the library may start it, or a burst of its own would upset the count below.
    particles->playWhenActivated = false;
    particles->Stop(true, true);
    VFXEffectAsset asset;
    asset.particleEffect = source->Add<ParticleEffect>();
    Ref<VFXManager> library = Object::Create("Library")->Add<VFXManager>();
    library->PlayAndChangeColor(&asset, {3, 4, 9}, Color::Red);
    // This call names no colour, so the red of the call before stays.
    library->PlayAtPosition(&asset, {1, 2, 9});
    Ref<ParticleEffect> effect;
    ASSERT_TRUE(library->GetEffectInstance(&asset, effect));
    const auto& all = effect->emitters[0].particleSystem->Particles();
    // Two calls of 12 particles in one shared instance. Number 20 therefore comes from the second
    // call: red from the first, at the new place, with its depth of 9 set to 0.
    ASSERT_EQ(all.size(), 24u);
    EXPECT_EQ(all[20].color, Color32(255, 0, 0));
    EXPECT_EQ(all[20].position, Vector3(1, 2, 0));
}

TEST(Impacts, WaitOnlyWhenAScriptFiresThemAtAPlace) {
    Effects play;
    Ref<EfektRozw> effect = MakeEffect();
    effect->DeleyTime = 0.5f;
    effect->NaRozwalEventB = true;
    int fired = 0;
    effect->NaRozwalEvent.Add([&] { ++fired; });
    effect->RozwalTo(Vector3(1, 0, 0));
    // 0.3 seconds is short of the delay of 0.5, and another 0.3 goes past it.
    play.Run(0.3f);
    EXPECT_EQ(fired, 0);
    play.Run(0.3f);
    EXPECT_EQ(fired, 1);
    // With a direction as well as a place it fires at once, despite the delay.
    effect->RozwalTo(Vector3(1, 0, 0), Vector3(1, 0, 0));
    EXPECT_EQ(fired, 2);
    effect->RozwalTo(Vector3());
    effect->object->SetActive(false);
    play.Run(1);
    EXPECT_EQ(fired, 2);                                 // the wait ended with its object
}

// What counts is the object's own switch: turning the component or the parent off fires nothing.
TEST(Impacts, FireWhenTheirObjectIsSwitchedOff) {
    Effects play;
    Ref<Object> parent = Object::Create("Parent");
    Ref<EfektRozw> effect = MakeEffect();
    effect->object->SetParent(parent);
    effect->TrigerEvent_ = EfektRozw::TrigerEvent::WhenDisabled;
    effect->NaRozwalEventB = true;
    int fired = 0;
    effect->NaRozwalEvent.Add([&] { ++fired; });
    effect->SetEnabled(false);
    effect->SetEnabled(true);
    parent->SetActive(false);
    parent->SetActive(true);
    EXPECT_EQ(fired, 0);
    effect->object->SetActive(false);
    EXPECT_EQ(fired, 1);
}

TEST(Impacts, ChainsKeepTheirTimesAndNeverFireThemselves) {
    Effects play;
    Ref<EfektRozw> first = MakeEffect("First"), a = MakeEffect("A"), b = MakeEffect("B");
    std::vector<std::pair<char, int>> heard;
    int frame = 0;
    for (auto [effect, name] : {std::pair{a, 'a'}, std::pair{b, 'b'}}) {
        effect->NaRozwalEventB = true;
        // The frame is captured by reference, so the event notes the one it fires in; the name is
        // copied, as it ends with the loop's turn.
        effect->NaRozwalEvent.Add([&heard, &frame, name] { heard.emplace_back(name, frame); });
    }
    first->DodatkowyEfektDoRozw = true;
    // The list names its own owner. It must be passed over, or the chain would call itself without
    // end; so two events are heard, not more.
    first->EfektDoRozw = {a, b, first};
    first->Rozwal();
    EXPECT_EQ(heard.size(), 2u);
    heard.clear();
    first->EfektDoRozw = {a, b};
    first->DodatEfektWPetli = true;
    first->IleRaztPetliRand = {1.2f, 2.7f};              // 2 rounds
    first->RandTimeBetween = {0.5f, 0.5f};
    first->Rozwal();
    for (; frame < 130; ++frame) play.Frame();
    // Two rounds of two effects.
    ASSERT_EQ(heard.size(), 4u);
    EXPECT_EQ(heard[3].first, 'b');
    // Ninety frames, at 60 a second, make 1.5 seconds: the three gaps of 0.5 between the first
    // event and the fourth.
    EXPECT_NEAR(heard[3].second, 90, 4);
}

TEST(Impacts, AFullBlastRunsWithoutComplaint) {
    Effects play;
    Ref<EfektRozw> effect = MakeEffect();
    // An effect made in code gets this by hand.
    effect->MyFunctionSkr = MyPartikle::instance->MyFunctionSkr;
    // Pointers to the switches let one loop turn them all on; a new kind of effect joins the test
    // by being added here.
    for (bool EfektRozw::* on : {&EfektRozw::Plama_Kolor, &EfektRozw::Plama_Kolor_OnWall, &EfektRozw::Blood_Small_Circle, &EfektRozw::Blood_Heavy_Circle,
                                 &EfektRozw::Blood_Haavy_Direction, &EfektRozw::Blood_Small_Direction, &EfektRozw::SmokeRingLong, &EfektRozw::MaleSkrawkiRound,
                                 &EfektRozw::NewSkrawki, &EfektRozw::NewSkrawkiSmall, &EfektRozw::SmallExplosion, &EfektRozw::ExplosionPart,
                                 &EfektRozw::BlueIskry, &EfektRozw::BombaWaveEfekt, &EfektRozw::Light2dExplosion, &EfektRozw::ShakePion}) {
        (*effect).*on = true;
    }
    effect->RozwalTo(Vector3(2, 0, 0), Vector3(1, 0, 0), Vector3(), 0);
    // The overload with a colour takes another way in, so both are tried with everything on.
    effect->RozwalTo(Vector3(2, 0, 0), Color::Red);
    EXPECT_GT(MyPartikle::instance->Explosion->emitters[0].particleSystem->Count(), 0);
    EXPECT_TRUE(play.FindA<LightSprite>());
    play.Run(1);
    EXPECT_EQ(play.log, std::vector<std::string>());
}

TEST(ColorFlashes, RiseHoldAndGiveMaterialsBack) {
    Play play;
    Ref<SpriteRenderer> sprite = Object::Create("Hero")->Add<SpriteRenderer>();
    Ref<MySetColor> colors = sprite->object->Add<MySetColor>();
    colors->Spirtis = {sprite};
    play.Frame();
    // Taken before the flash begins: it is the material that must come back.
    Ref<Material> usual = sprite->material;
    colors->ChangeKolorOverlayTween(Color::White, 0.1f, 0.2f, 0.1f);
    EXPECT_NE(sprite->material, usual);
    // The flash rises for 0.1, holds for 0.2 and falls for 0.1 seconds. At 0.2 it is in its hold,
    // at full white; at 0.6 it has been over for 0.2.
    play.Run(0.2f);
    EXPECT_EQ(sprite->Values().GetColor("_OverlayColor"), Color::White);
    EXPECT_EQ(sprite->Values().Number("_Saturation"), 1);
    play.Run(0.4f);
    EXPECT_EQ(sprite->material, usual);
    EXPECT_FALSE(sprite->Values().Has("_OverlayColor"));
}

// The shared kind works through the sprite's values alone, and the test ticks it by hand, so the
// times are exact.
TEST(ColorFlashes, TheSharedOneLeavesTheMaterialAlone) {
    Play play;
    Ref<SpriteRenderer> sprite = Object::Create("Mech")->Add<SpriteRenderer>();
    Ref<MySetColor> colors = sprite->object->Add<MySetColor>();
    colors->SharedSpriteFlash = true;
    colors->SpirtisSFShadow = {sprite};
    colors->ChangeKolorOverlayTween(Color(1, 0, 0, 0.5f), 0.1f, -1, 0.1f);
    colors->TickSharedSpriteFlash(0.1f);
    // With a hold of -1 there is no pause at the top. After 0.1 seconds the rise is complete, and
    // the weight equals the colour's alpha of 0.5.
    EXPECT_FLOAT_EQ(colors->SharedFlashWeight(), 0.5f);
    EXPECT_FLOAT_EQ(sprite->Values().Number("_Lit"), 0.5f);
    // Slightly more than the fall of 0.1, so the flash is over and the values it set are taken
    // away again.
    colors->TickSharedSpriteFlash(0.11f);
    EXPECT_FALSE(colors->SharedFlashActive());
    EXPECT_TRUE(sprite->Values().Empty());
}
