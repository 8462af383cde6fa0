#include "game/effects/BombCascade.h"

#include "engine/data/Guid.h"
#include "engine/object/Describe.h"
#include "game/progress/AchievementManager.h"
#include "game/progress/AchievementTracker.h"
#include "game/save/ObiektZapisywalny.h"

DESCRIBE(BombCascadeMember)

static AchievementTracker* Tracker() { return AchievementManager::Instance ? AchievementManager::Instance->Tracker.get() : nullptr; }

BombCascade::BombCascade() : tracker(Tracker()) {
    if (tracker) visit = tracker->State->VisitId;
}

void BombCascade::Exploded(const std::string& bomb) {
    AchievementTracker* now = Tracker();
    if (!bombs.Add(bomb) || !now || now != tracker || now->State->VisitId != visit) return;
    now->BombCascade(static_cast<int>(bombs.size()), !now->State->PlanetId.value_or("").empty());
}

std::shared_ptr<BombCascade> BombCascade::From(Object& source) {
    Ref<BombCascadeMember> bomb = source.GetAbove<BombCascadeMember>(true);
    if (bomb && bomb->Cascade) return bomb->Cascade;
    return Current ? Current : std::make_shared<BombCascade>();
}

bool BombCascade::IsBomb(const Object& source) {
    if (source.GetAbove<BombCascadeMember>(true)) return true;
    Ref<ObiektZapisywalny> saved = source.GetAbove<ObiektZapisywalny>(true);
    if (saved && saved->NazwaPrefabu == "BombaWSkale") return true;
    for (const Object* at = &source; at; at = at->Parent().get()) {
        if (at->name.substr(0, at->name.find("(Clone)")) == "BombaOdliczanie") return true;
    }
    return false;
}

void BombCascade::Inherit(Object& spawned, std::shared_ptr<BombCascade> cascade) {
    if (IsBomb(spawned)) spawned.GetOrAdd<BombCascadeMember>()->Cascade = std::move(cascade);
}

void BombCascadeMember::OnEnable() {
    Cascade = BombCascade::Current;
    BombId = Guid::New();
}
