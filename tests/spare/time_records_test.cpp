#include "spare/time_records.h"

#include <fstream>

#include "engine/assets/settings.h"
#include "tests/frame/frame_test.h"
#include "tests/support/fresh_folder.h"

using TimeRecords = FrameTest;

TEST_F(TimeRecords, TimeSinceAMomentThatWasStored) {
  EXPECT_EQ(CalMinuteInterval("never"), 0);
  EXPECT_EQ(CalDayInterval("never"), -1);
  RecordCurTime("then");
  const int64_t now = std::stoll(engine::Settings::Text("then"));
  const auto ago = [&](int seconds) {
    engine::Settings::SetText("then", std::to_string(now - int64_t{seconds} * 10000000));
  };
  ago(3 * 3600 + 40 * 60 + 50);
  EXPECT_EQ(CalHourInterval("then"), 3);
  EXPECT_EQ(CalHourInterval("then", 30), 4);
  EXPECT_EQ(CalMinuteInterval("then"), 220);
  EXPECT_EQ(CalMinuteInterval("then", 50), 221);
  EXPECT_NEAR(CalSecondInterval("then"), 13250, 5);
}

TEST_F(TimeRecords, FilesHaveAMark) {
  const std::string file = FreshFolder() / "marked";
  EXPECT_EQ(CalMD5(file), "0");
  std::ofstream(file) << "abc";
  EXPECT_EQ(CalMD5(file), "900150983cd24fb0d6963f7d28e17f72");
  std::ifstream stream(file);
  stream.get();
  EXPECT_EQ(GetMd5FromStream(stream), "5360af35bde9ebd8f01f492dc059593c");  // of "bc"
}
