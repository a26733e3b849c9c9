/*
 * Lets a developer shift the merge game's clock and move its story, events, save and garden from a
 * panel. Operations that need a value read it from the one input field, as a number, a key or a
 * pair with a colon, and hand it on to StoryCheats, TestMap or a controller. The clock's shift
 * lives in SceneGame, where both TimeButton_Test and GoToSummer change it, so their shifts add up.
 * PassingUntilSummer is the one that runs over several frames.
 */
#include "core/widgets/bubbleup_notice.h"
#include "devtools/console/arguments.h"
#include "devtools/merge_tools/story_cheats.h"
#include "devtools/merge_tools/test_map.h"
#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/dialogues/full_dialogue_view.h"
#include "lobby/events/lobby_event_controller.h"
#include "merge/guide/guide_controller.h"
#include "merge/shop/piggy_bank/piggy_bank_controller.h"
#include "platform/draw/world/renderer.h"
#include "platform/object/described.h"
#include "platform/scenes/scene.h"
#include "platform/ui/controls/input_field.h"
#include "platform/ui/input/button.h"
#include "savedata/tables/rows/lobby.h"
#include "scene/game_time.h"
#include "scene/scene_game.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/lobby_ui_controller.h"

namespace Vestra {

using namespace platform;

// Shifts the merge game's clock further with each click, or sets it right.
class TimeButton_Test final : public Component {
 public:
  static void Describe(Description<TimeButton_Test>);

 private:
  void OnStart() override { Object().Find<Button>()->OnClick.Add(this, &TimeButton_Test::Shift); }
  // Hours and minutes add up apart, without a carry: with testHours 1 and testMins 30, two clicks
  // give 2 hours and 60 minutes. With isReturn one click sets both to 0 and turns the shift off.
  void Shift() {
    SceneGame& root = *SceneGame::Instance();
    root.test_dateTime_enabled = !isReturn;
    root.test_deltaTimeHour = isReturn ? 0 : root.test_deltaTimeHour + testHours;
    root.test_deltaTimeMinute = isReturn ? 0 : root.test_deltaTimeMinute + testMins;
  }

  bool isReturn = false;
  int testHours = 0, testMins = 0;
};

// The panel from which a developer moves the merge game's story and its events.
class LobbyTestTools final : public Component {
 public:
  static void Describe(Description<LobbyTestTools>);

 private:
  // Asked before quests are passed or rolled back and before the guide is cleared, so that these
  // do nothing while there is no scene or while a quest is being carried out.
  static bool IsFree() { return SceneGame::Exist() && !SceneGame::Instance()->DoingQuest; }
  int TypedId() const { return Ostrel::Arguments::Int(argument->GetText()); }

  // --- The story
  void PassQuest() {
    if (IsFree()) StoryCheats::Test_LoadNextQuest(onlyNewArea->IsOn());
  }
  void RollBackQuest() {
    if (IsFree()) StoryCheats::Test_RollbackQuest(onlyNewArea->IsOn());
  }
  void ClearGuide() {
    if (IsFree() && GuideController::Instance) GuideController::Instance->ForceClearAll();
  }
  void OpenQuest() { StoryCheats::Test_OpenQuestForce(TypedId()); }
  void PassUpToQuest() { StoryCheats::Test_PassAllQuset(TypedId(), true); }
  void PassAreaGroup() { StoryCheats::ForceClearQuestByAreaGroup(argument->GetText()); }
  void ListQuests() { Log("{}", StoryCheats::Test_GetTotalQuest()); }

  // --- Events
  static void AddEventPoints(int points);
  void GetPearls() { AddEventPoints(10'000); }
  void GetPiggyBankPoints();
  void PassQuestsOfSummerShop();
  void GoToSummer();
  void PassQuestsUntilSummer() { PassingUntilSummer().OwnedBy(SceneGame::CancellationToken()); }
  static Task<> PassingUntilSummer();

  // --- The save
  void ForgetFakeFriends() { StoryCheats::Test_SetAllFakeUnFriends(); }
  void ResetEnergyBooster() { StoryCheats::Test_EnergyBoosterPurchaseCnt(); }
  void CountRewardAd() { StoryCheats::Test_AddRewardAdsShownCount(); }
  void RestoreProduct() { StoryCheats::Test_Restore(argument->GetText()); }
  void StackItem() { StoryCheats::Test_StackItem(); }
  void LoadTitleScene() { SceneGame::LoadTitleScene().OwnedBy(Process()); }

  // --- The garden
  static TestMap& Map() { return SceneGame::Instance()->Object().FindOrAdd<TestMap>(); }
  void SwitchGuideLines();
  void WriteArea();
  void FindNewArea();
  void NumberAreas() { Map().Test_SetTestEnum(); }
  void SetOrder();
  void MeasureAngle();
  std::pair<std::string, std::string> TypedPair() const;

  Ref<Toggle> onlyNewArea;
  Ref<InputField> argument;
};

namespace {

// Raises an error that names the missing object, so callers can use the result without a check.
SceneObject& Named(const std::string& name) {
  const Ref<SceneObject> object = Scenes::FindObject(name);
  if (!object) Raise("there is no object {}", name);
  return *object;
}

// The row is dereferenced unchecked: the table has to hold one under the name of Summer_0.
const GDELobbyEventData& Summer() {
  return *GDEDataManager::Get<GDELobbyEventData>(NameOf(LobbyEvent::Summer_0));
}

}  // namespace

DESCRIBE(TimeButton_Test) {
  BASE(Component);
  FIELDS(isReturn, testHours, testMins);
}

DESCRIBE(LobbyTestTools) {
  BASE(Component);
  FIELDS(onlyNewArea, argument);
  OPERATIONS(PassQuest, RollBackQuest, ClearGuide, OpenQuest, PassUpToQuest, PassAreaGroup, ListQuests);
  OPERATIONS(GetPearls, GetPiggyBankPoints, PassQuestsOfSummerShop, GoToSummer, PassQuestsUntilSummer);
  OPERATIONS(ForgetFakeFriends, ResetEnergyBooster, CountRewardAd, RestoreProduct, StackItem, LoadTitleScene,
             SwitchGuideLines, WriteArea, FindNewArea, NumberAreas, SetOrder, MeasureAngle);
}

void LobbyTestTools::AddEventPoints(int points) {
  constexpr int fromQuest = 1000;
  LobbyEventController::Instance->AddCurrentEventPoint(points, fromQuest, {500, 500, 0},
                                                       EventPointEarnedCategory::ETC);
}

void LobbyTestTools::GetPiggyBankPoints() {
  PiggyBankController::Instance->AddAmount(100, PiggyBankController::PointEarnType::ConsumeEnergy);
  PiggyBankController::Instance->SetPoints();
}

// Several rows of the shop may need the same quest, and each pass walks through all that leads to
// it; the set keeps that to once per quest. Rows that need {10, 20} and {20, 30} make three
// passes, not four.
void LobbyTestTools::PassQuestsOfSummerShop() {
  std::set<int> passed;
  for (const GDELobbyEventShopData& row : GDEDataManager::GetAllItems<GDELobbyEventShopData>()) {
    if (row.LobbyEvent != NameOf(LobbyEvent::Summer_0)) continue;
    for (const int id : row.NeedCompleteQuest)
      if (passed.insert(id).second) StoryCheats::Test_PassAllQuset(id, true);
  }
}

// Adds the way that is left to the shift already there: with a shift of 5 hours and a start 48
// hours ahead of the game time it becomes 53. This relies on the game time containing the earlier
// shift, which is why the shift is turned on before the time is read. A start that has gone by
// gives a negative difference and moves the clock back.
void LobbyTestTools::GoToSummer() {
  const DateTime start = Summer().GetPointStartDate();
  SceneGame& root = *SceneGame::Instance();
  root.test_dateTime_enabled = true;
  root.test_deltaTimeHour += (start - AppUtils::GetGameTime()).TotalHours();
  // Read again after the change, so that the log and the toast show the time arrived at.
  const std::string now = ToText(AppUtils::GetGameTime());
  Log("#Time# GameTime: {} (+{}h {}m)", now, root.test_deltaTimeHour, root.test_deltaTimeMinute);
  BubbleupNoticeView::Toast(
      Format("GameTime\n{}(+{}h {}m)", now, root.test_deltaTimeHour, root.test_deltaTimeMinute));
}

// The order matters: first the dialogues are let through, then the quests are completed, then the
// points are added. The rest waits for what this brings onto the screen: a frame for it to appear,
// then until the popups are gone and the lobby is shown, and at the end a full dialogue that is
// still open is hidden.
Task<> LobbyTestTools::PassingUntilSummer() {
  if (!SceneGame::Exist()) co_return;
  TheDialogues().Test_TryTempPass();
  // What leads to each of these quests is completed along with it, so it need not be listed.
  for (const int id : {4000, 2230, 3340, 3350, 3360, 5999}) StoryCheats::Test_PassAllQuset(id, true);
  for (const int id : Summer().StartQuest) StoryCheats::Test_PassAllQuset(id, true);
  AddEventPoints(100'000);
  co_await NextFrame();
  if (!UIViewController::Instance->IsEmpty()) co_await UIViewController::Instance->WaitUntilHideAll(2);
  co_await LobbyUIController::Instance->WaitUntilShow();
  if (FullDialogueView::Instance) FullDialogueView::Instance->Hide();
}

// The steps are worked out anew at each switch, so changed angles or distances take effect by
// switching off and on. A TestMap that Map() has just added starts with its lines off, so the
// first use shows them.
void LobbyTestTools::SwitchGuideLines() {
  Map().SetSortingLayer("WorldCanvas");
  Map().Test_SetBaseValue();
  Map().GizmoOnOff = !Map().GizmoOnOff;
}

// An empty field means the newest area; otherwise the text must equal the area's name exactly.
void LobbyTestTools::WriteArea() {
  if (argument->GetText().empty()) return Map().GetNewAreaDatas_AddCharPos();
  Map().GetSpecificAreaDatas_AddCharPos(argument->GetText());
}

void LobbyTestTools::FindNewArea() {
  // Has to come first: the toast reads SceneGame::newMap, which this call brings up to date.
  SceneGame::SetNewMap();
  BubbleupNoticeView::Toast(SceneGame::newMap);
}

// "Tree:5"
std::pair<std::string, std::string> LobbyTestTools::TypedPair() const {
  // Split at the first colon, with nothing trimmed: "Tree:5" gives "Tree" and "5", "a:b:c" gives
  // "a" and "b:c", and a blank after the colon stays in the second part.
  const std::string& typed = argument->GetText();
  const std::size_t colon = typed.find(':');
  if (colon == std::string::npos) Raise("\"{}\" needs a colon between its two parts", typed);
  return {typed.substr(0, colon), typed.substr(colon + 1)};
}

void LobbyTestTools::SetOrder() {
  const auto [name, order] = TypedPair();
  // A name without an object raises an error, but an object without a sprite is passed over
  // silently.
  if (const auto sprite = Named(name).Find<SpriteRenderer>())
    sprite->SetSortingOrder(Ostrel::Arguments::Int(order));
}

// The angle of the way from the first object to the second against the direction to the right,
// with depth left out: from (1, 1) to (3, 1) the way is (2, 0) and the angle 0°.
void LobbyTestTools::MeasureAngle() {
  const auto [from, to] = TypedPair();
  const Vector3 way = Named(to).Position() - Named(from).Position();
  BubbleupNoticeView::Toast(Format("{}°", SignedAngle(Vector2::Right, {way.x, way.y})));
}

}  // namespace Vestra
