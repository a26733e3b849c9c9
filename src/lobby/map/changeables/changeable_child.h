#pragma once

#include <optional>
#include <vector>

#include "core/constants/lobby_objects.h"
#include "platform/draw/world/renderer.h"
#include "platform/motion/tweens/tween.h"

// The parts of an object whose look the player chooses.
namespace Vestra {

class GDEChangeableObjectData;
class PlaceableObjFacade;
class SpriteFlash;
struct ChangeableChildData;

using SceneObjects = std::vector<platform::Ref<platform::SceneObject>>;
void SwitchAll(const SceneObjects& objects, bool on);

// How a look is put on or taken off.
struct LookSwitch {
  bool fromInit = true;  // without bounce and dust
  // What depends on this kind, or on this decoration, shows although the player may not own it.
  ChangeableType forceChangeableType = ChangeableType::Flowers_0;
  std::string forceKey;
};

// What shows for a while in place of an object's usual parts.
struct ChangeableChildAppearFXData {
  static void Describe(platform::Description<ChangeableChildAppearFXData>);
  SceneObjects goList, goListOff;
  float appearTime = 5;

  bool HaveEffect() const { return !goList.empty() || !goListOff.empty(); }
  void Begin();
  void End();
  void SetActiveDatas();
  bool IsActive(std::size_t index) const { return index < isActive.size() && isActive[index]; }
  bool IsActiveOff(std::size_t index) const { return index < isActiveOff.size() && isActiveOff[index]; }

 private:
  std::vector<bool> isActive, isActiveOff;  // as they were when it began
};

// What a look shows and hides.
struct ChangeableObjects {
  static void Describe(platform::Description<ChangeableObjects>);
  SceneObjects goList, goListOff;
  std::vector<platform::Ref<PlaceableObjFacade>> placeableListOff;
  std::optional<ChangeableChildAppearFXData> appearFXData;
};

// More of a look, for the player who owns the decorations of another kind too.
struct ChangeableChildAdditionalData : ChangeableObjects {
  static void Describe(platform::Description<ChangeableChildAdditionalData>);
  ChangeableType changeableType{};

  platform::Ref<GDEChangeableObjectData> GetChangeableObjectData() const;
  void Show(bool show) const;
};

// A sprite that bounces and flashes, and where it rests.
struct ChangeableChildImageFXData {
  explicit ChangeableChildImageFXData(platform::SpriteRenderer& renderer);
  void Bounce() const { Bounce(localPos.y); }
  void Bounce(float restY) const;
  platform::Ref<SpriteFlash> ActiveFlash() const;

  platform::Ref<platform::SpriteRenderer> spriteRenderer;
  platform::Vector3 localPos, localScale;
};

// One look of one part.
struct ChangeableChildImageData : ChangeableObjects {
  static void Describe(platform::Description<ChangeableChildImageData>);
  platform::Ptr<platform::Sprite> image, spriteAfter;
  platform::Vector3 localPos;
  std::vector<ChangeableChildAdditionalData> additionalDatas;

  void ObjectOnOff(const ChangeableChildData& parent, bool onOff, const LookSwitch& how = {});
  // Its objects come and go with their animations. With force all additional ones show.
  void ObjectOnOffAsync(const ChangeableChildData& parent, bool onOff, const LookSwitch& how, bool force);
  bool HaveObjects(const ChangeableChildAdditionalData& changeable, const ChangeableChildData& parentData,
                   bool onOff, const LookSwitch& how) const;

  void TryChangeFX(bool onOff) const;
  void ChangeFinished(bool onOff) const;
  void TryFlash() const { ChangeFinished(true); }
  void TryFlashLoop(bool onOff) const;
  void AddSpriteRenderers(const platform::Ptr<platform::Material>& material = {});  // once

 private:
  void Prepare(const ChangeableChildData& parent);
  void Finish(const ChangeableChildData& parent, bool onOff, const LookSwitch& how, bool force) const;
  void AddSpriteFlash(const platform::Ptr<platform::Material>& material) const;

  std::vector<ChangeableChildImageFXData> _spriteRenderers, _spriteRenderersOff;
  bool hasRenderers_ = false;
  int _index = -1;  // among the looks of its part
};

struct ChangeableChildData {
  static void Describe(platform::Description<ChangeableChildData>);
  platform::Ref<platform::SpriteRenderer> spriteRenderer;  // none: the looks only switch objects
  std::vector<ChangeableChildImageData> imageDatas;
};

// The sprite of a part, which can return to what its template shows.
class ChangeableChildFacade {
 public:
  explicit ChangeableChildFacade(const platform::Ref<platform::SpriteRenderer>& renderer);

  platform::Ref<platform::SpriteRenderer> Renderer() const { return rest_ ? rest_->spriteRenderer : nullptr; }
  void Change(platform::Ptr<platform::Sprite> sprite, const platform::Vector3& localPos) const;
  void Rollback() const;
  void ResetScale() const;
  void SetOnOff(bool onOff) const;
  void SetAlpha(float alpha) const;
  void Flash() const;
  void Bounce(std::optional<float> restY) const;

  platform::Tween colorTweener;

 private:
  std::optional<ChangeableChildImageFXData> rest_;
  platform::Ptr<platform::Sprite> defaultSprite;
};

}  // namespace Vestra
