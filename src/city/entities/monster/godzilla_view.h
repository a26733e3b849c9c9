#pragma once

#include "city/entities/views/entity_view.h"

namespace Ostrel {

// A monster and her child, who walk along the highway by the animations of their model.
class GodzillaView final : public EntityView, public IMovingView {
 public:
  static constexpr std::string_view DUZID_PATH = "Prefabs/Custom/Excavations/Superzilla/";
  static std::string ModelName(bool isStarted, int buildStep);

  using EntityView::EntityView;

  bool StartAnimation(const platform::Ptr<EntityState>&, const OnAnimation& = {}) override { return false; }

  Vestra::Vector2i Position() const override;
  platform::Vector2 PixelPosition() const override;
  platform::Vector2 BoundsCenter() const override;
  platform::Vector2 BoundsSize() const override;
  platform::Ref<platform::SceneObject> MovingTransform() const override { return PartOfModel("building"); }

 private:
  void OnMade() override;
  void OnDown() override {}
  void MakeBuilding(bool visible) override;
  void OnNewQuestholder(int questId);
  void SetSortingLayer();
  platform::Ref<platform::SceneObject> PartOfModel(std::string_view name) const;

  int questholderId = -1;
  bool isStarted = false;  // her quest has begun
};

}  // namespace Ostrel
