#pragma once

// Fixed names of the map scenes.
struct ModelConfig {
  // Tags.
  static constexpr const char* EditorTagModel = "Model";
  static constexpr const char* EditorTagMovePoint = "MovePoint";
  static constexpr const char* EditorTagRegion = "Region";

  // Children of "AllItem".
  static constexpr const char* MapTypeEquip = "EquipParent";  // region triggers and placed items
};
