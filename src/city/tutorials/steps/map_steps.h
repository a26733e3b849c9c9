#pragma once

#include "city/tutorials/entity_highlighter.h"
#include "city/tutorials/tutorial_step.h"
#include "platform/loop/task.h"
#include "platform/motion/tweens/tween.h"

// Steps that lead the finger to something on the map.
namespace Ostrel {

class BuildingEntity;
class Entity;
class EntityBehaviour;
class EntityState;
struct IMapObject;

ENUM(MapStepAbility, None, ClickEntity, LongClickEntity, Zoom, ExpansionClick);

using EntityGetter = Getter<platform::Ptr<Entity>>;
EntityGetter Always(platform::Ptr<Entity> entity);

// Tells the map which touches it may take.
class MapTutorialStep : public TutorialStep {
 public:
  explicit MapTutorialStep(const TutorialStepOptions& options = {}, bool canDragCamera = false)
      : TutorialStep(options), canDrag(canDragCamera) {}

  platform::Ref<EntityBehaviour> EntityBeh;  // none: all can be touched
  Ostrel::MapStepAbility MapStepAbility = Ostrel::MapStepAbility::ClickEntity;
  virtual bool CanPassClick(const platform::Ref<IMapObject>& mapObject) const;

 protected:
  void OnStartStep() override;
  void OnEndStep() override;

  // The camera stops, and nothing arrives, when the step ends on the way.
  void ScrollTo(Vestra::Vector2i cell, Vestra::Callback<> arrived);
  void PointAtEntity();

  bool blockAll = false;

 private:
  const bool canDrag;
  bool hasScrolled_ = false;
};

// Finds its entity when it starts. Without one on the map the tutorial ends.
class MapEntityTutorialStep : public MapTutorialStep {
 public:
  MapEntityTutorialStep(EntityGetter entityGetter, const TutorialStepOptions& options,
                        bool canDragCamera = false)
      : MapTutorialStep(options, canDragCamera), entityGetter(std::move(entityGetter)) {}

  platform::Ptr<Ostrel::Entity> Entity() const { return entity ? entity : entityGetter(); }

 protected:
  void OnStartStep() override;
  void OnEndStep() override;
  virtual bool Validate() { return ValidateEntity(entity); }
  virtual bool ValidateEntity(const platform::Ptr<Ostrel::Entity>& found);
  virtual void OnValidationFailed() { EndCurrentTutorial(); }
  virtual void Start(Ostrel::Entity& target) = 0;

  Vestra::Vector2i Cell() const;
  void PinEntity();  // it cannot be picked up until the step ends
  void FinishOnTap();

  platform::Ptr<Ostrel::Entity> entity;

 private:
  const EntityGetter entityGetter;
  bool isPinned_ = false;
};

using HolePreparation = Vestra::Callback<Hole&, platform::SceneObject&>;  // just before it points at that

ENUM(ClickTrigger, Click, StateChange, Any, AnyClick);

struct ClickBuildingOptions {
  TutorialStepOptions step = {};
  Vestra::Vector2i offsetCam = {};
  ClickTrigger triggerType = ClickTrigger::Click;
  bool cameraMoveEnabled = true;
  bool mergeHandClick = false;       // the guide's hand instead of the hole's pointer
  bool changeBuildingStage = false;  // it also ends when a pause of the construction is over
  HolePreparation callbackInitHole = {};
};

class TStepToClickBuilding final : public MapEntityTutorialStep {
 public:
  using TriggerType = ClickTrigger;
  explicit TStepToClickBuilding(EntityGetter entityGetter, const ClickBuildingOptions& options = {})
      : MapEntityTutorialStep(std::move(entityGetter), options.step), options_(options) {}
  explicit TStepToClickBuilding(Ostrel::Entity& clickEntity, const ClickBuildingOptions& options = {});
  explicit TStepToClickBuilding(int entityId, const ClickBuildingOptions& options = {});

  static platform::Ptr<Ostrel::Entity> FindEntityById(int entityId);  // in the city that is shown

 private:
  void Start(Ostrel::Entity& target) override;
  void OnStateChanged(const platform::Ptr<EntityState>& state);
  void Point(bool withHand);

  const ClickBuildingOptions options_;
};

// Ends when the building is finished; at once when there is no such site.
class TStepBuild final : public MapTutorialStep {
 public:
  TStepBuild(const TutorialStepOptions& options, int entityId, bool scrollCamera,
             Vestra::Callback<> callbackBuildNextStep = {}, Vestra::Vector2i cameraOffset = {})
      : MapTutorialStep(options),
        entityId(entityId),
        scrollCamera(scrollCamera),
        onBuildNextStep(std::move(callbackBuildNextStep)),
        cameraOffset(cameraOffset) {}

  static platform::Ref<BuildingEntity> FindSite(int entityId);

 private:
  void OnStartStep() override;
  void Point();
  void OnBuildNextStep();

  const int entityId;
  const bool scrollCamera;
  const Vestra::Callback<> onBuildNextStep;
  const Vestra::Vector2i cameraOffset;
};

struct WaitStateOptions {
  TutorialStepOptions step = {};
  std::optional<Vestra::Vector2i> camPosition = {};  // none: the entity's cell
  bool canDragCamera = false, moveCamera = true;
};

class TStepBuildingWaitState : public MapEntityTutorialStep {
 public:
  using StatePredicate = bool (*)(const EntityState&);
  TStepBuildingWaitState(EntityGetter entityGetter, StatePredicate statePredicate,
                         const WaitStateOptions& options = {})
      : MapEntityTutorialStep(std::move(entityGetter), options.step, options.canDragCamera),
        statePredicate(statePredicate),
        options_(options) {}
  TStepBuildingWaitState(int entityId, StatePredicate statePredicate, const WaitStateOptions& options = {});

 protected:
  void Start(Ostrel::Entity& target) override;
  virtual void OnCamArrived() { PointAtEntity(); }

 private:
  const StatePredicate statePredicate;
  const WaitStateOptions options_;
};

// Ends when the business begins to work.
class FillBusinessStep final : public TStepBuildingWaitState {
 public:
  explicit FillBusinessStep(int entityId, const WaitStateOptions& options = {});

 private:
  void Start(Ostrel::Entity& target) override;
};

// Ends when each of the entities has been tapped, in any order.
class StepToClickAnyEntity final : public MapTutorialStep {
 public:
  using Entities = std::vector<platform::Ptr<Entity>>;
  explicit StepToClickAnyEntity(Getter<Entities> entitiesGetter, const TutorialStepOptions& options = {})
      : MapTutorialStep(options), entitiesGetter(std::move(entitiesGetter)) {}

  platform::Event<> OnClickedEntity;
  bool CanPassClick(const platform::Ref<IMapObject>& mapObject) const override;

 private:
  struct EntityAdjustmentsHolder {
    explicit EntityAdjustmentsHolder(Entity& marked);
    void Clear();

    platform::Ptr<Entity> entity;
    EntityHighlighter clickableHighlight;
    platform::Tween blinking;
  };

  void OnStartStep() override;
  void OnEndStep() override;
  void OnInteract(Entity& tapped, bool isBuildingMode);

  const Getter<Entities> entitiesGetter;
  std::vector<EntityAdjustmentsHolder> entityAdjustments;
};

// Unless it is given a bubble, it shows a hand that holds.
class EntityLongClickTutorialStep final : public MapEntityTutorialStep {
 public:
  explicit EntityLongClickTutorialStep(EntityGetter entityGetter,
                                       std::optional<Vestra::Vector2i> placeCam = {},
                                       const TutorialStepOptions& options = {});

 private:
  void Start(Ostrel::Entity& target) override;
  void OnCamArrived();

  const std::optional<Vestra::Vector2i> placeCam;
};

// Ends when the energy that the player has for this friend is used up.
class TStepHelpInFriendTown final : public MapTutorialStep {
 public:
  explicit TStepHelpInFriendTown(Vestra::Callback<> callbackFinished = {},
                                 Vestra::Callback<> callbackStart = {}, bool canDragCamera = true)
      : MapTutorialStep({std::move(callbackFinished), std::move(callbackStart), false}, canDragCamera) {}

 private:
  void OnStartStep() override;

  int currentHelps = 0, maxHelps = 0;
};

// Nothing can be touched until the window is queued or open. It gives up a while after a request would have,
// or goes on without the window when that is no longer to be expected.
class WaitWindowOpen final : public MapTutorialStep {
 public:
  explicit WaitWindowOpen(std::string_view windowName, Getter<bool> isStillExpected = {});

 private:
  static constexpr int STEP_SPAN_MS = 100, WAIT_TIMES = 400;
  void OnStartStep() override;
  platform::Task<> Wait();
  bool IsWaiting() const;

  const std::string windowName;
  const Getter<bool> isStillExpected;
};

}  // namespace Ostrel
