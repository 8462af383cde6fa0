/*
 * Orders a leech boss about by keys and by a panel. Orders makes one list of keys, texts and
 * actions; Update runs it for keys and Draw for buttons, so both do the same. If there is a test
 * ship, Start puts it on the shared board as the player, Update keeps the board's player position
 * on it, and OnDisable puts the old values back. ResetScene replaces the boss and restores the
 * blocks and the ship.
 */
#include "game/devtools/bosses/PirateLeechTestControls2D.h"

#include <functional>

#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/panels/Panels.h"
#include "engine/physics/Collider.h"
#include "game/common/MyFunction.h"
#include "game/common/Values.h"
#include "game/devtools/bosses/OctoBossShipTestPlayer2D.h"
#include "game/enemies/leech/PirateLeechBoss2D.h"
#include "game/enemies/leech/body/PirateLeechDetached2D.h"
#include "game/enemies/leech/body/PirateLeechPart2D.h"

DESCRIBE(PirateLeechTestControls2D, boss, bossPrefab, testPlayer, walls, followMarker, startPosition, selectedSegment, ResetScene)

// A key, what stands on its button (nothing: no button of its own) and what both do.
struct PirateLeechTestControls2D::Order {
    Key key;
    const char* text;
    std::function<void()> run;
};

// Made anew at each call, since keys and entries depend on the ship and the marker being there.
// The actions look up boss when they run, so they reach the copy made by ResetScene; the callers
// make sure first that there is one.
std::vector<PirateLeechTestControls2D::Order> PirateLeechTestControls2D::Orders() {
    const bool flies = testPlayer.Alive();           // then the arrows and letters are its own
    std::vector<Order> orders{
        {flies ? Key::P : Key::A, flies ? "Patrol / fly [P]" : "Patrol / fly [A]", [this] { boss->Patrol(); }},
        {flies ? Key::Q : Key::Left, flies ? "Turn left [Q]" : "Turn left [Left Arrow]", [this] { boss->TurnBy(35); }},
        {flies ? Key::E : Key::Right, flies ? "Turn right [E]" : "Turn right [Right Arrow]", [this] { boss->TurnBy(-35); }},
    };
    if (flies) orders.push_back({Key::T, "Pościg za graczem / plucie [T]", [this] { boss->FollowTarget(testPlayer->object); }});
    if (followMarker) orders.push_back({Key::F, "Follow marker [F]", [this] { boss->FollowTarget(followMarker); }});
    orders.push_back({flies ? Key::O : Key::D, flies ? "Choose random wall / approach [O]" : "Choose random wall / approach [D]", [this] { boss->BeginApproach(); }});
    orders.push_back({Key::L, "Latch tendrils [L]", [this] { boss->ForceLatch(); }});
    orders.push_back({Key::B, "Drill and breach [B]", [this] { boss->ForceBreach(); }});
    return orders;
}

void PirateLeechTestControls2D::Start() {
    const Ref<MyFunction> board = MyFunction::Shared();
    // Player and position are kept before the swap, for OnDisable.
    savedPlayer = board->Player;
    savedPlayerPosition = board->PlayerPoz->position;
    if (testPlayer) board->Player = testPlayer->object;
    if (boss) boss->ConfigureTestWalls(walls);
}

void PirateLeechTestControls2D::OnEnable() { Panels::drawing.Add(this, &PirateLeechTestControls2D::Draw); }

void PirateLeechTestControls2D::OnDisable() {
    Panels::drawing.Remove(this, &PirateLeechTestControls2D::Draw);
    const Ref<MyFunction> board = MyFunction::Shared();
    board->PlayerPoz->position = savedPlayerPosition;
    // Put back only if the ship is still the player; one set by others in the meantime stays.
    if (testPlayer && board->Player == testPlayer->object) board->Player = savedPlayer;
}

void PirateLeechTestControls2D::DamageSelected() { boss->DamageSegment(selectedSegment, 100); }

void PirateLeechTestControls2D::Update() {
    // In every frame, so that code reading PlayerPoz finds the ship where it is now.
    if (testPlayer) MyFunction::Shared()->PlayerPoz->position = testPlayer->object->Position();
    if (!boss) return;
    for (const Order& order : Orders()) {
        if (Input::WentDown(order.key)) order.run();
    }
    // Both keys make the same call with 100 damage; what it reaches is up to DamageSegment.
    if (Input::WentDown(Key::Digit1) || Input::WentDown(Key::Digit2)) DamageSelected();
    if (Input::WentDown(Key::K)) boss->KillBoss();
    if (Input::WentDown(Key::R)) ResetScene();
}

void PirateLeechTestControls2D::ResetScene() {
    // Before anything is destroyed: without a template the present boss stays.
    if (!bossPrefab) return;
    if (boss) Destroy(Ref<Object>(boss->object));
    // This class keeps no list of loose pieces, so they are looked up by type.
    for (const Ref<PirateLeechDetached2D>& rest : FindAll<PirateLeechDetached2D>(true)) Destroy(Ref<Object>(rest->object));
    for (const Ref<Collider>& wall : walls) {
        // An entry may be empty, and a wall without a block has nothing to restore.
        if (const Ref<OctoSawTestBlock2D> block = wall ? wall->object->Get<OctoSawTestBlock2D>() : nullptr) block->ResetBlock();
    }
    boss = Copy(bossPrefab->object, startPosition)->Get<PirateLeechBoss2D>();
    // Start gave the walls to the first boss only; each copy needs them again.
    boss->ConfigureTestWalls(walls);
    if (testPlayer) testPlayer->ResetPlayer();
}

void PirateLeechTestControls2D::Draw() {
    // Indexed by the number of boss->State, so the order must be that of its enum. A state added
    // there needs its name here in the same place, or the index shows a wrong name or runs past
    // the end.
    static constexpr const char* States[] = {"Patrol", "ChooseDockTarget", "Approach", "Align", "Latch", "Breach", "Attached", "Damaged", "Severed", "Death"};
    if (!boss) return;
    Panel::Area({12, 12, 280, 590}, [this] {
        Panel::Label("PIRATE LEECH BOSS | " + std::string(States[static_cast<int>(boss->State)]));
        if (testPlayer) {
            Panel::Label("Player: WASD / arrows to fly, LMB to shoot at cursor");
            Panel::Label("Hits use real projectile direction and knockback");
            Panel::Label("Shots fired: " + std::to_string(testPlayer->FiredShots));
            Panel::Label("Weapon [N]: " + testPlayer->WeaponLabel());
        }
        for (const Order& order : Orders()) {
            if (Panel::Button(order.text)) order.run();
            if (order.key == Key::T) Panel::Label("Plucie: dystans < 10, bez ściany na drodze");
        }
        const int links = static_cast<int>(boss->Chain().size());
        Panel::Label("Segment: " + std::to_string(selectedSegment) + " (0 head, 1 first body)");
        // The max leaves the slider a range from 0 to 1 even when the chain is empty.
        Panel::Slider("", selectedSegment, 0, std::max(links, 1));
        // Number n above 0 is entry n - 1 of the chain: with 5 links, 5 reads entry 4. 6 gives
        // null, and the armor line is left out.
        const Ref<PirateLeechPart2D> part = selectedSegment == 0 ? boss->object->Get<PirateLeechPart2D>()
                                            : selectedSegment <= links ? boss->Chain()[static_cast<size_t>(selectedSegment - 1)] : nullptr;
        if (part) Panel::Label("Armor " + std::to_string(part->ArmorLife) + " | inner " + std::to_string(part->InnerLife));
        if (Panel::Button("Damage armor [1]")) DamageSelected();
        if (Panel::Button("Damage inner / sever [2]")) DamageSelected();
        if (Panel::Button("Kill boss [K]")) boss->KillBoss();
        // Leaves the panel at once, as the boss and part read above may be gone; the rest is drawn
        // next time.
        if (Panel::Button("Reset scene [R]")) return ResetScene();
        Panel::Label(std::string("Swarm spawn hook: ") + (boss->SwarmHookActive() ? "READY" : "inactive"));
    });
}
