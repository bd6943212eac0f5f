/*
 * Checks that a ResendSendSave built from one noted request puts the fields back in the order that
 * belongs to the request's number.
 */
#include "scene/resend_send_save.h"

#include <gtest/gtest.h>

TEST(ResendSendSave, RepeatsEachRequestAsItWasSent) {
  using Fields = std::vector<std::string>;
  const Fields cases[] = {
      {"7051", "P", "AREA"},
      {"7068", "7", "P", "AREA"},
      {"7026", "P"},
      {"7066", "P", "7"},
      {"702b", "P"},
      {"706a", "P", "7"},
      {"7090", "P"},
      {"702a", "P"},
      {"7069", "7", "P"},
      {"7092", "P", "KIND", "AREA", "ITEM"},
      {"7201", "7", "P", "KIND", "AREA", "ITEM"},
      {"7100", "P", "AREA"},
      {"7101", "P"},
      {"702c", "P", "TIMES"},
      {"706b", "AREA", "P", "TIMES"},  // the activity is noted as the area
  };
  for (const Fields& request : cases) {
    // The noted values all differ, so a swapped field shows; "7" is handed to Request and appears
    // just where a request carries it.
    const ResendSendSave save{request[0], "P", "AREA", "TIMES", "KIND", "ITEM"};
    EXPECT_EQ(save.Request("7"), request);
  }
}
