#include "platform/ui/controls/input_field.h"

#include "platform/input/input.h"
#include "platform/loop/world.h"
#include "platform/scenes/template.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/text.h"

using namespace platform;

TEST_CASE_FIXTURE(
    World, "what an input method composes is seen at the caret, and belongs to the text when it is written") {
  SceneObject& root = SceneObject::Make("Canvas");
  root.Add<RectTransform>();
  root.Add<Canvas>();
  SceneObject& object = Instantiate(*Template::Load("Stock/Input"), &root);
  InputField& field = *object.Find<InputField>();
  Text& shown = *object.FindChild("Text")->Find<Text>();
  const auto types = [this](EditKey key, const char* text) {
    InputQueue::Type({key, text});
    Frame();
  };
  field.Focus();
  types(EditKey::Text, "東京へ");
  types(EditKey::Left, "");
  types(EditKey::Composing, "えき");
  CHECK(shown.GetText() == "東京えきへ");
  CHECK(field.GetText() == "東京へ");
  types(EditKey::Composing, "");
  types(EditKey::Text, "駅");
  CHECK(field.GetText() == "東京駅へ");
  types(EditKey::Composing, "い");
  field.EndEdit();
  CHECK(shown.GetText() == "東京駅へ");

  // Signs of mark-up are letters like all others, for the eye and for the caret.
  field.SetText("");
  field.Focus();
  types(EditKey::Text, "<b>Bo");
  types(EditKey::Left, "");
  CHECK(field.GetText() == "<b>Bo");
  CHECK(shown.Layout().Letters().size() == 6);
  const float caret = object.FindChild("Text/Caret")->Find<RectTransform>()->AnchoredPosition().x;
  CHECK(caret == doctest::Approx(shown.Layout().Letters().back().x));

  // Hebrew is written from the right, and so the caret goes.
  field.SetText("");
  field.Focus();
  types(EditKey::Text, "לאהA");
  types(EditKey::Backspace, "");
  const auto caretStandsAt = [&](float x) {
    return object.FindChild("Text/Caret")->Find<RectTransform>()->AnchoredPosition().x == doctest::Approx(x);
  };
  CHECK(caretStandsAt(shown.Layout().Letters().front().x));
  types(EditKey::Right, "");
  CHECK(caretStandsAt(shown.Layout().Letters()[1].x));
  types(EditKey::Text, "ו");
  CHECK(field.GetText() == "לאוה");
  field.SetText("<b>Bo");

  int steps = 0;  // back through the windows
  Input::OnBack().Add(root, [&] { ++steps; });
  field.Focus();
  for (const int expected : {0, 1}) {
    InputQueue::PressBack();
    Frame();
    CHECK(steps == expected);
  }
  CHECK(field.GetText() == "<b>Bo");
  root.DestroyNow();
}
