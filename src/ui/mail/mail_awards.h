#pragma once

#include <string>
#include <vector>

struct MailData;

// One thing that a mail brings.
struct MailAward {
  std::string picture;
  int number = 0;
};

std::vector<MailAward> AwardsOf(const MailData& mail);
// What several mails bring together, each kind of thing once; card boxes one by one.
std::vector<MailAward> AwardsOf(const std::vector<const MailData*>& mails);
std::string MailText(const std::string& text);  // as the server writes it: "#" is a blank, "@" a new line
