#pragma once

#include "platform/ui/input/button.h"

namespace platform {

class Text;

// A button that opens a list of texts to choose from.
class Dropdown : public Selectable, public IPointerClick {
 public:
  static void Describe(Description<Dropdown>);

  const std::vector<std::string>& Options() const { return options; }
  void SetOptions(std::vector<std::string> texts);
  int Value() const { return value; }
  void SetValue(int index);  // tells, when that is a change
  void SetValueSilently(int index);

  void Open();
  void Close();
  bool IsOpen() const { return static_cast<bool>(open_); }

  ChangeEvent<int> OnValueChanged;

 protected:
  void OnPointerClick(const PointerEvent& event) override;
  void OnEnable() override;
  void OnDisable() override;
  // The list that opens, filled with a button for each option.
  virtual SceneObject& CreateList(const SceneObject& original);

 private:
  std::vector<std::string> options;
  int value = 0;
  Ref<Text> caption;
  Ref<SceneObject> list;  // switched off, with one button, of which the others are copies
  TemplateCalls changed;

  Ref<SceneObject> open_;
};

}  // namespace platform
