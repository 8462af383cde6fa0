#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Object.h"
#include "engine/physics/Layers.h"
#include "game/common/OnLayer.h"

// The places of a room where enemies may appear: children tagged "SpamPoz" inside, "SpamPozOutside" on the hull.
class SpamPoz : public Component {
public:
    std::vector<Ref<Object>> SpamPozystion, SpamPozOutside;   // inside; outside
    LayerMask MaskaScian = LayerMask::Of({OnLayer::Platforms});

    void SprawdzamCzyJakiesSpamPozNieSaZablokowane();         // forgets those outside that another room closes in
    void FindSpamPozInChilds();

    void OnCreate();
};
