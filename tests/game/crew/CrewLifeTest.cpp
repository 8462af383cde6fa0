/*
 * Watches the crew live aboard for minutes of game time and sums up what would look wrong to
 * somebody who never looks away. Time runs in steps of 0.1 s; after each one the position,
 * animation and path of each member are compared with what was noted the step before. Faults are
 * added up as seconds or counts, and limits are checked at the end, so that a short slip passes
 * while a habit fails.
 */
#include <cmath>
#include <map>

#include <gtest/gtest.h>

#include "engine/ai/PathAgent.h"
#include "engine/animation/Animator.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/interiors/Room.h"
#include "game/save/records/ZalogantData.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/machines/IMaszyna.h"
#include "game/ship/stores/AsortymentStatkuSO.h"
#include "game/ship/stores/Pulki.h"
#include "tests/support/Way.h"

namespace {

// What somebody saw who watched one of them all the time.
struct Watched {
    Vector3 at;
    int side = 0, turnedBack = 0, meals = 0, naps = 0;
    // These start values keep the first step from counting: hunger 0 can't have fallen below 60,
    // energy 100 can't have risen to it, and a first turn comes at least 10 s after turnedAt.
    float turnedAt = -10, hunger = 0, energy = 100;
    float slides = 0, stuck = 0, outside = 0, inAFloor = 0, atALadder = 0, inSomebody = 0;   // s
    bool rests = false, slid = false, turnedSoon = false;
};

// Half above a floor and half below it. Decks lie 6 above each other.
bool BetweenDecks(Vector3 at) {
    constexpr float Deck = 6, Sunk = 0.3f, Head = 1;
    const float feet = at.y - CharacterAnimationController::FeetBelow, below = std::ceil(feet / Deck) * Deck - feet;
    return below > Sunk && below < CharacterAnimationController::FeetBelow + Head;
}

// On a ladder or right at its end.
bool InTheWay(Vector3 at) {
    return std::ranges::any_of(FindAll<Ladder>(), [&](const Ref<Ladder>& one) { return std::fabs(one->Foot().x - at.x) < 0.9f && at.y > one->Foot().y - 0.5f && at.y < one->Head().y + 0.5f; });
}

}

// Nobody tells them anything for ten minutes: all eat and sleep, and nobody slides, gets stuck or turns back and forth.
TEST(CrewLife, GoesOnByItself) {
    constexpr float Step = 0.1f;
    Engine::Options options;
    options.seed = 7;
    Play play("", options);
    ASSERT_TRUE(BeginAboard(play));
    DataCr::instance->InstDataKlas->Level = 2;
    ZalogaManager& crew = *ZalogaManager::instance;
    while (crew.Zespamowani.size() < 6) crew.StworzZalogantaDebug();
    std::map<std::string, Watched> all;
    // 6000 steps. Fires are put out after each, since flight from a fire would upset the figures.
    for (float now = 0; now < 600; now += Step) {
        play.Run(Step);
        for (const Ref<RoomHazards>& room : RoomHazards::ActiveRooms()) room->ExtinguishAllFires();
        for (const Ref<ObslugaZachowania>& one : crew.Zespamowani) {
            Watched& seen = all[one->object->name];
            const ZalogantData& data = *one->ZalogantDataLoaded;
            const CharacterAnimationController& figure = *one->object->Get<CharacterAnimationController>();
            const PathAgent& agent = *one->object->Get<PathAgent>();
            constexpr float Body = 1;
            // Uses his place and rest from the step before, so it has to come before both are
            // updated. Each of two who rest in one another gets the time.
            seen.inSomebody += Step * static_cast<float>(seen.rests && std::ranges::any_of(all, [&](const auto& other) { return &other.second != &seen && other.second.rests && Distance(other.second.at, seen.at) < Body; }));
            // The exchange stores the new place and hands back the old one, so speed covers just
            // this step: 0.005 units in 0.1 s is the limit for resting.
            const float speed = Distance(std::exchange(seen.at, one->object->Position()), one->object->Position()) / Step;
            const bool stands = figure.animator->Current().name == "Idle" && figure.animator->Next().name.empty();
            const bool slides = seen.side != 0 && stands && speed > 0.6f, goes = agent.HasDestination() && !agent.ReachedEndOfPath() && !agent.stopped;
            seen.rests = speed < 0.05f;
            if (std::exchange(seen.slid, slides) && slides) seen.slides += Step;   // once alone is his first or last step
            if (goes && seen.rests) seen.stuck += Step;
            if (!crew.SO_ShipRooms->RoomAt(seen.at.XY())) seen.outside += Step;
            if (BetweenDecks(seen.at) && !agent.OnLadder()) seen.inAFloor += Step;
            seen.atALadder += Step * static_cast<float>(seen.rests && !goes && InTheWay(seen.at));
            if (seen.side != 0 && figure.Kierunek() != seen.side) {
                // One quick turn is forgiven, the second in a row counts. Turns at 1.0, 1.5 and
                // 2.0 s: the first is not soon, the second is soon but follows one that wasn't,
                // the third adds 1.
                const bool soon = now - std::exchange(seen.turnedAt, now) < 0.8f;
                seen.turnedBack += std::exchange(seen.turnedSoon, soon) && soon;   // once alone he steps up to his work and faces it
            }
            // A direction of 0 is kept as 1, because side 0 means that he hasn't been watched yet.
            seen.side = figure.Kierunek() ? figure.Kierunek() : 1;
            // Counts the crossing, not the state: from 61 to 59 is one meal, and 59 to 55 in the
            // next step adds nothing.
            seen.meals += std::exchange(seen.hunger, data.Glod) > 60 && data.Glod <= 60;   // who gets tired leaves the rest
            seen.naps += std::exchange(seen.energy, data.Energia) < 60 && data.Energia >= 60;
        }
    }
    for (const auto& [name, seen] : all) {
        SCOPED_TRACE(name);
        EXPECT_GE(seen.meals, 2);
        EXPECT_GE(seen.naps, 2);
        EXPECT_LT(seen.slides, 0.5f);
        EXPECT_LT(seen.stuck, 20) << "he lets others pass on ladders, no more";
        EXPECT_EQ(seen.outside, 0);
        EXPECT_LT(seen.inAFloor, 0.5f);
        EXPECT_LT(seen.atALadder, 1) << "others want to get by";
        EXPECT_LT(seen.inSomebody, 15);
        EXPECT_LT(seen.turnedBack, 5);
    }
    // The message is evaluated only when the check fails, so front() is not called on an empty
    // log.
    EXPECT_TRUE(play.log.empty()) << play.log.front();
}

// He waits at the boiler for his fuel. They bring potatoes and work there, but not in him.
TEST(CrewLife, LeavesTheCaptainHisPlace) {
    constexpr float Step = 0.1f, Apart = 1;
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Ref<IMaszyna> boiler = Assets::Find<AsortymentStatkuSO>("Ship/Assortment")->BoilRoomListPolki.at(0);
    const float floor = ZalogaManager::instance->SO_ShipRooms->RoomAt(boiler->InpuShelf()->object->Position().XY())->GetBounds().Min().y;
    const Vector2 place(boiler->InpuShelf()->object->Position().x, floor + CharacterAnimationController::FeetBelow);
    std::map<std::string, Vector3> before;
    float inHim = 0;
    for (float now = 0; now < 120; now += Step) {
        // He is put back before every step, so that nothing can push him off his place meanwhile.
        Captain()->Get<::Body>()->SetPosition(place);
        play.Run(Step);
        for (const Ref<ObslugaZachowania>& one : ZalogaManager::instance->Zespamowani) {
            const Vector3 at = one->object->Position();
            // Only who stands counts, slower than 0.05 per second; passing by is allowed. The time
            // of all members goes into one sum, so three who stand there for 0.7 s each already
            // exceed the limit.
            if (Distance(std::exchange(before[one->object->name], at), at) < 0.05f * Step && Distance(at.XY(), place) < Apart) inHim += Step;
        }
    }
    EXPECT_LT(inHim, 2);
}
