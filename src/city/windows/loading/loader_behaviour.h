#pragma once

#include <string>

#include "platform/motion/tween.h"
#include "platform/object/enum.h"
#include "platform/scenes/scene_object.h"

namespace platform {
class Slider;
class Text;
}  // namespace platform

namespace Ostrel {

ENUM(LoaderType, LoadGame, ToFriend, Home);

// A loading screen: how far it is, and for the support who plays.
class LoaderBehaviour : public platform::Component {
 public:
  static void Describe(platform::Description<LoaderBehaviour>);

  virtual void Init(LoaderType) {}
  void SetProgressInstantly(float value);
  void SetProgress(float desireValue, float duration);

  void SetPlayerId(const std::string& platformId, const std::string& gameId, const std::string& mergeId);
  void SetIDFA(const std::string& id);
  void SetVersionNumber(const std::string& version);
  void SetLoadingTag(const std::string& tag);
  std::string GetLoadingTag() const;

 private:
  static constexpr float MinDurationToDesireValue = 0.1f;  // seconds

  void OnWake() override;

  platform::Ref<platform::Slider> ProgressBar;
  platform::Ref<platform::Text> ProgressField, PlayerID, IDFA, VersionNumber, LoadingTag;
  platform::Ref<platform::SceneObject> PreloaderPlaceHolder;
  platform::Tween tween;
};

}  // namespace Ostrel
