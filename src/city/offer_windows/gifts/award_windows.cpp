/*
 * Drives the windows of promotions that pay out for something already done, plus one that swaps
 * leftover items for cash. The shared base has two halves: Fill connects the listeners and static
 * content, while Refresh rereads the promotion's status and switches between what is still to be
 * done and the claim button. Windows that override either one call the base version first and then
 * add their own parts. A claim goes from the button to the promotion, whose start event leads back
 * into Refresh. The exchange window stands apart from that base and handles its own button.
 */
#include "city/offer_windows/gifts/award_windows.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization_component.h"
#include "city/config/progress/actions_db.h"
#include "city/config/quests/quests_db.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/inventory.h"
#include "city/entities/entity.h"
#include "city/feature_windows/quests/quests_window.h"
#include "city/offer_windows/widgets/offer_contents.h"
#include "city/offer_windows/widgets/offer_widgets.h"
#include "city/offer_windows/widgets/progress_widgets.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/kinds/task_promotions.h"
#include "city/quests/quest_manager.h"
#include "city/social/social_controller.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_parts.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

namespace {

// Once the building's own quest runs, the first of its steps that is not done.
int NextQuestOfBuilding(int entityId, int holderId) {
  // Steps without a quest are passed over. With step quests 11, 12 and 13 and only 11 finished,
  // this gives 12; with all finished, it falls back to the holder. The entity has to be a
  // building, as BuildingData is read unchecked.
  const QuestManager& quests = TheQuests();
  const auto& steps = TheDataBase().GetEntityData(entityId)->BuildingData->BuildSteps;
  if (!quests.IsQuestActive(holderId) || !steps) return holderId;
  for (const BuildingStep& step : *steps) {
    if (step.QuestId && !quests.IsQuestFinished(*step.QuestId)) return *step.QuestId;
  }
  return holderId;
}

}  // namespace

DESCRIBE(AwardPromotionWindow) {
  BASE(PromotionWindow);
  FIELDS(description, promoImagePlaceholder, getButton, InProgressState, CompleteState, awards, progressBar,
         currentCount);
}

void AwardPromotionWindow::Fill() {
  if (awards) awards->Show(*TheDataBase().GetNonNullActionData(promotion->GetCurrentAward()));
  getButton->OnClick().Add(this, [this] { promotion->GetAward(); });
  // Refresh reads GettingAward, so listening here brings up the spinner as soon as a claim starts.
  promotion->OnStartGettingAward.Add(this, &AwardPromotionWindow::Refresh);
}

void AwardPromotionWindow::Refresh() {
  SetShown(*getButton, IsReady());
  getButton->ShowSpinner(promotion->GettingAward);
  if (InProgressState) InProgressState->SetActive(!IsReady());
  if (CompleteState) CompleteState->SetActive(IsReady());
}

// Any text passed needs its field in the template. ComeBackWindow passes just a header and so can
// do without a description.
void AwardPromotionWindow::ShowTexts(const WindowsText& texts) {
  if (!texts.Header.empty()) title->SetAsLangKey(texts.Header);
  if (!texts.Desc.empty()) description->SetAsLangKey(texts.Desc);
}

// For quests 4, 7 and 9 with 4 and 9 finished, the bar stands at 2 of 3 and the text reads 2/3. An
// empty list blanks the text instead of showing 0/0. Callers need a template with both the bar and
// the counter.
void AwardPromotionWindow::ShowQuestProgress(const std::vector<int>& questIds) {
  const auto isDone = [](int id) { return TheQuests().IsQuestFinished(id); };
  const auto done = static_cast<int>(std::ranges::count_if(questIds, isDone));
  progressBar->SetMax(static_cast<int>(questIds.size()));
  progressBar->SetProgress(done);
  currentCount->SetText(questIds.empty() ? "" : Format("{}/{}", done, questIds.size()));
}

// --- Coming back

DESCRIBE(ComeBackWindow) {
  BASE(AwardPromotionWindow);
  FIELDS(ProgressBar);
}

void ComeBackWindow::Refresh() {
  AwardPromotionWindow::Refresh();
  ShowTexts({.Header = IsReady() ? "#COMEBACK_ACTION_2_HEADER" : "#MAIL_HEADER"});
}

void ComeBackWindow::OnUpdate() {
  // Time counts only while the promotion is started; once the award can be taken, the bar is left
  // where it stands.
  if (promotion && promotion->Status() == PromotionStatus::started)
    ProgressBar->SetValue(promotion->As<ComeBackPromotion>().TimeProgress());
}

// --- Connecting

DESCRIBE(ConnectFBWindow) {
  BASE(AwardPromotionWindow);
  FIELDS(FbButton);
  OPERATIONS(OnFbConnectClick);
}

void ConnectFBWindow::Fill() {
  AwardPromotionWindow::Fill();
  // A login can end long after the click, so the window listens for it and ignores other networks.
  TheSocial().AddOnLoggedIn(this, [this](Socials network) {
    if (network == Socials::Facebook) Refresh();
  });
}

void ConnectFBWindow::Refresh() {
  AwardPromotionWindow::Refresh();
  const SocialController& social = TheSocial();
  FbButton->ShowSpinner(social.IsBusy(Socials::Facebook));
  FbButton->SetEnabled(!social.IsBusy(Socials::Facebook) && !social.IsLoggedIn(Socials::Facebook));
  ShowTexts({.Desc = IsReady() ? "#VIRAL_MOBILE_DESC_REWARD" : "#VIRAL_MOBILE_DESC"});
}

void ConnectFBWindow::OnFbConnectClick() {
  // The login is owned by the social controller, not by this window, which may close before it
  // ends. The Refresh right after it lets the button pick up the busy state.
  const Ptr<SocialController> social = TheProfile().SocialController;
  social->LogInAndResolve(Socials::Facebook).OwnedBy(social);
  Refresh();
}

// --- Building

DESCRIBE(BuildEntityPromotionWindow) {
  BASE(AwardPromotionWindow);
  OPERATIONS(Show);
}

void BuildEntityPromotionWindow::Fill() {
  AwardPromotionWindow::Fill();
  const auto& task = promotion->As<BuildEntityPromotion>();
  ShowContent(task.PrefabsPrefix, *promoImagePlaceholder);
  ShowTexts({task.HeaderKey, task.DescKey});
  const std::vector<int> quests = TheDataBase().QuestsDB->GetQuestsByEntityId(task.EntityId);
  ShowQuestProgress(quests);
  // The list is captured by value because the listener outlives this call. Progress is counted
  // just once above, and closing on the first finished quest of the building keeps an old count
  // from staying on screen.
  TheQuests().OnQuestFinished.Add(this, [this, quests](int id) {
    if (std::ranges::count(quests, id) > 0) Close();
  });
}

void BuildEntityPromotionWindow::Show() {
  // There are three ways on: a site in preparation is pointed out, a missing site or quest leads
  // to the shop, and otherwise the quest window opens. Only that last way closes this window from
  // here.
  const int entityId = promotion->As<BuildEntityPromotion>().EntityId;
  const Ptr<Entity> site = OwnCity().GetEntityByEntityId(entityId);
  if (site && site->IsIn(EntityStateType::Preparing)) return TheTutorials().StartShowBuilding(entityId);

  // Without a site there is no quest yet: the way leads through the shop.
  const auto holderId = TheDataBase().QuestsDB->GetQuestHolderIdByEntityId(entityId);
  if (!site || !holderId) return TheTutorials().EntityShow(entityId);
  QuestsWindow::OpenWindow(NextQuestOfBuilding(entityId, *holderId));
  Close();
}

// --- Exchanging

DESCRIBE(ItemExchangePromotionWindow) {
  BASE(PromotionWindow);
  FIELDS(description, leftovers, count, showButton);
  OPERATIONS(OnClickShow);
}

void ItemExchangePromotionWindow::Fill() {
  const auto& exchange = promotion->As<ItemExchangePromotion>();
  if (!exchange.DescriptionKey.empty()) description->SetAsLangKey(exchange.DescriptionKey);
  Resources held;
  for (const int id : exchange.Items) {
    // Items he has none of are left out, so holding 3 and 0 pieces of two items shows a single
    // entry.
    if (const int pieces = TheInventory().GetItemCount(id)) held.push_back(New<ItemResource>(id, pieces));
  }
  leftovers->Show(held);
  count->SetText(Format("×{}", exchange.TotalCash()));
}

void ItemExchangePromotionWindow::OnClickShow() {
  // The spinner is never taken off here, since the window closes when the exchange reports back.
  showButton->ShowSpinner(true);
  promotion->As<ItemExchangePromotion>().ExChange({this, [this] { Close(); }});
}

}  // namespace Ostrel
