#pragma once

// A control of the player that can be switched off: for windows, cut-scenes, the lander.
class IStopSterowanie {
public:
    virtual ~IStopSterowanie() = default;
    virtual void iSterowanie(bool off) = 0;
};
