/*
 * Lists each sample as it is constructed; BeginFrame publishes the totals gathered since its
 * previous call and restarts them at zero.
 */
#include "engine/time/ProfilerSample.h"

#include <utility>

namespace {

std::vector<ProfilerSample*>& Samples() {
    // Made on first use, so even samples constructed before main find it.
    static std::vector<ProfilerSample*> samples;
    return samples;
}

}

ProfilerSample::ProfilerSample(std::string name) : name(std::move(name)) { Samples().push_back(this); }

const std::vector<ProfilerSample*>& ProfilerSample::All() { return Samples(); }

void ProfilerSample::BeginFrame() {
    for (ProfilerSample* sample : Samples()) sample->last = std::exchange(sample->now, {});
}
