#pragma once

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"

class CustomButton;
class Label;
class RectTransform;

// One offer of the store: coins for gems, or coins or gems for watching an ad. After three ads there is an hour's rest.
class InApp_Card : public Component {
public:
    enum class RodzajKarty : int { CoinsZaGems = 1, CoinsZaReklame = 2, GemsZaReklame = 3 };
    static constexpr int LIMIT_REKLAM_NA_GODZINE = 3, PriceInGems = 50;
    static constexpr const char *KLUCZ_KLIKNIĘĆ = "KliknieciaReklam", *KLUCZ_CZASU = "CzasKlikniecReklam";   // in the saved game

    int IleDostajeKasy = 0;            // what it gives
    Ref<Label> TextIleosc;
    Ref<CustomButton> Btn;
    Ref<RectTransform> GrafikaKont;    // its picture, shown once more with the reward
    AuthoredEvent<> NaDostanieNagrody;
    RodzajKarty JakiRodzaj = RodzajKarty::CoinsZaGems;

    void OnClick();
    bool CzyMoznaKliknacReklame();     // the button shows it too
    static void ZwiekszLicznikReklam();
    void DajNagrode();

    void Start();

private:
    static void Give(RodzajKarty kind, int amount);
};
