/*
 * Translates SDL events into calls of InputQueue, with places as pixels from the lower left corner
 * and keys as EditKey values. TakeInput is the entry and returns true for what it has used up;
 * losing the focus or going to the background cancels the touches but still returns false, so that
 * the caller can act on it, too. Key and text events depend on each other through isShortcut: a
 * key press sets or clears it, a text event reads it, and a key release clears it.
 */
#include "platform/input/sdl_input.h"

#include <SDL.h>

#include "platform/input/input.h"

namespace platform {

namespace {

// The window's own points count from its upper left corner, and may be larger than pixels.
Vector2 ToPixels(Uint32 windowId, float x, float y) {
  SDL_Window* const window = SDL_GetWindowFromID(windowId);
  // The window of an event may be gone by now; its points are then passed on as they are.
  if (!window) return {x, y};
  int width = 1, height = 1, pixelWidth = 1, pixelHeight = 1;
  SDL_GetWindowSize(window, &width, &height);
  SDL_GetWindowSizeInPixels(window, &pixelWidth, &pixelHeight);
  // 400 points shown on 800 pixels give a density of 2, and the point (10, 30) becomes (20, 740).
  // A height of 0 counts as 1, so that nothing is divided by zero.
  const float density = static_cast<float>(pixelHeight) / static_cast<float>(height > 0 ? height : 1);
  return {x * density, static_cast<float>(pixelHeight) - y * density};
}

Vector2 OfFinger(const SDL_TouchFingerEvent& finger) {
  int width = 1, height = 1;
  if (SDL_Window* const window = SDL_GetWindowFromID(finger.windowID))
    SDL_GetWindowSize(window, &width, &height);
  // SDL gives a finger's place as a fraction of the window, from 0 to 1. ToPixels expects points,
  // so it is scaled to these first.
  return ToPixels(finger.windowID, finger.x * static_cast<float>(width),
                  finger.y * static_cast<float>(height));
}

Vector2 OfButton(const SDL_MouseButtonEvent& button) {
  return ToPixels(button.windowID, static_cast<float>(button.x), static_cast<float>(button.y));
}

std::string Clipboard() {
  char* const text = SDL_GetClipboardText();
  std::string copy = text ? text : "";
  // SDL leaves its text to the caller, who has to free it once it is copied.
  SDL_free(text);
  return copy;
}

struct KeyUse {
  SDL_Keycode code;
  EditKey key;
};
constexpr KeyUse kPlainKeys[] = {
    {SDLK_BACKSPACE, EditKey::Backspace}, {SDLK_DELETE, EditKey::Delete},    {SDLK_LEFT, EditKey::Left},
    {SDLK_RIGHT, EditKey::Right},         {SDLK_HOME, EditKey::Home},        {SDLK_END, EditKey::End},
    {SDLK_RETURN, EditKey::Confirm},      {SDLK_KP_ENTER, EditKey::Confirm}, {SDLK_TAB, EditKey::Next},
};
constexpr KeyUse kKeysWithControl[] = {
    {SDLK_a, EditKey::SelectAll}, {SDLK_c, EditKey::Copy}, {SDLK_x, EditKey::Cut}, {SDLK_v, EditKey::Paste}};

// Greek and Arabic keyboards have no Latin letters: there the key counts that has one elsewhere.
SDL_Keycode CodeOf(const SDL_Keysym& pressed) {
  // SDL marks keys without a character, such as the arrows, with the scancode bit. Their codes are
  // above 0x80 as well, but must not count as letters.
  const bool isForeignLetter = pressed.sym >= 0x80 && (pressed.sym & SDLK_SCANCODE_MASK) == 0;
  const bool isLetterElsewhere = pressed.scancode >= SDL_SCANCODE_A && pressed.scancode <= SDL_SCANCODE_Z;
  // On a Greek keyboard the key in the place of C becomes SDLK_a + 2, which is SDLK_c, so copying
  // works there.
  return isForeignLetter && isLetterElsewhere ? SDLK_a + (pressed.scancode - SDL_SCANCODE_A) : pressed.sym;
}

template <std::size_t N>
bool TypeKey(const KeyUse (&uses)[N], const SDL_Keysym& pressed) {
  for (const auto [code, key] : uses) {
    if (code != CodeOf(pressed)) continue;
    // The clipboard is read when the key is pressed, so the keystroke carries its text even if it
    // is told some frames later.
    InputQueue::Type({key, key == EditKey::Paste ? Clipboard() : "", (pressed.mod & KMOD_SHIFT) != 0});
    return true;
  }
  return false;
}

// Some keyboards report the letter of a shortcut, too, until its key is let go.
bool isShortcut = false;

bool TakeKey(const SDL_KeyboardEvent& event) {
  const SDL_Keysym& pressed = event.keysym;
  // Cleared at every press, so that a release that was never reported can't keep later text away.
  isShortcut = false;
  if (pressed.sym == SDLK_ESCAPE || pressed.sym == SDLK_AC_BACK) {
    // A key held down repeats. Only its first press counts, but the repeats are used up as well.
    if (event.repeat == 0) InputQueue::PressBack();
    return true;
  }
  if ((pressed.mod & (KMOD_CTRL | KMOD_GUI)) == 0) return TypeKey(kPlainKeys, pressed);
  // On a Polish keyboard "Alt Gr" and A write a letter; without this test they would select
  // everything.
  const bool isLetter = (pressed.mod & KMOD_ALT) != 0;  // "Alt Gr" counts as both
  return isShortcut = !isLetter && TypeKey(kKeysWithControl, pressed);
}

}  // namespace

void PrepareInput() {
  // SDL can make mouse events out of touches and touches out of the mouse. One press would then
  // arrive twice.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  // Makes Android's back button arrive as SDLK_AC_BACK instead of leaving the app.
  SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
}

bool TakeInput(const SDL_Event& event) {
  switch (event.type) {
    case SDL_MOUSEMOTION:
      InputQueue::MoveMouse(ToPixels(event.motion.windowID, static_cast<float>(event.motion.x),
                                     static_cast<float>(event.motion.y)));
      return true;
    case SDL_MOUSEBUTTONDOWN:
      // Other buttons are used up without any effect.
      if (event.button.button == SDL_BUTTON_LEFT) InputQueue::PressMouse(OfButton(event.button));
      return true;
    case SDL_MOUSEBUTTONUP:
      if (event.button.button == SDL_BUTTON_LEFT) InputQueue::ReleaseMouse(OfButton(event.button));
      return true;
    case SDL_MOUSEWHEEL:
      InputQueue::TurnWheel({event.wheel.preciseX, event.wheel.preciseY});
      return true;
    case SDL_FINGERDOWN:
      InputQueue::Land(event.tfinger.fingerId, OfFinger(event.tfinger));
      return true;
    case SDL_FINGERMOTION:
      InputQueue::Slide(event.tfinger.fingerId, OfFinger(event.tfinger));
      return true;
    case SDL_FINGERUP:
      InputQueue::Lift(event.tfinger.fingerId, OfFinger(event.tfinger));
      return true;
    case SDL_TEXTINPUT:
      if (!isShortcut) InputQueue::Type({EditKey::Text, event.text.text});
      return true;
    case SDL_TEXTEDITING:
      InputQueue::Type({EditKey::Composing, event.edit.text});
      return true;
    case SDL_TEXTEDITING_EXT:
      InputQueue::Type({EditKey::Composing, event.editExt.text});
      // This text is allocated for the receiver, unlike the array within SDL_TEXTEDITING, and
      // would leak if it were not freed.
      SDL_free(event.editExt.text);
      return true;
    case SDL_KEYDOWN:
      return TakeKey(event.key);
    case SDL_KEYUP:
      isShortcut = false;
      return false;
    case SDL_APP_WILLENTERBACKGROUND:
      InputQueue::CancelTouches();
      return false;
    case SDL_WINDOWEVENT:
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) InputQueue::CancelTouches();
      return false;
    default:
      return false;
  }
}

}  // namespace platform
