/*
 * Flashes, tints and greys out a character's sprites and skeletons by writing shader values to
 * their renderers. In the usual way Inicjalizacja notes the resting values and materials, a flash
 * tweens an overlay colour, saturation and brightness, MyUpdate writes them out at each step, and
 * NaKoniec puts the resting look back. With SharedSpriteFlash set, flashes touch just
 * SpirtisSFShadow: a call only notes the pulse, and TickSharedSpriteFlash works out its strength
 * from the time passed in. Tints go into the renderers' own colour, apart from both. Outside the
 * shared way, flashes are ignored until Inicjalizacja has run.
 */
#include "game/effects/MySetColor.h"

#include "engine/animation/Skeleton.h"
#include "engine/object/Describe.h"
#include "engine/render/SkeletonRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "game/common/MyFunction.h"

DESCRIBE(KolorujSprajty, Sprites)
DESCRIBE(MySetColor, MyFuctionSkr, MyColor, KolorExtra, KolorujNaOnEnable, SpirtisMatSkeletonUnlit, SpirtisSFShadowTlo, SpirtisSFShadow, Spirtis,
         SkelAnimator, SkelAnim, ColorToAnim, ColorToAnim2, ColorClear, NewKolT, Saturation, Brightness, BlokujZmianeMaterialu, Inicjalized,
         SharedSpriteFlash, ChangeKolorTinTF, SetOverlayColorTo, SetOverlayColorToKolorExtra, SetLockColor, SetUnlockColor, OdlbokujPoCzasie,
         Odhibernowanie)

static const ShaderName SharedColorId("_Color"), SharedLitId("_Lit"), SharedOverlayId("_OverlayColor"), SaturationId("_Saturation"),
    BrightnessId("_Brightness");

void KolorujSprajty::SetKolor(Color color) {
    for (const Ref<SpriteRenderer>& sprite : Sprites) sprite->color = color;
}

// --- Getting ready

void MySetColor::Start() { Inicjalizacja(); }

void MySetColor::Inicjalizacja() {
    // The shared way keeps its own values for each sprite and changes no materials, so nothing
    // below is needed for it.
    if (SharedSpriteFlash) return InitializeSharedSpriteFlash();
    if (!MyFuctionSkr) MyFuctionSkr = MyFunction::Shared();
    auto take = [](const std::vector<Ref<Skeleton>>& skeletons, Group& renderers, ShaderValues& original, ShaderValues& working) {
        // Emptied first, so that running this again does not list a renderer twice.
        renderers.clear();
        for (const Ref<Skeleton>& skeleton : skeletons) {
            renderers.emplace_back(skeleton->object->Get<SkeletonRenderer>());
            // One pair of blocks serves both skeleton groups: `original` is what they return to,
            // `working` is what flashes write into.
            original = working = renderers.back()->Values();
        }
    };
    take(SkelAnimator, MeshRSKel, SkelBlockOrginal, SkelBlockTemp);
    take(SkelAnim, MeshSkelAnim, SkelBlockOrginal, SkelBlockTemp);
    auto rest = [&](const std::vector<Ref<SpriteRenderer>>& sprites, Ref<Material> material) {
        for (const Ref<SpriteRenderer>& sprite : sprites) {
            SpriteBlockOrginal = SpriteBlockTemp = sprite->Values();
            sprite->material = material;
        }
    };
    rest(Spirtis, MyFuctionSkr->MatDefault);
    rest(SpirtisSFShadow, MyFuctionSkr->MAtSF);
    rest(SpirtisSFShadowTlo, MyFuctionSkr->MatSkeletonUnlit);
    rest(SpirtisMatSkeletonUnlit, MyFuctionSkr->MatSkeletonUnlit);
    Inicjalized = true;
}

void MySetColor::OnEnable() {
    // Comes back from a switch-off without any rest of a pulse.
    if (SharedSpriteFlash) ResetShared();
    else StartRoutine(TintNextFrame(false));
}

void MySetColor::OnDisable() {
    if (SharedSpriteFlash) ResetShared();
}

// It may have died in the middle of a flash.
void MySetColor::OnTaken(Pool&) {
    // Before Inicjalizacja there are no resting values to put back; the shared way resets itself
    // in OnEnable.
    if (SharedSpriteFlash || !Inicjalized) return;
    // The working blocks are reset too, since Prepare starts the next flash from them.
    SkelBlockTemp = SkelBlockOrginal;
    SpriteBlockTemp = SpriteBlockOrginal;
    for (const Group* group : {&MeshRSKel, &MeshSkelAnim}) {
        for (const Ref<Renderer>& renderer : *group) renderer->SetValues(SkelBlockOrginal);
    }
    for (const auto* group : {&SpirtisSFShadowTlo, &SpirtisMatSkeletonUnlit}) {
        for (const Ref<SpriteRenderer>& sprite : *group) sprite->SetValues(SpriteBlockOrginal);
    }
    // Brings Spirtis and SpirtisSFShadow back, materials included, which is why the loops above
    // leave them out.
    NaKoniec();
}

Routine MySetColor::TintNextFrame(bool withOverlay) {
    // The tint waits a frame, so a colour set right after the object is switched on still counts.
    co_await NextFrame();
    if (withOverlay) ChangeKolorTint(ColorToAnim);
    else if (KolorujNaOnEnable) ChangeKolorTint(MyColor);
}

// --- The usual flash

// Everything that flashes goes on the flash material. Where its last look left it is where the next one begins.
void MySetColor::Prepare(bool withOwnClips) {
    auto begin = [&](const ShaderValues& block) {
        Saturation = block.Number(SaturationId);
        Brightness = SpriteBlockTemp.Number(BrightnessId);
    };
    // The SkelAnim renderers join only when asked for; the one-way flash does so.
    for (const Group* group : {&MeshRSKel, withOwnClips ? &MeshSkelAnim : nullptr}) {
        if (!group) continue;
        for (const Ref<Renderer>& renderer : *group) {
            renderer->SetValues(SkelBlockTemp);
            begin(SkelBlockTemp);
        }
    }
    // SpirtisMatSkeletonUnlit is not here because it has had this material since Inicjalizacja.
    for (const auto* group : {&Spirtis, &SpirtisSFShadow, &SpirtisSFShadowTlo}) {
        for (const Ref<SpriteRenderer>& sprite : *group) {
            sprite->material = MyFuctionSkr->MatSkeletonUnlit;
            begin(SpriteBlockTemp);
        }
    }
}

void MySetColor::StartLook(float time) {
    // Saturation and brightness run to 1, the same values that SetUnlockColor writes, so a greyed
    // look clears up during the flash.
    Tweens::To(this, Saturation, 1, time).SetEase(Ease::OutQuad).OnStep([this] { MyUpdate(); });
    Tweens::To(this, Brightness, 1, time).SetEase(Ease::OutQuad).OnStep([this] { MyUpdate(); });
    TweenColorToAnim = Tweens::To(this, ColorToAnim, ColorToAnim2, time).SetEase(Ease::OutQuad).OnStep([this] { MyUpdate(); });
}

void MySetColor::ChangeKolorOverlayTween(Color Kolor, float Time, float DeleyPowrot, float TimePowrot) {
    if (SharedSpriteFlash) {
        InitializeSharedSpriteFlash();
        sharedPulseColor = Kolor;
        sharedElapsed = 0;
        // TickSharedSpriteFlash divides by the attack and release times, so neither may be zero.
        sharedAttack = std::max(Time, 0.001f);
        sharedHold = std::max(DeleyPowrot, 0.0f);
        sharedRelease = std::max(TimePowrot, 0.001f);
        sharedActive = true;
        return;
    }
    if (!Inicjalized) return;
    // The running tween is ended first, or two of them would write ColorToAnim at once.
    TweenColorToAnim.Complete();
    back.Kill();   // or the end of the last flash takes the material off this one
    ColorToAnim2 = Kolor;
    // A resting overlay that can be seen is where the flash begins and ends. Otherwise it is the
    // flash colour made clear: (1, 0, 0, 1) starts from (1, 0, 0, 0) and stays red on its way.
    Color rest = ColorClear.a > 0 ? ColorClear : Kolor.WithAlpha(0);   // or it would come out of the dark
    ColorToAnim = rest;
    // Before StartLook, because it sets the saturation and brightness the tweens start from.
    Prepare(false);
    StartLook(Time);
    back = Tweens::To(this, ColorToAnim, rest, TimePowrot);
    // The delay counts from now, so it includes the rise. With 0.1 to rise, 0.2 to hold and 0.3 to
    // return, the colour is full at 0.1, starts to fade at 0.3 and is gone at 0.6.
    back.SetDelay(Time + DeleyPowrot)
        .SetEase(Ease::InQuad)
        .OnStep([this] { MyUpdate(); })
        .OnComplete([this] { NaKoniec(); });
}

void MySetColor::ChangeKolorOverlayTween_Zopoznieniem(float deley, Color Kolor, float Time, float DeleyPowrot, float TimePowrot) {
    StartRoutine(FlashLater(deley, Kolor, Time, DeleyPowrot, TimePowrot));
}

Routine MySetColor::FlashLater(float delay, Color color, float time, float hold, float back) {
    co_await Seconds(delay);
    // Whether the object is ready is judged only now, by the flash itself, not when it was
    // ordered.
    ChangeKolorOverlayTween(color, time, hold, back);
}

void MySetColor::ChangeKolorOverlayTweenOneWay(Color Kolor, float Time) {
    if (!Inicjalized) return;
    TweenColorToAnim.Kill();
    // A return left over from an earlier flash would pull the colour away again; this one has no
    // return and stays at Kolor.
    back.Kill();
    ColorToAnim2 = Kolor;
    ColorToAnim = ColorClear;
    Prepare(true);
    StartLook(Time);
}

void MySetColor::Odhibernowanie() {
    // The one-way flash starts from ColorClear, so the present overlay is put there and fades out
    // to nothing in half a second.
    ColorClear = ColorToAnim;
    ChangeKolorOverlayTweenOneWay({0, 0, 0, 0}, 0.5f);
}

void MySetColor::WriteLook(ShaderValues& block) const {
    block.Set(SharedOverlayId, ColorToAnim);
    block.Set(SaturationId, Saturation);
    block.Set(BrightnessId, Brightness);
}

void MySetColor::MyUpdate() {
    // Both blocks get the same look, then go out to their groups. The three tweens of StartLook
    // each call this, so a write may carry values another tween has yet to move on.
    WriteLook(SkelBlockTemp);
    WriteLook(SpriteBlockTemp);
    for (const Group* group : {&MeshRSKel, &MeshSkelAnim}) {
        for (const Ref<Renderer>& renderer : *group) renderer->SetValues(SkelBlockTemp);
    }
    for (const auto* group : {&Spirtis, &SpirtisSFShadow, &SpirtisSFShadowTlo, &SpirtisMatSkeletonUnlit}) {
        for (const Ref<SpriteRenderer>& sprite : *group) sprite->SetValues(SpriteBlockTemp);
    }
}

void MySetColor::NaKoniec() {
    // With this set, the last look and the flash material stay on.
    if (BlokujZmianeMaterialu) return;
    for (const Ref<Renderer>& renderer : MeshRSKel) renderer->SetValues(SkelBlockOrginal);
    auto rest = [&](const std::vector<Ref<SpriteRenderer>>& sprites, Ref<Material> material) {
        for (const Ref<SpriteRenderer>& sprite : sprites) {
            sprite->SetValues(SpriteBlockOrginal);
            sprite->material = material;
        }
    };
    // These two groups rest on a material other than the flash one, so they alone need it changed
    // back.
    rest(Spirtis, MyFuctionSkr->MatDefault);
    rest(SpirtisSFShadow, MyFuctionSkr->MAtSF);
}

// --- Tints

void MySetColor::ChangeKolorTint(Color Kolor) {
    NewKolT = Kolor;
    // The tint is the renderer's own colour, not a shader value in the blocks, so it outlasts a
    // flash and the reset after it.
    for (const Ref<SpriteRenderer>& sprite : Spirtis) sprite->color = Kolor;
    for (const auto* group : {&SkelAnimator, &SkelAnim}) {
        for (const Ref<Skeleton>& skeleton : *group) skeleton->color = Kolor;
    }
}

void MySetColor::ChangeKolorTinTF() {
    // Prepared if need be, then tinted with ColorToAnim in the next frame, whatever
    // KolorujNaOnEnable says.
    if (!Inicjalized) Inicjalizacja();
    StartRoutine(TintNextFrame(true));
}

void MySetColor::SetOverlayColorTo() {
    if (!Inicjalized) Inicjalizacja();
    // Only the overlay is replaced, at once and without a tween; saturation and brightness stay as
    // the blocks have them.
    SkelBlockTemp.Set(SharedOverlayId, ColorToAnim);
    SpriteBlockTemp.Set(SharedOverlayId, ColorToAnim);
    for (const Group* group : {&MeshRSKel, &MeshSkelAnim}) {
        for (const Ref<Renderer>& renderer : *group) renderer->SetValues(SkelBlockTemp);
    }
    for (const auto* group : {&Spirtis, &SpirtisSFShadow, &SpirtisSFShadowTlo, &SpirtisMatSkeletonUnlit}) {
        for (const Ref<SpriteRenderer>& sprite : *group) sprite->SetValues(SpriteBlockTemp);
    }
}

void MySetColor::SetOverlayColorToKolorExtra() {
    // Overwrites the field the tweens use too, so a flash still running carries on from its own
    // values at its next step.
    ColorToAnim = KolorExtra;
    SetOverlayColorTo();
}

static void Write(ShaderValues& block, float overlay, float saturation, float brightness) {
    block.Set(SharedOverlayId, Color(0.9f, 0.9f, 0.9f, overlay));
    block.Set(SaturationId, saturation);
    block.Set(BrightnessId, brightness);
}

void MySetColor::SetLockColor() {
    // The fields are set along with the blocks, because MyUpdate writes from the fields.
    Saturation = 0;
    Brightness = 0.6f;
    if (!Inicjalized) return;
    // Locked means a half-strength light grey overlay, no saturation and a brightness of 0.6.
    Write(SkelBlockTemp, 0.5f, 0, 0.6f);
    Write(SpriteBlockTemp, 0.5f, 0, 0.6f);
    for (const Ref<Renderer>& renderer : MeshRSKel) renderer->SetValues(SkelBlockTemp);
    for (const Ref<SpriteRenderer>& sprite : SpirtisMatSkeletonUnlit) sprite->SetValues(SpriteBlockTemp);
}

void MySetColor::SetUnlockColor() {
    if (!Inicjalized) return;
    // An overlay of alpha 0 does not show, and 1 and 1 leave the colours as they are drawn.
    Write(SkelBlockTemp, 0, 1, 1);
    Write(SpriteBlockTemp, 0, 1, 1);
    for (const Ref<Renderer>& renderer : MeshRSKel) renderer->SetValues(SkelBlockTemp);
    for (const Ref<SpriteRenderer>& sprite : SpirtisMatSkeletonUnlit) sprite->SetValues(SpriteBlockTemp);
}

void MySetColor::OdlbokujPoCzasie(float Time) {
    // A routine needs an active object to run on, so a switched-off one is left locked.
    if (object->Active()) StartRoutine(UnlockLater(Time));
}

Routine MySetColor::UnlockLater(float time) {
    co_await Seconds(time);
    SetUnlockColor();
}

// --- The shared flash

void MySetColor::InitializeSharedSpriteFlash() {
    // Called at each flash and tick, so it returns early while the list holds the same sprites in
    // the same order.
    bool same = Inicjalized && shared.size() == SpirtisSFShadow.size();
    for (size_t i = 0; same && i < shared.size(); ++i) same = shared[i].sprite.Id() == SpirtisSFShadow[i].Id();
    if (same) return;
    // The old sprites get their values back before the records go. Otherwise one that stays in the
    // list would have its flash read below as its original look.
    RestoreSharedSpriteBlocks();
    shared.assign(SpirtisSFShadow.size(), {});
    for (size_t i = 0; i < shared.size(); ++i) {
        Shared& one = shared[i];
        one.sprite = SpirtisSFShadow[i];
        // An empty place keeps its record, so that both lists stay the same length and compare
        // place by place.
        if (!one.sprite) continue;
        one.original = one.working = one.sprite->Values();
        auto value = [&](ShaderName name) {
            // A value set on the sprite itself wins, then the material's, and ones where there is
            // neither.
            if (const ShaderValues::Entry* own = one.original.Find(name)) return own->value;
            return one.sprite->material ? one.sprite->material->Value(name) : Vector4{1, 1, 1, 1};
        };
        Vector4 color = value(SharedColorId);
        one.color = {color.x, color.y, color.z, color.w};
        one.lit = value(SharedLitId).x;
    }
    Inicjalized = true;
}

void MySetColor::TickSharedSpriteFlash(float deltaTime) {
    // A pause with no time passing leaves the pulse where it is.
    if (!SharedSpriteFlash || deltaTime <= 0 || !sharedActive) return;
    InitializeSharedSpriteFlash();
    sharedElapsed += deltaTime;
    float e = sharedElapsed, end = sharedAttack + sharedHold;
    // With 0.1 to rise, 0.2 to hold and 0.4 to fall, the weight is 0.5 at 0.05, 1 at 0.2 and 0.5
    // at 0.5, where 0.2 of the 0.4 has passed.
    float weight = e < sharedAttack ? Clamp01(e / sharedAttack) : e < end ? 1 : 1 - Clamp01((e - end) / sharedRelease);
    sharedWeight = weight * Clamp01(sharedPulseColor.a);
    for (Shared& one : shared) {
        if (!one.sprite) continue;
        one.working.Set(SharedOverlayId, sharedPulseColor.WithAlpha(sharedWeight));
        one.working.Set(SharedColorId, one.color);
        // The light share gives way as the overlay grows: 1 at a weight of 0.25 becomes 0.75. It
        // is taken from the stored value, so repeated ticks do not wear it down.
        one.working.Set(SharedLitId, one.lit * (1 - Clamp01(sharedWeight)));
        one.sprite->SetValues(one.working);
    }
    // Comes after the writing, so the last tick ends with the original values on the sprites.
    if (e >= end + sharedRelease) ClearSharedSpriteFlash();
}

void MySetColor::ClearSharedSpriteFlash() {
    if (SharedSpriteFlash) ResetShared();
}

void MySetColor::ResetShared() {
    // The pulse is off before the sprites are restored, and no later tick writes over them until a
    // new flash is ordered.
    sharedActive = false;
    sharedElapsed = sharedWeight = 0;
    RestoreSharedSpriteBlocks();
}

void MySetColor::RestoreSharedSpriteBlocks() {
    for (const Shared& one : shared) {
        // Sprites may have been destroyed since they were listed; those are passed over.
        if (one.sprite) one.sprite->SetValues(one.original);
    }
}
