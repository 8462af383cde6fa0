#pragma once

#include <string>
#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"
#include "game/common/OnLayer.h"
#include "game/interaction/IInteractable.h"

class BoxLife;
class EfektRozw;
class FeedbackPlayer;
class ObiektZapisywalny;
class ParticleSystem;
class PlayerStateMenager;
class ProgressBar;
class RoomInfo;
class Room_DestrManager;

// On a broken wall: air rushes out until the captain has welded it, for one ore.
class ForFix : public Component, public IInteractable {
public:
    int IndexInRoom = 0;                                  // the number of the wall in its room
    Ref<ObiektZapisywalny> obiektyWczytane;               // the room's name
    Ref<BoxLife> boxLifeToFix;
    Ref<RoomInfo> roomInfo;
    Ref<Room_DestrManager> room_DestrManager;
    float IleSekundTrwaNaprawa = 5, IleByloSekundNaprawy = 0;   // s of welding: in all, and done
    Ref<ParticleSystem> PartDymu;                         // air, on its way into space
    Vector2 SkalaMinMaxDymu{1, 1};
    LayerMask MaskaScian = LayerMask::Of({OnLayer::ShipWalls});           // walls: where one stands, no air gets out
    Ref<ParticleSystem> PartSpawania;                     // sparks
    Ref<Object> SpriteLight;
    Ref<ProgressBar> progress;                            // how much of it is welded
    std::vector<Ref<Object>> WlaczGdyNaprawnia, WylaczGdyNaprawnia;   // shown, and hidden, while he welds
    Ref<FeedbackPlayer> NaprawiaFeedback;
    Ref<EfektRozw> EfektNaKoniecNaprawy;

    void Inicjalizacja(int IndexR, Ref<ObiektZapisywalny> room, Ref<Room_DestrManager> manager, Ref<BoxLife> block, Ref<RoomInfo> info);
    bool CanFinishRepair() const;                         // false: the captain stands in the hole
    Vector2 SeenFrom(Vector2 captain) const;              // there, or, for who stands in a door of the room, a step inside: a lintel may hide it
    void Naprawiony();                                    // done; whoever calls it has paid
    void DeleteZmienne();
    void LetAirOut();                                     // again, once rooms stand elsewhere

    std::optional<ButtonSets> ButtonSetsT() override { return {}; }
    bool CanInteract(float Dyst) override;
    void OnClick(int) override {}
    void OnFocused(Ref<Object> ObiektPlayer) override;
    void OnUnfocused() override;

    void InvokeSprawdzajCoSekunde();                      // a tenth of a second of welding
    void BeforeSaveZmienne();
    void OnEnable();
    void OnDisable();

private:
    void SetJestNaprawiany(bool value);
    Vector2 KiernunekDymu;                                // where the air goes; none: nowhere
    void MakeRoom();
    void StopWork();
    std::string Key() const;
    std::string achievementRepairId;
    bool JestNaprawianyT = false;
    Ref<PlayerStateMenager> playerStateMenager;
};
