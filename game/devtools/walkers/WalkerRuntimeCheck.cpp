/*
 * Runs one automatic walking test from start to verdict. Run takes the keyboard away, lets the
 * scene settle and awaits the routine of the chosen scenario, which steers the walker and records
 * each expectation through Check. Conclude then turns the collected results into Status, a log
 * entry and a JSON file. A failed check doesn't end a scenario, but a walker that isn't ready
 * does. The limits in the checks belong to the waits before them, so change both together.
 */
#include "game/devtools/walkers/WalkerRuntimeCheck.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/data/DateTime.h"
#include "engine/data/Files.h"
#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/object/EnumNames.h"
#include "engine/object/Record.h"
#include "engine/panels/Panels.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "engine/window/Screen.h"
#include "game/devtools/walkers/FacingFlip2D.h"
#include "game/devtools/walkers/GroundWalker2D.h"
#include "game/devtools/walkers/SurfaceWalker3602D.h"

DESCRIBE_ENUM(WalkerRuntimeCheck::Scenario, SupportTilt, MechFlip, Outside360, Inside360)
DESCRIBE(WalkerRuntimeCheck::Result, check, passed)
DESCRIBE(WalkerRuntimeCheck::Report, scenario, engineVersion, utc, passed, results)
DESCRIBE(WalkerRuntimeCheck, scenario, ground, facing, crawler)

void WalkerRuntimeCheck::OnEnable() { Panels::drawing.Add(this, &WalkerRuntimeCheck::Draw); }
void WalkerRuntimeCheck::OnDisable() { Panels::drawing.Remove(this, &WalkerRuntimeCheck::Draw); }

void WalkerRuntimeCheck::Draw() {
    Panel::Area({20, 100, static_cast<float>(Screen::width) - 40, 24},
                [this] { Panel::Label("AUTO TEST " + NameOf(scenario) + ": " + Status + " (results in Console)"); });
}

// Keeps passed and failed checks alike for the report, and logs a failure at once, before the
// summary exists.
void WalkerRuntimeCheck::Check(bool condition, const std::string& name) {
    results.push_back({name, condition});
    if (!condition) Log::Error("[Walker Lab] FAIL: " + name);
}

// Both walkers get the same intent and a missing one is skipped, so the scenarios needn't ask
// which is in the scene.
void WalkerRuntimeCheck::Steer(float intent) const {
    if (ground) ground->SetMoveInput(intent);
    if (crawler) crawler->SetMoveInput(intent);
}

Routine WalkerRuntimeCheck::Run() {
    Status = "RUNNING";
    // Held keys must not mix with the scripted steering.
    if (ground) ground->SetKeyboardControl(false);
    if (crawler) crawler->SetKeyboardControl(false);
    Steer(0);
    co_await Seconds(1);
    switch (scenario) {
    case Scenario::SupportTilt: co_await Tilt(); break;
    case Scenario::MechFlip: co_await Mech(); break;
    case Scenario::Outside360:
    case Scenario::Inside360: co_await Crawl(); break;
    }
    Steer(0);
    Conclude();
}

void WalkerRuntimeCheck::Conclude() {
    // all_of is true for an empty list, so the first test keeps a run without any checks from
    // passing.
    const bool passed = !results.empty() && std::ranges::all_of(results, &Result::passed);
    Status = passed ? "PASS" : "FAIL";
    const std::string name = NameOf(scenario);
    const std::string report = ToJson(Report{name, Engine::Version, DateTime::UtcNow().Iso(), passed, results}, true);
    const std::string verdict = "[Walker Lab AUTO " + name + "] " + Status + "\n" + report;
    if (passed) Log::Message(verdict);
    else Log::Error(verdict);
    // By now Status and the log hold the verdict, so a file that can't be written costs only a
    // warning.
    try {
        Files::Write("WalkerLab_" + name + ".json", report);
    } catch (const std::exception& error) {
        Log::Warning("[Walker Lab] Cannot save report: " + std::string(error.what()));
    }
}

// --- The scenarios ----------------------------------------------------------------------------------------------------

// A crab stands still, its left feet higher than its right ones.
Routine WalkerRuntimeCheck::Tilt() {
    // Check only records, so the co_return below is what protects the later uses of ground.
    const bool ready = ground && ground->IsReady();
    Check(ready && ground->LegCount() == 4, "Configured four-leg controller");
    if (!ready) co_return;
    co_await Seconds(2);
    Check(ground->HasBilateralSupport(), "Both left and right have fresh physical support");
    const float tilt = ground->DesiredBodyTilt();
    Check(tilt >= -30.5f && tilt < -5, "Higher left feet -> negative bounded desired tilt");
    // DeltaAngle gives the shortest signed turn, so an angle of 350 counts as -10 and still
    // passes.
    Check(DeltaAngle(0, ground->Body()->Angle()) < -4, "Physical body actually rotated clockwise");
    Check(ground->object->Get<Collider>()->Enabled(), "Body collider remains enabled");
    Check(ground->PinnedCount() > 1, "At least two real feet remained planted");
    ground->ReleaseFoot(0, 0.5f);
    ground->ReleaseFoot(1, 0.5f);
    // Two physics steps give the walker time to notice the released feet before its support is
    // asked for again.
    co_await NextPhysicsStep();
    co_await NextPhysicsStep();
    Check(!ground->HasBilateralSupport(), "Released side is excluded from tilt calculation");
}

// A mech walks right, left and right again.
Routine WalkerRuntimeCheck::Mech() {
    const bool ready = ground && ground->IsReady() && facing;
    Check(ready && ground->LegCount() == 2, "Configured two-leg mech and facing component");
    if (!ready) co_return;
    const auto x = [this] { return ground->Body()->Position().x; };
    // The tap check below expects a facing of 1, so the test must not inherit an earlier one.
    facing->ResetFacing();
    Steer(-1);
    co_await Seconds(0.16f);
    Check(facing->Facing() == 1, "Short opposite tap does NOT flip");
    Steer(0);
    co_await Seconds(0.5f);

    // Taken after the tap and the pause, so that the short move to the left doesn't enter the
    // distance.
    const float start = x();
    Steer(1);
    co_await Seconds(4);
    Check(x() > start + 2, "Walked right on two physical legs");
    const float right = x();
    Steer(-1);
    co_await Seconds(3);
    // One flip is needed here and a second after the next turn, hence the limits 0 and 1 for the
    // count.
    Check(facing->Facing() == -1 && facing->FlipCount() > 0, "Sustained reverse travel flips facing to -1");
    Check(x() < right - 1.5f, "Walked left rather than only flipping a stationary graphic");
    Steer(1);
    co_await Seconds(3);
    Check(facing->Facing() == 1 && facing->FlipCount() > 1, "Sustained forward travel flips facing back to +1");
    Check(ground->GetLegStepCount(0) > 0 && ground->GetLegStepCount(1) > 0, "Both feet completed real-contact landings");
    Check(ground->object->LocalScale().x > 0, "Physics root was never negatively scaled");
}

// A crawler goes all the way round, a little back, jumps and starts anew.
Routine WalkerRuntimeCheck::Crawl() {
    const bool ready = crawler && crawler->IsReady();
    Check(ready && crawler->FootCount() == 4, "Configured surface motor and four procedural feet");
    if (!ready) co_return;
    // If up has length 1, more than 0.8 on an axis means within about 37 degrees of it. At 45
    // degrees both parts are about 0.71, so the middle of a right-angled corner sets no flag.
    constexpr float Side = 0.8f;
    int samples = 0, attached = 0;
    bool floor = false, ceiling = false, left = false, right = false;
    const float before = crawler->Travelled;
    Steer(1);
    for (const float end = Time::Now() + 28; Time::Now() < end;) {
        co_await NextPhysicsStep();
        ++samples;
        attached += crawler->Attached ? 1 : 0;
        const Vector2 up = crawler->SurfaceUp();
        floor |= up.y > Side;
        ceiling |= up.y < -Side;
        // left and right tell where up points, not on which side the wall stands.
        left |= up.x < -Side;
        right |= up.x > Side;
    }
    Check(floor && ceiling && left && right, "Visited floor, BOTH walls and ceiling");
    // Of 1000 samples at least 971 must be attached, which leaves room for short gaps at corners.
    Check(samples > 0 && static_cast<float>(attached) > 0.97f * static_cast<float>(samples), "Maintained attachment at corners (over 97% samples)");
    Check(crawler->Travelled > before + 22, "Progressed around geometry without corner deadlock");

    float progress = 0;   // along the contour, in the direction of before
    Steer(-1);
    for (const float end = Time::Now() + 6; Time::Now() < end;) {
        // Position and up are taken before the physics step, so the move is measured against the
        // surface it started from.
        const Vector2 at = crawler->Body()->Position(), up = crawler->SurfaceUp();
        co_await NextPhysicsStep();
        // On a floor up is (0, 1), so a move of (1, 0) adds 1 and (-1, 0) takes 1 away. On a
        // ceiling up is (0, -1) and a move to the left adds. The sum thus follows the contour,
        // whichever way the surface is turned.
        progress += Cross(crawler->Body()->Position() - at, up);
    }
    Check(progress < -4, "Reverse input follows the contour in the opposite direction");
    Steer(0);
    crawler->Jump();
    // A short wait, as the crawler could land and attach itself again later on.
    co_await Seconds(0.1f);
    Check(!crawler->Attached, "Jump releases magnetic attachment");
    crawler->ResetToSpawn();
    co_await Seconds(0.5f);
    Check(crawler->Attached, "Reset reacquires the real starting surface");
}
