#pragma once

#include "engine/Engine.h"

// The engine with its own memory settings, off screen.
struct Running {
    Running() { Engine::Start({.hidden = true, .silent = true}); }
    ~Running() { Engine::Stop(); }
};
