#pragma once

#include <span>
#include <string>
#include <vector>

#include "city/map/moving_objects/moving_object.h"
#include "city/map/sorting_layers.h"
#include "platform/scenes/component.h"

namespace platform {
class Animator;
class SpriteRenderer;
}  // namespace platform

namespace Ostrel {

// Shows one moving object after the other, all of one kind. Between them it is switched off.
class MObjectBehaviour : public platform::Component {
 public:
  static void Describe(platform::Description<MObjectBehaviour>);

  bool IsFreeFor(Ostrel::VectorType type) const;
  void Init(MovingObject& mObj);

 protected:
  struct Placing {
    SortingLayers layer = SortingLayers::delimiter_a;
    int order = 0;
    bool isMirrored = false;
  };
  static Placing PlacingOf(const MovingObject& mObj);

  virtual void Begin(const MovingObject& mObj, const Placing& placing) = 0;
  virtual void UpdatePos(const MovingObject& obj);
  virtual void UpdateDirection(DirectionsFull) {}
  void SetMirrored(bool isMirrored);

 private:
  void OnObjectDestroy();

  Ostrel::VectorType VectorType = Ostrel::VectorType::empty;
};

// A car: from the front or from behind.
class MObjectBehaviourSingle final : public MObjectBehaviour {
 public:
  static void Describe(platform::Description<MObjectBehaviourSingle>);
  void LoadPicture(std::string basePicture);

 private:
  void Begin(const MovingObject& mObj, const Placing& placing) override;
  void UpdatePos(const MovingObject& obj) override;
  void LoadPictureByDirection(DirectionsFull dir);

  std::string basePicture_;
  platform::Ref<platform::SpriteRenderer> render;
};

// A train: a row of pictures.
class MObjectBehaviourMulti final : public MObjectBehaviour {
 public:
  static void Describe(platform::Description<MObjectBehaviourMulti>);
  void LoadPicture(std::span<const std::string> pictures);

 private:
  void Begin(const MovingObject& mObj, const Placing& placing) override;
  void UpdatePos(const MovingObject& obj) override;
  void ChangeLayerOfNextWagon(const MovingObject& train);

  std::vector<platform::Ref<platform::SpriteRenderer>> renderers;
  std::size_t changedWagons = 0;
};

// A model whose animator has a trigger for each side from which it is seen.
class MObjectBehaviourAnimation final : public MObjectBehaviour {
 public:
  static void Describe(platform::Description<MObjectBehaviourAnimation>);
  void PreLoadPictures(std::string_view model);

 private:
  void Begin(const MovingObject& mObj, const Placing& placing) override;
  void UpdateDirection(DirectionsFull dir) override;

  platform::Ref<platform::Animator> animator;
};

}  // namespace Ostrel
