/*
 * Asks the player something in a popup and passes on the answer. Each call writes the texts, shows
 * the popup and ties the buttons to closing it. DialogObservable gives the OK click as a stream,
 * DialogForget subscribes to that stream itself, and DialogForgetNo uses plain click handlers for
 * both answers.
 */
#include "ui/popups/dialog_popups.h"

#include "core/reactive/click_streams.h"
#include "platform/object/described.h"
#include "platform/scenes/triggers.h"
#include "platform/stream/timing.h"
#include "scene/text_binding.h"

namespace Vestra {

using namespace platform;

DESCRIBE(DialogPopup) {
  BASE(BasePopup);
  FIELDS(_buttonOK, _textMsg, _textTitle, _textOK);
}

DESCRIBE(RequestPopup) {
  BASE(BasePopup);
  FIELDS(_buttonOK, _buttonNO, _textMsg, _textTitle, _textOK, _textCancel);
}

DESCRIBE(DialogButton) {
  BASE(Component);
  FIELDS(_termTitle, _termMsg);
}

namespace {

void ShowMessage(const Ref<Text>& text, std::string_view message) {
  // The message alone may be a term or plain text; titles and button labels are formatted as
  // terms.
  if (AppUtils::CheckI2Key(message)) {
    AppUtils::I2Format(text, message);
  } else {
    AppUtils::I2SetFont(text, message);
  }
}

}  // namespace

// --- One answer

SignalStream DialogPopup::DialogObservable(std::string_view termMsg, std::string_view termTitle,
                                           std::string_view termOK, bool buttonEnable, bool clearUiStack) {
  ShowMessage(_textMsg, termMsg);
  AppUtils::I2Format(_textTitle, termTitle);
  AppUtils::I2Format(_textOK, termOK);
  _buttonOK->Object().SetActive(buttonEnable);
  Show();
  const Ref<DialogPopup> self(*this);
  // The first click ends the stream with an answer. Being disabled ends it without one, unless the
  // view is still on the stack: a popup that hides was popped at the start of its hide, one
  // covered by another popup was not.
  return ValuesOf(_buttonOK->OnClick, *_buttonOK)
      .First()
      .Also([self, clearUiStack] {
        if (!self) return;
        if (clearUiStack) self->ClearStack();
        if (self->IsShown()) self->Hide();  // one click may answer several calls
      })
      .Until(WhenDisabled(self).Filter([self](auto) { return !self || !self->IsCovered(); }));
}

// Below another popup: the question comes back.
bool DialogPopup::IsCovered() const { return _viewManager && _viewManager->Contains(*View); }

void DialogPopup::DialogForget(std::string_view termMsg, std::string_view termTitle, std::string_view termOK,
                               bool buttonEnable, bool clearUiStack) {
  // The empty handler is enough, as the closing happens inside the stream.
  DialogObservable(termMsg, termTitle, termOK, buttonEnable, clearUiStack).Subscribe(this, [] {});
}

// --- Two answers

void RequestPopup::Fill(std::string_view termMsg, std::string_view termTitle, std::string_view termOK,
                        std::string_view termNO, bool buttonEnable) {
  ShowMessage(_textMsg, termMsg);
  AppUtils::I2Format(_textTitle, termTitle);
  AppUtils::I2Format(_textOK, termOK);
  AppUtils::I2Format(_textCancel, termNO);
  _buttonOK->Object().SetActive(buttonEnable);
  // Removes what earlier questions hung on the buttons; otherwise one click could run their
  // callbacks as well.
  _buttonOK->OnClick.Clear();
  _buttonNO->OnClick.Clear();
}

void RequestPopup::Dismiss(bool clearUiStack) {
  // The stack goes first, since Hide reads its count to choose between moving out and vanishing at
  // once.
  if (clearUiStack) ClearStack();
  Hide();
}

SignalStream RequestPopup::DialogObservable(std::string_view termMsg, std::string_view termTitle,
                                            std::string_view termOK, std::string_view termNO, Callback<> onOK,
                                            bool buttonEnable, bool clearUiStack) {
  Fill(termMsg, termTitle, termOK, termNO, buttonEnable);
  // No closes the popup but sends nothing through the stream, so the caller hears only of OK.
  _buttonNO->OnClick.Add(this, [this, clearUiStack] {
    if (IsOpen()) Dismiss(clearUiStack);
  });
  Show();
  const Ref<RequestPopup> self(*this);
  // Clicks on a popup that is not open are dropped before First, so they don't use up the single
  // answer. The filter has also tested self, which the next step uses unchecked.
  return ValuesOf(_buttonOK->OnClick, *_buttonOK)
      .Filter([self](auto) { return self && self->IsOpen(); })
      .First()
      .Also([self, clearUiStack, onOK] {
        self->Dismiss(clearUiStack);
        onOK();
      });
}

void RequestPopup::DialogForget(std::string_view termMsg, std::string_view termTitle, std::string_view termOK,
                                std::string_view termNO, Callback<> onOK, bool buttonEnable,
                                bool clearUiStack) {
  // Ends the previous question's subscription, so its onOK can't run on the new answer.
  if (_disposable) _disposable->Cut();
  _disposable =
      DialogObservable(termMsg, termTitle, termOK, termNO, std::move(onOK), buttonEnable, clearUiStack)
          .Subscribe(this, [] {});
}

void RequestPopup::DialogForgetNo(std::string_view termMsg, std::string_view termTitle,
                                  std::string_view termOK, std::string_view termNO, Callback<> onOK,
                                  Callback<> onNo, bool buttonEnable, bool clearUiStack) {
  Fill(termMsg, termTitle, termOK, termNO, buttonEnable);
  _buttonNO->OnClick.Add(this, [this, clearUiStack, onNo] {
    if (!IsOpen()) return;
    Dismiss(clearUiStack);
    onNo();
  });
  _buttonOK->OnClick.Add(this, [this, clearUiStack, onOK] {
    if (!IsOpen()) return;
    if (clearUiStack) ClearStack();
    // Unlike for No, the callback runs before Hide, so onOK still finds the popup open.
    onOK();
    Hide();
  });
  Show();
}

void RequestPopup::Hide(bool instantAction) {
  BasePopup::Hide(instantAction);
  // Drops the subscription of DialogForget after No or a hide from outside too; streams handed out
  // by DialogObservable are not held here.
  if (_disposable) _disposable->Cut();
}

// --- A button that opens the message

void DialogButton::OnStart() {
  const auto button = Object().Find<Button>();
  if (!button) return;
  // Quick repeated clicks within half a second count as one.
  UniRxAssistant::OnClickSoundAsObservable(*button).OncePer(0.5f).Subscribe(this, [this] {
    if (DialogPopup::Instance) DialogPopup::Instance->DialogForget(_termMsg, _termTitle);
  });
}

}  // namespace Vestra
