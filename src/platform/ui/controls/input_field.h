#pragma once

#include "platform/ui/input/button.h"

namespace platform {

class Text;
struct Keystroke;

// One line that the player writes.
class InputField : public Selectable, public IPointerClick {
 public:
  static void Describe(Description<InputField>);

  const std::string& GetText() const { return text; }
  void SetText(std::string value);              // tells, when that is a change
  int CaretPosition() const { return caret_; }  // in letters
  void SetCaretPosition(int letters);
  void Focus();
  // Tells once for each editing: also after a confirmation or when something else is selected.
  void EndEdit();
  bool IsLeft() const { return isLeft_; }  // while it tells: by the back key, so nothing is confirmed
  void MarkWrong();                        // by a red edge, until the text changes

  ChangeEvent<std::string> OnValueChanged, OnEndEdit;

 protected:
  void OnPointerClick(const PointerEvent&) override { Focus(); }
  void OnStateChange(ControlState state, bool instantly) override;
  void OnEnable() override;
  void OnDisable() override;
  void OnUpdate() override;

 private:
  void Leave();
  void Take(const Keystroke& stroke);
  void CopyAll(bool cuts);
  void Compose(std::string letters);
  void Replace(int from, int to, std::string_view by);
  void GoToNext();
  void ShowText();
  void ShowCaret();
  void SetWrong(bool wrong);
  void ShowEdge();

  std::string text;
  Ref<Text> shown, placeholder;
  Ref<RectTransform> caretMark;
  TemplateCalls changed, ended;
  int mostLetters = 0;    // that can be written; 0: any number
  bool marksAll = false;  // at the first click, so that what is typed takes the place of it

  std::string composed_;  // what an input method proposes at the caret
  float restX_ = 0;       // of the shown text
  int caret_ = 0;
  double focusedAt_ = 0;
  bool editing_ = false, isLeft_ = false, wrong_ = false, allSelected_ = false;
  Ptr<Tie> backKey_;  // while it is being edited
};

}  // namespace platform
