#pragma once

#include "engine/component.h"

// Base of every character that moves through the resort: guests, staff, vehicles, card characters.
class ActionBase : public engine::Component {};
