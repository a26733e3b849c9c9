#pragma once

#include <string>
#include <vector>

#include "platform/loop/task.h"
#include "platform/object/enum.h"
#include "platform/object/math.h"
#include "platform/scenes/component.h"

namespace platform {
class Image;
class Text;
}  // namespace platform

namespace Vestra {

// Short facts for the player, without a dialog: a line appears at its place, those before it move on by one,
// and each goes once it can have been read. What the newest one says already only stays for longer.
//
//   BubbleupNoticeView::Toast(AppUtils::I2Format("Text_BoardFull"));

// One line.
class BubbleupNoticeItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<BubbleupNoticeItemView>);

  void Set(std::string text);
  bool Says(std::string_view text) const;
  platform::Task<> Fade(bool onOff, float duration);
  platform::Task<> Move(platform::Vector3 pos, float duration);  // in the view
  void SetFadeTimer(platform::Ptr<platform::Tie> timer);
  void Kill();               // hides it at once
  void Test_RegistImages();  // takes all images below it

  bool IsAlive = false;  // from its appearance to the beginning of its end

 private:
  std::vector<platform::Ref<platform::Image>> _images;
  platform::Ref<platform::Text> _text;
  platform::Ptr<platform::Tie> _timer;
};

struct IBubbleupNoticeView {
  virtual void Inc(std::string text, platform::Vector3 addPos) = 0;
  virtual void Dec() = 0;
  virtual void Clear() = 0;
};

// Notices leave by themselves: whoever keeps the handle can do nothing more with it.
class ToastData {
 public:
  ToastData() = default;
  ToastData(IBubbleupNoticeView& view, std::string text, platform::Vector3 addPos) : FX(view) {
    view.Inc(std::move(text), addPos);
  }
  void Dispose() const {
    if (FX) FX->Dec();
  }

  platform::Ref<IBubbleupNoticeView> FX;
};

class BubbleupNoticeView final : public platform::Component, public IBubbleupNoticeView {
 public:
  static void Describe(platform::Description<BubbleupNoticeView>);
  static inline platform::Ref<BubbleupNoticeView> Instance;

  // A text in the player's language. Where there is no view the device shows it.
  static ToastData Toast(std::string text, platform::Vector3 addPos = {});

  void Inc(std::string text, platform::Vector3 addPos) override;
  void Dec() override {}
  void Clear() override {}
  void Test_Toast();  // a notice of its own each time

 private:
  static constexpr float FadeTime = 0.5f, MoveTime = 0.5f, Duration = 2;  // at least

  void OnWake() override;
  void OnDisable() override;
  void FindPlaces();
  BubbleupNoticeItemView& TakeFreeLine();
  void MoveOthersOn(const platform::Vector3& addPos);
  void DismissLater(BubbleupNoticeItemView& line);
  void Dismiss(BubbleupNoticeItemView& line);
  bool IsLive(const BubbleupNoticeItemView& line) const;

  std::vector<platform::Ref<BubbleupNoticeItemView>> _toastItems;
  std::vector<platform::Ref<BubbleupNoticeItemView>> _liveToasts;  // the oldest one first
  int index = 0;                                                   // of the last one for tests
  std::vector<platform::Vector3> posList;  // of the newest notice, then of those before it
};

namespace ToastUtils {
void Show(std::string_view toastText);  // by the device itself
}

}  // namespace Vestra
