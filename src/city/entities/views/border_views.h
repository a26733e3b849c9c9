#pragma once

#include "city/entities/views/entity_view.h"

// Views that mark an area of the map while their entity is moved.
namespace Ostrel {

class ContinuousSelectHelper;
class ContinuousSideHelper;
class Grid;

// Shows where it may not stand: around the others of its kind.
class EntityWithBorder : public EntityView {
 public:
  using EntityView::EntityView;

 protected:
  void OnMade() override;
  void DestroyEntityView() override;
  virtual void MakeBonusRadiusBorder();
  virtual void OnMoveActionFinish();
  void RemoveBorder();

  platform::Ref<platform::SceneObject> border_;

 private:
  std::vector<platform::Ptr<Entity>> ShownGroup() const;
};

// Shows how far its bonus reaches.
class DecorEntityView : public EntityWithBorder {
 public:
  using EntityWithBorder::EntityWithBorder;

 protected:
  void OnMade() override;

 private:
  void MakeBonusRadiusBorder() override;
  void OnMoveActionFinish() override { RemoveBorder(); }
};

// A piece of road, fence or sidewalk, which joins its neighbours.
class ConnectedDecorEntityView final : public DecorEntityView {
 public:
  using DecorEntityView::DecorEntityView;
  using EntityView::UpdateView;

  // The ending of the model's name for a piece with neighbours on these sides.
  static std::string ConnectionSuffix(bool isFence, bool ne, bool nw, bool se, bool sw);
  void UpdateView(const Grid& grid);

  const platform::Ref<ContinuousSelectHelper>& SelectHelper() const { return continuousSelectHelper; }
  void CreateContinuousSideHelper();
  void RemoveContinuousSideHelper();

  void SetSelected(bool value, bool isContainingExpansionUnlocked) override;
  void SetActionSortingOrder() override;
  void UpdateSortingOrder() override;

 private:
  void OnMade() override;
  void MakeChildrenMeshes(ShownStep step, bool colliderOnly, bool visible, std::string_view suffix) override;
  void MakePiece(const Grid& grid, ShownStep step, bool visible, std::string_view suffix);
  void RemoveSelectHelper();
  void DestroyEntityView() override;

  platform::Ref<ContinuousSideHelper> continuousSideHelper;
  platform::Ref<ContinuousSelectHelper> continuousSelectHelper;
};

}  // namespace Ostrel
