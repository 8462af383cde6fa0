/*
 * Builds small scenes around a camera of its own and checks that stars and background follow
 * wherever it goes, then tests the colours of atmosphere, nebula and gradient. The camera is moved
 * by hand, and a short run lets the followers catch up before they are read. The colour functions
 * are asked directly with a scheme filled in by the test.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "game/planet/KolorystykaPlanet.h"
#include "game/sky/GradientCreator.h"
#include "game/sky/space/BacgroundScroller.h"
#include "game/sky/space/CameraStarfield.h"
#include "game/sky/space/PlanetAtmosphere.h"
#include "game/sky/space/PlanetNebula.h"
#include "tests/support/Play.h"

static Ref<Camera> Eye(float halfHeight) {
    Ref<Object> eye = Object::Create("Camera");
    // The tag marks it as the main camera, and the followers get no other hint which one to use.
    eye->tag = "MainCamera";
    Ref<Camera> camera = eye->Add<Camera>();
    eye->SetPosition({0, 0, -10});
    camera->ShowHalfHeight(halfHeight);
    return camera;
}

static std::vector<Vector3> Stars(const CameraStarfield& field) {
    std::vector<Vector3> places;
    for (const Particle& star : field.object->FindChild("Camera Stars")->Get<ParticleSystem>()->Particles()) places.push_back(star.position);
    // The order of particles may change as stars come and go, so they are sorted to make two
    // readings comparable by index.
    std::sort(places.begin(), places.end(), [](Vector3 a, Vector3 b) { return a.x < b.x; });
    return places;
}

// Who flies away and comes back finds the same stars, and there are never too many.
TEST(CameraStarfield, KeepsItsStars) {
    Play play;
    Ref<Camera> camera = Eye(10);
    Ref<CameraStarfield> field = Object::Create("Stars")->Add<CameraStarfield>();
    field->appearanceSource = Object::Create("Star")->Add<ParticleSystem>();
    play.Run(0.1f);
    std::vector<Vector3> before = Stars(*field);
    EXPECT_NEAR(static_cast<float>(before.size()), 200, 40);
    camera->object->SetPosition(camera->object->Position() + Vector3(5000, 300, 0));
    play.Run(0.1f);
    EXPECT_FALSE(Stars(*field).empty());
    camera->object->SetPosition(camera->object->Position() - Vector3(5000, 300, 0));
    play.Run(0.1f);
    std::vector<Vector3> after = Stars(*field);
    ASSERT_EQ(after.size(), before.size());
    // The two lists are of equal size by now, and with at least 160 stars index 50 exists.
    EXPECT_NEAR(after[50].x, before[50].x, 0.01f);
    camera->ShowHalfHeight(400);   // far more cells than stars
    play.Run(0.1f);
    EXPECT_EQ(field->VisibleCount(), CameraStarfield::MaxVisibleStars);
}

// The background goes on to both sides, however fast the camera flies, and what lies behind goes.
TEST(BacgroundScroller, NeverEnds) {
    Play play;
    Ref<Camera> camera = Eye(10);
    auto piece = [](float x) {
        Ref<Object> top = Object::Create("Piece");
        top->SetPosition({x, 0, 0});
        Ref<Objekt_Bg> bg = top->Add<Objekt_Bg>();
        // The box gives the piece its extent: 12 wide around the place.
        bg->boundry = Object::Create("Box", top);
        bg->boundry->SetLocalScale({12, 20, 1});
        return bg;
    };
    Ref<Object> holder = Object::Create("Background");
    // Kept inactive until prefab and first piece are set, so that the scroller doesn't start
    // without them.
    holder->SetActive(false);
    Ref<BacgroundScroller> scroller = holder->Add<BacgroundScroller>();
    scroller->PozYToSpam = 0;
    scroller->Prefaby = {piece(-500)};
    scroller->activeObjects = {piece(0)};
    holder->SetActive(true);
    // Leaps longer than many pieces, to both sides, and then a small step back.
    for (float x : {0.0f, 300.0f, -200.0f, -190.0f}) {
        camera->object->SetPosition({x, 0, camera->object->Position().z});
        play.Run(0.05f);
        Rect view = camera->ShownRect();
        EXPECT_LE(scroller->activeObjects.front()->PozycjaXStart().x, view.x) << x;
        EXPECT_GE(scroller->activeObjects.back()->PozycjaXKoncowa().x, view.Max().x) << x;
        // At 12 units a piece, 300 units would need 25 of them if the gap were filled or the old
        // ones kept.
        EXPECT_LT(scroller->activeObjects.size(), 8u) << x;
    }
}

TEST(PlanetNebula, TakesItsColoursFromTheScheme) {
    Play play;
    KolorystykaPlanet scheme;
    scheme.KolorTlaWKamenrze = Color(0.1f, 0.1f, 0.2f);
    scheme.KoloryPlackowWtle = {Color(0.8f, 0.2f, 0.2f), Color(0.2f, 0.8f, 0.2f)};
    // The base's brightest channel is 0.2, so the patch's red of 0.8 comes down to about 0.2 and
    // leads over the blue.
    Color behind = PlanetAtmosphere::BackgroundColor(scheme);   // as dark as before, in the patch's hue
    EXPECT_GT(behind.r, behind.b);
    EXPECT_NEAR(behind.r, 0.2f, 0.01f);
    EXPECT_GT(PlanetAtmosphere::CityColor(scheme, 1, 0).r, PlanetAtmosphere::CityColor(scheme, 1, 2).r);
    // A black base has no brightness to hand on, so the patch's hue must not show at all.
    scheme.KolorTlaWKamenrze = Color::Black;
    EXPECT_EQ(PlanetAtmosphere::BackgroundColor(scheme), Color::Black);

    Ref<PlanetNebula> cloud = PlanetNebula::Create(nullptr, {3, 4, 0}, 0.3f, nullptr, 5, 3);
    EXPECT_EQ(cloud->object->LocalScale().x, 1);
    EXPECT_EQ(cloud->brightness, 2);
    // The scheme has two patches, so index 3 goes round to 3 % 2 = 1.
    cloud->ApplyPalette(&scheme, 3);
    Color body = cloud->Look()->Values().GetColor("_BodyColor");
    EXPECT_GT(body.g, body.r);   // the second patch's hue
}

TEST(GradientCreator, PaintsTheSkyFromBottomToTop) {
    Play play("Sky");
    const Ref<GradientCreator> sky = play.FindA<GradientCreator>();
    ASSERT_TRUE(sky);
    // Each pair of neighbouring colours spans one band of two triangles, which is six indices.
    EXPECT_EQ(sky->mesh->triangles.size(), 6 * (sky->gradient.colors.size() - 1));
    const Ref<Camera> main = Camera::Main();
    sky->gradientLayer = 7;
    const Ref<Camera> behind = sky->TworzenieKamery();
    EXPECT_LT(behind->depth, main->depth);
    // The new camera draws before the main one, and the gradient's layer moves over to it. If both
    // drew that layer, the sky would be painted over the scene.
    EXPECT_TRUE(behind->layers.Has(7) && !main->layers.Has(7));
    sky->gradient.colors.resize(1);
    sky->CreateGradientMesh();
    EXPECT_TRUE(sky->mesh->triangles.empty()) << "one colour is no gradient";
}
