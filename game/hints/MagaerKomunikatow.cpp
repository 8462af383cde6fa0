/*
 * Queues messages and shows one of them at a time. Tell() files a message in `said` or refreshes
 * the one with the same key; Update() throws out what is done, has NoteWhen() record what the
 * captain was doing, and lets Fits() and Next() choose what the banner shows. Reading time is
 * counted per message in readFor, so one that was pushed aside early can come back and finish.
 * `shown` is an id and not a pointer, because entries of `said` move when others are erased.
 */
#include "game/hints/MagaerKomunikatow.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "engine/data/Log.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "engine/ui/Label.h"
#include "engine/ui/Typewriter.h"
#include "game/common/Actions.h"
#include "game/hints/BannerPlace.h"
#include "game/hints/Hints.h"
#include "game/interface/texts/TextSize.h"
#include "game/interface/UITweener.h"

DESCRIBE(MagaerKomunikatow, TextSizeSkr, UITweenerSkr, place, Schowaj)

static const auto warns = Actions::Warn.Add([](const std::string& text) {
    if (MagaerKomunikatow::instance) MagaerKomunikatow::instance->Warn(text, 0);
});

static constexpr const char *Plain = "", *Lesson = "lesson";   // keys
static constexpr float Glance = 2;                             // s after which he knows what it is about

// s, for who plays meanwhile.
static float TimeToRead(const std::string& text) {
    // Counted in bytes: 50 of them take 4 s.
    constexpr float EachLetter = 0.08f;
    return EachLetter * static_cast<float>(text.size());
}

// --- What is said

void MagaerKomunikatow::WyswietlKomunikat(const std::string& Komunikat) {
    Log::Message("WyswietlKomunikat");
    Tell({.text = [Komunikat] { return Komunikat; }, .seconds = Infinity, .key = Lesson});
}

void MagaerKomunikatow::WyswietlTermin(const std::string& term) {
    Log::Message("WyswietlKomunikat");
    Tell({.text = [term] { return Language::Text(term); }, .seconds = Infinity, .key = Lesson});
}

void MagaerKomunikatow::WyswietlKomunikat(const std::string& Komunikat, float WylaczPo) {
    Tell({.text = [Komunikat] { return Komunikat; }, .seconds = WylaczPo, .key = Plain});
}

void MagaerKomunikatow::Warn(const std::string& text, float seconds, std::function<bool()> holds) {
    Tell({.text = [text] { return text; }, .seconds = seconds, .urgency = Urgency::Warning, .holds = std::move(holds), .key = "warning"});
}

// A count that goes on.
static bool SameButNumbers(std::string one, std::string other) {
    // "3 of 10" and "4 of 10" both become " of " and so are one message.
    for (std::string* text : {&one, &other}) std::erase_if(*text, [](char letter) { return letter >= '0' && letter <= '9'; });
    return one == other;
}

void MagaerKomunikatow::Tell(Message message) {
    const std::string text = message.text();
    for (Said& one : said) {
        if (one.key != message.key) continue;
        if (SameButNumbers(one.text(), text)) {
            // Only text, length and condition are renewed; readFor, the id and `seen` stay, so a
            // count that goes on doesn't start the reading over.
            one.text = message.text;
            one.seconds = message.seconds;
            one.holds = message.holds;
            if (one.id == shown && TextSizeSkr->Text->Text() != text) Write(one, false);
            return;
        }
        one.seconds = 0;   // it only has to be read
    }
    // The one on the banner is spared and can be read to its end; those still waiting are dropped.
    std::erase_if(said, [&](const Said& one) { return one.key == message.key && one.id != shown; });
    // ++last makes the first id 1, which leaves 0 for none.
    said.push_back({std::move(message), ++last});
}

void MagaerKomunikatow::Unsay(const std::string& key) {
    for (Said& one : said) {
        // A false condition rather than an erasure: Update() clears the message away, but leaves
        // one that has just come its 2 s, unless it is a warning.
        if (one.key == key) one.holds = [] { return false; };
    }
}

void MagaerKomunikatow::Served() {
    for (Said& one : said) {
        if (one.Stays()) one.seconds = 0;
    }
}

void MagaerKomunikatow::Schowaj() {
    Log::Message("Schowaj");
    std::erase_if(said, [this](const Said& one) { return one.urgency != Urgency::News && (one.id == shown || one.Stays()); });
    Hide();
}

void MagaerKomunikatow::ForgetPlace() {
    std::erase_if(said, [](const Said& one) { return one.urgency != Urgency::News; });
    Hide();
}

void MagaerKomunikatow::Hide() {
    Leave();
    UITweenerSkr->Disable(nullptr);
}

// --- What he reads

MagaerKomunikatow::Said* MagaerKomunikatow::Find(int id) {
    const auto found = std::ranges::find(said, id, &Said::id);
    return found == said.end() ? nullptr : &*found;
}

bool MagaerKomunikatow::IsBeingRead() const {
    const Said* one = Find(shown);
    return one && one->readFor < TimeToRead(one->text());
}

bool MagaerKomunikatow::Says(const std::string& key) const {
    const Said* one = Find(shown);
    return one && one->key == key;
}

bool MagaerKomunikatow::HasNews() const {
    return std::ranges::any_of(said, [](const Said& one) { return one.urgency == Urgency::News && (!one.holds || one.holds()); });
}

void MagaerKomunikatow::NoteWhen() {
    using enum Moment::Does;
    const Moment::Does does = Moment::Captain();
    for (Said& one : said) {
        // Set once, at the first Update() after Tell(). Fighting, reading and doing nothing count
        // as walking, so that help said then still has a time to appear.
        if (!one.during) one.during = does == Fights || does == Reads || does == Nothing ? Walks : does;
    }
}

// It doesn't flash by.
bool MagaerKomunikatow::HasJustCome(const Said& one) const { return one.id == shown && shownFor < Glance && one.urgency != Urgency::Warning; }

// Help is for what he did when it was said, or for whoever walks on with it. What a lesson says stays, unless he looks at something
// else.
bool MagaerKomunikatow::Fits(const Said& one) const {
    constexpr float Calm = 2;   // s
    using enum Moment::Does;
    const Moment::Does does = Moment::Captain();
    if (does == Reads) return false;
    if (one.urgency == Urgency::Warning) return true;
    if (one.urgency == Urgency::News) return calmFor > Calm;
    if (does == one.during || (does == Fights && HasJustCome(one))) return true;
    const bool looksElsewhere = does == LooksAtShip || does == PlacesRoom || does == LooksAtMap;
    // Help said during something else comes up on a walk only if it has a condition, for without
    // one nothing tells whether it is still of use.
    return one.Stays() ? does != Fights && !looksElsewhere : does == Walks && one.holds;
}

int MagaerKomunikatow::Next() const {
    const auto order = [this](const Said& one) {
        const bool unread = one.readFor < TimeToRead(one.text());
        const bool goesOn = one.id == shown && unread;
        // False sorts before true, so it goes: warnings, what is being read, what is unread, what
        // doesn't stay, then Help before News, the lower rank, the older id. A help text that
        // needs 4 s and has been read for 1 keeps the banner from other help, but yields to a
        // warning.
        return std::tuple(one.urgency != Urgency::Warning, !goesOn, !unread, one.Stays(), -static_cast<int>(one.urgency), one.rank, one.id);
    };
    const Said* next = nullptr;
    for (const Said& one : said) {
        if (Fits(one) && (!next || order(one) < order(*next))) next = &one;
    }
    return next ? next->id : 0;
}

// Who has had a glance at it knows what it is about, and needn't read it again; what stays comes back.
void MagaerKomunikatow::Leave() {
    std::erase_if(said, [this](const Said& one) { return one.id == shown && !one.Stays() && one.readFor > Glance; });
    shown = 0;
}

void MagaerKomunikatow::Write(const Said& one, bool typed) {
    const std::string text = one.text();
    TextSizeSkr->Text->SetText(text);
    place->Begin();
    if (typed) TextSizeSkr->Text->object->GetOrAdd<Typewriter>()->Type(text);
}

void MagaerKomunikatow::Update() {
    const bool calm = Moment::IsAboard() && Moment::Walks() && !Hints::LeadsHim(Hints::ShuttleReady);   // that can wait
    calmFor = calm ? calmFor + Time::Delta() : 0;
    std::erase_if(said, [this](const Said& one) {
        const float read = TimeToRead(one.text());
        // With `seconds` 5, a text of 50 bytes stays 5 s and one of 100 bytes 8 s. One whose
        // condition fails goes at once, unless it has just come.
        return one.readFor >= std::max(one.seconds, read) || (!HasJustCome(one) && one.holds && !one.holds());
    });
    NoteWhen();
    const int next = Next();
    if (next != shown) {
        if (!next) return Hide();
        // Leave() must still see the old id. It may also erase from `said`, so the new message is
        // looked up by id only afterwards.
        Leave();
        shown = next;
        shownFor = 0;
        UITweenerSkr->Show();
        // Typed only the first time; one that comes back stands there whole.
        Write(*Find(next), Find(next)->readFor == 0);
    }
    Said* now = Find(shown);
    if (!now) return;
    shownFor += Time::Delta();
    // shownFor still runs in a fight and readFor doesn't: after 2 s at most Fits() lets it go, and
    // the rest is read later.
    if (Moment::Captain() == Moment::Does::Fights && now->urgency != Urgency::Warning) return;   // he reads it afterwards
    now->readFor += Time::Delta();
    // Taken out before the call, so it runs once at most for a message.
    if (now->seen && now->readFor > Glance) std::exchange(now->seen, {})();
}

void MagaerKomunikatow::OnEnable() { Language::changed.Add(this, &MagaerKomunikatow::SayAgain); }
void MagaerKomunikatow::OnDisable() { Language::changed.Remove(this, &MagaerKomunikatow::SayAgain); }

void MagaerKomunikatow::SayAgain() {
    if (const Said* one = Find(shown)) Write(*one, true);
}
