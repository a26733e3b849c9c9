#include "backend/logins/login_platform_controller.h"

#include "core/constants/environment.h"
#include "platform/device/services.h"
#include "platform/files/key_value_file.h"
#include "platform/loop/world.h"

namespace Vestra {
namespace {

using namespace platform;

struct LoginWorld : World {
  LoginWorld() {
    for (const char* login : {"facebook.login", "apple.login"}) {
      services->script->Plan(login, {ServiceAnswer::Ok, std::string(People()[1].id)});
    }
  }
  PlatformLogin Await(Task<PlatformLogin> login) {
    Run(0.2f);
    REQUIRE(login.IsDone());
    return login.operator co_await().await_resume();
  }
  static LoginPlatformController& Logins() { return *LoginPlatformController::Instance; }

  const Ptr<Services> services = New<Services>();
};

TEST_CASE_FIXTURE(LoginWorld, "at most one platform knows the player") {
  CHECK_FALSE(Logins().IsLogin());
  CHECK(Logins().CurrentPlarformType() == "");
  Logins().SetFacebookId("f");
  CHECK(Logins().CurrentPlarformType() == "Facebook");
  Logins().SetGoogleId("g");
  CHECK(Logins().CurrentPlarformType() == "Google");
  CHECK(Logins().CurrentPlatformId() == "g");
  const KeyValueFile stored(SaveFile(Defines::OBSCURED_SAVE_FILE).Path());
  CHECK(stored.GetText("GoogleId") == "g");
  CHECK_FALSE(stored.Has("FaceBookId"));
  Logins().SetAppleId("a");
  CHECK_FALSE(Logins().IsLogin());
}

TEST_CASE_FIXTURE(LoginWorld, "who logs in") {
  const PlatformLogin ben = Await(Logins().LoginFacebook());
  CHECK(ben.id == People()[1].id);
  CHECK(OwnerOfLogIn(ben.token) == ben.id);
  CHECK(Logins().LoginFacebook().IsDone());  // he is known already
  CHECK(Await(Logins().LoginGoogle()).id.empty());
}

TEST_CASE_FIXTURE(LoginWorld, "Apple where it is offered") {
  SUBCASE("") { CHECK(Await(Logins().LoginApple()).id.empty()); }
  SUBCASE("") {
    services->apple->isSupported = true;
    CHECK(Await(Logins().LoginApple()).id == People()[1].id);
  }
}

}  // namespace
}  // namespace Vestra
