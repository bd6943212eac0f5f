#pragma once

#include <string_view>

// On the map of the limited-time activity some requests have another id and name the activity in a further field. The
// client writes them by this table, the server reads them by it.
struct ActivityTwin {
  std::string_view id, twin;
  int activity = 1;             // the field with the activity's id
  std::string_view first = "";  // what stands before it that the ordinary form lacks
};
inline constexpr ActivityTwin kActivityTwins[] = {
    {"7021", "7061"},         {"7022", "7062", 2, "2"}, {"7023", "7063", 2}, {"7024", "7064"}, {"7025", "7065"},
    {"7026", "7066", 2, "1"}, {"7027", "7066", 2, "2"}, {"7028", "7067"},    {"7029", "706c"}, {"702a", "7069"},
    {"702b", "706a", 2},      {"702c", "706b"},         {"7051", "7068"},    {"7092", "7201"},
};
