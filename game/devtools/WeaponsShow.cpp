/*
 * Builds a row of buttons from the weapon list and keeps groups of enemies coming. Start fills the
 * holder's own list with plentiful shots and makes the buttons; a click goes through Take, which
 * has the holder choose that weapon. Update drops the fallen from a group, times how long it has
 * been empty and refills it from a pool.
 */
#include "game/devtools/WeaponsShow.h"

#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "engine/ui/Control.h"
#include "engine/ui/Picture.h"
#include "engine/ui/RectTransform.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"

DESCRIBE(WeaponsShow::Group, enemy, place, count, spread)
DESCRIBE(WeaponsShow, all, button, bar, holder, groups, Take)

void WeaponsShow::Start() {
    constexpr int Enough = 999;
    holder->BibliotBroni->WeaponsInf = all->WeaponsInf;
    for (WeaponClass& one : holder->BibliotBroni->WeaponsInf) one.Ile = Enough;

    constexpr float Wide = 92;
    const int count = static_cast<int>(all->WeaponsInf.size());
    for (int i = 0; i < count; ++i) {
        const WeaponObject& weapon = *all->WeaponsInf[static_cast<size_t>(i)].JakaBron;
        Ref<Object> one = Copy(button, bar);
        one->name = weapon.weaponName;
        // Centres the row: with 3 buttons, x is -92, 0 and 92.
        one->Get<RectTransform>()->SetAnchoredPosition({(static_cast<float>(i) - static_cast<float>(count - 1) / 2) * Wide, -16});
        one->FindChild("Icon")->Get<Picture>()->SetSprite(weapon.IconGun);
        one->Get<Button>()->clicked.Add([this, i] { Take(i); });
        one->SetActive(true);
    }
}

void WeaponsShow::Take(int number) {
    holder->WybieramBron(all->WeaponsInf.at(static_cast<size_t>(number)).JakaBron, false);
}

void WeaponsShow::Update() {
    constexpr float Pause = 2.5f;
    for (Group& group : groups) {
        std::erase_if(group.alive, [](const Ref<Object>& one) { return !one || !one->Active(); });
        // Runs only while the group is empty. It starts at 100, so the first enemies need no wait.
        group.gone = group.alive.empty() ? group.gone + Time::Delta() : 0;
        if (group.gone < Pause) continue;
        for (int i = 0; i < group.count; ++i) {
            // From -spread/2 to spread/2: 3 enemies over 10 units stand at -5, 0 and 5. A single
            // one stands in the middle, without a division by 0.
            float aside = group.count > 1 ? (static_cast<float>(i) / static_cast<float>(group.count - 1) - 0.5f) * group.spread : 0;
            group.alive.push_back(Pools::Get("P").Take(group.enemy, group.place->Position() + Vector3(aside, 0)));
        }
    }
}
