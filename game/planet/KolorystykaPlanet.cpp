/*
 * Lists by name the fields of the planet colour asset for the engine's description macro; it adds
 * no behaviour.
 */
#include "game/planet/KolorystykaPlanet.h"

#include "engine/audio/SoundClip.h"
#include "engine/object/Describe.h"

DESCRIBE(KolorystykaPlanet, DarknesKolor, KolorPlanety, KolorPlanetyZtylu, LeafColor, SoilColor, DeepSoilColor, KolorTlaWKamenrze, KoloryGradientowWTle, KoloryPlackowWtle,
         KoloroweSwiatla, FarRidge, RidgeFoot, FarSkies, Hum, OverrideBackgroundFogColor, CustomBackgroundFogColor, BackgroundFogAmounts)
