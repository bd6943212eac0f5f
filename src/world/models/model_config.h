#pragma once

// Fixed names of the map scenes.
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
};
