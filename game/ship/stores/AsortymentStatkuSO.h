#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Asset.h"
#include "game/ship/stores/IShelf.h"

class IMaszyna;

// Where things are aboard, for whoever brings or fetches something. Who stands here adds himself while he is active.
class AsortymentStatkuSO : public Asset {
public:
    std::vector<Ref<IShelf>> Magazyny;               // storages; trays may be among them
    std::vector<Ref<IShelf>> PolkiDoUzupelniania;    // shelves to be kept full
    std::vector<Ref<Object>> Kosze;                  // bins
    std::vector<Ref<IMaszyna>> BoilRoomListPolki, GreenHousePotetoList;   // machines of boiler rooms, of greenhouses

    Ref<Object> GetNajblizszyKosz(Vector3 Pozycja) const;   // the nearest bin; may be none
    bool CzyJestPaliwo() const;                      // a storage holds fuel
};
