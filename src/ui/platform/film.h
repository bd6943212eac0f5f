#pragma once

#include <functional>

// Covers everything, silences the game and lets a film run. `then` learns whether it was watched to its end; leaving
// earlier, or a scene that goes away below, isn't. False when there is nowhere to show one: `then` is dropped.
bool ShowFilm(std::function<void(bool watched)> then);
