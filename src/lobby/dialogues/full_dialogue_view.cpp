#include "lobby/dialogues/full_dialogue_view.h"

#include <algorithm>

#include "core/collections/sequences.h"
#include "core/resources/atlas_config.h"
#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/dialogues/dialogue_parts.h"
#include "merge/guide/guide_hand.h"
#include "merge/quests/quest_controller.h"
#include "platform/loop/frame.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/input/button.h"
#include "savedata/tables/rows/lobby.h"
#include "scene/game_log.h"
#include "scene/scene_game.h"
#include "scene/stage/scene_messages.h"
#include "scene/text_binding.h"
#include "telemetry/analytics/events/session_events.h"
#include "ui/popups/interactable_controller.h"
#include "ui/screens/top_hud_controller.h"
#include "ui/sound/game_sound_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(FullDialogueView) {
  BASE(BasePopup);
  FIELDS(Img_LeftTalker, Img_CenterTalker, Img_RightTalker, Text_Dialogue, Text_QuestDialogue,
         _debugInfoLabel);
  FIELDS(Obj_DefaultView, Obj_SelectableView, Parent_SelectableView, Go_TouchBG, Go_Dialogue, Go_BtnNext);
  FIELDS(_debugPanel, Btn_Skip, _imgBG, _rectTransformLevelClick);
  OPERATIONS(OnClickDialogue);
}

namespace {

constexpr int linesLookedAhead = 9, mostLinesSkipped = 99;

void PlayClick() { GameSoundController::Instance->PlaySfx(SFX::xu_changjiande_dianji); }

DialogueExpressionType ExpressionOf(const GDEDialogueData& row) {
  auto expression = DialogueExpressionType::IDLE;
  if (!FromName(row.Expression, expression))
    AppUtils::Error(Format("{} has no expression \"{}\"", row.Key, row.Expression));
  return expression;
}

bool MaySkip(const DialogueLine& line) {
  return line.size() == 1 && line.front()->CanSkip &&
         !DialogueController::IsTutorial(line.front()->Group, line.front()->Index);
}

}  // namespace

void FullDialogueView::Construct() {
  Instance = *this;
  if (Btn_Skip) {
    Btn_Skip->OnClick.Add(this, [this] {
      if (Active.Get()) OnSkipButtonClicked();
    });
  }
  // It takes no part in the stack, so the base does not listen.
  View->OnShowStart.Add(this, &FullDialogueView::OnStartShow);
  View->OnHideStart.Add(this, &FullDialogueView::OnStartHide);
  _debugPanel->SetActive(false);
}

void FullDialogueView::OnStartShow() {
  BasePopup::OnStartShow();
  if (InteractableController::Instance) InteractableController::Instance->SetInteractableUI(true);
  Go_Dialogue->SetActive(true);
  _startTime = GameTime();
  Publish(UIViewPush{View});
}

void FullDialogueView::OnStartHide() {
  BasePopup::OnStartHide();
  Publish(UIViewPop{View});
  if (InteractableController::Instance) InteractableController::Instance->SetInteractableUI(false);
  Go_Dialogue->SetActive(true);
  datas.clear();
  _setDefaults = false;
  if (!_startTime) return;
  const int seconds = static_cast<int>(GameTime() - *std::exchange(_startTime, {}));
  AnalyticsController::LogEvent_SessionTime("Lobby_Cutscene", seconds);
  AppUtils::Log(Format("Session Time Lobby_Cutscene, {}", seconds));
}

// --- Showing a line

std::array<Ref<DialogueCharacterView>, 3> FullDialogueView::Talkers() const {
  return {Img_LeftTalker, Img_CenterTalker, Img_RightTalker};
}

void FullDialogueView::ResetImages() {
  for (const auto& talker : Talkers()) talker->Reset();
}

void FullDialogueView::ResetView(int selectingGroup) {
  if (!std::exchange(_setDefaults, true)) {
    for (const auto& talker : Talkers()) {
      talker->Object().SetActive(false);
      talker->SetColor(false);
    }
  }
  _forceTutorial = false;
  Go_TouchBG->SetActive(true);
  const DialogueLine line = TheDialogues().GetDatas();
  const Ref<GDEDialogueData> spoken = line.size() == 1 ? line.front() : nullptr;
  if (spoken && spoken->Index == DialogueController::FirstIndex) PlaceListeners(*spoken);
  SetView(line);
  NextGroup = selectingGroup;
  if (spoken && DialogueController::IsTutorial(spoken->Group, spoken->Index)) HoldForTutorial(*spoken);
}

// Who will speak soon is there from the beginning, unless his line says that he comes in with it.
void FullDialogueView::PlaceListeners(const GDEDialogueData& first) {
  std::array<bool, 3> isTaken{};
  std::array<std::string, 3> comesLater;
  for (int ahead = 1; ahead <= linesLookedAhead; ++ahead) {
    const DialogueLine line = DialogueController::GetDiaglogueData(first.Group, first.Index + ahead);
    if (line.empty()) return;
    const GDEDialogueData& row = *line.front();
    const auto place = static_cast<std::size_t>(row.CharacterPos);
    if (row.Actor.empty() || place >= isTaken.size() || isTaken[place] ||
        row.CharacterPos == first.CharacterPos)
      continue;
    if (row.CharacterStartType == 1 && comesLater[place].empty()) comesLater[place] = row.Actor;
    if (row.CharacterStartType == 1 || comesLater[place] == row.Actor) continue;
    isTaken[place] = true;
    Talkers()[place]->Object().SetActive(true);
    Talkers()[place]->SetView(row.Actor, ExpressionOf(row));
  }
}

void FullDialogueView::SetView(DialogueLine rows) {
  using AnalyticsController::FirstProgress;
  NextGroup = 0;
  if (rows.empty()) return AppUtils::Error("DialogueController no dialog data!");
  datas = std::move(rows);
  const GDEDialogueData& first = *datas.front();
  CanSkip = first.CanSkip;
  _dialogueType = datas.size() > 1 ? DialogueType::Selectable : DialogueType::Normal;
  const bool isChoice = _dialogueType == DialogueType::Selectable;
  if (isChoice && first.Group == 100)
    AnalyticsController::ReportProgress(FirstProgress::First_Choice_Started);
  if (isChoice && first.Group == 200)
    AnalyticsController::ReportProgress(FirstProgress::Second_Choice_Started);

  ShowBackground();
  Go_Dialogue->SetActive(true);
  Obj_DefaultView->SetActive(!isChoice);
  Obj_SelectableView->SetActive(isChoice);
  if (Btn_Skip) Btn_Skip->Object().SetActive(CanSkip && !isChoice);
  ShowNextMark(false);
  if (isChoice) return ShowAnswers();
  Speak(first);
}

void FullDialogueView::ShowBackground() {
  constexpr std::string_view picture = "event_BG_baolei";
  const bool shows = !datas.front()->BG.empty() && HasPicture(picture);
  _imgBG->Object().SetActive(shows);
  if (!shows) return;
  _imgBG->SetSprite(AtlasConfig::Instance->GetSceneGameIcon(picture));
  _imgBG->SetNativeSize();
}

void FullDialogueView::ShowAnswers() {
  UIPoolsManager& pool = *SceneGame::Instance()->gamePools;
  for (const auto& answer : std::exchange(dialogoueItems, {})) pool.Despawn(answer->Object());
  for (int index = 0; const auto& row : datas) {
    const auto answer = pool.Spawn<DialogueItemView>("DialogueItemView", true, &*Parent_SelectableView);
    answer->SetView(*row, {this, [this, index] { OnClickSelectable(index); }});
    dialogoueItems.push_back(answer);
    ++index;
  }
}

void FullDialogueView::Speak(const GDEDialogueData& row) {
  PlaceSpeaker(row);
  if (!row.VoiceKey.empty() && AppUtils::CheckI2Key(row.VoiceKey)) {
    GameSoundController::Instance->PlayVoice(AppUtils::I2Format(row.VoiceKey));
  }
  const std::string words = AppUtils::I2Format(row.DescriptionKey);
  _textWriter->StartWriter(*Text_Dialogue, words, TheDialogues().TextSpeed,
                           {this, [this] { ShowNextMark(true); }});
  Text_QuestDialogue->SetText(words);
}

void FullDialogueView::PlaceSpeaker(const GDEDialogueData& row) {
  const bool isNarration = row.Actor.empty();
  for (int place = 0; const auto& talker : Talkers()) {
    const bool speaks = !isNarration && place++ == row.CharacterPos;
    if (isNarration || (!speaks && talker->GetCurrentTarget() == row.Actor))
      talker->Object().SetActive(false);
    talker->SetColor(speaks);
  }
  if (isNarration) return;
  try {
    const Ref<DialogueCharacterView> speaker = Talkers().at(static_cast<std::size_t>(row.CharacterPos));
    speaker->Object().SetActive(true);
    speaker->SetView(row.Actor, ExpressionOf(row));
  } catch (const std::exception&) {
    AppUtils::Error("Dialog lock " + row.Key);
  }
  Publish(DialoguePassed{row.Group, row.Index, true});
}

void FullDialogueView::HoldForTutorial(const GDEDialogueData& row) {
  Go_TouchBG->SetActive(false);
  _forceTutorial = true;
  if (row.Group != DialogueController::LevelUpTutorialGroup) return;
  if (Btn_Skip) Btn_Skip->Object().SetActive(false);
  for (const std::string_view key : {DialogueController::ViewName, DialogueController::HudKey}) {
    TopHudController::Instance->Pop(std::string(key));  // the level button must be seen
  }
  InSeconds(1, this, [this] {
    if (!GuideHandClick::IsShow())
      GuideHandClick::Spawn(_rectTransformLevelClick->Object(), {.id = "GuideStepLevelUp_ClickPoint"});
  });
}

// It asks for a tap, which a line of a tutorial does not take.
void FullDialogueView::ShowNextMark(bool show) {
  if (Go_BtnNext) Go_BtnNext->SetActive(show && !_forceTutorial);
}

bool FullDialogueView::CheckCurrentDialogue(int group, int index) const {
  return datas.size() == 1 && datas.front()->Group == group && datas.front()->Index == index;
}

void FullDialogueView::TryOffContent() { Go_Dialogue->SetActive(false); }

// --- The player

void FullDialogueView::OnClickDialogue() {
  if (!IsShown() || datas.size() != 1 || _forceTutorial) return;
  PlayClick();
  ClickDialogue();
}

void FullDialogueView::ClickDialogue() {
  if (datas.size() != 1) return;
  if (_textWriter->CanSkip) {
    _textWriter->Skip();
    return ShowNextMark(true);
  }
  PassLine();
}

void FullDialogueView::PassLine() {
  if (datas.size() != 1) return;
  _textWriter->Init();
  const GDEDialogueData& row = *datas.front();
  Publish(DialoguePassed{row.Group, row.Index, false});
  if (NextGroup == 0) return TheDialogues().StartNextDialogue(row.Group, row.Index + 1);
  TheDialogues().StartDiaglogue(NextGroup, true).OwnedBy(&TheDialogues());
}

// The answer is spoken like any other line.
void FullDialogueView::OnClickSelectable(int index) {
  GDEDialogueData& answer = *datas.at(static_cast<std::size_t>(index));
  TheDialogues().SetDialogueData(answer);
  ResetView(std::max(answer.SelectingGroup, 0));
}

// To the next line that must be read. The quests of those in between open all the same.
void FullDialogueView::OnSkipButtonClicked() {
  if (!CanSkip || _forceTutorial || datas.empty() ||
      (NextGroup != 0 && _dialogueType == DialogueType::Selectable))
    return;
  const GDEDialogueData& row = *datas.front();
  Publish(DialoguePassed{row.Group, row.Index, false});
  PlayClick();
  const int group = NextGroup != 0 ? NextGroup : row.Group, from = NextGroup != 0 ? 0 : row.Index;
  int stop = 1;
  std::vector<int> quests;
  for (; stop <= mostLinesSkipped; ++stop) {
    const DialogueLine line = DialogueController::GetDiaglogueData(group, from + stop);
    if (!MaySkip(line)) break;
    AddRangeIfNotContained(quests, line.front()->OpenQuest);
  }
  for (const int quest : quests) TheOrders().OpenQuest(quest, false);
  TheDialogues().StartNextDialogue(group, from + stop);
}

}  // namespace Vestra
