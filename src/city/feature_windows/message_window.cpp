/*
 * Opens a window with a message and either an OK button or a yes/no pair, and reports the outcome
 * as a bool. The texts travel in the data; Init writes them onto whichever widgets the template
 * has and keeps the callback, which OnClose calls later with the result.
 */
#include "city/feature_windows/message_window.h"

#include "city/config/languages/localization_component.h"
#include "city/windows/window_manager.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"

namespace Ostrel {

using namespace platform;

namespace {

// Without words of its own the label keeps those of the template.
void Relabel(const Ref<Text>& label, const std::optional<std::string>& words) {
  if (!label || !words) return;
  // A localized label is written through its component, and SetText is left out. The lambda keeps
  // its own copy, since words is only borrowed for this call.
  if (const auto translated = label->Object().Find<LocalizationComponent>())
    return translated->SetAsFunc([text = *words] { return text; });
  label->SetText(*words);
}

}  // namespace

MessageWindowData::MessageWindowData(std::string labelText, MessageButtons buttons,
                                     Vestra::Callback<bool> onResult)
    : DefaultWindowInitializer(MessageWindow::PREFAB_PATH),
      LabelText(std::move(labelText)),
      Buttons(buttons),
      OnResult(std::move(onResult)) {}

DESCRIBE(MessageWindow) {
  BASE(BaseWindow);
  FIELDS(Label, OkText, YesText, NoText, HeaderText, OkPanel, YesNoPanel, CloseButton, Header);
  OPERATIONS(OnOkClick, OnCancelClick);
}

void MessageWindow::MakeMessage(std::string text, Buttons buttons, Vestra::Callback<bool> callback) {
  TheWindows().OpenWindowOnTop(Data(std::move(text), buttons, std::move(callback)));
}

void MessageWindow::MakeOkMessage(std::string text, Vestra::Callback<> callback) {
  // The bool is dropped, so the callback runs the same way whether OK was clicked or the window
  // was closed otherwise.
  MakeMessage(std::move(text), Buttons::OK, {Ostrel::WindowManager::Instance, [callback] { callback(); }});
}

void MessageWindow::Init(const Data& data) {
  Init();
  onResult_ = data.OnResult;
  const bool isQuestion = data.Buttons == Buttons::YES_NO;
  Relabel(Label, data.LabelText);
  if (OkPanel) OkPanel->SetActive(!isQuestion);
  if (YesNoPanel) YesNoPanel->SetActive(isQuestion);
  // One optional text serves both layouts: it lands on the yes button of a question and on the OK
  // button otherwise.
  Relabel(isQuestion ? YesText : OkText, data.OkYesButtonText);
  Relabel(NoText, data.NoButtonText);
  if (Header) Header->SetActive(data.HeaderText.has_value());
  Relabel(HeaderText, data.HeaderText);
  if (CloseButton && data.CloseButton) CloseButton->SetActive(true);
}

void MessageWindow::OnOkClick() {
  // Set before Close, because OnClose reads it and may run inside that call.
  result = true;
  Close();
}

}  // namespace Ostrel
