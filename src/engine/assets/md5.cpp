#include "engine/assets/md5.h"

#include <fmt/format.h>

#include <array>
#include <bit>
#include <cmath>
#include <cstdint>

namespace engine {

namespace {

using Words = std::array<uint32_t, 4>;

constexpr int kTurns[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};

const std::array<uint32_t, 64>& Sines() {
  static const auto sines = [] {
    std::array<uint32_t, 64> all{};
    for (int i = 0; i < 64; ++i) all[i] = static_cast<uint32_t>(std::floor(std::abs(std::sin(i + 1.0)) * 4294967296.0));
    return all;
  }();
  return sines;
}

void AddBlock(Words& state, const uint8_t* block) {
  uint32_t words[16];
  for (int i = 0; i < 16; ++i)
    words[i] = block[4 * i] | block[4 * i + 1] << 8 | block[4 * i + 2] << 16 | uint32_t{block[4 * i + 3]} << 24;
  auto [a, b, c, d] = state;
  for (int i = 0; i < 64; ++i) {
    const int round = i / 16;
    const uint32_t mix = round == 0   ? (b & c) | (~b & d)
                         : round == 1 ? (d & b) | (~d & c)
                         : round == 2 ? b ^ c ^ d
                                      : c ^ (b | ~d);
    const int word = round == 0 ? i : round == 1 ? 5 * i + 1 : round == 2 ? 3 * i + 5 : 7 * i;
    const uint32_t sum = a + mix + Sines()[i] + words[word % 16];
    a = d;
    d = c;
    c = b;
    b += std::rotl(sum, kTurns[round][i % 4]);
  }
  state = {state[0] + a, state[1] + b, state[2] + c, state[3] + d};
}

}  // namespace

std::string Md5(std::string_view bytes) {
  Words state{0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476};
  const auto* data = reinterpret_cast<const uint8_t*>(bytes.data());
  const size_t whole = bytes.size() / 64 * 64;
  for (size_t at = 0; at < whole; at += 64) AddBlock(state, data + at);

  std::string end(bytes.substr(whole));
  end += '\x80';
  while (end.size() % 64 != 56) end += '\0';
  for (int byte = 0; byte < 8; ++byte) end += static_cast<char>(uint64_t{bytes.size()} * 8 >> (8 * byte));
  for (size_t at = 0; at < end.size(); at += 64) AddBlock(state, reinterpret_cast<const uint8_t*>(end.data()) + at);

  std::string text;
  for (uint32_t word : state)
    for (int byte = 0; byte < 4; ++byte) text += fmt::format("{:02x}", word >> (8 * byte) & 0xff);
  return text;
}

}  // namespace engine
