/*
 * Declares the holder, which runs the life of one tooltip at a time, and the controller, which
 * owns two holders and chooses between them by type. Land for sale has a holder of its own, so its
 * tooltip and that of an entity do not push each other out through MakeWayFor. Users ask the
 * controller and listen to its events, which are references to those of the holders.
 */
#pragma once

#include <map>

#include "city/hud/tooltips/actions/action_tooltip.h"

namespace Ostrel {

class EntityBehaviour;
class EntityState;
class ITooltipTarget;
enum class MoveEntityAction;

// Shows one action tooltip at a time. Another for the same target waits until the old one has gone.
class ActionTooltipHolder final : public platform::Counted {
 public:
  static constexpr std::string_view ACTION_TOOLTIPS_PREFABS_PATH = "Prefabs/Tooltips/ActionTooltips/";
  ActionTooltipHolder();
  ~ActionTooltipHolder() override;

  platform::Event<> OnTooltipStartOpening;
  platform::Event<ActionTooltip&> OnTooltipOpened;
  platform::Event<> OnTooltipClosing;  // it is still the Tooltip then
  platform::Event<> OnTooltipChanged;  // there is another one now, or none

  void LoadType(ActionTooltipType type);
  platform::Ref<ActionTooltip> GetPrefab(ActionTooltipType type) const;
  void CreateTooltip(ActionTooltipType type, ITooltipTarget& tooltipTarget);
  void OnMoveActionStart(EntityBehaviour& entityBehaviour, MoveEntityAction action);

  platform::Ref<ActionTooltip> Tooltip() const { return tooltip_; }
  std::optional<ActionTooltipType> CurrentTooltipType() const { return type_; }

 private:
  // Needs a tooltip_ to be there, as it closes that one.
  bool MakeWayFor(ActionTooltipType type, ITooltipTarget& target);
  void OnStartClose(AnimatedTooltip& closing);
  void OnClosed(const platform::Ptr<ITooltipTarget>& target);

  std::map<ActionTooltipType, platform::Ptr<platform::Template>> actionTooltipsPrefabs;
  platform::Ref<ActionTooltip> tooltip_;
  // type_ is empty whenever no tooltip is up. nextTooltipType means something only while
  // nextTooltipTarget is set.
  std::optional<ActionTooltipType> type_, nextTooltipType;
  platform::Ptr<ITooltipTarget> currentTooltipTarget, nextTooltipTarget;
  // Targets whose tooltip has begun to close but has not finished, each listed once.
  std::vector<platform::Ptr<ITooltipTarget>> closingTooltips;
};

// Opens the action tooltips. That of a piece of land can stand beside that of an entity.
class ActionTooltipController final : public platform::Counted {
  // The holders have to be declared before the event references below, because members are
  // initialised in the order of declaration and those references bind to the holders' events.
  const platform::Ptr<ActionTooltipHolder> actionTooltipContainer = platform::New<ActionTooltipHolder>();
  const platform::Ptr<ActionTooltipHolder> expansionTooltipContainer = platform::New<ActionTooltipHolder>();

 public:
  ActionTooltipController();

  void CreateTooltip(ActionTooltipType type, ITooltipTarget& tooltipTarget);
  platform::Ref<ActionTooltip> GetTooltipPrefab(ActionTooltipType type) const {
    return HolderOf(type).GetPrefab(type);
  }
  // Goes straight to the action holder, since no move or placing leads to BuyExpansion.
  void OnMoveActionStart(EntityBehaviour& entityBehaviour, MoveEntityAction action) {
    actionTooltipContainer->OnMoveActionStart(entityBehaviour, action);
  }

  // Tooltip and CurrentTooltipType speak of the action holder alone. Land has ExpansionTooltip,
  // and IsAnyShown covers both.
  platform::Ref<ActionTooltip> Tooltip() const { return actionTooltipContainer->Tooltip(); }
  std::optional<ActionTooltipType> CurrentTooltipType() const {
    return actionTooltipContainer->CurrentTooltipType();
  }
  platform::Ref<ActionTooltip> ExpansionTooltip() const { return expansionTooltipContainer->Tooltip(); }
  bool IsAnyShown() const { return Tooltip() || ExpansionTooltip(); }

  platform::Event<ActionTooltip&>& OnTooltipOpened = actionTooltipContainer->OnTooltipOpened;
  platform::Event<>& OnTooltipClosing = actionTooltipContainer->OnTooltipClosing;
  platform::Event<>& OnExpansionTooltipStartOpening = expansionTooltipContainer->OnTooltipStartOpening;
  platform::Event<ActionTooltip&>& OnBuyExpansionTooltipOpened = expansionTooltipContainer->OnTooltipOpened;

 private:
  ActionTooltipHolder& HolderOf(ActionTooltipType type) const;
  void OnEntityStateChanged(Entity& entity, EntityState& state);
};

ActionTooltipController& TheActionTooltips();

}  // namespace Ostrel
