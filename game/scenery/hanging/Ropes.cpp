/*
 * Hangs ropes as three-knot splines and draws them as lines. LinaSkrypt moves the knots each
 * LateUpdate, and SplineToLineRenderer has to sample them after that, or the line trails by a
 * frame. LineRef puts the rope's end on a holder and destroys its own object once that holder is
 * gone or off. Holders list themselves in MyFunction while enabled. ObjectPullerLina works apart
 * from these, with a straight line of two points.
 */
#include "game/scenery/hanging/Ropes.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/render/LineRenderer.h"
#include "engine/time/Time.h"
#include "game/common/MyFunction.h"

DESCRIBE(SplineContainer, points)
DESCRIBE(LinaSkrypt, PunktPoczatkowy, PunktKoncowy, splineContainer, SrodekObj, SrodekForRender, IleProcentZaDluga, DlugoscLiny, Inicjalizacja)
DESCRIBE(LineRef, LinaSkryptSkr, ZaczepionyDo, UchwytyDoKtorychNiePrzyczepiaj, ZaczepDo, OnUchwytDisable, Wylacz, UpdateCoPolSek)
DESCRIBE(OnEnableAddToLinaUchwyt, MyFunctionSkr, UchwytSklepu, OnDisableEvent)
DESCRIBE(SplineToLineRenderer, splineContainer, resolution, lineRenderer)
DESCRIBE(ObjectPullerLina, Target, PullSpeed, MinDistance, _LineRenderer)

void SplineContainer::OnCreate() {
    for (Vector3 point : points) spline.Add(point);
}

// --- The rope

void LinaSkrypt::OnCreate() {
    if (!splineContainer) splineContainer = object->Get<SplineContainer>();
    // Start, middle, end: RysujLine addresses the knots by these indices. An unset object still
    // gets a knot at zero, which keeps the order.
    for (const Ref<Object>& knot : {PunktPoczatkowy, SrodekObj, PunktKoncowy}) splineContainer->spline.Add(knot ? knot->Position() : Vector3());
}

void LinaSkrypt::Inicjalizacja() {
    DlugoscLiny = Distance(PunktPoczatkowy->Position(), PunktKoncowy->Position()) * (1 + IleProcentZaDluga);
}

void LinaSkrypt::RysujLine() {
    if (!PunktPoczatkowy || !PunktKoncowy) return;
    Vector3 start = PunktPoczatkowy->Position(), end = PunktKoncowy->Position();
    // A length of 5 over a distance of 4 leaves slack 1, so the middle hangs 0.5 below the
    // midpoint. Over a distance of 6 the slack is 0 and the rope is straight.
    float slack = Clamp(DlugoscLiny - Distance(start, end), 0, std::max(DlugoscLiny, 0.0f));
    SrodekObj->SetPosition((start + end) * 0.5f - Vector3(0, slack / 2, 0));
    std::vector<Spline::Knot>& knots = splineContainer->spline.knots;
    if (knots.size() < 3) return;
    Object& space = *splineContainer->object;
    knots[0].position = space.PointToLocal(start);
    knots[1].position = space.PointToLocal((SrodekForRender ? SrodekForRender : SrodekObj)->Position());
    knots[2].position = space.PointToLocal(end);
}

// --- What it hangs on

void LineRef::ZaczepDo(Ref<Object> Obj) {
    // The end must be in place before Inicjalizacja, which measures the length from where it is
    // now. As a child of the holder it then moves along with it.
    LinaSkryptSkr->PunktKoncowy->SetPosition(Obj->Position());
    LinaSkryptSkr->PunktKoncowy->SetParent(Obj);
    LinaSkryptSkr->Inicjalizacja();
    ZaczepionyDo = Obj;
    CallLater("UpdateCoPolSek", 0, 0.5f);
}

void LineRef::UpdateCoPolSek() {
    if (!ZaczepionyDo || !ZaczepionyDo->ActiveSelf()) Wylacz();
}

void LineRef::OnUchwytDisable() {
    Wylacz();
    CancelCalls("UpdateCoPolSek");
}

void LineRef::Wylacz() { Destroy(object); }

void OnEnableAddToLinaUchwyt::OnEnable() {
    if (UchwytSklepu) MyFunctionSkr->UchwytSklepu = object;
    auto& holders = MyFunctionSkr->LinaUchwyty;
    // Being enabled again must not list the holder twice.
    if (std::find(holders.begin(), holders.end(), object) == holders.end()) holders.emplace_back(object);
}

void OnEnableAddToLinaUchwyt::OnDisable() {
    // Listeners run while the holder is still in the list.
    OnDisableEvent.Raise();
    std::erase(MyFunctionSkr->LinaUchwyty, Ref<Object>(object));
}

// --- Lines

void SplineToLineRenderer::Start() {
    if (!lineRenderer) lineRenderer = object->Get<LineRenderer>();
    DrawSpline();
}

void SplineToLineRenderer::DrawSpline() {
    if (!splineContainer || splineContainer->spline.knots.empty()) {
        Log::Error("Spline Container is not assigned or empty.", this);
        return;
    }
    if (resolution < 2) return;   // no line has fewer points
    splineContainer->spline.Sample(resolution, lineRenderer->points);
    for (Vector3& point : lineRenderer->points) {
        // The samples are read as being in this object's space, so the container should share its
        // transform.
        point = object->PointToWorld(point);
        point.z = 0;
    }
}

void ObjectPullerLina::Update() {
    if (!Target) {
        if (_LineRenderer) _LineRenderer->SetEnabled(false);
        return;
    }
    Vector3 from = object->Position(), way = Target->Position() - from;
    float distance = way.Length();
    // With both at one spot there is no direction: the division is skipped and the target keeps
    // its angle.
    way = distance < 1e-5f ? Vector3() : way / distance;
    if (distance >= 1e-5f) Target->SetAngle(AngleOf(way) - 90);
    if (distance > MinDistance) {
        // The goal lies one unit from the puller, whatever MinDistance is; that only decides when
        // pulling starts. PullSpeed is a smoothing time, so a larger value pulls more slowly.
        Target->SetPosition(SmoothDamp(Target->Position(), from + way, _kierunekDoTargetu, PullSpeed, Time::Delta()));
    }
    _LineRenderer->points = {from, Target->Position()};
    _LineRenderer->SetEnabled(true);
}
