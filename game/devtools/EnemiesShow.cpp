/*
 * Lays out one button per enemy kind and, on a click, replaces whoever is in the yard with one or
 * several of that kind. Start binds each button to its index in the list, so kinds must keep its
 * order afterwards. Meet clears the earlier enemies before it takes new ones from the pool.
 */
#include "game/devtools/EnemiesShow.h"

#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Control.h"
#include "engine/ui/Picture.h"
#include "engine/ui/RectTransform.h"

DESCRIBE(EnemiesShow::Kind, enemy, icon)
DESCRIBE(EnemiesShow, kinds, button, bar, place, opening, atOnce, Meet, InFives)

void EnemiesShow::Start() {
    constexpr float Wide = 74, Above = 12;   // canvas units
    constexpr size_t InARow = 18;
    for (size_t i = 0; i < kinds.size(); ++i) {
        Ref<Object> one = Copy(button, bar);
        one->name = kinds[i].enemy->name;
        const auto column = static_cast<float>(i % InARow), row = static_cast<float>(i / InARow);
        // Index 20 lands in column 2 of row 1: x = (2.95 - 9) * 74 = -447.7 and y = -12 - 74 =
        // -86.
        one->Get<RectTransform>()->SetAnchoredPosition({(column + 0.95f - InARow / 2.0f) * Wide, -Above - row * Wide});
        one->FindChild("Icon")->Get<Picture>()->SetSprite(kinds[i].icon);
        one->Get<Button>()->clicked.Add([this, number = static_cast<int>(i)] { Meet(number); });
    }
}

void EnemiesShow::Meet(int number) {
    if (opening) Destroy(opening);
    // The exchange empties the list at once, ready for the newcomers. Those destroyed or switched
    // off since are passed over.
    for (const Ref<Object>& one : std::exchange(present, {})) {
        if (one && one->Active()) GiveBackOrDestroy(one);
    }
    constexpr float Apart = 2.2f;
    for (int i = 0; i < atOnce; ++i) {
        // Centres the line on the place: five stand at -4.4, -2.2, 0, 2.2 and 4.4, a single one at
        // 0.
        float aside = (static_cast<float>(i) - static_cast<float>(atOnce - 1) / 2) * Apart;
        present.push_back(Pools::Get("P").Take(kinds.at(static_cast<size_t>(number)).enemy, place->Position() + Vector3(aside, 0)));
    }
}
