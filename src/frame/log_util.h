#pragma once

#include <string_view>

// Levelled lines in the engine log; callable from any thread. V and D write nothing.
struct LogUtil {
  static void V(std::string_view) {}
  static void D(std::string_view) {}
  static void I(std::string_view msg);
  static void U(std::string_view msg);
  static void W(std::string_view msg);
  static void E(std::string_view msg);
};
