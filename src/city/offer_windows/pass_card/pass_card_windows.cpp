/*
 * Runs the windows of a pass card's season: the main one with its quests and awards, the one that
 * takes a new level, the offer of the extra card and the banner. The main window polls the
 * promotion in OnUpdate, and when a level can be taken it opens the level-up window, whose Init
 * makes the claim. Callbacks lead back from there, one to the awards tab, the other to a flag that
 * makes the reward tutorial due. While a tutorial runs, areRulesOpen holds back new levels,
 * scrolling and closing by a free click. The offer and the banner fill the same showcase from the
 * awards of the extra card.
 */
#include "city/offer_windows/pass_card/pass_card_windows.h"

#include "city/config/entities/entity_data.h"
#include "city/config/goods/items_db.h"
#include "city/config/languages/localization.h"
#include "city/config/progress/actions_db.h"
#include "city/economy/inventory.h"
#include "city/feature_windows/shop/shop_rules.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/widgets/info_panels.h"
#include "city/offer_windows/pass_card/pass_card_items.h"
#include "city/offer_windows/pass_card/pass_card_rules.h"
#include "city/offer_windows/pass_card/pass_card_tabs.h"
#include "city/offer_windows/widgets/offer_widgets.h"
#include "city/profile/award_controller.h"
#include "city/profile/profile_controller.h"
#include "city/tutorials/tutorial_library_helper.h"
#include "city/windows/window_manager.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

// --- The main window

DESCRIBE(QuestPasscardPromotionWindow) {
  BASE(PromotionWindow);
  FIELDS(scoreImg, scoreText, progress, levelDisc, buyExtraPasscardBtn, extraOwned, _normalBgButton,
         _tipsCount, _tips, questsTab, awardsTab, rules, guidePopup);
  OPERATIONS(OpenBuyExtraPassCardWindow, OpenCommonPassCardTips, OnClickToScroll, ClickToQuest, OnClickRule,
             OnCloseClick);
}

QuestPassCardPromotion& QuestPasscardPromotionWindow::Pass() const {
  return promotion->As<QuestPassCardPromotion>();
}

void QuestPasscardPromotionWindow::Fill() {
  QuestPassCardPromotion& pass = Pass();
  IconsManager::Instance->SetResourceToIcon(*scoreImg, pass.NeedResource());
  // The quests are set up before questsTab->Init reads the pass.
  pass.InitQuestIfNeed();
  // Either outstanding tutorial makes the rules due, and then the window begins at the quests,
  // even if the awards were the last tab in use.
  const bool areRulesDue = pass.NeedShowPassCardTutorial() || !pass.AwardTutorialShown();
  const bool beginsAtAwards = !areRulesDue && pass.GetLastestTab() == QuestPasscardWindowTabType::Passcard;
  (beginsAtAwards ? awardsTab->GetToggle() : questsTab->GetToggle()).SetOn(true);
  questsTab->Init(pass);
  awardsTab->Init(pass);
  if (beginsAtAwards) awardsTab->SetScrollerToIndex();

  // Added after the starting toggle is set, so that the first choice of a tab does not run
  // OnAwardsShown. When the window begins at the awards, SetScrollerToIndex has already placed the
  // list.
  awardsTab->GetToggle().OnValueChanged.Add(this, &QuestPasscardPromotionWindow::OnAwardsShown);
  // Gives back what OnClickRule took away, unless the rules still hold the window.
  guidePopup->OnHidden.Add(this, [this] {
    if (!areRulesOpen) SetCloseOnClickFreeDelayed(true);
  });
  TheInventory().OnItemCountChanged.Add(this, &QuestPasscardPromotionWindow::Refresh);
  pass.OnExtraPassCardPurchased.Add(this, &QuestPasscardPromotionWindow::Refresh);
  pass.OnGetPassCardAward.Add(this, &QuestPasscardPromotionWindow::Refresh);
  if (areRulesDue) ShowRules().OwnedBy(this);
}

void QuestPasscardPromotionWindow::Refresh() {
  const QuestPassCardPromotion& pass = Pass();
  // A full level counts as complete whatever is held: with a need of 50 the text reads 50/50 and
  // the bar stands at 1.
  const int need = pass.GetNeedResource(), held = pass.LevelIsFull() ? need : pass.GetHaveResource();
  scoreText->SetText(Format("{}/{}", held, need));
  progress->SetNormalizedValue(static_cast<float>(held) / static_cast<float>(need));
  // The disc names the level being worked towards, up to the limit. At level 4 it shows 5, and
  // with a limit of 30 it shows 30 at both level 29 and level 30.
  levelDisc->Show(std::min(pass.GetPassCardLevel() + 1, pass.LevelData->Limit));
  buyExtraPasscardBtn->SetActive(pass.IsExtraPassCardForSale());
  extraOwned->SetActive(pass.HasExtraPassCard());
  const int claimable = ClaimableCount();
  _tipsCount->Object().SetActive(claimable > 0);
  _tipsCount->SetText(std::to_string(claimable));
}

// Extra awards count unless the extra card is still to be bought.
int QuestPasscardPromotionWindow::ClaimableCount() const {
  const QuestPassCardPromotion& pass = Pass();
  int count = 0;
  // Levels count from 1, and the cap keeps AwardOf within the card's own levels. Each line adds 0
  // or 1: at level 3 with nothing taken the badge says 3 while the extra card is for sale, and 6
  // once it is not.
  for (int level = 1; level <= std::min(pass.GetPassCardLevel(), pass.LevelCount()); ++level) {
    count += !pass.PassCardAwardHasGain(pass.AwardOf(level, false).Id);
    count += !pass.IsExtraPassCardForSale() && !pass.PassCardAwardHasGain(pass.AwardOf(level, true).Id);
  }
  return count;
}

bool QuestPasscardPromotionWindow::IsUndisturbed() const {
  // A claim under way counts as a disturbance, so OnUpdate neither takes another level nor starts
  // a tutorial until it is over.
  return State() == WindowState::Opened && WindowManager->CurrentWindow() == this && !promotion->GettingAward;
}

// One thing at a time: a level that is due, then the word about its award.
void QuestPasscardPromotionWindow::OnUpdate() {
  // The null check has to stand first, because IsUndisturbed reads through promotion.
  if (!promotion || areRulesOpen || guidePopup->IsOpen() || !IsUndisturbed()) return;
  // A level goes before the tutorial. The early return leaves isRewardTutorialDue set, so the
  // tutorial gets its turn in a later update.
  if (promotion->Status() == PromotionStatus::canTakeAward) return UpgradePasscardLevel();
  // The flag is cleared as it is read, so one request starts one tutorial and not one in each
  // frame.
  if (std::exchange(isRewardTutorialDue, false)) ShowRewardRules().OwnedBy(this);
}

void QuestPasscardPromotionWindow::UpgradePasscardLevel() {
  // The second callback only sets a flag. The level-up window may still be in front when it runs,
  // and the tutorial has to wait until OnUpdate finds this window undisturbed.
  const PassCardLevelUpData levelUp(Pass(), {this, &QuestPasscardPromotionWindow::OnClickToScroll},
                                    {this, [this] { isRewardTutorialDue = true; }});
  // OnUpdate can come here again for as long as the status stays canTakeAward; the look into the
  // queue prevents a second copy of the window.
  if (!WindowManager->IsWindowInQueue(levelUp.PrefabPath)) WindowManager->OpenWindowOnTop(levelUp);
}

void QuestPasscardPromotionWindow::OnAwardsShown(bool isShown) {
  // While the rules are open, a change of tab leaves the list where it is.
  if (isShown && !areRulesOpen) awardsTab->ScrolltoCurrentLevel(false);
}

void QuestPasscardPromotionWindow::OnClickToScroll() {
  awardsTab->Show();
  // Needed for the case where the awards tab is already on, since its toggle then has no change to
  // report to OnAwardsShown.
  awardsTab->ScrolltoCurrentLevel(false);
}

void QuestPasscardPromotionWindow::ClickToQuest() { questsTab->Show(); }

void QuestPasscardPromotionWindow::OpenBuyExtraPassCardWindow() {
  // Asked again at the click, because the button only reflects the last Refresh.
  if (!Pass().IsExtraPassCardForSale()) return;
  // A free click must not close this window while the offer lies on top. WindowComeOnTop allows it
  // again.
  CloseOnClickFree = false;
  WindowManager->OpenWindowOnTop(Pass().BuyPassCardWindowPrefabPath(), promotion);
}

void QuestPasscardPromotionWindow::WindowComeOnTop() {
  if (!areRulesOpen) SetCloseOnClickFreeDelayed(true);
}

void QuestPasscardPromotionWindow::OpenCommonPassCardTips() {
  PassCardTipsPanel::ShowHint(*_tips, *_normalBgButton, "#PASS_FREE_TIPS");
}

void QuestPasscardPromotionWindow::OnCloseClick() {
  // During the rules the wish to close is remembered, and SetRulesOpen(false) carries it out.
  // Without rules the flag becomes false and TryClose alone decides.
  closesAfterRules = areRulesOpen;  // the X ends them, too
  TryClose();
}

void QuestPasscardPromotionWindow::OnClickRule() {
  CloseOnClickFree = false;
  guidePopup->Open();
}

Task<> QuestPasscardPromotionWindow::ShowRules() {
  // Set before the first co_await, so that no update in between can open a level-up window ahead
  // of the rules.
  SetRulesOpen(true);
  co_await EndOfFrame();
  // The full tutorial has precedence. The shorter one about the awards runs only when the full one
  // is not needed.
  if (Pass().NeedShowPassCardTutorial()) {
    co_await rules->Show();
  } else {
    co_await rules->ShowAwardTutorial(Pass().TutorialKey);
  }
  // Both are marked, whichever ran, so the award tutorial does not follow the full one at the next
  // opening. This comes after the co_await, so rules that were cut short remain due.
  Pass().SetAwardTutorialShown();
  Pass().PassCardTutorialShown();
  SetRulesOpen(false);
}

Task<> QuestPasscardPromotionWindow::ShowRewardRules() {
  SetRulesOpen(true);
  co_await rules->ShowRewardTutorial(Pass().IsExtraPassCardForSale());
  Pass().PassCardRewardTutorialShown();
  SetRulesOpen(false);
}

void QuestPasscardPromotionWindow::SetRulesOpen(bool isOpen) {
  areRulesOpen = isOpen;
  rules->ShowWayOut(!isOpen);
  // When the rules end, a free click may close the window only if it is in front; otherwise
  // WindowComeOnTop sees to it later.
  CloseOnClickFree = !isOpen && WindowManager->CurrentWindow() == this;
  if (isOpen) return LockAllExcept({rules->Object()});
  UnlockAll();
  // Reached only when the rules end, and after UnlockAll: this is where a click on the X during
  // the rules takes effect.
  if (closesAfterRules) Close();
}

// --- A new level

namespace {

// A level with free awards A and B and extra award C gives A, B, C to an owner of the extra card,
// and A, B to others. An action without awards counts as an empty list.
Resources AwardsOfLevel(const QuestPassCardPromotion& pass, int level) {
  Resources awards = pass.AwardOf(level, false).Awards.value_or(Resources());
  const Resources extra = pass.AwardOf(level, true).Awards.value_or(Resources());
  if (pass.HasExtraPassCard()) awards.insert(awards.end(), extra.begin(), extra.end());
  return awards;
}

}  // namespace

// It gives nothing itself: the awards are claimed in their list.
PassCardLevelUpData::PassCardLevelUpData(QuestPassCardPromotion& pass, Vestra::Callback<> toAwards,
                                         Vestra::Callback<> toTutorial)
    : RewardWindowData(
          "Prefabs/UI/Windows/AwardWindow/PromotionPassCardLevelUpWindow",
          AwardsOfLevel(pass, pass.GetPassCardLevel() + 1),
          {.Header = Localization::LocEx("#PASSCARD_LEVEL_REACHED", pass.GetPassCardLevel() + 1)}),
      Promotion(pass),
      onClickToScroll(std::move(toAwards)),
      onNeedShowRewardTutorial(std::move(toTutorial)) {}

DESCRIBE(PromotionPassCardLevelUpWindow) {
  BASE(RewardWindow);
  FIELDS(CloseButton, toScrollCloseButton);
  OPERATIONS(CloseHandler, OnClickToScroll);
}

void PromotionPassCardLevelUpWindow::Init(const Data& given) {
  RewardWindow::Init(given);
  levelUp = given;
  QuestPassCardPromotion& pass = *given.Promotion;
  // Subscribed before GetAward, so that a claim which completes at once is still heard.
  pass.OnCompleteGettingAward.Add(this, &PromotionPassCardLevelUpWindow::CloseWindowIfNeed);
  // The level may have been taken, or its claim begun, before the window opened. It then only
  // shows the awards and makes no second claim.
  if (pass.Status() == PromotionStatus::canTakeAward && !pass.GettingAward)
    pass.GetAward(ShowAwardType::immediately);
}

void PromotionPassCardLevelUpWindow::CloseHandler() { CloseAnd({}); }
void PromotionPassCardLevelUpWindow::OnClickToScroll() { CloseAnd(levelUp->onClickToScroll); }

// Tries to close at once. If the claim is still running, the spinners stay and
// OnCompleteGettingAward closes the window later, while goOn runs now in either case.
void PromotionPassCardLevelUpWindow::CloseAnd(const Vestra::Callback<>& goOn) {
  waitForClose = true;
  for (const auto& button : {CloseButton, toScrollCloseButton}) button->ShowSpinner(true);
  CloseWindowIfNeed();
  goOn();
  if (QuestPassCardPromotion::NeedShowPassCaesRewardTutorial()) levelUp->onNeedShowRewardTutorial();
}

void PromotionPassCardLevelUpWindow::CloseWindowIfNeed() {
  // Called by the buttons and by the end of the claim. Whichever comes second finds both
  // conditions met and closes the window.
  if (waitForClose && !levelUp->Promotion->GettingAward) Close();
}

// --- The extra card

DESCRIBE(ExtraPassCardShowcase) {
  BASE(Component);
  FIELDS(halfExtraIcon, extraImage, entityPrefab, EnergyExtraIconName, extraName, extraHintButton,
         entityContent);
}

void ExtraPassCardShowcase::Init(const QuestPassCardPromotion& pass) {
  // Takes the first extra award of a level. Each level asked for here must have at least one,
  // since value() throws on missing awards and front() needs an element.
  const auto prizeOf = [&](int level) { return pass.AwardOf(level, true).Awards.value().front(); };
  const IconsManager& icons = *IconsManager::Instance;
  if (halfExtraIcon) icons.SetResourceToIcon(*halfExtraIcon, *prizeOf(10));
  // The text is a count of protected energy, so it is set only if level 6 really brings that type.
  if (EnergyExtraIconName && prizeOf(6)->Type == AwardType::protectEnergy)
    EnergyExtraIconName->SetText(AwardCountText(*prizeOf(6)));
  // The name, the wonders and the hint all belong to the large image; a layout without it ends
  // here.
  if (!extraImage) return;

  const Ptr<Resource> last = prizeOf(pass.LevelCount());
  icons.SetResourceToIcon(*extraImage, *last);
  extraName->SetText(Localization::GetResourceLoc(last->ResourceType(), 1));
  if (entityContent && entityPrefab) {
    for (const auto& wonder : ShopRules::GetEntities(ShopPage::wonders)) {
      Image& tile = Instantiate(*entityPrefab, entityContent.Get());
      // The copy is switched on explicitly, so the tile that serves as the pattern can itself stay
      // hidden.
      tile.Object().SetActive(true);
      icons.SetEntityThumbToImage(tile, wonder->Id);
    }
  }
  if (!extraHintButton) return;
  // The handler keeps its own Ptr to the award, because the local one is gone by the time of a
  // click.
  extraHintButton->OnClick.Add(this, [this, last] {
    BlueprintTooltipPanel::CreateTooltip(
        extraHintButton->Object(), *last, 370,
        {this, [] { TutorialLibraryHelper::OpenShopCategory(ShopPage::wonders); }});
  });
}

DESCRIBE(BuyExtraPassCardWindow) {
  BASE(PromotionWindow);
  FIELDS(showcase, buyButton);
}

void BuyExtraPassCardWindow::Fill() {
  const auto& pass = promotion->As<QuestPassCardPromotion>();
  showcase->Init(pass);
  // The offer must exist when this window opens; the main window opens it only while the extra
  // card is for sale.
  buyButton->Sell(*pass.ExtraPassCardOffer);
  buyButton->OnBought.Add(this, [this] { Close(); });
}

DESCRIBE(BasePromotionBannerWindow) {
  BASE(PromotionWindow);
  FIELDS(showcase);
  OPERATIONS(OnGotoClick);
}

void BasePromotionBannerWindow::Fill() { showcase->Init(promotion->As<QuestPassCardPromotion>()); }

void BasePromotionBannerWindow::OnGotoClick() {
  // The banner leaves first, and only then is the promotion asked for its own window.
  Close();
  promotion->ShowWindow();
}

}  // namespace Ostrel
