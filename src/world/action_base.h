#pragma once

#include "engine/names.h"

// Base of every character that moves through the resort: guests, staff, vehicles, card characters.
class ActionBase : public Component {};
