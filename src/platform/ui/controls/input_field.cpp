/*
 * Edits one line of text from queued keystrokes. Focus begins an edit, OnUpdate hands each stroke
 * to Take, and what writes or erases goes through Replace to SetText, which stores the text,
 * redraws it and tells. EndEdit finishes once, whatever caused it. Positions are counted in
 * letters and turned into bytes just before the string is touched; ShowText and ShowCaret derive
 * the picture from the text, the caret, the composed letters and the mark.
 */
#include "platform/ui/controls/input_field.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "platform/data/text_encoding.h"
#include "platform/device/services.h"
#include "platform/draw/text/arabic.h"
#include "platform/draw/text/tags.h"
#include "platform/input/input.h"
#include "platform/loop/frame.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"

namespace platform {

DESCRIBE(InputField) {
  BASE(Selectable);
  FIELDS(text, shown, placeholder, caretMark, changed, ended, mostLetters, marksAll);
}

namespace {

// Where a letter begins in the bytes of a text.
std::size_t ByteOf(std::string_view text, int letter) {
  // Stops at the end of the text, so a number that is too large gives its size and a negative one
  // gives 0. Callers rely on both.
  std::size_t at = 0;
  for (; letter > 0 && at < text.size(); --letter) NextLetter(text, at);
  return at;
}

// The shown text has a letter without width in each.
int TagsBegunBefore(int letter, std::string_view text) {
  int tags = 0;
  for (std::size_t at = ByteOf(text, letter); at-- > 0;) tags += TagLength(text.substr(at)) > 0;
  return tags;
}

// Beside the letter that it follows, where the next one will stand.
float CaretIn(const Text& shown, int caret) {
  // Prefers the highest numbered letter before the caret, or else the lowest after it. With caret
  // 2 among letters 0 to 3 that is letter 1, and the result is its right edge, or its left edge if
  // it is written from the right.
  const auto& letters = shown.Layout().Letters();
  if (letters.empty()) return 0;
  const auto turned = TurnedForScreen(shown.GetText());
  const auto placeOf = [&](const TextLayout::Letter& letter) {
    return turned ? turned->letters[letter.character] : TurnedText::Letter(letter.character, false);
  };
  const auto before = [&](const TextLayout::Letter& letter) {
    const int number = placeOf(letter).number;
    return std::pair(number < caret, number < caret ? number : -number);
  };
  const TextLayout::Letter& nearest = *std::ranges::max_element(letters, {}, before);
  const auto [number, fromTheRight] = placeOf(nearest);
  return nearest.x + ((number < caret) != fromTheRight ? nearest.width : 0);
}

}  // namespace

void InputField::OnEnable() {
  Selectable::OnEnable();
  // Read before ShowText, because ShowCaret places the line relative to it.
  if (shown) restX_ = RectTransform::Of(shown->Object()).AnchoredPosition().x;
  ShowText();
}

void InputField::OnDisable() {
  EndEdit();
  SetWrong(false);
  Selectable::OnDisable();
}

void InputField::SetText(std::string value) {
  // An equal text also leaves the mark of a wrong entry as it is.
  if (text == value) return;
  text = std::move(value);
  caret_ = std::min(caret_, LettersIn(text));
  SetWrong(false);
  ShowText();
  if (HasObject()) OnValueChanged.Raise(Object(), changed, typeOf<std::string>, text);
}

void InputField::SetCaretPosition(int letters) {
  caret_ = std::clamp(letters, 0, LettersIn(text));
  ShowCaret();
}

// --- Editing

void InputField::Focus() {
  constexpr double doubleClick = 0.5;  // seconds; who makes one wants all of it, too
  // A second click within half a second keeps everything marked; a later one removes the mark and
  // leaves the caret where it is.
  if (editing_ && UnscaledGameTime() - focusedAt_ > doubleClick) allSelected_ = false;
  if (editing_ || !IsActive() || !IsInteractable()) return;
  // OnUpdate ends the edit of a field that is not the selected object.
  Select();
  editing_ = true;
  focusedAt_ = UnscaledGameTime();
  allSelected_ = marksAll;
  backKey_ = Input::OnBackInstead().Add(this, &InputField::Leave);  // the field, not the window
  caret_ = LettersIn(text);
  ShowCaret();
  ShowEdge();
}

void InputField::EndEdit() {
  // Cleared first, so a handler of OnEndEdit that calls this again does not make it tell twice.
  if (!std::exchange(editing_, false)) return;
  std::exchange(backKey_, nullptr)->Cut();
  // Drops letters still being composed, so that the shown text is the stored one again.
  Compose({});
  ShowEdge();
  OnEndEdit.Raise(Object(), ended, typeOf<std::string>, std::string(text));
}

void InputField::Leave() {
  isLeft_ = true;
  EndEdit();
  isLeft_ = false;
}

void InputField::OnUpdate() {
  if (!editing_) return;
  if (EventSystem::Selected() != &Object() || !IsInteractable()) return EndEdit();
  // Goes through a copy, and asks again before each stroke, since one such as Confirm may end the
  // edit and the rest must then be ignored.
  for (const Keystroke& stroke : std::vector(Input::Keystrokes())) {
    if (editing_) Take(stroke);
  }
  ShowCaret();
}

void InputField::Take(const Keystroke& stroke) {
  if (stroke.key == EditKey::Composing) return Compose(stroke.text);
  if (stroke.key == EditKey::Copy || stroke.key == EditKey::Cut) return CopyAll(stroke.key == EditKey::Cut);
  const bool erases = stroke.key == EditKey::Backspace || stroke.key == EditKey::Delete;
  const bool writes = stroke.key == EditKey::Text || stroke.key == EditKey::Paste;
  // Any key that gets this far, other than SelectAll, removes the mark; wasMarked still tells what
  // it applied to.
  const bool wasMarked = std::exchange(allSelected_, stroke.key == EditKey::SelectAll);
  if (wasMarked && (erases || writes)) return Replace(0, LettersIn(text), stroke.text);
  switch (stroke.key) {
    case EditKey::Text:
    case EditKey::Paste:
      return Replace(caret_, caret_, stroke.text);
    case EditKey::Backspace:
      // At caret 0 this asks for -1 to 0, which Replace cuts to an empty range, so nothing
      // changes.
      return Replace(caret_ - 1, caret_, {});
    case EditKey::Delete:
      return Replace(caret_, caret_ + 1, {});
    case EditKey::Left:
    case EditKey::Right: {
      const auto turned = TurnedForScreen(text);
      // In a text that begins at its right end, the left key leads forwards through the letters.
      const bool isForwards = (stroke.key == EditKey::Right) != (turned && turned->beginsAtItsEnd);
      if (wasMarked) return SetCaretPosition(isForwards ? LettersIn(text) : 0);
      return SetCaretPosition(caret_ + (isForwards ? 1 : -1));
    }
    case EditKey::Home:
      return SetCaretPosition(0);
    case EditKey::End:
      return SetCaretPosition(LettersIn(text));
    case EditKey::Confirm:
      return EndEdit();
    case EditKey::Cancel:
      return Leave();
    case EditKey::Next:
      return GoToNext();
    default:
      return;
  }
}

// All of it is marked, or nothing.
void InputField::CopyAll(bool cuts) {
  if (!allSelected_) return;
  TheDevice().SetClipboard(text);
  if (!cuts) return;
  allSelected_ = false;
  Replace(0, LettersIn(text), {});
}

// To the one after it of the nearest group that it belongs to, and from the last to the first.
void InputField::GoToNext() {
  // Climbs until a group holds at least two usable fields. Among A, B and C there, B leads to C
  // and C to A.
  for (SceneObject* around = Object().Parent(); around; around = around->Parent()) {
    std::vector<Ref<InputField>> fields = around->FindAllBelow<InputField>();
    std::erase_if(fields, [](const auto& field) { return !field->IsInteractable(); });
    if (fields.size() < 2) continue;
    const auto next = std::next(std::ranges::find(fields, this, &Ref<InputField>::Get));
    const Ref<InputField> chosen = next == fields.end() ? fields.front() : *next;
    // Its handlers run before the next field gets the focus, hence the test of the chosen one
    // afterwards.
    EndEdit();
    if (chosen) InNextFrame(chosen, [chosen] { chosen->Focus(); });  // or the same key would lead on from it
    return;
  }
}

void InputField::Compose(std::string letters) {
  composed_ = std::move(letters);
  ShowText();
}

void InputField::Replace(int from, int to, std::string_view by) {
  from = std::max(from, 0);
  std::string written;
  for (const char sign : by) {
    // Without the cast, the bytes of letters beyond ASCII would be negative where char is signed,
    // and would be dropped.
    if (static_cast<unsigned char>(sign) >= ' ') written += sign;  // one line holds no line feeds
  }
  std::string value = text;
  if (mostLetters > 0) {
    // Letters about to be replaced count as free: with a limit of 5 and 5 letters, replacing one
    // leaves room for 1, so "xyz" is cut to "x". A text that SetText made too long gives a
    // negative room, taken as 0.
    const int room = mostLetters - (LettersIn(value) - (to - from));
    written.resize(ByteOf(written, std::max(room, 0)));
  }
  const std::size_t start = ByteOf(value, from);
  value.replace(start, ByteOf(value, to) - start, written);
  // The handlers may correct the text and the caret.
  caret_ = from + LettersIn(written);
  SetText(std::move(value));
}

// --- What is seen

void InputField::OnStateChange(ControlState state, bool instantly) {
  Selectable::OnStateChange(state, instantly);
  ShowEdge();
}

void InputField::MarkWrong() { SetWrong(true); }

void InputField::SetWrong(bool wrong) {
  if (std::exchange(wrong_, wrong) != wrong) ShowEdge();
}

void InputField::ShowEdge() {
  const Ref<Image> edge = HasObject() ? Object().Find<Image>() : nullptr;
  // A field with another picture keeps it, and its text is not switched off here either.
  if (!edge || !edge->GetLook().starts_with("input")) return;
  edge->SetLook(State() == ControlState::Disabled ? "inputOff"
                : wrong_                          ? "inputWrong"
                : editing_                        ? "inputWriting"
                                                  : "input");
  if (shown) shown->SetOff(State() == ControlState::Disabled);
}

void InputField::ShowText() {
  std::string seen = text;
  // Goes into a copy only: GetText() does not contain composed letters, though they already hide
  // the placeholder.
  seen.insert(ByteOf(text, caret_), composed_);
  if (placeholder) placeholder->SetEnabled(seen.empty());
  if (shown) shown->SetText(AsTyped(seen));
  ShowCaret();
}

// While all is marked, it lies over the whole line.
void InputField::ShowCaret() {
  if (!caretMark) return;
  constexpr double blink = 0.5;
  const bool isMarked = allSelected_ && !text.empty();
  SceneObject& mark = caretMark->Object();
  // Seen in the first half of each second: at 12.3 yes, at 12.7 no. A marked text does not blink.
  mark.SetActive(editing_ && (isMarked || std::fmod(UnscaledGameTime(), 2 * blink) < blink));
  if (!shown) return;
  // Counts in letters of the shown text. For "<b>Bo" with the caret at 4, the tag adds one, which
  // gives 5.
  const float x = CaretIn(*shown, caret_ + LettersIn(composed_) + TagsBegunBefore(caret_, text));
  float middle = x, breadth = 1;
  if (isMarked) {
    const TextLayout::Line& all = shown->Layout().Lines().front();
    middle = all.x + all.width / 2;
    breadth = all.width / caretMark->Width();
  }
  caretMark->SetAnchoredPosition({middle, caretMark->AnchoredPosition().y});
  mark.SetLocalScale({breadth, 1, 1});
  mark.Find<Image>()->SetAlpha(isMarked ? 0.3f : 1);
  // A long text gives way to the left while somebody writes at its end.
  RectTransform& line = RectTransform::Of(shown->Object());
  // With the caret at 250 and room for 200, the line moves 50 to the left; after the edit it
  // returns to its resting place.
  const float over = editing_ ? std::max(x - shown->Layout().Room().x, 0.f) : 0;
  line.SetAnchoredPosition({restX_ - over, line.AnchoredPosition().y});
}

}  // namespace platform
