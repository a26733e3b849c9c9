#include "city/hud/panels/def_hud.h"

#include <algorithm>

#include "city/config/prices/disaster_db.h"
#include "city/economy/ad_controllers.h"
#include "city/economy/disaster_controller.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/inventory.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/buildings/disaster_container.h"
#include "city/entities/buildings/production_entities.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/feature_windows/buildings/multi_production_window.h"
#include "city/feature_windows/collect/collect_items.h"
#include "city/feature_windows/collect/collect_window.h"
#include "city/hud/hear_once.h"
#include "city/hud/tooltips/actions/action_tooltip.h"
#include "city/hud/tooltips/actions/action_tooltip_controller.h"
#include "city/hud/ui_controller.h"
#include "city/hud/ways_out.h"
#include "city/map/edit_mode/entity_edit_mode_controller.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/net/network_controller.h"
#include "city/net/requests/profile_requests.h"
#include "city/offer_windows/bank/bank_sale_windows.h"
#include "city/profile/award_controller.h"
#include "city/profile/features/news_controller.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/hud/promotion_column.h"
#include "city/quests/bingo/bingo_button.h"
#include "city/quests/bingo/bingo_controller.h"
#include "city/quests/sea_order_board/sea_order_board_window.h"
#include "city/social/settings/news.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "lobby/story_events/local_event_controller.h"
#include "merge/board_views/panel/board_buttons.h"
#include "merge/guide/guide_controller.h"
#include "platform/files/key_value_file.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/text/texts.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "savedata/document/user_data.h"
#include "savedata/events/event_data_local.h"
#include "telemetry/ads/ad_placement.h"
#include "ui/game_messages.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/lobby_ui_controller.h"

namespace Ostrel {

using namespace platform;

namespace {

bool IsLemonBoardOpen() {
  const auto save = Vestra::UserData::Instance;
  return save && save->EventDataLocal->CheckEventKey("Lemon");
}

Ref<BuildingEntity> BuildingOfType(BuildingType type) {
  const Ptr<Entity> found = OwnCity().GetEntityBuildingByType(type);
  return found ? found->As<BuildingEntity>() : nullptr;
}

}  // namespace

DESCRIBE(DefHud) {
  BASE(HudBehaviour);
  FIELDS(alphaModeToggle, WarehouseButton, FireButton, CollectTips, CollectItemText, ShopNotifier,
         AwardAdButton, goldNum, AwardMail, mailRed, mailRedCount);
  FIELDS(bingoButtonLayout, seaOrderBoardButtonLayout, boatStationButtonLayout, boardLemonButtonLayout,
         boardLemonMark);
  OPERATIONS(OnBuildingModeClick, BuildingModeOff, OnFireButtonClicked, OnCollectButtonClick);
}

void DefHud::Init() {
  HudBehaviour::Init();
  ShowDisasterButton(DisasterType::fire, TheProfile().DisasterController->IsDisastering(DisasterType::fire));
  alphaModeToggle->OnValueChanged.Add(
      this, [](bool on) { TheMap().EntityEditModeController->ActivateAlphaMode(on); });
  CreateBingoButton();
  SetSeaOrderBoardButton();
  SetBoatStationButton();
  SetBoardLemonButton();
  AwardAdButton->OnClick.Add(this, &DefHud::OnAwardAdButtonClick);
  const bool hasHelpers = std::ranges::any_of(
      kCollectItems, [](const auto& kind) { return TheInventory().GetItemCount(kind.itemId) > 0; });
  if (Preferences().GetInt(COLLECT_TIP_SHOWN) == 1 || !hasHelpers) CollectTips->SetActive(false);
  if (CollectItemText) CollectItemText->SetActive(false);
  CheckEditorModeChange();
  AwardMail->OnClick.Add(this, [] {
    if (!TheWindows().IsWindowInQueueOrOpen(MailListWindow::PREFAB_PATH))
      TheWindows().AddWindowToQueue(MailListWindow::PREFAB_PATH, TheNews().GetAllMail());
  });
  UpdateMailReward();
}

void DefHud::InitActions() {
  HudBehaviour::InitActions();
  UntilClose(TheBingo().OnMainStatusChanged.Add(this, &DefHud::OnMainStatusChanged));
  DisasterController& disasters = *TheProfile().DisasterController;
  UntilClose(disasters.OnDisasterStart.Add(
      this, [this](const DisasterData& disaster) { ShowDisasterButton(disaster.DisasterType, true); }));
  for (auto* end : {&disasters.OnDisasterCure, &disasters.OnDisasterEnd}) {
    UntilClose(end->Add(
        this, [this](const DisasterData& disaster) { ShowDisasterButton(disaster.DisasterType, false); }));
  }
  UntilClose(TheProfile().AdAwardController->OnRefeashAdStatus.Add(this, &DefHud::OnRefreashAdStatus));
  UntilClose(TheProfile().Level->OnLevelChanged.Add(this, &DefHud::OnRefreashAdStatus));
  OnRefreashAdStatus();
  Object().FindBelow<NewbieOfferButton>(Inactive::Include)->InitActions();
  Object().FindBelow<CashMonthCardButton>(Inactive::Include)->InitActions();
}

void DefHud::ClearTooltips() {
  HudBehaviour::ClearTooltips();
  if (BingoButton) BingoButton->ClearMessageTooltips();
}

void DefHud::UpdateMailReward() {
  const NewsController& news = TheNews();
  const auto count = std::ranges::count_if(news.GetAllMail(), [&](const NewsItemData& item) {
    return item.HasAwards() && !news.IsItemAwarded(item);
  });
  mailRed->SetActive(count > 0);
  mailRedCount->SetText(std::to_string(count));
}

void DefHud::OnCollectButtonClick() {
  Preferences().Set(COLLECT_TIP_SHOWN, 1);
  CollectTips->SetActive(false);
  CollectWindow::OpenWindow();
}

// --- The building mode

void DefHud::OnBuildingModeClick() {
  if (isEditorMode) return BuildingModeOff();
  if (isAimationInProgress) return;
  if (const auto tooltip = TheActionTooltips().Tooltip()) tooltip->Close();
  alphaModeToggle->Object().SetActive(true);
  MapInput().OnBuildingModeOn();
  OpenElements(true);
  isEditorMode = true;
  CheckEditorModeChange();
}

void DefHud::BuildingModeOff() {
  if (isAimationInProgress) return;
  isEditorMode = false;
  alphaModeToggle->SetOn(false);
  alphaModeToggle->Object().SetActive(false);
  OpenElements(false);
  MapInput().OnBuildingModeOff();
  CheckEditorModeChange();
}

bool DefHud::GoBack() {
  if (!isEditorMode && !isAimationInProgress) return HudBehaviour::GoBack();
  BuildingModeOff();
  return true;
}

void DefHud::OpenElements(bool val) {
  if (val) ClearTooltips();
  isAimationInProgress = true;
  const Vestra::Callback<bool> unlock(this, [this] { isAimationInProgress = false; });
  Appear(AnimationElements, !val, unlock);
  Appear(AnimationElementsClose, val, unlock);
}

// --- The buttons of places

void DefHud::ShowDisasterButton(DisasterType type, bool show) {
  if (type == DisasterType::fire) FireButton->Object().SetActive(show);
}

void DefHud::OnFireButtonClicked() {
  const auto fire = TheProfile().DisasterController->GetActiveDisaster(DisasterType::fire);
  if (!fire || !fire->LastTarget) return;
  if (fire->LastTarget->Location != TheMap().CurrentLocation->Id) {
    TheTutorials().OpenLocation(fire->LastTarget->Location);
    return;
  }
  TheCamera().ConstSpeedScrollCameraTo(fire->LastTarget->IsometricData->Position());
}

void DefHud::CreateBingoButton() {
  if (BingoButton) BingoButton->Object().Destroy();
  BingoButton = Ostrel::BingoButton::Create(bingoButtonLayout->Child(0));
  BingoButton->Button().OnClick.Add(this, [this] { TheBingo().ShowWindow(BingoButton->Button().Object()); });
  OnMainStatusChanged(TheBingo().MainBingoStatus());
}

void DefHud::OnMainStatusChanged(MainBingoStatus status) {
  if (BingoButton->IsBingoShop != BingoController::IsBingoShop()) return CreateBingoButton();
  bingoButtonLayout->SetActive(status > MainBingoStatus::NotEnoughLevel);
}

void DefHud::ShowWhenBuilt(SceneObject& layout, BuildingType type) {
  const auto update = [layout = Ref(layout), type] {
    const Ref<BuildingEntity> building = BuildingOfType(type);
    layout->SetActive(building && building->IsBuildingFinished());
  };
  update();
  UntilClose(TheEvents().OnBuildingFinished.Add(this, update));
}

void DefHud::SetSeaOrderBoardButton() {
  SeaOrderBoardButton = seaOrderBoardButtonLayout->FindBelow<Button>(Inactive::Include);
  ShowWhenBuilt(*seaOrderBoardButtonLayout, BuildingType::SeaOrderBoard);
  UntilClose(TheWindows().OnLastWindowClosed.Add(
      this, [] { TheTutorials().StartSeaOrderBoardTutorialIfNotFinished(); }));
  SeaOrderBoardButton->OnClick.Add(this, [] { SeaOrderBoardWindow::Create(); });
}

void DefHud::SetBoatStationButton() {
  BoatStationButton = boatStationButtonLayout->FindBelow<Button>(Inactive::Include);
  ShowWhenBuilt(*boatStationButtonLayout, BuildingType::BoatStation);
  BoatStationButton->OnClick.Add(this, [] {
    MultiProductionWindow::Open(*BuildingOfType(BuildingType::BoatStation)->As<BusinessEntity>());
  });
}

// The merge game tells only once that it is ready, and a HUD that comes after a journey has missed that.
void DefHud::SetBoardLemonButton() {
  if (Vestra::UIViewController::Instance) return FollowBoards();
  Receive<Vestra::ManagerInitialized>()
      .Filter([](const Vestra::ManagerInitialized& manager) { return manager.Key == "All"; })
      .Take(1)
      .Subscribe(this, [this] { InNextFrame(this, [this] { FollowBoards(); }); });
}

void DefHud::FollowBoards() {
  FollowLemonBoard();
  // The bank opens with a gift that is shown there.
  Vestra::GuideController::Instance->GetStep(Vestra::TutorialStep::ShopPurchase)
      .Subscribe(this, &DefHud::UpdateDailyPromotion);
}

void DefHud::FollowLemonBoard() {
  const auto update = [this] {
    const bool isOpen = IsLemonBoardOpen();
    boardLemonButtonLayout->SetActive(isOpen);
    boardLemonMark->SetActive(isOpen && Vestra::TheSave().EventDataLocal->CheckGetReward());
  };
  update();
  boardLemonButtonLayout->Find<Button>()->OnClick.Add(
      this, [] { Vestra::ButtonMoveToMissionGame::OnClicked(Vestra::MergeBoardIdent::LemonTree); });
  Receive<Vestra::UIViewPop>().Subscribe(this, update);
  Receive<Vestra::UIViewPush>().Subscribe(this, [this] { boardLemonButtonLayout->SetActive(false); });
  Vestra::LocalEventController::Instance->observableCheckEvent().Subscribe(this, update);
}

// --- Coins for a film

void DefHud::OnRefreashAdStatus() {
  AwardAdButton->Object().SetActive(TheProfile().AdAwardController->IsAdsAvailable());
}

void DefHud::OnAwardAdButtonClick() {
  AdAwardController& ads = *TheProfile().AdAwardController;
  if (!ads.IsAdsAvailable()) return;
  AwardAdButton->SetInteractable(false);
  // A film that was broken off has left them behind.
  ads.OnShowAdFinishedComplete.Remove(this, &DefHud::OnShowAdFinishedComplete);
  ads.OnShowAdComplete.Add(this, &DefHud::OnShowAdComplete);
  ads.OnShowAdFinishedComplete.Add(this, &DefHud::OnShowAdFinishedComplete);
  ads.ShowAd();
}

void DefHud::OnShowAdComplete(bool adComplete, const std::string& transactionId) {
  TheProfile().AdAwardController->OnShowAdComplete.Remove(this, &DefHud::OnShowAdComplete);
  const auto reopen = [hud = Ref(*this)] {
    if (!hud) return;
    hud->AwardAdButton->SetInteractable(true);
    hud->OnRefreashAdStatus();
  };
  if (!adComplete) return reopen();

  const auto awards = JsonArray::Of(JsonObject{{"type", "money"}, {"count", goldNum}});
  const auto request = NetworkRequests::GetAdAwardRequest(AdUtils::GetPlacementId(AdPlacementType::AD_Award),
                                                          transactionId, awards);
  NetworkController::Instance->ObserveRequest(request).Subscribe(
      ProfileController::Instance, [reopen](const Resources& granted) {
        Log("{}", Joined(granted, ", ", [](const Ptr<Resource>& award) { return award->ToString(); }));
        reopen();
      });
}

void DefHud::OnShowAdFinishedComplete(bool adComplete) {
  TheProfile().AdAwardController->OnShowAdFinishedComplete.Remove(this, &DefHud::OnShowAdFinishedComplete);
  if (adComplete)
    AwardController::GiveAwards({New<Resource>(AwardType::money, goldNum)}, ShowAwardType::window);
}

DefHud* OwnHud() { return dynamic_cast<DefHud*>(UIController::Instance->Hud().Get()); }

}  // namespace Ostrel
