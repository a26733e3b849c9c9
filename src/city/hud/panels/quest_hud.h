#pragma once

#include <vector>

#include "platform/loop/time.h"
#include "platform/motion/tweens/tween.h"
#include "platform/scenes/component.h"

namespace platform {
class Button;
class Image;
class RectTransform;
class Slider;
class Text;
}  // namespace platform

namespace Ostrel {

class Exercise;
class LocalizationComponent;

// Counts the player's quests on the button that opens them. The button stands out while the story has no
// task, since then nothing else on the screen tells what to do next.
class QuestButtonHUD final : public platform::Component {
 public:
  static void Describe(platform::Description<QuestButtonHUD>);

  bool Init();  // false on an expedition without quests
  void Dispose();

 private:
  bool SetQuestsCount();

  platform::Ref<LocalizationComponent> CountField;              // its parent is the badge
  platform::Ref<platform::SceneObject> QuestProgressIndicator;  // stays hidden: the bubbles tell of progress
  platform::Ref<platform::Image> invitation;                    // behind the button; may be missing
  platform::Ptr<platform::Tie> newQuests_, removedQuests_;
};

// A strip with the first task of the story's present quest. The player can fold it away.
class MainQuestElementPanel final : public platform::Component {
 public:
  static void Describe(platform::Description<MainQuestElementPanel>);

 private:
  void OnWake() override;
  void OnStart() override { Refresh(); }

  void Refresh();
  void ShowDescription();
  void ShowProgress();
  void Toggle();
  void ShowFolded(bool folded);

  platform::Ref<platform::Image> _icon;
  platform::Ref<platform::SceneObject> _root, _content, _arrow, _bg2Trams;
  platform::Ref<platform::Text> _descText;
  platform::Ref<platform::Slider> _progressBar;
  platform::Ref<platform::Button> _arrowButton, _expandButton;
  platform::Ref<platform::RectTransform> _bgTrams, _arrowTrams;
  float _tweenDuration = 0.5f;
  platform::Vector2 _expandSizeDelta{660, 131}, _shrinkSizeDelta{660, 5};
  float _expandPosY = -129, _shrinkPosY = -3, _expandRotate = 0, _shrinkRotate = -180;

  bool _isExpand = true;
  platform::Tween folding_;
  int mainQuestId_ = 0;
  platform::Ptr<Exercise> _exercise;
};

}  // namespace Ostrel
