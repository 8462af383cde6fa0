#pragma once

// On a building that wants to know when it was put down, by a player or with its planet.
class I_OnOsadzony {
public:
    virtual ~I_OnOsadzony() = default;
    virtual void OnOsadzony() = 0;
};
