/*
 * Keeps the guests of each table in one static map, without doubles and without an empty key.
 * Removing the last guest leaves an empty list, not null, and a pointer from GetList holds until
 * its key is erased.
 */
#include "staff/custom_play_dic.h"

#include <algorithm>

void CustomPlayDic::Add(const std::string& key, Guest guest) {
  if (key.empty()) return;
  Guests& guests = npcList[key];
  if (std::ranges::count(guests, guest) == 0) guests.push_back(guest);
}

void CustomPlayDic::Remove(const std::string& key, Guest guest) {
  if (Guests* guests = GetList(key)) std::erase(*guests, guest);
}

CustomPlayDic::Guests* CustomPlayDic::GetList(const std::string& key) {
  const auto found = npcList.find(key);
  return found == npcList.end() ? nullptr : &found->second;
}
