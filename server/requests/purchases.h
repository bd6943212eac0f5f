#pragma once

#include "server/requests/call.h"

namespace server {

// Gives what a pack of the store holds. Its money is no business of this server: it refuses unless it was told to
// believe whoever says that he has paid.
void GrantPack(Call& call, const Row& pack);
void GrantManager(Call& call, int manager);  // a row of table "GeneralManager"; none for 0

}  // namespace server
