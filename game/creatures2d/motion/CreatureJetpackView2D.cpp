/*
 * Slides jetpack pods between a stowed and a deployed place and draws a flickering flame line
 * below a nozzle while there is thrust. After each update the jetpack's deployment and thrust, or
 * fixed preview values, drive the pods. The deployment applied last is remembered, so slides move
 * only when it changes; a reset stows them and forgets it.
 */
#include "game/creatures2d/motion/CreatureJetpackView2D.h"

#include "engine/object/Describe.h"
#include "engine/render/LineRenderer.h"
#include "engine/time/Time.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/motion/CreatureJetpack2D.h"

DESCRIBE(CreatureJetPod2D, slide, stowedPosition, deployedPosition, nozzle, demoExhaust, exhaustLength)
DESCRIBE(CreatureJetpackView2D, jetpack, pods, showDemoExhaust, hideWhenFullyStowed, ApplyView, ResetView)

namespace {

void Show(const Ref<Object>& object, bool visible) {
    if (object->ActiveSelf() != visible) object->SetActive(visible);
}

void Switch(const Ref<LineRenderer>& line, bool on) {
    if (line->Enabled() != on) line->SetEnabled(on);
}

}

void CreatureJetpackView2D::OnCreate() {
    creature = object->Get<ProceduralCreature2D>();
    if (!jetpack) jetpack = object->Get<CreatureJetpack2D>();
}

void CreatureJetpackView2D::ResetView() {
    // With -1 stored, a deployment of 0 or more counts as a change, so the next ApplyView places
    // the slides again.
    previousDeployment = -1;
    for (const CreatureJetPod2D& pod : pods) {
        if (pod.slide) {
            pod.slide->SetLocalPosition(pod.stowedPosition);
            if (hideWhenFullyStowed) Show(pod.slide, false);
        }
        if (pod.demoExhaust) Switch(pod.demoExhaust, false);
    }
}

void CreatureJetpackView2D::ApplyView(bool previewDeployed) {
    const float deployment = previewDeployed ? 1 : jetpack ? jetpack->Deployment : 0;
    const float thrust = previewDeployed ? 0.65f : jetpack ? jetpack->Thrust : 0;
    // A deployment up to 0.005 counts as fully stowed, which hides the slide and puts out the
    // flame, unless hiding is switched off.
    const bool visible = deployment > 0.005f || !hideWhenFullyStowed;
    for (size_t i = 0; i < pods.size(); ++i) {
        const CreatureJetPod2D& pod = pods[i];
        if (pod.slide) {
            Show(pod.slide, visible);
            if (deployment != previousDeployment) {
                pod.slide->SetLocalPosition(Lerp(pod.stowedPosition, pod.deployedPosition, SmoothStep(0, 1, deployment)));
            }
        }
        if (!pod.demoExhaust) continue;
        // DrawExhaust reads the nozzle without a check, so a pod without one must not burn.
        const bool burning = visible && thrust > 0.01f && showDemoExhaust && pod.nozzle;
        Switch(pod.demoExhaust, burning);
        if (burning) DrawExhaust(pod, static_cast<int>(i), thrust);
    }
    previousDeployment = deployment;
}

void CreatureJetpackView2D::DrawExhaust(const CreatureJetPod2D& pod, int index, float thrust) const {
    const float size = creature ? creature->SizeScale() : 1;
    // Swings between 0.86 and 1; the index shifts the phase, so that neighbouring pods don't
    // flicker in step.
    const float flicker = 0.93f + 0.07f * std::sin(2 * static_cast<float>(index) + 37 * Time::Now());
    const Vector3 from = pod.nozzle->Position();
    LineRenderer& line = *pod.demoExhaust;
    line.worldSpace = true;
    const Vector3 up = pod.nozzle->ToWorld().up.Normalized();   // of a mirrored pod too
    // Thrust 0.65 at size 1 and length 0.7 gives a flame of 0.39 to 0.455.
    line.points.assign({from, from - up * (thrust * size * pod.exhaustLength * flicker)});
    line.look.startWidth = thrust * size * 0.15f;
}
