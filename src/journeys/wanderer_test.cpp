#include <cstdlib>

#include "city/economy/disaster_controller.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/inventory.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/buildings/disaster_container.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/feature_windows/inventory/use_item.h"
#include "city/map/map.h"
#include "city/profile/profile_controller.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/in_time_tutorial_controller.h"
#include "city/tutorials/tutorial_controller.h"
#include "journeys/kit/board.h"
#include "journeys/kit/city.h"
#include "journeys/kit/mayor.h"
#include "journeys/kit/reach.h"
#include "journeys/kit/screen.h"
#include "journeys/kit/store.h"
#include "local/stored_object.h"
#include "merge/board/item_registry.h"
#include "merge/board/items/item_content.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/bag/bag_buttons.h"
#include "merge/board_views/items/item_facade.h"
#include "platform/content/content.h"
#include "platform/draw/window.h"
#include "platform/net/reachability.h"
#include "platform/object/random.h"
#include "platform/scenes/application.h"
#include "platform/text/texts.h"
#include "platform/ui/controls/input_field.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/events/quest_local.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/quest_tables.h"

using namespace platform;
using namespace Journeys;

namespace {

int NumberIn(const char* variable, int otherwise) {
  const char* const text = std::getenv(variable);
  return text ? std::atoi(text) : otherwise;
}
std::uint64_t Seed() { return static_cast<std::uint64_t>(NumberIn("WANDERER", 1)); }

// Goods that work on the whole town, or on some buildings of it.
const std::vector<int> helpers = {Ostrel::ItemID::COLLECT_ID, Ostrel::ItemID::COLLECT_COST_ID,
                                  Ostrel::ItemID::ADD_STUFF_ID, Ostrel::ItemID::ADD_STUFF_COST_ID};

// Somebody who understands nothing and touches everything. It fails like a journey, and when nothing that he
// touches leads back to the city. TOUCHES=100000 WANDERER=7 lets another one walk for longer. He prefers what
// he has touched least, and so comes far.
class Wanderer : public Player {
 public:
  void Wanders() {
    const int touches = NumberIn("TOUCHES", 300);
    chance_ = Random(Seed());
    // A lost network, and the change to another save.
    for (const char* error : {"there is no network", "[MainController] LoadUserData", "[Tollwick] Recv Error",
                              "登录邮件数据加载错误", "will quit"})
      IsUsedToError(error);
    INFO("before that he\n  ", Joined(deeds_, "\n  "));
    for (int touch = 1; touch <= touches; ++touch) {
      DoSomething();
      if (touch % touchesBetweenRests != 0 && touch != touches) continue;
      ComesToRest();
      CheckNothingIsLost();
    }
  }

  // It builds the town hall, which the shop does not offer.
  void MissesTheFirstTutorial() { IsUsedToError("the shop does not offer entity 1"); }

 private:
  struct Habit {
    int weight;
    void (Wanderer::*deed)();
  };
  static const std::vector<Habit> habits;
  static constexpr int touchesBetweenRests = 100, touchesBeforeRest = 20, rememberedDeeds = 25;

  int Below(int end) { return static_cast<int>(chance_.Next() * end); }
  float Seconds(float most) { return static_cast<float>(chance_.Next()) * most; }
  // He is often too quick for what still moves.
  void Pauses(float most) {
    if (Below(4) == 0) return;
    constexpr float slowFrame = 0.1f;
    Waits(0.2f);
    for (float left = Seconds(most); left > 0; left -= slowFrame) Hurries(slowFrame);
  }
  Vector2 AnyPixel() { return Window::Size() * Vector2(Seconds(1), Seconds(1)); }
  template <class T>
  const T& AnyOf(const std::vector<T>& list) {
    return list[static_cast<std::size_t>(Below(static_cast<int>(list.size())))];
  }
  template <class T, class Weigh>
  const T& WeighedOf(const std::vector<T>& list, Weigh weigh) {
    double sum = 0;
    for (const T& one : list) sum += weigh(one);
    double draw = chance_.Next() * sum;
    for (const T& one : list) {
      if ((draw -= weigh(one)) < 0) return one;
    }
    return list.back();
  }
  // More likely one that he has touched seldom.
  template <class T, class Name>
  const T& LeastKnownOf(const std::vector<T>& list, Name name) {
    const T& one = WeighedOf(list, [&](const T& each) {
      const int touched = known_[name(each)];
      return 1.0 / (1 + touched * touched);
    });
    ++known_[name(one)];
    return one;
  }

  bool IsInCity() const { return IsWithinReach(Named("ButtonBoardMain")); }
  bool IsOnBoard() const { return IsWithinReach(Named("MoveToLobbyHUDButton")); }

  // The last deeds stand above the first failure.
  void Remembers(std::string deed) {
    deeds_.push_back(std::move(deed));
    if (deeds_.size() > rememberedDeeds) deeds_.erase(deeds_.begin());
  }

  void DoSomething() {
    (this->*WeighedOf(habits, [](const Habit& habit) { return habit.weight; }).deed)();
    ComesBackIfGone();
  }
  void ComesBackIfGone() {
    if (!Application::IsQuitting()) return;
    Remembers("has left the game, and comes back");
    Restarts();
  }

  std::vector<Ref<Selectable>> Controls() const {
    std::vector<Ref<Selectable>> controls;
    for (const auto& control : Scenes::FindAll<Selectable>()) {
      if (PlaceToTouch(control->Object())) controls.push_back(control);
    }
    return controls;
  }

  void TapsControl() {
    const auto controls = Controls();
    if (controls.empty()) return Waits(1);
    const Ref<Selectable> control =
        LeastKnownOf(controls, [](const auto& one) { return one->Object().PathText(); });
    Remembers("taps " + control->Object().PathText());
    const bool takesWords(control->Object().Find<InputField>());
    const Vector2 place = VisibleAreaOf(control->Object())->Center();
    if (Below(6) == 0) {
      TapsTwice(place);
    } else {
      TapsAtOnce(place);
    }
    if (takesWords)
      Types(AnyOf(std::vector<std::string>{"", "Ann", "5", "-1", "Ünï 🙂", std::string(15, 'W')}));
    Pauses(1.5f);
  }
  void TapsAnywhere() {
    const Vector2 place = AnyPixel();
    Remembers(Format("taps {:.0f}, {:.0f}", place.x, place.y));
    TapsAtOnce(place);
    Pauses(1);
  }
  void DragsAnywhere() {
    const Vector2 from = AnyPixel(), to = AnyPixel() * 1.4f - Window::Size() * 0.2f;  // or out of the window
    DragsWithPause(from, to);
  }
  // With something in his hand he may be called away, or change his mind.
  void DragsWithPause(Vector2 from, Vector2 to) {
    Remembers(Format("drags from {:.0f}, {:.0f} to {:.0f}, {:.0f}", from.x, from.y, to.x, to.y));
    Presses(from);
    MovesTo(Lerp(from, to, Seconds(1)), Seconds(0.3f));
    const int draw = Below(12);
    if (draw == 0) GoesBack();
    if (draw == 1) ResizesTheWindow();
    if (draw == 2) ComesBackLater();
    if (draw == 3) TurnsWheel(Below(2) == 0 ? 1.f : -1.f);
    MovesTo(to, Seconds(0.3f));
    LetsGo();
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
    const Ref<SceneObject> button = ButtonPointedAt();
    if (!button && !SeesHole()) return TapsControl();
    const Vector2 place = button ? VisibleAreaOf(*button)->Center() : MiddleOfHole();
    Remembers(Format("follows the hand to {:.0f}, {:.0f}", place.x, place.y));
    TapsAtOnce(place);
    Waits(1);
  }
  void VisitsBuilding() {
    if (!IsInCity()) return TapsControl();
    std::vector<Ref<Ostrel::Entity>> standing;
    for (const auto& entity : Ostrel::OwnCity().EntitiesOnCurLoc()) {
      if (!entity->Stored() && entity->EntityBehaviour && entity->As<Ostrel::BuildingEntity>())
        standing.push_back(*entity);
    }
    if (standing.empty()) return TapsControl();
    const Ref<Ostrel::Entity> entity =
        LeastKnownOf(standing, [](const auto& one) { return std::to_string(one->Id()); });
    LookAt(entity->IsometricData->Position());
    Waits(0.2f);
    if (!entity) return;
    const Vector2 place = Footprint(*entity);
    if (!Rect::Between({}, Window::Size()).Contains(place)) return TapsControl();
    Remembers(Format("touches the building {}", entity->Id()));
    if (Below(5) == 0) {
      Holds(place, 1);
    } else {
      TapsAtOnce(place);
    }
    Pauses(2);
  }
  void MeetsDisaster() {
    using enum Ostrel::DisasterType;
    if (!IsInCity()) return TapsControl();
    const auto disaster =
        Ostrel::TheProfile().DisasterController->GetActiveDisaster(Below(2) == 0 ? fire : flood);
    if (!disaster || disaster->IsActive()) return VisitsBuilding();
    Remembers("sees a building catch fire, or a flood");
    disaster->Activate();
    Pauses(1);
  }
  void CallsHelpers() {
    const int helper = AnyOf(helpers);
    if (!IsInCity() || !Ostrel::TheInventory().HaveItems(helper, 1)) return VisitsBuilding();
    Remembers(Format("uses the item {}", helper));
    Ostrel::UseInventoryItem(helper);
    Pauses(2);
  }
  // Onto another of its kind, if there is one; else he uses it.
  void TouchesItem() {
    if (!IsOnBoard()) return TapsControl();
    std::vector<std::pair<Vestra::ItemType, Vector2>> items;
    for (const auto& item : Vestra::TheBoard().ItemContentManager->ItemContents()) {
      if (item->Cell() && item->ItemLocal->Visibility == Vestra::ItemVisibility::Visible)
        items.emplace_back(item->ItemType(), *At(*item->Cell()).Pixel());
    }
    if (items.empty()) return TapsControl();
    const auto [type, place] = AnyOf(items);
    std::erase_if(items, [&](const auto& other) { return other.first != type || other.second == place; });
    Remembers(Format("{} the item {}", items.empty() ? "uses" : "merges", ToText(type)));
    if (!items.empty()) return Drags(place, AnyOf(items).second, 0.2f);
    for (int taps = 0; taps < 3; ++taps) TapsAtOnce(place);
    Pauses(1);
  }
  // A cell, something in the open bag, or the bag itself.
  Vector2 PlaceOnBoard() {
    const auto bag = PlaceWithinReach(Named("InventoryButton"));
    const auto shelf = Vestra::BoardInventoryPopup::Instance;
    const int draw = Below(10), stored = shelf ? shelf->Content().ChildCount() : 0;
    if (draw == 0 && bag) return *bag;
    if (draw < 4 && stored > 0) return AreaOf(shelf->Content().Child(Below(stored))).Center();
    return *At({Below(Vestra::Define::BoardCol), Below(Vestra::Define::BoardRow)}).Pixel();
  }
  void DragsAcrossBoard() {
    if (!IsOnBoard()) return TapsControl();
    const Vector2 from = PlaceOnBoard(), to = PlaceOnBoard();
    DragsWithPause(from, to);
    WaitsUntil("everything on the board lies in its place", [this] { return !IsOnBoard() || IsTidy(); });
  }
  // Nothing hangs between two cells, nor lies on the board and in the bag.
  static bool IsTidy() {
    return std::ranges::all_of(Vestra::TheBoard().ItemContentManager->ItemContents(), [](const auto& item) {
      const auto cell = item->Cell();
      if (!cell || item->ItemLocal->Stored) return !cell && item->ItemLocal->Stored;
      return Distance(item->Facade()->Object().Position().XY(), *At(*cell).Pixel()) < 1;
    });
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
    const TimeSpan away = SomeTime();
    Remembers(Format("is away for {} minutes", static_cast<int>(away.TotalMinutes())));
    Minimises(away);
  }
  void ChangesTheClock() {
    const TimeSpan jump = Below(4) == 0 ? TimeSpan() - SomeTime() : SomeTime();
    Remembers(Format("sets the clock by {} minutes", static_cast<int>(jump.TotalMinutes())));
    LetsPass(jump);
  }
  TimeSpan SomeTime() {
    if (staysToday_) return {};
    return AnyOf(std::vector{TimeSpan::Minutes(5), TimeSpan::Hours(3), TimeSpan::Days(1), TimeSpan::Days(4)});
  }
  void ResizesTheWindow() {
    const auto [width, height] = AnyOf(std::vector<std::pair<int, int>>{
        {540, 960}, {1920, 1017}, {1366, 700}, {2560, 1080}, {400, 900}, {768, 1024}});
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
    Restarts(SomeTime());
  }
  void IsCutShort() {
    Remembers("kills the game");
    IsKilled(SomeTime());
  }
  void LosesHisCard() {
    Remembers("cannot pay the next time");
    if (Below(2) == 0) return WillCancel(*this);
    WillBeDeclined(*this);
  }

  // Some touches later, all within a moment: what the calendar has ended is shown until the next start.
  void ComesToRest() {
    Restarts();
    staysToday_ = true;
    for (int touch = 0; touch < touchesBeforeRest; ++touch) DoSomething();
    staysToday_ = false;
    ReturnsToCity();
  }

  // By whatever closes things, and by chance where nothing does.
  void ReturnsToCity() {
    for (int tries = 0; tries < 200; ++tries) {
      if (IsInCity()) {
        Waits(8);  // for films that are still shown, and for windows that bring what he has earned
        if (IsInCity()) return;
      }
      std::vector<Ref<Selectable>> ways = Controls();
      std::erase_if(ways, [](const Ref<Selectable>& control) {
        const std::string& name = control->Object().Name();
        return std::ranges::none_of(std::vector{"Close", "Lobby", "Town", "Receive", "Home"},
                                    [&](const char* word) { return name.contains(word); });
      });
      if (tries % 2 == 0 && !ways.empty()) {
        TapsAtOnce(VisibleAreaOf(AnyOf(ways)->Object())->Center());
        Waits(1);
      } else if (tries % 3 == 0) {
        PressesBack();
      } else if (Below(2) == 0) {
        FollowsTheHand();
      } else {
        TapsControl();
      }
      ComesBackIfGone();
    }
    Looks("lost");
    FAIL("nothing leads back to the city", DescribeScreen());
  }

  Random chance_{0};
  std::vector<std::string> deeds_;
  std::map<std::string, int> known_;  // how often he has touched a control or a kind of building
  bool staysToday_ = false;
};

const std::vector<Wanderer::Habit> Wanderer::habits = {
    {600, &Wanderer::TapsControl},   {60, &Wanderer::TapsAnywhere},     {40, &Wanderer::DragsAnywhere},
    {20, &Wanderer::HoldsAnywhere},  {10, &Wanderer::TurnsTheWheel},    {25, &Wanderer::GoesBack},
    {20, &Wanderer::IsPatient},      {60, &Wanderer::FollowsTheHand},   {120, &Wanderer::VisitsBuilding},
    {80, &Wanderer::TouchesItem},    {80, &Wanderer::DragsAcrossBoard}, {4, &Wanderer::ComesBackLater},
    {2, &Wanderer::ChangesTheClock}, {25, &Wanderer::ResizesTheWindow}, {3, &Wanderer::LosesTheNetwork},
    {6, &Wanderer::StartsAgain},     {10, &Wanderer::IsCutShort},       {3, &Wanderer::LosesHisCard},
    {15, &Wanderer::MeetsDisaster},  {15, &Wanderer::CallsHelpers},
};

// --- Who walks through the middle of the game. Each seed makes another one.

Random fate{0};
int Fated(int from, int to) { return from + static_cast<int>(fate.Next() * (to - from + 1)); }

constexpr int smallBuildings[] = {58, 376, 31, 32, 33, 34, 35};  // these fit where a cottage stands
constexpr int largeBuildings[] = {21, 26, 37, 39, 45, 46, 51, 54, 85, 303};
constexpr int cottage = 11, lotusOrder = 36590;
constexpr int goods[] = {101, 102, 103, 104, 111, 112, 113, 121,  122,
                         123, 124, 131, 151, 152, 153, 160, 10686};

void FurnishCity(const JsonObject& city) {
  Mayor::Add(city, largeBuildings[Fated(0, std::size(largeBuildings) - 1)]);
  int next = Fated(0, std::size(smallBuildings) - 1);  // some may stand only once
  for (const JsonValue& standing : city["entities"].AsArray()) {
    const JsonObject house = standing.AsObject();
    if (house.GetInt("entityId", 0) != cottage || Fated(0, 2) == 0) continue;
    house.Set("entityId", smallBuildings[next++ % std::size(smallBuildings)]);
    Vestra::SectionOf(city, "productions").Remove(std::to_string(house.GetNonNullInt("sceneId")));
  }
  for (const int item : goods) {
    if (Fated(0, 2) > 0) Mayor::Give(city, item, Fated(1, 60));
  }
  for (const int helper : helpers) Mayor::Give(city, helper, 20);
  const JsonObject book = Vestra::SectionOf(city, "stickerbook");
  book.Set("locked", Fated(0, 1) == 0);
  const bool mayTravel = Fated(0, 1) == 1;
  for (const int quest : {9300, 9301, 9302, 9320, 9321, 430, 431, 432}) {
    if (mayTravel) Vestra::ListOf(Vestra::SectionOf(city, "quests"), "complete").Add(quest);
  }
}

// What the open orders ask for waits for him, and some of what he could have made.
void FurnishBoard(Vestra::UserData& save) {
  using namespace Vestra;
  if (Fated(0, 1) == 0) save.Quest->Completed.Add(lotusOrder);
  MergeBoardLocal& board = **save.DictBoardLocals.Find(MergeBoardIdent::Main);
  for (const int order : save.Quest->Opened.Get()) {
    const auto row = QuestData::GetData(order);
    if (!row || row->Type != "Main" || Fated(0, 3) == 0) continue;
    for (const auto& [type, count] : DataItem::Parser(row->NeedItem, row->NeedItemCount)) {
      for (int i = 0; i < count; ++i) board.InsertStack(MergeItemLocalFactory::CreateDefault(type));
    }
  }
}

std::vector<std::string_view> SomeTutorials() {
  std::vector<std::string_view> unseen;
  if (Fated(0, 1) == 0) return unseen;
  for (const std::string_view key : Ostrel::InTimeTutorialController::Tutorials) {
    if (Fated(0, 2) == 0) unseen.push_back(key);
  }
  return unseen;
}

// All promotions in their time, or some at once.
std::optional<std::vector<std::string>> SomePromotions() {
  if (Fated(0, 1) == 0) return std::nullopt;
  std::vector<std::string> all, some;
  for (const std::string& file : ContentNames("local/promotions/")) {
    if (!file.ends_with(".json")) continue;
    for (const auto& [name, entry] : JsonObject::Parse(*ReadContent(file))) all.push_back(name);
  }
  while (some.size() < 5)
    some.push_back(all[static_cast<std::size_t>(Fated(0, static_cast<int>(all.size()) - 1))]);
  return some;
}

}  // namespace

TEST_CASE_FIXTURE(Wanderer, "wanderer: a beginner touches whatever can be touched") {
  Begins({.isNew = true});
  MissesTheFirstTutorial();
  Wanders();
}

TEST_CASE_FIXTURE(Wanderer, "wanderer: a newcomer is taken by the hand") {
  Begins({.isNew = true, .getsCityTutorial = true});
  Wanders();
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
  MissesTheFirstTutorial();
  Wanders();
}

TEST_CASE_FIXTURE(Wanderer, "wanderer: somebody in the middle of the game touches whatever can be touched") {
  fate = Random(Seed());
  clock.Set(DateTime(2027, Fated(1, 12), 10, 10, 0, 0));
  Begins({.level = Fated(6, 30),
          .ordersUpTo = 10 * Fated(100, 200),
          .coins = Fated(0, 1) * 50000,
          .diamonds = Fated(0, 1) * 3000,
          .city = FurnishCity,
          .save = FurnishBoard,
          .getsDailyBonus = Fated(0, 1) == 1,
          .getsOffers = Fated(0, 1) == 1,
          .promotions = SomePromotions(),
          .joinsLobbyEvents = Fated(0, 1) == 1,
          .joinsPasses = Fated(0, 1) == 1,
          .unseenTutorials = SomeTutorials(),
          .seed = NumberIn("WANDERER", 1)});
  MissesTheFirstTutorial();
  if (Fated(0, 2) > 0) Restarts(TimeSpan::Days(Fated(1, 60)));
  Wanders();
}
