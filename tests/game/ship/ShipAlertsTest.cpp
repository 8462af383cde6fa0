/*
 * Checks the cards that tell of trouble aboard, from the first report until the place is shown and
 * the card goes. Fires, holes and the like are reported as events; those of one kind share an
 * event that keeps a list of sources, and the HUD shows a card for each event. Pressing a card
 * leads to a source with the camera, or to the map for a planet. The tests rely on timing, since
 * cards grow small and the view returns after some seconds.
 */
#include <algorithm>

#include <gtest/gtest.h>

#include "engine/language/Language.h"
#include "engine/object/Asset.h"
#include "engine/render/Camera.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectTransform.h"
#include "game/hints/Hints.h"
#include "game/hints/PointerManager.h"
#include "game/interiors/Room.h"
#include "game/map/Gen_Mapy_Swiata.h"
#include "game/map/UI_Space.h"
#include "game/places/Bibl_SetPlanet.h"
#include "game/places/Dane_O_Miejscu.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/save/DataCr.h"
#include "game/ship/attacks/ManagerEventowyNaStatku.h"
#include "game/ship/events/ShipEventGameplayBridge.h"
#include "game/ship/events/ShipEventHUD.h"
#include "game/ship/events/ShipEventItem.h"
#include "game/ship/events/ShipEventManager.h"
#include "game/ship/guns/ObslugaDzialek.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/hub/MyShipPage.h"
#include "game/ship/walls/Room_DestrManager.h"
#include "tests/support/Way.h"

// Fire, torn cables and holes aboard: one card for each, the worst on top. A press shows the place, then gives the view back.
TEST(ShipAlerts, TellOfEachTroubleAndLeadThere) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(0.5f);
    Ref<ShipEventHUD> cards = play.FindA<ShipEventHUD>();
    auto room = [&](const char* name) { return play.Find(name)->Get<RoomHazards>(); };
    ASSERT_TRUE(room("Kuchnia")->SpawnRandomCable());
    play.Find("BoilRoom")->Get<Room_DestrManager>()->RozwalRandomSciany(1);
    // Two fires are two sources of one event. With the cable and the hole that makes four troubles
    // but three cards, and the fire's title counts ×2.
    ASSERT_TRUE(room("Generator")->Ignite(2) && room("Generator")->Ignite(3));
    play.Run(0.6f);
    play.Picture("alerts");
    ASSERT_EQ(cards->Items().size(), 3u);
    EXPECT_EQ(cards->Items()[0]->Event()->EventId, ShipEventGameplayBridge::FireEventId);
    EXPECT_EQ(cards->Items()[0]->titleText->Text(), "Fire on the ship ×2");
    EXPECT_TRUE(Hints::Tells("ShipEvents/Fire/Description")) << "without water no board puts it out";
    EXPECT_EQ(cards->Items()[1]->Event()->EventId, ShipEventGameplayBridge::OxygenLeakEventId);
    Language::Set("pl");
    // No time passes after the switch, so a card that is already shown has to change its words at
    // once.
    EXPECT_EQ(cards->Items()[0]->titleText->Text(), "Pożar na statku ×2");
    Language::Set("en");
    play.Run(5);
    EXPECT_TRUE(PointerManager::instance->IsThisTargetOnTheList(cards->Items()[0]->Event()->Sources().front())) << "no arrow leads to the shuttle while it burns";
    for (const Ref<ShipEventItem>& one : cards->Items()) EXPECT_FALSE(one->IsExpanded());
    play.Picture("alerts-small");

    // A delay of 0 means that cards never shrink by themselves, not that they do so at once; six
    // seconds later the card is still large.
    cards->SetCollapseDelay(0);
    EXPECT_TRUE(cards->ExpandEvent(ShipEventGameplayBridge::OxygenLeakEventId));
    EXPECT_FALSE(cards->ExpandEvent("nothing"));
    play.Run(6);
    EXPECT_TRUE(cards->Items()[1]->IsExpanded()) << "it stays large";
    cards->CollapseAll();
    for (int i : {0, 1}) EXPECT_FALSE(cards->Items()[i]->IsExpanded());
    cards->SetCollapseDelay(4.5f);

    std::string pressed;
    cards->AlertClicked.Add([&](const std::shared_ptr<ShipEvent>& event) { pressed = event->EventId; });
    // The view is measured from here: the press takes it more than 9 to the left, and within 4.5
    // seconds it is back to within 1.
    float before = Camera::Main()->object->Position().x;
    play.Click(cards->Items()[0]->itemRect->WorldCenter());
    play.Run(1);
    play.Picture("alert-shown");
    EXPECT_EQ(pressed, ShipEventGameplayBridge::FireEventId);
    EXPECT_LT(Camera::Main()->object->Position().x, before - 9);
    play.Run(3.5f);
    EXPECT_NEAR(Camera::Main()->object->Position().x, before, 1);

    Controller& pad = Controllers::Connect("pad", "Gamepad");
    play.Press(pad, PadButton::Back);
    play.Run(1);
    play.Picture("alert-gamepad");
    EXPECT_LT(Camera::Main()->object->Position().x, before - 9) << "a gamepad leads there, too";
    // Gives the view time to return before the fire, and with it the card, is gone.
    play.Run(4);
    room("Generator")->ExtinguishAllFires();
    play.Run(0.5f);
    EXPECT_EQ(cards->Items().size(), 2u);
    EXPECT_TRUE(play.log.empty());
}

// A large one would hide those whom he shoots at.
TEST(ShipAlerts, ComeSmallWhileHeDefendsTheShip) {
    for (const bool atTheGun : {false, true}) {
        // Made anew in each round, so the second one starts without the first one's attack and
        // fire.
        Play play;
        ASSERT_TRUE(BeginAboard(play));
        ManagerEventowyNaStatku::instance->AtakNaStatek();
        play.Run(1);
        // A reference to the HUD's own list: the same variable shows one card now and two once the
        // fire has started.
        const std::vector<Ref<ShipEventItem>>& cards = play.FindA<ShipEventHUD>()->Items();
        ASSERT_EQ(cards.size(), 1u);
        EXPECT_TRUE(cards[0]->IsExpanded()) << "it tells of the attack";
        ObslugaDzialek& guns = *ObslugaDzialek::instance;
        if (atTheGun) guns.WybieramDzialko(guns.Dzialka.front());
        play.Run(0.5f);
        ASSERT_TRUE(play.Find("Generator")->Get<RoomHazards>()->Ignite(2));
        // Checked after a tenth of a second, so the card must have come small and can't have
        // shrunk by itself.
        play.Run(0.1f);
        ASSERT_EQ(cards.size(), 2u);
        EXPECT_FALSE(cards[1]->IsExpanded());
    }
}

TEST(ShipAlerts, VisitTheirSourcesInTurn) {
    Play play;
    Ref<ShipEventManager> events = ShipEventManager::GetOrCreate();
    std::vector<Ref<Object>> fires{Object::Create("a"), Object::Create("b"), Object::Create("c")};
    for (const Ref<Object>& fire : fires) ShipEventGameplayBridge::StartFire(fire);
    // Gives the name of the source whose turn it is, or an empty string when there is no event or
    // no valid source.
    auto next = [&] {
        Ref<Object> source;
        auto event = events->TryGetEvent(ShipEventGameplayBridge::FireEventId);
        return event && event->TryGetNextValidSource(source) ? source->name : "";
    };
    EXPECT_EQ(next() + next() + next() + next(), "abca");
    fires[1]->SetActive(false);
    // The last one visited was a. The turn passes over b, which is switched off, to c and then
    // round to a.
    EXPECT_EQ(next() + next(), "ca");
    ShipEventGameplayBridge::RemoveFire(fires[0]);
    EXPECT_EQ(next(), "c");
    ShipEventGameplayBridge::RemoveFire(fires[2]);
    // Only the inactive b was never removed, and that isn't enough to keep the event.
    EXPECT_FALSE(events->TryGetEvent(ShipEventGameplayBridge::FireEventId));
    // An id of nothing but blanks is refused with an exception, not with an empty result.
    EXPECT_THROW(ShipEventFactory::Create(ShipEventType::Fire, "  ", nullptr), std::invalid_argument);
}

// A minute aboard in a new area: a card tells of its uninhabited planet, once, and a press leads to it on the map.
TEST(ShipAlerts, TellOfAnUnexploredPlanetAndOpenTheMapThere) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Shared<PlayerData> data = DataCr::instance->InstDataKlas;
    data->Level = data->OdblokowanyLevel = 2;
    MiningPlanet::CreatePlace(*Assets::Find<Bibl_SetPlanet>("Planets/All"), 2, *data);   // as the map does
    Ref<ShipEventHUD> cards = play.FindA<ShipEventHUD>();
    auto told = [&] { return std::ranges::any_of(cards->Items(), [](const Ref<ShipEventItem>& item) { return item->Event()->EventType == ShipEventType::UninhabitedPlanet; }); };
    // Just short of the minute nothing may be told; the wait below then allows up to 15 seconds
    // more.
    play.Run(58);
    EXPECT_FALSE(told());
    ASSERT_TRUE(play.RunUntil(told, 15));
    play.Run(0.5f);
    play.Picture("alert-planet");
    Label& words = *cards->Items().back()->descriptionText;
    for (const char* language : {"pl", "en"}) {
        Language::Set(language);
        words.SetFontSize(17);   // the smallest that it takes by itself
        // At the label's own width the wrapped text must not be higher than the label, even in its
        // smallest size. English comes last, so the rest runs in it.
        EXPECT_LE(words.PreferredHeight(words.Rectangle().Size().x), words.Rectangle().Size().y) << language;
    }
    play.Click(cards->Items().back()->itemRect->WorldCenter());
    ASSERT_TRUE(play.RunUntil([] { return UI_Space::instance.Alive(); }, 5));
    play.Run(1.5f);
    ASSERT_TRUE(UI_Space::instance->GenMapySwiata->DaneZaznaczanego);
    EXPECT_TRUE(UI_Space::instance->GenMapySwiata->DaneZaznaczanego->IsMiningPlanet());
    EXPECT_FALSE(told());
    // The area is remembered in the save, which is what keeps the card from coming a second time
    // for area 2.
    EXPECT_EQ(DataCr::instance->LoadInt("MiningPlanetReminderArea"), 2);
}

// The leap opens the map by itself. A card that leads there too waits for it, or two of them would lie over each other for ever.
TEST(ShipAlerts, NoneLeadsAwayFromALeap) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    // Registered by hand, so the test needn't wait a minute for the card.
    ASSERT_TRUE(ShipEventManager::GetOrCreate()->TryRegister(ShipEventFactory::Create(ShipEventType::UninhabitedPlanet, MiningPlanet::Key(1), Captain())));
    play.Run(1);
    DataCr::instance->SaveBool(GameMenager::AreaWon, true);
    MyShipPage::instance->EfektPrzejsciaDoNowejGalaktyki(2);
    ASSERT_TRUE(play.RunUntil([] { return MyShip_Manager::instance->StanStatkuT() == MyShip_Manager::StanStatku::WLocieDoNastepnejGalaktyki; }, 5));
    play.Run(2);
    const std::vector<Ref<ShipEventItem>>& cards = play.FindA<ShipEventHUD>()->Items();
    ASSERT_EQ(cards.size(), 1u);
    play.Click(cards[0]->itemRect->WorldCenter());
    // Long enough for a press to have opened the map if it weren't held back during the leap.
    play.Run(0.3f);
    EXPECT_FALSE(play.IsOpen("UI_Space"));
    ASSERT_TRUE(play.RunUntil([] { return UI_Space::instance.Alive(); }, 12));
    // The leap closes its own map. A second one opened by the card would still lie there and let
    // this time out.
    EXPECT_TRUE(play.RunUntil([&] { return !play.IsOpen("UI_Space"); }, 15)) << "it leads back";
    EXPECT_TRUE(play.log.empty()) << play.log.front();
}
