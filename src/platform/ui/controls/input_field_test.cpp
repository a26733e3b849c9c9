/*
 * Drives a stock input field through whole frames and compares its stored text, its shown text and
 * the place of its caret. The first case queues edit keys directly and covers composing, mark-up,
 * Hebrew and the back key. The second sends SDL events, so it also covers how key presses become
 * edit commands, and it needs the video subsystem and the services first.
 */
#include "platform/ui/controls/input_field.h"

#include <SDL.h>

#include "platform/device/services.h"
#include "platform/input/input.h"
#include "platform/input/sdl_input.h"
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
  // The field takes its strokes in OnUpdate, so each one needs a frame to have an effect.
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
  // Ends the edit in the middle of composing: the proposed letter must vanish from the shown text.
  field.EndEdit();
  CHECK(shown.GetText() == "東京駅へ");

  // Signs of mark-up are letters like all others, for the eye and for the caret.
  field.SetText("");
  field.Focus();
  types(EditKey::Text, "<b>Bo");
  types(EditKey::Left, "");
  CHECK(field.GetText() == "<b>Bo");
  // Five letters are typed, and the sixth is the one without width that the tag brings along. The
  // caret stands before the "o", the last of them.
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
  // The layout's first letter is the leftmost, here the last one written, and the caret stands at
  // its left edge.
  CHECK(caretStandsAt(shown.Layout().Letters().front().x));
  // To the right means backwards here, from caret 3 to 2, so the next letter is written before the
  // last one.
  types(EditKey::Right, "");
  CHECK(caretStandsAt(shown.Layout().Letters()[1].x));
  types(EditKey::Text, "ו");
  CHECK(field.GetText() == "לאוה");
  field.SetText("<b>Bo");

  int steps = 0;  // back through the windows
  Input::OnBack().Add(root, [&] { ++steps; });
  field.Focus();
  // The first press only ends the edit and must not reach OnBack; the second one counts.
  for (const int expected : {0, 1}) {
    InputQueue::PressBack();
    Frame();
    CHECK(steps == expected);
  }
  CHECK(field.GetText() == "<b>Bo");
  root.DestroyNow();
}

TEST_CASE_FIXTURE(World, "a text is marked, copied, cut and pasted, also where no key has a Latin letter") {
  REQUIRE(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0);
  const Finally closed([] { SDL_QuitSubSystem(SDL_INIT_VIDEO); });
  const auto services = New<Services>();
  SceneObject& root = SceneObject::Make("Canvas");
  root.Add<RectTransform>();
  root.Add<Canvas>();
  InputField& field = *Instantiate(*Template::Load("Stock/Input"), &root).Find<InputField>();
  // Sends a key press and then its text, so a shortcut passes only if the text that comes with it
  // is not written.
  const auto strikes = [this](SDL_Scancode place, SDL_Keycode letter, const char* text, int held) {
    SDL_Event event{};
    event.type = SDL_KEYDOWN;
    event.key.keysym = {.scancode = place, .sym = letter, .mod = static_cast<Uint16>(held)};
    TakeInput(event);
    event = {};
    event.type = SDL_TEXTINPUT;
    SDL_strlcpy(event.text.text, text, sizeof event.text.text);
    TakeInput(event);
    Frame();
  };
  // The second row has other letters on the same places of the keyboard, so the shortcuts must
  // work without the Latin ones.
  const struct {
    SDL_Keycode a, c, x, v;
  } keyboards[] = {{SDLK_a, SDLK_c, SDLK_x, SDLK_v}, {0x634, 0x624, 0x621, 0x631}};
  for (const auto& [a, c, x, v] : keyboards) {
    field.SetText("Ann");
    field.Focus();
    strikes(SDL_SCANCODE_A, a, "ش", KMOD_LCTRL);
    const SceneObject& mark = *field.Object().FindChild("Text/Caret");
    // The caret mark is stretched over the line while all is marked, and must return to scale 1
    // after the cut.
    CHECK(mark.LocalScale().x > 5);
    strikes(SDL_SCANCODE_C, c, "ؤ", KMOD_LCTRL);
    CHECK(field.GetText() == "Ann");
    strikes(SDL_SCANCODE_X, x, "ء", KMOD_LCTRL);
    CHECK(field.GetText().empty());
    CHECK(mark.LocalScale().x == 1);
    // The caret moves behind each pasted text, so the second one follows the first.
    for (int i = 0; i < 2; ++i) strikes(SDL_SCANCODE_V, v, "ر", KMOD_LCTRL);
    CHECK(field.GetText() == "AnnAnn");
    field.EndEdit();
  }
  field.Focus();
  strikes(SDL_SCANCODE_A, SDLK_a, "ą", KMOD_LCTRL | KMOD_RALT);  // "Alt Gr"
  CHECK(field.GetText() == "AnnAnną");
  strikes(SDL_SCANCODE_A, SDLK_a, "", KMOD_LCTRL);
  // With all marked, the left key removes the mark and goes to the beginning, so "J" is put in
  // front and replaces nothing.
  strikes(SDL_SCANCODE_LEFT, SDLK_LEFT, "", 0);
  strikes(SDL_SCANCODE_J, SDLK_j, "J", 0);
  CHECK(field.GetText() == "JAnnAnną");
  root.DestroyNow();
}
