/*
 * Gives tests of drawing a tiny empty scene with a main camera, in which they place plain squares
 * and ask for the colour at a point. At runs a frame and paints before it reads, so a change to an
 * object shows in the next answer.
 */
#pragma once

#include "engine/object/Object.h"
#include "engine/render/Camera.h"
#include "engine/render/Painter.h"
#include "engine/render/Rendering.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Texture.h"
#include "engine/window/Screen.h"
#include "tests/support/Play.h"

// A small picture before a black background, 10 pixels a unit, to look at single pixels of.
struct Stage : Play {
    Ref<Camera> camera;

    Stage() : Play("", {.width = 160, .height = 90}) {
        Ref<Object> eye = Object::Create("Camera");
        eye->tag = "MainCamera";
        eye->SetPosition({0, 0, -10});
        camera = eye->Add<Camera>();
        // 9 units over 90 pixels make the 10 pixels a unit; the width then shows 16 units.
        camera->ShowHalfHeight(4.5f);
        camera->background = Color::Black;
    }

    // A square of one colour.
    static Ref<Sprite> Plain(Color32 color, float units = 1) {
        Ref<Texture> texture = Texture::Make(4, 4);
        for (int i = 0; i < 16; ++i) texture->SetPixel(i % 4, i / 4, color);
        // The last number is pixels a unit: for 2 units it is 4 / 2 = 2, so the 4 pixels span 2
        // units.
        return Sprite::Make(texture, {0, 0, 4, 4}, {2, 2}, 4 / units);
    }
    Ref<SpriteRenderer> Show(Color32 color, Vector3 position, float units = 1) {
        Ref<Object> object = Object::Create("Square");
        object->SetPosition(position);
        Ref<SpriteRenderer> shown = object->Add<SpriteRenderer>();
        shown->sprite = Plain(color, units);
        return shown;
    }
    Color32 At(float x, float y) {
        Frame();
        Rendering::Paint();
        // The pixels lie row after row: (0, 0) is pixel (80, 45), at 45 * 160 + 80 = 7280. The
        // point has to be in view, since the index isn't checked.
        Vector3 pixel = camera->WorldToScreen({x, y, 0});
        return Painter::Read()[static_cast<size_t>(static_cast<int>(pixel.y) * Screen::width + static_cast<int>(pixel.x))];
    }
};
