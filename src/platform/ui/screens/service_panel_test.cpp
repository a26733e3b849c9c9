/*
 * Tests the panel and the notices in a World that runs frames. Viewer has an advertisement ask its
 * question before each of its tests begins, and collects the events in one string, so that their
 * order is checked too. Objects are found by the names that the panel gives them, such as
 * "Choice0".
 */
#include "platform/ui/screens/service_panel.h"

#include "platform/device/services.h"
#include "platform/input/input.h"
#include "platform/loop/world.h"
#include "platform/scenes/scene.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace platform {

// Somebody before an advertisement that has just begun.
struct Viewer : World {
  // The order counts: the panel must be tied to the script before the advertisement asks, and
  // loading gets a frame before Show.
  Viewer() {
    ServicePanel::AskPerson(*services->script);
    ad->Earned.Add(ad, [this] { heard += "earned;"; });
    ad->Closed.Add(ad, [this] { heard += "closed;"; });
    ad->Load();
    Frame();
    ad->Show();
    Run(0.1f);
  }

  const Ptr<Services> services = New<Services>();
  // Made from services, which therefore has to be declared first.
  const Ptr<RewardedAd> ad = services->ads->Create("unit");
  std::string heard;
};

TEST_CASE_FIXTURE(Viewer, "a person answers for the store and for an advertisement") {
  const auto reward = Scenes::FindObject("Choice0");
  REQUIRE(reward);
  CHECK_FALSE(reward->Find<Button>()->IsInteractable());  // the film runs
  CHECK(Scenes::FindObject("Choice1"));
  CHECK_FALSE(Scenes::FindObject("Choice2"));  // only developers let it fail
  Run(3);
  CHECK(reward->Find<Button>()->IsInteractable());
  CHECK(heard.empty());
  reward->Find<Button>()->Click();
  Run(0.1f);
  CHECK(heard == "earned;closed;");
  CHECK_FALSE(Scenes::FindObject("Service panel"));
}

TEST_CASE_FIXTURE(Viewer, "the back key refuses, and whoever lies behind the panel learns nothing of it") {
  int behind = 0;
  Input::OnBack().Add(services, [&behind] { ++behind; });
  REQUIRE(Scenes::FindObject("Service panel"));
  InputQueue::PressBack();
  Run(0.1f);
  CHECK(heard == "closed;");
  CHECK_FALSE(Scenes::FindObject("Service panel"));
  CHECK(behind == 0);
  // With the panel gone the same key reaches the listener, so the panel has given it back.
  InputQueue::PressBack();
  Run(0.1f);
  CHECK(behind == 1);
}

TEST_CASE_FIXTURE(World, "a notice of the device is seen for a moment") {
  const auto services = New<Services>();
  ShowToasts(*services->device);
  services->device->ShowToast("Copied");
  // Comes while the first notice is still up and must take its place.
  services->device->ShowToast("The storage is full");
  Run(0.1f);
  REQUIRE(Scenes::FindObject("Toast"));
  CHECK(Scenes::FindObject("Toast")->FindChild("Strip/Text")->Find<Text>()->GetText() ==
        "The storage is full");
  Run(3);
  CHECK_FALSE(Scenes::FindObject("Toast"));
}

}  // namespace platform
