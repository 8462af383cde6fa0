/*
 * Plays the ship scene as a player would, with clicks, taps, keys, pad buttons and stretches of
 * game time, and checks what comes of it: rooms standing, stock left, arrows shown, words told,
 * windows open. A test creates a Play, boards the ship and then works on shared instances such as
 * MyShip_Manager, which it reaches after boarding. Control passes back and forth: the test changes
 * something, play.Run or play.RunUntil lets the game react, and the next check reads the result,
 * so a check moved before its run would see the old state. Long ways are cut short by placing the
 * captain, filling shelves or calling a handler directly. RunUntil returns whether its condition
 * came true in time, so expecting false means that nothing happened during the whole span.
 */
#include <gtest/gtest.h>

#include <functional>
#include <tuple>

#include "engine/camera/CameraRig.h"
#include "engine/input/Controllers.h"
#include "engine/object/Asset.h"
#include "engine/physics/Body.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/WorldText.h"
#include "engine/window/Screen.h"
#include "game/common/Actions.h"
#include "game/common/Values.h"
#include "game/hints/Hints.h"
#include "game/hints/MagaerKomunikatow.h"
#include "game/hints/PointerManager.h"
#include "game/hud/buttons/HudButtons.h"
#include "game/interaction/InteractionController.h"
#include "game/save/OB_ObiektyZespamowane.h"
#include "game/ship/hub/StatusCheck.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/combat/damage/Life.h"
#include "game/controls/ControlSystemManager.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/crew/tasks/Uzupelniaj.h"
#include "game/flow/GameMenager.h"
#include "game/flow/MyEventManager.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/interface/Themes.h"
#include "game/interiors/Room.h"
#include "game/items/store/SO_StoreShipPart.h"
#include "game/progress/AchievementManager.h"
#include "game/progress/AchievementTracker.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/ship/events/NowaCzescStatkuOdbl.h"
#include "game/ship/attacks/ManagerEventowyNaStatku.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/EdytorMyShip.h"
#include "game/ship/layout/Iko_Plus_PartStatek.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/machines/KomoraHibernacyjna.h"
#include "game/ship/rooms/Hangar.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ShelfHooks.h"
#include "game/ship/stores/StatekPaliwo.h"
#include "game/ship/stores/StoreManager.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ship/windows/BudowanieUI.h"
#include "game/ship/windows/Scroll_Store.h"
#include "game/ship/windows/Bud_Window.h"
#include "game/ship/windows/OknoUpgrade.h"
#include "game/ship/windows/UI_OknoRoom.h"
#include "game/ui/windows/WindowTwoBtn_UI.h"
#include "tests/support/Device.h"
#include "tests/support/Way.h"

// Placed at a plus, a new room is paid, stands and can be moved and taken away again.
TEST(Hub, BuildsMovesAndRemovesARoom) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(1);
    MyShip_Manager& ship = *MyShip_Manager::instance;
    ZasobyNaStatku& stock = *ZasobyNaStatku::instance;
    // Projects the plus into screen pixels and clicks there, so the press goes through the pointer
    // and not straight to the handler. The list is fetched at each call because building and
    // moving put up their own pluses. A failed ASSERT leaves just this lambda: the test itself
    // goes on.
    auto pressAPlus = [&](size_t which) {
        const std::vector<Ref<Object>>& places = ship.MyShipSpamer->Buttons();
        ASSERT_LT(which, places.size());
        play.Click(Camera::Main()->WorldToScreen(places[which]->Position()).XY());
    };
    auto rooms = [&] { return ship.SO_ShipRooms->AllRoomsStatku.size(); };
    size_t before = rooms();

    ASSERT_TRUE(UseBoard(play, ship.BudowaObjButton));
    stock.DodajZasobDoSkrzyni(Zasoby::Ruda, 60);   // the lander is still being unloaded
    play.Run(1);
    play.Picture("build-menu");
    // Time all but stands still while the menu is open. Once a room is chosen the scale has to be
    // exactly 1 again, which is checked after the click on the card.
    EXPECT_LT(Time::Scale(), 0.01f);
    Ref<Bud_Window> card = BudowanieUI::instance->ZespamowaneRodzaje.At(ShipRooms::RodzajCzesciStatku::KorytarzPionowy);
    // Read from the part's own data, so the sums below stay right when the price changes. The ore
    // is expected to be the first entry of the price list; at() throws if the list is empty.
    int price = card->So_Part->priceData.ItemsList.at(0).ilosc;
    // Raises the button's event without a pointer, so this step doesn't depend on where the card
    // lies in the menu.
    card->buttonBuy->_button->clicked.Raise();
    play.Run(1);
    EXPECT_FALSE(play.IsOpen("Budowanie_UI_"));
    EXPECT_EQ(Time::Scale(), 1);
    play.Picture("places-for-a-room");
    pressAPlus(0);
    play.Run(0.4f);
    play.Picture("room-lands");
    // The room has to be on the list 0.4 seconds after the press. The ore and the state of the
    // interface are checked 2.5 seconds later, so neither is required this early.
    EXPECT_EQ(rooms(), before + 1);
    EXPECT_TRUE(AchievementManager::Instance->Tracker->State->Unlocked->Contains(AchievementId::HomeSweetHome));
    play.Run(2.5f);
    EXPECT_EQ(stock.IleTegoMamWZasobach(Zasoby::Ruda), 60 - price);
    EXPECT_EQ(ship.ObecnyStanInterfacu(), MyShip_Manager::StanInterfacu::SterujLudkiem);

    // Takes the newest room to be the last on the list, so this relies on new rooms being
    // appended.
    Ref<Room> shaft = ship.SO_ShipRooms->AllRoomsStatku.back();
    // A copy, since the position itself changes with the move and would otherwise be compared with
    // itself.
    Vector3 stood = shaft->object->Position();
    SelectRoom(shaft);
    ship.BtnBottomClicked();
    play.Run(0.5f);
    play.Picture("room-card");
    // Moving puts up pluses just as buying does, so the same press on the first one settles the
    // room at its new place.
    UI_OknoRoom::instance->OknoUpgradeSkr->Move();
    play.Run(1);
    pressAPlus(0);
    play.Run(3);
    EXPECT_NE(shaft->object->Position(), stood);

    SelectRoom(shaft);
    ship.BtnBottomClicked();
    play.Run(0.5f);
    UI_OknoRoom::instance->OknoUpgradeSkr->Remove();
    play.Run(0.5f);
    play.Picture("room-goes");
    // Removing asks first; the right button of that window confirms it. Without this click the
    // room would still be counted below.
    play.Click(play.Find("WindowTwoBtn_UI/Panel/Buttons/Right")->Get<RectTransform>()->WorldCenter());
    play.Run(0.5f);
    EXPECT_EQ(rooms(), before);
    // Two ore come back for the removed room, and the move in between has cost nothing. At a price
    // of 10, for example, 60 - 10 + 2 leaves 52.
    EXPECT_EQ(stock.IleTegoMamWZasobach(Zasoby::Ruda), 60 - price + 2);
    // The message after << is evaluated only when the check fails, so log[0] is not read from an
    // empty log.
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

// Nobody knows the captain's language: what he says about his ship is written, twice, and not again before another trip.
TEST(Hub, WritesWhatTheCaptainSays) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(3);
    Check_LowFood& hunger = *play.FindA<Check_LowFood>();
    hunger.progGlodu = -1;   // everybody is hungry
    hunger.cooldown = 0;
    MyShip_Manager::instance->Click_Btn_SterujStatkiem();
    play.Run(1);
    EXPECT_TRUE(hunger.TryTrigger());
    // The check does trigger, yet for these 8 seconds its words must not appear, because the ship
    // view is on and not the captain.
    EXPECT_FALSE(play.RunUntil([&] { return Hints::Tells(hunger.words); }, 8)) << "he looks at his rooms";
    MyShip_Manager::instance->Click_Btn_SterujLudkiem();
    play.Run(1);
    // Each pair holds how often the words count as read and whether they should now be written.
    // Two readings are enough, so 2 gives nothing; 1 allows the second showing; 1 once more gives
    // nothing, although the saved count is set back, because they have already been written on
    // this trip. The order matters: with the last two pairs swapped, the refusal would come before
    // the showing that causes it.
    for (const auto& [readBefore, written] : {std::pair(2, false), std::pair(1, true), std::pair(1, false)}) {
        DataCr::instance->SaveInt("Said" + hunger.words, readBefore);
        MagaerKomunikatow::instance->Warn("", 0);
        // He triggers in each round, also in those where nothing is written: the trigger and the
        // written words are separate things.
        EXPECT_TRUE(hunger.TryTrigger());
        EXPECT_EQ(play.RunUntil([&] { return Hints::Tells(hunger.words); }, 12), written);
        play.Run(6);
    }
}

// The full shuttle waits for him; who sleeps is woken first.
TEST(Hub, OneArrowFollowsTheOther) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    EdytorMyShip& layout = *FindAll<EdytorMyShip>().front();
    // Goes round the menu and the pointer: the layout is told which room to attach, by its index,
    // and the first plus is pressed through its handler.
    layout.WlaczEdytorDoklejaniaDanegoPokoju(layout.GetIndexFromName("KomoraHibernacji"));
    layout.MyShipSpamer->Buttons().front()->Get<Iko_Plus_PartStatek>()->OnKlikniety();
    // Adds just what the tank still lacks, so it ends up full whatever was in it. The readiness is
    // checked afterwards, as it depends on that amount.
    StatekPaliwo::instance->DodajEnergie(StatekPaliwo::instance->IlePotrzebujeT());
    StatekPaliwo::instance->SprawdzGotowosc();
    play.Run(1);
    const PointerManager& pointers = *PointerManager::instance;
    const Ref<Object> lander = Hangar::instance->MojStatek->object;
    ASSERT_TRUE(play.RunUntil([&] { return pointers.IsThisTargetOnTheList(lander); }, 10));
    KomoraHibernacyjna& pod = *FindAll<KomoraHibernacyjna>().front();
    pod.PutToSleep("");
    pod.SetGotowaDoODbioru();
    ASSERT_TRUE(play.RunUntil([&] { return pointers.IsThisTargetOnTheList(pod.object); }, 10));
    // The arrow to the sleeper replaces the one to the lander; two at once would be a failure.
    EXPECT_FALSE(pointers.IsThisTargetOnTheList(lander));
    // Puts him beside the pod instead of letting him walk. With the sleeper seen to, the arrow has
    // to return to the lander by itself.
    Captain()->Get<Body>()->SetPosition(pod.object->Position().XY() + Vector2(2, 1));
    EXPECT_TRUE(play.RunUntil([&] { return pointers.IsThisTargetOnTheList(lander); }, 12));
}

// A large crew outgrows the bedrooms that a ship may have.
TEST(Hub, AsksForABedroomOnlyWhileThereMayBeOneMore) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    DataCr::instance->InstDataKlas->Level = 4;
    play.Run(3);
    SO_StoreShipPart& bedroom = *Assets::Find<SO_StoreShipPart>("Ship/Parts/Sypialnia");
    // Lowers the limit to the number of bedrooms that already stand and keeps the old limit. With
    // 3 standing and a limit of 5, the limit becomes 3 and most is 5, so no further bedroom may be
    // built. The part is an asset and not a copy, so the old value has to be written back; only
    // EXPECTs lie in between, and a failed one doesn't skip that.
    const int most = std::exchange(bedroom.MaxIleMozeBycNaStatku, bedroom.Standing());
    Check_BrakLozek& beds = *play.FindA<Check_BrakLozek>();
    beds.cooldown = 0;
    // The check itself still triggers at the limit. What must stay away is the written advice,
    // since he couldn't follow it.
    EXPECT_TRUE(beds.TryTrigger());
    EXPECT_FALSE(play.RunUntil([&] { return Hints::Tells(beds.words); }, 12));
    bedroom.MaxIleMozeBycNaStatku = most;
    EXPECT_TRUE(beds.TryTrigger());
    EXPECT_TRUE(play.RunUntil([&] { return Hints::Tells(beds.words); }, 12));
}

// The hungry cook by themselves: he is only sent for what is missing aboard.
TEST(Hub, SaysThatFoodIsMissingOnlyWhileItIs) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(3);
    Check_LowFood& hunger = *play.FindA<Check_LowFood>();
    EXPECT_TRUE(hunger.NeedsHim());
    const Ref<Object> potatoes = StatekPaliwo::WhereItWaits(Zasoby::Potato);
    // An empty reference would be dereferenced just below, so the test has to stop here if no
    // place for potatoes is found.
    ASSERT_TRUE(potatoes);
    const Ref<Pulki> shelf = potatoes->Get<Pulki>();
    // Six potatoes end the need and emptying the shelf brings it back, so the answer has to follow
    // the stock and can't be remembered from the first call.
    shelf->AddPrzedmiotOdrazu(6);
    EXPECT_FALSE(hunger.NeedsHim());
    while (shelf->CzyMamTowar()) shelf->UsunPierwszyObiekt();
    EXPECT_TRUE(hunger.NeedsHim());
}

// Without fuel newcomers would stand about: they read at once what to do, and again when an attack is over.
TEST(Hub, TellsNewcomersAboutFuelAgainAfterAnAttack) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    // A condition with a side effect: each time RunUntil asks, the tank is emptied first.
    // Otherwise fuel made during the wait could end the need, and the words would stay away for
    // the wrong reason.
    auto told = [] {
        StatekPaliwo::instance->PobierzCalePaliwo();   // whatever the boiler makes meanwhile
        return Hints::Tells("FuelNeedsPotatoes");
    };
    EXPECT_TRUE(play.RunUntil(told, 3));
    play.Run(1.5f);
    play.Picture("remark");
    EXPECT_TRUE(PointerManager::instance->IsThisTargetOnTheList(StatekPaliwo::WhereItWaits(Zasoby::Potato)));
    MyShip_Manager::instance->SetStanStatkuT(MyShip_Manager::StanStatku::AtakNaStatek);
    play.Run(1);
    EXPECT_FALSE(play.RunUntil(told, 2));
    // A reference, so the assignments below change the game's own countdown; a copy would leave it
    // as it was.
    int& untilTheNext = ManagerEventowyNaStatku::instance->CzasDoAtakuNaStatek->Value;
    // With the next attack this close the words have to hold back even though the last one is
    // over. Set to 60 further down, the same countdown leaves room for them and they must come.
    untilTheNext = 4;
    MyShip_Manager::instance->SetStanStatkuT(MyShip_Manager::StanStatku::None);
    EXPECT_FALSE(play.RunUntil(told, 2)) << "the attack comes first";
    untilTheNext = 60;
    EXPECT_TRUE(play.RunUntil(told, 20));
}

// Rooms are joined at connection points. With those of the standing rooms cleared there is nothing
// to join to, so the attempt has to end in words that tell him what to do instead.
TEST(Hub, SaysThatARoomFitsNowhere) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    MyShip_Manager& ship = *MyShip_Manager::instance;
    for (const Ref<Room>& room : ship.MyShipSpamer->ListaZespRooms) room->ConnectionPoints.clear();
    ASSERT_TRUE(UseBoard(play, ship.BudowaObjButton));
    ship.ProbujBudowac("Kuchnia");
    play.Run(3);
    play.Picture("fits-nowhere");
    EXPECT_EQ(LastTold(), "This room fits nowhere yet. Add a corridor or a shaft first");
}

// So does a phone, held upright, by taps and swipes.
TEST(Hub, FingersBuildToo) {
    Engine::Options options;
    // The options are read when Play is built, so the phone has to be chosen before that. The
    // upright size is set afterwards, but before the game starts.
    options.phone = true;
    Play play("", options);
    Screen::SetSize(720, 1280);
    StartLaterGame();
    play.Run(3);
    play.Tap(play.Find("WindowTwoBtn_UI/Panel/Buttons/Right")->Get<RectTransform>()->WorldCenter());   // the terms
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
    play.Run(2);
    MyShip_Manager& ship = *MyShip_Manager::instance;
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Ruda, 60);
    play.Picture("phone-aboard");
    auto tap = [&](const char* name) { play.Tap(play.Find(name)->Get<RectTransform>()->WorldCenter()); };
    size_t before = ship.SO_ShipRooms->AllRoomsStatku.size();
    ASSERT_TRUE(UseBoard(play, ship.BudowaObjButton));
    play.Run(0.5f);
    // A swipe of 400 pixels to the left, more than half the width of the screen, turns the
    // carousel to another card.
    play.Drag({600, 800}, {200, 800});
    play.Run(1);
    play.Picture("phone-build-menu");
    tap("Carousel/Build");
    play.Run(2);
    play.Picture("phone-places");
    std::vector<Vector2> marks;
    // 720 * 0.115 is 82.8 pixels. The middle of a mark therefore has to keep 41.4 pixels from both
    // sides, which leaves x between 41.4 and 678.6.
    constexpr float Thumb = 720 * 0.115f;   // pixels: 8 mm
    for (const Ref<Object>& mark : ship.MyShipSpamer->Buttons()) {
        marks.push_back(Camera::Main()->WorldToScreen(mark->Position()).XY());
        EXPECT_GT(marks.back().x, Thumb / 2);
        EXPECT_LT(marks.back().x, 720 - Thumb / 2);
        const Rect seen = mark->GetBelow<Button>()->object->Get<RectTransform>()->WorldRect();
        // The rectangle is in world units, so both corners are projected and their distance in
        // pixels is what has to be wider than a thumb.
        EXPECT_GT(Camera::Main()->WorldToScreen(Vector3(seen.Max())).x - Camera::Main()->WorldToScreen(Vector3(seen.Min())).x, Thumb);
        // Compares the newest mark with those before it; the bound i + 1 leaves out the mark
        // itself, whose distance of 0 would fail. With three marks the last pass compares 0 and 1
        // with 2, so each pair is looked at once.
        for (size_t i = 0; i + 1 < marks.size(); ++i) EXPECT_GT(Distance(marks[i], marks.back()), Thumb);
    }
    play.Tap(Camera::Main()->WorldToScreen(ship.MyShipSpamer->Buttons().at(0)->Position()).XY());
    play.Run(3);
    EXPECT_EQ(ship.SO_ShipRooms->AllRoomsStatku.size(), before + 1);
    ASSERT_TRUE(UseBoard(play, ship.UpgradeObjButton));
    play.Run(1);
    // In the ship view a tap on a room selects it and no more: its card opens with the Main button
    // of the bottom bar.
    play.Tap(Camera::Main()->WorldToScreen(play.Find("KomoraRozkwitu/Boundary")->Position()).XY());
    play.Run(0.5f);
    play.Picture("phone-ship-view");
    ASSERT_TRUE(ship.ZaznaczonyRoom);
    EXPECT_EQ(ship.ZaznaczonyRoom->object->name, "KomoraRozkwitu");
    tap("Bottom bar/Buttons/Main");
    play.Run(0.5f);
    play.Picture("phone-room-card");
    EXPECT_TRUE(UI_OknoRoom::instance->CzyWlaczoneOkno());
}

// On every screen the places for a room lie free and apart from each other, also beside a large ship, and when he buys two at once.
TEST(Hub, ShowsAllPlacesForARoom) {
    struct Case { const char* name; int width, height; bool phone; };
    // The first entry has to name Case: the element type of the list is deduced from it, and the
    // bare braces that follow couldn't supply one.
    for (const Case& one : {Case{"desktop", 1600, 900, false}, {"tablet", 1200, 900, false}, {"flat", 1560, 720, true}, {"upright", 720, 1560, true}}) {
        Play play("", {.width = one.width, .height = one.height, .phone = one.phone});
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginAboard(play));
        if (!one.phone) play.Press(Key::Down);   // keys frame a place: the view stays
        play.Run(1);
        MyShip_Manager& ship = *MyShip_Manager::instance;
        const Ref<Camera> camera = Camera::Main();
        // Checks the pluses as they lie on the screen at this moment: inside its edges, clear of
        // the controls laid over the scene and apart from each other. The trace adds the screen
        // and the step to a failure, as the same checks run three times for each of four screens.
        auto expectFree = [&](const char* when) {
            SCOPED_TRACE(std::string(one.name) + " " + when);
            play.Picture("places-" + std::string(one.name) + "-" + when);
            std::vector<Rect> marks;
            for (const Ref<Object>& mark : ship.MyShipSpamer->Buttons()) {
                const Rect at = mark->GetBelow<Button>()->object->Get<RectTransform>()->WorldRect();
                marks.push_back(Rect::FromCorners(camera->WorldToScreen(Vector3(at.Min())).XY(), camera->WorldToScreen(Vector3(at.Max())).XY()));
                EXPECT_TRUE(marks.back().x > 0 && marks.back().y > 0 && marks.back().Max().x < Screen::width && marks.back().Max().y < Screen::height);
                for (const Control* control : Control::All()) {
                    // The mark's own button lies below it and would overlap itself, so it is left
                    // out, as are hidden controls. Only overlay canvases are compared: their
                    // rectangles are already in screen pixels like those in marks, while a control
                    // in the world would first need projecting.
                    if (!control->object->IsBelow(*mark) && control->object->Active() && control->object->GetAbove<Canvas>(true)->kind == Canvas::Kind::Overlay)
                        EXPECT_FALSE(RectTransform::Of(*control->object)->WorldRect().Overlaps(marks.back())) << control->object->name;
                }
                // Both phone cases have a short side of 720, so the same 82.8 pixels hold
                // whichever way the phone is turned.
                if (one.phone) EXPECT_GT(marks.back().width, 720 * 0.115f) << "8 mm";
                // The pluses may overlap a little: at a width of 100 pixels their centres have to
                // be more than 85 apart.
                for (size_t i = 0; i + 1 < marks.size(); ++i) EXPECT_GT(Distance(marks[i].Center(), marks.back().Center()), 0.85f * marks.back().width);
            }
            // Without a single plus the loop above would check nothing and pass.
            EXPECT_FALSE(marks.empty());
        };
        auto choose = [&](const char* room) {
            ship.ProbujBudowac(room);
            play.Run(1);
        };
        choose("Sypialnia");
        expectFree("first");
        // Pressed through its handler, so a badly placed plus fails in expectFree and doesn't stop
        // the building as well. After only 0.3 seconds the second purchase begins while the first
        // is hardly done.
        ship.MyShipSpamer->Buttons().front()->Get<Iko_Plus_PartStatek>()->OnKlikniety();
        play.Run(0.3f);
        choose("Sypialnia");
        expectFree("again");
        // Grows the ship by up to 14 rooms. Each round first places the room chosen in the round
        // before, then chooses the next, so the first press places the second bedroom, and the
        // room chosen last is still waiting when the large ship is checked.
        for (int i = 0; i < 14; ++i) {
            const std::vector<Ref<Object>>& places = ship.MyShipSpamer->Buttons();
            // Steps of 5 vary the plus that is pressed, and the remainder keeps the index in
            // range: with 7 places the rounds take 0, 5, 3, 1 and so on. The check for an empty
            // list also avoids a remainder by zero.
            if (!places.empty()) places[static_cast<size_t>(i * 5) % places.size()]->Get<Iko_Plus_PartStatek>()->OnKlikniety();
            // Rounds 0, 3, 6, 9 and 12 choose the shaft and the other nine Magazyn, so the ship
            // gets new places to build at and doesn't just fill up.
            choose(i % 3 ? "Magazyn" : "KorytarzPionowy");
        }
        expectFree("large");
    }
}

// A gamepad alone does all of it.
TEST(Hub, AGamepadBuildsToo) {
    Play play;
    Controller& pad = Controllers::Connect("pad", "Pad");
    ASSERT_TRUE(BeginAboard(play));
    ControlSystemManager::Instance->SwitchSterowanie(ControlType::PhysicJoystickV2);
    play.Run(1);
    MyShip_Manager& ship = *MyShip_Manager::instance;
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Ruda, 60);
    size_t before = ship.SO_ShipRooms->AllRoomsStatku.size();
    ASSERT_TRUE(UseBoard(play, ship.BudowaObjButton));
    play.Run(2);
    play.Press(pad, PadButton::Right);
    play.Run(0.5f);
    play.Picture("pad-build-menu");
    play.Press(pad, PadButton::A);
    play.Run(1.5f);
    const std::vector<Ref<Object>>& places = ship.MyShipSpamer->Buttons();
    const auto selected = [] { return EventSystem::Current()->Selected(); };
    for (const Ref<Object>& from : places) {
        for (const auto& [button, way] : {std::pair(PadButton::Left, -1), std::pair(PadButton::Right, 1)}) {
            // The distance from one plus to another in the direction pressed, positive if it lies
            // that way. For Left, a plus 4 units to the left gives -1 * -4 = 4.
            const auto ahead = [&](const Ref<Object>& one) { return static_cast<float>(way) * (one->Position().x - from->Position().x); };
            // A direction counts only if some plus lies more than 3 units that way. At the edge of
            // the ship there is nothing to move to, and the selection may stay.
            if (std::ranges::none_of(places, [&](const Ref<Object>& one) { return ahead(one) > 3; })) continue;
            // Sets the start by hand, so each press is judged from this plus and not from where
            // the last press ended.
            from->GetBelow<Button>()->Select();
            play.Press(pad, button);
            // A selection that hasn't moved gives 0 and one that went the wrong way a negative
            // number, so both fail here.
            EXPECT_GT(ahead(selected()), 1) << "however far above or below it lies";
        }
    }
    play.Run(1);
    play.Picture("pad-places");
    play.Press(pad, PadButton::A);
    play.Run(3);
    EXPECT_EQ(ship.SO_ShipRooms->AllRoomsStatku.size(), before + 1);
    ASSERT_TRUE(UseBoard(play, ship.UpgradeObjButton));
    Controllers::AxisMoved(pad, PadAxis::LeftX, 1);
    play.Run(0.2f);
    // The stick has to be let go explicitly: it keeps its last value, and the selection would go
    // on moving while the test waits.
    Controllers::AxisMoved(pad, PadAxis::LeftX, 0);
    play.Run(1);
    play.Picture("pad-ship-view");
    ASSERT_TRUE(ship.ZaznaczonyRoom);
    play.Press(pad, PadButton::A);
    play.Run(0.5f);
    EXPECT_TRUE(UI_OknoRoom::instance->CzyWlaczoneOkno());
    play.Press(pad, PadButton::Right);
    play.Run(0.3f);
    play.Picture("pad-room-card");
    for (int i = 0; i < 2; ++i) play.Press(pad, PadButton::B);   // to its exit, and out
    play.Run(0.5f);
    EXPECT_FALSE(UI_OknoRoom::instance->CzyWlaczoneOkno());
    const float view = Camera::Main()->object->Position().y;
    Controllers::AxisMoved(pad, PadAxis::LeftY, 1);   // the stick moves the view, not the selection to the buttons above
    play.Run(0.3f);
    Controllers::AxisMoved(pad, PadAxis::LeftY, 0);
    play.Run(0.1f);
    EXPECT_GT(Camera::Main()->object->Position().y, view + 0.5f);
    EXPECT_FALSE(ship.Btn_SterujLudkiem->Get<Button>()->IsSelected());
    for (int i = 0; i < 2; ++i) play.Press(pad, PadButton::B);
    play.Run(0.5f);
    EXPECT_EQ(ship.ObecnyStanInterfacu(), MyShip_Manager::StanInterfacu::SterujLudkiem);
}

// A new zone brings new rooms: the build menu opens by itself and opens their locks, one after the other. Meanwhile nothing
// leads out of it, but what is open already can be built.
TEST(Hub, ANewZoneUnlocksRooms) {
    // Runs through all four pairs of a flat or upright screen with a player who waits or hurries,
    // each in a fresh game because unlocking changes its progress.
    for (const bool upright : {false, true}) {
        for (const bool hurries : {false, true}) {
            SCOPED_TRACE(std::string(upright ? "upright" : "") + (hurries ? " hurries" : ""));
            Play play("", upright ? UprightPhone() : Engine::Options{});
            LegalConsentService::AcceptCurrentTerms();
            ASSERT_TRUE(BeginAboard(play));
            ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Ruda, 60);
            DataCr::instance->InstDataKlas->OdblokowanyLevel = 3;
            // The level has to be raised before this, since the store works out from it what he
            // can have. Resting in the hangar then gives the menu its chance to open by itself.
            StoreManager::instance->UpdateNaCoMnieStacNatychmiast();
            RestInTheHangar();
            ASSERT_TRUE(play.RunUntil([] { return BudowanieUI::instance.Alive(); }, 7));
            play.Run(0.5f);
            const std::string kind = upright ? "-upright" : "";
            const Ref<BudowanieUI> menu = BudowanieUI::instance;
            const auto locked = [&](const char* room) { return menu->CardOf(Assets::Find<SO_StoreShipPart>(std::string("Ship/Parts/") + room))->Locked; };
            play.Picture("new-rooms-locked" + kind);
            // The locks are expected in steps after the menu appears: both closed at 0.5 seconds,
            // the first open at 3, the second open at 7.5 and the exit with it. The waits add up,
            // so changing one shifts the checks after it.
            EXPECT_TRUE(locked("MedJuicer") && locked("ZestawRoslin1") && !menu->BtnExitObj->Active());
            play.Run(2.5f);
            play.Picture("new-rooms-first" + kind);
            EXPECT_TRUE(!locked("MedJuicer") && locked("ZestawRoslin1") && !menu->BtnExitObj->Active());
            if (hurries) {
                // Held upright, the menu has a single Build button in its carousel, so the tap
                // goes to the card in front. Otherwise the card of MedJuicer is asked for
                // directly.
                upright ? play.Tap(Device::PlaceOf(*play.Find("Carousel/Build"))) : menu->CardOf(Assets::Find<SO_StoreShipPart>("Ship/Parts/MedJuicer"))->BtnBuduj();
                EXPECT_TRUE(play.RunUntil([] { return MyShip_Manager::instance->ObecnyStanInterfacu() == MyShip_Manager::StanInterfacu::WtrakcieBudowania; }, 1));
            } else {
                play.Run(4.5f);
                play.Picture("new-rooms-all" + kind);
                EXPECT_TRUE(!locked("ZestawRoslin1") && menu->BtnExitObj->Active());
                play.Press(Key::Escape);
                play.Run(1);
                EXPECT_EQ(MyShip_Manager::instance->ObecnyStanInterfacu(), MyShip_Manager::StanInterfacu::SterujLudkiem);
            }
            // Whichever way he left the menu, its event has to be finished; one left in the queue
            // could hold up those behind it.
            EXPECT_TRUE(play.RunUntil([] { return MyEventManager::instance->EventsInQue.empty(); }, 1));
            EXPECT_TRUE(play.log.empty()) << play.log[0];
        }
    }
}

// Whoever carries something asks for the menu, and builds with it in his hands.
TEST(Hub, ARoomIsBuiltWithFullHands) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Ruda, 60);
    const Ref<ToCoNiose> hands = Captain()->Get<ToCoNiose>();
    hands->TakeZasoby(0, Zasoby::Fuel);
    // Puts him before the board, a little to the side and below its middle, and gives the game
    // half a second to notice him there before the key is pressed.
    const auto askForIt = [&] {
        Captain()->Get<Body>()->SetPosition(MyShip_Manager::instance->BudowaObjButton->Position().XY() + Vector2(0.3f, -2.4f));
        play.Run(0.5f);
        play.Press(Key::E);
    };
    askForIt();
    ASSERT_TRUE(play.RunUntil([] { return BudowanieUI::instance.Alive(); }, 3));
    play.Run(1);
    // The first Enter takes the card that is selected, the second the place that is selected. The
    // pluses appear after the one and are gone after the other, which is how the test knows that
    // each was accepted.
    play.Press(Key::Enter);
    ASSERT_TRUE(play.RunUntil([] { return !MyShip_Manager::instance->MyShipSpamer->Buttons().empty(); }, 2));
    play.Run(1);
    play.Press(Key::Enter);
    ASSERT_TRUE(play.RunUntil([] { return MyShip_Manager::instance->MyShipSpamer->Buttons().empty(); }, 2));
    // The same keys must not have made him put down or use up the canister.
    EXPECT_EQ(hands->IleMamZasobu(Zasoby::Fuel), 1);
    EXPECT_FALSE(play.RunUntil([] { return BudowanieUI::instance.Alive(); }, 8)) << "he still stands there, but has built";
    // He has to leave the board and come back: having built, he isn't asked again for merely
    // standing there.
    RestInTheHangar();
    play.Run(1);
    askForIt();
    EXPECT_TRUE(play.RunUntil([] { return BudowanieUI::instance.Alive(); }, 3)) << "he has come for the next one";
}

// Who needs three canisters isn't sent to a shelf with two while three lie on another one, nor past a nearer one with enough.
TEST(Hub, LeadsToAShelfWithEnoughFuel) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    std::vector<Ref<OnEnablAddMagazineShelf>> shelves;
    for (const Ref<OnEnablAddMagazineShelf>& one : MyFunction::Shared()->ObiektyMagazynShelfs) {
        if (one->PulkaSkrypt->CoPrzyjmujeNaPulke == Zasoby::Fuel) shelves.push_back(one);
    }
    // Front and back have to be two different shelves, or the comparisons below would say nothing.
    ASSERT_GE(shelves.size(), 2u);
    for (const Ref<OnEnablAddMagazineShelf>& one : shelves) {
        while (one->PulkaSkrypt->CzyMamTowar()) one->PulkaSkrypt->UsunPierwszyObiekt();
    }
    shelves.front()->PulkaSkrypt->ZaladujTowarNaPulke(2);
    // No shelf holds the three he needs, so the one with two is still the best answer and not an
    // empty one.
    EXPECT_EQ(StatekPaliwo::WhereItWaits(Zasoby::Fuel, 3), shelves.front()->object);
    shelves.back()->PulkaSkrypt->ZaladujTowarNaPulke(3);
    EXPECT_EQ(StatekPaliwo::WhereItWaits(Zasoby::Fuel, 3), shelves.back()->object);
    // Brings the front shelf from 2 to 3, so both hold enough and only the distance can decide. He
    // is then placed at each in turn, and each time the shelf he stands at has to be named.
    shelves.front()->PulkaSkrypt->ZaladujTowarNaPulke(1);
    for (const Ref<OnEnablAddMagazineShelf>& one : {shelves.front(), shelves.back()}) {
        Captain()->SetPosition(one->object->Position());
        EXPECT_EQ(StatekPaliwo::WhereItWaits(Zasoby::Fuel, 3), one->object);
    }
}

// Prepares a ship where the fuel to fetch is the six canisters on one shelf, the one whose parent
// is named Fuel. The crew is switched off so that nobody takes or brings a canister, the tank is
// drained, and the other fuel shelves are emptied. The crew stays off until a test switches it on
// again. If no such shelf exists the result is empty, so callers have to check it before use.
static Ref<OnEnablAddMagazineShelf> AllFuelInTheRack() {
    for (const Ref<ObslugaZachowania>& one : ZalogaManager::instance->Zespamowani) one->object->SetActive(false);
    StatekPaliwo::instance->PobierzCalePaliwo();
    Ref<OnEnablAddMagazineShelf> rack;
    for (const Ref<OnEnablAddMagazineShelf>& one : MyFunction::Shared()->ObiektyMagazynShelfs) {
        if (one->PulkaSkrypt->CoPrzyjmujeNaPulke != Zasoby::Fuel) continue;
        while (one->PulkaSkrypt->CzyMamTowar()) one->PulkaSkrypt->UsunPierwszyObiekt();
        if (one->object->Parent()->name == "Fuel") rack = one;
    }
    if (rack) rack->PulkaSkrypt->ZaladujTowarNaPulke(6);
    return rack;
}

// He takes the canisters one after the other, and the words that send him to the tank must wait
// for the third. When the crew then fills the tank first, he mustn't be left standing with his
// load.
TEST(Hub, NobodyIsSentToTheTankWithTheFirstOfThreeCans) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Ref<OnEnablAddMagazineShelf> rack = AllFuelInTheRack();
    ASSERT_TRUE(rack);
    const std::string fill = "Fill up the shuttle! Cans missing: 3";
    ASSERT_TRUE(play.RunUntil([&] { return PointerManager::instance->IsThisTargetOnTheList(rack->object); }, 4));
    // The condition also holds him in place: each time it is asked he is put back at the rack with
    // no speed, so that he goes on taking canisters until the words appear.
    ASSERT_TRUE(play.RunUntil([&] {
        Captain()->Get<Body>()->SetPosition(rack->object->Position().XY() + Vector2(0, 0.3f));
        Captain()->Get<Body>()->SetVelocity({});   // nor does he fall
        return LastTold() == fill;
    }, 12));
    const ToCoNiose& hands = *Captain()->Get<ToCoNiose>();
    // A canister still flying into his hands counts too: one held and two in the air make three.
    EXPECT_EQ(hands.IleMamZasobu(Zasoby::Fuel) + hands.ZasobyWLocie, 3);
    play.Run(1);
    play.Picture("fuel-missing");
    StatekPaliwo& tank = *StatekPaliwo::instance;   // the crew is faster
    tank.DodajEnergie(tank.IlePotrzebujeT());
    tank.StatekCzyMaPaliwoSkr->GotowyDoLatania();
    EXPECT_TRUE(play.RunUntil([&] { return !hands.CzyMamZasob(Zasoby::Fuel); }, 3));
}

// The crew doesn't take from under his hands what an arrow has sent him to, unless he only looks on. A tap there leads him to it.
TEST(Hub, FuelWaitsForWhoComesForIt) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Ref<OnEnablAddMagazineShelf> rack = AllFuelInTheRack();
    ASSERT_TRUE(rack);
    ASSERT_TRUE(play.RunUntil([&] { return PointerManager::instance->IsThisTargetOnTheList(rack->object); }, 4));
    EXPECT_FALSE(rack->OnlyForTheCaptain);
    // Four units to the side: close enough to count as coming for the fuel, too far to take it.
    // After standing there for five seconds he no longer counts, and the rack is free for the crew
    // again.
    Captain()->Get<Body>()->SetPosition(rack->object->Position().XY() + Vector2(4, 0.3f));
    play.Run(0.5f);
    EXPECT_TRUE(rack->OnlyForTheCaptain);
    play.Run(5);
    EXPECT_FALSE(rack->OnlyForTheCaptain);
    RestInTheHangar();
    play.Run(1);
    DataCr::instance->InstDataKlas->Level = 5;   // no arrow leads there any more
    play.Click(Camera::Main()->WorldToScreen(rack->object->Position()).XY());
    EXPECT_TRUE(play.RunUntil([] { return Captain()->Get<ToCoNiose>()->CzyMamZasob(Zasoby::Fuel); }, 12));
    const Ref<Object> lander = Hangar::instance->MojStatek->object;
    // With the arrow no longer given by the game, one is added by hand so that the tap on the
    // lander has something to follow.
    PointerManager::instance->AddPointer(lander, PointerManager::instance->RegularArrow, true, true, true, 0.06f, false, false);
    play.Run(1);
    play.Click(Camera::Main()->WorldToScreen(lander->Position()).XY());
    EXPECT_TRUE(play.RunUntil([] { return StatekPaliwo::instance->ObecnyStanPaliwa > 0; }, 12));
}

// Nobody walks for cans that somebody else is about to take: while he is on his way the crew stays, else it goes and he isn't sent.
TEST(Hub, EitherHeOrTheCrewFetchesTheFuel) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Ref<OnEnablAddMagazineShelf> rack = AllFuelInTheRack();
    ASSERT_TRUE(rack);
    RestInTheHangar();
    const auto isSent = [&] { return PointerManager::instance->IsThisTargetOnTheList(rack->object); };
    const Ref<IShelf> tank = StatekPaliwo::instance->InputPulki;
    ASSERT_TRUE(play.RunUntil(isSent, 4));
    // AllFuelInTheRack has switched the crew off. It comes back only once the arrow stands, so he
    // is the first to be sent and the crew has to respect it.
    for (const Ref<ObslugaZachowania>& one : ZalogaManager::instance->Zespamowani) one->object->SetActive(true);
    // Right and left by turns for 1.5 seconds each keeps him moving for six seconds while he stays
    // near where he began. As long as he moves, the arrow has to stay and the crew must not have
    // set aside a single canister.
    for (Key way : {Key::D, Key::A, Key::D, Key::A}) {
        play.Hold(way);
        play.Run(1.5f);
        play.Release(way);
        EXPECT_TRUE(isSent());
        EXPECT_EQ(Uzupelniaj_PolkinaStatku::Fetched(tank), 0);
    }
    RestInTheHangar();
    ASSERT_TRUE(play.RunUntil([&] { return Uzupelniaj_PolkinaStatku::Fetched(tank) == 3; }, 20)) << "he only looks on";
    play.Run(0.1f);
    EXPECT_FALSE(isSent());
    EXPECT_FALSE(play.RunUntil(isSent, 2));
    play.Picture("crew-fetches-fuel");
    const auto brings = [](const Ref<ObslugaZachowania>& one) { return one->object->Get<ToCoNiose>()->IleMamZasobu(Zasoby::Fuel) == 3; };
    ASSERT_TRUE(play.RunUntil([&] { return std::ranges::any_of(ZalogaManager::instance->Zespamowani, brings); }, 25));
    // The three canisters on their way already fill the tank, so one more in his hands is no
    // reason to send him there.
    Captain()->Get<ToCoNiose>()->TakeZasoby(0, Zasoby::Fuel);   // he has one can, too
    EXPECT_FALSE(play.RunUntil([] { return Hints::Tells("FillTheTank"); }, 1.5f));
}

// Whoever carries something taps on the machine that takes it, wherever on its picture: on the lander as well as on its tank.
TEST(Hub, ATapOnAMachineBringsItWhatHeCarries) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    // With the crew away and the tank drained, what arrives at the machines can only have come
    // from him.
    for (const Ref<ObslugaZachowania>& one : ZalogaManager::instance->Zespamowani) one->object->SetActive(false);
    StatekPaliwo::instance->PobierzCalePaliwo();
    const Ref<Pulki> tray = StatekPaliwo::TraysOfBoilers().front();
    while (tray->CzyMamTowar()) tray->UsunPierwszyObiekt();
    const Ref<Object> boiler = tray->object->Parent()->Parent();
    const ToCoNiose& hands = *Captain()->Get<ToCoNiose>();
    struct Case { Zasoby::ItemType load; Vector3 tapped; Ref<Object> from; };
    const Vector3 lander = Hangar::instance->MojStatek->object->Position();
    // Each load starts at the other machine, fuel at the boiler and the potato at the lander, so
    // he really has to walk. The points tapped lie off the machines' own positions, to show that
    // the whole picture answers.
    for (const Case& one : {Case{Zasoby::Fuel, lander + Vector3(1.2f, 0.8f), boiler}, {Zasoby::Potato, boiler->Position() + Vector3(0.6f, 2.8f), Hangar::instance->MojStatek->object}}) {
        SCOPED_TRACE(static_cast<int>(one.load));
        Captain()->Get<Body>()->SetPosition(one.from->Position().XY() + Vector2(0, 1));
        Captain()->Get<ToCoNiose>()->TakeZasoby(0, one.load);
        play.Run(1);
        play.Picture(one.load == Zasoby::Fuel ? "carries-fuel" : "carries-a-potato");
        if (one.load == Zasoby::Fuel) EXPECT_EQ(LastTold(), "Fill up the shuttle! Cans missing: 3");
        play.Click(Camera::Main()->WorldToScreen(one.tapped).XY());
        EXPECT_TRUE(play.RunUntil([&] { return !hands.CzyMamZasob(one.load); }, 12));
    }
    EXPECT_TRUE(play.RunUntil([] { return StatekPaliwo::instance->ObecnyStanPaliwa > 0; }, 2));
}

// On his way to potatoes he isn't turned round by each canister that the boiler lays out meanwhile, unless that is all he needs.
TEST(Hub, TheArrowToFuelKeepsItsCourse) {
    for (bool boilerIsFull : {true, false}) {
        SCOPED_TRACE(boilerIsFull);
        Play play;
        ASSERT_TRUE(BeginAboard(play));
        for (const Ref<ObslugaZachowania>& one : ZalogaManager::instance->Zespamowani) one->object->SetActive(false);   // they would bring it
        StatekPaliwo::instance->PobierzCalePaliwo();
        for (const Ref<OnEnablAddMagazineShelf>& one : MyFunction::Shared()->ObiektyMagazynShelfs) {
            while (one->PulkaSkrypt->CoPrzyjmujeNaPulke == Zasoby::Fuel && one->PulkaSkrypt->CzyMamTowar()) one->PulkaSkrypt->UsunPierwszyObiekt();
        }
        const Ref<Pulki> canisters = StatekPaliwo::Boilers().front()->OutputShel();
        // The result isn't used, as the ASSERT below repeats the question. The place is looked up
        // anew each time, and fetched for good only afterwards, because it may change while the
        // game runs.
        play.RunUntil([] { return PointerManager::instance->IsThisTargetOnTheList(StatekPaliwo::WhereItWaits(Zasoby::Potato)); }, 3);
        const Ref<Object> potatoes = StatekPaliwo::WhereItWaits(Zasoby::Potato);
        const auto leadsTo = [&](const Ref<Object>& place) { return PointerManager::instance->IsThisTargetOnTheList(place); };
        ASSERT_TRUE(leadsTo(potatoes));
        canisters->ZaladujTowarNaPulke(1);
        play.Run(0.7f);
        EXPECT_TRUE(leadsTo(potatoes));
        // Two reasons to turn round after all. Either the boiler takes no more potatoes, so the
        // single canister is the best he can get, or the canisters already laid out are enough: if
        // 3 are needed, 2 join the one that is there.
        if (boilerIsFull) StatekPaliwo::TraysOfBoilers().front()->Zablokowany = true;
        else canisters->ZaladujTowarNaPulke(StatekPaliwo::instance->IlePotrzebujeT() - 1);   // all that he needs
        EXPECT_TRUE(play.RunUntil([&] { return leadsTo(canisters->object); }, 3));   // once he has had a glance at the words about potatoes
        EXPECT_FALSE(leadsTo(potatoes));
    }
}

// New rooms are shown to whoever flies off just then when he is back on his feet: the leap to the next area waits behind them.
TEST(Hub, NewRoomsWaitForWhoFliesOff) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    MyEventManager& events = *MyEventManager::instance;
    const Ref<SO_StoreShipPart> part = Assets::Find<SO_StoreShipPart>("Ship/Parts/Magazyn");
    MyFunction::Shared()->Player->SetActive(false);   // he sits in the lander
    events.AddEvent(std::make_shared<NowaCzescStatkuOdbl>(std::vector{part}));
    ASSERT_TRUE(GoToAPlanet(play));
    play.Run(5);
    // The event has been waiting since before the flight, yet the menu must not open while he is
    // away.
    EXPECT_FALSE(BudowanieUI::instance);
    GameMenager::instance->BtnKoniecGryPoSukcesie();
    // myEvent is set when the menu was opened by the event, which tells it from a menu that he
    // opened at the board.
    EXPECT_TRUE(play.RunUntil([] { return BudowanieUI::instance && BudowanieUI::instance->myEvent; }, 25));
    EXPECT_TRUE(play.RunUntil([&] { return events.EventsInQue.empty(); }, 10));
}

// However far away he stands.
TEST(Hub, ABoardOpensUnderAFinger) {
    for (bool phone : {false, true}) {
        SCOPED_TRACE(phone);
        Play play("", phone ? UprightPhone() : Engine::Options{});
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginAboard(play));
        const Ref<Object>& board = MyShip_Manager::instance->BudowaObjButton;
        // Eight units to the left of where he would stand to use the board, so it is the tap that
        // opens it and not his being near.
        Captain()->Get<Body>()->SetPosition(Below(board) - Vector2(8, 0));
        play.Run(1);
        const Vector2 place = Camera::Main()->WorldToScreen(board->Position()).XY();
        phone ? play.Tap(place) : play.Click(place);
        EXPECT_TRUE(play.RunUntil([] { return BudowanieUI::instance.Alive(); }, 1));
    }
}

// New rooms wait until he has left the lander. The leap, for which he stays in it, doesn't wait for them.
TEST(Hub, RoomsThatWaitToBeShownHoldUpNothing) {
    // The smallest event that can show its turn has come: it notes the start and reports itself
    // completed at once, so it never holds up the queue itself.
    struct Leap : MyEvent {
        bool begun = false;
        void StartEvent(MyEventManager& manager) override {
            begun = true;
            manager.EventCompleted(this);
        }
        void CancelEvent() override {}
    };
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Ref<Object> captain = MyFunction::Shared()->Player;
    captain->SetActive(false);
    MyEventManager& events = *MyEventManager::instance;
    events.AddEvent(std::make_shared<NowaCzescStatkuOdbl>(std::vector{Assets::Find<SO_StoreShipPart>("Ship/Parts/Magazyn")}));
    // Keeps a share of the event, so begun can still be read after the queue has let go of it. It
    // is added behind the new rooms: a queue that strictly waited for its first entry would never
    // start it.
    auto leap = std::make_shared<Leap>();
    events.AddEvent(leap);
    play.Run(1);
    EXPECT_TRUE(leap->begun);
    EXPECT_FALSE(BudowanieUI::instance);
    captain->SetActive(true);
    EXPECT_TRUE(play.RunUntil([] { return BudowanieUI::instance.Alive(); }, 1));
}

// Entering a state again leaves it first: no on-screen joystick stays away for ever.
TEST(Hub, StatesGiveBackWhatTheyTook) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(1);
    MyShip_Manager& ship = *MyShip_Manager::instance;
    using enum MyShip_Manager::StanInterfacu;
    // Each state is entered twice in a row. If the second entry took the joystick again without
    // first giving it back, leaving once would not be enough and the last check would find it
    // still blocked.
    for (auto state : {SterujStatkiem, SterujStatkiem, WtrakcieBudowania, WtrakcieBudowania}) {
        ship.SetObecnyStanInterfacu(state);
        EXPECT_TRUE(ControlSystemManager::Instance->IsVirtualJoystickBlocked());
    }
    ship.SetObecnyStanInterfacu(SterujLudkiem);
    EXPECT_FALSE(ControlSystemManager::Instance->IsVirtualJoystickBlocked());
}

// Who dies aboard wakes up in the cockpit.
TEST(Hub, TheCaptainComesBackAfterADeathAboard) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(1);
    // A reference to the field and not a copy, so after his death it shows whoever the game has
    // put there. That is also why it is tested for being empty in the wait below.
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    captain->SetPosition(Hangar::instance->object->Position() + Vector3(5, 1.3f));
    play.Run(0.2f);
    DamageInfo hit;
    hit.Damage = 1000;
    captain->Get<ITakeDamage>()->TakeDamage(hit);
    play.Run(1);
    EXPECT_TRUE(MyFunction::Shared()->PlayerIsDead);
    play.Picture("death-aboard");
    ASSERT_TRUE(play.RunUntil([&] { return captain && !MyFunction::Shared()->PlayerIsDead; }, 12));
    play.Run(1);
    EXPECT_LT(Distance(captain->Position(), MyShip_Manager::instance->SO_ShipRooms->Kokpit->GetBounds().center), 3);
    EXPECT_GT(captain->Get<Life>()->LifeT, 0);
    EXPECT_FALSE(play.IsOpen("GameOver"));
    EXPECT_TRUE(play.log.empty()) << play.log[0];
    play.Run(90);   // somebody remarks on the ship now and then
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

// He had just stopped at the board that shows the whole ship: it opens all the same, and its button leads back to him.
TEST(Hub, WhoDiesBeforeTheShipsBoardWalksAgain) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(1);
    Captain()->Get<Body>()->SetPosition(Below(play.Find("Kokpit/Ship board")));
    // Waits until the board has noticed him, so that he dies with its opening already under way.
    ASSERT_TRUE(play.RunUntil([] { return InteractionController::instance->OnlyCircklePrel; }, 5));
    play.Run(0.5f);
    DamageInfo hit;
    hit.Damage = 1000;
    Captain()->Get<ITakeDamage>()->TakeDamage(hit);
    play.Run(1);
    // Asks for the captain anew each time: a reference taken before the death might no longer be
    // the one who walks.
    ASSERT_TRUE(play.RunUntil([] { return Captain() && !MyFunction::Shared()->PlayerIsDead; }, 12));
    play.Run(1);
    play.Picture("death-before-a-board");
    ASSERT_TRUE(HudButtons::instance->walk->Active());
    play.Click(Device::PlaceOf(*HudButtons::instance->walk));
    play.Run(1);
    const float before = Captain()->Position().x;
    play.Hold(Key::A);
    play.Run(1);
    EXPECT_LT(Captain()->Position().x, before - 1);
}

// Turning the phone affects the two views differently. The map keeps its pixels per world unit, so
// a higher screen shows more of it; the ship is expected to show exactly twice the height it had
// when the phone lay flat.
TEST(Hub, ATurnedPhoneShowsMapAndShipEachInItsSize) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    play.Run(4);
    auto height = [&] { return MyFunction::Shared()->CameraRig()->HalfHeight(); };
    const float ship = height();
    ASSERT_TRUE(OpenMap(play));
    // Pixels of screen height for each unit of the camera's half height: 720 pixels at a half
    // height of 9 give 80. Equal values before and after the turn mean that things on the map keep
    // their size.
    auto unit = [&] { return static_cast<float>(Screen::height) / height(); };
    const float map = unit();
    HoldUpright();
    play.Run(1);
    EXPECT_NEAR(unit(), map, 1) << "the map's places stay as large";
    UI_Space::instance->BtnGoToMyShip();
    play.Run(3);
    EXPECT_NEAR(height(), 2 * ship, 0.1f);
}

// The ship waits below the map and is there again at once, with everybody in it.
TEST(Hub, WaitsBelowTheMap) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(1);
    Ref<Object> captain = MyFunction::Shared()->Player;
    ASSERT_TRUE(OpenMap(play));
    EXPECT_FALSE(captain->Active());
    EXPECT_TRUE(play.IsOpen("MyShip"));
    play.Press(Key::Escape);
    ASSERT_TRUE(play.RunUntil([] { return WindowTwoBtn_UI::instance.Alive(); }, 1)) << "whether to quit the program";
    play.Run(0.5f);
    // The second Escape answers the question with no: the window goes and the map stays. The way
    // back to the ship is the pad's B.
    play.Press(Key::Escape);
    play.Run(0.5f);
    EXPECT_TRUE(play.IsOpen("UI_Space"));
    play.Press(Controllers::Connect("pad", "Test pad"), PadButton::B);
    play.Run(1);
    EXPECT_TRUE(captain->Active());
    EXPECT_FALSE(play.IsOpen("UI_Space"));
    play.Picture("back-from-the-map");
    play.Hold(Key::A);
    // Copied after the key goes down but before time passes, so the whole half second of walking
    // counts.
    Vector3 stood = captain->Position();
    play.Run(0.5f);
    EXPECT_LT(captain->Position().x, stood.x - 1);
}

// The card of a planet opens the map while he looks for a room's place. That is over then: the back key is the map's.
TEST(Hub, TheMapPutsAwayARoomThatWaitsForItsPlace) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    MyShip_Manager::instance->ProbujBudowac("KorytarzPoziomy");
    play.Run(1);
    ASSERT_TRUE(OpenMap(play));
    // If the room were still waiting for its place, this key would put it away and the question
    // about quitting wouldn't come.
    play.Press(Key::Escape);
    EXPECT_TRUE(play.RunUntil([] { return WindowTwoBtn_UI::instance.Alive(); }, 1));
    play.Run(1);
    EXPECT_FALSE(BudowanieUI::instance);
}

// An upright phone shows one room at a time. The board counts those that he can have now.
TEST(Hub, BuildMenuTurnsWithThePhone) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(Zasoby::Ruda, 12);
    play.Run(1);
    Screen::SetSize(720, 1280);
    play.Run(0.5f);
    MyShip_Manager::instance->BtnClick_BudujUI();
    play.Run(1.5f);
    play.Picture("build-menu-upright");
    EXPECT_TRUE(play.Find("Carousel"));
    const auto canHave = [](const Ref<Bud_Window>& card) { return !card->Locked && card->So_Part->czyMnieStac; };
    // Counted while the menu is open, because the cards are looked at through it and it is closed
    // before the board's number is compared.
    const auto many = std::ranges::count_if(BudowanieUI::instance->Zespamowane, canHave);
    // More than one, so the number on the board can't match merely because it shows nothing or a
    // lone room.
    EXPECT_GT(many, 1);
    // Turned while the menu is open: it has to rebuild itself without the carousel, and the back
    // key still has to close it afterwards.
    Screen::SetSize(1280, 720);
    play.Run(0.3f);
    EXPECT_FALSE(play.Find("Carousel"));
    play.Press(Key::Escape);
    play.Run(0.5f);
    EXPECT_FALSE(play.IsOpen("Budowanie_UI_"));
    EXPECT_EQ(MyShip_Manager::instance->ObecnyStanInterfacu(), MyShip_Manager::StanInterfacu::SterujLudkiem);
    EXPECT_EQ(play.Find("Build board/Affordable/Badge/Number")->Get<WorldText>()->Text(), std::to_string(many));
}

