#pragma once

#include <vector>

#include "engine/object/Object.h"
#include "game/common/goods/Zasoby.h"

class ObjQueueManager;

// A place where goods lie and can be brought to or taken from: Pulki. Whoever sends something there by air asks
// CzyMogePrzyjacZasob, calls WyslamPrzedmiotDoCiebie for each unit, and lets it fly to GetTransform().
class IShelf {
public:
    virtual ~IShelf() = default;
    virtual Ref<ObjQueueManager> ObjQueueManagerGet() const = 0;          // of customers; may be none
    virtual Zasoby::ItemType itemType() const = 0;                        // its main type
    virtual std::vector<Zasoby::ItemType> AkceptowaneTypy() const = 0;    // all it takes, the main type first
    virtual bool CzyMogePrzyjacZasob(Zasoby::ItemType itemType) const = 0;   // one more of it, with what is on its way
    virtual Ref<Object> GetTransform() const = 0;
    virtual void PobieramZasobZPulki(Ref<Object> KtoChcePobrac, int Ile, bool PobieramOstatni) = 0;   // one goes, the last or the first
    virtual bool CzyMamTowar() const = 0;                                 // something lies here
    virtual Vector3 WyslamPrzedmiotDoCiebie() = 0;                        // keeps a place for one; where, in its own space
    virtual void AddPrzedmiotOdrazu(int ile) = 0;                         // so many of the main type, without asking
};
