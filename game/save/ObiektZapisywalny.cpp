/*
 * Makes an object's saved name out of a base name and the position it has at that moment. On
 * waking, a name is made only where none is set, so one given earlier by OnLoaded or UstawTrwalyId
 * stays.
 */
#include "game/save/ObiektZapisywalny.h"

#include <cmath>
#include <cstdio>

#include "engine/object/Describe.h"
#include "game/save/OB_ObiektyZespamowane.h"

DESCRIBE(ObiektZapisywalny, NazwaPrefabu, Nazwa, BazaZespamowanaycn, UstawNazweNaScenie, UsunMnieZBazyDanych)

std::string ObiektZapisywalny::NameDoZapisu(const std::string& name, Vector3 position) {
    // What rounds to nothing has no sign, or an object at -0.001 would have two names.
    auto plain = [](float value) { return std::abs(value) < 0.005f ? 0.0 : static_cast<double>(value); };
    char place[160];
    // "Crate" at (1.5, -0.001, 2) becomes "Crate(1.50, 0.00, 2.00)".
    std::snprintf(place, sizeof place, "(%.2f, %.2f, %.2f)", plain(position.x), plain(position.y), plain(position.z));
    return name + place;
}

void ObiektZapisywalny::SetName(const std::string& name) { Nazwa = NameDoZapisu(name, object->Position()); }

void ObiektZapisywalny::UstawTrwalyId(const std::string& id) {
    if (!id.empty()) Nazwa = id;
}

void ObiektZapisywalny::UsunMnieZBazyDanych() {
    if (BazaZespamowanaycn) BazaZespamowanaycn->UsunObiekt(*this);
}

void ObiektZapisywalny::OnCreate() {
    if (Nazwa.empty()) UstawNazweNaScenie();
}
