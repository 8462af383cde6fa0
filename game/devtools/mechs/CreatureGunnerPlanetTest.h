/*
 * Holds the state of a lab that keeps at most one mech, shared by the spawning and the search for
 * a free spot. SelectVariant only picks a model and asks for a spawn; Update carries it out
 * through SpawnUnit, which calls FindSpawn for the centre. unit goes together with
 * unitLifeVersion, and each borrowed part with the former state kept beside it.
 */
#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "engine/physics/Physics.h"
#include "game/enemies/mechs/Mechs.h"

class CameraRig;
class CreatureGunnerMovementTest;
class CreaturePlanetTestScene;
class CzyWidzeWroga_Ufo;
class Place_Manager;
class Scene;
class UfoGunControll;

// The mech lab: one mech beside the captain on a calm planet, and keys to try it. The status line names them.
//   CreatureGunnerPlanetTest.cpp   the mech, the captain's gun, the camera
//   CreatureGunnerSpawnSearch.cpp  where a mech can be put down
class CreatureGunnerPlanetTest : public Component {
public:
    Ref<Object> testPrefab;                    // templates
    std::vector<Ref<Object>> alternatePrefabs;
    // 0 stands for testPrefab, 1 for alternatePrefabs[0] and so on, below VariantCount().
    int selectedVariant = 0;
    bool placePlayerBesideCreature = true;
    bool observeCreature = true;               // the camera frames it
    bool enablePlayerCombat = false;           // the captain's gun works

    std::string Status = "Oczekiwanie na teren...";
    int VariantCount() const { return static_cast<int>(alternatePrefabs.size()) + 1; }
    int SelectedVariant() const { return selectedVariant; }
    Ref<Object> GetVariantPrefab(int index) const;
    Ref<Object> CurrentPrefab() const { return GetVariantPrefab(selectedVariant); }
    const Ref<CreatureGunnerMovementTest>& Unit() const { return unit; }

    void SelectVariant(int index);
    void SpawnUnit(const Ref<Place_Manager>& place);
    void ResetUnit();
    void TestDamage(int amount);

    // On true, centre is where the body's middle goes; on false it is zero.
    bool FindSpawn(const Place_Manager& place, const CreatureTuning& tuning, float scale, Vector2& centre);
    static bool SpawnSurface(const RayHit& hit, const Scene* scene, float minNormal);
    bool HasSpawnFooting(Vector2 centre, const CreatureTuning& tuning, float scale, const Scene* scene, const ContactFilter& filter);
    bool TrySpawnSurface(Vector2 origin, float distance, const ContactFilter& filter, const Scene* scene, float minNormal, Vector2& point);

    void OnCreate();
    void OnEnable();
    void Update();
    void LateUpdate();
    void OnDisable();

private:
    void Keys();
    bool UnitIsOurs() const;
    void ForgetUnit(double retry);
    void ReturnUnit();
    void ApplyPlayerCombat();
    void RestorePlayerCombat();
    void UpdateCamera();
    void DetachCamera();
    void Fail(const std::string& message);
    void Draw();
    bool TrySpawnAt(const RayHit& column, const CreatureTuning& tuning, float scale, const Scene* scene, bool strict, Vector2& centre);
    bool BodyFree(Vector2 at, float radius);
    bool SidesGoOn(Vector2 centre, const RayHit& column, const CreatureTuning& tuning, float scale, const Scene* scene);

    Ref<CreaturePlanetTestScene> sceneTest;
    Ref<CreatureGunnerMovementTest> unit;
    uint32_t unitLifeVersion = 0;
    int lastPlanet = 0;
    double retryAt = 0;                        // real time; endless: not by itself
    Ref<CzyWidzeWroga_Ufo> playerVision;
    Ref<UfoGunControll> playerGun;
    // Valid only after SpawnUnit has found the parts above; RestorePlayerCombat writes them back.
    bool originalVisionEnabled = true, originalGunEnabled = true;
    Ref<Object> cameraAnchor;
    // Set only while the camera follows the anchor, so it also tells whether there is anything to
    // undo.
    Ref<CameraRig> observedCamera;
    bool previousZoomEnabled = false;
    float previousCameraSize = 0;              // half a height
    // A full buffer may have lost hits, so the search rejects such a ray. They are two because the
    // feet are probed while the hits of a column are still being walked through.
    std::array<RayHit, 32> hits, footHits;
    std::array<Ref<Collider>, 8> overlaps;
};
