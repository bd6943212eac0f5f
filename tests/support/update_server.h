#pragma once

#include <functional>
#include <string>

#include "app/options.h"
#include "server/game_server.h"

namespace support {

std::string Marked(std::string bundle);  // a bundle file whose bytes were changed, with the mark that fits them

// A game server whose web side serves an update folder of the test's own: the packed assets, or those that `wanted`
// picks by path ("/prefabs/tips").
class UpdateServer {
 public:
  using Wanted = std::function<bool(const std::string& path)>;
  explicit UpdateServer(const Wanted& wanted = nullptr, const std::string& map = "");

  app::Options Client(const std::string& data = "") const;  // for a game that plays and updates here
  server::GameServer& Server() { return server_; }

  std::string Read(const std::string& path) const;
  void Write(const std::string& path, const std::string& bytes) const;    // without telling anybody
  void Publish(const std::string& path, const std::string& bytes) const;  // with the list and the manifest
  void ChangeText(const std::string& from, const std::string& to) const;  // in the tables

 private:
  std::string folder_;
  server::GameServer server_;
};

}  // namespace support
