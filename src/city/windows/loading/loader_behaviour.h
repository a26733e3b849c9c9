#pragma once

#include <string>

#include "platform/motion/tweens/tween.h"
#include "platform/object/enum.h"
#include "platform/scenes/scene_object.h"
#include "platform/stream/stream.h"

namespace platform {
class Slider;
class Text;
}  // namespace platform

namespace Ostrel {

class LoadingTipsView;
class LocalizationComponent;

ENUM(LoaderType, LoadGame, ToFriend, Home);

// The line of a loading screen that says what is being fetched. It stays the same all the way.
struct DownloadDataBinder {
  static void Describe(platform::Description<DownloadDataBinder>);
  void Init() const;

  platform::Stream<std::string> DownloadTextChangedObservable = platform::Subject<std::string>();
  platform::Ref<LocalizationComponent> downloadWhatText, downloadHowManyText;
};

// A loading screen: how far it is, and for the support who plays.
class LoaderBehaviour : public platform::Component {
 public:
  static void Describe(platform::Description<LoaderBehaviour>);

  virtual void Init(LoaderType type);
  void SetProgressInstantly(float value);
  void SetProgress(float desireValue, float duration);

  void SetPlayerId(const std::string& platformId, const std::string& gameId, const std::string& mergeId);
  void SetIDFA(const std::string& id);
  void SetAttributionId(const std::string& id);
  void SetVersionNumber(const std::string& version);
  void SetLoadingTag(const std::string& tag);
  std::string GetLoadingTag() const;

 private:
  static constexpr float MinDurationToDesireValue = 0.1f;  // seconds

  void OnWake() override;

  platform::Ref<platform::Slider> ProgressBar;
  platform::Ref<platform::Text> ProgressField, PlayerID, AttributionId, IDFA, VersionNumber, LoadingTag;
  platform::Ref<platform::SceneObject> PreloaderPlaceHolder;
  platform::Ref<LoadingTipsView> tipsView;  // may be missing
  DownloadDataBinder download;
  platform::Tween tween;
};

}  // namespace Ostrel
