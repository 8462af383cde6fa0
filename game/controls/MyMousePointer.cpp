/*
 * Draws the game's own pointer and decides when the system's is shown. Start finds or copies the
 * pointer object and, if it has a sprite, mirrors it as a picture on a canvas above the rest. Each
 * LateUpdate moves the world object to the mouse, and PlaceOverlay then projects it back to the
 * screen to lay the picture over it. Changes of the control type switch both on or off.
 */
#include "game/controls/MyMousePointer.h"

#include "engine/Engine.h"
#include "engine/input/Controllers.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Picture.h"
#include "game/common/Moment.h"
#include "game/controls/ControlSystemManager.h"

DESCRIBE(MyMousePointer, pointerPrefab, pointerTransform, hideHardwarePointer, clampToScreen, smooth)

void MyMousePointer::OnEnable() {
    if (ControlSystemManager::Instance) ControlSystemManager::Instance->OnControlTypeChanged.Add(this, &MyMousePointer::OnChangeControls);
    Engine::focusChanged.Add(this, &MyMousePointer::OnFocusChanged);
}

void MyMousePointer::OnDisable() {
    if (ControlSystemManager::Instance) ControlSystemManager::Instance->OnControlTypeChanged.Remove(this, &MyMousePointer::OnChangeControls);
    Engine::focusChanged.Remove(this, &MyMousePointer::OnFocusChanged);
    // LateUpdate may have hidden the system's pointer, and it no longer runs to bring it back.
    if (hideHardwarePointer) Input::ShowPointer(true);
}

void MyMousePointer::Start() {
    mainCamera = Camera::Main();
    // A pointer already assigned wins over the prefab. With neither, the later steps find no
    // pointerTransform and skip their work.
    if (!pointerTransform && pointerPrefab) pointerTransform = Copy(pointerPrefab, object);
    if (pointerTransform) {
        spriteRenderer = pointerTransform->GetBelow<SpriteRenderer>(true);
        // LateUpdate multiplies this scale afresh each frame. Scaling the current one instead
        // would make the pointer grow or shrink without end.
        restScale = pointerTransform->LocalScale();
    }
    if (spriteRenderer && spriteRenderer->sprite) MakeOverlay();
    mouse.position = Screen::Size() / 2;
    ApplyCursorFor(ControlSystemManager::ActiveType());
}

void MyMousePointer::MakeOverlay() {
    Ref<Object> overlay = Object::Create("MousePointerOverlay", object);
    pointerOverlayCanvas = overlay->Add<Canvas>();
    pointerOverlayCanvas->order = PointerSortingOrder;
    pointerOverlayCanvas->takesPointers = false;
    pointerOverlayRect = RectTransform::Create("Pointer", overlay);
    // Anchored at {0, 0}, so that PlaceOverlay can pass screen coordinates as the position.
    pointerOverlayRect->SetAnchors({0, 0});
    pointerOverlayImage = pointerOverlayRect->object->Add<Picture>();
    pointerOverlayImage->SetSprite(spriteRenderer->sprite);
    pointerOverlayImage->SetColor(spriteRenderer->color);
    pointerOverlayImage->SetKeepsAspect(true);
    pointerOverlayImage->pointerTarget = false;
    // Not drawn any more, but still the source of the sprite, colour and transform that
    // PlaceOverlay reads.
    spriteRenderer->SetEnabled(false);
    PlaceOverlay();
}

void MyMousePointer::ApplyCursorFor(ControlType control) {
    bool shown = ControlSystemManager::UsesKeyboardMouse(control);
    if (pointerTransform) pointerTransform->SetActive(shown);
    if (pointerOverlayCanvas) pointerOverlayCanvas->object->SetActive(shown);
}

void MyMousePointer::OnChangeControls() {
    if (ControlSystemManager::Instance) ApplyCursorFor(ControlSystemManager::Instance->ActiveControlType);
}

void MyMousePointer::OnFocusChanged(bool focused) {
    if (focused) return OnChangeControls();
    Input::LockPointer(false);
    Input::ShowPointer(true);
}

// After the camera has moved, so that the pointer doesn't tremble while it follows the hero.
void MyMousePointer::LateUpdate() {
    const bool inGameplay = Moment::IsPlay();
    bool keyboardMouse = ControlSystemManager::UsesKeyboardMouse();
    // With an overlay the renderer must stay off, or the pointer would be drawn twice; hence one
    // or the other.
    if (pointerOverlayImage) pointerOverlayImage->SetEnabled(inGameplay && keyboardMouse);
    else if (spriteRenderer) spriteRenderer->SetEnabled(inGameplay && keyboardMouse);
    const InputPlayer* player = Controllers::Player(0);
    const Controller* inHand = player ? player->LastActive() : nullptr;
    // The system's pointer is for menus and for play without keyboard and mouse, but not while a
    // gamepad was the last thing used.
    const bool needed = !(inGameplay && keyboardMouse) && !(inHand && inHand->kind == ControllerKind::Joystick);
    if (hideHardwarePointer && Input::PointerShown() != needed) Input::ShowPointer(needed);
    if (!keyboardMouse || !pointerTransform || !mainCamera) return;

    mouse.Follow();
    Vector2 screen = mouse.position;
    if (clampToScreen) {
        // The last pixel is width - 1: on a screen 1920 wide, x stays within 0 to 1919.
        screen.x = Clamp(screen.x, 0, static_cast<float>(Screen::width - 1));
        screen.y = Clamp(screen.y, 0, static_cast<float>(Screen::height - 1));
    }
    constexpr float UsualView = 7.5f;   // half its height; in a wider one the pointer would be a speck
    // Keeps its size on the screen: at a half height of 15 the scale is doubled.
    pointerTransform->SetLocalScale(restScale * (mainCamera->ShownHalfHeight() / UsualView));
    Vector3 now = pointerTransform->Position();
    // The depth is the distance from the camera to the pointer along z, so the pointer stays on
    // its own plane.
    Vector3 target = mainCamera->ScreenToWorld({screen.x, screen.y, now.z - mainCamera->object->Position().z});
    // The power makes the smoothing independent of the frame rate. With smooth at 0.5, a frame of
    // 1/30 s covers 1 - 0.5 * 0.5 = 0.75 of the way, as two frames of 1/60 s do. Real time is
    // used.
    if (smooth > 0) target = Lerp(now, target, 1 - std::pow(1 - smooth, Time::RealDelta() * 60));
    pointerTransform->SetPosition(target);
    PlaceOverlay();
}

// As large, turned and tinted as the pointer in the world.
void MyMousePointer::PlaceOverlay() {
    if (!pointerOverlayRect || !spriteRenderer || !spriteRenderer->sprite || !mainCamera) return;
    const Matrix& place = spriteRenderer->object->ToWorld();
    Rect area = spriteRenderer->sprite->Area();   // around the tip
    auto onScreen = [&](Vector2 local) { return Vector2(mainCamera->WorldToScreen(place.Point(local))); };
    Vector2 middle = onScreen(area.Center());
    // Points one full width and one full height from the middle give the size on screen, whatever
    // the turn. With the middle at (400, 300) and right at (400, 364), the picture is 64 wide and
    // turned by 90 degrees.
    Vector2 right = onScreen(area.Center() + Vector2(area.Size().x, 0)), up = onScreen(area.Center() + Vector2(0, area.Size().y));
    pointerOverlayRect->SetAnchoredPosition(middle);
    pointerOverlayRect->SetSizeDelta({Distance(middle, right), Distance(middle, up)});
    pointerOverlayRect->object->SetLocalRotation(Quaternion::AroundZ(AngleOf(right - middle)));
    pointerOverlayImage->SetColor(spriteRenderer->color);
}
