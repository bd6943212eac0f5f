#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "server/tokens.h"

namespace server {

// The web addresses beside the game server: the update folder, and the login that turns a device id into a token.
class HttpSide {
 public:
  // Throws std::runtime_error when the port can't be had; 0 = any free one.
  HttpSide(const std::string& address, int port, const std::filesystem::path& updates, int game_port, Tokens& tokens);
  ~HttpSide();

  int port() const;

 private:
  class Impl;
  std::unique_ptr<Impl> impl_;
};

}  // namespace server
