/*
 * Runs the shop on a planet, first in a scene of its own, then in the whole game with ship and
 * crew. Customers take goods from the shelves, queue at the till and pay once the captain stands
 * there; the generator burns crystals to keep the shop open, and the grill fills its own plate.
 * The tests of the first kind share a fixture with the loaded scene, move the captain by setting
 * his position and wait in game time. The others begin aboard and fly to the planet, as they need
 * the ship's store or its crew.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/object/Pool.h"
#include "engine/scene/ObjectFile.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/hints/Hints.h"
#include "game/hints/PointerManager.h"
#include "game/items/store/MyResources.h"
#include "game/planet/shop/AsortymentSklepu.h"
#include "game/planet/shop/GeneratorPradu.h"
#include "game/planet/shop/KasaSklepu.h"
#include "game/planet/shop/customers/CustomerSpawners.h"
#include "game/planet/shop/customers/Klient.h"
#include "game/planet/shop/customers/KlientNotyfikacje.h"
#include "game/planet/shop/customers/KoszykKlienta.h"
#include "game/planet/terrain/SpamPozNaPlanecie.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/OB_ObiektyZespamowane.h"
#include "game/ship/stores/ObjQueueManager.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "tests/support/Way.h"

// Everything that belongs to the shop, side by side.
struct Shop : testing::Test {
    Play play{"Shop"};
    Ref<Object> captain;
    Shop() {
        play.Run(0.2f);
        captain = play.Find("Captain");
    }
    // Bound before the constructor's body runs, though it stands below it, and after play, which
    // is declared first.
    AsortymentSklepu& shop = *Assets::Find<AsortymentSklepu>("Shop/Assortment");
    Pulki& Shelf(const std::string& name) { return *play.Find("" + name + "/Goods")->Get<Pulki>(); }
    int Coins() { return MojeZasoby::instance->myResources->GetItemsAmmount(Zasoby::Coins); }
};

TEST_F(Shop, CustomersTakeWhatTheyWantAndPayTheCaptainAtTheTill) {
    // Far from the till, so that the queue can grow without anybody being able to pay.
    captain->SetPosition({30, 1.3f});
    EXPECT_TRUE(play.RunUntil([] { return KasaSklepu::instance->SklepCzynny(); }, 2)) << "there is power";
    const int goods = Shelf("Fruit").IleMamTowaru() + Shelf("Burgers").IleMamTowaru();
    play.Run(16);
    play.Picture("shop-shelves");
    ASSERT_TRUE(play.RunUntil([&] { return shop.KlienciWKolejce.size() >= 2; }, 90));
    EXPECT_EQ(Coins(), 0) << "nobody takes their money";
    EXPECT_LT(Shelf("Fruit").IleMamTowaru() + Shelf("Burgers").IleMamTowaru(), goods);
    // Kept as Refs, because the queue moves on and its index 0 will soon mean somebody else.
    const Ref<Object> first = shop.KlienciWKolejce[0], second = shop.KlienciWKolejce[1];
    int price = 0;
    // Added up before anyone pays, from what the first one holds now; the captain must get exactly
    // this sum.
    for (Zasoby::ItemType item : first->Get<KoszykKlienta>()->ProduktyWKoszyku) price += MojeZasoby::instance->myResources->GetCenaItemsu(item);
    play.Run(6);
    EXPECT_GT(second->Position().x, first->Position().x + 4) << "one behind the other";

    captain->SetPosition({0, 1.3f});
    // Stops at the first coins, so comparing them with the price also shows that the sum comes in
    // one go, before the second customer pays.
    ASSERT_TRUE(play.RunUntil([&] { return Coins() > 0; }, 5));
    EXPECT_EQ(Coins(), price);
    play.Run(0.6f);
    play.Picture("shop");
    // A customer who leaves may be destroyed or merely switched off, hence both questions.
    EXPECT_TRUE(play.RunUntil([&] { return !first || !first->Active(); }, 20)) << "he has flown off";
    EXPECT_TRUE(play.RunUntil([&] { return Coins() > price; }, 10)) << "the next one has moved up";
}

// Where they crowd, each one's wishes can be read.
TEST_F(Shop, WindowsOfCustomersDontCoverEachOther) {
    captain->SetPosition({30, 1.3f});
    play.Run(15);
    constexpr int Looks = 60;
    int covered = 0, shown = 0;
    for (int look = 0; look < Looks; ++look) {
        play.Run(0.3f);
        auto all = FindAll<KlientNotyfikacje>();
        // Hidden windows cannot cover anything, so they are dropped before counting.
        std::erase_if(all, [](const Ref<KlientNotyfikacje>& one) { return !one->OknoParent->Active(); });
        shown += static_cast<int>(all.size());
        // Each one is compared with those before it, so a pair is met once, and a window counts
        // once per look however many it overlaps.
        for (size_t i = 1; i < all.size(); ++i) {
            covered += std::any_of(all.begin(), all.begin() + static_cast<std::ptrdiff_t>(i), [&](const Ref<KlientNotyfikacje>& other) {
                const Vector3 here = all[i]->OknoParent->Position(), there = other->OknoParent->Position();
                // One unit of height per wish is added to the window's foot. With two wishes at y
                // = 3 it reaches 5; a neighbour less than 2 aside with its foot at 4.5 overlaps
                // it, one at 4.9 does not, as 0.2 is forgiven.
                const float top = here.y + static_cast<float>(all[i]->ZespamowaneOkna.size()), itsTop = there.y + static_cast<float>(other->ZespamowaneOkna.size());
                return std::abs(here.x - there.x) < 2 && here.y < itsTop - 0.2f && there.y < top - 0.2f;
            });
        }
    }
    EXPECT_LT(covered, Looks / 4) << "but for moments in which they fly past each other";
    // More than 120 windows in 60 looks, so over two at a time on average. Without this an empty
    // scene would pass the check above.
    EXPECT_GT(shown, 2 * Looks) << "most are seen";
}

TEST_F(Shop, ItIsOpenWhileTheGeneratorHasCrystalsToBurn) {
    GeneratorPradu& generator = *play.FindA<GeneratorPradu>();
    generator.IleMamKrysztalow = 0.05f;   // five units
    // Away from the generator, so that he cannot fill it up again while it runs dry.
    captain->SetPosition({30, 1.3f});
    play.Run(1.2f);
    EXPECT_TRUE(KasaSklepu::instance->SklepCzynny());
    const Ref<Object> lamps = play.Find("Till/Open");
    EXPECT_TRUE(lamps->Active());
    play.Run(1.5f);
    EXPECT_FALSE(KasaSklepu::instance->SklepCzynny());
    EXPECT_FALSE(lamps->Active());
    EXPECT_FALSE(generator.Naladowany) << "it takes crystals again";
}

TEST_F(Shop, AWindmillSparesTheCrystals) {
    GeneratorPradu& generator = *play.FindA<GeneratorPradu>();
    captain->SetPosition({30, 1.3f});
    Copy(Templates::Find("Shop/WindMill"), Vector3(12, 1.5f));
    play.Run(0.5f);
    // Read after half a second, so that what is burnt before the mill takes over does not count.
    const float before = generator.IleMamKrysztalow;
    play.Run(3);
    EXPECT_TRUE(KasaSklepu::instance->SklepCzynny());
    // Compared exactly: not even a fraction of a crystal may burn.
    EXPECT_EQ(generator.IleMamKrysztalow, before);
}

// Whoever vanishes in the middle of it blocks neither queue nor shelf.
TEST_F(Shop, NobodyWaitsForACustomerWhoIsGone) {
    captain->SetPosition({30, 1.3f});
    Ref<ObjQueueManager> queue = Shelf("Fruit").MyObjQueueManager;
    ASSERT_TRUE(play.RunUntil([&] { return queue->CzyMamKlienta(); }, 40));
    // He is gone without a frame in between, so the queue has to notice by itself that the one it
    // serves is no more.
    DestroyNow(queue->Obslugiwany);
    EXPECT_FALSE(queue->CzyMamKlienta());
    ASSERT_TRUE(play.RunUntil([&] { return shop.KlienciWKolejce.size() >= 2; }, 90));
    // Looked up before the first one goes, as he has to stand at index 0 himself afterwards.
    const Ref<Object> second = shop.KlienciWKolejce[1];
    DestroyNow(shop.KlienciWKolejce[0]);
    EXPECT_EQ(shop.KlienciWKolejce[0], second);
    // Being first in the list is not enough; he must also move up to the till.
    EXPECT_TRUE(play.RunUntil([&] { return Distance(second->Position(), shop.Kasa->Position()) < 1; }, 10));
}

// Whoever comes again, for another sign, leaves his place at the first one to somebody else.
TEST_F(Shop, EachSignBringsCustomersOfItsOwn) {
    ASSERT_TRUE(play.RunUntil([] { return KasaSklepu::instance->SklepCzynny(); }, 2));
    // The scene's own sources of customers are switched off and those already there are sent away,
    // so that the count starts from none.
    for (const char* others : {"Banner", "Visitors"}) play.Find(others)->SetActive(false);
    for (const Ref<Klient>& customer : FindAll<Klient>()) GiveBackOrDestroy(customer->object);
    // Allows each sign one customer, so that a second one can only come from the other sign.
    const auto putUp = [](float x) {
        BanerSpamujacyKlientow& sign = *Copy(Templates::Find("Shop/NeonSign"), Vector3(x, 1.3f))->GetBelow<BanerSpamujacyKlientow>();
        sign.MaxLiczbaKlientowNaScenie = 1;
        sign.CoIleSekSpamuje = 1;
    };
    putUp(20);
    play.Run(0.5f);
    const auto customers = FindAll<Klient>();
    ASSERT_EQ(customers.size(), 1u);
    GiveBackOrDestroy(customers.front()->object);
    // This sign takes the customer who was given back. The first sign must no longer count him as
    // its own: at its limit of one it would send nobody, and the end would find one customer
    // instead of two.
    putUp(26);
    play.Run(0.2f);
    ASSERT_TRUE(customers.front()->object->Active()) << "he comes again";
    play.Run(1);
    EXPECT_EQ(FindAll<Klient>().size(), 2u);
}

TEST_F(Shop, TheGrillTurnsMeatIntoBurgersUntilThereIsNoRoom) {
    Pulki &raw = *play.Find("Grill/Raw/Goods")->Get<Pulki>(), &done = *play.Find("Grill/Done/Goods")->Get<Pulki>();
    captain->SetPosition({30, 1.3f});
    play.Run(8);
    EXPECT_EQ(done.IleMamTowaru(), 1);
    play.Run(16);
    EXPECT_EQ(done.IleMamTowaru(), 3);
    // Three burgers leave no room on the plate. The new meat has to stay raw for 10 seconds,
    // longer than the first burger took, which shows that a full plate stops the grill.
    raw.ZaladujTowarNaPulke(2);
    play.Run(10);
    EXPECT_EQ(raw.IleMamTowaru(), 2);
}

// In the whole game, with what the ship has: he feeds the generator, brings meat, and carries burgers to their shelf.
TEST(ShopAtHome, TheShipSuppliesItAndTheCaptainCarriesTheGoods) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(GoToHisPlanet(play));
    play.Run(3);
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    ZasobyNaStatku& stock = *ZasobyNaStatku::instance;
    stock.DodajZasobDoSkrzyni(Zasoby::Gems, 20);
    stock.DodajZasobDoSkrzyni(Zasoby::Mieso, 20);
    stock.DodajZasobDoSkrzyni(Zasoby::SpaceOwoc3, 5);
    // Read after the chests were filled, so that later differences show what the shop took.
    const int gems = stock.IleTegoMamWZasobach(Zasoby::Gems), meat = stock.IleTegoMamWZasobach(Zasoby::Mieso);
    // A copy, because sorting must not shuffle the planet's own list. The spots nearest to where
    // he stands now come first.
    std::vector<Vector3> spots = *SpamPozNaPlanecie::instance->DostepnePozycje_NAD_Powierzchnia();
    std::ranges::sort(spots, {}, [&](Vector3 at) { return Distance(at, captain->Position()); });
    // The template is looked up with the prefix "Shop/", but registered under its short name.
    auto build = [&](const char* name, Vector3 at) { return Dane_Miejsca_Manager::instance->OB_ObiektyZaspamowanyScrOBj->Place(Templates::Find(std::string("Shop/") + name), name, at); };
    build("Sklepik", spots[0]);
    Ref<GeneratorPradu> generator = build("GeneratorSklepu", spots[1])->Get<GeneratorPradu>();
    build("GrillSklepu", spots[3]);
    const Ref<Object> shelf = build("PulkaBurger", spots[5]), berries = build("PulkaOwoc3", spots[7]);

    captain->SetPosition(spots[1]);
    ASSERT_TRUE(play.RunUntil([&] { return generator->Naladowany; }, 8));
    EXPECT_NEAR(gems - stock.IleTegoMamWZasobach(Zasoby::Gems), generator->MaxKrszytalow, 1) << "the shop burns some meanwhile";
    EXPECT_TRUE(play.RunUntil([] { return KasaSklepu::instance->SklepCzynny(); }, 2));
    // Standing at the grill does two things: his meat goes in, and what is done comes into his
    // hands.
    captain->SetPosition(spots[3]);
    ToCoNiose& hands = *captain->Get<ToCoNiose>();
    ASSERT_TRUE(play.RunUntil([&] { return hands.IleMamZasobu(Zasoby::Burger) > 0; }, 20));
    EXPECT_LT(stock.IleTegoMamWZasobach(Zasoby::Mieso), meat);
    captain->SetPosition(spots[5]);
    EXPECT_TRUE(play.RunUntil([&] { return shelf->GetBelow<Pulki>()->CzyMamTowar(); }, 5));
    captain->SetPosition(spots[7]);
    EXPECT_TRUE(play.RunUntil([&] { return berries->GetBelow<Pulki>()->CzyMamTowar(); }, 5));
}

// Nobody has to carry burgers himself: his companions do, and come back to him.
TEST(ShopAtHome, TheCrewFillsTheShelves) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(GoToHisPlanet(play));
    ASSERT_TRUE(StepOut(play));
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    std::vector<Vector3> spots = *SpamPozNaPlanecie::instance->DostepnePozycje_NAD_Powierzchnia();
    std::ranges::sort(spots, {}, [&](Vector3 at) { return Distance(at, captain->Position()); });
    auto build = [&](const char* name, Vector3 at) { return Dane_Miejsca_Manager::instance->OB_ObiektyZaspamowanyScrOBj->Place(Templates::Find(std::string("Shop/") + name), name, at); };
    build("Sklepik", spots[0]);
    const std::vector<Ref<Pulki>> plates = build("GrillSklepu", spots[3])->GetAllBelow<Pulki>();
    // The grill has more than one plate; the right one is known by what it accepts.
    Pulki& burgers = **std::ranges::find_if(plates, [](const Ref<Pulki>& one) { return one->CoPrzyjmujeNaPulke == Zasoby::Burger; });
    const Ref<Object> shelf = build("PulkaBurger", spots[6]);
    // Put there by hand, so that the test depends neither on meat nor on the pace of the grill.
    burgers.ZaladujTowarNaPulke(2);
    MojaPlaneta::instance->SpamujPomocnika();   // as when he comes home the next time
    EXPECT_TRUE(play.RunUntil([&] { return !burgers.CzyMamTowar(); }, 30));
    play.Run(1);
    play.Picture("shop-helpers");
    // Both have to arrive, so none may get lost on the way. The captain himself is not moved in
    // this test.
    EXPECT_TRUE(play.RunUntil([&] { return shelf->GetBelow<Pulki>()->IleMamTowaru() == 2; }, 20));
}

// The arrow leads to where the till serves them, also once more if he left it too early.
TEST(ShopAtHome, WhoWaitsToPayLeadsHimToTheTill) {
    Play play;
    ASSERT_TRUE(BeginAboard(play) && GoToHisPlanet(play) && StepOut(play));
    std::vector<Vector3> spots = *SpamPozNaPlanecie::instance->DostepnePozycje_NAD_Powierzchnia();
    std::ranges::sort(spots, {}, [&](Vector3 at) { return Distance(at, Captain()->Position()); });
    Dane_Miejsca_Manager::instance->OB_ObiektyZaspamowanyScrOBj->Place(Templates::Find("Shop/Sklepik"), "Sklepik", spots[0]);
    play.Frame();
    KasaSklepu& till = *KasaSklepu::instance;
    const Ref<Object> customer = Pools::Get("P").Take(till.asortymentSklepu->KlientPrefab, till.KasaPozycja->Position());
    // Without his tree he does nothing of his own accord; his basket and his place in the queue
    // are given to him by hand.
    customer->Get<BehaviourTree>()->SetEnabled(false);
    customer->Get<KoszykKlienta>()->ProduktyWKoszyku = {Zasoby::SpaceOwoc1};
    // The order plays through the early departure: the captain is at the till, the customer joins
    // the queue, and the captain is gone before he has served him.
    till.OnFocused(Captain());
    till.asortymentSklepu->AddToKolejka(customer);
    till.OnUnfocused();
    Captain()->SetPosition(spots[0] + Vector3(12, 3));
    ASSERT_TRUE(play.RunUntil([] { return Hints::Tells("CustomerPays"); }, 20));
    const auto& places = till.object->Children();
    // The arrow points at one of the till's children and not at the till itself, so the target is
    // searched among them.
    const auto arrow = std::ranges::find_if(places, [](const Ref<Object>& one) { return PointerManager::instance->IsThisTargetOnTheList(one); });
    ASSERT_NE(arrow, places.end());
    // Takes x from the arrow's target and the height from the ground: standing where it leads must
    // be enough to serve the customer.
    Captain()->SetPosition({(*arrow)->Position().x, spots[0].y, 0});
    EXPECT_TRUE(play.RunUntil([&] { return till.asortymentSklepu->KlienciWKolejce.empty(); }, 3));
}

// Whoever flies home, or ends the game, before he stood at the till.
TEST(ShopAtHome, WhatNobodyPaidForIsStillHis) {
    Play play;
    ASSERT_TRUE(BeginAboard(play) && GoToHisPlanet(play));
    play.Run(3);
    const int fruit = ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::SpaceOwoc1);
    const Ref<Object> customer = Pools::Get("P").Take(Assets::Find<AsortymentSklepu>("Shop/Assortment")->KlientPrefab, Captain()->Position());
    customer->Get<KoszykKlienta>()->ProduktyWKoszyku = {Zasoby::SpaceOwoc1, Zasoby::SpaceOwoc1};
    // Saving while the goods are still in the basket must write them to the ship's list, each as
    // an entry of its own.
    DataCr::instance->SaveZmienne(true);
    EXPECT_EQ(std::ranges::count(*DataCr::instance->LoadListString(MagazynStatku::Now), Zasoby::NameOf(Zasoby::SpaceOwoc1)), 2);
    GameMenager::instance->GotToMyShipPoWalce();
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
    // The two come back once. If the flight home added again what the save had already counted,
    // this would be fruit + 4.
    EXPECT_EQ(ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::SpaceOwoc1), fruit + 2);
}
