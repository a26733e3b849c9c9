#pragma once

#include <string>

#include "platform/motion/tweens/tween.h"
#include "platform/ui/graphics/text.h"

namespace Vestra {

// A text that fades in whenever it says something new.
class TransitionText final : public platform::Text {
 public:
  static void Describe(platform::Description<TransitionText>);
  void SetText(std::string value);

 private:
  void OnDisable() override;
};

// Puts a fixed value into the term of its object.
class LocalizeParamSetterView final : public platform::Component {
 public:
  static void Describe(platform::Description<LocalizeParamSetterView>);

 private:
  void OnInjected() override;
  std::string parameter;
};

// Its button shows a short notice.
class ShowToastButton final : public platform::Component {
 public:
  static void Describe(platform::Description<ShowToastButton>);

 private:
  void OnStart() override;
  std::string _msg;  // a term
};

}  // namespace Vestra
