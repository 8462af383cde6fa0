/*
 * Runs an arena where a test ship meets a family of worms copied from a chosen template. Keys and
 * buttons lead to the same methods: SetCutterMode changes the ship's shot, SelectVersion checks
 * and keeps a number, and ResetArena replaces the family and resets the ship. ResetArena ends with
 * SetCutterMode, so the present mode also reaches the ship at the start.
 */
#include "game/devtools/bosses/SegmentedWormTestArena2D.h"

#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/panels/Panels.h"
#include "game/combat/shots/TrigerPocisk.h"
#include "game/devtools/bosses/OctoBossShipTestPlayer2D.h"
#include "game/enemies/worm/SegmentedWorm2D.h"

DESCRIBE(SegmentedWormTestArena2D, versions, activeFamily, player, normalProjectile, cutterProjectile, spawnPoint, selectedVersion,
         cutterMode, ResetArena)

void SegmentedWormTestArena2D::OnEnable() { Panels::drawing.Add(this, &SegmentedWormTestArena2D::Draw); }
void SegmentedWormTestArena2D::OnDisable() { Panels::drawing.Remove(this, &SegmentedWormTestArena2D::Draw); }

void SegmentedWormTestArena2D::Update() {
    if (Input::WentDown(Key::C)) SetCutterMode(!cutterMode);
    if (Input::WentDown(Key::R)) ResetArena();
    if (Input::WentDown(Key::Digit1)) SelectVersion(0);
    if (Input::WentDown(Key::Digit2)) SelectVersion(1);
    if (Input::WentDown(Key::Digit3)) SelectVersion(2);
}

void SegmentedWormTestArena2D::SetCutterMode(bool enabled) {
    cutterMode = enabled;
    if (!player) return;
    // Projectile and ShotDamage count only while the ship has no weapon selected; the knockback
    // below goes for bullets from weapons too.
    player->Projectile = enabled ? cutterProjectile : normalProjectile;
    player->ShotDamage = enabled ? 80 : 15;
    player->ProjectileForceOverride = enabled ? 5 : 3;
}

void SegmentedWormTestArena2D::ResetArena() {
    if (activeFamily) Destroy(Ref<Object>(activeFamily->object));
    if (player) player->ResetPlayer();
    // Start comes here without the check in SelectVersion, so at() throws on a number outside the
    // list.
    const Ref<SegmentedWormFamily2D>& source = versions.at(static_cast<size_t>(selectedVersion));
    const Ref<Object> fresh = Copy(source->object, spawnPoint);
    fresh->name = source->object->name + " - test instance";
    activeFamily = fresh->Get<SegmentedWormFamily2D>();
    // The copy does not know the ship, so each worm in it is given its target here.
    for (const Ref<SegmentedWorm2D>& worm : fresh->GetAllBelow<SegmentedWorm2D>()) worm->SetTarget(player ? player->object : nullptr);
    SetCutterMode(cutterMode);
}

void SegmentedWormTestArena2D::SelectVersion(int index) {
    // A number without a template changes nothing, so the present worms stay.
    if (index < 0 || index >= static_cast<int>(versions.size()) || !versions[static_cast<size_t>(index)]) return;
    selectedVersion = index;
    ResetArena();
}

void SegmentedWormTestArena2D::Draw() {
    Panel::Area({12, 12, 320, 440}, [this] {
        Panel::Label("SPLIT WORM - PHYSICS TEST");
        Panel::Label("WASD / arrows: fly  |  LMB: shoot");
        Panel::Label("C: cutting shot  |  R: reset  |  1/2/3: size");
        Panel::Label(std::string("Shot: ") + (cutterMode ? "CUT / Rozerwanie" : "normal / Pocisk"));
        if (Panel::Button("Switch shot [C]")) SetCutterMode(!cutterMode);
        // -1 means no button. The choice is only noted here, so the row is drawn to its end before
        // the arena changes.
        int chosen = -1;
        Panel::Row([&] {
            for (int i = 0; const char* text : {"Short [1]", "Medium [2]", "Long [3]"}) {
                if (Panel::Button(text, 96)) chosen = i;
                ++i;
            }
        });
        if (Panel::Button("Reset [R]")) chosen = selectedVersion;
        // Leaves after the change, since the lines below would already show the new family.
        if (chosen >= 0) return SelectVersion(chosen);
        Panel::Label("Version: " + std::to_string(selectedVersion + 1));
        Panel::Label("Active fragments: " + std::to_string(activeFamily ? activeFamily->LivingCount() : 0));
        if (!activeFamily) return;
        for (const Ref<SegmentedWorm2D>& worm : activeFamily->Living()) {
            if (worm) Panel::Label(std::string(worm->IsCutHead ? "Cut mouth" : "Original head") + " | head HP " + std::to_string(worm->HeadHealth) +
                                   " | links " + std::to_string(worm->LinkCount()));
        }
    });
}
