#pragma once

#include "city/entities/rendering/entity_renderer.h"

namespace platform {
class FilmPlayer;
}  // namespace platform

namespace Ostrel {

// One animation of an entity: a template with a film, found by its model, the build step and the direction.
class AnimationRenderer final : public platform::Counted {
 public:
  struct Pathes {
    std::string path;     // of the template, without "_pref"
    std::string pathTex;  // of its pictures, without "_tex"
  };
  static Pathes MakePathes(std::string_view animationModel, const ShownStep& buildStep, Direction direction,
                           bool simpleModel, std::string_view stepAnimationModel);
  // Has its pictures made before they are needed. A sleeping copy stays below the holder.
  static void GetAnimationAsyncPreload(std::string_view animationModel, const ShownStep& buildStepNumber,
                                       Direction direction, platform::SceneObject& holder, bool simpleModel,
                                       std::string_view stepAnimationModel, Vestra::Callback<> callBack = {});

  AnimationRenderer(const AnimationWish& wish, EntityRenderer& renderer,
                    platform::Ptr<AnimationRenderer> oldRenderer);

  const std::string AnimationModel;
  const ShownStep BuildStep;
  platform::Ref<platform::FilmPlayer> Animation;  // once it has arrived
  platform::Ref<platform::SceneObject> ClipObject;

  void GetAnimationAsync();
  bool IsLoaded() const { return loaded; }
  // Whether the wish is for another animation than this one.
  bool CheckForUpdate(std::string_view animationModel, Direction dir, const ShownStep& buildStepNumber) const;
  void AddCallback(Vestra::Callback<platform::Ref<AnimationRenderer>> callback);

  void Replay();  // one that plays once and has come to its end
  void SetOwner(EntityRenderer& owner) { renderer = owner; }
  void SetVisible(bool visible);
  void SetSortingLayerName(SortingLayers layer);
  void SetSortingOrder(int order);  // of its entity, above which it lies

  void Destroy(bool removeFromParent = false);
  bool Destroyed() const { return destroyed_; }

 private:
  void OnInstance(platform::SceneObject& instance);
  platform::Renderer& Drawer() const;

  platform::Ref<EntityRenderer> renderer;
  const bool simpleModel;
  const std::string stepAnimationModel_;
  const Pathes pathes_;
  std::vector<Vestra::Callback<platform::Ref<AnimationRenderer>>> callBackList;
  platform::Ptr<AnimationRenderer> oldRenderer;  // seen until this one is
  bool loaded = false, destroyed_ = false;
};

}  // namespace Ostrel
