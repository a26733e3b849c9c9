#pragma once

#include "lobby/map/camera/view_tracker.h"
#include "lobby/map/interactions/interaction_obj.h"

namespace platform {
class Slider;
class SpriteRenderer;
}  // namespace platform

// What stands for an area that is not on the device yet.
namespace Vestra {

class MapDownloadObj;

class MapDownloadView final : public platform::Component {
 public:
  static void Describe(platform::Description<MapDownloadView>);
  void StartDownload() { OnUpdated(0); }
  void OnUpdated(float value);

 private:
  platform::Ref<platform::Slider> _slider;
};

// The sign on the cloud; it goes when it is tapped.
class MapDownloadInteractionObj final : public InteractionObj {
 public:
  static void Describe(platform::Description<MapDownloadInteractionObj>);

  InteractionType interactionType() const override { return InteractionType::MapDownloadInteraction; }
  void Init(MapDownloadObj& cloud);
  void OnClicked() override;

 private:
  platform::Ref<MapDownloadObj> cloud_;
};

// A cloud over the area's place, which lifts when the area has come.
class MapDownloadObj final : public platform::Component {
 public:
  static void Describe(platform::Description<MapDownloadObj>);

  const std::string& GetMapKey() const { return MapKey; }
  const platform::Property<bool>& IsView() const { return view_.IsView; }
  void CheckObject(bool fromInit);
  platform::Task<> TryDownload();
  platform::Task<> StartFX();

 private:
  void OnStart() override;
  void OnUpdate() override { view_.Follow(*this); }
  platform::Task<> WaitForMap();
  void OnUpdated(float value) const;

  std::string MapKey;
  platform::Ref<platform::SceneObject> _goCloud;
  platform::Ref<platform::SpriteRenderer> _rendererDummy;
  platform::Ref<MapDownloadInteractionObj> _mapDownloadInteractionObj;
  platform::Ref<MapDownloadView> progress;
  ViewTracker view_;
};

}  // namespace Vestra
