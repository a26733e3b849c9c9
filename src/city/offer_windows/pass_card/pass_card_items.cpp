/*
 * Draws the levels of a pass as pairs of a common and an extra award, with progress bars, claim
 * buttons and tooltips. An item listens to the tracks and the inventory, and ends each status
 * update with OnStatusUpdated, on which its pair redraws the bars and the claim mark. The same
 * views serve a running season and its settlement, told apart by whether the tracks are a
 * QuestPassCardPromotion; single awards can be claimed only in the season.
 */
#include "city/offer_windows/pass_card/pass_card_items.h"

#include "city/config/entities/entity_data.h"
#include "city/config/goods/items_db.h"
#include "city/config/languages/localization.h"
#include "city/config/progress/actions_db.h"
#include "city/economy/inventory.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/widgets/info_panels.h"
#include "city/offer_windows/widgets/offer_widgets.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/pass_card/quest_pass_card_promotion.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "platform/ui/layout/rect_transform.h"

namespace Ostrel {

using namespace platform;

namespace {

// In the window itself, since a list would cut it off.
template <class Panel>
Panel& PanelAbove(const Template& prefab, SceneObject& button) {
  SceneObject& panel = Instantiate(prefab, &button.FindAbove<BaseWindow>()->Object());
  // The top edge is measured in the button's own space and turned into world space, because the
  // panel has a different parent.
  panel.SetPosition(button.ToWorld({0, RectTransform::Of(button).LocalRect().Top(), 0}));
  return *panel.Find<Panel>();
}

}  // namespace

// --- Tips

DESCRIBE(PassCardTipsPanel) {
  BASE(TooltipPanel);
  FIELDS(_rewardName, _unlockShouldLevel, _commonPassCardHintLabel, _buildingOrDecorationImage);
}

PassCardTipsPanel& PassCardTipsPanel::Open(const Template& prefab, SceneObject& openButton) {
  auto& panel = PanelAbove<PassCardTipsPanel>(prefab, openButton);
  panel.Init({openButton});
  return panel;
}

void PassCardTipsPanel::ShowHint(const Template& prefab, SceneObject& openButton, std::string_view key) {
  Text& hint = *Open(prefab, openButton)._commonPassCardHintLabel;
  hint.Object().SetActive(true);
  hint.SetText(Localization::Loc(key));
}

void PassCardTipsPanel::ShowAward(const Template& prefab, SceneObject& openButton,
                                  const std::string& rewardName, const std::string& level,
                                  const Resource* pictured) {
  const PassCardTipsPanel& panel = Open(prefab, openButton);
  // An empty text switches its line off, so no gap is left for a missing name or level.
  for (const auto& [line, text] :
       {std::pair(panel._rewardName, rewardName), {panel._unlockShouldLevel, level}}) {
    line->Object().SetActive(!text.empty());
    line->SetText(text);
  }
  panel._buildingOrDecorationImage->Object().SetActive(pictured);
  if (pictured) IconsManager::Instance->SetResourceToIcon(*panel._buildingOrDecorationImage, *pictured);
}

// --- An award

DESCRIBE(PassCardItem) {
  BASE(Component);
  FIELDS(icon, nameLabel, countLabel, getButton, commonBg, extraBg, disableBg, lockImage, HasClaimImage,
         entityHintButton, entityDropTooltipPrefab, _tips);
  OPERATIONS(GetAward, OnClickTipsInfo, ShowEntityHint);
}

void PassCardItem::Init(PassCardTracks& tracks, int shownLevel, bool extra) {
  promotion = tracks;
  isExtra = extra;
  auto* season = dynamic_cast<QuestPassCardPromotion*>(&tracks);
  isInSeason = season;
  if (season) season->OnGetPassCardAward.Add(this, &PassCardItem::UpdateStatus);
  tracks.OnCompleteGettingAward.Add(this, &PassCardItem::UpdateStatus);
  tracks.OnExtraPassCardPurchased.Add(this, &PassCardItem::UpdateStatus);
  TheInventory().OnItemCountChanged.Add(this, [this](int itemId) {
    // Changes of other items cannot affect this level and are ignored.
    if (itemId == promotion->LevelData->Id) UpdateStatus();
  });
  Log("{} subscribe PassCard Item", isInSeason ? "[PassCard]" : "[PassCardSettlement]");
  ShowLevel(shownLevel);
}

// Can be called again with another level without subscribing anew, since the handlers from Init
// read the level when they run.
void PassCardItem::ShowLevel(int shownLevel) {
  level = shownLevel;
  UpdateAward();
  UpdateStatus();
}

void PassCardItem::OnDestroy() {
  if (promotion) Log("{} unSubscribe PassCard Item", isInSeason ? "[PassCard]" : "[PassCardSettlement]");
}

// The first award stands for the whole level in icon, name and count, so each level needs at least
// one on both tracks.
const Resource& PassCardItem::FirstAward() const {
  return *promotion->AwardOf(level, isExtra).Awards.value().front();
}

void PassCardItem::UpdateAward() {
  commonBg->SetActive(!isExtra);
  extraBg->SetActive(isExtra);
  IconsManager::Instance->SetResourceToIcon(*icon, FirstAward());
  nameLabel->SetText(Localization::GetResourceLoc(FirstAward().ResourceType(), 1));
  countLabel->SetText(AwardCountText(FirstAward()));
  // Emptied first, as an earlier level may have left its entity here. The loop then keeps the
  // first entity that is not decor: of a decor and two buildings, the first building.
  MainEntityData = {};
  for (const EntityResource& entity : Resource::GetEntitiesFrom(*promotion->AwardOf(level, isExtra).Awards)) {
    if (!MainEntityData && entity.EntityData->Type != EntityType::Decor) MainEntityData = entity.EntityData;
  }
  // An award with such an entity shows its name and a hint button, any other shows its count.
  nameLabel->Object().SetActive(static_cast<bool>(MainEntityData));
  countLabel->Object().SetActive(!MainEntityData);
  entityHintButton->SetActive(static_cast<bool>(MainEntityData));
}

// The settlement pays all of them at once, in a window of its own.
bool PassCardItem::CanClaim() const { return isInSeason && promotion->CanClaim(level, isExtra); }

void PassCardItem::UpdateStatus() {
  getButton->Object().SetActive(CanClaim());
  // GettingAward belongs to the tracks, so items of the same tracks share the spinner's state.
  getButton->ShowSpinner(promotion->GettingAward);
  lockImage->SetActive(isExtra && !promotion->HasExtraPassCard());
  HasClaimImage->SetActive(promotion->PassCardAwardHasGain(promotion->AwardOf(level, isExtra).Id));
  if (disableBg) disableBg->SetActive(!promotion->IsPassCardAwardLevelAvailable(level));
  OnStatusUpdated();
}

Button& PassCardItem::MainButton() const {
  return *(CanClaim() ? getButton->Object() : Object()).Find<Button>();
}

void PassCardItem::GetAward() {
  // The cast relies on CanClaim, which is true only if Init found a QuestPassCardPromotion.
  if (CanClaim()) promotion->As<QuestPassCardPromotion>().GetPassCardAward(level, isExtra);
}

// A reached level explains itself only while the lock is on it, by pointing to the extra pass;
// otherwise a tap does nothing. A level not yet reached shows its award and the level that unlocks
// it.
void PassCardItem::OnClickTipsInfo() {
  const bool isReached = promotion->IsPassCardAwardLevelAvailable(level);
  if (isReached && lockImage->IsSwitchedOn())
    return PassCardTipsPanel::ShowHint(*_tips, Object(), "#PASS_GOLDEN_TIPS");
  if (isReached) return;
  constexpr int firstPicturedLevel = 20;
  const auto* item = dynamic_cast<const ItemResource*>(&FirstAward());
  // The picture needs both a level from 20 up and an item that stands for an entity; at level 19
  // the tip is text only.
  const bool isPictured = level >= firstPicturedLevel && item && item->IsEntityResource();
  // The name can be read even while its label is hidden, because UpdateAward sets the text in
  // either case.
  PassCardTipsPanel::ShowAward(*_tips, Object(), nameLabel->GetText(),
                               Localization::LocEx("#PASSCARD_UNLOCK", level), isPictured ? item : nullptr);
}

void PassCardItem::ShowEntityHint() {
  PanelAbove<DropTooltip>(*entityDropTooltipPrefab, Object()).Init(*MainEntityData, {entityHintButton});
}

// --- A level

DESCRIBE(PassCardLevelDisc) {
  BASE(Component);
  FIELDS(levelLabel, _levelBg, _levelColors);
}

void PassCardLevelDisc::Show(int level) {
  levelLabel->SetText(std::to_string(level));
  // The colour changes every five levels and then starts over. With three colours, levels 1 to 5
  // take index 0, 6 to 10 index 1, and level 16 is back at 0. The list must not be empty, as the
  // remainder by zero is undefined.
  _levelBg->SetColor(_levelColors.at((level - 1) / 5 % _levelColors.size()));
}

DESCRIBE(PassCardPairItem) {
  BASE(Component);
  FIELDS(commonItem, extraItem, curProgress, nextProgress, disc, CanClaimLevelImage);
}

void PassCardPairItem::Init(PassCardTracks& tracks, int level) {
  promotion = tracks;
  stageLevel = level;
  Object().SetName(Format("Level{}", level));
  Object().SetActive(true);
  disc->Show(level);
  commonItem->Init(tracks, level, false);
  extraItem->Init(tracks, level, true);
  // The last level has no way onward, so the bar goes together with its parent.
  nextProgress->Object().Parent()->SetActive(level < tracks.LevelData->Limit);
  // Added after the items were set up, so their first updates do not arrive here; the Refresh at
  // the end makes up for that.
  for (const auto& item : {commonItem, extraItem})
    item->OnStatusUpdated.Add(this, &PassCardPairItem::Refresh);
  TheInventory().OnItemCountChanged.Add(this, &PassCardPairItem::Refresh);
  Refresh();
}

// The way to a level begins in the row above it; only that to the first lies in one row.
void PassCardPairItem::Refresh() {
  const auto fillDownwards = [](RectTransform& bar, float share) {
    // Only the lower anchor moves: a share of 0.25 puts it at 0.75, leaving the top quarter
    // filled. Clamping lets callers pass shares below 0 or above 1.
    bar.SetAnchorMin({0, 1 - Clamp01(share)});
  };
  const float here = promotion->ProgressTowards(stageLevel);
  // Each row draws half of a way. At 0.75 towards level 4, row 3 computes 1.5 and its lower bar is
  // full, while row 4 computes 0.5 and its upper bar is half full. At 0.25 row 4 gets -0.5, which
  // is clamped to empty.
  fillDownwards(*curProgress, stageLevel == 1 ? here : here * 2 - 1);
  fillDownwards(*nextProgress, promotion->ProgressTowards(stageLevel + 1) * 2);
  CanClaimLevelImage->SetActive(commonItem->CanClaim() || extraItem->CanClaim());
}

DESCRIBE(PassCardAwardItem) {
  BASE(AwardItem);
  FIELDS(commonBg, extraBg);
}

// Icon, count and tick are left to AwardItem::Init; only the background depends on the track.
void PassCardAwardItem::InitAward(const Resource& resource, bool isExtra, bool received) {
  Init(resource, received);
  commonBg->SetActive(!isExtra);
  extraBg->SetActive(isExtra);
}

}  // namespace Ostrel
