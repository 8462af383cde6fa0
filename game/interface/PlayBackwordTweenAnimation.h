#pragma once

#include <functional>
#include <vector>

#include "engine/object/Component.h"

class UITweener;

// Plays several interface movements back at once.
class PlayBackwordTweenAnimation : public Component {
public:
    std::vector<Ref<UITweener>> AnimationsT;
    void PlayBackWordAnimations(std::function<void()> NaKoniec);   // called when the longest is over
    void OdpaAkcje();

private:
    std::function<void()> NaKoniecT;
};
