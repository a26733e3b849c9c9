#include "backend/mail/mail_box_controller.h"

#include "platform/content/terms.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/social/mail_data_local.h"
#include "savedata/testing.h"

namespace Vestra {
namespace {

using namespace platform;

GetMailsResponse Mails(std::string_view mails) {
  return FromJson<GetMailsResponse>(Format(R"({{"status":"ok","mails":[{}]}})", mails));
}

TEST_CASE_FIXTURE(World, "mails of the server") {
  const auto messages =
      Mails(R"({"id":5,"amount":3,"product":"1001","payload":[],"ingame_title":{"de":"Hallo"}},
      {"id":6,"duration":60,"product":"x","ingame_title":{"en":"Hello","de":"Hallo"},
       "payload":[{"id":"1000","amount":7},{"id":"Gold_01","amount":1},{"id":"","amount":1}]})")
          .ParseMessageList();
  REQUIRE(messages.size() == 2);
  CHECK(messages[0].subject.empty());
  CHECK(messages[1].subject == "Hello");
  const auto first = New<MailBoxData>(messages[0]), second = New<MailBoxData>(messages[1]);
  CHECK(first->ItemKeyList == std::vector<std::string>{"Diamonds"});
  CHECK(first->ItemCountList == std::vector<std::int64_t>{3});
  CHECK(first->ExpiredDateTicks == 0);
  CHECK(second->ItemKeyList == std::vector<std::string>{"Coins", "Gold_01"});
  CHECK(second->ExpiredDate() == DateTime::Now() + TimeSpan::Minutes(1));
  CHECK(second->MailType == MailType::DetailedItem);
}

TEST_CASE_FIXTURE(SaveWorld, "letters speak the language that he has chosen since they came") {
  const auto container = New<Container>();
  container->Give(*UserProfileSaveController::InitUserData());
  container->Bind<MailBoxController>();
  container->Resolve<MailBoxController>();
  MailBoxController::SetMailList(Mails(R"({"id":5,"ingame_title":{"en":"Hello","de":"Hallo"}})"));
  MailBoxController::AddUpdateData();
  const auto titles = [] {
    const auto& mails = *MailBoxController::MailDatas();
    return std::pair(mails[0]->Title, mails[1]->Title);
  };
  const auto english = titles();
  const Finally back([] { Terms::SetLanguage("English"); });
  Terms::SetLanguage("German");
  CHECK(titles().first == "Hallo");
  CHECK(titles().second != english.second);
  Terms::SetLanguage("English");
  CHECK(titles() == english);
  MailBoxController::CleanUp();
}

TEST_CASE_FIXTURE(SaveWorld, "the badge counts what the player can take, and never again what he has") {
  const auto count = [] { return MailBoxController::MailCount().Get(); };
  const auto container = New<Container>();
  const auto save = UserProfileSaveController::InitUserData();
  container->Give(*save);
  container->Bind<MailBoxController>();
  CHECK_FALSE(count());
  MailBoxController::SetMailList(Mails(R"({"id":5},{"id":6,"duration":60})"));
  CHECK(count() == 2);

  const auto take = [&](const Ptr<MailBoxData>& mail) {
    save->MailDataLocal->AddMid(mail->UniqueServerID, mail->ExpiredDateTicks);
    mail->IsReceived = true;
    MailBoxController::SetMail(mail);
  };
  const auto mails = *MailBoxController::MailDatas();
  take(mails[0]);
  CHECK(count() == 1);
  clock.Move(TimeSpan::Hours(1));  // the other one has run out
  MailBoxController::Recount();
  CHECK(count() == 0);

  MailBoxController::SetMailList(Mails(R"({"id":5},{"id":7})"));  // at the next start
  CHECK(count() == 2);
  container->Resolve<MailBoxController>();
  CHECK(count() == 1);
  MailBoxController::AddUpdateData();
  CHECK(count() == 2);
  CHECK(MailBoxController::MailDatas()->back()->DummyType == DummyType::Firstmail);

  MailBoxController::SetMailList({});
  CHECK(MailBoxController::MailDatas()->empty());
  CHECK(TakeErrors().size() == 1);
  MailBoxController::CleanUp();
  CHECK_FALSE(count());
}

}  // namespace
}  // namespace Vestra
