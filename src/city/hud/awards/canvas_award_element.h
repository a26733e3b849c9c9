#pragma once

#include "city/profile/awards/award_part.h"
#include "platform/loop/task.h"
#include "platform/scenes/component.h"

namespace platform {
class Image;
}  // namespace platform

namespace Ostrel {

// A part of an award in a window: it jumps, and flies to its counter.
class FlyingAwardElement : public platform::Component, public IAwardElement {
 public:
  static void Describe(platform::Description<FlyingAwardElement>);
  void Init(AwardPart& awardPart, platform::Vector3 position) override;
  void Remove() override;

 protected:
  platform::Task<> Jump();
  platform::Task<> Fly(platform::Vector3 destination, float seconds);
};

// Shows the resource itself, and says how much it is.
class CanvasAwardElement final : public FlyingAwardElement {
 public:
  static void Describe(platform::Description<CanvasAwardElement>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/Elements/CanvasAwardElement";
  static CanvasAwardElement& LoadPrefab();

  void Init(AwardPart& awardPart, platform::Vector3 position) override;
  void StartRelease(platform::Vector3 destination, Vestra::Callback<> onStartReleaseNextAward,
                    Vestra::Callback<> onEndFly) override;

 private:
  platform::Task<> Release(platform::Vector3 destination, Vestra::Callback<> onStartReleaseNextAward,
                           Vestra::Callback<> onEndFly);

  platform::Ref<platform::Image> iconImage;
};

// Is added to an object of the window that shows the award already. It flies slower, and nearly alone.
class CanvasAwardElementType2 final : public FlyingAwardElement {
 public:
  static void Describe(platform::Description<CanvasAwardElementType2>);
  void StartRelease(platform::Vector3 destination, Vestra::Callback<> onStartReleaseNextAward,
                    Vestra::Callback<> onEndFly) override;

 private:
  platform::Task<> Release(platform::Vector3 destination, Vestra::Callback<> onStartReleaseNextAward,
                           Vestra::Callback<> onEndFly);
};

}  // namespace Ostrel
