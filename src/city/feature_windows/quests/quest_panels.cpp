/*
 * Fills the details of the current quest. QuestsWindow resets and hides the panels, then switches
 * one on and calls its Reuse, which looks everything up again by id, so a panel can serve one
 * quest after another. QuestPanel redraws on events and loses its handlers in Reset;
 * QuestCooldownPanel instead asks its helper for the state on each update. Buttons act through the
 * quest manager, a payment window or the tutorials, and the panel follows from what these report.
 */
#include "city/feature_windows/quests/quest_panels.h"

#include <algorithm>
#include <cmath>

#include "city/config/languages/localization_component.h"
#include "city/economy/currency_manager.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/buildings/speed_up_helpers.h"
#include "city/feature_windows/paying/confirmation_windows.h"
#include "city/feature_windows/quests/quest_exercise_element.h"
#include "city/feature_windows/quests/quest_mini_elements.h"
#include "city/hud/audio/city_audio_controller.h"
#include "city/hud/icons/icons_manager.h"
#include "city/promotions/promotions_controller.h"
#include "city/quests/global_quest_manager.h"
#include "city/quests/quest_buildings.h"
#include "city/quests/quest_help.h"
#include "city/quests/quest_manager.h"
#include "city/quests/quest_utils.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/base_window.h"
#include "city/windows/widgets/need_resource_element.h"
#include "city/windows/widgets/timer_behaviour.h"
#include "city/windows/window_manager.h"
#include "core/time/time_formatter.h"
#include "core/widgets/city_texts.h"
#include "devtools/debug_controller.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;

namespace {

std::string ClockText(TimeSpan time) {
  return TimeFormatter::RunningTimeToString(time, RunningTimeFormat::HHMMSS, StaticTimeFormat::SHORT);
}

}  // namespace

DESCRIBE(BaseQuestPanel) { BASE(Component); }
DESCRIBE(QuestErrorPanel) { BASE(BaseQuestPanel); }

void BaseQuestPanel::Reuse(int, BaseWindow& window) { parentWindow = window; }

// --- QuestPanel

DESCRIBE(QuestPanel) {
  BASE(BaseQuestPanel);
  FIELDS(ExerciseElements, Title, Description, Personage, Timer, FailedPanel, RestartButton, skipQuestButton,
         skipQuestCost, AwardPanel, awardsLayout, buyAllExerciseButton, buyAllExercisePrice, discountObj,
         discountText);
  OPERATIONS(Restart, BuyFailed, OpenCheckWindow);
}

// Reset goes first, or the handlers for the former quest would stay beside the new ones. The
// description and the quest must be looked up before the Init methods, which read them.
void QuestPanel::Reuse(int questId, BaseWindow& window) {
  Reset();
  BaseQuestPanel::Reuse(questId, window);
  questDescription = TheGlobalQuests().GetQuestDescription(questId);
  quest = TheGlobalQuests().GetQuestFromManager(questId);
  InitQuestAsQuest();
  InitExercises();
  UpdateBuyAllExercise();
  TheQuests().OnQuestRestarted.Add(this, &QuestPanel::OnQuestTurned);
  TheQuests().OnQuestFailed.Add(this, &QuestPanel::OnQuestTurned);
  ThePromotions().OnPromotionStatusChanged.Add(this, &QuestPanel::UpdateBuyAllExercise);  // a sale's price
}

void QuestPanel::Reset() {
  Untie();
  for (const auto& row : ExerciseElements) row->Reset();
  Timer->Clear();
}

// Failing or restarting changes which of the quest and its failed record exist, so the whole panel
// is filled again. Reuse is virtual, so a derived panel refreshes its own fields too.
void QuestPanel::OnQuestTurned(int questId) {
  if (questId == questDescription->Id) Reuse(questId, *parentWindow);
}

void QuestPanel::InitQuestAsQuest() {
  const int id = questDescription->Id;
  const Ptr<FailedQuest> failed = FindOrEmpty(TheQuests().FailedQuests, id);
  Title->SetText(TheGlobalQuests().GetQuestName(id));
  ShowDeadline(*Timer, quest);
  ShowAwards();
  if (FailedPanel) FailedPanel->SetActive(static_cast<bool>(failed));
  // The quest must be running, failed, or a holder that can be activated. Otherwise the title,
  // deadline and awards are already set, but the text and the portrait are left alone.
  if (!quest && !failed && !TheQuests().CanActivateQuestHolder(id))
    return Vestra::Report::Error(Format("quest panel init fail for quest {}", id));

  Description->SetAsLangKey(failed ? QuestUtils::GetExpiredTag(id) : TheGlobalQuests().GetDialogTag(id));
  IconsManager::Instance->SetPersonageIconToImage(*Personage, questDescription->Personage,
                                                  static_cast<bool>(failed));
  // Must follow ShowDeadline, which has hidden the timer label when no quest is running;
  // ShowFailure switches it on again.
  if (failed) ShowFailure(*failed);
}

void QuestPanel::ShowFailure(const FailedQuest& failed) {
  Timer->Object().SetActive(true);
  // There is no timer to run any more, so a zero time is written straight into the label's text.
  Timer->Object().FindBelow<Text>()->SetText(ClockText({}));
  RestartButton->SetActive(questDescription->Restartable);
  skipQuestButton->SetActive(failed.CanSkip());
  // The price is given as a function. It carries its own pointer, because the reference is only
  // good for this call.
  if (failed.CanSkip())
    skipQuestCost->SetAsFunc(
        [lost = Ptr<const FailedQuest>(failed)] { return Localization::LocNumber(lost->GetCost()); });
}

void QuestPanel::ShowAwards() {
  // Not every layout has an award panel. The old awards are removed even when no quest is running,
  // so none remain from the quest before. They must go at once: the loop waits for the child count
  // to fall to zero.
  if (!AwardPanel) return;
  AwardPanel->SetActive(static_cast<bool>(quest));
  while (awardsLayout->ChildCount() > 0) awardsLayout->Child(0).DestroyNow();
  if (!quest) return;
  for (const Ptr<Resource>& award : questDescription->Awards)
    NeedResourceElement::Create(*award, *awardsLayout, ResourceElementType::quest);
}

// The rows are a fixed set, and those beyond the quest's tasks are switched off: with three rows
// and two tasks, the third is hidden. Progress on a task can change the price of skipping the
// rest, hence the handler on each task of a running quest.
void QuestPanel::InitExercises() {
  for (int i = 0; i < std::ssize(ExerciseElements); ++i) {
    const bool isUsed = i < std::ssize(questDescription->Exercises);
    ExerciseElements[i]->Object().SetActive(isUsed);
    if (!isUsed) continue;
    ExerciseElements[i]->Show(*questDescription, i);
    if (quest) quest->Exercises[i]->OnChanged.Add(this, &QuestPanel::UpdateBuyAllExercise);
  }
}

// The offer stands only while there is a discount and the quest is running; otherwise the price
// counts as 0 and hides both button and badge. It is called again on task progress and on
// promotion changes.
void QuestPanel::UpdateBuyAllExercise() {
  if (!buyAllExerciseButton) return;
  const std::optional<float> discount = Quest::Discount();
  const int price = discount && quest ? quest->SkipQuestArgs().SkipTotalCost : 0;
  buyAllExerciseButton->SetActive(price > 0);
  discountObj->SetActive(price > 0);
  if (price <= 0) return;
  // The discount is the share still to be paid, so 0.8 shows as -20%. Rounding matters: as a
  // float, (1 - 0.8) * 100 comes out just under 20, and cutting it off would show 19.
  discountText->SetText(Format("-{}%", std::lround((1 - *discount) * 100)));
  buyAllExercisePrice->SetText(std::to_string(price));
}

void QuestPanel::OpenCheckWindow() {
  CheckPayWindow::Data question(Localization::Loc("#MOBILE_ONE_CLICK_COMPLETE"),
                                Localization::Loc("#MOBILE_WHETHER_ONE_CLICK_COMPLETE"),
                                {this, &QuestPanel::QuestSkip});
  // Ties the question to the next change of the discount, on which the offered price depends.
  question.Ends = Quest::DiscountChanges();
  TheWindows().OpenWindowOnTop(question);
}

// The quest is checked again, since the panel may have been filled anew while the question was
// open.
void QuestPanel::QuestSkip(bool isConfirmed) {
  if (isConfirmed && quest) quest->Skip();
}

// Does not touch the panel itself; OnQuestTurned redraws it when the manager reports the restart.
void QuestPanel::Restart() {
  TheQuests().RestartFailedQuest(questDescription->Id);
  CityAudioController::Instance->PlaySound(AudioClipType::GenericClick);
}

// Looks the failed quest up at the click, so one that is gone by then is not bought, and the cost
// is the one it has now.
void QuestPanel::BuyFailed() {
  if (const Ptr<FailedQuest> failed = FindOrEmpty(TheQuests().FailedQuests, questDescription->Id))
    TheQuests().BuyFailedQuest(questDescription->Id, failed->GetCost());
}

// --- QuestPanelBucks

DESCRIBE(QuestPanelBucks) {
  BASE(QuestPanel);
  FIELDS(regularRndTimedAward);
}

// The base must run first, since it sets questDescription. Only the first cash award counts: 250
// is shown as +250, and without one the text is emptied, so that no former amount remains.
void QuestPanelBucks::Reuse(int questId, BaseWindow& window) {
  QuestPanel::Reuse(questId, window);
  const Resources& awards = questDescription->Awards;
  const auto cash =
      std::ranges::find_if(awards, [](const auto& award) { return award->Type == AwardType::cash; });
  regularRndTimedAward->SetText(cash == awards.end() ? "" : Format("+{}", (*cash)->Count()));
}

// --- QuestCooldownPanel

DESCRIBE(QuestCooldownPanel) {
  BASE(BaseQuestPanel);
  FIELDS(timerPanel, loader, showButton, buildButton, speedUpButton, titleTextField, descrTextField,
         timerTextField, speedUpCostTextField, iconImage);
  OPERATIONS(ShowBuilding, SpeedUp, Build);
}

void QuestCooldownPanel::Reuse(int questId, BaseWindow& window) {
  BaseQuestPanel::Reuse(questId, window);
  const QuestDescription& row = *TheGlobalQuests().GetQuestDescription(questId);
  // The quest must have a building, as the helper is made from it; GetQuestPanelType picks this
  // panel only when there is one.
  questEntity = BuildingOfQuest(row);
  speedUp = New<CooldownSpeedUpHelper>(*questEntity);
  titleTextField->SetText(TheGlobalQuests().GetQuestName(questId));
  IconsManager::Instance->SetItemIconToImage(*iconImage, row.Icon);
  // An empty state differs from all three, so the update right below shows the buttons afresh even
  // if the last quest ended in the same state.
  currentState.reset();
  OnUpdate();
}

// Does nothing after Reset, which drops the helper. The buttons are switched only when the state
// changes, while the time and the cost are rewritten on each update as long as the cooldown is
// active.
void QuestCooldownPanel::OnUpdate() {
  if (!speedUp) return;
  const State state = speedUp->IsPreparing() ? State::Preparing
                      : speedUp->IsActive()  ? State::Active
                                             : State::Complete;
  if (std::exchange(currentState, state) != state) ShowState(state);
  if (state != State::Active) return;
  timerTextField->SetText(ClockText(speedUp->TimeLeft()));
  speedUpCostTextField->SetText(speedUp->IsFree() ? Localization::Loc("#FREE_SPEEDUP")
                                                  : std::to_string(speedUp->Cost()->Count()));
}

// Preparing shows the loader and the show button; Active the timer, the speed-up and the show
// button; Complete the build button alone.
void QuestCooldownPanel::ShowState(State state) {
  loader->SetActive(state == State::Preparing);
  timerPanel->SetActive(state == State::Active);
  speedUpButton->SetActive(state == State::Active);
  showButton->SetActive(state != State::Complete);
  buildButton->SetActive(state == State::Complete);
  descrTextField->SetText(Localization::Loc(state == State::Complete ? "#MOBILE_CONSTRUCTION_FINISHED"
                                                                     : "#MOBILE_CONSTRUCTION_STATUS"));
}

void QuestCooldownPanel::ShowBuilding() { TheTutorials().StartShowBuilding(*questEntity); }

// A successful payment goes straight on to Build, without a second click. Other results leave the
// panel as it is.
void QuestCooldownPanel::SpeedUp() {
  speedUp->TryToSpeedUp(PayConfirmType::WindowMode, {this, [this](PayResult result) {
                                                       if (result == PayResult::Success) Build();
                                                     }});
}

void QuestCooldownPanel::Build() {
  // The handler is added before closing, or it would miss the event. It belongs to the building
  // and captures only that, so it does not depend on this panel while the window goes away.
  parentWindow->OnClosed.Add(questEntity, [building = questEntity] { GoAndBuild(*building); });
  parentWindow->Close();
}

// --- EntityPanel

DESCRIBE(EntityPanel) {
  BASE(BaseQuestPanel);
  FIELDS(Title, Description, CountField, Icon);
  OPERATIONS(OnGotoButtonClick);
}

void EntityPanel::Reuse(int entityId, BaseWindow& window) {
  constexpr int wanted = 5;
  BaseQuestPanel::Reuse(entityId, window);
  id = entityId;
  const std::string nameTag = Localization::GetEntityNameTag(id);
  Title->SetText(Localization::Loc(nameTag) +
                 (DebugController::Instance->DebugUtils ? Format(" ({})", id) : ""));
  // The name goes in as its tag, not as the translated text used for the title.
  Description->SetText(
      Localization::LocEx("#EXERCISE_BUILD_BUILDING", JsonObject{{"count", wanted}, {"object", nameTag}}));
  IconsManager::Instance->SetEntityThumbToImage(*Icon, id);
  const int owned = OwnCity().GetEntityCount(id, false, false);
  // The count is capped, so 7 owned are shown as 5 of 5.
  Utils::SetCounterColorsWithOutline(*CountField, std::min(owned, wanted), wanted, false, false);
}

void EntityPanel::OnGotoButtonClick() { TheTutorials().EntityShow(id, false); }

}  // namespace Ostrel
