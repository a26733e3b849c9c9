#pragma once

#include "city/map/input/handlers/entity_input_handler.h"

namespace Ostrel {

class BuildingEntity;
class BuildingState;
class UFOIsometricData;
enum class TooltipType;

// Who hears of a tap on the bubble over an entity.
struct ITooltipClickHandler {
  virtual void OnTooltipClick(TooltipType type) = 0;

 protected:
  ~ITooltipClickHandler() = default;
};

// What a tap on a building does in each of its states.
class BuildingInputHandler : public EntityInputHandler, public ITooltipClickHandler {
 public:
  explicit BuildingInputHandler(BuildingEntity& entity);

  void OnClick() override;
  void OnBuildingModeClick() override;
  bool Interact() override;
  void OnTooltipClick(TooltipType type) override;

 protected:
  virtual void InteractViaTooltip(TooltipType) { Interact(); }
  // The window of its kind, if that is due now. It is asked only while the building works and has no news.
  virtual bool OpenFeature() { return false; }
  BuildingEntity& Building() const;

 private:
  bool CanInteract() const;
  bool InteractByState();
  void OnBuildStateClick(const BuildingState& state);
};

class AdministrationInputHandler final : public BuildingInputHandler {
  using BuildingInputHandler::BuildingInputHandler;
  bool OpenFeature() override;
};

class FortuneWheelInputHandler final : public BuildingInputHandler {
  using BuildingInputHandler::BuildingInputHandler;
  bool OpenFeature() override;
};

// The first tap shows which shops can be stocked, and the second one stocks this.
class BusinessInputHandler final : public BuildingInputHandler {
  using BuildingInputHandler::BuildingInputHandler;
  bool OpenFeature() override;
};

class MultipleBusinessInputHandler final : public BuildingInputHandler {
  using BuildingInputHandler::BuildingInputHandler;
  bool OpenFeature() override;
};

class ClubInputHandler final : public BuildingInputHandler {
  using BuildingInputHandler::BuildingInputHandler;
  bool OpenFeature() override;
};

class FactoryInputHandler final : public BuildingInputHandler {
  using BuildingInputHandler::BuildingInputHandler;
  bool OpenFeature() override;
};

// A tap on its bubble collects all that is ready.
class ProductionQueueInputHandler : public BuildingInputHandler {
  using BuildingInputHandler::BuildingInputHandler;
  void InteractViaTooltip(TooltipType type) override;
  bool CollectAll();
};

class CraftInputHandler final : public ProductionQueueInputHandler {
  using ProductionQueueInputHandler::ProductionQueueInputHandler;
  bool OpenFeature() override;
};

class OrderboardInputHandler final : public BuildingInputHandler {
 public:
  using BuildingInputHandler::BuildingInputHandler;
  bool Interact() override;
};

class SeaOrderBoardInputHandler final : public BuildingInputHandler {
 public:
  using BuildingInputHandler::BuildingInputHandler;
  bool Interact() override;
};

// The saucer follows the finger, and can be flung.
class UFOInputHandle final : public BuildingInputHandler {
 public:
  static constexpr int kEntityId = 3013;
  using BuildingInputHandler::BuildingInputHandler;

  void OnLongClick(float progress) override;
  bool OnDragBegin() override;
  void OnDrag(const platform::Vector3& delta) override;
  void Up(bool isDragging) override;

 private:
  UFOIsometricData& Flight() const;

  double StartTime = 0;
  platform::Vector2 startMove;
};

}  // namespace Ostrel
