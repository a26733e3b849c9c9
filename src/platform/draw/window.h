#pragma once

#include "platform/draw/draw_list.h"
#include "platform/stream/event.h"

namespace platform {

// The one window of the program. Without one, all is drawn in memory, and only when somebody wants to see it.
class Window {
 public:
  struct Wishes {
    int width = 540, height = 960;
    std::string place;  // a file that remembers size and place from one time to the next, instead of these
    bool shown = true;
    bool drawsEachFrame = true;  // else only for DrawNow and Picture
  };
  // From now on each frame takes the events of the window and draws the scenes.
  static void Open(const Wishes& wishes);
  static void Close();
  static bool IsOnScreen();  // false without a display
  // In a box of the system's own, where there is a display; returns when it has been read.
  static void Alert(const std::string& text);
  // A minimised window is a pause: this sleeps until its next event, a moment at most.
  static void WaitInPause();

  // How frames follow each other when the program runs in real time.
  struct Pace {
    int framesPerSecond = 60;    // at most
    bool waitsForScreen = true;  // a picture is shown only between two of the screen's own
    bool keepsScreenAwake = false;
  };
  static void SetPace(const Pace& pace);
  // Sleeps for what is left of a frame that began then, unless the screen sets the pace.
  static void WaitForNextFrame(double began);

  static Vector2 Size();                    // in pixels
  static bool WasClosed();                  // by the player
  static Vector2 OnDesktop(Vector2 pixel);  // counted from the upper left corner of the desktop
  // A window stands for a screen of one height, however many pixels it has.
  static float DotsPerInch() { return 264 * Size().y / 960; }

  static void Resize(int width, int height);  // as the player does, by its edge
  static Event<>& OnResize();
  // The device has lost what was drawn into textures, as when the computer has slept: draw it anew.
  static Event<>& OnLost();
  // Raised each frame, after all cameras, for what lies over the scenes: a view in pixels.
  static Event<DrawList&>& OnDraw();

  static void DrawNow();
  // The picture of the last frame.
  static Bitmap Picture();
};

}  // namespace platform
