/*
 * Hands another system's current particles to this object's own system at every LateUpdate.
 */
#include "game/effects/ParticleOutline.h"

#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/render/ParticleSystem.h"

DESCRIBE(ParticleOutline, around)

void ParticleOutline::LateUpdate() { object->Get<ParticleSystem>()->SetParticles(around->Particles()); }
