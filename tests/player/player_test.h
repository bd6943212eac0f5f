#pragma once

#include <algorithm>
#include <functional>
#include <mutex>
#include <string>
#include <vector>

#include "frame/buses/i_msg_receiver.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/socket_manager.h"
#include "tests/frame/frame_test.h"

// The player state and the server link over the real tables and buses. Lines are written with '|' for the separator.
class PlayerTest : public FrameTest {
 protected:
  using Lines = std::vector<std::string>;

  PlayerTest();
  ~PlayerTest() override;

  // What the server would say.
  void Handle(const std::string& line);
  // A login line; changes replace its fields by number.
  static std::string LoginLine(const std::vector<std::pair<int, std::string>>& changes = {});
  static std::string MapJson(const std::string& id, const std::string& regions = "");  // {"201":{...},...}
  static std::string RegionJson(const std::string& id, int finish_time = 0, int day = 1, int night = 1);

  // Messages of the bus since the last call, as "Msg_name(argument,argument)"; only those asked for, or all but the
  // noise.
  Lines Heard(const std::string& part_of_name = "");
  Lines TakeLog();

  Ref<SocketManager> link;
  GlobalDataManater& player = GlobalDataManater::Instance();
  double now = 1000;  // the device's clock

 private:
  struct Recorder : IMsgReceiver {
    bool OnMsgHandler(const std::string& name, const Values& args) override;
    Lines heard;
  };
  Recorder recorder_;
  std::mutex log_lock_;
};
