#pragma once

#include "platform/container/need.h"
#include "platform/motion/tweens/ease.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

// They keep the city in mind while the player merges.
namespace Vestra {

class MergeBoardController;
class ScreenController;
class UIViewController;

// Leads to the quests of the city, and tells when some can be handed in.
class CityQuestButton final : public platform::Component {
 public:
  static void Describe(platform::Description<CityQuestButton>);

  static bool HasMainQuestTip();  // the building that the story asks for can be paid

 private:
  void OnWake() override;
  void Refresh();

  platform::Ref<platform::SceneObject> _notifier, _mainNotifier;
  platform::Ref<platform::Text> _notifierCount;
  platform::Need<MergeBoardController> _boardManager;
};

// Slides in when that building can be paid, once for each quest. A tap leads to it.
class CityBuildingTips final : public platform::Component {
 public:
  static void Describe(platform::Description<CityBuildingTips>);

  void Show(bool instantly);
  void Hide(bool instantly);
  bool IsOpen() const { return _state != State::Closed; }

 private:
  INNER_ENUM(State, Closed, Opened, Runing);

  void OnInjected() override;
  void RefreshState();
  void RefreshCanvas();
  void SetIcon(int entityId);
  void SlideTo(float x, bool instantly, State then);

  platform::Ref<platform::RectTransform> _root;
  platform::Ref<platform::Text> _title;
  platform::Ref<platform::Image> _icon;
  platform::Ref<platform::SceneObject> _loader;
  platform::Ref<platform::Button> _btn;
  platform::Ref<platform::Canvas> _canvas;
  float _duration = 0.4f, _showTime = 6;
  platform::Ease _ease = platform::Ease::OutCubic;

  platform::Need<ScreenController> _screenManager;
  platform::Need<UIViewController> _viewController;
  State _state = State::Closed;
};

}  // namespace Vestra
