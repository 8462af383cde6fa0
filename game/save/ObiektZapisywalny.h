#pragma once

#include <string>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class OB_ObiektyZespamowane;

class ISetName {
public:
    virtual ~ISetName() = default;
    virtual void SetName(const std::string& name) = 0;
};

class IGetName {
public:
    virtual ~IGetName() = default;
    virtual std::string Name() const = 0;
};

// Makes an object known by a name of its own, under which its place keeps what belongs to it:
//
//     Dane_Miejsca_Manager::instance->SaveInt(saved->Name() + "_Charge", charge);
//
// It has its name before any other component on it or below it wakes, and keeps it when it is hidden, shown or moved.
// New ones are put down by OB_ObiektyZespamowane::Place, known ones brought back by Restore.
class ObiektZapisywalny : public Component, public ISetName, public IGetName {
public:
    static constexpr int Order = -100000;

    std::string NazwaPrefabu;                          // of its template
    std::string Nazwa;                                 // its own; empty: it takes one from template and place when it wakes
    Ref<OB_ObiektyZespamowane> BazaZespamowanaycn;     // that it is registered in

    // "Hangar(1.50, -2.00, 0.00)"
    static std::string NameDoZapisu(const std::string& name, Vector3 position);

    std::string Name() const override { return Nazwa; }
    void SetName(const std::string& name) override;    // and where it stands now
    void UstawNazweNaScenie() { SetName(NazwaPrefabu); }
    void UstawTrwalyId(const std::string& id);         // that very name; an empty one changes nothing
    void OnLoaded(const std::string& nazwa) { Nazwa = nazwa; }
    void UsunMnieZBazyDanych();                        // it won't come back

    void OnCreate();
};
