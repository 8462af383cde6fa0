/*
 * Searches one list of names and trees in both directions, from the front, so the first entry wins
 * when a name or a tree stands in it twice.
 */
#include "game/crew/mind/ManagerZadan.h"

#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/object/Describe.h"

DESCRIBE(ManagerZadan::ZadaniaBH, Nazwa, Bh)
DESCRIBE(ManagerZadan, BibliotekaZadan)

Ref<TreeAsset> ManagerZadan::GetByName(const std::string& name) const {
    for (const ZadaniaBH& one : BibliotekaZadan) {
        if (one.Nazwa == name) return one.Bh;
    }
    return nullptr;
}

std::string ManagerZadan::NameZadaniaPoBH(const Ref<TreeAsset>& tree) const {
    for (const ZadaniaBH& one : BibliotekaZadan) {
        if (one.Bh == tree) return one.Nazwa;
    }
    return {};
}
