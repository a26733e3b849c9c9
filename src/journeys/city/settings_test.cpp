#include <doctest/doctest.h>

#include <algorithm>

#include "city/config/languages/localization.h"
#include "city/economy/client_settings.h"
#include "core/constants/testing.h"
#include "journeys/player.h"
#include "platform/device/notifications.h"
#include "platform/device/service_script.h"
#include "platform/scenes/application.h"
#include "savedata/document/user_data.h"
#include "savedata/player/settings_local.h"
#include "ui/popups/ui_view_controller.h"

namespace Journeys {
namespace {

TEST_CASE_FIXTURE(Player, "settings: the buttons at the foot lead to the support and the players") {
  const Vestra::PublishedGame published;
  Begins({.ordersUpTo = 1060});
  Taps(Named("Left/Settings"));
  for (const auto& [button, address] : {std::pair("Write to us", "mailto:"), {"Community", "/community"}}) {
    services->script->TakeJournal();
    Taps(button);
    CHECK_MESSAGE(std::ranges::any_of(services->script->TakeJournal(),
                                      [&](const std::string& call) {
                                        return call.starts_with("device.open") && call.contains(address);
                                      }),
                  button);
  }
}

TEST_CASE_FIXTURE(Player, "settings: nothing leads to a page or an account that the game doesn't have") {
  Begins({.ordersUpTo = 1060});
  Taps(Named("Left/Settings"));
  Sees("Language");
  for (const char* gone : {"Write to us", "Community", "Facebook: sign in", "Reminders", "Vibration"})
    CHECK_FALSE(CanSee(gone));
  Looks("garden");
  Taps("Town");
  Taps(Named("SettingsTab"));
  for (const char* gone : {"Help", "Community", "Facebook", "Sign in"}) CHECK_FALSE(CanSee(gone));
  Looks("town");
}

TEST_CASE_FIXTURE(Player, "terms: a game with accounts asks for them first of all, and only once") {
  const char* welcome = "Hello, Mayor!";
  const Beginning unasked{.isNew = true,
                          .city = [](const platform::JsonObject& city) { city.Remove("hasAcceptedTerms"); },
                          .getsCityTutorial = true};
  SUBCASE("with accounts") {
    const Vestra::PublishedGame published;
    Begins(unasked);
    Sees("I accept");
    CHECK_FALSE(CanSee(welcome));
    IsKilled();
    Taps("I accept");
    Sees(welcome);
    Restarts();
  }
  SUBCASE("without") {
    Begins(unasked);
    Sees(welcome);
    Restarts();
  }
  Sees(welcome);
  CHECK_FALSE(CanSee("I accept"));
}

TEST_CASE_FIXTURE(Player, "settings: without a letter nothing hangs below the news") {
  Begins({.ordersUpTo = 1060});
  Taps(Named("AwardMail"));
  Sees("Nothing new today.");
  CHECK_FALSE(CanSee(Named("List/Foot")));
  Looks("news");
}

TEST_CASE_FIXTURE(Player, "settings: music and sounds are one for both games, whichever switches them") {
  const auto inTown = [] {
    return std::pair(Ostrel::TheClientSettings().Music(), Ostrel::TheClientSettings().Sound());
  };
  // An older garden could fall silent without the town.
  Begins({.ordersUpTo = 1060, .save = [](Vestra::UserData& save) { save.Settings->OptionBGM.Set(false); }});
  CHECK(inTown() == std::pair(false, true));
  Taps(Named("Left/Settings"));
  Taps(Named("Music/Switch"));
  Taps(Named("Sounds/Switch"));
  CHECK(inTown() == std::pair(true, false));
  Waits(1);
  IsKilled();
  CHECK(inTown() == std::pair(true, false));

  Taps(Named("LeftPanel/Setting"));
  Taps(Named("Tabs/SettingsTab"));
  Taps(Named("Sounds/Switch"));
  Taps("Garden");
  Sees(Named("Sounds/Switch/On"));
}

TEST_CASE_FIXTURE(Player, "settings: the town sends no reminder that is switched off") {
  Begins({.ordersUpTo = 1060, .energy = 20});
  const auto reminders = [&] {
    platform::Application::Pause(true);
    std::string texts;
    for (const auto& reminder : services->notifications->All()) texts += reminder.text + "\n";
    platform::Application::Pause(false);
    return texts;
  };
  const std::string fullOfEnergy = Ostrel::Localization::Loc("#MOBILE_NOTIF_ENERGY");
  CHECK(reminders().contains(fullOfEnergy));
  Vestra::UIViewController::ShowView("Notification");
  Taps(Named("Energy/Switch"));
  CHECK_FALSE(reminders().contains(fullOfEnergy));
  CHECK_FALSE(reminders().empty());
  Taps(Named("All/Switch"));
  CHECK(reminders().empty());
}

}  // namespace
}  // namespace Journeys
