#pragma once

#include <numeric>
#include <utility>
#include <vector>

#include "engine/math/Random.h"
#include "engine/time/Time.h"

// Chance and choice, drawn from the game's global generator.
template <class T>
class ExtRandom {
public:
    static bool SplitChance() { return Random::Range(0, 2) == 0; }
    // True `nProbabilityFactor` times out of `nProbabilitySpace`.
    static bool Chance(int nProbabilityFactor, int nProbabilitySpace) { return Random::Range(0, nProbabilitySpace) < nProbabilityFactor; }

    static T Choice(const std::vector<T>& items) { return items.at(Draw(items)); }   // of at least one

    // As likely as its weight is large; the first one when no weight is.
    static T WeightedChoice(const std::vector<T>& items, const std::vector<int>& nWeights) {
        int left = Random::Range(0, std::accumulate(nWeights.begin(), nWeights.begin() + static_cast<std::ptrdiff_t>(items.size()), 0));
        for (size_t i = 0; i < items.size(); ++i) {
            if (left < nWeights[i]) return items[i];
            left -= nWeights[i];
        }
        return items.at(0);
    }

    static std::vector<T> Shuffle(const std::vector<T>& items) {
        std::vector<T> left = items;
        return Shuffle(std::move(left));
    }
    static std::vector<T> Shuffle(std::vector<T>&& items) {   // leaves the list empty
        std::vector<T> shuffled;
        shuffled.reserve(items.size());
        while (!items.empty()) {
            auto at = items.begin() + static_cast<std::ptrdiff_t>(Draw(items));
            shuffled.push_back(std::move(*at));
            items.erase(at);
        }
        return shuffled;
    }

    static void RandomizeSeed() { Random::Seed(static_cast<uint32_t>(Time::UtcMicroseconds())); }

private:
    static size_t Draw(const std::vector<T>& items) { return static_cast<size_t>(Random::Range(0, static_cast<int>(items.size()))); }
};
