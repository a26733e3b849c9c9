/*
 * Fills the hints that show what a quest promotion or a contest awards.
 * RandomQuestPromotionHint::Open makes the prefab named by the promotion, and the hint class found
 * on it decides in Fill what is shown. StagesHint hands each stage to a
 * RandomQuestPromotionHintAward, whose Init sets the common texts and states and then calls
 * ShowAwards of the subclass. Several views follow one path: from an award to its entity, from
 * there to its first production, and on to what that yields.
 */
#include "city/quests/events/promotion_hints.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/items_db.h"
#include "city/config/goods/production.h"
#include "city/config/goods/skins_db.h"
#include "city/config/languages/localization.h"
#include "city/config/languages/localization_component.h"
#include "city/config/progress/actions_db.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/widgets/resource_element.h"
#include "city/quests/events/random_quest_promotion.h"
#include "city/windows/window_parts.h"
#include "core/resources/resources_manager.h"
#include "core/resources/resources_manager_ext.h"
#include "core/time/time_formatter.h"
#include "platform/draw/text/arabic.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;

namespace {

std::optional<int> EntityOfAward(const Resource& award) {
  const auto* item = dynamic_cast<const ItemResource*>(&award);
  return item && item->IsEntityResource() ? std::optional<int>(item->Data()->EntityId) : std::nullopt;
}

std::optional<int> EntityOfFirstAward(const Resources& awards) {
  return awards.empty() ? std::nullopt : EntityOfAward(*awards.front());
}

// The loop returns on its first pass, so it takes the first production in the container's order.
// Null stands both for an entity without building data and for a building without productions, and
// callers must test for it.
Ptr<Production> FirstProductionOf(int entityId) {
  const Ptr<EntityData> row = TheDataBase().GetEntityData(entityId);
  if (!row->BuildingData) return {};
  for (const auto& [id, production] : row->BuildingData->Productions) return production;
  return {};
}

// Points into the production, so it is valid no longer than the production that the caller holds.
// Null means that no outcome has an end date.
const Loot* LimitedOutcomeOf(const Production& production) {
  const auto found = std::ranges::find_if(production.Outcoming,
                                          [](const Loot& loot) { return loot.DateFinishUtc.has_value(); });
  return found == production.Outcoming.end() ? nullptr : &*found;
}

void ShowGain(const Resource& gain, Image& icon, Text& count) {
  IconsManager::Instance->SetResourceToIcon(icon, gain);
  count.SetText(Format("+{}", gain.Count()));
}

// Adds up the needs of the stages before the given one: with needs of 10, 20 and 30, two stages
// give 30 and none gives 0. Asking for more stages than there are awards throws.
int NeedOfStages(const RandomQuestPromotion& promotion, int stages) {
  int sum = 0;
  for (int stage = 0; stage < stages; ++stage)
    sum += RandomQuestPromotion::NeedOfAward(promotion.Awards.at(stage))->Count();
  return sum;
}

}  // namespace

Resources AwardsOfStage(const RandomQuestPromotion& promotion, int stage) {
  return TheDataBase().GetNonNullActionData(promotion.Awards.at(stage))->Awards.value_or(Resources());
}

// Adds to what the layout already has, so a caller that draws again must empty it first, as
// OrderItem::ShowOrder does.
void AddResourceElements(const Resources& resources, const Template& pattern, SceneObject& layout) {
  for (const Ptr<Resource>& resource : resources)
    Instantiate(pattern, &layout).Find<ResourceElement>()->Init(*resource, ResourceElementType::small);
}

// --- Stages

DESCRIBE(RandomQuestPromotionHintAward) {
  BASE(Component);
  FIELDS(titleTextField, resourceIconImage, resourceCountTextField, doneState, nextState, currentState);
}

void RandomQuestPromotionHintAward::Init(const RandomQuestPromotion& promotion, int stageIndex) {
  titleTextField->SetText(Localization::LocEx("#REWARD_COUNT", stageIndex + 1));
  resourceCountTextField->SetText(std::to_string(promotion.GetNeedResource()));
  IconsManager::Instance->SetItemIconToImage(*resourceIconImage, promotion.NeedResource->ItemId);
  // One of the three is on for any index: with the promotion at stage 2, indexes 0 and 1 are done,
  // 2 is current and 3 is next.
  doneState->SetActive(stageIndex < promotion.Stage);
  nextState->SetActive(stageIndex > promotion.Stage);
  currentState->SetActive(stageIndex == promotion.Stage);
  // Comes last, so that a subclass can change the states set above, as NewYearHintAward does.
  ShowAwards(promotion, stageIndex, AwardsOfStage(promotion, stageIndex));
}

DESCRIBE(TillDateEntityAward) {
  BASE(RandomQuestPromotionHintAward);
  FIELDS(entityImage, resourceImage, countTextField, timeTextField, tillDateTextField, setThumbToImage);
}

void TillDateEntityAward::ShowAwards(const RandomQuestPromotion&, int, const Resources& awards) {
  const std::optional<int> entityId = EntityOfFirstAward(awards);
  if (!entityId) return;
  if (setThumbToImage) IconsManager::Instance->SetEntityThumbToImage(*entityImage, *entityId);
  const Ptr<Production> production = FirstProductionOf(*entityId);
  if (!production) return;
  // The cast drops the part of an hour: 90 minutes show as 1.
  timeTextField->SetText(
      Localization::LocEx("#BONUS_TIME_INTERVAL", static_cast<int>(production->Time.TotalHours())));
  const Loot* outcome = LimitedOutcomeOf(*production);
  SetShown(*resourceImage, outcome);
  if (!outcome) return;
  ShowGain(*outcome->Resource, *resourceImage, *countTextField);
  // The text is given a function, not a string, so the date is captured by value: the production
  // may be gone when it runs.
  if (tillDateTextField)
    tillDateTextField->SetAsFunc(
        [date = *outcome->DateFinishUtc] { return Localization::GetTillDate(date); });
}

DESCRIBE(NewYearHintAward::ResourceView) { FIELDS(iconImage, countTextField, content, completeBg); }

// A null award hides the view. The fields that are tested here may be left out of a prefab.
void NewYearHintAward::ResourceView::Show(const Resource* award, bool isComplete) const {
  SetShown(*iconImage, award);
  if (content) content->SetActive(award);
  if (countTextField) SetShown(*countTextField, award);
  if (!award) return;
  IconsManager::Instance->SetResourceToIcon(*iconImage, *award);
  if (countTextField) countTextField->SetText(std::to_string(award->Count()));
  if (completeBg) completeBg->SetActive(isComplete);
}

DESCRIBE(NewYearHintAward) {
  BASE(RandomQuestPromotionHintAward);
  FIELDS(resourceViews, needCounts);
}

void NewYearHintAward::ShowAwards(const RandomQuestPromotion& promotion, int stageIndex,
                                  const Resources& awards) {
  const bool isComplete = stageIndex < promotion.Stage;
  // The current stage is drawn as one still to come: the current state set by Init goes off and
  // the next state on.
  nextState->SetActive(!isComplete);
  currentState->SetActive(false);
  // Shows the total from the start, not the stage's own need: with 10, 20 and 30, index 1 shows
  // 30.
  for (const auto& text : needCounts) text->SetText(std::to_string(NeedOfStages(promotion, stageIndex + 1)));
  // Views beyond the awards get null and hide; awards beyond the views are not shown.
  for (std::size_t i = 0; i < resourceViews.size(); ++i)
    resourceViews[i].Show(i < awards.size() ? awards[i].Get() : nullptr, isComplete);
}

DESCRIBE(EntityProductionHintAward) {
  BASE(RandomQuestPromotionHintAward);
  FIELDS(resourceElementPrefab, entityImage, layout, productionTime);
}

void EntityProductionHintAward::ShowAwards(const RandomQuestPromotion&, int, const Resources& awards) {
  const std::optional<int> entityId = EntityOfFirstAward(awards);
  if (!entityId) return;
  IconsManager::Instance->SetEntityThumbToImage(*entityImage, *entityId);
  const Ptr<Production> production = FirstProductionOf(*entityId);
  if (!production) return;
  productionTime->SetText(
      TimeFormatter::StaticTimeToString(production->Time, "#FOR_TIME_MOBILE", StaticTimeFormat::NORMAL));
  for (const Loot& outcome : production->Outcoming)
    AddResourceElements({outcome.Resource}, *resourceElementPrefab, *layout);
}

DESCRIBE(NewStadiumSkinHintAward) {
  BASE(RandomQuestPromotionHintAward);
  FIELDS(entityImage, resourceImage, countTextField, label);
}

void NewStadiumSkinHintAward::ShowAwards(const RandomQuestPromotion&, int, const Resources& awards) {
  const auto award = std::ranges::find(awards, AwardType::skin, &Resource::Type);
  if (award == awards.end()) return;
  const Ptr<SkinData> skin = TheDataBase().GetAllSkinsData().Find((*award)->ResourceType().Id.value());
  if (!skin) return Vestra::Report::Error("skinItem.Id unnown");
  IconsManager::Instance->SetEntitySkinToImage(*entityImage, *skin);
  label->SetAsLangKey(Localization::GetEntityNameTag(skin->EntityId()));
  // Finds the first award other than the skin. With a skin and 100 coins the gain reads "+100";
  // with a skin alone, the image and count stay as the prefab has them.
  const auto other = std::ranges::find_if(awards, [&](const Ptr<Resource>& one) { return one != *award; });
  if (other != awards.end()) ShowGain(**other, *resourceImage, *countTextField);
}

// --- Panels

DESCRIBE(RandomQuestPromotionHint) { BASE(TooltipPanel); }

RandomQuestPromotionHint& RandomQuestPromotionHint::Open(const RandomQuestPromotion& promotion,
                                                         SceneObject& parent) {
  const std::string path = promotion.HintWindowPrefabPath();
  const Ref<SceneObject> made =
      ResourcesManagerExt::TryInstantiatePrefab(*ResourcesManager::Instance, path, &parent);
  if (!made) Raise("HintWindowPrefab\n{}\nis missing or named not according to common rules", path);
  RandomQuestPromotionHint& hint = *made->Find<RandomQuestPromotionHint>();
  // Fill goes to the subclass found on the prefab and runs before the panel's Init, so the content
  // is there when the panel is set up.
  hint.Fill(promotion);
  hint.Init(OpenButtons());
  return hint;
}

DESCRIBE(StagesHint) {
  BASE(RandomQuestPromotionHint);
  FIELDS(awards, count, icon, slider);
}

void StagesHint::Fill(const RandomQuestPromotion& promotion) {
  IconsManager::Instance->SetResourceToIcon(*icon, *promotion.NeedResource);
  // There must be no more views than stages, since Init looks up the awards of each index and
  // throws past the end.
  for (int stage = 0; const auto& award : awards) award->Init(promotion, stage++);
  // The qualified name calls the base version, so an override in a subclass is passed by.
  const int have = promotion.RandomQuestPromotion::GetHaveResource();
  // Adds the finished stages to what is in hand: at stage 1, after a first need of 10 and with 5
  // in hand, it shows 15.
  count->SetText(std::to_string(have + NeedOfStages(promotion, promotion.Stage)));
  // Each stage takes an equal part of the slider, whatever it needs. With three views, at stage 1
  // and 5 of 20 in hand, it stands at (1 + 0.25) / 3, about 0.42. The cast keeps 5 / 20 from
  // becoming 0. There must be at least one view and a need above 0.
  slider->SetNormalizedValue((promotion.Stage + static_cast<float>(have) / promotion.NeedResource->Count()) /
                             awards.size());
}

DESCRIBE(SaleChainAlikeAwardHint) {
  BASE(RandomQuestPromotionHint);
  FIELDS(dropList, dropListItemOriginal);
}

void SaleChainAlikeAwardHint::Fill(const RandomQuestPromotion& promotion) {
  for (int stage = 0; stage < std::ssize(promotion.Awards); ++stage) {
    for (const Ptr<Resource>& award : AwardsOfStage(promotion, stage)) {
      const std::optional<int> entityId = EntityOfAward(*award);
      if (!entityId) continue;
      Text& row = Instantiate(*dropListItemOriginal, &*dropList);
      // An award of 3 adds " x3" to the name, an award of 1 adds nothing.
      row.SetText(InReadingOrder({Localization::GetEntityName(*entityId),
                                  award->Count() > 1 ? Format(" x{}", award->Count()) : ""}));
      SetShown(row, true);
    }
  }
  dropList->SetActive(true);
}

DESCRIBE(RepeatableStageHint) {
  BASE(RandomQuestPromotionHint);
  FIELDS(itemPrefab, layout, tooltipText);
}

void RepeatableStageHint::Fill(const RandomQuestPromotion& promotion) {
  // Awards must not be empty, or the index is -1 and the lookup throws.
  const int lastStage = static_cast<int>(promotion.Awards.size()) - 1;
  AddResourceElements(AwardsOfStage(promotion, lastStage), *itemPrefab, *layout);
  const auto* chain = dynamic_cast<const RandomQuestChainPromotion*>(&promotion);
  if (chain && !chain->RepeatableTooltipKey.empty())
    tooltipText->SetText(Localization::Loc(chain->RepeatableTooltipKey));
}

// --- Of a contest

DESCRIBE(LeaderboardAwardHint) {
  BASE(TooltipPanel);
  FIELDS(itemPrefab, entityItemPrefab, layout);
}

void LeaderboardAwardHint::Init(const Resources& resources, const OpenButtons& openButtons) {
  Init(openButtons);
  for (const Ptr<Resource>& award : resources) {
    if (const std::optional<int> entityId = EntityOfAward(*award)) {
      Instantiate(*entityItemPrefab, &*layout).Find<LeaderboardEntityAward>()->Init(*entityId);
    } else {
      AddResourceElements({award}, *itemPrefab, *layout);
    }
  }
}

DESCRIBE(LeaderboardEntityAward) {
  BASE(Component);
  FIELDS(image, lootImage, lootCount, lootDate, productionTime);
}

void LeaderboardEntityAward::Init(int entityId) {
  IconsManager::Instance->SetEntityThumbToImage(*image, entityId);
  const Ptr<Production> production = FirstProductionOf(entityId);
  if (!production) return;
  productionTime->SetText(
      Localization::LocEx("#EVERY_TIME_DESC", static_cast<int>(production->Time.TotalHours()) % 24));
  const Loot* outcome = LimitedOutcomeOf(*production);
  // Without a dated outcome the image is hidden, and the count and date are left as the prefab has
  // them.
  SetShown(*lootImage, outcome);
  if (!outcome) return;
  ShowGain(*outcome->Resource, *lootImage, *lootCount);
  lootDate->SetText(Localization::GetTillDate(*outcome->DateFinishUtc));
}

}  // namespace Ostrel
