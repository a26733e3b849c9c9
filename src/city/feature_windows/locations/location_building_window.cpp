#include "city/feature_windows/locations/location_building_window.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/ground/locations_db.h"
#include "city/config/languages/localization.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/views/entity_view.h"
#include "city/feature_windows/buildings/reskin_window.h"
#include "city/feature_windows/locations/location_preview.h"
#include "city/feature_windows/quests/quests_window.h"
#include "city/map/map.h"
#include "city/profile/friend_profile_controller.h"
#include "city/profile/profile_controller.h"
#include "city/quests/quest_buildings.h"
#include "city/quests/quest_manager.h"
#include "city/windows/loading/loader_manager.h"
#include "city/windows/window_manager.h"
#include "city/windows/window_parts.h"
#include "core/resources/asset_destroyer.h"
#include "platform/draw/sprite.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "platform/ui/layout/rect_transform.h"

namespace Ostrel {

using namespace platform;

LocationBuildingData::LocationBuildingData(BuildingEntity& entity, LocationBuildingMode mode)
    : DefaultWindowInitializer(LocationBuildingWindow::PREFAB_PATH), Entity(entity), Mode(mode) {}

DESCRIBE(LocationBuildingWindow) {
  BASE(BaseWindow);
  FIELDS(RenderImage, GoButton, GoButtonText, CloseButton, BuildingButton, Loader, Arrow, WindowTitle);
}

void LocationBuildingWindow::Init(const Data& data) {
  entity = data.Entity;
  mode_ = data.Mode;
  ShowPreview(false);
  Arrow->SetActive(false);
  WindowTitle->SetText(Localization::Loc(TheDataBase().GetLocationData(entity->Location)->LocKeyName));
  GoButtonText->SetText(Localization::Loc(mode_ == Mode::Quest ? "#START" : "#GO_TO_LOCATION"));
  CloseButton->OnClick.Add(this, [this] { Close(); });
  OnOpened.Add(this, [this] { loading_ = Load().OwnedBy(this); });
  OnStartClose.Add(this, &LocationBuildingWindow::TearDown);
}

void LocationBuildingWindow::ShowPreview(bool isReady) {
  RenderImage->SetEnabled(isReady);
  Loader->SetActive(!isReady);
}

Task<> LocationBuildingWindow::Load() {
  const Vector2 size = RectTransform::Of(RenderImage->Object()).Size();
  const auto picture = New<Texture>(static_cast<int>(size.x), static_cast<int>(size.y));
  RenderImage->SetSprite(New<Sprite>(picture));
  preview_ = New<LocationPreview>(*entity, picture, Object());
  co_await preview_->WaitForAnimation();
  co_await NextFrame();
  ShowPreview(true);
  OfferDeed();
}

void LocationBuildingWindow::OfferDeed() {
  using Self = LocationBuildingWindow;
  GoButton->OnClick.Add(this, mode_ == Mode::Quest ? &Self::StartQuestHolder : &Self::StartLeaveLoadLocation);
  if (mode_ == Mode::Build) return entity->Build();
  Arrow->SetActive(true);
  entity->EntityBehaviour->EntityView->MakeBlinking();
  BuildingButton->OnClick.Add(this, mode_ == Mode::Quest ? &Self::StartQuestHolder : &Self::OpenSkins);
}

void LocationBuildingWindow::OpenSkins() {
  Arrow->SetActive(false);
  entity->EntityBehaviour->EntityView->StopBlinking();
  WindowManager->OpenWindowOnTop(ReskinWindowData(*entity, true));
}

void LocationBuildingWindow::StartQuestHolder() {
  Close();
  TheQuests().StartEntityQuestHolder(entity->Id());
  if (const auto quest = QuestOfStep(*entity, entity->CurrentBuildStepNumber()))
    QuestsWindow::OpenWindow(*quest);
}

void LocationBuildingWindow::StartLeaveLoadLocation() {
  Close();
  GoButton->SetInteractable(false);
  if (TheMap().IsFriend) return FriendProfileController::Instance->LeaveFriendCity();
  TheLoader().LoadLocationAsync(entity->Location, false);
}

void LocationBuildingWindow::TearDown() {
  if (loading_) loading_->Stop();
  ShowPreview(false);
  if (preview_) std::exchange(preview_, {})->Remove();
}

void LocationBuildingWindow::OnClose() { AssetDestroyer::UnloadUnusedAssets(); }

}  // namespace Ostrel
