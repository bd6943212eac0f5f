/*
 * Rebuilds a stored reward request as a list of strings, the id first and then its fields in the
 * order its form gives.
 */
#include "scene/resend_send_save.h"

namespace {

using Save = ResendSendSave;
using Field = std::string Save::*;

// No member holds the activity, so a null member pointer marks its place and Request() puts the
// argument there.
constexpr Field kActivity = nullptr;
constexpr Field kParameter = &Save::sendParameter;
constexpr Field kArea = &Save::sendAreaId;
constexpr Field kTimes = &Save::multiplyingVal;
constexpr Field kDifference = &Save::makeUpDifferenceType;
constexpr Field kItem = &Save::sendItemId;

struct Form {
  const char* id;
  std::vector<Field> fields;
};

// Those that carry more than the parameter.
const Form kForms[] = {
    {"7051", {kParameter, kArea}},
    {"7068", {kActivity, kParameter, kArea}},
    {"7066", {kParameter, kActivity}},
    {"706a", {kParameter, kActivity}},
    {"7069", {kActivity, kParameter}},
    {"7092", {kParameter, kDifference, kArea, kItem}},
    {"7201", {kActivity, kParameter, kDifference, kArea, kItem}},
    {"7100", {kParameter, kArea}},
    {"702c", {kParameter, kTimes}},
    {"706b", {kArea, kParameter, kTimes}},
};

}  // namespace

std::vector<std::string> ResendSendSave::Request(const std::string& activity) const {
  // Ids without a form carry the parameter alone. "7068" with activity "5", parameter "1" and area
  // "a" gives "7068", "5", "1", "a".
  std::vector<Field> fields{kParameter};
  for (const Form& form : kForms)
    if (sendType == form.id) fields = form.fields;
  std::vector<std::string> request{sendType};
  for (const Field field : fields) request.push_back(field == kActivity ? activity : this->*field);
  return request;
}
