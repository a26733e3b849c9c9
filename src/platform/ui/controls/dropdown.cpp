/*
 * Keeps a chosen index into a list of texts and opens a copy of a template list to choose another.
 * SetValueSilently fits the index into the options and shows its text; SetValue and a click on a
 * list button go through it, and SetValue raises the event only for a real change.
 */
#include "platform/ui/controls/dropdown.h"

#include <algorithm>

#include "platform/object/described.h"
#include "platform/scenes/copy.h"
#include "platform/ui/graphics/text.h"

namespace platform {

DESCRIBE(Dropdown) {
  BASE(Selectable);
  FIELDS(options, value, caption, list, changed);
}

void Dropdown::OnEnable() {
  Selectable::OnEnable();
  SetValueSilently(value);
}

void Dropdown::OnDisable() {
  Close();
  Selectable::OnDisable();
}

// An open list holds buttons for the old texts, so it is closed before they are replaced.
void Dropdown::SetOptions(std::vector<std::string> texts) {
  Close();
  options = std::move(texts);
  SetValueSilently(value);
}

void Dropdown::SetValueSilently(int index) {
  // With three options, 7 becomes 2 and -1 becomes 0; with none the upper bound is 0, not -1.
  value = std::clamp(index, 0, std::max(0, static_cast<int>(options.size()) - 1));
  const Ref<platform::Text> shown = caption || !HasObject() ? caption : Object().Find<platform::Text>();
  if (shown && !options.empty()) shown->SetText(options[value]);
}

void Dropdown::SetValue(int index) {
  const int before = value;
  SetValueSilently(index);
  if (value != before) OnValueChanged.Raise(Object(), changed, typeOf<int>, value);
}

void Dropdown::OnPointerClick(const PointerEvent&) {
  if (!IsInteractable()) return;
  IsOpen() ? Close() : Open();
}

void Dropdown::Open() {
  if (IsOpen() || !list) return;
  open_ = CreateList(*list);
  open_->SetActive(true);
  open_->MoveLast();
}

void Dropdown::Close() {
  // Emptied before the destruction, so IsOpen() is already false while it runs.
  if (open_) std::exchange(open_, {})->Destroy();
}

SceneObject& Dropdown::CreateList(const SceneObject& original) {
  SceneObject& made = Instantiate(original, &Object());
  const Ref<Button> first = made.FindBelow<Button>(Inactive::Include);
  for (int i = 0; first && i < static_cast<int>(options.size()); ++i) {
    Button& button = i == 0 ? *first : Instantiate(*first, first->Object().Parent());
    if (const auto text = button.Object().FindBelow<platform::Text>(Inactive::Include))
      text->SetText(options[i]);
    // Closes first, so handlers of the change find the list shut.
    button.OnClick.Add(this, [this, i] {
      Close();
      SetValue(i);
    });
  }
  return made;
}

}  // namespace platform
