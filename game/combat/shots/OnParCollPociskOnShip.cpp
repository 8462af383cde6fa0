#include "game/combat/shots/OnParCollPociskOnShip.h"

#include "engine/object/Describe.h"
#include "game/ship/hub/MyShipPage.h"

DESCRIBE_FROM(OnParCollPociskOnShip, OnPartcileCollisionPocisk)

bool OnParCollPociskOnShip::Spares(const Object& victim) const {
    const Ref<MyShipPage>& page = MyShipPage::instance;
    return victim.tag == "Player" || (page && page->ZabiCiLudkowieWAtakuNaStatek >= page->IleMozeBycRozwalpnychPkoji);
}
