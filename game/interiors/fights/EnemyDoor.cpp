/*
 * Composes a list of enemies from a seed and releases it in groups. Arming, at once or when the
 * rooms are ready, fills the list and starts a repeated look for the player; once he is near, a
 * routine opens the door and takes enemies from the end of the list. When the group is dead and
 * the list is not empty, the look for the player starts again. WTrakcieSpamowania is up from the
 * start of that look until the door closes, and keeps a second round from starting in between.
 */
#include "game/interiors/fights/EnemyDoor.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/animation/Tween.h"
#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/render/SpriteRenderer.h"
#include "game/common/Actions.h"
#include "game/common/Values.h"
#include "game/interiors/chain/DungeonCrator.h"
#include "game/interiors/doors/Doors.h"
#include "game/save/DataCr.h"

DESCRIBE(DorrSpamujaceWrogow, Swiatelko, bibl_Wrogow, DorrsSkr, PlayerPoz, Seed, StartOnEnable, SprawdzCzyPlayerBlisko, SprawdzCzyKoniec, SpamujWrogow)

namespace {

constexpr Color Resting{0, 0, 0, 1}, Noticed{0, 1, 0, 1}, MoreToCome{1, 0, 0, 1};

int PlaceHash(Vector3 place) {
    auto bits = [](float value) {
        int32_t raw = std::bit_cast<int32_t>(value);
        // 0 and -0 have different bits but are the same place, so the sign is masked off; in the
        // same way every NaN gives one value.
        if (value == 0 || std::isnan(value)) raw &= 0x7F800000;
        return raw;
    };
    // The left shift is done unsigned, so high bits just fall off; the right shift keeps the sign.
    return bits(place.x) ^ static_cast<int32_t>(static_cast<uint32_t>(bits(place.y)) << 2) ^ (bits(place.z) >> 2);
}

int PlayerLevel() { return DataCr::instance && DataCr::instance->InstDataKlas ? DataCr::instance->InstDataKlas->Level : 1; }

void PushAside(const Ref<Object>& enemy) {
    Ref<Body> body = enemy->Get<Body>();
    if (body) body->AddImpulse({Random::Range(-0.9f, 0.9f) * static_cast<float>(Random::Range(5, 10)), 0});
}

}

// --- Its life

void DorrSpamujaceWrogow::OnEnable() {
    Actions::CreateLootsInDungeon.Add(this, &DorrSpamujaceWrogow::OnRoomsReady);
    Actions::WrogZabity.Add(this, &DorrSpamujaceWrogow::OnKilled);
    if (Swiatelko) Swiatelko->color = Resting;
    if (StartOnEnable) Arm(PlaceHash(object->Position()));
}

void DorrSpamujaceWrogow::OnDisable() {
    Actions::CreateLootsInDungeon.Remove(this, &DorrSpamujaceWrogow::OnRoomsReady);
    Actions::WrogZabity.Remove(this, &DorrSpamujaceWrogow::OnKilled);
    // The next OnEnable starts without the limit, until rooms are reported again.
    ograniczajJakStatekPiracki = false;
    CancelCalls();
}

void DorrSpamujaceWrogow::OnRoomsReady(Ref<DungeonCrator> rooms) {
    ograniczajJakStatekPiracki = true;
    Vector3 place = object->Position();
    // The place counts in hundredths, so doors of one dungeon get different lists: at (1.5, -2)
    // the seed shifts by 150 - 200 = -50.
    Arm(rooms->Seed + FloorToInt(place.x * 100) + FloorToInt(place.y * 100));
}

void DorrSpamujaceWrogow::Arm(int seed) {
    Seed = seed;
    ListaWrogowDoZesp = bibl_Wrogow->WrogowieWyskZDrzwi(Seed, PlayerLevel(), PlayerLevel());
    WaitForPlayer();
    CancelCalls("SprawdzCzyKoniec");
    // Kills alone are not enough: if the whole group dies while the door is still open, OnKilled
    // finds WTrakcieSpamowania set and does nothing. This repeated check starts the next round
    // later.
    CallLater("SprawdzCzyKoniec", 3, 2);
}

void DorrSpamujaceWrogow::WaitForPlayer() {
    WTrakcieSpamowania = true;
    CancelCalls("SprawdzCzyPlayerBlisko");
    CallLater("SprawdzCzyPlayerBlisko", 1, 1);
}

bool DorrSpamujaceWrogow::RoomForMore() const { return !ograniczajJakStatekPiracki || Bibl_Wrogow::JestMiejsceNaWrogaNaStatku(PlayerLevel()); }

void DorrSpamujaceWrogow::SprawdzCzyPlayerBlisko() {
    // The look goes on while he is 15 or more away or the ship is full, so the door opens later
    // without another trigger.
    if (Distance(PlayerPoz->position, object->Position()) >= 15 || !RoomForMore()) return;
    Log::Message("Player jest w srodku pokoju", this);
    if (Swiatelko) Swiatelko->color = Noticed;
    CancelCalls("SprawdzCzyPlayerBlisko");
    CallLater("SpamujWrogow", Random::Range(0.1f, 0.2f));
}

void DorrSpamujaceWrogow::SprawdzCzyKoniec() {
    // Enemies that were destroyed without a reported kill must not hold up the next group.
    std::erase_if(ListaZespamowanychWrogow, [](const Ref<Object>& one) { return !one; });
    if (ListaZespamowanychWrogow.empty() && !ListaWrogowDoZesp.empty() && !WTrakcieSpamowania) WaitForPlayer();
}

void DorrSpamujaceWrogow::OnKilled(Ref<Object> enemy) {
    std::erase(ListaZespamowanychWrogow, enemy);
    SprawdzCzyKoniec();
}

// --- Letting them out

Routine DorrSpamujaceWrogow::LetOut() {
    DorrsSkr->SetOpen();
    co_await Seconds(1);
    Ref<Object> kind = ListaWrogowDoZesp.empty() ? nullptr : ListaWrogowDoZesp.back().Szablon;
    while (!ListaWrogowDoZesp.empty() && RoomForMore()) {
        CompWroga next = ListaWrogowDoZesp.back();
        // Another kind ends the group and stays on the list. With A, A, B the door lets out B,
        // stops at A and closes; both A come after B is dead and the player is near again.
        if (next.Szablon != kind) {
            Log::Message("Wszystkie wrogowie musza byc tego samego rodzaju", this);
            break;
        }
        ListaZespamowanychWrogow.push_back(SpamEnemy(next.Szablon));
        co_await Seconds(next.OpoznienieSpamowania);
        ListaWrogowDoZesp.pop_back();
    }
    co_await Seconds(1);
    DorrsSkr->SetClose();
    WTrakcieSpamowania = false;
    if (Swiatelko) Swiatelko->color = ListaWrogowDoZesp.empty() ? Resting : MoreToCome;
}

Ref<Object> DorrSpamujaceWrogow::SpawnEnemyAt(Ref<Object> source, Vector3 position) {
    Ref<Object> enemy = Pools::Get("P").Take(source, position);
    PushAside(enemy);
    if (Ref<BehaviourTree> mind = enemy->Get<BehaviourTree>(); mind && mind->Tree()) mind->SetValue("Hunts", true);   // it knows where he is
    Kick(enemy);
    return enemy;
}

Ref<Object> DorrSpamujaceWrogow::SpamEnemy(Ref<Object> source) { return SpawnEnemyAt(source, object->Position() + Vector3(0, 2, 0)); }

// Its mind is off until it is clear of the door, or of what is left of it.
void DorrSpamujaceWrogow::Kick(const Ref<Object>& enemy) {
    PushAside(enemy);
    const Ref<BehaviourTree> mind = enemy->Get<BehaviourTree>();
    if (!mind) return;
    mind->SetEnabled(false);
    // The enemy may be gone before the time is up, so the reference is tested again inside.
    Tweens::Wait(0.15f, [mind] {
        if (mind) mind->SetEnabled(true);
    });
}
