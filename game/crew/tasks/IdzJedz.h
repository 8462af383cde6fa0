#pragma once

#include "game/crew/tasks/CarryingCrewAction.h"

class Jadalnia;

// The hungry one fetches a bowl of soup and eats it at a table; standing beside it when all seats are taken, in the hangar
// when there is no dining room. Where nobody cooks, he tries raw potatoes and spits them out half hungry.
class IdzJedz : public CarryingCrewAction {
public:
    enum class WJakimStanieJestem : int {
        None, IdeDoKosza /* gets rid of what he holds */, IdePoJedzenie /* to the soup */, PobieramJedzenie /* takes it */, IdeZjescDoHangaru,
        IdeZjescWJadalni, StanZbokuStolika /* walks to a place beside the table */, JemPrzyStole /* eats at it */, JemGdzieKolwiek /* standing */, FujNieDobreMieso /* spits */
    };
    WJakimStanieJestem MyState = WJakimStanieJestem::None;

protected:
    void OnCrewStart() override;
    TaskStatus OnCrewUpdate() override;
    void OnCrewEnd() override;

private:
    bool LooksForFood();                // false: there is none
    void WaitsByThePot();
    bool CzySaMagazynyZJedzniem() const;   // somebody cooks aboard
    void SzukamMiejscaDoZjedznia();     // goes where he will eat
    Ref<Jadalnia> JadalniaZWolnymSiedziskiem() const;   // none: all seats are taken
    void SiadamPrzyStole();
    void JemNaStojac();
    void Chews();
    void Fed();
    bool CzyGarnekJestPelnyLubGotuje() const;

    Ref<IShelf> WybranyMagazyn;         // he takes his food there
    Ref<Jadalnia> WybranaJadalnia;
    Ref<Object> WynrameSiedzisko;       // none: he stands
    bool BedeJadlMieso = false;         // raw food
    float since = 0;                    // game time at which he took his food, or began to spit
};
