#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/assets/content_text.h"

namespace engine {

// Builds an object tree from its text. `parts` are the templates that <use> elements name. Mistakes throw ContentError.
//   <panel name="Login"><button name="Ok" at="0,-200" sprite="btn_green"/></panel>
Asset<Template> ReadTemplate(const std::string& xml, const std::string& file,
                             const std::vector<ContentFile>& parts = {});

// The texts that a template uses, and those that these use: `find` hands out a part by its name, or nothing.
std::vector<ContentFile> PartsOf(const ContentFile& content,
                                 const std::function<const ContentFile*(std::string_view name)>& find);

}  // namespace engine
