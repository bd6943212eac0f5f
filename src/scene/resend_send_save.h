#pragma once

#include <string>
#include <vector>

// The last request for a reward. It is sent again when the connection was lost before its answer came.
struct ResendSendSave {
  std::string sendType;       // the request's id; empty: nothing to send again
  std::string sendParameter;  // usually "1"; a task or a buff
  std::string sendAreaId;     // an area; the activity of a task there
  std::string multiplyingVal;
  std::string makeUpDifferenceType;
  std::string sendItemId;

  // The fields as they were sent first; `activity` is that of the current map.
  std::vector<std::string> Request(const std::string& activity) const;
};
