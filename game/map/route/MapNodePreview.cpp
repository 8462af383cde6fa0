/*
 * Gathers what may be told of a place on the route before it is visited, and shows it in a panel
 * beside the map. FromPlace turns a place into plain data, Describe turns that data into text, and
 * ShowPreview puts it into the description window or, without one, into two labels. Initialize
 * must come first, because it records where the panel rests and what closing means. ShowChoice
 * then opens the question with the details folded away, and ShowPreview unfolds them.
 */
#include "game/map/route/MapNodePreview.h"

#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/text/TextPictures.h"
#include "engine/ui/Label.h"
#include "game/common/goods/Bibl_AllZasoby.h"
#include "game/interface/texts/OknoZOpisem.h"
#include "game/interface/Themes.h"
#include "game/items/store/MyResources.h"
#include "game/places/Dane_O_Miejscu.h"

DESCRIBE(MapNodePreviewHud, choiceTitle, panel, descriptionWindow, placeTitle, details, confirmButton, closeButton, slideDuration, ClosePreview)

// --- What is known

std::string MapNodePreviewData::Translate(const std::string& term, const std::string& fallback) { return Language::Has(term) ? Language::Text(term) : fallback; }

// Difficulty is not filled in here, so Describe writes "no data" for it.
MapNodePreviewData MapNodePreviewData::FromPlace(const Dane_O_Miejscu& place) {
    using enum RodzajMiejsca::Rodzaj;
    MapNodePreviewData known;
    // The ending is the one that MapRouteNames::Place gives to a side place, as in
    // "area-2-stage-3-choice". The same kind of place on the main way is named as an ordinary
    // pirate ship further down.
    if (place.Rodzaj == StatekPirackiLabirynt && place.RouteNodeId.ends_with("-choice")) {
        known.Title = Translate("Map/PrisonShipTitle", "Statek więzienie");
        known.Description = Translate("Map/PrisonShipDescription", "Może tu być Twój zamrożony załogant.");
        return known;
    }
    if (place.Rodzaj == Asteroida) known.Title = Translate("Map/Asteroid", "Asteroida");
    else if (place.Rodzaj == Planeta) known.Title = Translate("Map/Planet", "Planeta");
    else known.Title = Translate("Map/PirateShip", "Statek piracki");
    // A list that is there counts as known even if it is empty. Without one, Resources stays
    // absent.
    known.ResourcesKnown = place.setMiejsca && place.setMiejsca->ZasobyDoZespamowania;
    if (!known.ResourcesKnown) return known;
    known.Resources = New;
    for (const IleResourcow& one : place.setMiejsca->ZasobyDoZespamowania) {
        // Amounts of zero or less are dropped. If nothing remains, the list is known but empty,
        // and the panel shows the same words as for an unknown one.
        if (one.Ilosc > 0) known.Resources->push_back(one);
    }
    return known;
}

// --- The panel

void MapNodePreviewHud::Initialize(std::function<void()> closeT) {
    close = std::move(closeT);
    // Must be read before the first slide, since ShowPreview moves the panel aside and uses this
    // position as the goal.
    restingPosition = panel->AnchoredPosition();
    confirmButton->object->SetActive(false);
    closeButton->onClick.Add(this, &MapNodePreviewHud::ClosePreview);
    Hide();
}

void MapNodePreviewHud::ShowChoice() {
    // The object has to be active before StartPulse is called, which does nothing on an inactive
    // one.
    object->SetActive(true);
    const std::string choose = MapNodePreviewData::Translate("Map/ChooseRoute", "Wybierz trasę");   // each time: the language may be another one
    confirmButton->SetOneLineText(choose);
    closeButton->SetOneLineText(MapNodePreviewData::Translate("Map/Close", "Zamknij"));
    choiceTitle->_textLabel->SetText(choose);
    choiceTitle->object->SetActive(true);
    StartPulse();
    panel->object->SetActive(false);
}

// Builds the text from the top down: description if there is one, difficulty, known resources one
// to a line, and a last line that leaves other resources open.
std::string MapNodePreviewHud::Describe(const MapNodePreviewData& data) const {
    auto text = [](const char* term, const char* fallback) { return MapNodePreviewData::Translate(term, fallback); };
    const std::string nothing = text("Map/NoData", "Brak danych");
    std::string all;
    if (data.Description) all += *data.Description + "\n\n";
    all += text("Map/Difficulty", "Trudność") + "\n" + data.Difficulty.value_or(nothing) + "\n\n";
    all += text("Map/KnownResources", "Znane zasoby") + "\n";
    if (!data.ResourcesKnown || !data.Resources || data.Resources->empty()) {
        all += nothing;
    } else {
        const Ref<MojeZasoby>& purse = MojeZasoby::instance;
        // Without a purse or library the name stays empty, and the line falls back to the name of
        // the resource type.
        const Ref<Bibl_AllZasoby> library = purse && purse->myResources ? purse->myResources->biblAllZasoby : nullptr;
        for (const IleResourcow& one : data.Resources) {
            const std::string type = Zasoby::NameOf(one.Typ), name = library ? library->GetItemName(one.Typ) : "";
            // The picture tag is written when a picture of that name is found; otherwise the line
            // begins with the name.
            if (!name.empty() && TextPictures::Find(nullptr, name)) all += "<sprite name=\"" + name + "\"> ";
            all += MapNodePreviewData::Translate(name.empty() ? type : name, type) + "  " + std::to_string(one.Ilosc) + "\n";
        }
    }
    return all + "\n" + text("Map/OtherResources", "Inne zasoby") + ": ?";
}

void MapNodePreviewHud::ShowPreview(const MapNodePreviewData& data) {
    // Read before the panel is activated, because afterwards it would be true each time. It keeps
    // the panel from sliding in again when the player merely looks at another place.
    const bool wasOpen = panel->object->ActiveSelf();
    confirmButton->object->SetActive(false);
    panel->object->SetActive(true);
    if (descriptionWindow) return descriptionWindow->SetMapText(data.Title, Describe(data));
    placeTitle->_textLabel->SetText(data.Title);
    details->_textLabel->SetText(Describe(data));
    if (wasOpen) return;
    Tweens::Kill(panel);
    panel->SetAnchoredPosition(restingPosition + Vector2(80, 0));
    // The tween's functions hold the panel itself and not this component. The slide runs from 80
    // units to the right back to the resting position.
    const Ref<RectTransform> sliding = panel;
    Tweens::To(sliding, [sliding] { return sliding->AnchoredPosition(); }, [sliding](Vector2 now) { sliding->SetAnchoredPosition(now); }, restingPosition, slideDuration)
        .SetEase(Ease::OutCubic)
        .SetRealTime();
}

void MapNodePreviewHud::Hide() {
    StopPulse();
    Tweens::Kill(panel);
    object->SetActive(false);
}

// The panel does not hide itself here: whoever gave the function decides what closing means.
// Without a function nothing happens.
void MapNodePreviewHud::ClosePreview() {
    if (close) close();
}

// --- The question breathes

void MapNodePreviewHud::StartPulse() {
    // A pulse that already runs is left alone. Starting again in the middle of one would take an
    // enlarged scale, say 1.03, for the resting one, and the title would grow a little each time.
    if (titlePulse || !choiceTitle || !object->Active()) return;
    titleRestingScale = choiceTitle->object->LocalScale();
    titlePulse = Tweens::Scale(choiceTitle->object, titleRestingScale * 1.045f, 0.9f);
    titlePulse.SetEase(Ease::InOutSine).SetLoops(-1, LoopKind::ThereAndBack).SetRealTime();
}

void MapNodePreviewHud::StopPulse() {
    if (!titlePulse) return;
    titlePulse.Kill();
    // The pulse may be stopped at any size, so the resting scale is written back.
    if (choiceTitle) choiceTitle->object->SetLocalScale(titleRestingScale);
}

void MapNodePreviewHud::OnEnable() { StartPulse(); }
void MapNodePreviewHud::OnDisable() { StopPulse(); }
void MapNodePreviewHud::OnDestroy() { StopPulse(); }
