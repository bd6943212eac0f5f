/*
 * The path is fixed by the macro CONTENT_FOLDER at compile time.
 */
#include "tests/support/content_folder.h"

namespace support {

std::string ContentFolder() { return CONTENT_FOLDER; }

}  // namespace support
