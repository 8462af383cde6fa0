#pragma once

#include <string>
#include <vector>

#include "engine/object/Component.h"

class BiblioBroni;
class Control;
class Label;
class Picture;
class Sprite;
class TextSize;
class WeaponObject;

// The weapon corner: what the captain has in hand, how many shots are left, and the magazine as a ring once some are missing.
// A finger on it pulls the trigger, the small button beside it takes the next weapon.
class UI_Weapons : public Component {
public:
    Ref<Object> Kontener;              // all of it
    Ref<Label> TextIleAmmo;
    Ref<Object> IkoNieskonczonosci;    // in its place for a weapon that never runs dry
    Ref<Picture> WeaponImage, ProgressBar;   // the ring
    Ref<::BiblioBroni> BiblioBroni;    // what the captain owns
    Ref<Sprite> tool;                  // in place of the weapon while he digs
    Ref<Object> alarm;                 // lights up on a phone when he has to draw his gun himself
    Ref<Control> trigger;              // fires as long as a finger holds it; who has a mouse clicks past it
    Ref<Control> another;              // takes the next one, when there is another
    Ref<Picture> anotherImage;         // which
    Ref<TextSize> word;                // beside it, for a moment: what he has in hand now, and why
    Ref<Picture> wordImage;            // the weapon that the word is about
    Ref<Object> gadgets;               // above it
    float MaxWifthOfIcon = 120;        // canvas units

    void ShowWeaponUI(bool Show);
    void ChangeWeapon(Ref<WeaponObject> weaponObject);
    void ChangeAmmo(int ammo);
    void StartReload(float time);
    void EndReload();
    void NextWeapon();
    void HideWord();

    void OnEnable();
    void Update();
    void OnDisable();

private:
    void FitItsUse();
    void ShowMagazine();
    void ShowHand();
    void PullTrigger() const;
    struct Word {
        Ref<WeaponObject> weapon;
        std::string text;
        bool found = false;       // he has picked it up
        float foundAt = 0;        // game time
    };
    void Tell(Word one);
    void TellOfChange(const Ref<WeaponObject>& taken);
    void Found(Ref<Object> loot);
    Ref<WeaponObject> WybranaBron;
    Word told;                 // what he reads now
    std::vector<Word> finds;   // what he reads next
    bool reloading = false;
    float foundAt = -1;   // game time at which he picked a weapon up
    double givenAt = -1;  // real time at which one that he picked up took the place of that in his hand
};
