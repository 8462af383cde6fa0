/*
 * Switches the component's own object on or off through a described method.
 */
#include "engine/object/ObjectSwitch.h"

#include "engine/object/Describe.h"

DESCRIBE(ObjectSwitch, Set)

void ObjectSwitch::Set(bool on) { object->SetActive(on); }
