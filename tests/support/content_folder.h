#pragma once

#include <string>

namespace support {

std::string ContentFolder();  // content/ of the checkout that the tests were built from

}  // namespace support
