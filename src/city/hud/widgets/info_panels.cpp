#include "city/hud/widgets/info_panels.h"

#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization.h"
#include "city/config/languages/localization_component.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/ui_controller.h"
#include "city/hud/widgets/entity_yield.h"
#include "city/hud/widgets/resource_element.h"
#include "core/resources/resources_manager_ext.h"
#include "core/time/time_formatter.h"
#include "platform/content/terms.h"
#include "platform/object/described.h"
#include "platform/ui/controls/page_view.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "platform/ui/layout/layout.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(ProfitTooltipItem) {
  BASE(Component);
  FIELDS(title, decorPanel, decorPanelText, timePanel, timePanelText, profitElement, profitsLayout);
}

void ProfitTooltipItem::Init(const EntityData& entity) {
  title->SetAsLangKey(Localization::GetEntityNameTag(entity.Id));
  const std::optional<std::string> bonus = DecorBonusText(entity);
  decorPanel->SetActive(bonus.has_value());
  if (bonus) decorPanelText->SetAsFunc([bonus] { return *bonus; });

  const EntityYield yield = EntityYield::Of(entity);
  profitsLayout->SetActive(!yield.Rates.empty());
  for (const ResourceRate& rate : yield.Rates) ResourceElement::Create(rate, *profitElement, *profitsLayout);
  timePanel->SetActive(yield.Time.has_value());
  if (yield.Time)
    timePanelText->SetAsFunc(
        [time = *yield.Time] { return TimeFormatter::StaticTimeToString(time, StaticTimeFormat::SHORT); });
}

DESCRIBE(ProfitTooltip) {
  BASE(TooltipPanel);
  FIELDS(entityListingLayout, itemPrefab);
}

void ProfitTooltip::Init(const std::vector<EntityResource>& offeredEntities, const OpenButtons& openButtons) {
  Init(openButtons);
  for (const EntityResource& offered : offeredEntities) {
    ProfitTooltipItem& row = Instantiate(*itemPrefab, &*entityListingLayout);
    row.Object().SetActive(true);
    row.Init(*offered.EntityData);
  }
  StandInFront(*openButtons.at(0));
}

DESCRIBE(DropTooltip) {
  BASE(TooltipPanel);
  FIELDS(entityTitle, dropInfo, dropInfoText, layout, layoutItem);
}

void DropTooltip::Init(const EntityData& entityData, const OpenButtons& openButtons) {
  Init(openButtons);
  entityTitle->SetAsLangKey(Localization::GetEntityNameTag(entityData.Id));
  const EntityYield yield = EntityYield::Of(entityData);
  layout->SetActive(!yield.Rates.empty());
  for (const ResourceRate& rate : yield.Rates) {
    SceneObject& item = Instantiate(*layoutItem, &*layout);
    item.SetActive(true);
    item.FindBelow<Text>(Inactive::Include)->SetText(rate.Rate.ToString());
    IconsManager::Instance->SetResourceToIcon(*item.FindBelow<Image>(Inactive::Include), rate.ResourceType);
  }
  dropInfo->SetActive(yield.Time.has_value());
  dropInfoText->SetText(yield.ForTimeText());
  StandInFront(*openButtons.at(0));
}

DESCRIBE(DropTooltipWithEntity) {
  BASE(DropTooltip);
  FIELD(image);
}

void DropTooltipWithEntity::Init(const EntityData& entityData, const OpenButtons& openButtons) {
  DropTooltip::Init(entityData, openButtons);
  IconsManager::Instance->SetEntityThumbToImage(*image, entityData.Id);
}

DESCRIBE(MessageTooltip) {
  BASE(TooltipPanel);
  FIELD(textField);
}

void MessageTooltip::Init(std::string_view langKey, const OpenButtons& openButtons) {
  textField->SetAsLangKey(langKey);
  Init(openButtons);
}

DESCRIBE(PagedHintTooltipPage) {
  BASE(Component);
  FIELDS(dotOn, dotOff, dotButton);
}

DESCRIBE(PagedHintTooltip) {
  BASE(TooltipPanel);
  FIELDS(swipeRect, prevPageButton, nextPageButton, pages);
}

void PagedHintTooltip::OnWake() {
  TooltipPanel::OnWake();
  prevPageButton->OnClick.Add(this, [this] { ScrollToPage(pageIndex - 1); });
  nextPageButton->OnClick.Add(this, [this] { ScrollToPage(pageIndex + 1); });
  for (int index = 0; index < std::ssize(pages); ++index)
    pages[index]->dotButton->OnClick.Add(this, [this, index] { ScrollToPage(index); });
  swipeRect->OnSelectionChanged.Add(this, &PagedHintTooltip::ShowPage);
}

void PagedHintTooltip::ScrollToPage(int index) {
  if (index != pageIndex && index >= 0 && index < std::ssize(pages)) swipeRect->ScrollTo(index);
}

void PagedHintTooltip::ShowPage(int index) {
  pageIndex = index;
  for (int page = 0; page < std::ssize(pages); ++page) {
    pages[page]->dotOn->SetActive(page == index);
    pages[page]->dotOff->SetActive(page != index);
  }
  prevPageButton->Object().SetActive(index > 0);
  nextPageButton->Object().SetActive(index < std::ssize(pages) - 1);
}

DESCRIBE(BlueprintTooltipPanel) {
  BASE(TooltipPanel);
  FIELDS(button, itemIcon, hintTriangle);
}

BlueprintTooltipPanel& BlueprintTooltipPanel::CreateTooltip(SceneObject& hintButton, const Resource& item,
                                                            float hintTrianglePosX,
                                                            Vestra::Callback<> buttonAction) {
  auto& panel = *ResourcesManagerExt::InstantiatePrefab<BlueprintTooltipPanel>(*ResourcesManager::Instance,
                                                                               PREFAB_PATH, &hintButton);
  panel.Init(item, hintButton, hintTrianglePosX, hintButton, std::move(buttonAction));
  panel.Object().SetParent(&UIController::Instance->UI(), Keep::World);
  return panel;
}

void BlueprintTooltipPanel::Init(const Resource& item, SceneObject& pointedAt, float hintTrianglePosX,
                                 SceneObject& openButton, Vestra::Callback<> buttonAction) {
  Init(OpenButtons{openButton});
  if (button) {
    button->OnClick.Add(this, [this, buttonAction] {
      Close();
      buttonAction();
    });
  }
  parent = pointedAt;
  IconsManager::Instance->SetResourceToIcon(*itemIcon, item);
  RebuildLayout();
  Object().SetParent(&pointedAt, Keep::Local);
  // It reaches from the button to the middle of the window, so in Arabic to the other side.
  RectTransform& rect = RectTransform::Of(Object());
  const bool isMirrored = Terms::IsRightToLeft();
  if (isMirrored) rect.SetPivot({1 - rect.Pivot().x, rect.Pivot().y});
  Object().SetLocalPosition(
      {rect.Width() / (isMirrored ? 2.0f : -2.0f), RectTransform::Of(pointedAt).Height() / 2});
  hintTriangle->SetAnchoredPosition(
      {isMirrored ? rect.Width() - hintTrianglePosX : hintTrianglePosX, hintTriangle->AnchoredPosition().y});
}

void BlueprintTooltipPanel::OnUpdate() {
  TooltipPanel::OnUpdate();
  if (!parent) Object().Destroy();
}

}  // namespace Ostrel
