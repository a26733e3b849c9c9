#include <cstdlib>

#include "city/tutorials/hole.h"
#include "city/tutorials/tutorial_controller.h"
#include "core/geometry/vector2i.h"
#include "journeys/kit/city.h"
#include "journeys/kit/screen.h"
#include "journeys/player.h"
#include "platform/draw/window.h"
#include "platform/input/input.h"
#include "platform/net/reachability.h"
#include "platform/object/random.h"
#include "platform/scenes/application.h"
#include "platform/text/texts.h"
#include "platform/ui/controls/input_field.h"

using namespace platform;
using namespace Journeys;

namespace {

// Somebody who understands nothing and touches everything. It fails like a journey, and when nothing that he
// touches leads back to the city. TOUCHES=100000 WANDERER=7 lets another one walk for longer.
class Wanderer : public Player {
 public:
  void Wanders(std::uint64_t seed, int touches) {
    chance_ = Random(seed);
    // A lost network, two taps on what closes a popup, the change to another save, and the town hall, which
    // the first tutorial builds.
    for (const char* error : {"there is no network", "[Tollwick] Recv Error", "登录邮件数据加载错误",
                              "UI Hide", "will quit", "the shop does not offer entity 1"})
      IsUsedToError(error);
    for (int touch = 0; touch < touches; ++touch) {
      DoSomething();
      if (Application::IsQuitting()) Remembers("starts again"), Restarts();
      if (touch % kTouchesBetweenReturns == 0) ReturnsToCity();
    }
  }

 private:
  struct Habit {
    int weight;
    void (Wanderer::*deed)();
  };
  static const std::vector<Habit> kHabits;
  static constexpr int kTouchesBetweenReturns = 100, kRememberedDeeds = 25;

  int Below(int end) { return static_cast<int>(chance_.Next() * end); }
  float Seconds(float most) { return static_cast<float>(chance_.Next()) * most; }
  Vector2 AnyPixel() { return Window::Size() * Vector2(Seconds(1), Seconds(1)); }
  template <class T>
  const T& AnyOf(const std::vector<T>& list) {
    return list[static_cast<std::size_t>(Below(static_cast<int>(list.size())))];
  }

  // The last deeds stand above the first failure.
  void Remembers(std::string deed) {
    deeds_.push_back(std::move(deed));
    if (deeds_.size() > kRememberedDeeds) deeds_.erase(deeds_.begin());
  }

  void DoSomething() {
    int draw = Below(std::accumulate(kHabits.begin(), kHabits.end(), 0,
                                     [](int sum, const Habit& habit) { return sum + habit.weight; }));
    for (const auto& [weight, deed] : kHabits) {
      if (draw < weight) {
        INFO("before that he\n  ", Joined(deeds_, "\n  "));
        (this->*deed)();
        return;
      }
      draw -= weight;
    }
  }

  std::vector<Ref<Selectable>> Controls() const {
    std::vector<Ref<Selectable>> controls;
    for (const auto& control : Scenes::FindAll<Selectable>()) {
      const std::optional<Rect> area = VisibleAreaOf(control->Object());
      if (area && !EventSystem::InTheWayOf(control->Object(), area->Center())) controls.push_back(control);
    }
    return controls;
  }

  void TapsControl() {
    const auto controls = Controls();
    if (controls.empty()) return Waits(1);
    const Ref<Selectable> control = AnyOf(controls);
    Remembers("taps " + control->Object().PathText());
    const bool takesWords(control->Object().Find<InputField>());
    const int times = Below(6) == 0 ? 2 : 1;
    const Vector2 place = VisibleAreaOf(control->Object())->Center();
    for (int i = 0; i < times; ++i) TapsAtOnce(place);
    if (takesWords)
      Types(AnyOf(std::vector<std::string>{"", "Ann", "5", "-1", "Ünï 🙂", std::string(15, 'W')}));
    Waits(Seconds(1.5f));
  }
  void TapsAnywhere() {
    const Vector2 place = AnyPixel();
    Remembers(Format("taps {:.0f}, {:.0f}", place.x, place.y));
    TapsAtOnce(place);
    Waits(Seconds(1));
  }
  void DragsAnywhere() {
    const Vector2 from = AnyPixel(), to = AnyPixel();
    Remembers(Format("drags from {:.0f}, {:.0f} to {:.0f}, {:.0f}", from.x, from.y, to.x, to.y));
    Drags(from, to, Seconds(0.6f));
  }
  void HoldsAnywhere() {
    const Vector2 place = AnyPixel();
    Remembers(Format("holds {:.0f}, {:.0f}", place.x, place.y));
    Holds(place, 1);
  }
  void TurnsTheWheel() {
    Remembers("turns the wheel");
    TurnsWheel(AnyPixel(), Below(2) == 0 ? 3.f : -3.f);
  }
  static bool SeesHole() {
    const auto tutorials = Ostrel::TutorialController::Instance;
    return tutorials && tutorials->Hole && tutorials->Hole->Object().IsActive();
  }
  void FollowsTheHand() {
    if (!SeesHole()) return TapsControl();
    const Vector2 place = MiddleOfHole();
    Remembers(Format("follows the hand to {:.0f}, {:.0f}", place.x, place.y));
    TapsAtOnce(place);
    Waits(1);
  }
  void GoesBack() {
    Remembers("presses back");
    PressesBack();
  }
  void IsPatient() {
    Remembers("waits");
    Waits(Seconds(5));
  }
  void ComesBackLater() {
    const TimeSpan away = AnyOf(std::vector{TimeSpan::Minutes(5), TimeSpan::Hours(3), TimeSpan::Days(1)});
    Remembers(Format("is away for {} minutes", static_cast<int>(away.TotalMinutes())));
    Minimises(away);
  }
  void ResizesTheWindow() {
    const auto [width, height] = AnyOf(std::vector<std::pair<int, int>>{{540, 960}, {960, 540}, {430, 930}});
    Remembers(Format("resizes the window to {} x {}", width, height));
    Resizes(width, height);
  }
  void LosesTheNetwork() {
    Remembers("loses the network for some seconds");
    SetNetworkReachable(false);
    Waits(Seconds(8));
    SetNetworkReachable(true);
    Waits(1);
  }
  void StartsAgain() {
    Remembers("starts the game again");
    Restarts(TimeSpan::Minutes(Below(600)));
  }

  // By whatever closes things, and by chance where nothing does.
  void ReturnsToCity() {
    INFO("before that he\n  ", Joined(deeds_, "\n  "));
    for (int tries = 0; tries < 200; ++tries) {
      if (CanTapMerge()) return;
      std::vector<Ref<Selectable>> ways = Controls();
      std::erase_if(ways, [](const Ref<Selectable>& control) {
        const std::string& name = control->Object().Name();
        return std::ranges::none_of(std::vector{"Close", "Lobby", "City", "Receive", "Home"},
                                    [&](const char* word) { return name.contains(word); });
      });
      if (tries % 2 == 0 && !ways.empty()) {
        TapsAtOnce(VisibleAreaOf(AnyOf(ways)->Object())->Center());
        Waits(1);
      } else if (tries % 3 == 0) {
        PressesBack();
      } else {
        FollowsTheHand();
      }
      if (Application::IsQuitting()) Restarts();
    }
    Looks("lost");
    FAIL("nothing leads back to the city", DescribeScreen());
  }
  static bool CanTapMerge() {
    const auto buttons = ShownWithName("ButtonBoardMain");
    if (buttons.empty()) return false;
    const std::optional<Rect> area = VisibleAreaOf(*buttons.front());
    return area && !EventSystem::InTheWayOf(*buttons.front(), area->Center());
  }

  Random chance_{0};
  std::vector<std::string> deeds_;
};

const std::vector<Wanderer::Habit> Wanderer::kHabits = {
    {600, &Wanderer::TapsControl},    {200, &Wanderer::TapsAnywhere},  {80, &Wanderer::DragsAnywhere},
    {20, &Wanderer::HoldsAnywhere},   {20, &Wanderer::TurnsTheWheel},  {40, &Wanderer::GoesBack},
    {30, &Wanderer::IsPatient},       {60, &Wanderer::FollowsTheHand}, {5, &Wanderer::ComesBackLater},
    {3, &Wanderer::ResizesTheWindow}, {3, &Wanderer::LosesTheNetwork}, {4, &Wanderer::StartsAgain},
};

int NumberIn(const char* variable, int otherwise) {
  const char* const text = std::getenv(variable);
  return text ? std::atoi(text) : otherwise;
}

}  // namespace

TEST_CASE_FIXTURE(Wanderer, "wanderer: a beginner touches whatever can be touched") {
  Begins({.isNew = true});
  Wanders(static_cast<std::uint64_t>(NumberIn("WANDERER", 1)), NumberIn("TOUCHES", 300));
}

TEST_CASE_FIXTURE(Wanderer, "wanderer: a newcomer is taken by the hand") {
  Begins({.isNew = true, .getsCityTutorial = true});
  Wanders(static_cast<std::uint64_t>(NumberIn("WANDERER", 1)), NumberIn("TOUCHES", 300));
}

TEST_CASE_FIXTURE(Wanderer, "wanderer: a mayor of many years touches whatever can be touched") {
  Begins({.level = 30,
          .ordersUpTo = 1800,
          .coins = 100000,
          .diamonds = 5000,
          .getsDailyBonus = true,
          .getsOffers = true,
          .promotions = std::nullopt,
          .joinsLobbyEvents = true,
          .joinsPasses = true});
  Wanders(static_cast<std::uint64_t>(NumberIn("WANDERER", 1)), NumberIn("TOUCHES", 300));
}
