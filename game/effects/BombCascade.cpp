/*
 * Counts the different bombs of one chain reaction and reports the number as a milestone. Blast
 * finds the source's chain, counts the source and keeps the chain current until the returned scope
 * ends; a bomb enabled meanwhile takes it over in OnEnable. Bombs and scopes share ownership of
 * the chain.
 */
#include "game/effects/BombCascade.h"

#include "engine/data/Guid.h"
#include "engine/object/Describe.h"
#include "game/common/GameplayMilestones.h"
#include "game/save/DataCr.h"
#include "game/save/ObiektZapisywalny.h"
#include "game/save/records/AchievementState.h"

DESCRIBE(BombCascadeMember)

static Shared<AchievementState> Saved() { return DataCr::instance ? DataCr::instance->InstDataKlas->Achievements : nullptr; }

BombCascade::BombCascade() : achievements(Saved()) {
    if (achievements) visit = achievements->VisitId;
}

void BombCascade::Exploded(const std::string& bomb) {
    // A known id ends here. So does a chain begun under another save record or visit, which no
    // longer reports.
    if (!bombs.Add(bomb) || !achievements || achievements != Saved() || achievements->VisitId != visit) return;
    GameplayMilestones::Report(MilestoneKind::BombCascade, nullptr, "", 0, static_cast<int>(bombs.size()));
}

BombCascade::Scope BombCascade::Blast(Object& source) {
    std::shared_ptr<BombCascade> chain = From(source);
    if (Ref<BombCascadeMember> bomb = source.GetAbove<BombCascadeMember>(true)) chain->Exploded(bomb->BombId);
    return Scope(std::move(chain));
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
        // "BombaOdliczanie(Clone)" is cut to "BombaOdliczanie"; a name without the mark is
        // compared whole.
        if (at->name.substr(0, at->name.find("(Clone)")) == "BombaOdliczanie") return true;
    }
    return false;
}

void BombCascade::Inherit(Object& spawned, std::shared_ptr<BombCascade> cascade) {
    if (IsBomb(spawned)) spawned.GetOrAdd<BombCascadeMember>()->Cascade = std::move(cascade);
}

void BombCascadeMember::OnEnable() {
    Cascade = BombCascade::Current;
    // A new id at each enabling lets a reused object count as another bomb.
    BombId = Guid::New();
}
