#pragma once

#include <vector>

#include "engine/math/Rect.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Mesh;
class Renderer;
class RoomInfo;

// Tears rooms off the ship and lets them drift away to the left, each turning a little. Only pictures of them move: the
// rooms stay where they are, unseen.
class IntroRoomBreakup : public Component {
public:
    // Of these, all beyond the first two that lie to the left of the player's room.
    void Begin(const std::vector<Ref<RoomInfo>>& rooms, const Ref<RoomInfo>& playerRoom);
    Vector3 VisualPosition(const Ref<RoomInfo>& room, Vector3 originalPosition) const;   // where this point of it is seen now
    Vector3 Remove(const Ref<RoomInfo>& room);   // it drifts no longer; returns where it was seen
    void Clear();

    void Update();
    void OnDisable() { Clear(); }

private:
    struct Fragment {
        Ref<RoomInfo> Room;
        Ref<Object> Visual;
        Vector3 Origin;
        Vector2 Size;
        Vector3 Velocity;          // units/s
        float Spin = 0, Angle = 0; // degrees/s, degrees
        std::vector<Ref<Mesh>> Meshes;
        std::vector<Ref<Renderer>> Hidden;
    };
    void Show(Fragment& fragment, Object& room);
    void AddTornEdges(const Fragment& fragment, const Ref<Object>& piece, int variation) const;
    static void Restore(Fragment& fragment);
    static Bounds Envelope(const Fragment& fragment, float angle);
    std::vector<Fragment>::const_iterator Find(const Ref<RoomInfo>& room) const;

    std::vector<Fragment> fragments;
    Bounds protectedBounds;        // of the player's room: nothing turns into it
    float elapsed = 0;
};
