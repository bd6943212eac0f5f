/*
 * Computes the MD5 digest with OpenSSL and returns it as 32 lower-case hex digits, the form that
 * bundle files store and compare.
 */
#include "engine/assets/md5.h"

#include <fmt/format.h>
#include <openssl/evp.h>

#include <stdexcept>

namespace engine {

std::string Md5(std::string_view bytes) {
  unsigned char digest[16];
  if (!EVP_Digest(bytes.data(), bytes.size(), digest, nullptr, EVP_md5(), nullptr))
    throw std::runtime_error("MD5 can't be had");
  std::string text;
  for (unsigned char byte : digest) text += fmt::format("{:02x}", byte);
  return text;
}

}  // namespace engine
