#include "game/interaction/Boards.h"

#include "engine/object/Describe.h"
#include "engine/time/Time.h"

DESCRIBE(Btn_ActionInWorld_Event, OnClickEvent, TextDoWyswietlniaDown, TextDoWyswietlniaUp, CzyTesktUpWlaczonyB, KliknijGdyJestBlisko, BtnFallowTarget, Offset)

std::optional<ButtonSets> Btn_ActionInWorld_Event::ButtonSetsT() {
    return ButtonSets().JedenPrzycisk(BtnFallowTarget, Offset, CzyTesktUpWlaczonyB, TextDoWyswietlniaUp, TextDoWyswietlniaDown);
}

void Btn_ActionInWorld_Event::OnClick(int) {
    Log::Message("Kliknieto", this);
    OnClickEvent.Raise();
}

void Btn_ActionInWorld_Event::Update() {
    constexpr float Near = 3, Stay = 0.5f;   // world units, s
    if (!KliknijGdyJestBlisko) return;
    float before = JakDlugoTuJestem;
    bool near = captain && (captain->Position() - object->Position()).Length() < Near;
    JakDlugoTuJestem = near ? before + Time::Delta() : 0;
    if (before < Stay && JakDlugoTuJestem >= Stay) OnClick(0);
}
