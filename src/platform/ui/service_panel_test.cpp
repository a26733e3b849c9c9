/*
 * Follows one rewarded advertisement through the panel: its reward is locked at first and free
 * after a wait, and a click on it brings Earned, then Closed, and removes the panel.
 */
#include "platform/ui/service_panel.h"

#include "platform/device/services.h"
#include "platform/loop/world.h"
#include "platform/object/scene.h"
#include "platform/ui/button.h"

namespace platform {

TEST_CASE_FIXTURE(World, "a person answers for the store and for an advertisement") {
  const auto services = New<Services>();
  ServicePanel::AskPerson(*services->script);
  const auto ad = services->ads->Create("unit");
  std::string heard;
  ad->Earned.Add(ad, [&] { heard += "earned;"; });
  ad->Closed.Add(ad, [&] { heard += "closed;"; });
  // Loading gets one frame to finish before the advertisement is shown.
  ad->Load();
  Frame();
  ad->Show();
  Run(0.1f);
  const auto reward = Scenes::FindObject("Choice0");
  REQUIRE(reward);
  CHECK_FALSE(reward->Find<Button>()->IsInteractable());  // the film runs
  Run(3);
  CHECK(reward->Find<Button>()->IsInteractable());
  CHECK(heard.empty());
  reward->Find<Button>()->Click();
  Run(0.1f);
  CHECK(heard == "earned;closed;");
  CHECK_FALSE(Scenes::FindObject("Service panel"));
}

}  // namespace platform
