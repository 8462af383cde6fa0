#include "game/interface/ShortTexts.h"

#include <algorithm>
#include <optional>
#include <utility>
#include <vector>

#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Typewriter.h"
#include "engine/window/Screen.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/captain/lander/Statek.h"
#include "game/combat/guns/CzyWidzeWroga_Ufo.h"
#include "game/crew/tasks/PomocnikPlayera.h"
#include "game/flow/GameMenager.h"
#include "game/flow/MyEventManager.h"
#include "game/hud/ArrowsKeepOff.h"
#include "game/hud/PointerManager.h"
#include "game/hud/SeeThrough.h"
#include "game/hud/bars/HealthBar.h"
#include "game/hud/counters/TextResources_Manager.h"
#include "game/interaction/InteractionController.h"
#include "game/interface/InGameUILoader.h"
#include "game/interface/MenagerPowiadomien.h"
#include "game/interface/ScreenPieces.h"
#include "game/interface/UITweener.h"
#include "game/interiors/Room.h"
#include "game/interiors/rooms/WaysOut.h"
#include "game/items/loot/PickUps.h"
#include "game/map/UI_Space.h"
#include "game/places/landing/EnterExitFromPlanet.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/save/DataCr.h"
#include "game/save/MyFunction.h"
#include "game/ship/attacks/ManagerEventowyNaStatku.h"
#include "game/ship/guns/Dzialko.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/rooms/Hangar.h"
#include "game/ui/pieces/TextSize.h"

DESCRIBE(MagaerKomunikatow, TextSizeSkr, UITweenerSkr, row, Schowaj)
DESCRIBE(UI_ShortInfo, OpisTextSizeUp, OpisTextSizeMiddle, OpisTextSizeDown, MyLoader, Usun)

static constexpr float BesideTheFace = 388;   // canvas units: aboard an upright phone it fits between face and buttons
static constexpr float Body = 1, Around = 2.5f;   // world units, of an enemy; the second one leaves him room to move

// Pixels.
static Rect AreaOf(Vector3 at, float around) {
    const Ref<Camera> camera = MyFunction::Shared()->WorldCamera();
    const Vector3 corner(around, around);
    return camera ? Rect::FromCorners(camera->WorldToScreen(at - corner).XY(), camera->WorldToScreen(at + corner).XY()) : Rect();
}

// Empty: it isn't there.
static Rect AreaOf(const Ref<Object>& thing, float around) { return thing && thing->Active() ? AreaOf(thing->Position(), around) : Rect(); }

// The captain, and aboard those who attack and the guns that he looks at or reads of, on a trip his companions, chests, the lander,
// a planet's gate, landing pads, signs and what a locked door says: there enemies are everywhere.
static std::vector<Rect> ThingsToSee(float around) {
    MyFunction& board = *MyFunction::Shared();
    std::vector<Rect> areas;
    if (!MyShip_Manager::instance) areas = WorkBar::Areas();
    auto add = [&](const Ref<Object>& thing) {
        if (const Rect area = AreaOf(thing, around); area.width > 0) areas.push_back(area);
    };
    add(board.Player);
    for (const Ref<SeenBelowButtons>& one : SeenBelowButtons::shown) areas.push_back(AreaOf(one->Middle(), one->size));
    constexpr Vector3 Wide(3, 0), High(3, 30);   // world units, of the way on which the lander comes down
    const Ref<Camera> camera = board.WorldCamera();
    for (const Ref<Lotnisko>& pad : Lotnisko::Present) {
        if (MagaerKomunikatow::HeFights()) break;   // he calls nobody then
        add(pad->Sign);
        const Vector3 place = pad->PozycjaLadowania->Position();
        if (camera && around > Body) areas.push_back(Rect::FromCorners(camera->WorldToScreen(place - Wide).XY(), camera->WorldToScreen(place + High).XY()));   // once it is read it moves only off the lander itself
    }
    const bool attacked = MyShip_Manager::instance && MyShip_Manager::instance->StanStatkuT() == MyShip_Manager::StanStatku::AtakNaStatek;
    const bool readsOfIt = MagaerKomunikatow::instance->Says("GunCanImprove");
    constexpr float BesideHim = 9;   // world units, from a gun to its seat and a little more
    for (const Ref<ShipGuns::Dzialko>& gun : ShipGuns::Dzialko::Present) {
        if (attacked || readsOfIt || (board.Player && gun->AimAxe && Distance(gun->AimAxe->Position().XY(), board.Player->Position().XY()) < BesideHim)) add(gun->AimAxe);
    }
    constexpr float Lander = 1.5f, Gate = 2.5f, WayOut = 5, Ring = 0.5f;   // more than a body; its own, it stands still; so high over the lander is the button, or a ring; more than a body
    if (!MyShip_Manager::instance) {
        if (const Rect area = AreaOf(board.StatekPlayer, around + Lander); area.width > 0) areas.push_back(area);
        if (Statek::HoldsCaptain()) areas.push_back(AreaOf(board.StatekPlayer->Position() + Vector3(0, WayOut), around + Ring));
        const Ref<InteractionController>& eye = InteractionController::instance;
        const Ref<Object> launch = eye && eye->CirclePrelObj ? eye->CirclePrelObj->TakesOff : nullptr;
        if (launch && launch->Active()) areas.push_back(RectTransform::Of(*launch->FindChild("Words"))->WorldRect());
        for (const Ref<PomocnikPlayera>& companion : PomocnikPlayera::Present) add(companion->object);
        for (const Ref<OnPickUpEvent>& chest : OnPickUpEvent::Present) add(chest->object);
        for (const Ref<EnterExitFromPlanet>& gate : EnterExitFromPlanet::Present) areas.push_back(AreaOf(gate->object->Position(), Gate));
    } else for (const auto* list : {&board.EnemyList, &board.EnemyListOutside}) std::ranges::for_each(*list, add);
    return areas;
}

// Where he and others fight on a trip: the room in which he is, or around each enemy.
static std::vector<Rect> WhereTheyFight() {
    MyFunction& board = *MyFunction::Shared();
    const Ref<Camera> camera = board.WorldCamera();
    if (MyShip_Manager::instance || !board.Player || !camera) return {};
    for (const Ref<Room>& room : FindAll<Room>()) {
        if (!room->Contains(board.Player->Position().XY())) continue;
        const Bounds bounds = room->GetBounds();
        return {Rect::FromCorners(camera->WorldToScreen(bounds.Min()).XY(), camera->WorldToScreen(bounds.Max()).XY())};
    }
    std::vector<Rect> areas;
    for (const Ref<Object>& enemy : board.EnemyList) {
        if (const Rect area = AreaOf(enemy, Around); area.Overlaps(Screen::safeArea)) areas.push_back(area);
    }
    return areas;
}

// The box takes its final size before the first letter shows.
static void Write(const Ref<TextSize>& box, const std::string& text, bool typed) {
    box->Text->SetText(text);
    box->SetSizeOfImageToText();
    if (typed) box->Text->object->GetOrAdd<Typewriter>()->Type(text);
}

// s, for who plays meanwhile.
static float TimeToRead(const std::string& text) {
    constexpr float EachLetter = 0.08f;
    return EachLetter * static_cast<float>(text.size());
}

// --- The banner ------------------------------------------------------------------------------------------------------

// A large title, a popup, or a window: the game stands still behind it, longer than after a hard hit.
bool MagaerKomunikatow::AnotherSpeaks() const {
    constexpr float Hit = 0.25f;   // s
    if (stillFor > Hit) return true;
    const Ref<MyEventManager>& events = MyEventManager::instance;
    if (events && events->TextInTheMiddle && events->TextInTheMiddle->object->Active()) return true;
    return UI_ShortInfo::instance.Alive();
}

bool MagaerKomunikatow::HeFights() {
    constexpr float Pause = 1.5f;   // s: the next one is already on his way
    return instance && !MyShip_Manager::instance && Time::NowExact() - instance->foughtAt < Pause;
}

// On a planet one more is often near when he has just beaten one: what began then would be gone before it is read. Who has long
// done nothing doesn't come.
bool MagaerKomunikatow::IsCalm() const {
    constexpr float Near = 26, Long = 6;   // world units, also behind the ground; s
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    if (HeFights()) return false;
    if (!Place_Manager::instance || !captain || Time::NowExact() - foughtAt > Long) return true;
    return std::ranges::none_of(MyFunction::Shared()->EnemyList, [&](const Ref<Object>& enemy) { return enemy && enemy->Active() && Distance(enemy->Position().XY(), captain->Position().XY()) < Near; });
}

void MagaerKomunikatow::KeepQuiet() { foughtAt = Time::NowExact(); }

// His gun may point elsewhere.
void MagaerKomunikatow::LookForEnemies() {
    constexpr float Each = 0.2f;   // s
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    if (MyFunction::Shared()->PlayerIsDead) return KeepQuiet();
    if (MyShip_Manager::instance || !captain || !captain->Active() || Time::NowExact() - lookedAt < Each) return;
    lookedAt = Time::NowExact();
    const Ref<PlayerStateMenager> hands = captain->Get<PlayerStateMenager>();
    if (hands && hands->CzyWidzeWrogaSkr && hands->CzyWidzeWrogaSkr->FindFirstVisibleEnemy(MyFunction::Shared()->EnemyList)) foughtAt = lookedAt;
}

// A count that goes on.
static bool SameButNumbers(std::string one, std::string other) {
    for (std::string* text : {&one, &other}) std::erase_if(*text, [](char letter) { return letter >= '0' && letter <= '9'; });
    return one == other;
}

void MagaerKomunikatow::WyswietlKomunikat(const std::string& Komunikat) { WyswietlKomunikat(Komunikat, Infinity); }

void MagaerKomunikatow::WyswietlKomunikat(const std::string& Komunikat, float WylaczPo, std::function<bool()> holds, std::function<void()> shown) {
    Log::Message("WyswietlKomunikat");
    Tell({.text = Komunikat, .seconds = WylaczPo, .holds = std::move(holds), .shown = std::move(shown)});
}

void MagaerKomunikatow::TellHere(const std::string& text, float seconds, std::function<bool()> holds, std::function<void()> shown) {
    Tell({.text = text, .seconds = seconds, .holds = std::move(holds), .shown = std::move(shown), .here = true});
}

bool MagaerKomunikatow::Answer(const std::string& text, float seconds, std::function<bool()> holds) {
    const bool canWait = IsBeingRead() && !now.urgent && now.seconds < Infinity && !SameButNumbers(text, now.text);
    if (canWait) Postpone();
    TellHere(text, seconds, std::move(holds), {});
    return Shown() && now.text == text;
}

bool MagaerKomunikatow::Message::Holds() const { return !(onFoot && Statek::HoldsCaptain()) && (!holds || holds()); }

void MagaerKomunikatow::Tell(Message message) {
    message.onFoot = !MyShip_Manager::instance && !Statek::HoldsCaptain();
    if (interrupted.seconds == Infinity || SameButNumbers(message.text, interrupted.text)) interrupted = {};   // the lesson has gone on
    next = message;
    if (AnotherSpeaks() || !IsCalm() || (!GivesWay() && !SameButNumbers(message.text, now.text))) return;
    next = {};
    Show(message);
}

// He has seen it long enough to know what it is about.
static bool HadAGlance(const std::string& text, float unread) {
    constexpr float Glance = 2;   // s
    return TimeToRead(text) - unread > Glance;
}

bool MagaerKomunikatow::GivesWay() const {
    if (!IsBeingRead()) return true;
    return next.here && !now.here && !now.urgent && !MyShip_Manager::instance && HadAGlance(now.text, unread);
}

void MagaerKomunikatow::Warn(const std::string& text, float seconds, std::function<bool()> holds) {
    KeepFind();
    Hide();
    const Message message{.text = text, .seconds = seconds, .holds = std::move(holds), .urgent = true};
    next = {};
    if (AnotherSpeaks()) next = message;
    else Show(message);
}

void MagaerKomunikatow::TellAtHome(const std::string& text, std::function<bool()> holds, std::function<void()> shown) {
    if (std::ranges::any_of(atHome, [&](const Message& other) { return other.text == text; })) return;
    calmFor = 0;
    const Message message{.text = text, .holds = std::move(holds), .shown = std::move(shown), .atHome = true};
    if (!message.shown) return atHome.push_back(message);
    if (now.atHome && !now.shown && Shown()) Postpone();   // what he found can wait until he has gone where he is led
    atHome.push_front(message);
}

bool MagaerKomunikatow::Shown() const { return UITweenerSkr->StartAnimation; }
bool MagaerKomunikatow::Says(const char* term) const { return now.text == Language::Text(term); }

void MagaerKomunikatow::Show(const Message& message) {
    const bool again = Shown() && SameButNumbers(message.text, now.text);
    now = message;
    const auto shown = now.atHome ? now.shown : std::exchange(now.shown, {});   // put off, that one leads him again
    if (shown) shown();
    remains = std::max(now.seconds, TimeToRead(now.text));
    if (again) return Write(TextSizeSkr, now.text, false);
    unread = now.unread > 0 ? now.unread : TimeToRead(now.text);
    speed = {};
    hidesFor = 0;
    madeWay = false;
    constexpr float Beside = 530, Widest = 900, TwoLines = 75;   // canvas units
    const float narrow = Screen::Upright() && MyShip_Manager::instance ? BesideTheFace : Beside;
    TextSizeSkr->Text->SetText(now.text);
    TextSizeSkr->MaxWidth = widest = TextSizeSkr->Text->PreferredHeight(narrow - TextSizeSkr->ExtraWidth) > TwoLines ? Widest : narrow;
    UITweenerSkr->Show();
    Write(TextSizeSkr, now.text, !std::exchange(now.typed, true));
    FindPlace(true);
    row->SetAnchoredPosition(InRow(place));
}

void MagaerKomunikatow::WyswietlTermin(const std::string& term) {
    saidTerm = term;
    saidText = Language::Text(term);
    WyswietlKomunikat(saidText);
}

void MagaerKomunikatow::OnEnable() { Language::changed.Add(this, &MagaerKomunikatow::SayAgain); }
void MagaerKomunikatow::OnDisable() { Language::changed.Remove(this, &MagaerKomunikatow::SayAgain); }

Vector2 MagaerKomunikatow::Room(float gap) const {
    return (UITweenerSkr->object->Get<RectTransform>()->Size() + 2 * Vector2(gap, gap)) * object->Get<Canvas>()->ScaleFactor();
}

Vector2 MagaerKomunikatow::InRow(Vector2 pixels) const {
    return (pixels - Vector2(static_cast<float>(Screen::width) / 2, static_cast<float>(Screen::height))) / object->Get<Canvas>()->ScaleFactor();
}

// Pixels: where on a trip the next counter and notices come up while he reads.
static std::vector<Rect> WhereMoreComes(float scale) {
    constexpr float Counter = 144, Notice = 330;   // canvas units; most are shorter
    const Ref<TextResources_Manager>& counters = GameMenager::instance->TextResources_Manager_InMiniShip;
    const Ref<MenagerPowiadomien> notices = FindAny<MenagerPowiadomien>();
    if (MyShip_Manager::instance || !counters || !notices) return {};
    Rect row = RectTransform::Of(*counters->object->Parent())->WorldRect(), stack = RectTransform::Of(*notices->object)->WorldRect();
    row.width = Counter * scale * static_cast<float>(counters->object->ChildCount() + 1);
    stack.width = Notice * scale;
    return {row, stack};
}

// On a trip beside where they fight, if need be in more lines; where no space is left there, beside whom he has to see. Once he
// reads it, its lines stay as they are.
void MagaerKomunikatow::FindPlace(bool anew) {
    const std::vector<Rect> people = ThingsToSee(Around);
    std::vector<Rect> all = WhereTheyFight();
    all.insert(all.end(), people.begin(), people.end());
    std::vector<Rect> lasting = WhereMoreComes(object->Get<Canvas>()->ScaleFactor());
    lasting.insert(lasting.end(), all.begin(), all.end());
    for (const std::vector<Rect>& free : {lasting, all, people, ThingsToSee(Body), {}}) {
        for (const float width : {widest, BesideTheFace}) {
            if (anew) {
                TextSizeSkr->MaxWidth = width;
                TextSizeSkr->SetSizeOfImageToText();
            }
            const std::optional<Vector2> found = ArrowsKeepOff::FreePlace(Room(), anew ? std::nullopt : std::optional(place), *UITweenerSkr->object, free);
            if (found) return void(place = *found);
        }
    }
    place = {Screen::safeArea.Center().x, Screen::safeArea.Max().y - Room().y / 2};
}

// It stands in the row of the counters, where it hides nothing of the game; where it doesn't fit, below them. Whoever reads it
// finds it there: it moves only off what comes up there, off the captain, off the lander that stays below it, off what a locked
// door says, and once off an enemy or a sign. While he fights on a trip an urgent one moves only off himself.
void MagaerKomunikatow::MakeWay() {
    constexpr float Long = 1, Soon = 0.3f, Lag = 0.12f;   // s
    const Object& box = *UITweenerSkr->object;
    const Vector2 half = Room(0) / 2;
    const Rect own = Rect::FromCorners(place - half, place + half), &screen = Screen::safeArea;
    auto hidden = [&](const Rect& area) { return area.Overlaps(own); };
    const bool inside = own.x >= screen.x && own.y >= screen.y && own.Max().x <= screen.Max().x && own.Max().y <= screen.Max().y;
    const std::vector<Rect> others = ArrowsKeepOff::Beside(box);
    hidesFor = std::ranges::any_of(ThingsToSee(Body), hidden) ? hidesFor + Time::Delta() : 0;
    const bool hidesHim = hidesFor > Soon && hidden(AreaOf(MyFunction::Shared()->Player, Body));
    const bool hidesLander = !MyShip_Manager::instance && hidden(AreaOf(MyFunction::Shared()->StatekPlayer, Body));
    const bool hidesDoor = !MyShip_Manager::instance && std::ranges::any_of(WorkBar::Areas(), hidden);
    const bool hides = hidesHim || (!HeFights() && hidesFor > Long && (!madeWay || hidesLander || hidesDoor));
    if (!inside || hides || std::ranges::any_of(others, hidden)) {
        FindPlace(!inside);   // a turned phone has other lines
        madeWay = madeWay || hides;   // off somebody: a notice that came up doesn't count
    }
    row->SetAnchoredPosition(SmoothDamp(row->AnchoredPosition(), InRow(place), speed, Lag, Time::RealDelta()));
    const Rect onItsWay = box.Get<RectTransform>()->WorldRect();
    if (!std::ranges::any_of(others, [&](const Rect& area) { return area.Overlaps(onItsWay); })) return;
    row->SetAnchoredPosition(InRow(place));   // it slides over no counter
    speed = {};
}

// An attack, another place, a window, or a room's place to choose.
static bool Disturbed() {
    using enum MyShip_Manager::StanInterfacu;
    const MyShip_Manager::StanInterfacu sees = MyShip_Manager::instance->ObecnyStanInterfacu();
    if (sees == SterujStatkiem || sees == WtrakcieBudowania) return true;
    if (MyShip_Manager::instance->StanStatkuT() == MyShip_Manager::StanStatku::AtakNaStatek) return true;
    return Statek::HoldsCaptain() || (DataCr::instance && DataCr::instance->LoadBool(GameMenager::AreaWon));
}

static bool MoreComes() {
    return Disturbed() || ToCoNiose::CaptainCarries() || ManagerEventowyNaStatku::IsNext() || PointerManager::HasErrand();
}

void MagaerKomunikatow::ShowWaiting() {
    constexpr float Calm = 2, Leaves = 0.3f;   // s
    for (Message* one : {&interrupted, &next}) {
        if (!one->Holds()) *one = {};
    }
    while (!atHome.empty() && !atHome.front().Holds()) atHome.pop_front();
    Message& first = next.urgent || interrupted.text.empty() ? next : interrupted;
    if (AnotherSpeaks() || (!IsCalm() && !first.urgent) || UI_Space::instance) return;   // a leap's title leads to the map
    if (!first.text.empty()) {
        if (!IsBeingRead() || (&first == &next && GivesWay())) Show(std::exchange(first, {}));
        return;
    }
    if (atHome.empty() || Shown() || !MyShip_Manager::instance) return;
    calmFor = MoreComes() ? 0 : calmFor + Time::Delta();
    const bool soon = atHome.front().shown || (Hangar::instance && Hangar::instance->RingShows());   // or he would have flown off before he is led
    if (calmFor < (soon ? Leaves : Calm)) return;
    Show(atHome.front());
    atHome.pop_front();
}

void MagaerKomunikatow::Postpone() {
    constexpr float Least = 3;   // s that it comes back for
    if (now.atHome) KeepFind();
    else if ((unread > 0 && !(now.here && HadAGlance(now.text, unread))) || (now.seconds == Infinity && next.text.empty())) {
        interrupted = now;
        interrupted.unread = unread;
        interrupted.seconds = std::max(remains, Least);
    }
    Hide();
}

void MagaerKomunikatow::Update() {
    stillFor = Time::Scale() < 0.1f ? stillFor + Time::RealDelta() : 0;
    const bool sent = !now.shown && PointerManager::HasErrand();   // by an arrow that isn't its own: he would take this for its words
    const bool disturbed = now.atHome && MyShip_Manager::instance && (Disturbed() || ToCoNiose::CaptainCarries() || sent);   // at a gun it would lie over those who come
    LookForEnemies();
    if (Shown() && (disturbed || AnotherSpeaks() || (HeFights() && !now.urgent))) Postpone();
    unread -= Time::Delta();
    remains -= Time::Delta();
    if (Shown() && (remains <= 0 || !now.Holds())) Hide();
    ShowWaiting();
    if (Shown()) MakeWay();
}

void MagaerKomunikatow::SayAgain() {
    if (saidTerm.empty() || TextSizeSkr->Text->Text() != saidText) return;   // something else was said since
    saidText = Language::Text(saidTerm);
    Write(TextSizeSkr, saidText, true);
}

void MagaerKomunikatow::Hide() { UITweenerSkr->Disable(nullptr); }

void MagaerKomunikatow::Served() {
    for (Message* one : {&interrupted, &next}) {
        if (one->seconds == Infinity) *one = {};   // one that has its time still comes
    }
    remains = std::min(remains, unread);
}

void MagaerKomunikatow::Schowaj() {
    Log::Message("Schowaj");
    Served();
    Hide();
}

void MagaerKomunikatow::KeepFind() {
    if (!now.atHome || !Shown()) return;
    const bool leads = now.shown != nullptr;   // otherwise he would think that he found another one
    if (!leads) now.unread = unread;
    if (unread > 0 && (leads || !HadAGlance(now.text, unread))) atHome.push_front(now);
}

void MagaerKomunikatow::ForgetPlace() {
    KeepFind();
    interrupted = next = {};
    Hide();
}

// --- The popup -------------------------------------------------------------------------------------------------------

void UI_ShortInfo::OnCreate() {
    instance = this;
    StartRoutine(RemoveLater());
}

Routine UI_ShortInfo::RemoveLater() {
    constexpr float Stays = 3;   // s
    co_await RealSeconds(Stays);
    Usun();
}

void UI_ShortInfo::Usun() { MyLoader->UnloadUI(); }

void UI_ShortInfo::ShowArea(const Ref<TextSize>& area, const std::string& text, bool typed) {
    area->Text->object->Parent()->SetActive(true);
    Write(area, text, typed);
}

void UI_ShortInfo::SetOpisTextSizeUp(const std::string& textT, bool Animuj) {
    constexpr float Usual = -130, Upright = -330;   // canvas units from the top; below all bars and counters
    ShowArea(OpisTextSizeUp, textT, Animuj);
    OpisTextSizeUp->object->Get<RectTransform>()->SetAnchoredPosition({0, Screen::Upright() ? Upright : Usual});
}
void UI_ShortInfo::SetOpisTextSizeMiddle(const std::string& textT, bool Animuj) { ShowArea(OpisTextSizeMiddle, textT, Animuj); }
void UI_ShortInfo::SetOpisTextSizeDown(const std::string& textT, bool Animuj) {
    constexpr float Usual = 64, Upright = 320;   // canvas units from the bottom; above the stick
    ShowArea(OpisTextSizeDown, textT, Animuj);
    OpisTextSizeDown->object->Get<RectTransform>()->SetAnchoredPosition({0, Screen::Upright() ? Upright : Usual});
}
