#include "lobby/map/interactions/map_download_obj.h"

#include "lobby/map/map_controller.h"
#include "platform/draw/world/renderer.h"
#include "platform/object/described.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/input/button.h"
#include "scene/fades.h"
#include "scene/helpers/collections.h"

namespace Vestra {

using namespace platform;

DESCRIBE(MapDownloadView) {
  BASE(Component);
  FIELDS(_slider);
}
DESCRIBE(MapDownloadInteractionObj) { BASE(InteractionObj); }
DESCRIBE(MapDownloadObj) {
  BASE(Component);
  FIELDS(MapKey, _goCloud, _rendererDummy, _mapDownloadInteractionObj, progress);
}

void MapDownloadView::OnUpdated(float value) { _slider->SetValue(Clamp01(value)); }

void MapDownloadInteractionObj::Init(MapDownloadObj& cloud) { cloud_ = cloud; }

void MapDownloadInteractionObj::OnClicked() {
  Object().SetActive(false);
  if (cloud_) cloud_->TryDownload().OwnedBy(cloud_);
}

void MapDownloadObj::OnStart() {
  if (_mapDownloadInteractionObj) _mapDownloadInteractionObj->Init(*this);
  WaitForMap().OwnedBy(this);
}

Task<> MapDownloadObj::WaitForMap() {
  co_await Until(MapController::IsInitialized);
  CheckObject(true);
}

// What was fetched on another day lies on the device, and needs no cloud any more.
void MapDownloadObj::CheckObject(bool fromInit) {
  MapController& map = *MapController::Instance;
  if (!(fromInit ? map.ContainsArea_Download(MapKey) : map.ContainsArea(MapKey))) return;
  if (_mapDownloadInteractionObj) _mapDownloadInteractionObj->Object().SetActive(false);
  if (fromInit) return Object().SetActive(false);
  StartFX().OwnedBy(this);
}

// After a failure the sign is back, for another try.
Task<> MapDownloadObj::TryDownload() {
  if (progress) {
    progress->Object().SetActive(true);
    progress->StartDownload();
  }
  const bool hasCome =
      co_await MapController::Instance->Init_MapAreaAsync(MapKey, {this, &MapDownloadObj::OnUpdated});
  if (progress) progress->Object().SetActive(false);
  if (_mapDownloadInteractionObj) _mapDownloadInteractionObj->Object().SetActive(!hasCome);
}

void MapDownloadObj::OnUpdated(float value) const {
  if (progress) progress->OnUpdated(value);
}

Task<> MapDownloadObj::StartFX() {
  auto sprites = _goCloud->FindAllBelow<SpriteRenderer>();
  if (_rendererDummy) AppCommonUtils::TryAdd(sprites, _rendererDummy);
  std::vector<Task<>> fades;
  for (const Ref<SpriteRenderer>& sprite : sprites) fades.push_back(AppCommonUtils::Fade(sprite, false, 1));
  for (const Task<>& fade : fades) co_await fade;
}

}  // namespace Vestra
