#pragma once

#include <deque>
#include <optional>

#include "platform/loop/time.h"
#include "platform/object/errors.h"
#include "platform/scenes/component.h"

namespace platform {
class Button;
class Container;
class Text;
class Toggle;
}  // namespace platform

namespace Ostrel {

class ConsoleDebug;

// Frames per second, from the last thirty of them.
class Fps final : public platform::Component {
 public:
  static void Describe(platform::Description<Fps>);
  static inline bool m_everyFrame = false;  // logs how long each one took

 private:
  static constexpr std::size_t counted = 30;

  void OnEnable() override { t = platform::DateTime::UtcNow(); }
  void OnUpdate() override;
  void ShowRate();

  platform::Ref<platform::Text> fpsField;
  platform::DateTime t;
  std::deque<double> m_fpsQueue;  // milliseconds
  double secondTime = 0;
};

// Lies over both games: the version, what has gone wrong, and the ways to the developers' tools.
class DebugHUD final : public platform::Component {
 public:
  static void Describe(platform::Description<DebugHUD>);

  static inline platform::Ref<platform::Container> MergeServices;  // for the panels of the merge game
  platform::Ref<Ostrel::ConsoleDebug> ConsoleDebug;
  void UpdateVersionText(std::string_view additionalMessage = {});
  void AppendVersionText(std::string_view appendMessage);

 private:
  void OnWake() override;
  void OnDestroy() override;

  void OnConsole();
  static void DumpWarningsToConsole(bool isOn);
  void SwitchFPS();
  void Restart();
  void SwitchLobbyTools() { SwitchPanel("Prefabs/UI/HUD/DebugLobbyTools"); }
  void SwitchBoardTools() { SwitchPanel("Prefabs/UI/HUD/DebugBoardTools"); }
  void SwitchPanel(std::string_view path);

  static void HandleException(void* self, const platform::LogLine& line);
  void ShowException();
  void HideExceptionWindow();

  platform::Ref<platform::Text> Version, ExceptionText;
  platform::Ref<Fps> FPSField;
  platform::Ref<platform::Button> ExceptionWindowButton;
  platform::Ref<platform::Toggle> warningsToggle;
  platform::Ref<platform::SceneObject> VorskDown, ExceptionWindow, panelPlace;
  platform::Ref<platform::SceneObject> panel;  // it exists only while it is open
  std::string panelPath;
  std::optional<std::string> unread;  // the first exception since the window was last closed
};

// A text that is touched turns red, and tells where it stands.
class LocalizationTest final : public platform::Component {
 public:
  static void Describe(platform::Description<LocalizationTest>);
  static void MarkCropped(const platform::SceneObject& text, int characters);

 private:
  void OnUpdate() override;

  std::optional<platform::Vector2> oldTouchPosition;
};

}  // namespace Ostrel
