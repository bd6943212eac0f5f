/*
 * Supplies a small, fixed set of game tables and writes them to disk as tab-separated files for a
 * server to load. ToyTables() does this on its first call and hands out the same folder from then
 * on. The rows refer to one another by id: area 201 belongs to map 2, facility 20100 belongs to
 * area 201, and its item 1001 is level 1 of list 10, where 1002 is level 2. An empty cell still
 * needs its tab, or the columns after it shift.
 */
#pragma once

#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

#include "tests/support/fresh_folder.h"

namespace server {

// Both pointers are borrowed, so what they point to must outlive the entry. The string literals
// used here do.
struct TableText {
  const char *name, *text;
};

// The folder must exist already, since ofstream creates files but no folders. A file of the same
// name is overwritten, and each is closed at the end of its own statement.
inline void WriteTables(const std::filesystem::path& folder, const std::vector<TableText>& tables) {
  for (const auto& [name, text] : tables) std::ofstream(folder / (std::string(name) + ".tsv")) << text;
}

// A small resort on map 2 and an empty map 3.
inline const std::vector<TableText> kToyTables = {
    {"Scene",
     "id\tscene_order\tstar_id\tstar_condition\tzuan_num\ttime_limit\n"
     "2\t1\t1\t0\t20\t120\n"
     "3\t2\t1\t3\t30\t120\n"},
    {"SceneStar",
     "id\tstar_id\tlv\tneed_prosperity\n"
     "1\t1\t1\t50\n"
     "2\t1\t2\t100\n"
     "3\t1\t3\t200\n"
     "4\t1\t4\t400\n"
     "5\t1\t5\t800\n"},
    {"SceneArea",
     "id\tscene_id\tarea_id\topen_type\tprice\tconsume\tbuild_time\tgambler_num\tcustomer_num\tstaff_id\tstaff_max\t"
     "staff_expense_cd\tearn_type\tearnTime\tpayTime\tofflineType\tshowType\n"
     "201\t2\tchip_room\t0\t500\t1\t30\t10\t5\t1\t6\t360\t2\t\t06_00|18_00\t4\t2\n"
     "202\t2\ttexas_poker_1\t0\t1000\t2\t60\t20\t5\t2\t8\t360\t2\t\t06_00|18_00\t7\t2\n"
     "203\t2\tslot_machine\t1\t1500\t2\t90\t20\t5\t2\t0\t0\t2\t\t\t7\t2\n"
     "204\t2\tbar\t1\t2000\t2\t120\t10\t5\t3\t4\t360\t3\t08_00|20_00\t06_00|18_00\t5\t3\n"
     "205\t2\toxygen_room\t1\t800\t0\t30\t0\t0\t0\t0\t0\t0\t\t\t0\t0\n"
     "301\t3\tchip_room\t0\t5000\t1\t30\t10\t5\t1\t6\t360\t2\t\t06_00|18_00\t4\t2\n"},
    {"SceneAreaFacility",
     "id\tregionId\tisOpen\titemId\n"
     "20100\t201\t0\t1001\n"
     "20200\t202\t0\t1101\n"
     "20201\t202\t1\t1101\n"
     "20300\t203\t0\t1101\n"
     "20400\t204\t0\t1201\n"
     "20500\t205\t0\t1301\n"
     "30100\t301\t0\t1001\n"},
    {"SceneAreaFacilityLevel",
     "id\titem_id\tlist_id\tlv\tprice_type\tprice\tconsume\tprofit_type\tprofit\tprofit_2\tadd_prosperity\n"
     "1001\t1001\t10\t1\t1\t100\t0\t1\t10\t0\t5\n"
     "1002\t1002\t10\t2\t1\t200\t1\t1\t15\t0\t10\n"
     "1101\t1101\t11\t1\t1\t300\t1\t1\t20\t0\t10\n"
     "1102\t1102\t11\t2\t1\t600\t2\t1\t32.5\t0\t20\n"
     "1103\t1103\t11\t3\t2\t10\t2\t1\t50\t0\t40\n"
     "1201\t1201\t12\t1\t1\t400\t1\t1\t60\t12\t10\n"
     "1301\t1301\t13\t1\t1\t200\t0\t2\t20\t0\t0\n"
     "1302\t1302\t13\t2\t1\t400\t0\t2\t40\t0\t0\n"},
    {"SceneAreaStaffSpecies",
     "id\temploy_price\tsettlement_price\n"
     "1\t50\t5\n"
     "2\t80\t8\n"
     "3\t60\t6\n"},
    {"Cost",
     "id\tnumValue\n"
     "201\t7200\n"
     "301\t600\n"
     "801\t1\n"
     "802\t1\n"
     "803\t1\n"},
};

// The folder that holds them, for as long as the test runs.
inline const std::filesystem::path& ToyTables() {
  static const struct Folder {
    // The path is ready here although it is declared below, because members are set up before the
    // constructor's body runs.
    Folder() { WriteTables(path, kToyTables); }
    const std::filesystem::path path = FreshFolder();
  } folder;
  // The static lives until the program ends, so callers may keep the reference.
  return folder.path;
}

}  // namespace server
