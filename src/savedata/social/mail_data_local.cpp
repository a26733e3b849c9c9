/*
 * Remembers collected mails by id and clears out the expired ones whenever a new one is added.
 */
#include "savedata/social/mail_data_local.h"

#include <algorithm>

#include "core/collections/sequences.h"
#include "platform/object/described.h"
#include "scene/game_time.h"

namespace Vestra {

using namespace platform;

DESCRIBE(MailDataLocal) { FIELDS(Mid, FirstMail); }
DESCRIBE(MailDataLocal::SimpleMail) { FIELDS(Id, ExpiredDateTicks); }

// A known id changes nothing, not even its expiry. The sweep follows the insertion, so a mail that
// has already expired is gone again on return.
void MailDataLocal::AddMid(int id, std::int64_t expiredDate) {
  if (ContainsMid(id)) return;
  Mid.push_back({id, expiredDate});
  const DateTime now = AppUtils::GetGameTime();
  std::erase_if(Mid, [now](const SimpleMail& mail) {
    return mail.ExpiredDateTicks != 0 && DateTime::FromNumber(mail.ExpiredDateTicks) < now;
  });
}

bool MailDataLocal::ContainsMid(int id) const { return Contains(Mid, id, &SimpleMail::Id); }

}  // namespace Vestra
