/*
 * Holds, as data built into the program, the column names that content has to have for the game
 * and its server, and declares the two functions that work on it. ColumnsOf turns one entry into
 * plain column names, and UnlistedReads looks through the project's source for reads that the
 * entries don't cover. So a new read by name in the code needs its column added here, under its
 * table.
 */
#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace plan {

// The columns that the game and its server read, by table; "name_*" stands for name_Chinese and name_English. Without
// one of them every cell would read as nothing, so content that lacks it isn't packed.
struct ReadColumns {
  // columns is one string with a single space between names, because ColumnsOf splits it there. In
  // each name the first "*" is the one replaced, and it may stand anywhere: des_*_1 gives
  // des_Chinese_1 and des_English_1, and a lone "*" gives the columns Chinese and English.
  const char *table, *columns;
};
// The compiler joins neighbouring string literals without anything between them, so a literal that
// another follows ends with a space. Without it persistent_time and show_time would become the one
// column persistent_timeshow_time, and reads of either would be reported as unlisted. Names are
// compared letter by letter, case included, so Free_value and free_value are two columns. The
// column id needs no entry, as UnlistedReads passes it for every table. Being inline, the array is
// one object for all sources that include the header.
inline constexpr ReadColumns kReadColumns[] = {
    {"Achievement", "target_type target_value reward_type reward_value dec_* icon"},
    {"AchievementGroup", "group_id scene_id task_list reward *"},
    {"ActivityCasino",
     "open_month_time open_day_time open_hour_time open_minute_time warming_times persistent_time "
     "show_time open_scene desc_*"},
    {"ActivityCasinoRank", "group rank_start rank_end reward"},
    {"ActivityCasinoScene", "act_proc act_rank act_shop"},
    {"ActivityCasinoShop", "group buy_id"},
    {"ActivityCasinoTask", "group progress zuan box general card box_picture name_* des_*"},
    {"ActivityPromo", "value Duration"},
    {"Card", "itemid level star effect"},
    {"CardBox", "gold zuan free_count first_card"},
    {"CardBoxFront", "name_* card_num pro_num cardBox_icon title_*"},
    {"CardEffect", "group star value_list"},
    {"CardFront",
     "card_id name_* dec_* package_big_card_picture package_big_card_Gray_picture "
     "package_small_card_picture card_picture"},
    {"CardLevel", "group level count"},
    {"CardStar", "group star lvmax count"},
    {"CardValue", "group level number"},
    {"ClipsInfos", "audio_name play_fun age sex"},
    {"Config", "deploy"},
    {"Cost", "numValue"},
    {"DailyRoulette", "Free_value Charges_value"},
    {"EmailReward", "zuan gold card box"},
    {"Game", "level"},
    {"GameGroup", "group gameid"},
    {"GameLevel", "group scene level money fail diamonds"},
    {"GameTips", "*"},
    {"GeneralManager", "name value price purchaseId manager_icon"},
    {"Head", "icon rank_icon"},
    {"Launguage", "name * desc_*"},
    {"Mail", "reward title content"},
    {"Model", "index model name type icon mesh colors one_piece profit_type profit"},
    {"NPCInfos", "name type kind sex age clothing relation"},
    {"NPCParameter",
     "guest_type scene_id born_time born_area_1 born_area_2 street_area chip_room poker machine baccarat roulette "
     "texas_poker "
     "black_jack act_play_1 act_applause_1 act_cheer_1 act_chips_1 act_sad1_1 act_sad2_1 act_changetable_1 "
     "act_stay_1 act_callservice_1 leave_poker slot_machine pull_machine act_cheer_2 act_applause_2 act_sad1_2 "
     "act_changetable_2 act_stay_2 leave_machine vip_room viproom nroom act_cheer_3 act_chips_3 act_sad1_3 "
     "act_sad2_3 act_callservice_2 act_rest act_drink act_sit act_play_2 leave_vip_room service bar restaurant "
     "bbq swimming_pool game_area racecourse leave_area hot_spring ski_resort shuttle_time future_race "
     "secret_room dance_hall haunted_house altar_area"},
    {"ParkingSpot", "x y z rot"},
    {"PipeLevel", "cells solved"},
    {"RechargeGoogle",
     "productId type num price_* des icon picture des_*_1 des_*_2 des_*_3 manager zuan box "
     "name_English gold income"},
    {"Scene",
     "name scene_order map_icon star_id star_condition customer_time customer_num car_time car_num "
     "bus_time bus_num time_limit vipcar_interval vipcar_time sponsors_time dayNum zuan_num gold_percent "
     "bus_area_id chipAction_area Pr_diff_limit shift_x shift_z roofs parking traffic"},
    {"SceneArea",
     "scene_id area_id area_type open_type show_level height showInUI showType earn_type offlineType limit_type "
     "earnTime payTime price consume build_time gambler_num customer_num wait_per_num wait_time "
     "handle_time staff_id staff_type staff_num staff_max staff_check "
     "staff_expense_cd staff_icon game_group icon icon_building icon_function "
     "des_function_* roof"},
    {"SceneAreaFacility", "regionId isOpen itemId"},
    {"SceneAreaFacilityLevel",
     "item_id list_id lv lv_max model_id icon_sort table_dec price_type price consume profit_type profit "
     "profit_2 add_prosperity"},
    {"SceneAreaStaffSpecies", "employ_price settlement_price"},
    {"SceneEffect", "type param scene_limit_param area_limit_type area_limit_param icon"},
    {"SceneStar", "star_id lv need_prosperity reward_type reward_value"},
    {"Shop", "type num price_* des_*"},
    {"Spy", "model *"},
    {"TaskData",
     "map_id type targetNum targetLevel associat_id built_type area_id task_add reward task_icon name_* "
     "desc_*"},
    {"Tutorial",
     "type nextId stops unless regionId num tips comes light dialogName dialogText_* roleAction height sound "
     "trackEvent"},
    {"UILanguage", "name * ico_*"},
};

// Keeps the order of the list and puts the Chinese column before the English one: "reward *" gives
// reward, Chinese, English. An entry with a star thus yields more columns than it has words.
std::vector<std::string> ColumnsOf(const ReadColumns& read);

// "file:line: reason" for each column that the code of the project reads by name and that isn't listed here.
std::vector<std::string> UnlistedReads(const std::filesystem::path& project);

}  // namespace plan
