#pragma once

#include <string>

// The staff of an area, or of all areas of one kind ("nroom"), as the hiring pages show it. Whoever is hired comes with
// a colleague for the other shift.
struct Team {
  std::string areaIcon, staffName, staffIcon;
  int day = 0, night = 0;         // hired
  int places = 0;                 // for each shift
  int limit = 0;                  // of these, with a table to work at
  int guests = 0;                 // whom they serve at a time …
  int guestsMore = 0;             // … and one more would
  float wages = 0;                // a day, for all …
  float wagesMore = 0;            // … and for two more
  int price = 0;                  // of two
  int hireAt = 0, dismissAt = 0;  // rows of table "SceneArea" of the areas that a change would concern; 0: none can
};

Team TeamOf(const std::string& area);
