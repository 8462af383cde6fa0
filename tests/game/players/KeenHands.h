#pragma once

#include <cmath>
#include <cstdlib>
#include <map>
#include <memory>
#include <random>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/object/Object.h"
#include "tests/support/Device.h"
#include "tests/support/Play.h"

class SO_Equipment_Item;
class SO_StoreShipPart;
class UI_Equipment;

enum class Player { Keen, Idle };   // the latter gets out of the lander and does nothing

// Somebody who wants to get on: he follows the opening, fills the lander, flies out, digs, shoots who comes, and brings it
// all home. He sees what a player sees, thinks four times a second, aims like a thumb, and has nothing but one device.
// The same seed does the same again.
//   KeenHands.cpp    where he is, what that asks of him, how he gets there
//   KeenWishes.cpp   what he would like to have, and the windows where he gets it
//   KeenAtHome.cpp   what he does on his own planet
class KeenHands {
public:
    explicit KeenHands(unsigned seed, With with = With::Mouse, bool clumsy = false) : clumsy(clumsy), device(with), random(seed) {}
    ~KeenHands() { device.LetGo(); }
    void Move(Player player = Player::Keen);   // once a frame

    const std::string& Wish() const { return wish; }   // what he is about
    float Away() const { return place == "MyShip" ? 0 : here; }   // s in a place that isn't his ship

private:
    static constexpr float ThinksEvery = 0.25f;   // s

    // --- Where he is
    void Think();
    bool InAWindow();
    void OnTheMap();
    bool LookForTheStranded();
    void Aboard();
    void InTheOpening();
    void Outside();
    void AmongPirates();
    void AtHome();
    void SetUp();

    // --- What he can want
    void Want(const std::string& name, const Ref<Object>& thing, Vector2 beside = {});
    void Want(const std::string& name, Vector2 place);
    bool PutOut();
    bool Weld();
    bool Wake();
    void MakeFuel();
    bool LeaveByTheMap();
    bool FightBack(float range);
    bool Flees() const;
    bool Notices() const { return !clumsy || std::fmod(here, 3.0f) >= 1.5f; }   // an enemy, or what one is about to do
    void Dodge(Vector2 enemy);
    void PressOnce(Key key);
    bool PressTheDoor(const Ref<Object>& button);   // over the lander's roof; false: it isn't shown

    // --- What he would like to have
    bool Spend();
    void ImproveTheGun();
    bool Rest();
    bool Supply();
    void DrawAGun();
    Ref<SO_StoreShipPart> NextRoom() const;
    Ref<Object> Choice();
    Ref<Object> ChooseOnTheMap();
    Ref<Object> ChooseGear(const UI_Equipment& window);
    Ref<Object> ChooseBuilding();
    bool Press(const Ref<Object>& button, const Ref<Object>& selected);

    Ref<Object> hole;                          // that he welds

    // --- How he gets there
    void LookForAWay();
    void Steer();

    float Part() { return std::uniform_real_distribution<float>(0, 1)(random); }

    const bool clumsy;                         // sees enemies and their warnings late, misses them, and stays however much it hurts
    Device device;
    std::mt19937 random;
    std::string wish;
    Vector2 goal, nearest;
    bool going = false, firing = false, wantsToBuild = false;
    std::map<std::string, int> answers;        // that each open window has had from him
    int steps = 0;                             // and arrows
    bool crowded = false;                      // the last room found no place
    int training = 50;                         // coins, as his crew asked last
    float taste = 0;                           // which of several things he likes just now, 0 to 1
    bool shopped = false, delivering = false, improved = false;
    bool saves = false;                        // his coins are for the crew; else for himself
    std::unordered_map<Ref<Object>, float> tried;   // s that he has spent on each find here
    float restless = 0;                        // he tries no bed before that time here
    int flights = 0;                           // since he was on his own planet
    int searched = 1;                          // the last area in which he looked for stranded people
    int looks = 0, pulls = 0;                  // into the shop there, at what he bought
    std::string building;                      // that he bought there
    bool noRoom = false;                       // for it: he buys no more on this visit
    Ref<SO_Equipment_Item> gear;               // that he is buying
    std::shared_ptr<std::vector<Vector2>> way = std::make_shared<std::vector<Vector2>>();
    float sinceThought = 0, sinceWay = 1, sinceProgress = 0, sincePress = 0, sinceWindow = 0, here = 0, best = 0;
    float fought = 0;                          // s that there has been somebody to shoot at
    float stay = 0;                            // s that he wants to spend in this place
    std::string place;
};

// A number from the environment, for who wants to play longer or otherwise than the suite does.
inline int Setting(const char* name, int usual) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : usual;
}

// What is played on: a mouse, a gamepad, or a phone held flat or upright, or flat and without a stick on its screen. KEEN_DEVICE chooses another than
// the mouse.
struct Hardware {
    With with;
    Engine::Options options;
};

inline Hardware HardwareCalled(const std::string& device) {
    return std::map<std::string, Hardware>{{"mouse", {With::Mouse, {}}}, {"gamepad", {With::Gamepad, {}}}, {"flat", {With::Finger, FlatPhone()}}, {"upright", {With::Finger, UprightPhone()}}, {"drag", {With::Finger, FlatPhone()}}}.at(device);
}

inline std::string ChosenDevice() {
    const char* value = std::getenv("KEEN_DEVICE");
    return value ? value : "mouse";
}
