#include "backend/mail/mail_box_controller.h"

#include <algorithm>

#include "core/results/singletons.h"
#include "platform/content/terms.h"
#include "savedata/document/user_data.h"
#include "savedata/social/mail_data_local.h"
#include "scene/game_log.h"

namespace Vestra {

using namespace platform;

namespace {

struct MailBox final : Singleton<MailBox> {
  GetMailsResponse answer;  // with the texts of all languages
  std::optional<MailBoxController::Mails> mails;
  Property<std::optional<int>> count;

  void Count() {
    const auto isNew = [](const auto& mail) { return !mail->IsReceived && !mail->HasExpired(); };
    count.Set(mails ? static_cast<int>(std::ranges::count_if(*mails, isNew)) : 0);
  }

  void Translate() {
    FakeMessage welcome;
    welcome.SetUpdateData();
    std::vector<Message> messages = answer.ParseMessageList();
    messages.push_back(welcome);
    for (const auto& mail : mails.value_or(MailBoxController::Mails())) {
      const auto message = std::ranges::find(messages, mail->UniqueID, &Message::umid);
      if (message == messages.end()) continue;
      mail->Title = message->subject;
      mail->Message = message->message;
    }
  }
};

}  // namespace

const std::optional<MailBoxController::Mails>& MailBoxController::MailDatas() {
  return MailBox::Instance->mails;
}
const Property<std::optional<int>>& MailBoxController::MailCount() { return MailBox::Instance->count; }

void MailBoxController::SetMailList(const GetMailsResponse& recv) {
  auto& mails = MailBox::Instance->mails.emplace();
  if (!recv.result()) {
    AppUtils::Error("登录邮件数据加载错误");
    return;
  }
  MailBox::Instance->answer = recv;
  for (const Message& message : recv.ParseMessageList()) mails.push_back(New<MailBoxData>(message));
  MailBox::Instance->Count();
}

MailBoxController::MailBoxController() {
  Terms::LanguageChanged().Add(this, [] { MailBox::Instance->Translate(); });
  if (!MailDatas()) return;
  for (const auto& mail : *MailDatas()) {
    if (_userData->MailDataLocal->ContainsMid(mail->UniqueServerID)) mail->IsReceived = true;
  }
  MailBox::Instance->Count();
}

void MailBoxController::SetMail(Ptr<MailBoxData> mail) {
  if (auto& mails = MailBox::Instance->mails) {
    const auto isSame = [&](const auto& other) { return other->UniqueID == mail->UniqueID; };
    const auto found = std::ranges::find_if(*mails, isSame);
    if (found != mails->end()) *found = mail;
  }
  MailBox::Instance->Count();
}

void MailBoxController::AddUpdateData() {
  FakeMessage message;
  message.SetUpdateData();
  const auto mail = New<MailBoxData>(message);
  mail->DummyType = DummyType::Firstmail;
  auto& mails = MailBox::Instance->mails;
  if (!mails) mails.emplace();
  mails->push_back(mail);
  MailBox::Instance->Count();
}

void MailBoxController::Recount() { MailBox::Instance->Count(); }

void MailBoxController::CleanUp() {
  MailBox::Instance->mails.reset();
  MailBox::Instance->count.Set(std::nullopt);
}

}  // namespace Vestra
