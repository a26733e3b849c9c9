#pragma once

#include "city/config/resource.h"
#include "city/hud/audio/audio_clip_type.h"
#include "city/hud/tooltips/animated_tooltip.h"

namespace platform {
class Graphic;
}  // namespace platform

namespace Ostrel {

class Entity;
enum class PayConfirmType;

// Each has the template of its name below Prefabs/Tooltips/ActionTooltips.
ENUM(ActionTooltipType, DeleteRotate, DeleteRoads, Delete, PlaceRotate, Place, MoveRotate, Move, SpeedUp,
     CooldownSpeedUp, DecorTime, BuyExpansion, NoRoad, RemoveObstaclePrice, DemolishBonus, BeaconTooltip);

// Offers what can be done with one thing of the map. It stands on the canvas and stays over that thing.
class ActionTooltip : public AnimatedTooltip {
 public:
  static void Describe(platform::Description<ActionTooltip>);
  ActionTooltip();
  ~ActionTooltip() override;

  AudioClipType OpenSound = AudioClipType::PopUpSmallOpen, CloseSound = AudioClipType::PopUpSmallClose;

  virtual void Init(Ostrel::Entity& entity);
  virtual void SetInfo(const std::string& /*nameInfo*/) {}
  virtual void SetPrice(const Resources& /*price*/) {}
  virtual bool ShouldHideEntityTooltip() const { return true; }
  void SetInteractable(bool value);
  virtual void GoBack() { Close(); }  // by the back key

  const platform::Ptr<Ostrel::Entity>& Entity() const { return entity; }  // empty for a piece of land

 protected:
  static constexpr float kDock = 390;    // as high as the HUD's buttons at the lower edge
  static constexpr float kColumn = 168;  // as wide as those at the left edge

  void OnLateUpdate() override;
  void OnClose() override;
  void UntilClose(platform::Ptr<platform::Tie> subscription) {
    whileOpen_.push_back(std::move(subscription));
  }
  void StandOver(const Ostrel::Entity& shown);
  static std::string NameOfKind(int entityId);

  platform::Ptr<Ostrel::Entity> entity;
  PayConfirmType payConfirmType;

 private:
  std::vector<platform::Ptr<platform::Tie>> whileOpen_;
};

}  // namespace Ostrel
