#pragma once

#include <string>
#include <vector>

#include "ui/award.h"

struct MailData;

std::vector<Award> AwardsOf(const MailData& mail);
// What several mails bring together, each kind of thing once; card boxes one by one.
std::vector<Award> AwardsOf(const std::vector<const MailData*>& mails);
void ChooseBoxOf(const MailData& mail);  // the look of the card box that opens when the mail's gift is taken
// As the server writes it: "#" is a blank, "@" a new line; a line with "~" parts Chinese from English.
std::string MailText(const std::string& text);
