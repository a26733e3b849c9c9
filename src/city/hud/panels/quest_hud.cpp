/*
 * Keeps two pieces of the HUD in step with the global quest manager: a badge that counts quests,
 * and a strip that shows the first exercise of the current main quest. Both subscribe to the
 * manager's events and read its present state afresh, rather than trusting what an event carries.
 * The button's owner has to call Init and Dispose, while the strip subscribes when it wakes and
 * fills itself at its start. Refresh chooses the exercise, from which text and progress are then
 * read; folding changes nothing but the layout.
 */
#include "city/hud/panels/quest_hud.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization.h"
#include "city/config/languages/localization_component.h"
#include "city/config/quests/exercise_description.h"
#include "city/hud/icons/icons_manager.h"
#include "city/map/map.h"
#include "city/net/requests/quest_requests.h"
#include "city/profile/profile_controller.h"
#include "city/quests/exercises/exercise.h"
#include "city/quests/global_quest_manager.h"
#include "city/quests/quest.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(QuestButtonHUD) {
  BASE(Component);
  FIELDS(CountField, QuestProgressIndicator, invitation);
}

bool QuestButtonHUD::Init() {
  GlobalQuestManager& quests = TheGlobalQuests();
  // The ties are kept so that Dispose can end both subscriptions.
  newQuests_ = quests.OnNewQuest.Add(this, [this] { SetQuestsCount(); });
  removedQuests_ = quests.OnRemoveQuest.Add(this, [this] { SetQuestsCount(); });
  if (QuestProgressIndicator) QuestProgressIndicator->SetActive(false);
  return SetQuestsCount();
}

void QuestButtonHUD::Dispose() {
  // The checks let Dispose run on a button that never had its Init.
  if (newQuests_) newQuests_->Cut();
  if (removedQuests_) removedQuests_->Cut();
}

bool QuestButtonHUD::SetQuestsCount() {
  const GlobalQuestManager& quests = TheGlobalQuests();
  const bool isAway = TheMap().IsExpedition();
  // On an expedition the other quests don't count, so the badge may vanish on leaving the city and
  // come back afterwards.
  const int count =
      isAway ? static_cast<int>(quests.GetCurrentExpeditionQuests().size()) : quests.QuestsCount();
  CountField->Object().Parent()->SetActive(count > 0);
  // The number is captured by value: the function doesn't ask the manager again, and a change
  // shows after the next SetQuestsCount.
  CountField->SetAsFunc([count] { return Localization::LocNumber(count); });
  if (invitation) invitation->SetEnabled(count > 0 && !quests.GetCurrentMainQuest());
  // With no quests this is true at home and false on an expedition; with three it is true in both
  // places.
  return !isAway || count > 0;
}

DESCRIBE(MainQuestElementPanel) {
  BASE(Component);
  FIELDS(_icon, _root, _content, _descText, _progressBar, _arrowButton, _expandButton, _arrow, _bgTrams,
         _bg2Trams, _arrowTrams);
  FIELDS(_tweenDuration, _expandSizeDelta, _shrinkSizeDelta, _expandPosY, _shrinkPosY, _expandRotate,
         _shrinkRotate);
}

void MainQuestElementPanel::OnWake() {
  GlobalQuestManager& quests = TheGlobalQuests();
  // A braced list in a loop needs one type for its elements, so an event of another type has to go
  // into a list of its own.
  for (auto* change : {&quests.OnCurrentQuestChanged, &quests.OnCurrentEntityChanged})
    change->Add(this, &MainQuestElementPanel::Refresh);
  for (auto* change : {&quests.OnRegularRndQuestFailed, &quests.OnNewQuest, &quests.OnQuestFinishedEvent,
                       &quests.OnRemoveQuest})
    change->Add(this, &MainQuestElementPanel::Refresh);
  // A new language touches nothing but the text, so icon and progress are left alone. It may come
  // before there is an exercise, which ShowDescription allows for.
  Localization::CurrentLanguage().Subscribe(this, &MainQuestElementPanel::ShowDescription);
  _arrowButton->OnClick.Add(this, &MainQuestElementPanel::Toggle);
  _expandButton->OnClick.Add(this, &MainQuestElementPanel::Toggle);
}

// Goes from the main quest's id to the running quest and its first exercise. Without a main quest,
// a running one or an exercise, the strip is switched off.
void MainQuestElementPanel::Refresh() {
  const GlobalQuestManager& quests = TheGlobalQuests();
  const Ptr<QuestInfo> main = quests.GetCurrentMainQuest();
  const Ptr<Quest> quest = main ? quests.GetQuestFromManager(main->Id) : nullptr;
  _root->SetActive(quest && !quest->Exercises.empty());
  // Below this line the quest exists and has at least one exercise. Leaving here keeps _exercise
  // and its subscription as they were.
  if (!_root->IsSwitchedOn()) return;

  // Refresh also runs at every change of the exercise's count, so the subscription moves only when
  // the exercise is another one. Otherwise the handlers would pile up, or the former exercise
  // would go on calling.
  if (_exercise != quest->Exercises.front()) {
    if (_exercise) _exercise->OnCountVusialChanged.Remove(this, &MainQuestElementPanel::Refresh);
    _exercise = quest->Exercises.front();
    _exercise->OnCountVusialChanged.Add(this, &MainQuestElementPanel::Refresh);
    mainQuestId_ = main->Id;
    IconsManager::Instance->SetIconByExerciseDescription(*_icon, *_exercise->Description);
  }
  ShowDescription();
  ShowProgress();
}

// Coins are saved for something: the building that the quest unlocks.
void MainQuestElementPanel::ShowDescription() {
  if (!_exercise) return;
  const ExerciseDescription& task = *_exercise->Description;
  // Looks for the first entity unlocked by the main quest and names it beside the sum. If none is
  // found, the task's ordinary text below is used.
  if (task.Type == ExerciseType::HaveMoney) {
    for (const auto& [id, kind] : TheDataBase().EntitiesDB) {
      if (kind->UnlockData.Quest != mainQuestId_) continue;
      return _descText->SetText(Localization::LocEx(
          "#EXERCISE_COLLECT_MONEY_2",
          JsonObject{{"count", task.Value}, {"object", Localization::GetEntityNameTag(id)}}));
    }
  }
  _descText->SetText(task.GetDescriptionText());
}

// A count of 3 out of 12 gives 0.25, and a missing count gives 0. A finished exercise or a target
// below 1 gives a full bar, which also avoids a division by zero.
void MainQuestElementPanel::ShowProgress() {
  const int target = _exercise->Need();
  _progressBar->SetValue(
      _exercise->IsFinished() || target < 1 ? 1 : float(_exercise->Count().value_or(0)) / target);
}

void MainQuestElementPanel::Toggle() {
  // Clicks during the animation are dropped, so _isExpand still has the same value when
  // OnCompleted reads it.
  if (folding_.IsActive()) return;
  _isExpand = !_isExpand;
  // Either way the large background has to be visible while it changes size. ShowFolded also turns
  // the content on, so the content must be hidden after this call, not before.
  ShowFolded(false);
  _content->SetActive(false);

  const auto turn = [arrow = _arrow](float angle) { arrow->SetLocalAngle(angle); };
  // All three movements start at 0 and run together. With the defaults of the header, folding
  // takes the height from 131 to 5, the arrow's y to -3 and its angle from 0 to -180 in half a
  // second.
  folding_ =
      Sequence()
          .Insert(0, ResizeTo(*_bgTrams, _isExpand ? _expandSizeDelta : _shrinkSizeDelta, _tweenDuration))
          .Insert(0, MoveAnchoredYTo(*_arrowTrams, _isExpand ? _expandPosY : _shrinkPosY, _tweenDuration))
          .Insert(0, Animate(_arrow, _isExpand ? _shrinkRotate : _expandRotate,
                             _isExpand ? _expandRotate : _shrinkRotate, _tweenDuration, turn))
          .OnCompleted(this, [this] { ShowFolded(!_isExpand); });
}

// Content and large background are shown in one state, the small background and the expand button
// in the other, never a mix of both.
void MainQuestElementPanel::ShowFolded(bool folded) {
  _content->SetActive(!folded);
  _bgTrams->Object().SetActive(!folded);
  _bg2Trams->SetActive(folded);
  _expandButton->Object().SetActive(folded);
}

}  // namespace Ostrel
