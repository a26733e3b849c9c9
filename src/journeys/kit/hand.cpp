/*
 * Plays mouse and keyboard by pushing SDL events into the program's own queue. TakesMouse comes
 * first, because Reports stamps the window it found on each event. Every motion updates place_ and
 * way_; buttons act at place_, and LetsGo continues along way_. Places count y from the bottom and
 * SDL from the top, so y is turned over on the way out.
 */
#include "journeys/kit/hand.h"

#include <SDL.h>

#include <cmath>

#include "platform/draw/window.h"
#include "platform/object/errors.h"

namespace Journeys {

using namespace platform;

void Hand::TakesMouse() {
  constexpr unsigned farMoreThanWereOpened = 100000;
  do {
    // The search starts behind the last id taken, so another call moves on to a later window.
    if (++window_ > farMoreThanWereOpened) Raise("no window has been opened");
  } while (!SDL_GetWindowFromID(window_));
}

void Hand::Reports(SDL_Event& event) {
  event.window.windowID = window_;  // which stands at the same place in all of them
  // SDL returns 0 for an event that a filter dropped, so this raises then as well as on an error.
  if (SDL_PushEvent(&event) != 1) Raise("the window does not hear of the hand: {}", SDL_GetError());
}

// --- The mouse

void Hand::IsAt(Vector2 place) {
  // Must be worked out before place_ is replaced, or it would always be zero.
  way_ = place - place_;
  place_ = place;
  SDL_Event event{};
  event.type = SDL_MOUSEMOTION;
  event.motion.x = static_cast<int>(std::lround(place.x));
  event.motion.y = static_cast<int>(std::lround(Window::Size().y - place.y));
  Reports(event);
}

void Hand::MovesTo(Vector2 place, float seconds) {
  const Vector2 from = place_;
  // At least one report, so that a move in 0 seconds still arrives. At 125 a second, 0.1 seconds
  // give 12.
  const int reports = std::max(1, static_cast<int>(seconds * reportsPerSecond_));
  for (int i = 1; i <= reports; ++i)
    IsAt(i == reports ? place : Lerp(from, place, static_cast<float>(i) / static_cast<float>(reports)));
}

static SDL_Event OfButton(unsigned type, Vector2 place) {
  SDL_Event event{};
  event.type = type;
  event.button.button = SDL_BUTTON_LEFT;
  event.button.x = static_cast<int>(std::lround(place.x));
  event.button.y = static_cast<int>(std::lround(Window::Size().y - place.y));
  return event;
}

// Each time with another mouse.
void Hand::Presses() {
  constexpr float rates[] = {125, 500, 1000};
  reportsPerSecond_ = rates[chance_.Bits() % std::size(rates)];
  SDL_Event event = OfButton(SDL_MOUSEBUTTONDOWN, place_);
  Reports(event);
  presses_ = true;
}

// It goes on as it went, and does not wait for a frame.
void Hand::LetsGo() {
  constexpr float seconds = 0.01f;
  SDL_Event event = OfButton(SDL_MOUSEBUTTONUP, place_);
  Reports(event);
  presses_ = false;
  // way_ is the last single step, not the whole move: after a step of (4, 0) he goes on by (12,
  // 0), give or take what Within adds. The button is already up, so this is no longer part of a
  // drag.
  MovesTo(place_ + way_ * 3 + Vector2(Within(8), Within(8)), seconds);
}

void Hand::Trembles(float seconds) {
  if (!presses_) return;
  const Vector2 rest = place_;
  MovesTo(rest + Vector2(Within(1.5f), Within(1.5f)), seconds / 2);
  // Back to where it began, so that trembling does not shift the place of the release.
  MovesTo(rest, seconds / 2);
}

void Hand::TurnsWheel(float notches) {
  SDL_Event event{};
  event.type = SDL_MOUSEWHEEL;
  // The whole number loses fractions: half a notch is 0 here and 0.5 in preciseY.
  event.wheel.y = static_cast<int>(notches);
  event.wheel.preciseY = notches;
  Reports(event);
}

// --- The keys

void Hand::Types(std::string_view text) {
  while (!text.empty()) {
    SDL_Event event{};
    event.type = SDL_TEXTINPUT;
    // One byte is left for the closing zero, which `event{}` has already set; longer text goes out
    // in several events.
    std::size_t length = std::min(text.size(), sizeof event.text.text - 1);
    // Bytes of the form 10xxxxxx continue a letter in UTF-8. The cut moves back while the next
    // part would begin with one: if a letter takes bytes 30 and 31, a cut at 31 becomes 30.
    const auto continuesLetter = [&](std::size_t at) { return (text[at] & 0xC0) == 0x80; };
    while (length < text.size() && continuesLetter(length)) --length;
    text.copy(event.text.text, length);
    text.remove_prefix(length);
    Reports(event);
  }
}

void Hand::Strikes(int key, bool withControl) {
  // Down and then up, so the key is not left held. Control is only a modifier on both and gets no
  // events of its own.
  for (const unsigned type : {SDL_KEYDOWN, SDL_KEYUP}) {
    SDL_Event event{};
    event.type = type;
    event.key.keysym.sym = key;
    event.key.keysym.mod = withControl ? KMOD_LCTRL : KMOD_NONE;
    Reports(event);
  }
}

}  // namespace Journeys
