#pragma once

// A component of something placed that goes on by itself: a room's fire, its vine.
class IUsun {
public:
    virtual ~IUsun() = default;
    virtual void UsunTenObiektGdyWPrieview() = 0;   // this is a copy that is only looked at: rest
};
