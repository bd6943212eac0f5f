/*
 * Makes random 64-bit numbers, from the kernel or from a seeded generator, and random hex digits.
 */
#include "server/chance.h"

#include <fmt/format.h>
#include <sys/random.h>

#include <stdexcept>

namespace server {
namespace {

void FillSecurely(void* bytes, std::size_t size) {
  // A partly filled buffer counts as failure, too: its other bytes wouldn't be random.
  if (::getrandom(bytes, size, 0) != static_cast<ssize_t>(size)) throw std::runtime_error("no secure random source");
}

}  // namespace

Chance::result_type Chance::operator()() {
  if (seeded_) return (*seeded_)();
  result_type number;
  FillSecurely(&number, sizeof number);
  return number;
}

std::string RandomHex(std::size_t bytes) {
  std::string raw(bytes, '\0');
  FillSecurely(raw.data(), raw.size());
  std::string text;
  // Without the cast a negative char would be written with a minus sign.
  for (char c : raw) text += fmt::format("{:02x}", static_cast<unsigned char>(c));
  return text;
}

}  // namespace server
