#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "server/tokens.h"

namespace server {

// The web addresses beside the game server: the update folder, and the login that turns a device id into a token.
class HttpSide {
 public:
  // Throws std::runtime_error when the port can't be had; 0 = any free one. Nothing is served whose name begins like
  // the accounts file's: it may stand in the update folder, with its copies beside it.
  HttpSide(const std::string& address, int port, const std::filesystem::path& updates,
           const std::filesystem::path& accounts, int game_port, Tokens& tokens);
  ~HttpSide();

  int port() const;

 private:
  class Impl;
  std::unique_ptr<Impl> impl_;
};

}  // namespace server
