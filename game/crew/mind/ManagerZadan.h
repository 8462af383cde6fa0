#pragma once

#include <string>
#include <vector>

#include "engine/object/Asset.h"

class TreeAsset;

// The behaviour trees of the crew by name.
class ManagerZadan : public Asset {
public:
    struct ZadaniaBH {
        std::string Nazwa;
        Ref<TreeAsset> Bh;
    };

    std::vector<ZadaniaBH> BibliotekaZadan;

    Ref<TreeAsset> GetByName(const std::string& name) const;          // none when missing
    std::string NameZadaniaPoBH(const Ref<TreeAsset>& tree) const;    // empty when missing
};
