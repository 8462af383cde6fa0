#pragma once

#include <array>

#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

class RoomHazards;

// The black marks on a room's wall where fires were put out. They stay for a while and fade; of more than 24 the oldest goes.
class ShipFireSoot : public Renderer {
public:
    static constexpr int Capacity = 24;

    static void LeaveMark(const Ref<RoomHazards>& room, int cell);   // a second one on a cell renews the first
    int Count() const;                                               // marks that can be seen

    Bounds LocalBounds() override;
    void Draw(DrawList& list) override;
    void Update();
    void OnDisable();

private:
    struct Mark {
        int cell = -1;       // none: -1
        float age = 0;       // s
    };
    void Add(int cell);
    float Strength(const Mark& mark) const;   // 0: gone

    Ref<RoomHazards> owner;
    std::array<Mark, Capacity> marks;
    std::array<Vertex, Capacity * 4> vertices{};
    std::array<uint32_t, Capacity * 6> triangles{};
    size_t next = 0;
};
