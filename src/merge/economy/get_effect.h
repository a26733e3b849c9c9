#pragma once

#include "core/constants/items.h"
#include "core/constants/merge_game.h"
#include "merge/economy/invalidate.h"
#include "platform/container/need.h"
#include "platform/loop/task.h"
#include "platform/scenes/scene_object.h"

namespace platform {
class Image;
class RectTransform;
class Sprite;
}  // namespace platform

namespace Vestra {

class GDEItemData;

// A picture of what the player gets or gives, on its way. Each motion ends in the pool.
class GetEffect final : public platform::Component {
 public:
  static void Describe(platform::Description<GetEffect>);
  static constexpr float TotalDuration = 0.8f;

  static GetEffect& Spawn(platform::Ptr<platform::Sprite> icon, const platform::Vector3& fromPos,
                          platform::SceneObject& parent);
  void SetItem(platform::Ptr<platform::Sprite> sprite);

  // The counter of that kind keeps its number until it has landed.
  platform::Task<> StartSetEffect(platform::Ref<platform::SceneObject> target, bool targetScale,
                                  Invalidate::TargetType targetType);
  platform::Task<> SetEffectPopFlowerInventory();                    // rises and fades
  platform::Task<> SetScaledEffect();                                // pops and shrinks
  platform::Task<> SetScaleMergeOutEffect(platform::Vector3 toPos);  // slides into the other item

 private:
  platform::Task<> Swell();

  platform::Ref<platform::Image> _image;
};

// Lets what the player gets fly to where he will find it. It gives him nothing.
class GetEffectController final : public platform::Counted {
 public:
  static inline platform::Ref<GetEffectController> Instance;
  GetEffectController() { Instance = *this; }

  using Icon = platform::Ptr<platform::Sprite>;
  using Place = platform::Vector3;

  void Get(ItemType type, const Place& fromPos, bool isCurrentBoardItemForce = false);
  void Get(ItemType type, const Place& fromPos, platform::SceneObject& target);
  void Get(const Icon& item, const Place& fromPos);
  void Get(const Icon& item, const Place& fromPos, platform::SceneObject& target,
           std::optional<Invalidate::TargetType> invalidateType = {});
  // These return when it has landed.
  platform::Task<> GetWait(ItemType type, Place fromPos, bool isCurrentBoardItemForce);
  platform::Task<> GetAsync(Icon item, Place fromPos, platform::Ref<platform::SceneObject> target);

  void PopInventory(ItemType type, const Place& fromPos);
  void PopFlowerInventory(ItemType type, const Place& fromPos);
  void ScaledOut(ItemType type, const Place& fromPos);

  // Templates below "Effect/". The first kind returns to the pool by itself.
  void SpawnDespawnEffect(std::string_view effectName, platform::SceneObject* parent = nullptr);
  platform::Ref<platform::SceneObject> ShowPeriodicalEventObjectFx(std::string_view eventKey,
                                                                   platform::SceneObject& parent);
  platform::Ref<platform::SceneObject> ShowPeriodicalEventObjectFx(ItemCategory category,
                                                                   platform::SceneObject& parent);

  // Words and bars that come and go (effects/). Without their template nothing shows.
  void ShowText(std::string_view templateName, std::string text, const Place& fromPos);
  void ShowText_LobbyEvent(std::string_view templateName, std::string text, const Place& fromPos,
                           bool applyMultiple);
  void ShowSlider_LobbyEvent(const std::string& lobbyEvent, int from, int to);
  void ShowSlider_PeriodicalEvent(const std::string& eventKey, int from, int to, const Place& fromPos);

  // Empty when the screens have no such place.
  platform::Ref<platform::SceneObject> GetTarget(const GDEItemData& itemData,
                                                 bool isCurrentBoardItemForce) const;
  platform::Ref<platform::SceneObject> GetTarget(const Icon& item) const;

 private:
  platform::Ref<platform::SceneObject> Take(std::string_view effectName);
  platform::Ref<platform::SceneObject> Widget(const char* id) const;
  platform::Ptr<platform::Job> Fly(const Icon& icon, const Place& from,
                                   const platform::Ref<platform::SceneObject>& target,
                                   Invalidate::TargetType counter, bool pulses = true);
  GetEffect& Spawn(ItemType type, const Place& fromPos);

  platform::Need<platform::Container> _container;
  platform::NeedLater<platform::RectTransform> _transformParent{ZenId::RectTransformGetEffectParent};
};

}  // namespace Vestra
