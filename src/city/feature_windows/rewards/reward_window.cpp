/*
 * Builds the data for several kinds of reward window, opens them and hands over the resources at
 * the end. The static makers choose prefab, texts and callback; Show decides between opening on
 * top and queueing; Init copies the data and fills whatever parts the prefab has. OnClose then
 * passes the resources to the callback, which decides how they count. AwardWindowPrize stands
 * apart and fills fixed places with icons and counts.
 */
#include "city/feature_windows/rewards/reward_window.h"

#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization_component.h"
#include "city/hud/icons/icons_manager.h"
#include "city/profile/award_controller.h"
#include "city/profile/profile_controller.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "city/windows/window_parts.h"
#include "core/collections/sequences.h"
#include "core/constants/city_game.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(RewardWindow) {
  BASE(AppearingAwardsWindow);
  FIELDS(header, descText, portraitImage, subtitleText, okText, piggy, RewardPrefabType);
}
DESCRIBE(AwardWindowPrize) { FIELDS(parent, images, counts); }

namespace {

// Null for an empty list, for several resources and for a single one that is no item, so callers
// need just one test.
const ItemResource* OnlyItemOf(const Resources& resources) {
  return resources.size() == 1 ? dynamic_cast<const ItemResource*>(resources[0].Get()) : nullptr;
}

std::string NameOfAward(const ItemResource& item) {
  // An item that stands for an entity goes by the entity's name, any other by its own.
  const std::optional<EntityResource> entity = item.ToEntityResource();
  return Localization::Loc(entity ? Localization::GetEntityNameTag(entity->EntityData->Id)
                                  : Localization::GetItem(item.ItemId));
}

}  // namespace

// --- Its occasions

Vestra::Callback<Resources> RewardWindow::DropOnMapCallback() {
  return {ProfileController::Instance,
          [](const Resources& awards) { AwardController::Instance->GiveAwards(awards); }};
}

Vestra::Callback<Resources> RewardWindow::AddResourcesCallback() {
  return {ProfileController::Instance, &ProfileController::AddResources};
}

RewardWindow::Data RewardWindow::PromotionData(Resources resources, RewardOptions options) {
  return {PATH_PREFAB_PROMOTION, std::move(resources), std::move(options)};
}

RewardWindow::Data RewardWindow::DeprecatedCreate(const Resources& resources) {
  RewardOptions options{.Desc = Localization::Loc("#PAYMENT_SUCCESS"), .Callback = DropOnMapCallback()};
  // Cash alone gets the piggy and the offer header. An empty list passes this test too. One award
  // of another kind is enough for the other branch, where only a single item lends its name to the
  // header.
  if (std::ranges::all_of(resources, [](const auto& award) { return award->Type == AwardType::cash; })) {
    options.Header = Localization::Loc("#SPECIAL_OFFER_HEADER");
    options.ShowPiggy = true;
  } else {
    const ItemResource* item = OnlyItemOf(resources);
    options.Header = item ? NameOfAward(*item) : "";
    options.SubtitleText = LocParams{"#YOU_GOT", {}};
    options.OkText = LocParams{"#GET", {}};
  }
  return PromotionData(resources, options);
}

RewardWindow::Data RewardWindow::BingoData(Resources resources, std::string_view prefabPath) {
  return {prefabPath,
          std::move(resources),
          {.Header = Localization::Loc("#BINGO_TOOLTIP"),
           .Desc = Localization::Loc("#TREASURE_CHEST_REWARD_DESC"),
           .Callback = DropOnMapCallback()}};
}

RewardWindow::Data RewardWindow::BingoShopBingoData(std::string_view promotionPrefix, Resources resources) {
  // The prefix names both folder and prefab: "Winter" would give
  // BingoShop/Winter/WinterBingoAwardWindow.
  return BingoData(std::move(resources), Format("Prefabs/UI/Windows/Bingo/BingoShop/{}/{}BingoAwardWindow",
                                                promotionPrefix, promotionPrefix));
}

void RewardWindow::Show(const Data& rewards) {
  Ostrel::WindowManager& windows = TheWindows();
  if (windows.IsAnyWindowOpen() || TheTutorials().IsActive()) return windows.OpenWindowOnTop(rewards);
  windows.AddWindowToQueue(rewards);
}

// --- The window

void RewardWindow::Init(const Data& given) {
  // Copied, because OnClose needs the resources and the callback long after this call.
  data = given;
  header->SetText(data->Header.value_or(""));
  // Prefabs differ in their parts, so the optional ones are tested first. The header is not, and
  // each prefab must have it.
  if (subtitleText) SetShown(*subtitleText, data->SubtitleText.has_value());
  if (subtitleText && data->SubtitleText) subtitleText->Set(*data->SubtitleText);
  if (okText && data->OkText) okText->Set(*data->OkText);
  if (piggy) piggy->SetActive(data->ShowPiggy);
  if (!data->IconPath.empty()) IconsManager::Instance->SetIconToImage(*portraitImage, data->IconPath);
  if (descText) ShowDescription();
  LoadPrefabs();
}

void RewardWindow::ShowDescription() {
  const ItemResource* item = OnlyItemOf(data->Resources);
  // A given description wins; otherwise a single item may have a text of its own, and anything
  // else leaves this empty.
  descText->SetText(data->Desc.value_or(item ? GetLocalizationRewardText(item->ItemId) : ""));
  // Only a given, non-empty description replaces header and subtitle. A text derived from the item
  // stands beside them.
  if (data->Desc.value_or("").empty()) return;
  SetShown(*header, false);
  if (subtitleText) SetShown(*subtitleText, false);
}

std::string RewardWindow::GetLocalizationRewardText(int itemId) {
  using namespace ItemID;
  // The key of the item's name, such as "#CONSUME_12" for item 12, which is put into the hiring
  // message.
  const std::string name = Format("#CONSUME_{}", itemId);
  if (Vestra::Contains(std::array{DESIGNER, MECHANIC, BUILDER}, itemId))
    return Localization::LocEx("#HIRE_COLLEDGE_STUDENT_MESSAGE", name);
  if (Vestra::Contains(std::array{ENGINEER, ARCHITECT, CONSTRUCT}, itemId))
    return Localization::LocEx("#HIRE_STUDENT_MESSAGE", name);
  return "";
}

void RewardWindow::LoadPrefabs() {
  const Ptr<Template> prefab = PartAwardElement::GetPrefab(RewardPrefabType);
  for (const Ptr<Resource>& award : data->Resources) AddElement(*prefab).Init(*award, false);
}

void RewardWindow::OnClose() {
  // The data is empty if the window closes before Init has run.
  if (data) data->Callback(data->Resources);
  PlayCitySound(AudioClipType::AwardButtonClick);
}

void AwardWindowPrize::Init(const Resources& resources, Ptr<Sprite> bigImage) const {
  // DataCount is the number of places, not of resources. The big picture needs exactly one place,
  // a sprite and a simple resource type.
  if (DataCount() == 1 && bigImage && resources.at(0)->ResourceType().IsSimple()) {
    images[0]->SetSprite(bigImage);
    images[0]->SetKeepAspect(true);
    images[0]->SetNativeSize();
    if (!counts.empty()) counts[0]->SetEnabled(false);
    return;
  }
  // Goes by the places: three images need at least three resources, as at() raises when one is
  // lacking, and a fourth resource would not be shown.
  for (std::size_t i = 0; i < images.size(); ++i) {
    IconsManager::Instance->SetResourceToIcon(*images[i], *resources.at(i));
    if (i < counts.size()) counts[i]->SetText(Format("+ {}", resources[i]->Count()));
  }
}

}  // namespace Ostrel
