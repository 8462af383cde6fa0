#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/render/Gradient.h"

class KolorystykaPlanet;

// Colours that what stands behind a planet takes from its scheme, so that all of it agrees in hue. `saturation` times the
// scheme's own.
namespace PlanetAtmosphere {

Color BackgroundColor(const KolorystykaPlanet& palette);                            // behind everything
Color SkyColor(const KolorystykaPlanet& palette, float saturation, float value);    // value: brightness, 0 to 1
Color CityColor(const KolorystykaPlanet& palette, float saturation, float layer);   // layer: 0 the nearest, 2 the farthest
Color FogColor(const KolorystykaPlanet& palette, float saturation);
Color HorizonColor(const KolorystykaPlanet& palette);                               // where the sun stands
Color ForelandColor(const KolorystykaPlanet& palette);                              // of the hills before the ridge, in full light
Color SunGlow(const KolorystykaPlanet& palette);                                     // of the air around it
Gradient Evening(const KolorystykaPlanet& palette);                                 // from below the horizon up; clouds shine through its upper half
Color Veils(const KolorystykaPlanet& palette, Vector2 place);                       // light of its high mist, to be added; 0, 0: the middle of the screen, 1: half its height

}
