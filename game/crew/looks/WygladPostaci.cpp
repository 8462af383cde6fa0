/*
 * Chooses how a crew member looks, stores it in his ZalogantData and puts it on a skeleton. The
 * hair is the key: it picks the person in CrewLooks, and from him come face, suit and helmet.
 * LosujWyglad draws a new look, ZadbajOWyglad fills in a record that has no hair yet, and
 * WczytahWyglad dresses the figure from the record, so one of the others should have run before
 * it.
 */
#include "game/crew/looks/WygladPostaci.h"

#include <algorithm>

#include "engine/animation/Skeleton.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "game/save/DataCr.h"
#include "game/save/records/ZalogantData.h"

DESCRIBE(CrewLooks::Person, hair, face, suit, room, before)
DESCRIBE(CrewLooks, persons)

static const CrewLooks& Looks() { return *Assets::Find<CrewLooks>("Crew/Looks"); }

const CrewLooks::Person& CrewLooks::Find(const std::string& hair) const {
    auto found = std::ranges::find(persons, hair, &Person::hair);
    // An unknown hair gets the first person, so the list must not be empty.
    return found == persons.end() ? persons.front() : *found;
}

// --- Who he is

std::string WygladPostaci::WylosujJedneWlosy(const std::string& room, const std::vector<Shared<ZalogantData>>& others) {
    // A copy, as those already taken are struck from it.
    std::vector<CrewLooks::Person> free = Looks().persons;
    const auto without = [&free](const ZalogantData& member) { std::erase_if(free, [&member](const CrewLooks::Person& one) { return one.hair == member.WybraneWlosy; }); };
    for (const Shared<ZalogantData>& member : others) without(*member);
    if (DataCr::instance) {
        for (const auto& [name, member] : DataCr::instance->InstDataKlas->DictMyZaloganci) without(*member);
    }
    // When all are taken everybody may come again, and two members can look alike.
    if (free.empty()) free = Looks().persons;
    // The first free person who likes this room goes before any draw; without a room nobody
    // matches.
    auto likesIt = std::ranges::find_if(free, [&room](const CrewLooks::Person& one) { return !room.empty() && one.room == room; });
    if (likesIt != free.end()) return likesIt->hair;
    // Those who like another room wait until there is work for them.
    std::vector<CrewLooks::Person> anywhere;
    std::ranges::copy_if(free, std::back_inserter(anywhere), [](const CrewLooks::Person& one) { return one.room.empty(); });
    // If only those with other rooms are free, the draw is among them after all.
    if (!anywhere.empty()) free = anywhere;
    return Random::Of(free).hair;
}

std::string WygladPostaci::WylosujJedenHelm(const std::string& hair) {
    constexpr const char* Striped[] = {"GlowaWlosy8", "GlowaWlosy9", "GlowaWlosy10", "GlowaWlosy11"};
    return std::ranges::find(Striped, hair) != std::end(Striped) ? "bone_helm2" : "bone_helm";
}

void WygladPostaci::LosujWyglad(ZalogantData& data, const std::vector<Shared<ZalogantData>>& others) {
    const bool first = !DataCr::instance || DataCr::instance->InstDataKlas->DictMyZaloganci.size() == 0;
    data.WybraneWlosy = WylosujJedneWlosy(data.GdziePracuje, others);
    // Needs the hair from the line above, as that decides the helmet.
    data.WybranyHelm = WylosujJedenHelm(*data.WybraneWlosy);
    // The very first member always gets the plain face; for later ones a draw below 2 gives the
    // other.
    data.WybranaTwarz = !first && Random::Range(0, 10) < 2 ? "Glowa2_white2" : "Glowa2_white";
    data.UstawKolor(Worker);
}

void WygladPostaci::ZadbajOWyglad(ZalogantData& data) {
    if (data.WybraneWlosy) return;
    const std::vector<CrewLooks::Person>& persons = Looks().persons;
    // Without hair, the stored helmet tells who he was. It has to be looked up here, before it is
    // overwritten below; if nobody matches, the whole look is drawn.
    auto known = std::ranges::find_if(persons, [&data](const CrewLooks::Person& one) { return !one.before.empty() && one.before == data.WybranyHelm; });
    if (known == persons.end()) return LosujWyglad(data);
    data.WybraneWlosy = known->hair;
    data.WybranyHelm = WylosujJedenHelm(known->hair);
    data.WybranaTwarz = "Glowa2_white";
    data.UstawKolor(Worker);
}

// --- On a figure

void WygladPostaci::WczytahWyglad(Skeleton& figure, const ZalogantData& data) {
    figure.SetFigure("figures/crew");
    if (!figure.Valid()) return;
    const CrewLooks::Person& person = Looks().Find(data.WybraneWlosy.value_or(""));
    SkinData worn;
    const bool dark = data.WybranaTwarz == "Glowa2_white2";   // chosen for him alone
    // Face after hair: where both fill the same slot, the face wins. Only the one special face is
    // taken from the record, otherwise the person's own is used.
    for (const std::string& name : {"Wlosy/" + person.hair, "Glowy/" + (dark ? *data.WybranaTwarz : person.face)}) {
        const SkinData* skin = figure.data->FindSkin(name);
        // A skin that the figure lacks is left out, and the rest is still worn.
        if (!skin) continue;
        for (const auto& [slot, pictures] : skin->slots) worn.slots[slot] = pictures;
    }
    figure.SetSkin(worn);
    figure.SetAttachment("headset", data.WybranyHelm.value_or(""));
    for (const char* slot : {"suit", "sleeve_near", "sleeve_far", "headset"}) figure.SetSlotColor(slot, person.suit);
    const Color saved = data.PobierzKolor();
    // An inventor has his fixed colour whatever is saved. For others the saved one counts if its
    // alpha is above 0, else the worker's.
    const Color trade = data.JakaJednostkaJestem == ZalogantData::RodzajJednostki::Wynalazca ? Inventor : saved.a > 0 ? saved : Worker;
    for (const char* slot : {"belt", "collar", "glove_near", "glove_far"}) figure.SetSlotColor(slot, trade);
}
