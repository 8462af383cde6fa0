#pragma once

#include <array>
#include <functional>
#include <string>
#include <vector>

#include "engine/object/Component.h"

class RectTransform;
class Room;
class Slider;
class Toggle;

// Fills the sample scene "Sounds": every sound event and every tune, to be heard from any side and in any room.
class SoundShow : public Component {
public:
    Ref<Object> sounds, tunes;          // lists; their rows are copies of the template
    std::string row;
    Ref<Slider> effects, music, side;   // volumes; where sounds play, world units
    std::vector<Ref<Toggle>> rooms;     // dry, small, large, hangar
    Ref<Room> room;                     // stands around the listener
    Ref<RectTransform> bar;             // of the spectrum; the others are copies

    void Start();
    void Update();

private:
    static constexpr int Bars = 24;
    std::array<Ref<RectTransform>, Bars> bars;
    std::array<float, Bars> heights{};
    void ShowSpectrum();
    void AddRow(Ref<Object> list, const std::string& text, const char* icon, std::function<void()> clicked);
};
