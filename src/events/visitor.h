#pragma once

#include <string>

#include "engine/names.h"
#include "frame/tables/enum_names.h"

// Those who come with an offer, as requests, films and prices number them. Each is announced by a bubble of this name
// at the edge of the main screen; its offer is the page "promptDialogBox" [kind, who], and the answer goes out as
// "Msg_OfferAnswered" [kind, accepted].
GAME_ENUM(Visitor, Sponsor, Vip, Bus, Crowd)

// Shows on a widget whoever came, be it still in a vehicle, or somebody like them where there are many.
void ShowVisitor(Ref<Object> widget, Visitor kind, Ref<Object> who);
