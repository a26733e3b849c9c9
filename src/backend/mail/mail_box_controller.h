#pragma once

#include "platform/container/container.h"
#include "platform/stream/property.h"
#include "social/mail/mail_box_data.h"

namespace Vestra {

class UserData;

// The player's mails. The list is fetched before the merge game's scene is there, and outlasts it.
class MailBoxController final : public platform::Counted {
 public:
  MailBoxController();  // marks the mails that the player took earlier

  using Mails = std::vector<platform::Ptr<MailBoxData>>;

  static const std::optional<Mails>& MailDatas();  // none before it was fetched
  // How many mails the player can still take; none before that is known.
  static const platform::Property<std::optional<int>>& MailCount();

  static void SetMailList(const GetMailsResponse& recv);
  static void SetMail(platform::Ptr<MailBoxData> mail);  // it has changed
  static void AddUpdateData();                           // the mail that greets new players
  static void Recount();                                 // some may have run out
  static void CleanUp();

 private:
  platform::Need<UserData> _userData;
};

}  // namespace Vestra
