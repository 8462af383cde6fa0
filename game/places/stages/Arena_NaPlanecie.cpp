/*
 * Builds a strip of ground from left to right and puts two ruins on it. Each new piece begins at
 * the Koniec of the last one, so the order of the calls is the layout: end piece, ruin with its
 * floor, open land, ruin with its floor, end piece. The edges, the captain's start and the
 * enemies' points are then read from what was built. After that ShowWayIn calls itself again every
 * second until the place is removed.
 */
#include "game/places/stages/Arena_NaPlanecie.h"

#include <algorithm>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/common/Actions.h"
#include "game/common/GameplayMilestones.h"
#include "game/common/MyFunction.h"
#include "game/flow/GameMenager.h"
#include "game/hints/Hints.h"
#include "game/interiors/Room.h"
#include "game/interiors/chain/DorrSpawner.h"
#include "game/interiors/chain/DungeonCrator.h"
#include "game/interiors/fights/SpamPoz.h"
#include "game/places/stages/Ground_Shape.h"
#include "game/places/view/BoundryControll.h"
#include "game/places/view/DeckView.h"

DESCRIBE_FROM(Arena_NaPlanecie, Generowanie_Miejsca, DungeCreatorPrefbs, BokiGroundShapes, GroundShape, ShowWayIn)

static constexpr Vector3 OffsetDungeonY(0, 0.5f, 0);

// Each call makes its own generator, so the same seed and list give the same item whatever was
// drawn before. An empty list makes at() throw.
template <class T>
static const T& Any(const std::vector<T>& items, int seed) {
    return items.at(static_cast<size_t>(SeededRandom(seed).Range(0, static_cast<int>(items.size()))));
}

Ref<Ground_Shape> Arena_NaPlanecie::Piece(const Ref<Object>& source, Vector3 place) {
    Ref<Ground_Shape> piece = Copy(source, place, {}, Kontener)->Get<Ground_Shape>();
    ZespamowaneGroundShapes.push_back(piece);
    return piece;
}

void Arena_NaPlanecie::StartGenerowanieMiejsca(int stage, int LewelT) {
    // Unsigned arithmetic wraps where a signed overflow would be undefined. Stage 2 and level 3
    // give 74 + 3000 = 3074.
    seedSeed = static_cast<int32_t>(static_cast<uint32_t>(stage) * 37u + static_cast<uint32_t>(LewelT) * 1000u);
    if (!Kontener) Kontener = Object::Create("World_Kontener", Ref<Object>(object));
    // Both lists must be empty before building: back() gives the place of the next piece, and the
    // number of ruins goes into their seeds.
    ZespamowaneGroundShapes.clear();
    ZespamowaneDungeony.clear();
    Piece(Any(BokiGroundShapes, seedSeed), object->Position());
    AddRuin(0);
    const Vector3 open = ZespamowaneGroundShapes.back()->Koniec->Position();
    Piece(GroundShape, open)->SetEnd(open + Vector3(SeededRandom(seedSeed).Range(2.5f, 10.0f), 0, 0));
    AddRuin(1);
    Piece(Any(BokiGroundShapes, seedSeed + 12), ZespamowaneGroundShapes.back()->Koniec->Position());
    SetEdges();
    if (const Ref<CameraRig> rig = MyFunction::Shared()->CameraRig()) rig->object->GetOrAdd<DeckView>()->ships = ZespamowaneDungeony;

    constexpr float FromTheEnd = 10, High = 15;
    // Drawn without the seed, so the same stage looks the same but may be entered from the other
    // side. On ground from x = 0 to 120 he starts at 110 or at 10, 15 units above that end.
    const bool fromTheRight = Random::Range(0, 2) == 0;   // this visit
    const Vector3 left = ZespamowaneGroundShapes.front()->object->Position(), right = ZespamowaneGroundShapes.back()->Koniec->Position();
    PlayerSpamPoz = fromTheRight ? right + Vector3(-FromTheEnd, High, 0) : left + Vector3(FromTheEnd, High, 0);
    CameraStartPozystion = ZespamowaneDungeony.front()->PivotsBottom.front()->Position();
    std::vector<Ref<Object>> points = EnemyPoints();
    Actions::SpamujWrogow.Raise(points, stage, LewelT);
    Actions::SetBoundry.Raise();
    if (!GameMenager::instance) return;   // the place alone, to be looked at
    GameMenager::instance->SpamPlayer(GameMenager::instance->WybraneSterowanie);
    ShowWayIn();
    GameplayMilestones::Report(MilestoneKind::PlanetReady, nullptr, object->name);
    GameplayMilestones::Report(MilestoneKind::PlanetLanded);
}

// The ruin stands where the ground ends before its doors look for open space. The ground goes on below it.
void Arena_NaPlanecie::AddRuin(int number) {
    const Vector3 place = ZespamowaneGroundShapes.back()->Koniec->Position();
    Ref<DungeonCrator> ruin = Copy(Any(DungeCreatorPrefbs, seedSeed + number), place + OffsetDungeonY, {}, Kontener)->Get<DungeonCrator>();
    Ref<Ground_Shape> floor = Piece(GroundShape, place);
    floor->SetEnd(place + Vector3(200, 0, 0));   // no door leads into the ground
    // The seed must be set before CreateDungeon. The ruin is added to the list only afterwards, so
    // from 3074 the first gets 3074 and the second 3075.
    ruin->Seed = MyFunction::Shared()->SeedDungeona = seedSeed + static_cast<int>(ZespamowaneDungeony.size());
    ruin->CreateDungeon();
    ZespamowaneDungeony.push_back(ruin);
    // The long floor is cut back to the third bottom pivot, which exists only after CreateDungeon;
    // with fewer than three, at() throws. The lift of half a unit is taken off again, so that the
    // next piece joins at ground height.
    floor->SetEnd(ruin->PivotsBottom.at(2)->Position() - OffsetDungeonY);
}

void Arena_NaPlanecie::SetEdges() {
    constexpr float Headroom = 30, Below = 5;
    CamLeftBoundry = ZespamowaneGroundShapes.front()->object->Position().x;
    CamRightBoundry = ZespamowaneGroundShapes.back()->Koniec->Position().x;
    // The infinities give way to the first value compared. A highest room at y = 12 puts the top
    // at 42, and a lowest piece end at -3 puts the bottom at -8.
    CamTopBoundry = -Infinity;
    CamBottomBoundry = Infinity;
    for (const Ref<DungeonCrator>& ruin : ZespamowaneDungeony) {
        for (const Ref<Room>& room : ruin->spawnedRooms) CamTopBoundry = std::max(CamTopBoundry, room->object->Position().y + Headroom);
    }
    for (const Ref<Ground_Shape>& piece : ZespamowaneGroundShapes) CamBottomBoundry = std::min(CamBottomBoundry, piece->Koniec->Position().y - Below);
    const Vector3 middle((CamLeftBoundry + CamRightBoundry) / 2, (CamBottomBoundry + CamTopBoundry) / 2, 0);
    if (BoundryControll::instance) BoundryControll::instance->SetBoundry(middle, CamTopBoundry, CamBottomBoundry, CamLeftBoundry, CamRightBoundry);
}

// An empty reference is in no ruin, so callers may pass entries without testing them.
static bool IsIn(const DungeonCrator& ruin, const Ref<Object>& one) {
    return one && std::ranges::any_of(ruin.spawnedRooms, [&](const Ref<Room>& room) { return room && room->Contains(one->Position().XY()); });
}

// While he is outside, an arrow leads to the door of the nearest ruin where somebody is left.
void Arena_NaPlanecie::ShowWayIn() {
    constexpr float Pause = 1;   // s
    // This ends the repetition: UsuwanieMiejsca empties the list, and the next call plans no
    // other.
    if (ZespamowaneDungeony.empty()) return;
    // Planned before the returns below, so the watch goes on while he is inside or not there yet.
    CallLater("ShowWayIn", Pause);
    const MyFunction& board = *MyFunction::Shared();
    const auto isAt = [&](const Ref<DungeonCrator>& ruin) { return IsIn(*ruin, board.Player); };
    if (!board.Player || std::ranges::any_of(ZespamowaneDungeony, isAt)) return;
    Ref<Object> nearest;
    for (const Ref<DungeonCrator>& ruin : ZespamowaneDungeony) {
        const Ref<ConnectionPoint>& door = ruin->object->Get<DorrSpawner>()->DrzwiT;
        const bool isHeld = std::ranges::any_of(board.EnemyList, [&](const Ref<Object>& enemy) { return IsIn(*ruin, enemy); });
        if (!door || !isHeld) continue;
        const Vector3 at = board.Player->Position();
        if (!nearest || Distance(door->object->Position(), at) < Distance(nearest->Position(), at)) nearest = door->object;
    }
    // Each hint lasts two pauses but is renewed after one: asked for at 10 s it holds until 12,
    // and the call at 11 extends that to 13. Without renewal it runs out by itself.
    if (nearest) Hints::Lead("Arena", {nearest}, [until = Time::NowExact() + 2 * Pause] { return Time::NowExact() < until; });
}

std::vector<Ref<Object>> Arena_NaPlanecie::EnemyPoints() const {
    std::vector<Ref<Object>> points;
    for (const Ref<DungeonCrator>& ruin : ZespamowaneDungeony) {
        for (const Ref<Room>& room : ruin->spawnedRooms) {
            // Rooms without a SpamPoz add no points.
            if (Ref<SpamPoz> here = room->object->Get<SpamPoz>()) points.insert(points.end(), here->SpamPozystion.begin(), here->SpamPozystion.end());
        }
    }
    return points;
}

void Arena_NaPlanecie::UsuwanieMiejsca() {
    if (Kontener) DestroyNow(Kontener);
    // Cleared so that the next start makes a new container instead of building into the destroyed
    // one.
    Kontener = nullptr;
    ZespamowaneDungeony.clear();
    Actions::UsunZespamowanychWrogow.Raise();
    if (BoundryControll::instance) BoundryControll::instance->WylaczBoundry();
}
