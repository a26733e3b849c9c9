#pragma once

#include "platform/loop/task.h"
#include "platform/scenes/scene_object.h"
#include "platform/stream/stream.h"

namespace platform {
class Button;
class Image;
}  // namespace platform

namespace Ostrel {

class AvatarBehaviour;
class BuildingEntity;
class ExtraBlinking;
class HelpInfo;
class LocalizationComponent;

// A friend stands over the buildings that he has helped. Once the player accepts, he goes from one to the
// next.
class HelpTooltip final : public platform::Component {
 public:
  static void Describe(platform::Description<HelpTooltip>);
  static constexpr std::string_view PATH_PREFAB = "Prefabs/Tooltips/HelpTooltip";

  void Init(Ostrel::HelpInfo& helpInfo);
  platform::Ptr<Ostrel::HelpInfo> HelpInfo;
  platform::Event<> OnSelectedTooltip;

  void OnClick() { SetOpened(!IsOpened()); }
  bool IsOpened() const { return buttonsPanel->IsSwitchedOn(); }
  void CloseButtonsPanel() { SetOpened(false); }
  void StartHelpIfNotStarted();
  void Decline();

 private:
  using Buildings = std::vector<platform::Ref<BuildingEntity>>;
  const Buildings& Helped();  // made anew only after a change of the helps or of the buildings
  Buildings MakeListCanHelpBuildings();
  platform::Ref<BuildingEntity> NextBuilding();  // may be empty: all are busy
  void SetOpened(bool opened);
  void SetOutline(bool on);
  void OnLateUpdate() override;
  void OnDestroy() override { SetOutline(false); }
  platform::Task<> HelpAll();
  void LeavesItsPlace();  // a second tap on it is not for the land behind
  platform::Task<> MoveTo(platform::Ref<BuildingEntity> building);
  platform::Task<> Help(platform::Ref<BuildingEntity> building);

  platform::Ref<LocalizationComponent> label;
  platform::Ref<platform::Button> button;
  platform::Ref<platform::Image> avatarBorder;
  platform::Ref<AvatarBehaviour> avatar;
  platform::Ref<platform::SceneObject> body, buttonsPanel;

  Buildings helped_, outlined_;
  bool isListOld_ = true;
  std::vector<platform::Ptr<ExtraBlinking>> blinkingTweens;
  platform::Vector3 place_;  // on the map
  bool active = false;
};

// One tooltip for each friend whose help waits on the location that is shown.
class HelpTooltipManager final : public platform::Counted {
 public:
  void Init();
  bool GoBack();  // closes the open question, if there is one
  platform::Event<> OnSelectedTooltipEvent;

 private:
  void UpdateTooltips();
  void CreateTooltip(HelpInfo& helpInfo);
  void ClearTooltips();

  std::vector<platform::Ref<HelpTooltip>> helpTooltips;
  bool isAtHome_ = false;
};

}  // namespace Ostrel
