/*
 * Keeps a row of pieces long enough to cover the camera's view, taking new ones from a pool and
 * handing back those that have left it. LateUpdate repeats Sprawdzaj until a pass changes nothing;
 * Add and Remove report a change by clearing WszystkoJestOk. New pieces are laid against the ends
 * of the row, so activeObjects needs one piece to begin with and Prefaby at least one template.
 * When a shared starfield is active, each piece that joins at either end is passed to it, so that
 * its own stars are silenced.
 */
#include "game/sky/space/BacgroundScroller.h"

#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/render/Camera.h"
#include "game/sky/space/CameraStarfield.h"

DESCRIBE(Objekt_Bg, boundry)
DESCRIBE(BacgroundScroller, SpawnPoolName, Prefaby, activeObjects, sharedStarfield, PozYToSpam, myCamera, NieLosuj, IndexPrefUzyty, WszystkoJestOk)

Vector3 Objekt_Bg::PozycjaXStart() const { return boundry->Position() - boundry->LocalScale() * 0.5f; }
Vector3 Objekt_Bg::PozycjaXKoncowa() const { return boundry->Position() + boundry->LocalScale() * 0.5f; }
float Objekt_Bg::Width() const { return boundry->LocalScale().x; }

void BacgroundScroller::OnCreate() {
    // A fixed seed, so the pieces drawn by chance follow the same sequence each time.
    MyRand.emplace(1);
    if (!myCamera) myCamera = Camera::Main();
}

void BacgroundScroller::OnEnable() {
    if (sharedStarfield && sharedStarfield->object->Active()) {
        // The starfield gives the pieces their stars back when it is disabled, so they are
        // reported again here; it skips those it already knows.
        for (const Ref<Objekt_Bg>& piece : activeObjects) sharedStarfield->SuppressSegment(piece);
    }
    looks = false;
}

// Whenever the camera or the row moved, or a fast one would see where the last piece ends.
void BacgroundScroller::LateUpdate() {
    if (!myCamera) myCamera = Camera::Main();
    if (!myCamera) return;
    Vector3 eye = myCamera->object->Position() - object->Position();
    if (looks && eye == lookedFrom) return;
    lookedFrom = eye;
    looks = false;   // a row that is far behind takes another frame
    // A pass adds at most one piece at each end, so a long gap takes several. If 101 are not
    // enough, looks stays false and the next frame goes on.
    for (int tries = 0; tries <= 100 && !looks; ++tries) looks = Sprawdzaj();
}

Vector3 BacgroundScroller::PointOnScreen(Vector3 world) const { return myCamera->WorldToViewport(world); }

bool BacgroundScroller::Sprawdzaj() {
    if (activeObjects.empty()) return WszystkoJestOk;
    WszystkoJestOk = true;
    // A new piece begins where the row ended, which was still inside the limit, so the same pass
    // cannot remove it again. Adding comes before removing for another reason too: a single piece
    // that has left the view first gets a neighbour, and the row keeps an end to build on.
    constexpr float Left = -0.1f, Right = 1.1f;   // a little beyond the view
    if (PointOnScreen(activeObjects.back()->PozycjaXKoncowa()).x < Right) SpamujZPrawej();
    if (PointOnScreen(activeObjects.front()->PozycjaXStart()).x > Left) SpamujeZLewej();
    if (PointOnScreen(activeObjects.front()->PozycjaXKoncowa()).x < Left) UsunZlewej();
    if (!activeObjects.empty() && PointOnScreen(activeObjects.back()->PozycjaXStart()).x > Right) UsunZPrawej();
    for (const Ref<Objekt_Bg>& piece : activeObjects) {
        if (piece->boundry->ActiveSelf()) piece->boundry->SetActive(false);
    }
    return WszystkoJestOk;
}

// Any whole number will do as index: of 4 templates, 6 means number 2 and -1 means number 3. The
// new piece is placed before the old ones go, since it takes its x from the first of them.
void BacgroundScroller::BeginWith(int index) {
    const int count = static_cast<int>(Prefaby.size()), first = ((index % count) + count) % count;
    const Ref<Objekt_Bg> piece = Add(first, activeObjects.front()->boundry->Position().x);
    for (const Ref<Objekt_Bg>& former : activeObjects) Remove(former);
    activeObjects = {piece};
    IndexPrefUzyty = (first + 1) % count;
    looks = false;
}

Ref<Objekt_Bg> BacgroundScroller::Add(int index, float x) {
    WszystkoJestOk = false;
    const Ref<Objekt_Bg>& source = Prefaby[static_cast<size_t>(index)];
    // The box only serves for measuring; switched off in the template, it is off in new copies as
    // well.
    source->boundry->SetActive(false);
    Ref<Object> piece = Pools::Get(SpawnPoolName).Take(source->object, Vector3(x, PozYToSpam, 0), {}, object);
    Vector3 place = piece->LocalPosition();
    // Sets the height a second time, now as a local one, so that PozYToSpam counts from the row
    // and not from the world's origin.
    piece->SetLocalPosition({place.x, PozYToSpam, place.z});
    return piece->Get<Objekt_Bg>();
}

void BacgroundScroller::SpamujZPrawej() {
    int count = static_cast<int>(Prefaby.size()), index = MyRand->Range(0, count);
    if (NieLosuj) {
        index = IndexPrefUzyty;
        IndexPrefUzyty = (IndexPrefUzyty + 1) % count;
    }
    // Pieces are placed by their middle: after an end at 14, one that is 8 wide goes to 18.
    float x = activeObjects.back()->PozycjaXKoncowa().x + Prefaby[static_cast<size_t>(index)]->Width() / 2;
    activeObjects.push_back(Add(index, x));
    if (sharedStarfield && sharedStarfield->object->Active()) sharedStarfield->SuppressSegment(activeObjects.back());
}

void BacgroundScroller::SpamujeZLewej() {
    const int count = static_cast<int>(Prefaby.size());
    // In turn, the row ends with the template before IndexPrefUzyty, so the one wanted on the left
    // lies a whole row and one more before it. With 4 templates, IndexPrefUzyty 1 and the pieces
    // 2, 3, 0 this is 1 - 3 - 1 = -3, which wraps to 1.
    int index = MyRand->Range(0, count);
    // In turn here too, or a place would have another sky for whoever comes back to it.
    if (NieLosuj) index = (((IndexPrefUzyty - static_cast<int>(activeObjects.size()) - 1) % count) + count) % count;
    float x = activeObjects.front()->PozycjaXStart().x - Prefaby[static_cast<size_t>(index)]->Width() / 2;
    activeObjects.insert(activeObjects.begin(), Add(index, x));
    if (sharedStarfield && sharedStarfield->object->Active()) sharedStarfield->SuppressSegment(activeObjects.front());
}

void BacgroundScroller::Remove(const Ref<Objekt_Bg>& piece) {
    WszystkoJestOk = false;
    // A piece that the pool does not take back is destroyed instead.
    if (!Pools::Get(SpawnPoolName).GiveBack(piece->object)) Destroy(piece->object);
}

// The turn stays as it is, because it belongs to the right end; SpamujeZLewej works out its own
// from the length of the row.
void BacgroundScroller::UsunZlewej() {
    Remove(activeObjects.front());
    activeObjects.erase(activeObjects.begin());
}

void BacgroundScroller::UsunZPrawej() {
    Remove(activeObjects.back());
    activeObjects.pop_back();
    if (!NieLosuj) return;
    const int count = static_cast<int>(Prefaby.size());
    IndexPrefUzyty = (IndexPrefUzyty + count - 1) % count;   // it comes again there
}
