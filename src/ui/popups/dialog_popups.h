#pragma once

#include "core/results/callback.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "ui/popups/base_popup.h"

// Questions and messages. Titles and labels are terms; a message is a term or a finished text.
namespace Vestra {

// One message and an OK button. There is one such dialog in the scene, and everybody uses it.
class DialogPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<DialogPopup>);
  static inline platform::Ref<DialogPopup> Instance;

  // It is on the screen at once. OK closes it and speaks, once somebody listens; clearUiStack: what it covers
  // stays closed then.
  platform::SignalStream DialogObservable(std::string_view termMsg, std::string_view termTitle,
                                          std::string_view termOK = "Dialog_OK", bool buttonEnable = true,
                                          bool clearUiStack = true);
  void DialogForget(std::string_view termMsg, std::string_view termTitle,
                    std::string_view termOK = "Dialog_OK", bool buttonEnable = true,
                    bool clearUiStack = true);

 private:
  void Construct() override { Instance = *this; }
  bool IsCovered() const;

  platform::Ref<platform::Button> _buttonOK;
  platform::Ref<platform::Text> _textMsg, _textTitle, _textOK;
};

// The same with two answers. Each question takes the place of the one before, whose answers are forgotten.
// It takes one answer: clicks while it fades away count for nothing.
class RequestPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<RequestPopup>);

  platform::SignalStream DialogObservable(std::string_view termMsg, std::string_view termTitle,
                                          std::string_view termOK = "Dialog_OK",
                                          std::string_view termNO = "Text_Cancel", Callback<> onOK = {},
                                          bool buttonEnable = true, bool clearUiStack = false);
  void DialogForget(std::string_view termMsg, std::string_view termTitle,
                    std::string_view termOK = "Dialog_OK", std::string_view termNO = "Text_Cancel",
                    Callback<> onOK = {}, bool buttonEnable = true, bool clearUiStack = false);
  // Tells also of a no, when the dialog has begun to close; of a yes before that.
  void DialogForgetNo(std::string_view termMsg, std::string_view termTitle,
                      std::string_view termOK = "Dialog_OK", std::string_view termNO = "Text_Cancel",
                      Callback<> onOK = {}, Callback<> onNo = {}, bool buttonEnable = true,
                      bool clearUiStack = false);
  void Hide(bool instantAction = false) override;

 private:
  void Fill(std::string_view termMsg, std::string_view termTitle, std::string_view termOK,
            std::string_view termNO, bool buttonEnable);
  void Dismiss(bool clearUiStack);

  platform::Ref<platform::Button> _buttonOK, _buttonNO;
  platform::Ref<platform::Text> _textMsg, _textTitle, _textOK, _textCancel;
  platform::Ptr<platform::Tie> _disposable;
};

// Opens the message dialog with its own texts.
class DialogButton final : public platform::Component {
 public:
  static void Describe(platform::Description<DialogButton>);

 private:
  void OnStart() override;

  std::string _termTitle, _termMsg;
};

}  // namespace Vestra
