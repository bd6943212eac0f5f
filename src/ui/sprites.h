#pragma once

#include <string>

#include "engine/drawing/material.h"
#include "engine/drawing/sprite.h"

// A picture of the interface by its name, from the first atlas that has it: goods, activity, cards, then the frames and
// buttons that all pages share. Empty when none has it, and for an empty name.
engine::Asset<engine::Sprite> FindSprite(const std::string& name);

// How a widget that can't be used looks.
engine::Asset<engine::Material> GreyLook();
