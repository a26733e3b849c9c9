#pragma once

#include "core/results/callback.h"
#include "core/time/timer_manager.h"
#include "platform/object/enum.h"

namespace Ostrel {

class BuildingEntity;
class DisasterData;

ENUM(DisasterStatus, preActivation, active, wait);

// Runs the disasters of one type: waits a while, sets a building on fire, and waits again when that is over.
class DisasterContainer final : public platform::Counted {
 public:
  static constexpr std::string_view FIRE_MAN_0 = "fc_animations_043_fire_icon_simple_anim_se_x2";
  static constexpr std::string_view FIRE_MAN_1 = "fc_animations_043_fire_icon_man_anim_se_x2";
  static constexpr std::string_view FIRE_MAN_2 = "fc_animations_043_fire_icon_car_anim_se_x2";
  static constexpr std::string_view FIRE = "FIRE_x2", FLOOD = "FLOOD_x2";
  static std::string_view GetFireManModel(int disasterId);  // empty when it has none

  explicit DisasterContainer(platform::Ptr<DisasterData> disaster) : data(std::move(disaster)) {}

  const platform::Ptr<DisasterData> data;
  int activationsToday = 0;
  platform::Ref<BuildingEntity> LastTarget;
  platform::Event<> OnDisasterEnd;  // the fire has burnt out

  bool IsActive() const { return status == DisasterStatus::active; }
  void StartPreActivation();
  void Activate();
  void SetBuildingBurning(BuildingEntity& target);
  void Deactivation(int sceneId, Vestra::Callback<> callback);  // it is called once the player has paid
  void OutOfTime();

 private:
  platform::Ptr<Vestra::TimerManager::ITimer> timerWait;
  DisasterStatus status = DisasterStatus::wait;
  int burningSceneId_ = 0;
  platform::DateTime day_;  // on which they are counted
};

}  // namespace Ostrel
