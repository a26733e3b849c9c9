/*
 * Shows the goods one factory can make and starts the one the player picks. Init copies the
 * factory's productions into a vector, and the list fills its tiles from it by index. A tap goes
 * from ProductionItem through its callback to OnElementClickCallBack, which has the price paid
 * first; StartPaidProduction then prepares the factory, and the request to the server follows from
 * the callback given there. The last row seen is kept in a static map shared by the windows,
 * written on close and read on the next opening. A tutorial can reveal one tile and hold the list
 * still on it.
 */
#include "city/feature_windows/production/production_window.h"

#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization_component.h"
#include "city/economy/currency_manager.h"
#include "city/economy/inventory.h"
#include "city/economy/level.h"
#include "city/entities/buildings/production_entities.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/tooltips/tooltip_controller.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/profile/profile_controller.h"
#include "city/tutorials/tutorial_step.h"
#include "city/windows/lists/tile_list.h"
#include "city/windows/window_manager.h"
#include "city/windows/window_parts.h"
#include "core/constants/city_game.h"
#include "core/time/time_formatter.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/input/button.h"
#include "telemetry/analytics/events/currency_events.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(ProductionItem) {
  BASE(Component);
  FIELDS(Image, Name, Count, Time, Overlay, InfoPanel, priceLayout, LevelField, buyButton);
  OPERATIONS(OnClick);
}
DESCRIBE(ProductionWindow) {
  BASE(BaseWindow);
  FIELDS(Capture, ListView);
}

namespace {

// Two kinds of farm share one sound. A building that is not in this table keeps whatever OpenSound
// the window already had.
constexpr std::pair<int, AudioClipType> kFactorySounds[] = {
    {EntityID::TEXTILE_FACTORY_ID, AudioClipType::FactoryTextileOpen},
    {EntityID::ELECTRONICS_PLANT_ID, AudioClipType::ElectronicsPlantOpen},
    {EntityID::FARM_ID, AudioClipType::FruitFarmOpen},
    {EntityID::FRUIT_FARM_ID, AudioClipType::FruitFarmOpen},
    {EntityID::DAIRY_FARM_ID, AudioClipType::DiaryFarmOpen},
    {EntityID::CANDY_FACTORY_ID, AudioClipType::CandyFactoryOpen},
    {EntityID::CONSTRUCTION_FACTORY_ID, AudioClipType::FactoryConstructionOpen},
};

// Reports cash and money, one event for each such part. Parts of other types, such as items, are
// passed over. The two calls take the id and the reason in opposite order.
void ReportProductionPrice(const Resources& price, int entityId) {
  namespace Events = Vestra::AnalyticsController;
  const std::string id = std::to_string(entityId);
  for (const Ptr<Resource>& part : price) {
    if (part->Type == AwardType::cash)
      Events::LogEvent_Currency_JewelSpent(part->Count(), id, Events::JewelSpent::Production);
    if (part->Type == AwardType::money)
      Events::LogEvent_Currency_CoinSpent(part->Count(), Events::CoinSpent::Production, id);
  }
}

// Call this once the price has been paid, for nothing here checks or takes it. The server is told
// from the callback handed to PrepareProduction, not directly.
void StartPaidProduction(ProductionEntity& factory, Production& production) {
  const auto tellServer = [&](const Entity::Answered& answered) {
    CityServer().DoStartProduction(production.Id, factory.Id(), factory.SceneId, answered);
    TooltipController::Instance->FeedingModeOn(factory, production);
  };
  factory.PrepareProduction(production.Id, production.Time, {factory, tellServer});
  // A production without a price gives an empty list here, so nothing is reported.
  ReportProductionPrice(production.Incoming.value_or(Resources()), factory.Id());
}

}  // namespace

// --- A tile

void ProductionItem::Init(Production& shown, Vestra::Callback<Production&> onClick) {
  production = shown;
  callback = std::move(onClick);
  // The needed level itself is enough: at level 7 a good of level 7 is open and one of level 8 is
  // locked.
  const bool isOpen = TheProfile().Level->Value.Get() >= shown.Level;
  Overlay->SetActive(!isOpen);
  InfoPanel->SetActive(isOpen);
  if (!isOpen) LevelField->Set({"#NEED_LEVEL", shown.Level});
  // OnClick does not look at the level, so both buttons have to be switched off to keep a locked
  // tile from being chosen.
  Object().Find<Button>()->SetInteractable(isOpen);
  buyButton->SetInteractable(isOpen);

  IconsManager::Instance->SetItemIconToImage(*Image, shown.Icon);
  Name->SetText(Localization::Loc(shown.LocKey));
  Time->SetText(
      TimeFormatter::RunningTimeToString(shown.Time, RunningTimeFormat::HHMMSS, StaticTimeFormat::SHORT));
  ShowPrice(*priceLayout, shown.Incoming.value_or(Resources()));
  ShowHeldCount();
}

// Shows how many the player already holds of the first item among the yields. Further items are
// not counted, and a production that yields no item hides the number.
void ProductionItem::ShowHeldCount() {
  const auto& yields = production->Outcoming;
  const auto item =
      std::ranges::find(yields, AwardType::item, [](const Loot& loot) { return loot.Resource->Type; });
  SetShown(*Count, item != yields.end());
  if (item == yields.end()) return;
  const int held = TheInventory().GetItemCount(*item->Resource->ResourceType().Id);
  Count->SetText(std::to_string(held));
}

// --- The window

void ProductionWindow::AddToQueue(ProductionEntity& entity) {
  TheWindows().AddWindowToQueue(PREFAB_PATH, Ptr<ProductionEntity>(entity));
}

void ProductionWindow::Init(const Ptr<ProductionEntity>& entity) {
  productionEntity = entity;
  // An item may set it to work meanwhile; what is chosen after that would replace what it makes.
  entity->OnEntityStateChanged.Add(this, [this] { Close(); });
  // A tile's index is its position in this vector, so it has to be filled before ListView->Show
  // and keep its order afterwards.
  for (const auto& [id, production] : entity->Data->BuildingData->Productions)
    productions.push_back(production);
  Capture->SetText(Localization::Loc(Localization::GetEntityNameTag(entity->Id())));
  for (const auto& [id, sound] : kFactorySounds) {
    if (id == entity->Id()) OpenSound = sound;
  }
  const auto fill = [this](ProductionItem& tile, int index) {
    tile.Init(*productions[index], {this, &ProductionWindow::OnElementClickCallBack});
  };
  // For a building with no entry yet, the map's operator[] adds one with 0, so its list opens at
  // the first row.
  ListView->Show<ProductionItem>(this, productions.size(), fill, lastPageVisited[entity->Id()]);
}

// What is missing may be bought first, and this window may be gone by then.
void ProductionWindow::OnElementClickCallBack(Production& production) {
  // The tap is what the tutorial waits for, so the step ends here even if the payment then fails.
  if (tutorialStep) tutorialStep->Finish();
  // The window is tested before it is closed, while the start of the production does not depend on
  // it.
  const auto onPaid = [window = Ref<ProductionWindow>(*this),
                       factory = Ref<ProductionEntity>(productionEntity),
                       chosen = Ptr<Production>(production)](PayResult result) {
    // Without success nothing is started and the window stays open for another choice.
    if (result != PayResult::Success) return;
    StartPaidProduction(*factory, *chosen);
    if (window) window->Close();
  };
  // The factory's change of state is passed as the cancel signal, so a payment still pending does
  // not go on for a factory that has meanwhile been set to work.
  TheCurrencies().TryToUseResources(
      production.Incoming.value_or(Resources()), {productionEntity, onPaid},
      {.CancelObservable = productionEntity->EntityStateChangedObservable().Signal()});
}

void ProductionWindow::OnClose() {
  // A window closed before Init gave it a factory has no row to remember.
  if (productionEntity) lastPageVisited[productionEntity->Id()] = ListView->Index();
}

std::optional<TrackData> ProductionWindow::GetTrackData() const {
  return TrackData{FirstSessionTrackName::build_production, productionEntity->Id()};
}

void ProductionWindow::SetTutorial(WindowedTutorialStep& step, int productionId, TutorialStepInfo) {
  const auto found = std::ranges::find(productions, productionId, &Production::Id);
  // Ends the step before tutorialStep is set, so UnSetTutorial later finds nothing to undo.
  if (found == productions.end()) return step.AssertAndEnd(Format("there is no production {}", productionId));
  tutorialStep = step;
  // Reveal comes first because it yields the tile that the rest of the method unlocks and points
  // at.
  SceneObject& tile = ListView->Reveal(static_cast<int>(found - productions.begin()));
  step.UnlockChildren({tile});

  Button& button = tile.Find<ProductionItem>()->BuyButton();
  // The pointer's side depends on the half of the screen: with a width of 1920 the middle is 960,
  // so a button at 1200 gets 45 and one at 400, or exactly at 960, gets -45.
  const bool isOnTheRight =
      Canvas::Around(tile)->ToScreen(button.Object().Position()).x > Canvas::Screen().x / 2;
  PointAt(step, button, {.side = isOnTheRight ? 45.0f : -45.0f});
  // Keeps the revealed tile from being scrolled away from the pointer. UnSetTutorial turns the
  // list on again.
  ListView->SetEnabled(false);
}

void ProductionWindow::UnSetTutorial(WindowedTutorialStep&, int, TutorialStepInfo) {
  // The exchange empties the step, so a second call, or one without a step, leaves the list as it
  // is.
  if (std::exchange(tutorialStep, {})) ListView->SetEnabled(true);
}

}  // namespace Ostrel
