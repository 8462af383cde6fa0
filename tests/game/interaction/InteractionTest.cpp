/*
 * Checks how the InteractionController picks the thing the captain can use, shows its prompt and
 * passes key presses on to it. The fixture begins aboard, remembers where the captain stands and
 * places things at offsets from him. Each thing writes focus, loss of focus and clicks into one
 * string, so a single comparison checks both what happened and in which order. Game time has to
 * run after each change, because the controller looks around as frames pass.
 */
#include <gtest/gtest.h>

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Layers.h"
#include "engine/ui/Label.h"
#include "game/common/Values.h"
#include "game/interaction/Boards.h"
#include "game/interaction/InteractionController.h"
#include "game/interaction/OnEnableAddToObiektyInteractable.h"
#include "game/interface/ScreenPieces.h"
#include "game/interface/Themes.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "tests/support/Way.h"

// Remembers what was done with it.
class UsableThing : public Component, public IInteractable {
public:
    std::optional<ButtonSets> prompt = ButtonSets().JedenPrzycisk(true, 1, false, "", "Yes");
    float reach = 100;
    // A plus is focus gained, a minus focus lost and a digit the index of the button used. "+0-"
    // therefore reads as offered, used by its first button, then left.
    std::string done;

    std::optional<ButtonSets> ButtonSetsT() override { return prompt; }
    bool CanInteract(float Dyst) override { return Dyst <= reach; }
    void OnClick(int IndexBtnu) override { done += std::to_string(IndexBtnu); }
    void OnFocused(Ref<Object>) override { done += "+"; }
    void OnUnfocused() override { done += "-"; }
};
DESCRIBE(UsableThing)

// Aboard, with things to use beside the captain.
struct Interaction : testing::Test {
    Play play;
    Vector3 captain;

    void SetUp() override {
        // A fatal failure in SetUp makes the test framework skip the test body, so no test goes on
        // without a ship.
        ASSERT_TRUE(BeginAboard(play));
        play.Run(0.5f);
        captain = MyFunction::Shared()->PlayerPoz->position;
    }
    Ref<UsableThing> Place(float x, float Dystans = 2) {
        Ref<Object> object = Object::Create("Thing");
        object->layer = Layers::Find("Usable");
        object->SetPosition(captain + Vector3(x, 0, 0));
        object->Add<CircleCollider>();
        Ref<UsableThing> thing = object->Add<UsableThing>();
        // Dystans belongs to the registering component, while reach is the thing's own answer in
        // CanInteract; a thing has to satisfy both to be offered.
        object->Add<OnEnableAddToObiektyInteractable>()->Dystans = Dystans;
        return thing;
    }
    static InteractionController& Eye() { return *InteractionController::instance; }
};

TEST_F(Interaction, TheNearestThingIsOfferedAndUsed) {
    // Both are within the default Dystans of 2, so only the distance decides: 0.8 on the left
    // beats 1.5 on the right.
    Ref<UsableThing> far = Place(1.5f), near = Place(-0.8f);
    play.Run(0.3f);
    EXPECT_EQ(near->done, "+");
    EXPECT_EQ(far->done, "");
    EXPECT_EQ(Eye().Btn->buttonTextDown->Text(), "Yes");
    EXPECT_FALSE(Eye().Btn2->object->Active());
    play.Picture("prompt-one");
    play.Press(Key::E);
    EXPECT_EQ(near->done, "+0");
    near->object->SetActive(false);
    play.Run(0.3f);
    EXPECT_EQ(near->done, "+0-");
    EXPECT_EQ(far->done, "+");
    // The thing is 1.5 away and CanInteract now compares that with 0, so it refuses although it
    // has neither moved nor been switched off.
    far->reach = 0;
    play.Run(0.1f);
    EXPECT_EQ(far->done, "+-") << "it is asked in each frame";
    play.Press(Key::E);
    EXPECT_EQ(far->done, "+-") << "nobody is there to be used";
}

TEST_F(Interaction, TwoButtonsAndARing) {
    Ref<UsableThing> thing = Place(0.5f);
    thing->prompt = ButtonSets().DwaPrzyciski(false, true, "Sector", "Yes", true, false, "", "Are you sure?");
    play.Run(0.3f);
    play.Picture("prompt-two");
    // F stands for the second button, so index 1 is written, where E gave 0.
    play.Press(Key::F);
    EXPECT_EQ(thing->done, "+1");
    // Switching it off and running a while lets the focus go before the log is cleared. Otherwise
    // the late minus would land in the new log, and the new prompt would not begin with a fresh
    // focus.
    thing->object->SetActive(false);
    play.Run(0.3f);

    thing->prompt = ButtonSets().OnlyCirkleP(1, 1.5f);
    thing->done.clear();
    thing->object->SetActive(true);
    // After 0.7 seconds the ring is visible but not full, so only the plus is there. Three seconds
    // later it has filled without any key, clicked index 0 once and vanished; a ring that began
    // again would have written further zeros.
    play.Run(0.7f);
    EXPECT_TRUE(Eye().CirclePrelObj->object->Active());
    play.Picture("prompt-ring");
    EXPECT_EQ(thing->done, "+");
    play.Run(3);
    EXPECT_EQ(thing->done, "+0") << "once, until he comes back";
    EXPECT_FALSE(Eye().CirclePrelObj->object->Active());
}

TEST_F(Interaction, AClaimedFocusStaysUntilItsOwnerIsGone) {
    // The owner stands 20 away, far beyond its Dystans of 2, so it can have the focus only by
    // claiming it.
    Ref<UsableThing> thing = Place(0.5f), owner = Place(20);
    Eye().StopSprzwdzanieiWlaczTenButton(owner, owner->object, ButtonSets().JedenPrzycisk(false, 0, false, "", "Quit"));
    play.Run(0.5f);
    EXPECT_EQ(thing->done, "");
    Eye().ReleaseForcedInteraction(thing);
    EXPECT_EQ(Eye().currentInteractable, owner) << "it isn't his";
    Eye().ReleaseForcedInteraction(owner);
    play.Run(0.3f);
    EXPECT_EQ(thing->done, "+");

    // The second claim takes the focus from the thing, which writes the minus. The owner is then
    // switched off without releasing, and the controller has to notice that itself and offer the
    // thing again, hence "+-+".
    Eye().StopSprzwdzanieiWlaczTenButton(owner, owner->object, {});
    owner->object->SetActive(false);
    play.Run(0.3f);
    EXPECT_EQ(thing->done, "+-+");
    EXPECT_TRUE(play.LogHas("Released an unavailable"));
    // The message about the release was expected, so it is not left in the log.
    play.log.clear();
}

// Who stays before the board sees his whole ship.
TEST_F(Interaction, TheBoardLeadsToTheViewOfTheShip) {
    Ref<Object> board = Object::Create("Board");
    board->layer = Layers::Find("Usable");
    board->SetPosition(captain + Vector3(0.5f, 0, 0));
    board->Add<CircleCollider>();
    board->Add<TablicaUpgradeStatku>();
    board->Add<OnEnableAddToObiektyInteractable>();
    play.Run(0.4f);
    EXPECT_EQ(MyShip_Manager::instance->ObecnyStanInterfacu(), MyShip_Manager::StanInterfacu::SterujLudkiem);
    // No key is pressed: after 0.4 seconds he still steers the captain, and staying for another
    // second is enough to change the view.
    play.Run(1);
    EXPECT_EQ(MyShip_Manager::instance->ObecnyStanInterfacu(), MyShip_Manager::StanInterfacu::SterujStatkiem);
}
