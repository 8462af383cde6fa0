/*
 * Finds the link under a click and opens the page that Makers holds for it. Without a label,
 * beside a link or with another id nothing happens.
 */
#include "game/ui/pieces/LinkOpener.h"

#include "engine/object/Describe.h"
#include "engine/services/Web.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "game/ui/pieces/Makers.h"

DESCRIBE(LinkOpener)

void LinkOpener::OnPointerClick(PointerEvent& event) {
    Ref<Label> label = object->Get<Label>();
    int link = label ? label->LinkAt(event.position) : -1;
    if (link < 0) return;
    const std::string& id = label->LinkId(link);
    if (id == "terms") Web::OpenPage(Makers::Ours().termsPage);
    else if (id == "privacy") Web::OpenPage(Makers::Ours().privacyPage);
}
