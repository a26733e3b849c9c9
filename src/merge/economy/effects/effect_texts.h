#pragma once

#include "core/constants/merge_game.h"
#include "platform/loop/task.h"
#include "platform/scenes/scene_object.h"

namespace platform {
class Text;
}

namespace Vestra {

// A few letters that pop up, float away and return to the pool.
class EffetcText : public platform::Component {
 public:
  static void Describe(platform::Description<EffetcText>);
  static constexpr float TotalDuration = 1.2f;

  void SetEffectAsync(std::string text, const platform::Vector3& fromPos);

 private:
  platform::Task<> Float();

  platform::Ref<platform::Text> _text;
};

// Points of an event.
class EffectText_LobbyEvent : public EffetcText {
 public:
  static void Describe(platform::Description<EffectText_LobbyEvent>);
  void SetEffectAsync(std::string text, const platform::Vector3& fromPos, bool applyMultiple);

 protected:
  LobbyEvent _lobbyEvent{};

 private:
  platform::Ref<platform::SceneObject> _goMultiple;
};

class EffectText_LobbyEventPass final : public EffectText_LobbyEvent {
 public:
  static void Describe(platform::Description<EffectText_LobbyEventPass>);

 private:
  void OnEnable() override;
};

}  // namespace Vestra
