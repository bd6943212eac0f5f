#pragma once

#include <functional>
#include <string>

#include "engine/assets/asset.h"
#include "engine/names.h"

// Enters the current map a second later, for a scene that has nothing to load before.
Task LoadDelay();

// Fetches a bundle from a web address or a file, for the template "goodsattribute" in it; empty when there is none.
Task LoadPre(std::string path, std::function<void(engine::Asset<Template>)> callback);
