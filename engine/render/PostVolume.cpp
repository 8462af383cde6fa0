/*
 * Keeps a list of the volumes that are switched on and folds their looks into one. Together starts
 * from a neutral look and blends in each profile by its weight; Rendering applies the result to
 * the main camera's picture.
 */
#include "engine/render/PostVolume.h"

#include <vector>

#include "engine/object/Describe.h"

DESCRIBE(PictureLook, saturation, contrast, brightness, tint, vignette, vignetteColor, glow, blur, colorShift, blackness)
DESCRIBE(PostProfile, look)
DESCRIBE(PostVolume, profile, weight)

static std::vector<PostVolume*> volumes;

void PostVolume::OnEnable() { volumes.push_back(this); }
void PostVolume::OnDisable() { std::erase(volumes, this); }

bool PictureLook::Changes() const {
    return saturation != 1 || contrast != 1 || brightness != 1 || !(tint == Color::White) || vignette > 0 || glow > 0 || blur > 0 || colorShift != 0 ||
           blackness > 0;
}

void PictureLook::Blend(const PictureLook& other, float weight) {
    // Factors are weighted from 1, so weight 0 changes nothing: a saturation of 0.5 at weight 0.5
    // multiplies by 0.75.
    saturation *= Lerp(1, other.saturation, weight);
    contrast *= Lerp(1, other.contrast, weight);
    brightness *= Lerp(1, other.brightness, weight);
    tint = tint * Lerp(Color::White, other.tint, weight);
    float added = other.vignette * weight;
    // Needs the vignette from before this blend. The first one to add any has a share of 1 and
    // sets the colour alone.
    if (added > 0) vignetteColor = Lerp(vignetteColor, other.vignetteColor, added / (vignette + added));
    // Multiplying what is left keeps the sum within 1: 0.5 and 0.5 give 0.75.
    vignette = 1 - (1 - vignette) * (1 - added);
    glow += other.glow * weight;
    blur = std::max(blur, other.blur * weight);
    colorShift += other.colorShift * weight;
    blackness = 1 - (1 - blackness) * (1 - other.blackness * weight);
}

PictureLook PostVolume::Together() {
    PictureLook look;
    for (const PostVolume* volume : volumes) {
        if (volume->profile && volume->weight > 0) look.Blend(volume->profile->look, Clamp01(volume->weight));
    }
    return look;
}
