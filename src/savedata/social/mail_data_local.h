#pragma once

#include <vector>

#include "platform/object/counted.h"
#include "platform/object/enum.h"

namespace Vestra {

// The mails whose rewards were collected: the mailbox leaves them out until they expire.
class MailDataLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<MailDataLocal>);

  struct SimpleMail {
    static void Describe(platform::Description<SimpleMail>);
    int Id = 0;
    std::int64_t ExpiredDateTicks = 0;  // the number of a time; 0: never
  };

  std::vector<SimpleMail> Mid;
  bool FirstMail = false;  // that of the welcome was collected

  void AddMid(int id, std::int64_t expiredDate);
  bool ContainsMid(int id) const;
};

}  // namespace Vestra
