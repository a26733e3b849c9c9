#pragma once

#include <map>

#include "city/hud/tooltips/tooltip_type.h"
#include "core/results/singletons.h"

namespace Ostrel {

class ActionTooltipController;
class BusinessEntity;
class DecorBonusTooltipController;
class Entity;
class EntityBehaviour;
class CivilianTooltipController;
class FeedingTooltipController;
class HelpTooltipManager;
class PreparingState;
class Production;
class ProductionEntity;
class SkinsTooltipController;
class SliderTooltip;
class TooltipBase;
enum class FriendStatus;
enum class MoveEntityAction;

// Decides what floats over each entity of the map, and owns the other families of tooltips.
class TooltipController final : public Vestra::SingletonBehaviour<TooltipController> {
 public:
  static void Describe(platform::Description<TooltipController>);
  static constexpr std::string_view Prefabs_Tooltips = "Prefabs/Tooltips/";
  static std::string GetCustomEntityTooltipPath(int entityId);

  TooltipController();
  ~TooltipController() override;
  void Init();  // before the first location is put on the map

  platform::Ptr<Ostrel::ActionTooltipController> ActionTooltipController;
  platform::Ptr<Ostrel::FeedingTooltipController> FeedingTooltipController;
  platform::Ptr<Ostrel::SkinsTooltipController> SkinsTooltipController;
  platform::Ptr<Ostrel::CivilianTooltipController> CivilianTooltipController;
  platform::Ptr<Ostrel::HelpTooltipManager> HelpTooltipManager;

  platform::Ref<TooltipBase> GetTooltip(
      const EntityBehaviour& holder) const;  // of its state, else its progress bar
  void RefreshTooltip(EntityBehaviour& holder);
  // The way into an event of the merge game. `type` names the template.
  void CreateMergeEventOpenTooltip(bool isOpen, int entityId, std::string_view type, std::string eventKey,
                                   int questId);
  void RemoveMergeEventOpenTooltips() { RemoveAll(currentEventOpens); }

  // One tap starts each of the other idle ones.
  void FeedingModeOn(ProductionEntity& productionEntity, Production& production);
  void ChargingModeOn(BusinessEntity& businessEntity);

 private:
  struct Shown {
    platform::Ref<EntityBehaviour> holder;
    platform::Ref<TooltipBase> tooltip;
  };
  using Tooltips = std::map<const EntityBehaviour*, Shown>;

  void FollowInput();
  void FollowProfile();
  void OnAdd(EntityBehaviour& holder);
  void OnMoveActionStart(EntityBehaviour& holder, MoveEntityAction action);
  void OnMoveActionFinish(EntityBehaviour& holder);
  void OnLongClickCancel(EntityBehaviour& holder);
  void OnFindTicketStarts(int ticketItemId);
  void OnFriendStatusChanged(FriendStatus status);

  platform::Ref<TooltipBase> Create(std::string_view path, EntityBehaviour& holder);
  void CreateStateTooltip(TooltipType type, EntityBehaviour& holder);
  void StartSlider(SliderTooltip& bar, EntityBehaviour& holder);
  void Show(const EntityBehaviour& holder, bool show);
  platform::Ref<EntityBehaviour> HiddenByActionTooltip() const;
  static void Remove(Tooltips& tooltips, const EntityBehaviour* holder);
  static void RemoveAll(Tooltips& tooltips);
  void DestroyAll();

  Tooltips currentTooltips, currentSliders, currentEventOpens;
  std::map<std::string, platform::Ptr<platform::Template>, std::less<>>
      templates_;  // every change of a state makes a copy
  platform::Ptr<DecorBonusTooltipController> decorBonusTooltipController;
};

}  // namespace Ostrel
