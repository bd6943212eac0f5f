#pragma once

#include <cstdint>
#include <string>
#include <vector>

// Accepts the certificates of one public key and no others.
class AcceptAllCertificatesSignedWithASpecificPublicKey {
 public:
  AcceptAllCertificatesSignedWithASpecificPublicKey();

  std::string PUB_KEY;  // in hexadecimal

  bool ValidateCertificate(const std::vector<uint8_t>& certificateData) const;  // DER
};
