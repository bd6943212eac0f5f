/*
 * Compares the public key inside a DER certificate with a configured one. ValidateCertificate
 * hands the bytes to PublicKey, which walks the nested elements with TakeElement up to the key and
 * writes it as hexadecimal text. Malformed input throws std::invalid_argument on the way, which
 * ends as a plain refusal.
 */
#include "spare/accept_all_certificates_signed_with_a_specific_public_key.h"

#include <fmt/format.h>

#include <algorithm>
#include <span>
#include <stdexcept>

#include "spare/spare_setting.h"

namespace {

using Bytes = std::span<const uint8_t>;

// Takes the element at the start of `bytes` (tag, length, content) off them and returns its content.
Bytes TakeElement(Bytes& bytes, int tag = -1) {
  const auto need = [&](size_t size) {
    if (bytes.size() < size) throw std::invalid_argument("the certificate ends too early");
  };
  need(2);
  if (tag >= 0 && bytes[0] != tag) throw std::invalid_argument("the certificate has another form");
  size_t length = bytes[1], head = 2;
  // Above 0x80 the low bits tell how many length bytes follow. For 82 01 2c, digits is 2, head
  // becomes 4 and length is 0x012c = 300.
  if (length > 0x80) {
    const size_t digits = length - 0x80;
    if (digits > 4) throw std::invalid_argument("the certificate has another form");
    need(head += digits);
    length = 0;
    for (size_t i = 2; i < head; ++i) length = length << 8 | bytes[i];
  }
  need(head + length);
  const Bytes content = bytes.subspan(head, length);
  bytes = bytes.subspan(head + length);
  return content;
}

std::string PublicKey(Bytes certificate) {
  constexpr int kSequence = 0x30, kBits = 0x03, kVersion = 0xa0;
  Bytes signed_part = TakeElement(certificate, kSequence);
  Bytes fields = TakeElement(signed_part, kSequence);
  // The version is optional in a certificate, so it is skipped only if its tag is there; otherwise
  // the count of five would be off by one.
  if (!fields.empty() && fields[0] == kVersion) TakeElement(fields);
  constexpr int kBeforeKey = 5;  // serial number, algorithm, issuer, validity, subject
  for (int i = 0; i < kBeforeKey; ++i) TakeElement(fields);
  Bytes key = TakeElement(fields, kSequence);
  TakeElement(key, kSequence);  // its algorithm
  const Bytes bits = TakeElement(key, kBits);
  std::string text;
  // The first content byte of a bit string counts its unused bits and is not part of the key.
  for (uint8_t byte : bits.subspan(std::min<size_t>(1, bits.size()))) text += fmt::format("{:02x}", byte);
  return text;
}

}  // namespace

AcceptAllCertificatesSignedWithASpecificPublicKey::AcceptAllCertificatesSignedWithASpecificPublicKey()
    : PUB_KEY(SpareSetting("PUB_KEY")) {}

bool AcceptAllCertificatesSignedWithASpecificPublicKey::ValidateCertificate(
    const std::vector<uint8_t>& certificateData) const {
  std::string wanted = PUB_KEY;
  // PublicKey writes lowercase digits, so the setting may use either case.
  std::ranges::transform(wanted, wanted.begin(), [](unsigned char c) { return std::tolower(c); });
  try {
    return PublicKey(certificateData) == wanted;
  } catch (const std::invalid_argument&) {
    return false;
  }
}
