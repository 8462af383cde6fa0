/*
 * Decides when a hint reaches the player, in words on the banner or with arrows as well. Tell()
 * looks the hint up and hands it to Say(), which checks the count in the saved game and the pause
 * before the banner gets it. Lead() files an errand instead; Update() picks the first that still
 * holds, lets it settle, and has Follow() set its arrows and say its words. Errands point into the
 * one list of All(), and the order there is their precedence.
 */
#include "game/hints/Hints.h"

#include <algorithm>
#include <utility>

#include "engine/data/Content.h"
#include "engine/data/Json.h"
#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/common/Moment.h"
#include "game/controls/ControlSystemManager.h"
#include "game/hints/PointerManager.h"
#include "game/save/DataCr.h"

DESCRIBE_ENUM(Urgency, News, Help, Warning)
DESCRIBE(Hint, words, savedAs, times, seconds, pause, urgency)
DESCRIBE(Hints)

static std::vector<Hint> ReadAll() {
    std::vector<Hint> hints;
    Reading reading;
    reading.file = "terms/hints.json";
    std::string text;
    Content::Read(reading.file, text);
    const JsonText file = JsonText::Parse(std::move(text), reading.file);
    for (const auto& [name, term] : file.Top().Members()) {
        const Json hint = term["hint"];
        if (hint.IsMissing()) continue;
        hints.push_back({.name = std::string(name)});
        ValueTypeOf<Hint>().Read(hint, &hints.back(), reading);
    }
    return hints;
}

const std::vector<Hint>& Hints::All() {
    // Read once, at the first call, and not changed after that: errands, ranks and the callbacks
    // in Say() rely on these addresses.
    static const std::vector<Hint> hints = ReadAll();
    return hints;
}

static const Hint* Find(const std::string& name) {
    const auto found = std::ranges::find(Hints::All(), name, &Hint::name);
    if (found != Hints::All().end()) return &*found;
    Log::Error("content/terms/hints.json has no \"" + name + "\" with a \"hint\"");
    return nullptr;
}

static std::string SavedAs(const Hint& hint) { return hint.savedAs.empty() ? hint.name + "Told" : hint.savedAs; }

static std::string WordsOf(const Hint& hint, Hints::Values values) {
    return Format(Language::Text(ForControls(hint.words.empty() ? hint.name : hint.words)), values);
}

std::string ForControls(const std::string& term) {
    using Controls = ControlSystemManager;
    const ControlType type = Controls::Instance ? Controls::Instance->ActiveControlType : Controls::GetDefaultControlType();
    const std::string here = term + (Controls::UsesPhysicalJoystick(type) ? "/Gamepad" : "/Phone");
    return !Controls::UsesKeyboardMouse(type) && Language::Has(here) ? here : term;
}

// --- Words

void Hints::Tell(const std::string& name, Holds holds, Values values) {
    const Hint* hint = Find(name);
    if (hint && instance) instance->Say(*hint, [words = WordsOf(*hint, values)] { return words; }, std::move(holds));
}

void Hints::Tell(const std::string& name, Holds holds, std::function<int()> first, std::function<int()> second) {
    const Hint* hint = Find(name);
    // Both numbers are fetched anew whenever the banner asks for the text, so the functions must
    // stay callable as long as the message waits.
    if (hint && instance) instance->Say(*hint, [=] { return WordsOf(*hint, {first(), second()}); }, std::move(holds));
}

bool Hints::Tells(const std::string& name) { return MagaerKomunikatow::instance && MagaerKomunikatow::instance->Says(name); }

bool Hints::Knows(const std::string& name) {
    const Hint* hint = Find(name);
    // What may be told without limit, with `times` 0, is never known. While he is still reading it
    // for the last time it doesn't count as known either.
    return hint && hint->times > 0 && DataCr::instance && DataCr::instance->LoadInt(SavedAs(*hint)) >= hint->times && !Tells(name);
}

void Hints::Learnt(const std::string& name) {
    const Hint* hint = Find(name);
    if (hint && DataCr::instance && DataCr::instance->LoadInt(SavedAs(*hint)) < hint->times) DataCr::instance->SaveInt(SavedAs(*hint), hint->times);
}

void Hints::Say(const Hint& hint, std::function<std::string()> words, Holds holds) {
    constexpr float Soon = 3;   // s
    const Ref<MagaerKomunikatow>& banner = MagaerKomunikatow::instance;
    if (words().empty() || !banner || !DataCr::instance || (Moment::OpeningTells() && hint.urgency != Urgency::Warning)) return;
    const std::string key = SavedAs(hint);
    const int told = std::max(DataCr::instance->LoadInt(key), 0);
    const double* quiet = quietUntil.Find(hint.name);
    // A hint on the banner passes, so that its numbers can still change. Otherwise, with `times`
    // 3, counts of 0, 1 and 2 let it through and 3 does not; quietUntil holds it back for `pause`
    // seconds after the last glance.
    if (!banner->Says(hint.name) && ((hint.times > 0 && told >= hint.times) || (quiet && Time::NowExact() < *quiet))) return;
    // Said at 100 s, it has until 103 s to get onto the banner, and once there it holds for as
    // long as it is shown. News get no such limit, as they may wait.
    if (!holds && hint.urgency != Urgency::News) holds = [name = hint.name, latest = Time::NowExact() + Soon] { return Time::NowExact() < latest || MagaerKomunikatow::instance->Says(name); };
    const auto seen = [this, &hint, key, told] {
        DataCr::instance->SaveInt(key, told + 1);
        quietUntil[hint.name] = Time::NowExact() + hint.pause;
    };
    banner->Tell({.text = std::move(words), .seconds = hint.seconds, .urgency = hint.urgency, .holds = std::move(holds), .seen = seen,
                  .key = hint.name, .rank = static_cast<int>(&hint - All().data())});
}

// --- Arrows

void Hints::Lead(const std::string& name, std::vector<Ref<Object>> places, Holds holds, Values values) {
    const Hint* hint = Find(name);
    if (!hint || !instance) return;
    // A hint has one errand at most, so a new call replaces the old places and words. The
    // insertion below keeps errands sorted by address, which is the order in All(). `holds` must
    // not be empty, for First() calls it without asking.
    std::erase_if(instance->errands, [&](const Errand& one) { return one.hint == hint; });
    const auto after = std::ranges::find_if(instance->errands, [&](const Errand& one) { return one.hint > hint; });
    instance->errands.insert(after, {hint, std::move(places), std::move(holds), WordsOf(*hint, values)});
}

// Nobody is sent anywhere while an attack goes on or comes, nor with full hands: another arrow shows where that belongs.
bool Hints::IsBusy() {
    return Moment::IsNeededAboard() || !PointerManager::instance || PointerManager::instance->ShowsWhereItBelongs();
}

const Hints::Errand* Hints::First() {
    // Thins out the list for good: an errand that has lapsed comes back only through another
    // Lead().
    std::erase_if(errands, [](Errand& one) {
        std::erase_if(one.places, [](const Ref<Object>& place) { return !place || !place->Active(); });
        return one.places.empty() || !one.holds();
    });
    return errands.empty() ? nullptr : &errands.front();
}

bool Hints::HasMoreFor(const std::string& name) {
    const Hint* hint = Find(name);
    const Errand* first = instance ? instance->First() : nullptr;
    return hint && first && first->hint < hint;
}

bool Hints::IsFreeFor(const std::string& name) { return instance && !IsBusy() && !HasMoreFor(name); }

void Hints::Update() {
    constexpr float Settles = 0.5f;   // s: what flies from a shelf into somebody's hands is missing for a moment
    const Errand* first = IsBusy() ? nullptr : First();
    const Hint* hint = first ? first->hint : nullptr;
    // The clock restarts whenever the first errand changes, so arrows to a new one wait half a
    // second, while the old ones go at once.
    if (std::exchange(next, hint) != hint) nextSince = Time::NowExact();
    if (hint != leads) TakeArrowsAway();
    if (!first || Time::NowExact() - nextSince < Settles) return;
    const Ref<MagaerKomunikatow>& banner = MagaerKomunikatow::instance;
    const bool reads = banner && (banner->IsBeingRead() || banner->HasNews());
    // A new errand waits until the banner has been read and no news are left; one that already
    // leads is followed every frame.
    if (leads || !reads || hint->urgency == Urgency::Warning) Follow(*first);   // words and arrow come together
}

void Hints::Follow(const Errand& errand) {
    PointerManager& pointers = *PointerManager::instance;
    leads = errand.hint;
    // First() has dropped places that are gone, so the lists differ then and the arrows are set
    // anew.
    if (arrows != errand.places) {
        for (const Ref<Object>& place : arrows) pointers.RemovePointer(place);
        arrows = errand.places;
    }
    for (const Ref<Object>& place : arrows) {
        if (!pointers.IsThisTargetOnTheList(place)) pointers.AddPointer(place, pointers.RegularArrow, true, true, true, 0.06f, false, true);
    }
    if (Moment::Walks()) Say(*errand.hint, [words = errand.words] { return words; }, errand.holds);
}

void Hints::TakeArrowsAway() {
    if (leads && MagaerKomunikatow::instance) MagaerKomunikatow::instance->Unsay(leads->name);
    leads = nullptr;
    for (const Ref<Object>& place : std::exchange(arrows, {})) {
        if (PointerManager::instance) PointerManager::instance->RemovePointer(place);
    }
}
