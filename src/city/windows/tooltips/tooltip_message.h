#pragma once

#include <deque>
#include <optional>

#include "core/results/callback.h"
#include "platform/motion/tweens/tween.h"
#include "platform/object/enum.h"
#include "platform/scenes/scene_object.h"

namespace platform {
class RectTransform;
class Text;
}  // namespace platform

namespace Ostrel {

// A few words beside a button of the HUD.
class TooltipMessage final : public platform::Component {
 public:
  static void Describe(platform::Description<TooltipMessage>);
  INNER_ENUM(Type, RightQuest, LeftQuest, DoubleTap, Expedition);

  struct Data {
    std::string Text;                  // translated
    Vestra::Callback<> Callback = {};  // for a tap
    bool DestroyOnDisable = false;
    bool HideAfterDelay = true;
    bool VibrationEnabled = false;
    platform::Ref<platform::RectTransform> Parent = {};  // none: its controller
    platform::Ref<platform::RectTransform> Target = {};  // that it points at
    bool Jumping = false;
    bool AllowWindowAndTutor = false;
    std::optional<float> Duration = {};  // seconds
  };

  platform::Event<> OnDestroyed;
  void Show(const Data& data);
  void PointAt(const platform::RectTransform& button);

 private:
  void OnDisable() override;
  void OnDestroy() override { OnDestroyed(); }
  void FitToText();

  platform::Ref<platform::Text> Field;
  platform::Ref<platform::SceneObject> tail;
  bool destroyOnDisable = false;
};

// Shows its messages one after the other, while neither a window nor a tutorial is in the way.
class TooltipMessageController : public platform::Component {
 public:
  static void Describe(platform::Description<TooltipMessageController>);
  static TooltipMessageController& CreateDoubleTapController(platform::SceneObject& go,
                                                             bool allowWindowAndTutor);

  TooltipMessage::Type Type = TooltipMessage::Type::RightQuest;

  void Show(TooltipMessage::Data data);
  virtual void ClearActive(bool showNext);
  void ClearAll();

 protected:
  // Of several that wait, the first has arranged for its turn already.
  virtual bool CanShow() const { return !activeTooltipMessage && tooltipMessagesQueue.size() == 1; }
  virtual void ShowNext(const TooltipMessage::Data& data);
  void TryShowNext();
  void KeepIfCovered();  // what a window hides comes again after it

 private:
  void OnDestroy() override { ClearAll(); }
  void OnMessageGone();

  std::deque<TooltipMessage::Data> tooltipMessagesQueue;
  platform::Ref<platform::RectTransform> pointsAt;  // the button that its messages speak of
  platform::Ref<TooltipMessage> activeTooltipMessage;
  TooltipMessage::Data shown_;  // what the active one, or the last one, says
  platform::Ptr<platform::Tie> waiting_;
};

}  // namespace Ostrel
