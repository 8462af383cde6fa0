/*
 * Fills one of three text boxes, which differ only in the reference handed to a shared helper, and
 * optionally types the words out. A routine started on creation unloads the whole interface, and
 * its clock isn't restarted by a new text: words set two seconds in stay for about one.
 */
#include "game/hints/UI_ShortInfo.h"

#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "engine/ui/Typewriter.h"
#include "game/interface/InGameUILoader.h"
#include "game/interface/texts/TextSize.h"

DESCRIBE(UI_ShortInfo, OpisTextSizeUp, OpisTextSizeMiddle, OpisTextSizeDown, MyLoader, Usun)

void UI_ShortInfo::OnCreate() {
    instance = this;
    StartRoutine(RemoveLater());
}

Routine UI_ShortInfo::RemoveLater() {
    co_await RealSeconds(3);
    Usun();
}

void UI_ShortInfo::Usun() { MyLoader->UnloadUI(); }

// The box takes its final size before the first letter shows.
static void ShowArea(const Ref<TextSize>& area, const std::string& text, bool typed) {
    area->Text->object->Parent()->SetActive(true);
    // The box is measured from what the label holds, so the text must be in it first.
    area->Text->SetText(text);
    area->SetSizeOfImageToText();
    if (typed) area->Text->object->GetOrAdd<Typewriter>()->Type(text);
}

void UI_ShortInfo::SetOpisTextSizeUp(const std::string& textT, bool Animuj) { ShowArea(OpisTextSizeUp, textT, Animuj); }
void UI_ShortInfo::SetOpisTextSizeMiddle(const std::string& textT, bool Animuj) { ShowArea(OpisTextSizeMiddle, textT, Animuj); }
void UI_ShortInfo::SetOpisTextSizeDown(const std::string& textT, bool Animuj) { ShowArea(OpisTextSizeDown, textT, Animuj); }
