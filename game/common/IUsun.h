#pragma once

// A component of a room, or of another thing that can be taken away, that keeps something of its own: a fire, a vine, what
// lies on a shelf. When the thing goes for good, both are called, first the second one.
class IUsun {
public:
    virtual ~IUsun() = default;
    virtual void UsunTenObiektGdyWPrieview() = 0;   // it leaves, or this is a copy that is only looked at: let go of everything and rest
    virtual void UsunZmienneTegoObiektu() = 0;      // delete what the saved game keeps under its name
};
