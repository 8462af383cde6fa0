/*
 * Turns sprites and live objects into icons that sit inside a rectangle of the interface. ShowIcon
 * is the full path: it removes the object it put there earlier, then shows a sprite or the tagged
 * part of a thing. The fitting is left to MyFunction, while the components here centre a block of
 * pieces, scale an object by a rectangle's height and try a prefab out.
 */
#include "game/interface/IconFitting.h"

#include "engine/math/Rect.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Picture.h"
#include "engine/ui/RectTransform.h"
#include "game/common/MyFunction.h"

DESCRIBE(PivotDol)
DESCRIBE(CenterGameObjectInUI, ZespKlocekIkonka, centerObject, Center)
DESCRIBE(UiSkaleKont, Parent, ObjToSkale, Dzielnik, Skaluj)
DESCRIBE(Ikonka, KontenerNaGrfike, PivotIkontkiCenter, ZespObjekt, SkalowanieIkonki, CentrowanieIkonki)
DESCRIBE(SpamIkonkeTest, Prefab, Ikonka, SpamIkonke, SkasujIkonki)

void CenterGameObjectInUI::Center() {
    Ref<Object> block = ZespKlocekIkonka;
    // A block that already hangs on centerObject has to leave it first, or moving the centre would
    // drag the block along.
    if (block->Parent() == centerObject) block->SetParent(centerObject->Parent());
    std::vector<Ref<PivotDol>> pivots = block->GetAllBelow<PivotDol>(true);
    PivotObj = pivots.empty() ? nullptr : pivots.back()->object;
    firstChildren.clear();
    Vector2 low, high;
    for (Object* piece : block->Children()) {
        if (piece == PivotObj.get()) continue;
        Vector2 at = piece->LocalPosition();
        // The first piece seeds both corners, so the local origin doesn't count as a piece. Pieces
        // at x 0, 2 and 10 give the middle 5, not the average 4.
        low = firstChildren.empty() ? at : Vector2(std::min(low.x, at.x), std::min(low.y, at.y));
        high = firstChildren.empty() ? at : Vector2(std::max(high.x, at.x), std::max(high.y, at.y));
        firstChildren.emplace_back(piece);
    }
    centerObject->SetPosition(block->PointToWorld(Vector3((low + high) / 2, centerObject->LocalPosition().z)));
    block->SetParent(centerObject);
    // The block hangs on the centre by now, so it moves along.
    centerObject->SetLocalPosition({});
}

// A height of 90 with Dzielnik 1.8 gives the scale 50; Dzielnik must not be 0.
void UiSkaleKont::Skaluj() { ObjToSkale->SetLocalScale(Parent->Size().y / Dzielnik); }

void SpamIkonkeTest::SpamIkonke() {
    SkasujIkonki();
    MyFunction::UstawPrefObjJakoIkonke(Prefab, Ikonka->KontenerNaGrfike);
}

void SpamIkonkeTest::SkasujIkonki() {
    if (ZespObjekt) DestroyNow(ZespObjekt);
}

void SpamIkonkeTest::SpamujPrefabJakoIkonke(Ref<Object> prefab, Ref<RectTransform> KontenerIkonki) {
    ZespObjekt = Copy(prefab, Ikonka->object->Position());
    ZespObjekt->SetParent(KontenerIkonki->object);
    MyFunction::FitIcon(ZespObjekt, *KontenerIkonki);
}

void ShowIcon(const Ref<Picture>& place, const Ref<Sprite>& sprite, const Ref<Object>& thing) {
    const std::string name = place->object->name + "'s thing";
    for (const Ref<Object>& holder : {Ref<Object>(place->object), Ref<Object>(place->object->Parent())}) {   // it moves from one to the other
        if (Ref<Object> former = holder ? holder->FindChild(name) : nullptr) Destroy(former);
    }
    if (sprite) {
        place->SetColor(Color::White);
        place->SetSprite(sprite);
        place->SetNativeSize();
        return MyFunction::UpdateIconSizeAndPoz(&place->Rectangle());
    }
    Ref<Object> icon = thing ? MyFunction::CzyWObiekcieJestTagZIkonka(thing) : nullptr;
    if (!icon) return;
    MyFunction::PrzygotujIkonke(icon);
    for (const Ref<SpriteRenderer>& part : icon->GetAllBelow<SpriteRenderer>(true)) {
        if (part->object->name == "Pool") part->SetEnabled(false);   // a lamp's light on the wall would spill over the frame
    }
    // The next call for this place finds the icon by this name.
    icon->name = name;
    icon->SetParent(place->object);
    // Clear, so that only the object shows; the sprite branch sets the same picture to white
    // again.
    place->SetColor({0, 0, 0, 0});
    MyFunction::UstawPrefObjJakoIkonke(icon, place->Rectangle().ParentRect());
}
