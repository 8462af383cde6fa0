#pragma once

#include <vector>

#include "engine/math/Matrix.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"
#include "game/common/goods/Zasoby.h"

class FeedbackPlayer;
class I_IlePotrzebuje;
class Pulki;
class SpriteRenderer;
class WorldText;
struct Contact;

// Shows in the world which resource something lacks; alternatives stand in a row: ore / gold.
class Iko_Potrzebuje : public Component {
public:
    Ref<WorldText> Text;                       // how many
    Ref<::SpriteRenderer> SpriteRenderer;      // the first icon
    Ref<FeedbackPlayer> OnStart, OnEnd, Impuls;
    std::vector<Zasoby::ItemType> typyIkon;    // shown now, each once

    void UstawIkony(const std::vector<Zasoby::ItemType>& typy, float mnoznikSkali);
    void PokazZTekstemIlePotrzebuje(int Ile, Zasoby::ItemType typ) { PokazZTekstemAlternatywy(Ile, {typ}); }
    void PokazZTekstemAlternatywy(int ile, const std::vector<Zasoby::ItemType>& typy);   // for a second
    void WylaczPoChwili();

private:
    Ref<::SpriteRenderer> ExtraIcon(size_t index);
    void UstawSeparator(size_t index, Vector3 pozycja, const Quaternion& rotacja, float wysokosc);

    std::vector<Ref<::SpriteRenderer>> dodatkoweIkony;
    std::vector<Ref<WorldText>> separatory;
    Vector3 pozycjaPojedynczejIkony;
    bool zapamietanaPozycja = false;
};

// Pops such icons up for a moment.
class ManagerPotrzebuje : public Component {
public:
    static inline Ref<ManagerPotrzebuje> instance;

    Ref<Object> PrefabIkoWithText, PrefabIkoPotrzebuje;
    float SkalaIkonki = 1;
    std::vector<Ref<Object>> ZespamowaneIkonki;   // shown now

    void PokazCoPotrzebuje(Zasoby::ItemType typ, Vector3 Poz) { PokazAlternatywy({typ}, Poz); }
    void PokazAlternatywy(const std::vector<Zasoby::ItemType>& typy, Vector3 Poz);

    void OnCreate() { instance = this; }

private:
    Routine Wylacz(Ref<Iko_Potrzebuje> icon);
};

// A shelf tells whoever comes near what it still takes.
class PokazCzegoPolkaPotrzbuje : public Component {
public:
    Ref<Iko_Potrzebuje> Iko_PotrzebujeSkr;   // its own icon; without one, one pops up
    Ref<Object> I_IlePotrzebujeObk;          // says how much of what is needed
    LayerMask MaskaNaKtoraReaguje = LayerMask::All();
    Ref<Pulki> Polka;

    void OnTriggerBegin(const Contact& contact);
};
