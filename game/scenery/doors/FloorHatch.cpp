/*
 * Decides each frame whether the doors between two decks open or close. Crew members moving up or
 * down in the opening come first and settle it; otherwise the captain's height and his vertical
 * push decide. If neither case applies, the doors stay as they are.
 */
#include "game/scenery/doors/FloorHatch.h"

#include <cmath>

#include "engine/ai/PathAgent.h"
#include "engine/object/Describe.h"
#include "game/captain/UfoControll.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/save/MyFunction.h"
#include "game/scenery/doors/Doors.h"

DESCRIBE(FloorHatch, doors, width)

bool FloorHatch::CrewComesThrough() const {
    if (!ZalogaManager::instance) return false;
    for (const Ref<ObslugaZachowania>& member : ZalogaManager::instance->Zespamowani) {
        if (!member) continue;
        Vector3 at = object->PointToLocal(member->object->Position());
        if (std::fabs(at.x) > width / 2 || std::fabs(at.y) > 3.2f) continue;
        Ref<PathAgent> agent = member->object->Get<PathAgent>();
        // Sideways walking has little vertical speed and does not count.
        if (agent && std::fabs(agent->DesiredVelocity().y) > 0.5f) return true;
    }
    return false;
}

void FloorHatch::Update() {
    if (CrewComesThrough()) return doors->SetOpen();
    Ref<Object> captain = MyFunction::Shared()->Player;
    if (!captain) return;
    // Of his middle; his feet are 1.15 below it, his hat as far above.
    Vector3 at = object->PointToLocal(captain->Position());
    bool beside = std::fabs(at.x) > width / 2 + 0.3f || at.y < -3.2f || at.y > 1.8f;
    // While he is in the opening the doors do not close on him. Standing above at 1.15 he is out
    // of it, so they close unless he pushes down.
    bool within = !beside && at.y > -2 && at.y < 1.1f;
    Ref<UfoControll> hero = beside ? nullptr : captain->Get<UfoControll>();
    Ref<PathAgent> agent = beside ? nullptr : captain->Get<PathAgent>();
    bool walksByHimself = agent && agent->ActiveAndEnabled();
    float push = walksByHimself ? agent->DesiredVelocity().y : hero ? hero->Push().y : 0;
    if (at.y > 0 ? push < -0.4f : push > 0.3f) doors->SetOpen();
    else if (!within) doors->SetClose();
}
