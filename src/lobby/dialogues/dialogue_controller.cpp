#include "lobby/dialogues/dialogue_controller.h"

#include <algorithm>

#include "core/collections/sequences.h"
#include "lobby/dialogues/dialogue_data_local.h"
#include "lobby/dialogues/full_dialogue_view.h"
#include "merge/quests/quest_controller.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/ui/graphics/graphic.h"
#include "platform/ui/layout/rect_transform.h"
#include "savedata/document/user_data.h"
#include "savedata/tables/rows/lobby.h"
#include "savedata/tables/static_tables.h"
#include "scene/game_log.h"
#include "scene/scene_game.h"
#include "scene/stage/scene_messages.h"
#include "telemetry/analytics/events/session_events.h"
#include "ui/screens/lobby_ui_controller.h"
#include "ui/screens/top_hud_controller.h"

namespace Vestra {

using namespace platform;
using AnalyticsController::FirstProgress;

DESCRIBE(DialogueController) {
  BASE(Component);
  FIELDS(TextSpeed);
  OPERATIONS(Test_TryTempPass);
}

namespace {

constexpr int welcomeEndings[] = {101, 102};
constexpr int onceForEver = -1;         // a cool time
constexpr float secondsToClose = 0.4f;  // for what was on the screen before

void Collect(int group, std::vector<int>& entered, DialogueLine& rows) {
  if (Contains(entered, group)) return;
  entered.push_back(group);
  for (int index = DialogueController::FirstIndex;; ++index) {
    const DialogueLine line = DialogueController::GetDiaglogueData(group, index);
    if (line.empty()) return;
    for (const auto& row : line) {
      rows.push_back(row);
      if (row->SelectingGroup >= 1) Collect(row->SelectingGroup, entered, rows);
    }
  }
}

Task<> MarkAsPlayed(int group, int coolTime) {
  co_await UserData::WaitUntilInstance();
  DialogueDataLocal& played = *TheSave().DialogueData;
  if (coolTime == onceForEver) {
    played.AddCompletedOneTime(group);
  } else if (!played.IsCompletedCoolTime(group, coolTime)) {
    played.AddCompletedCoolTime(group);
  }
}

// A group counts as played from its beginning on.
bool TakeTurn(int group) {
  const DialogueLine first = DialogueController::GetDiaglogueData(group, DialogueController::FirstIndex);
  const int coolTime = first.size() == 1 ? first.front()->CoolTime : 0;
  if (coolTime != onceForEver && coolTime <= 0) return true;
  if (UserData::Instance) {
    const DialogueDataLocal& played = *TheSave().DialogueData;
    if (coolTime == onceForEver ? played.IsCompletedOneTime(group)
                                : played.IsCompletedCoolTime(group, coolTime))
      return false;
  }
  if (group == DialogueController::ChangeableTutorialGroup) return true;  // when the flowers are given
  MarkAsPlayed(group, coolTime).OwnedBy(&SceneGame::CancellationToken());
  return true;
}

Ref<FullDialogueView> ViewIfMade() {
  return UIViewController::CheckView<FullDialogueView>(DialogueController::ViewName);
}

}  // namespace

// --- The table

DialogueLine DialogueController::GetDiaglogueData(int group, int index) {
  const std::string key = Format("Talk_{}_{}", group, index);
  if (const auto spoken = GDEDataManager::Get<GDEDialogueData>(key)) return {spoken};
  DialogueLine answers;
  while (answers.size() < SelectableMax) {
    const auto answer = GDEDataManager::Get<GDEDialogueData>(Format("{}_{}", key, answers.size()));
    if (!answer) break;
    answers.push_back(answer);
  }
  return answers;
}

std::vector<Ref<GDEDialogueData>> DialogueController::GetTotalDiaglues(int group) {
  std::vector<int> entered;
  DialogueLine rows;
  Collect(group, entered, rows);
  return rows;
}

std::vector<int> DialogueController::GetOpenQuests(int group) {
  std::vector<int> quests;
  for (const auto& row : GetTotalDiaglues(group)) AddRangeIfNotContained(quests, row->OpenQuest);
  return quests;
}

bool DialogueController::IsTutorial(int group, int index) {
  static constexpr std::pair<int, int> lines[] = {{LevelUpTutorialGroup, LevelUpTutorialIndex},
                                                  {ChangeableTutorialGroup, ChangeableTutorialIndex},
                                                  {MysteryIslandTutorialGroup, MysteryIslandTutorialIndex},
                                                  {MazeGardenTutorialGroup, MazeGardenTutorialIndex},
                                                  {ReservoirTutorialGroup, ReservoirTutorialIndex}};
  return AppUtils::OpenGuide && Contains(lines, std::pair(group, index));
}

// --- Playing

Task<> DialogueController::StartDiaglogue(int group, bool force) {
  if (!SceneGame::Exist() || SceneGame::Instance()->Test_DialogueOff || GetPassing()) co_return;
  if (!SceneGame::Instance()->Object().IsActive()) {
    SceneGame::Instance()->AddResetEvent(
        {this, [this, group, force] { StartDiaglogue(group, force).OwnedBy(this); }});
    co_return;
  }
  if (group == WelcomeGroup) AnalyticsController::ReportProgress(FirstProgress::First_Cutscene_Started);
  if (!force && !TakeTurn(group)) co_return;

  const auto tied = co_await EndWith(Ptr<Counted>(*this));
  if (const auto view = ViewIfMade(); view && view->GetView().IsHiding()) co_await Seconds(secondsToClose);
  if (isProgress.Get() && !force) {
    if (!Contains(waitingDialogue, group)) waitingDialogue.push_back(group);
    co_return;
  }
  isProgress.Set(true);
  constexpr const char* fortressReward = "EventFortressReward";
  if (const auto popup = UIViewController::CheckView<BasePopup>(fortressReward); popup && popup->IsShown()) {
    co_await UIViewController::Instance->WaitUntilHide(fortressReward);
  }
  StartNextDialogue(group, FirstIndex);
}

void DialogueController::Play(int group) {
  const Ref<DialogueController> dialogues = SceneGame::Instance()->dialogueManager;
  dialogues->StartDiaglogue(group).OwnedBy(dialogues);
}

void DialogueController::StartNextDialogue(int group, int index) {
  currentDialogueDatas = GetDiaglogueData(group, index);
  if (index == FirstIndex && UserData::Instance) TheSave().DialogueData->RemoveSkippedDialogueArea(group);
  if (currentDialogueDatas.empty()) return EndGroup(group);
  ShowLine(group);
}

void DialogueController::ShowLine(int group) {
  UIViewController::Instance->HideAllExcept(ViewName);
  if (group != LevelUpTutorialGroup && TopHudController::Instance->GetCount() == 0) {
    TopHudController::Instance->Push(std::string(HudKey), TopUIType::Empty);
  }
  LobbyUIController::Instance->Push(std::string(HudKey), LobbyBtnType::Default);
  for (const auto& row : currentDialogueDatas) {
    openQuests.insert(openQuests.end(), row->OpenQuest.begin(), row->OpenQuest.end());
  }
  const auto view = UIViewController::GetView<FullDialogueView>(ViewName, false);
  if (view->IsShown()) return view->ResetView(0);
  OpenView().OwnedBy(this);
}

// What was on the screen closes first. Meanwhile no button answers, or its window would lie over the talk.
Task<> DialogueController::OpenView() {
  const Ref<FullDialogueView> view = ViewIfMade();
  const Ref<SceneObject> veil = SceneObject::Make("Veil", &UIViewController::Instance->UI());
  RectTransform::Of(*veil).FillParent();
  veil->Add<TouchBlock>();
  const Finally lift([veil] {
    if (veil) veil->Destroy();
  });
  co_await Seconds(secondsToClose);
  co_await Until([&] { return !view->GetView().IsVisible(); });
  if (!isProgress.Get()) co_return;  // it was broken off meanwhile
  view->Show();
  view->ResetImages();
  view->ResetView(0);
  view->Active.Set(true);
}

// Those that have waited follow on as one conversation, with one end.
void DialogueController::EndGroup(int group) {
  if (!waitingDialogue.empty()) {
    const int next = waitingDialogue.front();
    waitingDialogue.pop_front();
    return StartNextDialogue(next, FirstIndex);
  }
  if (const auto view = ViewIfMade(); view && view->IsShown()) {
    view->Active.Set(false);
    view->SetData({});
    view->Hide();
  }
  FinishDialogue(group);
}

void DialogueController::FinishDialogue() {
  if (TopHudController::Instance) TopHudController::Instance->Pop(std::string(HudKey));
  if (LobbyUIController::Instance) LobbyUIController::Instance->Pop(std::string(HudKey));
}

void DialogueController::FinishDialogue(int group) {
  FinishDialogue();
  Publish(DialogueFinish{group});
  isProgress.Set(false);
  for (const int quest : std::exchange(openQuests, {})) TheOrders().OpenQuest(quest, false);
  if (Contains(welcomeEndings, group))
    AnalyticsController::ReportProgress(FirstProgress::Intro_Cutscene_Ended);
}

void DialogueController::BreakOff() {
  if (!IsProgress()) return;
  DialogueController& dialogues = TheDialogues();
  dialogues.FinishDialogue();
  dialogues.isProgress.Set(false);
}

bool DialogueController::IsProgress() { return SceneGame::Exist() && TheDialogues().isProgress.Get(); }

Task<> DialogueController::WaitUntilFinished() {
  if (IsProgress()) co_await Until([] { return !IsProgress(); });
}

Task<> DialogueController::WaitUntilStoryRests() {
  const auto rests = [] {
    return !SceneGame::Exist() ||
           !(IsProgress() || SceneGame::Instance()->DoingQuest || SceneGame::Instance()->ShowingQuest);
  };
  if (!rests()) co_await Until(rests);
}

void DialogueController::Test_TryTempPass() { PassForAWhile().WhileActive(this); }

Task<> DialogueController::PassForAWhile() {
  passing = true;
  co_await Seconds(5);
  passing = false;
}

DialogueController& TheDialogues() { return *SceneGame::Instance()->dialogueManager; }

}  // namespace Vestra
