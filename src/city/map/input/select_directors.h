#pragma once

#include <vector>

#include "city/map/input/map_object.h"
#include "core/geometry/vector2i.h"

namespace Ostrel {

class Entity;
class RemoveObstaclePriceTooltip;

// Decides which prices are shown while an obstacle is selected.
class ISelectDirector : public platform::Counted {
 public:
  virtual void OnSelected(Entity& entity) = 0;
  virtual void OnUnselected(Entity& entity, UnselectReason unselectReason) = 0;
};

// One price at a time. When its obstacle is gone, the nearest one is selected.
class SingleSelectDirector final : public ISelectDirector {
 public:
  void OnSelected(Entity& entity) override;
  void OnUnselected(Entity& entity, UnselectReason unselectReason) override;

 private:
  static platform::Ref<Entity> NextAfter(const Entity& removed);

  platform::Ref<Entity> selectedEntity;
};

// Also those of a few neighbours, so that an expedition can clear its way quickly.
class MultipleSelectDirector final : public ISelectDirector {
 public:
  static constexpr std::size_t selectionLimit = 3;
  static constexpr int offset = 2;

  void OnSelected(Entity& entity) override;
  void OnUnselected(Entity& entity, UnselectReason unselectReason) override;

  static std::vector<Vestra::Vector2i> CellsAround(const Vestra::IntRect& footprint);  // those behind it

 private:
  struct Member {
    platform::Ref<Entity> entity;
    platform::Ref<RemoveObstaclePriceTooltip> tooltip;
  };

  std::vector<Member>::iterator Find(const Entity& entity);
  void BuildGroup(Entity& tapped);
  void Highlight(const Entity& entity);
  void Drop(Entity& entity);
  void CloseGroup();
  platform::Ref<Entity> FirstStanding() const;
  platform::Ref<Entity> MemberWithTappedTooltip() const;

  std::vector<Member> selection;
};

}  // namespace Ostrel
