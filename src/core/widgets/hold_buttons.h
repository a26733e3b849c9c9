#pragma once

#include "platform/loop/task.h"
#include "platform/object/enum.h"
#include "platform/ui/input/event_system.h"

namespace Vestra {

// What happens while a finger stays on an object, by real time: a paused game changes nothing about it.
class HoldButton : public platform::Component, public platform::IPointerDown, public platform::IPointerUp {
 public:
  static void Describe(platform::Description<HoldButton>);

 protected:
  void OnPointerDown(const platform::PointerEvent&) override;
  void OnPointerUp(const platform::PointerEvent&) override { Release(); }
  void OnDisable() override { Release(); }
  virtual platform::Task<> Hold() = 0;  // ends when the object is released

  bool buttonPressed = false;
  float OnPressFirstDelay = 0.2f;  // seconds

 private:
  void Release();
  platform::Ptr<platform::Job> hold_;
};

// Acts once, after it has been held for a moment.
class ButtonDelayedButton final : public HoldButton {
 public:
  static void Describe(platform::Description<ButtonDelayedButton>);
  platform::Event<> DoWhenPressed;

 private:
  platform::Task<> Hold() override;
};

// Acts at the press, and again and again while it is held.
class PressedButton final : public HoldButton {
 public:
  static void Describe(platform::Description<PressedButton>);
  platform::Event<> DoWhilePressed;

 private:
  platform::Task<> Hold() override;
  float OnPressDelay = 0.3f;  // between the repeats
};

// Tells true when it has been held for a moment, and false when it is released, however short the press was.
class PressingButton final : public HoldButton {
 public:
  static void Describe(platform::Description<PressingButton>);
  platform::Event<bool> DoWhenPressed;

 private:
  void OnPointerUp(const platform::PointerEvent& event) override;
  platform::Task<> Hold() override;
};

}  // namespace Vestra
