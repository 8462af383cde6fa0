#pragma once

#include <set>
#include <string>

#include "game/crew/tasks/CarryingCrewAction.h"

// Nobody has cooked, and there is no meat: the hungry one picks the nearest ripe fruit of the vine, flies up to it if he has
// to, and puts it into the pot. Nobody else goes for the same one.
class UzupelnijGarnekOwocem : public CarryingCrewAction {
public:
    enum class Stan : int { None, IdePoOwoc /* to the fruit */, CzekamNaOwoc /* it flies into his hands */, IdeDoGarnka /* to the pot */, CzekaPrzyGarnku /* until the pot has room */, OddajeOwoc /* puts it in */ };
    Stan MyState = Stan::None;
    bool Debuguj = true;                                       // tells the log why he stopped, and what he is at
    float CoIleSekundLog = 5, CoIleSekundLogStanu = 1;         // s at least between two lines of each kind

    static bool CzyGarnekIstnieje(const Ref<IShelf>& polka);   // cooks meat, and fruit as well

protected:
    void OnCrewStart() override;
    TaskStatus OnCrewUpdate() override;
    void OnCrewEnd() override { AnulujZadanie(); }

private:
    bool CzyPowinienSzukacOwocu() const;
    bool SprobujRozpoczacZadanie();
    TaskStatus AnulujIZakonczObieg(const std::string& powod);  // it is over, for this reason
    TaskStatus ZakonczSukcesem();
    std::string ZbudujOpisWarunkowStartu() const;
    void Tell(const std::string& line);
    Ref<IShelf> ZnajdzNajblizszyGarnek() const;
    Ref<Object> ZnajdzNajblizszyDojrzalyOwoc() const;
    bool CzyOwocJestDostepny(const Ref<Object>& kandydat) const;
    bool CzyJestMiesoWMagazynie() const { return !StoragesWith(Zasoby::Mieso).empty(); }
    void ZwolnijRezerwacjeOwocu();
    void AnulujZadanie();
    std::string _powodZakonczeniaBezUruchamiania;              // why he didn't set off
    float _czasOstatniegoLogu = -Infinity, _czasOstatniegoLoguStanu = -Infinity;   // game time

    static inline std::set<int> ZarezerwowaneOwoce;            // somebody goes for these, by id
    Ref<Object> _wybranyOwoc;
    Ref<IShelf> _wybranyGarnek;
    int reserved = 0;                                          // id; 0: none
    float _czasRozpoczeciaZbierania = 0;                       // game time
};
