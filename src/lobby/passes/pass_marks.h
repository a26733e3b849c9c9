#pragma once

#include "lobby/events/event_widgets.h"

// Small marks of an event's pass. They stand in pooled effects too, which no container fills.
namespace Vestra {

// The number of a step, and whether the player has reached it.
class LobbyEventPassLevelIconVIew final : public platform::Component {
 public:
  static void Describe(platform::Description<LobbyEventPassLevelIconVIew>);

  void SetData(const std::string& dataKey) const;  // the step on which he stands
  void SetData(const std::string& dataKey, int step) const;
  void Show(int step, int reachedStep, int maxStep) const;

 private:
  ObjectRef _goCurrentStep, _goAfterUnlock, _goLock;
  std::vector<ObjectRef> _goZeros;
  std::vector<TextRef> _textSteps;
};

class LobbyEventPassIsVipView final : public platform::Component {
 public:
  static void Describe(platform::Description<LobbyEventPassIsVipView>);

  static void SetAllBelow(const platform::SceneObject& root, bool isVip);
  void SetData(const std::string& dataKey) const;
  void Show(bool isVip) const;

 private:
  ObjectRef _goOnVip, _goOffVip;
};

}  // namespace Vestra
