#pragma once

#include <optional>

#include "core/results/callback.h"
#include "platform/loop/time.h"
#include "platform/object/enum.h"
#include "platform/scenes/scene_object.h"

namespace platform {
class Animator;
class Button;
class CanvasGroup;
class Selectable;
class Template;
class Text;
}  // namespace platform

namespace Ostrel {

class EntityData;

ENUM(TooltipState, Closed, Opened);

// A small panel that a button opens. A touch anywhere else closes it; meanwhile its buttons take none.
class TooltipPanel : public platform::Component {
 public:
  static void Describe(platform::Description<TooltipPanel>);
  static constexpr std::string_view BACK_PREFAB_PATH = "Prefabs/Other/TooltipPanelBack";
  using OpenButtons = std::vector<platform::Ref<platform::SceneObject>>;

  platform::Event<> OnOpened, OnDestroyed;
  TooltipState State = TooltipState::Closed;

  virtual void Init(const OpenButtons& openButtons);
  void Init(std::optional<platform::TimeSpan> lifeTime, const OpenButtons& openButtons);
  void Close();
  bool ClickOutsideClosesTooltip() const { return clickOutsideClosesTooltip; }
  void SetClickOutsideClosesTooltip(bool value);

  // The animations end with these.
  virtual void OnAppeared();
  void OnCloseAnimationEvent();

 protected:
  void OnWake() override;
  void OnUpdate() override;
  void OnDisable() override;
  void OnDestroy() override;
  virtual void InitBack() {}
  // It leaves the window of its button, whose neighbours would cover it and whose list would cut it off. It
  // stays on the screen, and its tip on the button, with which it goes.
  void StandInFront(platform::SceneObject& button);

  platform::Ref<platform::SceneObject> _back;  // goes with it

 private:
  platform::Ref<platform::Selectable> selectable;
  platform::Ref<platform::Animator> animator;
  std::vector<platform::Ref<platform::CanvasGroup>> openButtonsCanvasGroups;
  std::optional<platform::TimeSpan> lifeTime;
  bool clickOutsideClosesTooltip = false, isClosing_ = false;
};

// A text above a button, perhaps with a button of its own that leads to what it speaks of.
class HintPanel final : public TooltipPanel {
 public:
  static void Describe(platform::Description<HintPanel>);
  static constexpr std::string_view EXERCISE_HINT_PATH = "Prefabs/UI/Windows/QuestsWindow/ExerciseHintPanel";
  static constexpr std::string_view BINGO_EXERCISE_HINT_PATH =
      "Prefabs/UI/Windows/QuestsWindow/BingoExerciseHintPanel";
  static constexpr std::string_view LOCATION_HINT_PATH = "Prefabs/UI/Windows/ShopWindow/LocationHintPanel";
  static constexpr std::string_view WAREHOUSE_LOCATION_HINT_PATH =
      "Prefabs/UI/Windows/ShopWindow/LocationHintPanelWarehouse";
  enum class PointerAlignment { Left, Center, Right };

  static HintPanel& CreateExerciseHint(platform::SceneObject& hintButton, const std::string& hintText);
  static HintPanel& CreateLocationHint(platform::SceneObject& hintButton, const std::string& hintText,
                                       bool warehouse, Vestra::Callback<> buttonAction);
  static HintPanel& CreateLocationHint(platform::SceneObject& hintButton, const EntityData& entityData,
                                       bool warehouse);
  static HintPanel& CreateHint(platform::SceneObject& hintButton, const std::string& hintText,
                               std::string_view path, Vestra::Callback<> buttonAction = {});
  static HintPanel& CreateHint(platform::SceneObject& hintButton, const std::string& hintText,
                               const HintPanel& prefab, Vestra::Callback<> buttonAction = {});
  static std::string GetLocationHintText(const EntityData& entityData);  // where it may stand

  using TooltipPanel::Init;
  // It goes with its parent. The shift moves the panel and leaves the pointer where it is.
  void Init(const std::string& data, platform::Ref<platform::SceneObject> parent,
            PointerAlignment pointerAlignment, platform::SceneObject& openButton,
            Vestra::Callback<> buttonAction = {}, platform::Vector2 shift = {});

 private:
  HintPanel& ShowAbove(platform::SceneObject& hintButton, const std::string& hintText,
                       Vestra::Callback<> action);
  void Shift(platform::Vector2 by);

  platform::Ref<platform::Text> HintText;
  platform::Ref<platform::SceneObject> Pointer;
  platform::Ref<platform::Button> button;
};

}  // namespace Ostrel
