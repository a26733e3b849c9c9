#pragma once

#include "core/constants/city_game.h"
#include "platform/scenes/scene_object.h"
#include "platform/stream/event.h"

namespace platform {
class Button;
class Image;
class Text;
}  // namespace platform

namespace Ostrel {

class EntityData;
class LocalizationComponent;
class WaitingSpinner;

// Where four different chips become a building.
class DailyBonusCasinoPanel final : public platform::Component {
 public:
  static void Describe(platform::Description<DailyBonusCasinoPanel>);

  void Init(const ChipsEntityBonusData& bonus);
  void ShowTip(bool forceReceive);  // forced: there is no way back
  void InitBackTo(platform::SceneObject& back);
  void ReceiveCasino();
  platform::Event<> OnCasinoReceived;

 private:
  void OnEnable() override;
  void GoBack();
  void UpdateValues();
  void UpdateList(const EntityData& building);

  platform::Ref<platform::SceneObject> ReceiveButton, content, back_;
  std::vector<platform::Ref<platform::SceneObject>> ChipsReceivedMarks;
  platform::Ref<platform::Text> count, IconName, awardBuilding;
  platform::Ref<platform::Image> Icon;
  platform::Ref<LocalizationComponent> time;
  std::vector<platform::Ref<platform::Button>> backButtons;
  platform::Ref<WaitingSpinner> waitingSpinner;

  ChipsEntityBonusData chipsEntityBonusData{};
};

}  // namespace Ostrel
