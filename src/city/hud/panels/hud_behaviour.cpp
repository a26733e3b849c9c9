/*
 * Fills the HUD with the player's level, balances, avatar and promotions and keeps them current
 * through events. Init draws everything once and then subscribes, with InitActions taking the
 * events of levels, quests, promotions and windows; the same Update methods serve both the first
 * drawing and later changes. Quest bubbles pass through ShowQuestTooltip, and ClearTooltips
 * removes bubbles when a window starts opening or the HUD leaves its full state. The button
 * handlers mostly queue or open windows, and GoBack loads the home location. ExpeditionHUD adds
 * two handlers on top of this.
 */
#include "city/hud/panels/hud_behaviour.h"

#include "city/config/languages/localization.h"
#include "city/config/languages/localization_component.h"
#include "city/config/progress/levels_db.h"
#include "city/economy/client_vars.h"
#include "city/economy/level.h"
#include "city/feature_windows/locations/map_window.h"
#include "city/feature_windows/quests/quests_window.h"
#include "city/feature_windows/stickerbook/stickerbook_window.h"
#include "city/hud/panels/energy_widget.h"
#include "city/hud/panels/hud_buttons.h"
#include "city/hud/panels/quest_hud.h"
#include "city/hud/sprites/loadable_sprite.h"
#include "city/hud/ways_out.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/offer_windows/bank/bank_sale_windows.h"
#include "city/offer_windows/bank/bank_window.h"
#include "city/offer_windows/bank_type.h"
#include "city/profile/friend_profile_controller.h"
#include "city/profile/locations/location_locks.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/bank_sales/bank_sale_promotions.h"
#include "city/promotions/hud/promotion_column.h"
#include "city/promotions/promotions_controller.h"
#include "city/quests/events/progress_buttons.h"
#include "city/quests/global_quest_manager.h"
#include "city/social/leaderboards/leaderboard_views.h"
#include "city/social/windows/social_window.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/base_window.h"
#include "city/windows/loading/loader_manager.h"
#include "city/windows/tooltips/tooltip_message.h"
#include "city/windows/widgets/avatar_behaviour.h"
#include "city/windows/widgets/changing_counter.h"
#include "city/windows/widgets/progress_bar.h"
#include "city/windows/window_manager.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(HudBehaviour) {
  BASE(HudBase);
  FIELDS(EnergyWidget, ExpeditionEnergyWidget, CashIcon, MoneyIcon, MaterialIcon, LevelStarIcon, MoneyField,
         MaterialField, CashField);
  FIELDS(LevelField, XPProgressBar, avatar, InventoryButton, avatarButton, QuestButton,
         QuesTooltipMessageController);
  FIELDS(BigMapButton, bigMapButtonExclamationMark, DailyButton, DailyPromo, expeditionButtonLayout);
  OPERATIONS(OpenEnergyWindow, OpenMap, OpenEntityNotic, OpenInventory, OpenShop, OpenCityInfoWindow);
  OPERATIONS(OpenBank, OpenCoinsBank, OpenCashBank, OpenResourcesBank, OpenNoviceSpecialBank);
  OPERATIONS(OnQuestWindowOpen, CloseQuestWindow, OnMainMissionGameOpen, LeaveFriendCity);
}

// The base comes first, as it sets the starting state. Everything subscribed through UntilClose
// here is cut by HudBase::OnClose.
void HudBehaviour::Init() {
  HudBase::Init();
  ProfileController& profile = TheProfile();
  UpdateAvatar();
  // The button is searched for among inactive objects too, so it is found even if its part of the
  // HUD is switched off at this moment.
  StickerbookButton = Object().FindBelow<Ostrel::StickerbookButton>(Inactive::Include);
  CashField->Init(AwardType::cash);
  MoneyField->Init(AwardType::money);
  MaterialField->Init(AwardType::material);
  EnergyWidget->InitEnergy(false);
  // The result of the button's own Init decides whether it is seen at first; on an expedition
  // UpdateExpeditionQuestButton may change that later.
  QuestButton->Object().SetActive(QuestButton->Init());
  for (const auto& button : Object().FindAllBelow<AdditionalPromotionButton>(Inactive::Include))
    button->Init();
  // This one call also draws the experience bar and the daily promotion.
  UpdateLevel();
  InitActions();
  Object().FindChild(PROMOTIONS_LAYOUT)->Find<PromotionColumn>()->Init();
  LeaderboardButton::FillColumn(*Object().FindChild(PROMOTIONS_LAYOUT));
  // The mark is restored from the saved variable; a player without one starts with no mark.
  ShowBigMapButtonExclamationMark(profile.ClientVars->GetVar<bool>(MAP_WINDOW_BUTTON_EXCLAMATION_VAR, false));

  // A place that becomes open to visits raises the mark, and it stays until the map button is
  // clicked.
  UntilClose(
      profile.LocationsController->OnLocationStateChanged.Add(this, [this](LocationLockModel& location) {
        if (location.State() == LocationState::CanBeVisited) SaveBigMapButtonExclamationMark(true);
      }));
  UntilClose(BigMapButton->OnClick.Add(this, [this] {
    // Saving is skipped when no mark is shown, so ordinary clicks do not write the variable.
    if (bigMapButtonExclamationMark->IsSwitchedOn()) SaveBigMapButtonExclamationMark(false);
  }));
  UntilClose(profile.OnAvatarChanged.Add(this, &HudBehaviour::UpdateAvatar));
  UntilClose(TheWindows().OnLastWindowClosed.Add(
      this, [] { TheTutorials().StartMainQuestTutorialIfNotFinished(); }));
  InitExpeditionButton();
}

// Init calls this virtual method after the first drawing, so an override can rely on the fields
// being filled, and should call this version to keep the updates below.
void HudBehaviour::InitActions() {
  Level& level = *TheProfile().Level;
  GlobalQuestManager& quests = TheGlobalQuests();
  UntilClose(level.OnLevelChanged.Add(this, &HudBehaviour::UpdateLevel));
  UntilClose(level.OnExperienceChanged.Add(this, &HudBehaviour::UpdateExperience));
  // The button is brought up to date before the bubble, since the new quest may be the one that
  // makes it appear on an expedition.
  UntilClose(quests.OnNewQuest.Add(this, [this](int id) {
    UpdateExpeditionQuestButton();
    ShowQuestTooltip(id, "#NEW_QUEST");
  }));
  UntilClose(quests.OnQuestProgress.Add(this, [this](int id) { ShowQuestTooltip(id, "#PROGRESS_TOOLTIP"); }));
  UntilClose(quests.OnQuestFinishedEvent.Add(this, &HudBehaviour::UpdateExpeditionQuestButton));
  UntilClose(ThePromotions().OnPromotionStatusChanged.Add(this, &HudBehaviour::UpdateDailyPromotion));
  // Any window that starts to open clears the active bubbles. The quests and social windows also
  // clear everything in the controller whose bubbles lead to them.
  UntilClose(TheWindows().OnWindowOpeningStart.Add(this, [this](BaseWindow& window) {
    ClearTooltips();
    if (IsQuestsWindow(window)) QuesTooltipMessageController->ClearAll();
    if (dynamic_cast<const SocialWindow*>(&window)) mailTooltipMessageController->ClearAll();
  }));
}

void HudBehaviour::OnClose() {
  // OnClose can run more than once, and also on destruction, so the reference is tested first.
  if (QuestButton) QuestButton->Dispose();
  HudBase::OnClose();
}

void HudBehaviour::OnStateChange(Ostrel::HudState newHudState) {
  XPProgressBar->Object().SetActive(newHudState != HudState::OnlyTopNoExp);
  // Leaving the full state takes the bubbles away as well; returning to Show does not bring them
  // back.
  if (newHudState != HudState::Show) ClearTooltips();
  HudBase::OnStateChange(newHudState);
}

// --- What it shows

void HudBehaviour::UpdateAvatar() {
  if (avatar) avatar->SetAvatar(TheProfile().Avatar());
}

void HudBehaviour::UpdateLevel() {
  // The level is copied into the function, so the field keeps giving this number until UpdateLevel
  // runs again on OnLevelChanged.
  LevelField->SetAsFunc([level = TheProfile().Level->Value.Get()] { return Localization::LocNumber(level); });
  UpdateExperience();
  UpdateDailyPromotion();
}

void HudBehaviour::UpdateExperience() {
  const Level& level = *TheProfile().Level;
  // With 30 points of 120 the bar stands at 0.25; the cast comes before the division to keep the
  // fraction. When ExpToNextLevel is 0 the bar is full and the level's total is not read.
  XPProgressBar->SetProgress(
      level.ExpToNextLevel() ? float(level.Exp.Get()) / *level.CurrentLevelData()->TotalExpToNextLevel : 1);
}

// The button needs a sale with offers and a bank open to the player. The promo mark needs a sale
// not yet clicked, so with no sales it is off.
void HudBehaviour::UpdateDailyPromotion() {
  const auto sales = DailyCashSalePromotion::WithOffers();
  DailyButton->SetActive(!sales.empty() && BankWindow::IsOpenToPlayer());
  DailyPromo->SetActive(std::ranges::any_of(sales, [](const auto& sale) { return !sale->HasClick(); }));
  BankCashSaleHudTooltip::ShowIfDue(CashIcon->Object());
}

void HudBehaviour::InitExpeditionButton() {
  ExpeditionPromotionSlot& slot = *expeditionButtonLayout->Find<ExpeditionPromotionSlot>();
  slot.Init();
  ExpeditionEnergyWidget->InitEnergy(true);
  // The expedition's energy is shown when the slot is taken, and on an expedition map even when it
  // is not.
  UntilClose(slot.IsTaken.Subscribe(this, [this](bool isTaken) {
    ExpeditionEnergyWidget->Object().SetActive(isTaken || TheMap().IsExpedition());
  }));
}

void HudBehaviour::ShowBigMapButtonExclamationMark(bool show) {
  bigMapButtonExclamationMark->SetActive(show);
}

void HudBehaviour::SaveBigMapButtonExclamationMark(bool show) {
  // The variable is written together with the view, so the next Init shows the same mark.
  TheClientVars().SaveVar(MAP_WINDOW_BUTTON_EXCLAMATION_VAR, show);
  ShowBigMapButtonExclamationMark(show);
}

void HudBehaviour::UpdateExpeditionQuestButton() {
  // Outside an expedition the button is left as Init set it.
  if (TheMap().IsExpedition())
    QuestButton->Object().SetActive(!TheGlobalQuests().GetCurrentExpeditionQuests().empty());
}

// Moves one of the three counters on screen and leaves the profile untouched. For other award
// types no pair matches and nothing happens.
void HudBehaviour::FakeCurrency(AwardType currencyType, int count) {
  for (const auto& [type, counter] :
       {std::pair(AwardType::money, MoneyField), std::pair(AwardType::material, MaterialField),
        std::pair(AwardType::cash, CashField)}) {
    if (type == currencyType) counter->ChangeTo(count);
  }
}

// --- Bubbles

void HudBehaviour::ShowQuestTooltip(int questId, std::string_view textKey) {
  constexpr std::string_view wasShownVar = "FIRST_NEW_QUEST_TOOLTIP";
  const ProfileController& profile = TheProfile();
  if (profile.GlobalQuestManager->SheckIsExpeditionAndNonExpeditionQuest(questId)) return;
  if (!TheTutorials().firstStartTutorialFinished || !MayShowBubbleAbout(QuestsWindow::PREFAB_PATH)) return;

  TooltipMessage::Data bubble;
  bubble.Text = Localization::Loc(textKey);
  bubble.Callback = {this, &HudBehaviour::OnQuestWindowOpen};
  bubble.VibrationEnabled = false;
  // On the first bubble the variable reads false, so HideAfterDelay is false, and true is saved
  // below. The second bubble reads true and goes by itself. New quests and progress share this
  // variable, so whichever comes first is the one that waits.
  bubble.HideAfterDelay =
      profile.ClientVars->GetVar<bool>(wasShownVar, false);  // the very first waits for a tap
  if (!bubble.HideAfterDelay) profile.ClientVars->SaveVar(wasShownVar, true);
  QuesTooltipMessageController->Show(bubble);
}

// Also reaches the bubbles of the progress buttons, which are looked up at each call because their
// number may change.
void HudBehaviour::ClearTooltips() {
  QuesTooltipMessageController->ClearActive(true);
  mailTooltipMessageController->ClearActive(true);
  for (const auto& button : Object().FindAllBelow<AbstractProgressView>()) button->ClearMessageTooltips();
}

// --- Its buttons

void HudBehaviour::OpenEnergyWindow() { EnergyWidget->OpenEnergyWindow(); }

void HudBehaviour::OpenEntityNotic() {
  TheWindows().AddWindowToQueue("Prefabs/UI/Windows/EntityNoticWindow");
}

void HudBehaviour::OpenInventory() {
  TheWindows().AddWindowToQueue("Prefabs/UI/Windows/Inventory/InventoryCategoryWindow");
}

void HudBehaviour::OpenShop() {
  // Unlike the inventory and the notice window, which join the queue, the shop is opened on top.
  TheWindows().OpenWindowOnTop("Prefabs/UI/Windows/ShopWindow/ShopWindow", false);
}

void HudBehaviour::OnQuestWindowOpen() { OpenQuestsWindow(); }

void HudBehaviour::CloseQuestWindow() {
  const auto window = TheWindows().CurrentWindow();
  // A window of another kind in front is left open.
  if (window && IsQuestsWindow(*window)) window->Close();
}

void HudBehaviour::OnMainMissionGameOpen() { GoToMainBoard(); }

void HudBehaviour::LeaveFriendCity() { FriendProfileController::Instance->LeaveFriendCity(); }

// Returns false at home, so the caller learns that nothing was left to go back to. Elsewhere it
// returns true as soon as the load has been requested, not when it is done.
bool HudBehaviour::GoBack() {
  const std::string home = MapController::Instance->GetHomeLocation(false);
  if (TheMap().CurrentLocation->Id == home) return false;
  TheLoader().LoadLocationAsync(home, false);
  return true;
}

void HudBehaviour::OpenMap() { MapWindow::AddToQueue(false); }

void HudBehaviour::OpenCityInfoWindow() { StickerbookWindow::Open(StickerbookPageType::CityInfo); }

// Counts as a click on the daily sales: each active one is marked, which keeps
// UpdateDailyPromotion from raising the promo mark for it again. OpenResourcesBank opens the same
// page without marking anything.
void HudBehaviour::OpenBank() {
  for (const auto& sale : ThePromotions().GetPromotions<DailyCashSalePromotion>()) {
    if (sale->IsActive()) sale->SetClick();
  }
  // Hidden directly, so the mark does not depend on a promotion event arriving.
  DailyPromo->SetActive(false);
  OpenResourcesBank();
}

void HudBehaviour::OpenCoinsBank() { OpenBankWindow(BankType::Coins); }

void HudBehaviour::OpenCashBank() { OpenBankWindow(BankType::Cash); }

void HudBehaviour::OpenResourcesBank() { OpenBankWindow(BankType::Resources); }

void HudBehaviour::OpenNoviceSpecialBank() { OpenBankWindow(BankType::Special); }

DESCRIBE(ExpeditionHUD) {
  BASE(HudBehaviour);
  OPERATIONS(OpenExpeditionEnergyWindow, OnHomeClick);
}

void ExpeditionHUD::OpenExpeditionEnergyWindow() { ExpeditionEnergyWidget->OpenEnergyWindow(); }

// The result of GoBack is dropped: a click at home does nothing.
void ExpeditionHUD::OnHomeClick() { GoBack(); }

}  // namespace Ostrel
