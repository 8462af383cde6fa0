#pragma once

// On a building that players put down: may it stand where it is now? One without it can't be put down.
class ICanIPlaceThis {
public:
    virtual ~ICanIPlaceThis() = default;
    virtual bool CanIPlaceThis() = 0;
};
