#pragma once

#include "city/windows/base_window.h"
#include "platform/loop/task.h"

namespace platform {
class Image;
class Text;
}  // namespace platform

namespace Ostrel {

class BuildingEntity;
class LocationPreview;

enum class LocationBuildingMode { Build, Quest, NewSkin };

struct LocationBuildingData : DefaultWindowInitializer {
  LocationBuildingData(BuildingEntity& entity, LocationBuildingMode mode);

  platform::Ref<BuildingEntity> Entity;
  LocationBuildingMode Mode;
};

// Shows a building of another location, alive among its neighbours, without the journey.
class LocationBuildingWindow final : public BaseWindow, public IWindowFromData<LocationBuildingData> {
 public:
  static void Describe(platform::Description<LocationBuildingWindow>);
  static constexpr std::string_view PREFAB_PATH =
      "Prefabs/UI/Windows/LocationBuildingWindow/LocationBuilding";
  using Data = LocationBuildingData;
  using Mode = LocationBuildingMode;

  using BaseWindow::Init;
  void Init(const Data& data) override;

 private:
  platform::Task<> Load();
  void OfferDeed();
  void ShowPreview(bool isReady);
  void OpenSkins();
  void StartQuestHolder();
  void StartLeaveLoadLocation();
  void TearDown();
  void OnClose() override;

  platform::Ref<platform::Image> RenderImage;
  platform::Ref<platform::Button> GoButton, CloseButton, BuildingButton;
  platform::Ref<platform::Text> GoButtonText, WindowTitle;
  platform::Ref<platform::SceneObject> Loader, Arrow;

  platform::Ptr<BuildingEntity> entity;
  Mode mode_ = Mode::Build;
  platform::Ptr<LocationPreview> preview_;
  platform::Ptr<platform::Job> loading_;
};

}  // namespace Ostrel
