/*
 * Turns touches on a room's background into two actions for the rest of the game: RoomKlikniety
 * with the room for a tap, DragNaRoomie for a drag. Whether a touch was a tap is decided when it
 * ends, by its distance from StartPoz, noted when it began. The remaining code only writes to the
 * log what lies under a touch and doesn't influence the selection.
 */
#include "game/ship/hub/Room_Tlo_Btn.h"

#include "engine/input/Gestures.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/object/EnumNames.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "game/common/Actions.h"
#include "game/interiors/Room.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/windows/UI_OknoRoom.h"

DESCRIBE(Room_Tlo_Btn, MojRoom)

void Room_Tlo_Btn::OnEnable() {
    Gestures::touchStarted.Add(this, &Room_Tlo_Btn::OnTouchStarted);
    Gestures::touchEnded.Add(this, &Room_Tlo_Btn::OnTouchEnded);
    Gestures::dragStarted.Add(this, &Room_Tlo_Btn::OnDragStarted);
}

// The gestures are static and outlive the component, so each handler added in OnEnable has to be
// taken off here, or a disabled room would go on answering.
void Room_Tlo_Btn::OnDisable() {
    Gestures::touchStarted.Remove(this, &Room_Tlo_Btn::OnTouchStarted);
    Gestures::touchEnded.Remove(this, &Room_Tlo_Btn::OnTouchEnded);
    Gestures::dragStarted.Remove(this, &Room_Tlo_Btn::OnDragStarted);
}

// Every enabled background hears every gesture, so each handler first asks whether a single finger
// is on its own object.
bool Room_Tlo_Btn::Mine(const Gesture& gesture) const { return gesture.touchCount == 1 && gesture.picked == object; }

// Decides only whether touches are logged. Taps and drags raise their actions in other states as
// well.
static bool ShipIsSteered() { return MyShip_Manager::instance && MyShip_Manager::instance->ObecnyStanInterfacu() == MyShip_Manager::StanInterfacu::SterujStatkiem; }

void Room_Tlo_Btn::OnTouchStarted(const Gesture& gesture) {
    if (!Mine(gesture)) return;
    StartPoz = gesture.position;
    if (ShipIsSteered()) DiagnosePosition("down room=" + object->name, gesture.position, gesture.finger);
}

void Room_Tlo_Btn::OnTouchEnded(const Gesture& gesture) {
    constexpr float Tap = 5;   // pixels
    if (!Mine(gesture) || gesture.cancelled) return;
    float distance = Distance(StartPoz, gesture.position);
    // Strictly less: from (100, 100) to (102, 103) is about 3.6 and counts as a tap, while (103,
    // 104) is exactly 5 and doesn't.
    bool accepted = distance < Tap;
    if (ShipIsSteered()) {
        DiagnosePosition("up room=" + object->name + " count=" + std::to_string(gesture.touchCount) + " distance=" + std::to_string(distance) +
                             " accepted=" + (accepted ? "True" : "False"), gesture.position, gesture.finger);
    }
    if (!accepted) return;
    Log::Message("Kliknieto room", this);
    Actions::RoomKlikniety.Raise(MojRoom);
}

void Room_Tlo_Btn::OnDragStarted(const Gesture& gesture) {
    if (!Mine(gesture)) return;
    Log::Message("Drag room", this);
    Actions::DragNaRoomie.Raise();
}

// --- Diagnosis

void Room_Tlo_Btn::DiagnoseRawTouches() {
    if (!ShipIsSteered()) return;
    // Read straight from the input, so touches that no room received are logged too. Phases
    // between beginning and end are left out, which keeps the log to a few lines for each touch.
    for (const Touch& touch : Input::Touches()) {
        if (touch.phase == TouchPhase::Began) DiagnosePosition("raw-Began", touch.position, touch.finger);
        if (touch.phase == TouchPhase::Ended) DiagnosePosition("raw-Ended", touch.position, touch.finger);
        if (touch.phase == TouchPhase::Cancelled) DiagnosePosition("raw-Canceled", touch.position, touch.finger);
    }
}

// Looks up anew what is at the position, in the interface and among the colliders, instead of
// relying on what the gesture picked. The manager, the window and the camera may each be absent,
// and the line is still written.
void Room_Tlo_Btn::DiagnosePosition(const std::string& stage, Vector2 position, int finger) {
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    const Ref<UI_OknoRoom>& card = UI_OknoRoom::instance;
    auto yes = [](bool value) { return value ? "True" : "False"; };
    Ref<Object> over = Gestures::interfaceAt ? Gestures::interfaceAt(position) : nullptr;
    Ref<Camera> camera = Camera::Main();
    // Limited to the layers that gestures pick from, so the log names what a touch could reach.
    // Without a camera it reads "none", the same as a miss.
    Ref<Collider> hit = camera ? Physics::FrontAt(camera->ScreenToPlane(position), Gestures::pickLayers) : nullptr;
    Log::Message("[ShipRoomInput] " + stage + " frame=" + std::to_string(Time::Frame()) + " finger=" + std::to_string(finger) + " pos=(" +
                 std::to_string(position.x) + ", " + std::to_string(position.y) + ") state=" + (ship ? NameOf(ship->ObecnyStanInterfacu()) : "missing") +
                 " selected=" + (ship && ship->ZaznaczonyRoom ? ship->ZaznaczonyRoom->object->name : "none") +
                 " windowBlock=" + yes(card && card->CzyWlaczoneOkno()) + " hit2D=" + (hit ? hit->object->name : "none") + " ui=" + (over ? over->name : "none"));
}
