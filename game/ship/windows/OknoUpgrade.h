#pragma once

#include <string>
#include <vector>

#include "engine/object/Component.h"

class CustomButton;
class DialogTheme;
class IUpgradeable;
class Label;
class Room;
class Sprite;
class TextAndText;
struct DaneOUpgradzie;

// The card of a room: what it is for and what it makes of what, or, where something can be upgraded, what that brings.
// From here the room is moved, removed and upgraded; the hub does it. The card is as high as its texts need.
class OknoUpgrade : public Component {
public:
    static constexpr int Order = 10;        // the hub, which leaves the view of the ship on the same key, looks first
    static constexpr float ButtonHeight = 128, LineHeight = 72, LinesMargin = 16;   // canvas units
    Ref<Object> StatsKontener;              // holds the lines of what can be upgraded
    Ref<Object> TextAndTextStatsPrefab;     // template of such a line
    std::vector<Ref<TextAndText>> ZespStatts;
    Ref<Label> TextTitle, TextDescription, TextRecipe;
    Ref<Object> RecipeKontener;             // the plate behind the recipe
    Ref<CustomButton> BtnUpgrade, BtnDestroy, BtnMoveExperimental;
    Ref<Object> BtnExitObj;
    Ref<DialogTheme> RoomVisualTheme;
    Ref<Sprite> DeleteActionIcon, MoveActionIcon;
    Ref<Sprite> DamageStatIcon, FireRateStatIcon, ReloadStatIcon;

    void InicjujSamOpis(const Ref<Room>& room);
    void InicjujKarte(const Ref<Room>& room, const std::vector<Ref<IUpgradeable>>& Listupgradeable, const std::string& RoomName, bool CzyMnieStacc);
    void Zamknij();

    // Their clicks.
    void Upgrade();
    void Move();
    void Remove();

    static void OdswiezKolorIkonyAkcji(const CustomButton& button);

    void Update();

private:
    void Fill(const Ref<Room>& room, const std::string& title, const std::string& description);
    void AddLine(const DaneOUpgradzie& line);
    void UstawFontOpisu();
    void UstawPrezentacjeOkna();               // places everything
    void PlaceLines(float width);
    void UstawLayoutPrzyciskow(float width, bool threeButtons);

    float placedFor = 0;                       // the screen's width, canvas units
    bool canMove = false, canDestroy = false;
};
