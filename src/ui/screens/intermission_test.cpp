/*
 * Tests how a person's service questions are answered, from the ad or purchase down to the objects
 * on the screen. Viewer installs the handler in its constructor, and Watches loads and shows one
 * film while rewards counts what was earned.
 */
#include "ui/screens/intermission.h"

#include "platform/device/services.h"
#include "platform/input/input.h"
#include "platform/loop/world.h"
#include "platform/scenes/scene.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Vestra {

using namespace platform;

namespace {

struct Viewer : World {
  Viewer() { AskPerson(*services->script, false); }
  void Watches() {
    const auto film = services->ads->Create("unit");
    film->Earned.Add(services, [this] { ++rewards; });
    film->Load();
    Frame();
    film->Show();
    Run(0.2f);
    // Keeps the ad after Watches returns, as its reward comes later.
    films.push_back(film);
  }

  int rewards = 0;
  const Ptr<Services> services = New<Services>();
  std::vector<Ptr<RewardedAd>> films;
};

}  // namespace

TEST_CASE_FIXTURE(Viewer, "a film is a scene from the town, and pays also when it is cut short") {
  Watches();
  REQUIRE(Scenes::FindObject("Stage"));
  CHECK(rewards == 0);
  // With the 0.2 seconds in Watches this makes 4.4, past the scene's 4 seconds.
  Run(4.2f);
  CHECK(rewards == 1);
  CHECK_FALSE(Scenes::FindObject("Stage"));

  Watches();
  InputQueue::PressBack();
  Run(0.2f);
  // The counter goes on from the first film, so 2 means one more reward for the film that was cut
  // short.
  CHECK(rewards == 2);
  CHECK_FALSE(Scenes::FindObject("Stage"));
}

TEST_CASE_FIXTURE(Viewer, "the shop says that it takes no money") {
  const auto purchase = New<ServiceQuestion>();
  purchase->choices = {{"Buy", {}}, {"Cancel", {ServiceAnswer::Fail, "UserCancelled"}}};
  services->script->Asked(purchase);  // of another service: as it is
  CHECK(Scenes::FindObject("Text")->Find<Text>()->GetText().empty());
  // Closes the first question before the same object is asked again as a purchase.
  Scenes::FindObject("Choice1")->Find<Button>()->Click();
  Run(0.1f);

  purchase->call = "store.buy";
  services->script->Asked(purchase);
  CHECK(Scenes::FindObject("Text")->Find<Text>()->GetText() ==
        "This shop takes no money: all that it sells is a gift.");
}

}  // namespace Vestra
