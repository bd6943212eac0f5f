#pragma once

#include <string>

#include "engine/object.h"
#include "player/kinds/car_type.h"
#include "player/kinds/card_type.h"
#include "player/kinds/custom_type.h"
#include "player/kinds/employee_type.h"

// One character template, as its row of table "NPCInfos" describes it.
struct NPCInfos {
  std::string name;        // of the template, too
  std::string sex;         // Define::Sex
  std::string age;         // Define::Age
  std::string clothing;    // name of the template that the guest changes into
  std::string relationId;  // card that the character belongs to
  EmployeeType employeeType = EmployeeType::none;
  CustomType customType = CustomType::none;
  CarType carType = CarType::none;
  CardType cardType = CardType::amy;
  engine::Ref<engine::Object> npc_prefab{};  // empty when it could not be loaded
};
