#pragma once

#include "engine/math.h"

// Fixed names and places of the map scenes.
struct ModelConfig {
  static constexpr const char* UserLaunguage = "Chinese";
  static constexpr const char* DescLaunguage = "Chinese_Desc";

  // Tags.
  static constexpr const char* EditorTagModel = "Model";
  static constexpr const char* EditorTagMapGrid = "Map";
  static constexpr const char* EditorTagMovePoint = "MovePoint";
  static constexpr const char* EditorTagDrawMesh = "Mesh";
  static constexpr const char* EditorTagRegion = "Region";

  // Children of "AllItem".
  static constexpr const char* MapTypeSelect = "SelectParent";
  static constexpr const char* MapTypeEquip = "EquipParent";  // region triggers and placed items
  static constexpr const char* MapTypeMove = "MoveParent";
  static constexpr const char* MapTypeGrid = "GridParent";
  static constexpr const char* MapTypeMesh = "MeshParent";

  // Below "AllItem": what covers the regions, and the build sites.
  static constexpr const char* Map1RoofPath = "KVX_G_dizuo/KVX_G_wudingxiagai/";
  static constexpr const char* Map2RoofPath = "KV3_G_dizuo/KV3_G_wuding/";
  static constexpr const char* Map3RoofPath = "KV2_G_dizuo/KV2_G_dizuo/KV2_G_wuding/";
  static constexpr const char* Map4RoofPath = "KV4_G_dizuo/KV4_G_wuding/";
  static constexpr const char* Map5RoofPath = "KV5_G_dizuo/KV5_G_wuding/";
  static constexpr const char* Map101RoofPath = "KV6_G_dizuo/KV6_G_wuding/";
  static constexpr const char* Map7RoofPath = "KV7_G_dizuo/KV7_G_wuding/";
  static constexpr const char* Map8RoofPath = "KV8_G_dizuo/KV8_G_wuding/";

  // Layout places minus these are scene places.
  static constexpr float Map1XShift = 77.9f, Map1ZShift = 335.3f;
  static constexpr float Map2XShift = 112.1f, Map2ZShift = 39.4f;
  static constexpr float Map3XShift = 75.7f, Map3ZShift = 123.4f;
  static constexpr float Map4XShift = 16.6f, Map4ZShift = -117.7f;
  static constexpr float Map5XShift = 65.2f, Map5ZShift = 79.7f;
  static constexpr float Map101XShift = -448, Map101ZShift = -201;
};
