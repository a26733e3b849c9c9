#include "city/quests/bingo/bingo_panels.h"

#include "city/config/languages/localization.h"
#include "city/hud/audio/city_audio_controller.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/ways_out.h"
#include "city/profile/profile_controller.h"
#include "city/quests/bingo/bingo_controller.h"
#include "city/windows/window_manager.h"
#include "core/resources/resources_manager_ext.h"
#include "core/time/time_formatter.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(BingoAwardElement) {
  BASE(Component);
  FIELDS(Icon, InfoObject, Info);
  OPERATIONS(OnClick);
}

BingoAwardElement& BingoAwardElement::Create(SceneObject& layout, SceneObject& infoLayout,
                                             const ResourceRate& resourceRate, Clicked callbackClick) {
  const auto element =
      ResourcesManagerExt::InstantiatePrefab<BingoAwardElement>(*ResourcesManager::Instance, PATH, &layout);
  element->Init(resourceRate, infoLayout, std::move(callbackClick));
  return *element;
}

void BingoAwardElement::Init(const ResourceRate& resourceRate, SceneObject& infoPlace, Clicked onClick) {
  infoLayout = infoPlace;
  callbackClick = std::move(onClick);
  InfoObject->SetActive(false);
  IconsManager::Instance->SetResourceToIcon(*Icon, resourceRate.ResourceType);
  const int most = resourceRate.Rate.Max;
  const std::string name = Localization::GetResourceLoc(resourceRate.ResourceType, 1);
  Info->SetText(most > 1
                    ? Localization::LocEx("[name]: [limit] [most]",
                                          JsonObject{{"name", name}, {"limit", "#UP_TO"}, {"most", most}})
                    : name);
}

// Its words leave it, so that no neighbour covers them.
void BingoAwardElement::OnClick() {
  showed = true;
  callbackClick(*this);
  InfoObject->SetParent(&*infoLayout, Keep::World);
  InfoObject->SetActive(true);
}

void BingoAwardElement::OnUpdate() {
  if (showed) InfoObject->SetPosition(Object().Position());
}

void BingoAwardElement::AnotherElementCick() {
  showed = false;
  InfoObject->SetParent(&Object(), Keep::World);
  InfoObject->SetActive(false);
}

// --- BingoRewardHelpPanel

DESCRIBE(BingoRewardHelpPanel) {
  BASE(TooltipPanel);
  FIELDS(Layout, LayoutHelp);
  OPERATIONS(OnClickClose);
}

void BingoRewardHelpPanel::Init(const OpenButtons& openButtons) {
  TooltipPanel::Init(openButtons);
  TheWindows().OnBackButton.Add(this, &TooltipPanel::Close);
  for (const ResourceRate& award : TheBingo().Awards)
    listAwards.push_back(BingoAwardElement::Create(*Layout, *LayoutHelp, award,
                                                   {this, &BingoRewardHelpPanel::OnClickElement}));
}

void BingoRewardHelpPanel::InitBack() {
  _back = ResourcesManagerExt::InstantiatePrefab(*ResourcesManager::Instance, BACK_PREFAB_PATH,
                                                 Object().Parent());
  _back->MoveFirst();
}

void BingoRewardHelpPanel::OnClickElement(BingoAwardElement& element) {
  for (const auto& other : listAwards)
    if (&*other != &element) other->AnotherElementCick();
  CityAudioController::Instance->PlaySound(AudioClipType::GenericClick);
}

// --- BingoRemoveQuestTooltip

DESCRIBE(BingoRemoveQuestTooltip) {
  BASE(TooltipPanel);
  FIELDS(removeButton, cancelButton, timerTextField, contentRect, rects);
}

void BingoRemoveQuestTooltip::Init(Button& openButton, BingoQuest& quest, int slot) {
  Init(OpenButtons{openButton.Object()});
  bingoQuest = quest;
  timerTextField->SetText(TimeFormatter::RunningTimeToString(
      TheBingo().DeleteQuestTimeout, RunningTimeFormat::HHMMSS, StaticTimeFormat::SHORT));
  contentRect->SetAnchoredPosition(rects.at(slot)->AnchoredPosition());
  removeButton->OnClick.Add(this, &BingoRemoveQuestTooltip::OnClickRemove);
  cancelButton->OnClick.Add(this, &TooltipPanel::Close);
}

void BingoRemoveQuestTooltip::OnClickRemove() {
  if (bingoQuest && bingoQuest->IsOpen() && !bingoQuest->GettingAward) bingoQuest->Drop(true);
  Close();
}

// --- HelpPanelWithBonus

DESCRIBE(HelpPanelWithBonus) {
  BASE(Component);
  FIELDS(questAwardField, tableAwardField);
}

void HelpPanelWithBonus::OnWake() {
  const BingoController& bingo = TheBingo();
  const Resource& ofQuest = *bingo.QuestAwards.at(0);
  const auto ofLine = std::ranges::find_if(
      bingo.Awards, [&](const ResourceRate& award) { return award.ResourceType.Type == ofQuest.Type; });
  questAwardField->SetText(Format("+{}", ofQuest.Count()));
  tableAwardField->SetText("+" + (ofLine == bingo.Awards.end() ? MinMaxRate() : ofLine->Rate).ToString());
}

// --- PagedTooltip

DESCRIBE(PagedTooltip) {
  BASE(TooltipPanel);
  FIELDS(Pages, ButtonMsg);
  OPERATIONS(OnNextClick);
}

void PagedTooltip::Init(Button& openButton) {
  Init(OpenButtons{openButton.Object()});
  ShowPage(0);
}

void PagedTooltip::ShowPage(int page) {
  currentPage = page;
  for (int i = 0; i < std::ssize(Pages); ++i) Pages[i]->SetActive(i == page);
}

void PagedTooltip::OnNextClick() {
  if (IsLastPage()) return Object().Destroy();
  ShowPage(currentPage + 1);
  if (IsLastPage()) ButtonMsg->SetText(Localization::Loc("#BINGO_FULL_RULES_CLOSE"));
  CityAudioController::Instance->PlaySound(AudioClipType::GenericClick);
}

}  // namespace Ostrel
