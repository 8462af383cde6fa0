#pragma once

#include "game/common/goods/Zasoby.h"
#include "game/crew/tasks/FireAwareCrewAction.h"

class AsortymentStatkuSO;
class IShelf;
class TakeZasobyCollector;
class ToCoNiose;

// A habit that needs his hands: he fetches goods, and gets rid of them.
class CarryingCrewAction : public FireAwareCrewAction {
public:
    Ref<AsortymentStatkuSO> Asortyment_;

    void OnAwake() override;

protected:
    void WalkToShelf(const Ref<IShelf>& shelf);
    bool MovesOver(const Ref<IShelf>& shelf);   // somebody has come to stand in him: he goes to its other side
    bool TakeFrom(const Ref<IShelf>& shelf, bool last);   // one piece flies into his hands; false: there is none, or he holds all he can
    bool HoldsNothing() const;                            // and nothing is on its way to him

    // While he has something in his hands that nobody wants: call it each tick, as long as it is true. Without a bin he keeps it.
    bool ThrowsAway();
    Ref<Object> FindSafeBin() const;                      // the nearest; may be none

    // Something that hangs or lies about: he comes so close that he reaches it, in the air if he has to, and takes it.
    void ReachFor(const Ref<Object>& thing);
    void PickUp(Object& thing);

    // Of the storages that hold it.
    std::vector<Ref<IShelf>> StoragesWith(Zasoby::ItemType type) const;

    Ref<ToCoNiose> toCoNiose;

private:
    Ref<TakeZasobyCollector> collector;
    Ref<Object> bin;                                      // he is on his way there
};
