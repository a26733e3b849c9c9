#include "city/hud/tooltips/actions/timer_tooltips.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/items_db.h"
#include "city/config/languages/localization.h"
#include "city/config/languages/localization_component.h"
#include "city/economy/ad_controllers.h"
#include "city/economy/client_vars.h"
#include "city/economy/entities/production_helper.h"
#include "city/economy/pay/pay_data.h"
#include "city/entities/buildings/production_entities.h"
#include "city/entities/buildings/simple_entity.h"
#include "city/entities/buildings/speed_up_helpers.h"
#include "city/entities/decor_entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/obstacle_entity.h"
#include "city/hud/hear_once.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/lists/simple_list.h"
#include "city/hud/ways_out.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/map/input/map_object.h"
#include "city/profile/features/skins_controller.h"
#include "city/profile/profile_controller.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/tooltips/tooltip_message.h"
#include "core/collections/sequences.h"
#include "core/time/time_formatter.h"
#include "core/widgets/city_texts.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

namespace {

std::string ClockText(TimeSpan left) {
  return TimeFormatter::RunningTimeToString(left, RunningTimeFormat::HHMMSS, StaticTimeFormat::SHORT);
}

void ShowNameOf(const Entity& entity, LocalizationComponent& field) {
  field.SetAsLangKey(Localization::GetEntityNameTag(entity.Id()));
}

Ptr<ISpeedUp> SpeedUpHelperOf(BuildingEntity& building) {
  using enum BuildingType;
  const BuildingType type = building.Data->BuildingData->Type;
  if (type == Factory) return New<FactorySpeedUpHelper>(*building.As<ProductionEntity>());
  if (Vestra::Contains(std::array{Simple, Business, NewResidence, Yacht, BoatStation, Unknown}, type))
    return New<CommonSpeedUpHelper>(building);
  return {};
}

bool IsTicket(const ResourceType& type) {
  const Ptr<ItemData> item = type.Type == AwardType::item ? TheDataBase().GetItemData(*type.Id) : nullptr;
  return item && item->Source == ItemSource::Ticket;
}

}  // namespace

DESCRIBE(BonusItemSpeedUp) {
  BASE(Component);
  FIELDS(Text, Icon);
}

void BonusItemSpeedUp::SetData(const Resource& award) {
  SetData({award.ResourceType(), {award.Count(), award.Count()}});
}

void BonusItemSpeedUp::SetData(const ResourceRate& rate) {
  IconsManager::Instance->SetResourceToIcon(*Icon, rate.ResourceType);
  Text->SetText(rate.Rate.ToString());
}

DESCRIBE(TimerActionTooltip) {
  BASE(SmartActionTooltip);
  FIELDS(TimerField, CostField, Slider, SpeedUpButtonImage);
}

void TimerActionTooltip::OnLateUpdate() {
  SmartActionTooltip::OnLateUpdate();
  UpdateValues();
}

void TimerActionTooltip::UpdateValues() {
  if (!speedUp || !speedUp->IsActive()) return;
  const TimeSpan left = speedUp->TimeLeft();
  const auto seconds = static_cast<int>(left.TotalSeconds());
  if (std::exchange(shownSeconds_, seconds) == seconds) return;
  if (Slider && totalTime > TimeSpan()) Slider->SetValue(1 - left.TotalSeconds() / totalTime.TotalSeconds());
  TimerField->SetText(ClockText(left));
  CostField->SetText(Localization::LocNumber(speedUp->Cost()->Count()));
}

void TimerActionTooltip::AskAgain(PayResult result, Button& button) {
  if (result == PayResult::NeedConfirm) {
    payConfirmType = PayConfirmType::IgnoreConfirm;
    TooltipMessageController::CreateDoubleTapController(button.Object(), false);
  }
  if (!blinking_.IsActive()) blinking_ = Utils::MakeBlinkingImage(*SpeedUpButtonImage);
}

// --- A production

DESCRIBE(SpeedUpTooltip) {
  BASE(TimerActionTooltip);
  FIELDS(NameField, ProductionName, Layout, SpeedUpButton, SuperBuckImage, TutorialFree, SkinButton,
         AdButton);
  OPERATIONS(SpeedUp, OnAdClick);
}

void SpeedUpTooltip::Init(Ostrel::Entity& building) {
  SmartActionTooltip::Init(building);
  ShowNameOf(building, *NameField);
  speedUp = SpeedUpHelperOf(*building.As<BuildingEntity>());
  SpeedUpButton->Object().SetActive(static_cast<bool>(speedUp));
  if (Slider) Slider->Object().SetActive(static_cast<bool>(speedUp));
  ShowYield();
  if (ProductionName) ProductionName->SetActive(false);  // the yield says it already
  UpdateValues();

  const bool costs = TheTutorials().firstStartTutorialFinished;
  TutorialFree->SetActive(!costs);
  SuperBuckImage->SetActive(costs);
  CostField->Object().SetActive(costs);

  const ProfileController& profile = TheProfile();
  SkinButton->Object().SetActive(profile.SkinsController->CanReskin(building));
  SkinButton->OnClick.Add(this, [this] { OpenReskinWindow(*entity); });
  profile.AdAccelerateController->OnShowAdComplete.Add(this, &SpeedUpTooltip::OfferFilm);
  OfferFilm();
}

// Another house's film may only just be paying.
void SpeedUpTooltip::OfferFilm() {
  AdButton->Object().SetActive(entity->As<BuildingEntity>()->TakesHelp() &&
                               TheProfile().AdAccelerateController->IsAdsAvailable());
}

void SpeedUpTooltip::ShowYield() {
  const auto current = ProductionHelper::GetCurrentLoot(*entity);
  if (!current) return;
  totalTime = current->TotalTime;
  const auto* house = entity->As<SimpleEntity>();
  std::vector<ResourceRate> rates =
      ProductionHelper::GetResourceRates(current->Loot, house ? 1 + house->TotalBonus() / 100.0f : 1);
  std::erase_if(rates, [](const ResourceRate& rate) { return IsTicket(rate.ResourceType); });
  SimpleList<BonusItemSpeedUp>(*Layout, PREFAB_PATH_ITEM)
      .SetData(rates, [](BonusItemSpeedUp& line, const ResourceRate& rate) { line.SetData(rate); });
}

void SpeedUpTooltip::SpeedUp() {
  if (!Opened() || !speedUp) return;
  speedUp->TryToSpeedUp(payConfirmType, {this, [this](PayResult result) {
                                           if (!Opened()) return;
                                           if (result == PayResult::Success) return Close();
                                           AskAgain(result, *SpeedUpButton);
                                         }});
}

void SpeedUpTooltip::OnAdClick() {
  AdAccelerateController& ads = *TheProfile().AdAccelerateController;
  if (!Opened() || !ads.IsAdsAvailable()) return;
  SpeedUpButton->SetInteractable(false);
  AdButton->SetInteractable(false);
  // A film that was watched counts, also when the tooltip has gone meanwhile.
  const auto onComplete = [tooltip = Ref(*this),
                           building = Ref(*entity->As<BuildingEntity>())](bool wasWatched) {
    if (wasWatched) building->AcceptHelp("ad_accelerate");
    if (tooltip) tooltip->Close();
  };
  TheClientVars().SaveVar("filmForBuilding", entity->SceneId);  // should the game end before the help
  HearOnce(ads.OnShowAdComplete, *entity, onComplete);
  ads.ShowAd();
}

// --- A step of construction

DESCRIBE(CooldownSpeedUpTooltip) {
  BASE(TimerActionTooltip);
  FIELDS(titleTextField, stepsTextField, speedUpButton, freeSpeedUpButton, freeSpeedUpTextField);
}

void CooldownSpeedUpTooltip::Init(Ostrel::Entity& site) {
  SmartActionTooltip::Init(site);
  auto* building = site.As<BuildingEntity>();
  if (!building) return Close(true);

  const auto helper = New<CooldownSpeedUpHelper>(*building);
  speedUp = helper;
  totalTime = helper->TimeTotal();
  titleTextField->SetText(NameOfKind(site.Id()));
  stepsTextField->SetText(Localization::LocEx("#MOBILE_CONSTRUCTION_IN_PROGRESS",
                                              JsonObject{{"current", building->CurrentBuildStepNumber() + 1},
                                                         {"total", building->BuildStepsCount()}}));
  UpdateValues();

  speedUpButton->Object().SetActive(!helper->IsFree());
  freeSpeedUpButton->Object().SetActive(helper->IsFree());
  freeSpeedUpTextField->ToUpper();
  SpeedUpButton().OnClick.Add(this, &CooldownSpeedUpTooltip::OnSpeedUpClick);
}

Button& CooldownSpeedUpTooltip::SpeedUpButton() const {
  return freeSpeedUpButton->Object().IsSwitchedOn() ? *freeSpeedUpButton : *speedUpButton;
}

void CooldownSpeedUpTooltip::OnSpeedUpClick() {
  speedUp->TryToSpeedUp(payConfirmType, {this, [this](PayResult result) {
                                           if (result != PayResult::Success)
                                             return AskAgain(result, *speedUpButton);
                                           entity->As<BuildingEntity>()->Build();
                                           Close();
                                         }});
}

// --- Those that only tell

DESCRIBE(DecorTimeTooltip) {
  BASE(ActionTooltip);
  FIELDS(TimerField, NameField);
}

void DecorTimeTooltip::Init(Ostrel::Entity& decor) {
  ActionTooltip::Init(decor);
  ShowNameOf(decor, *NameField);
  const auto& timer = *decor.As<DecorEntity>()->Timer;
  UntilClose(timer.OnTimer.Add(this, [this] { Close(); }));
  UntilClose(MapInput().OnMapClick.Add(this, [this](const Ref<IMapObject>& clicked) {
    if (!clicked || dynamic_cast<EntityBehaviour*>(&*clicked) != &*entity->EntityBehaviour) Close();
  }));
  timer.ObserveTimeLeft().Subscribe(this, [this](TimeSpan left) { TimerField->SetText(ClockText(left)); });
}

DESCRIBE(DemolishBonusTooltip) {
  BASE(SmartActionTooltip);
  FIELDS(Layout, NameField);
}

void DemolishBonusTooltip::Init(Ostrel::Entity& obstacle) {
  SmartActionTooltip::Init(obstacle);
  ShowNameOf(obstacle, *NameField);
  SimpleList<BonusItemSpeedUp>(*Layout, SpeedUpTooltip::PREFAB_PATH_ITEM)
      .SetData(obstacle.As<ObstacleEntity>()->DestroyBonus.value_or(Resources()),
               [](BonusItemSpeedUp& line, const Ptr<Resource>& bonus) { line.SetData(*bonus); });
}

DESCRIBE(BeaconTooltip) {
  BASE(SmartActionTooltip);
  FIELD(NameField);
}

void BeaconTooltip::Init(Ostrel::Entity& home) {
  SmartActionTooltip::Init(home);
  ShowNameOf(home, *NameField);
}

}  // namespace Ostrel
