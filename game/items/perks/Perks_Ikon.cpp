/*
 * Fills cards copied from a template, either with perks or with the crew members in the save data.
 * A perk card gets its perk before its click handler, since the handler reads that perk to fetch
 * the text it tells. A crew card is given no perk; it is dressed from the member's record while
 * still inactive, then switched on and posed.
 */
#include "game/items/perks/Perks_Ikon.h"

#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/language/Language.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TermLabel.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/looks/WygladPostaci.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/flow/GameMenager.h"
#include "game/interface/Rows.h"
#include "game/save/DataCr.h"
#include "game/save/records/ZalogantData.h"

DESCRIBE(Perks_Ikon, perk, button, icon, nameText)

void Perks_Ikon::Show(Ref<Perk> shown) {
    perk = shown;
    nameText->object->GetOrAdd<TermLabel>()->SetTerm(perk->GetTytulNameForTransl());
    perk->ShowIcon(icon);
}

void Perks_Ikon::Tell(bool above) const {
    std::string text = Language::Text(perk->GetOpisNameForTransl());
    // Show has to come first, since the perk is read without a check. A perk without a text, or a
    // scene without the game manager, opens no line at all.
    if (text.empty() || !GameMenager::instance) return;
    if (above) GameMenager::instance->OpenShowInfoOpisTop(text, true);
    else GameMenager::instance->OpenShowInfoOpisDown(text, true);
}

void CardRows::ShowPerks(CustomHorizontalLayoutGroup& row, const Ref<Object>& card, const std::vector<Ref<Perk>>& perks, bool tellAbove) {
    for (const Ref<Perk>& perk : perks) {
        Ref<Perks_Ikon> shown = Copy(card, row.object)->Get<Perks_Ikon>();
        shown->Show(perk);
        // The handler keeps its own copies of the card reference and the flag, as both locals are
        // gone by the time of a click.
        shown->button->clicked.Add(Ref<Entity>(shown), [shown, tellAbove] { shown->Tell(tellAbove); });
    }
    row.LayoutElements();
    if (Ref<ScrollView> view = row.object->GetAbove<ScrollView>()) view->SetPosition({0.5f, 0.5f});
}

void CardRows::ShowCrew(const Ref<Object>& place, const Ref<Object>& card) {
    if (!DataCr::instance) return;
    for (const auto& [name, member] : DataCr::instance->InstDataKlas->DictMyZaloganci) {
        // Copied inactive, so that the figure has its looks before it is switched on; the
        // animation is started only after that.
        Ref<Perks_Ikon> shown = CopyInactive(card, place)->Get<Perks_Ikon>();
        Ref<Skeleton> figure = shown->object->GetBelow<Skeleton>(true);
        WygladPostaci::WczytahWyglad(*figure, *member);
        shown->object->SetActive(true);
        bool dead = member->Zdrowie < 1;
        // A random starting point keeps figures with the same animation from moving in step. The
        // dead get one of two poses, at even odds.
        figure->object->Get<Animator>()->Play(!dead ? "Idle" : Random::Value() < 0.5f ? "DethGround" : "DethGround2", 0, Random::Range(0.0f, 1.0f));
        if (!dead) ObslugaZachowania::SetOdpowiedniaMina(figure->object->Get<Animator>(), *member);
        if (dead) {   // lies in the middle, and fits in
            float size = figure->object->LocalScale().x * 0.8f;
            figure->object->SetLocalScale(size);
            // The shift is measured in the new size: a figure at scale 1 shrinks to 0.8 and moves
            // by 0.384 and 0.2.
            figure->object->SetLocalPosition(figure->object->LocalPosition() + Vector3(0.48f, 0.25f) * size);
            shown->object->FindChild("Stars")->SetActive(true);
        }
        shown->nameText->object->GetOrAdd<TermLabel>()->SetTerm("_" + ZalogaManager::WorkroomOf(*member) + "_Tytul");
    }
}

void CardRows::LetKeysIn(Object& crew, bool hidden) {
    for (Object* card : crew.Children()) card->Get<Button>()->takesKeys = hidden;
}
