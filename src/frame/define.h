/*
 * Gives shared texts and numbers one spelling, grouped in namespaces so that the same word can
 * stand for different values: welcome is a layer name, an animation value and an event key. The
 * texts are plain char pointers, so two of them must be compared as strings and not with ==, which
 * compares addresses. Being inline constexpr, the constants need no definition in a source file.
 */
#pragma once

#include <cstdint>

// Names and numbers that several parts of the game share. Constants of AnimatKey, CardKey and PropAnimatKey are values
// of the animation parameter "play".
namespace Define {

namespace Default {
// The types matter in arithmetic: MAX_QUEUE_NUM / 4 is an int division and gives 2, while
// PROTECT_TIME / 4 gives 2.5, though both constants are 10.
inline constexpr int RANDOM_MAX = 1;
inline constexpr int MAX_CUSTOMS_COUNT = 30;
inline constexpr int MAX_QUEUE_NUM = 10;
inline constexpr float NPC_MOVE_SPEED = 3;
inline constexpr float CAR_MOVE_SPEED = 10;
inline constexpr float PROTECT_TIME = 10;
inline constexpr float CHECK_MAX_TIME = 1;
}  // namespace Default

namespace EmployerModelName {
// In this group and the next, constant and text are the same word; a rename has to change both to
// keep it so.
inline constexpr const char* KV1_nv_heguan001 = "KV1_nv_heguan001";
inline constexpr const char* KV1_nan_choumaduihuanyuan001 = "KV1_nan_choumaduihuanyuan001";
inline constexpr const char* KV1_nan_baoan001 = "KV1_nan_baoan001";
inline constexpr const char* KV1_nv_tunvlang001 = "KV1_nv_tunvlang001";
inline constexpr const char* KV1_nan_chushi001 = "KV1_nan_chushi001";
inline constexpr const char* KV1_nan_tiaojiushi001 = "KV1_nan_tiaojiushi001";
}  // namespace EmployerModelName

namespace CarModelName {
inline constexpr const char* KV1_G_jiaoche = "KV1_G_jiaoche";
inline constexpr const char* KV1_G_paoche = "KV1_G_paoche";
inline constexpr const char* KV1_G_daba = "KV1_G_daba";
}  // namespace CarModelName

namespace LayerName {
// Text and constant differ in case and underscores here, as in car_and_boat and "CarAndBoat", so
// the text can't be had from the constant's name.
inline constexpr const char* water = "Water";
inline constexpr const char* region = "Region";
inline constexpr const char* point = "Point";
inline constexpr const char* car_and_boat = "CarAndBoat";
inline constexpr const char* welcome = "Welcome";
inline constexpr const char* AirWall = "AirWall";
inline constexpr const char* ServerButton = "ServerButton";
}  // namespace LayerName

namespace ParentName {
inline constexpr const char* npc_parent = "NPCParent";
inline constexpr const char* point_parent = "PointParent";
}  // namespace ParentName

namespace AnimatKey {
// The enum has no name and converts to int by itself, so the compiler won't notice a CardKey value
// where one of these is meant. Numbering starts at 1: a zero matches no constant in any of the
// three animation groups.
enum : int {
  stationToWalk = 1,
  toStation = 2,
  toSit = 3,
  sitToStation = 4,
  getChip = 5,
  patMachine = 6,
  playPoker = 7,
  embraceGirl = 8,
  shakeMachine = 9,
  eat = 10,
  drink = 11,
  dampen = 12,
  applause = 13,
  // Not the same as collect_chip, which is 19; the two differ only in spelling.
  collectChip = 14,
  victory = 15,
  send_card = 16,
  collect_card = 17,
  spin_roulette = 18,
  collect_chip = 19,
  walk_plate = 20,
  sit_tap = 21,
  // The numbers jump from 21 to 31, so 22 to 30 name nothing; a loop over the whole range would
  // meet them.
  welcome = 31,
  wine_glass = 32,
  stir_fry = 33,
  dance = 34,
  type_writing = 35,
  take_photo = 36,
  frustrated = 37,
  cut = 38,
  stand_cheer = 39,
  stand_shakehead = 40,
  lie_down = 41,
  paddle = 42,
  hand_in_hand = 43,
  swimming = 44,
  pianost = 45,
  stand_hand = 46,
  barbecue = 47,
  japanese_swim = 48,
  japanese_drinke = 49,
  japanese_sit_stand = 50
};
}  // namespace AnimatKey

namespace CardKey {
// The first four values agree with AnimatKey, the rest don't: 5 is gongzhubao here and getChip
// there, and dance is 6 here and 34 there. A value therefore means something only together with
// its group.
enum : int {
  stationToWalk = 1,
  toStation = 2,
  toSit = 3,
  sitToStation = 4,
  gongzhubao = 5,
  dance = 6,
  paiqian = 7,
  guibuwu = 8,
  kanshoubiao = 9,
  chouyan = 10,
  daochukan = 11,
  wanyaozhixie = 12,
  zhixie = 13,
  duojiao = 14,
  zhizhidiandian = 15,
  drinkwater = 16,
  // Values 17 to 19 are left out.
  feiwen = 20,
  wuqunzi = 21,
  houkongfan = 22,
  sheji = 23,
  pose = 24
};
}  // namespace CardKey

namespace PropAnimatKey {
// Shares names with AnimatKey but not numbers: send_card is 2 here and 16 there, collect_card 3
// and 17, collect_chip 4 and 19. A figure and its prop can't be given the same number for the same
// action.
enum : int { idle = 1, send_card = 2, collect_card = 3, collect_chip = 4 };
}  // namespace PropAnimatKey

namespace ClipName {
inline constexpr const char* bar_sound = "bar_sound";
inline constexpr const char* restaurant_kitchen_pan_loop = "restaurant_kitchen_pan_loop";
inline constexpr const char* restaurant_eating_loop = "restaurant_eating_loop";
inline constexpr const char* sent_poker_sound = "sent_poker_sound";
inline constexpr const char* get_chip_sound = "get_chip_sound";
inline constexpr const char* zzs_come_sound = "zzs_come_sound";
inline constexpr const char* zzs_come_driving_sound = "zzs_come_driving_sound";
inline constexpr const char* zzs_gone_sound = "zzs_gone_sound";
inline constexpr const char* bus_sound = "bus_sound";
inline constexpr const char* bus_driving_sound = "bus_driving_sound";
inline constexpr const char* swimming_sound = "swimming_sound";
inline constexpr const char* play_water_sound = "play_water_sound";
// The text has no "_01", while aplause_sound_02 carries its number in both places; what a lookup
// sees is the text.
inline constexpr const char* applaud_sound_01 = "applaud_sound";
inline constexpr const char* aplause_sound_02 = "aplause_sound_02";
inline constexpr const char* photograph_sound = "photograph_aound";
inline constexpr const char* horse_run_sound = "horse_run_sound";
inline constexpr const char* helicopter_sound = "helicopter_sound";
inline constexpr const char* helicopter_sound_stop = "helicopter_sound_stop";
inline constexpr const char* come_boat_sound = "come_boat_sound";
inline constexpr const char* gone_boat_sound = "gone_boat_sound";
inline constexpr const char* slot_sound = "slot_sound";
inline constexpr const char* women_shy_sound = "women_shy_sound";
inline constexpr const char* bed_jiya_sound = "bed_jiya_sound";
inline constexpr const char* oldman_hahaha_sound = "oldman_hahaha_sound";
inline constexpr const char* youngman_aha_sound = "youngman_aha_sound";
inline constexpr const char* man_happy_3 = "man_happy_3";
inline constexpr const char* women_huanhu_sound = "women_huanhu_sound";
inline constexpr const char* women_acclaim = "women_acclaim";
inline constexpr const char* service_click = "service_click";
}  // namespace ClipName

namespace NPCActionEvent {
inline constexpr const char* road_bar = "road_bar";
inline constexpr const char* chip_room = "chip_room";
// The same text as the key in the DelegeteManager example. That bus finds keys by exact match, so
// LayerName::welcome, which is "Welcome", would reach none of its listeners.
inline constexpr const char* welcome = "welcome";
}  // namespace NPCActionEvent

namespace SettingsKey {
// The texts aren't simply the constants in capitals: First_CreateBus has one underscore,
// "FIRST_CREATE_BUS" two.
inline constexpr const char* First_CallService = "FIRST_CALLSERVICE";
inline constexpr const char* First_CreateBus = "FIRST_CREATE_BUS";
}  // namespace SettingsKey

namespace OtherPrefabKey {
inline constexpr const char* EFF_vipX = "EFF_vipX";
inline constexpr const char* EFF_AI_zanzhushang = "EFF_AI_zanzhushang";
inline constexpr const char* RoleShadow = "RoleShadow";
inline constexpr const char* CallService = "CallService";
// The one constant of this group whose text is a different word; a search for the text alone won't
// lead to its uses.
inline constexpr const char* appear = "Yanwu";
inline constexpr const char* EFF_aixin = "EFF_aixin";
inline constexpr const char* EFF_makeLove = "EFF_makeLove";
inline constexpr const char* EFF_chuxian = "EFF_chuxian";
inline constexpr const char* EFF_xishui = "EFF_xishui";
inline constexpr const char* EFF_youyong = "EFF_youyong";
inline constexpr const char* EFF_chuansonghuilai = "EFF_chuansonghuilai";
inline constexpr const char* EFF_chuansongmendaiji = "EFF_chuansongmendaiji";
inline constexpr const char* EFF_chuansongqidong = "EFF_chuansongqidong";
inline constexpr const char* KV1_nan_huaxuexuanshou_skin = "KV1_nan_huaxuexuanshou_skin";
inline constexpr const char* KV5_SC_futurerace = "KV5_SC_futurerace";
inline constexpr const char* EFF_G_xixiegui = "EFF_G_xixiegui";
inline constexpr const char* EFF_chuanqi = "EFF_chuanqi";
inline constexpr const char* EFF_puton = "EFF_puton";
inline constexpr const char* EFF_xique = "EFF_xique";
}  // namespace OtherPrefabKey

namespace LevelKey {
// Levels are text, so they can't be counted up: level_1 + 1 moves the pointer to the end of "1"
// and gives an empty string, not "2". As strings they also sort by character, which puts "101"
// before "2".
inline constexpr const char* level_1 = "1";
inline constexpr const char* level_2 = "2";
inline constexpr const char* level_3 = "3";
inline constexpr const char* level_4 = "4";
inline constexpr const char* level_5 = "5";
inline constexpr const char* level_6 = "6";
inline constexpr const char* level_101 = "101";
}  // namespace LevelKey

namespace Sex {
// Sex and Age use the same digits, "0" and "1" among them, so a bare value doesn't tell which of
// the two it belongs to.
inline constexpr const char* girl = "0";
inline constexpr const char* boy = "1";
}  // namespace Sex

namespace Age {
inline constexpr const char* compnant = "0";
inline constexpr const char* young = "1";
inline constexpr const char* middle = "2";
inline constexpr const char* black = "3";
}  // namespace Age

namespace WayEffect {
// One byte wide and, unlike the animation values, starting at 0: a zeroed byte already reads as
// enter, so it can't serve as a mark for "not set".
enum : uint8_t { enter = 0, comeout = 1 };
}  // namespace WayEffect

}  // namespace Define
