/*
 * Compares the player's stock of one resource with the amount needed and, while it falls short,
 * offers a tooltip with a hint. Init subscribes the widget to the resource count, and ShowCount
 * redraws everything that depends on it. The tooltip's button closes it and starts the tutorial
 * for that resource.
 */
#include "city/hud/widgets/need_resource_widget.h"

#include "city/config/languages/localization_component.h"
#include "city/economy/currency_manager.h"
#include "city/hud/hints/hint_text_factory.h"
#include "city/hud/icons/icons_manager.h"
#include "city/profile/profile_controller.h"
#include "city/tutorials/tutorial_controller.h"
#include "core/widgets/city_texts.h"
#include "core/widgets/widget_extensions.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(NeedResourceTooltip) {
  BASE(TooltipPanel);
  FIELDS(showButton, hintTextField);
}

void NeedResourceTooltip::Init(Ptr<Resource> needed, const OpenButtons& openButtons) {
  resource = needed;
  hintTextField->SetAsFunc([needed] { return HintTextFactory::GetCollectResourceHint(*needed); });
  showButton->OnClick.Add(this, [this] {
    Close();
    TheTutorials().StartResourceTutorial(resource->ResourceType());
  });
  TooltipPanel::Init(openButtons);
  // at(0) throws on an empty list, so the caller must pass at least one button. OpenTooltip passes
  // exactly one.
  StandInFront(*openButtons.at(0));
}

DESCRIBE(NeedResourceWidget) {
  BASE(Component);
  FIELDS(iconImage, countTextField, checkMark, helpSign, tooltipPrefab, tooltipLayout, tooltipButton,
         enoughColor, noEnoughColor);
}

void NeedResourceWidget::Init(Ptr<Resource> needResource) {
  resource = std::move(needResource);
  // Init may be called again for another resource. Without the cut, the former subscription would
  // go on calling ShowCount with counts of the old one.
  if (counts_) counts_->Cut();
  counts_ = TheCurrencies()
                .ObserveResourceCount(resource->ResourceType())
                .Subscribe(this, &NeedResourceWidget::ShowCount);
  IconsManager::Instance->SetResourceToIcon(*iconImage, *resource);
  // Clearing first keeps a repeated Init from opening several tooltips at one click.
  tooltipButton->OnClick.Clear();
  tooltipButton->OnClick.Add(this, &NeedResourceWidget::OpenTooltip);
}

void NeedResourceWidget::ShowCount(int have) {
  const int need = resource->Count();
  isReady_ = have >= need;
  std::string color;
  (isReady_ ? enoughColor : noEnoughColor).WithAlpha(1).Spell(color);
  // A surplus is not shown: with 5 needed, having 8 reads 5/5, while having 3 reads 3/5 with just
  // the 3 coloured.
  countTextField->SetText(isReady_ ? Format("<color={0}> {1}/{1}</color>", color, need)
                                   : Format("<color={}> {}</color>/{}", color, have, need));
  if (isReady_) Utils::SetOutlineDarkGreen(*countTextField);
  tooltipButton->SetInteractable(!isReady_);
  checkMark->SetActive(isReady_);
  helpSign->SetActive(!isReady_);
}

void NeedResourceWidget::OpenTooltip() {
  Instantiate(*tooltipPrefab, &*tooltipLayout)
      .Find<NeedResourceTooltip>()
      ->Init(resource, {tooltipButton->Object()});
}

}  // namespace Ostrel
