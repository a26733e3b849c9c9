/*
 * Checks that a new account replaces the old one, in memory and on disk, and what each platform's
 * log-in returns. LoginWorld plans the answers of Facebook and Apple in advance, both naming the
 * second of the made-up people.
 */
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
    // Stops the test if the log-in is still waiting, as there would be no result to take.
    REQUIRE(login.IsDone());
    return login.operator co_await().await_resume();
  }

  const Ptr<Services> services = New<Services>();
};

TEST_CASE_FIXTURE(LoginWorld, "at most one platform knows the player") {
  CHECK_FALSE(TheLogins().IsLogin());
  CHECK(TheLogins().CurrentPlarformType() == "");
  TheLogins().SetFacebookId("f");
  CHECK(TheLogins().CurrentPlarformType() == "Facebook");
  TheLogins().SetGoogleId("g");
  CHECK(TheLogins().CurrentPlarformType() == "Google");
  CHECK(TheLogins().CurrentPlatformId() == "g");
  // A second object on the same path shows what has reached the disk, not what the first holds in
  // memory.
  const KeyValueFile stored(SaveFile(Defines::OBSCURED_SAVE_FILE).Path());
  CHECK(stored.GetText("GoogleId") == "g");
  CHECK_FALSE(stored.Has("FaceBookId"));
  TheLogins().SetAppleId("a");
  // The Apple id went to the file alone, and storing it removed Google's.
  CHECK_FALSE(TheLogins().IsLogin());
}

TEST_CASE_FIXTURE(LoginWorld, "who logs in") {
  const PlatformLogin ben = Await(TheLogins().LoginFacebook());
  CHECK(ben.id == People()[1].id);
  CHECK(OwnerOfLogIn(ben.token) == ben.id);
  CHECK(TheLogins().LoginFacebook().IsDone());  // he is known already
  CHECK(Await(TheLogins().LoginGoogle()).id.empty());
}

TEST_CASE_FIXTURE(LoginWorld, "Apple where it is offered") {
  SUBCASE("") { CHECK(Await(TheLogins().LoginApple()).id.empty()); }
  SUBCASE("") {
    // Must be set before LoginPlatformApple is made, since OnMade looks at it just once.
    services->apple->isSupported = true;
    CHECK(Await(TheLogins().LoginApple()).id == People()[1].id);
  }
}

}  // namespace
}  // namespace Vestra
