#pragma once

#include "city/feature_windows/paying/question_window.h"

namespace platform {
class Text;
}

namespace Ostrel {

class LocalizationComponent;
class NotEnoughDailyCash;

enum class NotEnoughCashResult { BankButtonClicked, Cancelled, Enough };

struct NotEnoughCashData : QuestionData<NotEnoughCashResult, NotEnoughCashResult::Cancelled> {
  explicit NotEnoughCashData(int needCount, Vestra::Callback<NotEnoughCashResult> callback = {},
                             bool openBank = true, bool showInWindow = false)
      : QuestionData("Prefabs/UI/Windows/NotEnoughCashWindow", std::move(callback)),
        NeedCount(needCount),
        OpenBank(openBank),
        ShowInWindow(showInWindow) {}

  int NeedCount;  // in all
  bool OpenBank, ShowInWindow;
};

// Leads to the bank, and closes by itself once there are enough diamonds, so that the purchase goes on.
class NotEnoughCashWindow final : public BaseWindow, public IWindowFromData<NotEnoughCashData> {
 public:
  static void Describe(platform::Description<NotEnoughCashWindow>);
  using Data = NotEnoughCashData;
  using Result = NotEnoughCashResult;

  using BaseWindow::Init;
  void Init(const Data& data) override;
  void GoToBank();
  void WindowComeOnTop() override;
  std::optional<TrackData> GetTrackData() const override {
    return TrackData{FirstSessionTrackName::insufficiently_cash};
  }

 private:
  void OnCashChanged(int have);
  void OnActiveWindowChanged(platform::Ref<BaseWindow> window);
  void OnClose() override { answer_.Give(result); }

  platform::Ref<platform::Text> title, count;
  platform::Ref<LocalizationComponent> hint;
  platform::Ref<NotEnoughDailyCash> dailyCash;
  platform::Ref<platform::SceneObject> bankButton;
  int needCount_ = 0;
  bool opensBank_ = true, isEnough_ = false;
  Result result = Result::Cancelled;
  OwedAnswer<Result, Result::Cancelled> answer_;
};

}  // namespace Ostrel
