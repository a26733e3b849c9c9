/*
 * Declares the scene component for the bubble, whose parts are references that Describe lists by
 * name. Create is the way in and Remove the way out; between them the controller only shows or
 * hides it and switches the hint to tap.
 */
#pragma once

#include "city/tutorials/tutorial_assist_data.h"

namespace platform {
class Animator;
class Button;
class Image;
class RectTransform;
class Text;
}  // namespace platform

namespace Ostrel {

// The bubble in which somebody explains the present step.
class TutorialAssistElement final : public platform::Component {
 public:
  static void Describe(platform::Description<TutorialAssistElement>);
  // The name of a position follows.
  static constexpr std::string_view PATH = "Prefabs/UI/Windows/Tutorial/TutorialAssistElement";
  static constexpr std::string_view STICKERBOOK_PATH =
      "Prefabs/UI/Windows/StickerbookWindow/Tutorial/TutorialAssistElement";

  // The bubble comes back already filled, as Init runs inside.
  static TutorialAssistElement& Create(const TutorialAssistData& assistData);
  void Remove();

  void Show(bool show);
  void ShowTapToContinue(bool show) { tapToContinue->SetActive(show); }
  void OnSkipClick();
  void OnSkipStepClick();

 private:
  void Init(const TutorialAssistData& data);
  void HangTopShutter();
  void OnLateUpdate() override { Object().MoveLast(); }  // also above windows that open later

  platform::Ref<platform::SceneObject> skipStepButton, skipTutorialButton, gradient, topShutter,
      bottomShutter, tapToContinue;
  platform::Ref<platform::RectTransform> popup;
  platform::Ref<platform::Image> portrait;
  platform::Ref<platform::Text> description;
  platform::Ref<platform::Animator> animator;
  // Kept from Init for Remove, which must bring back the HUD only if this bubble has hidden it.
  bool hasShutters_ = false;
};

}  // namespace Ostrel
