/*
 * Names the sound asset's limits, scopes and nested play settings to the engine's describing
 * macros.
 */
#include "game/common/AudioEvent_.h"

#include "engine/object/Describe.h"

DESCRIBE_ENUM(AudioEvent_::LimitScope, Global, Emitter, Nearby)
DESCRIBE(AudioEvent_, CullDistance, Priority, MinInterval, MaxSimultaneous, PlaybackLimitScope, LimitRadius)
DESCRIBE(AudioEvent_::AudioEventComposet, AudioEvent, Source, Vel)
