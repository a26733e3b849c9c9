#pragma once

#include "city/tutorials/entity_highlighter.h"
#include "city/tutorials/tutorial_assist_data.h"
#include "core/results/callback.h"
#include "platform/motion/tweens/tween.h"
#include "platform/ui/input/event_system.h"
#include "platform/ui/layout/rect_transform.h"

namespace platform {
class Button;
class Text;
class Toggle;
}  // namespace platform

namespace Ostrel {

class EntityBehaviour;
struct IMovingView;

struct HoleOptions {
  float side = 0;                                    // degrees by which the pointer goes round its target
  bool canPass = true;                               // a tap beside the target counts
  std::optional<platform::Color> maskColor = {};     // none: the mask cannot be seen
  platform::Ref<platform::RectTransform> area = {};  // that takes touches; none: around the target
  std::optional<int> sizeScale = {};                 // of that; none: 2 for controls and texts, else 1
  bool shakeEnabled = true, isShow = true, canClickMask = false;  // for buttons
};

// Wobbles a button until it is tapped.
class TutorialButtonShake {
 public:
  void Set(platform::Button& shaken);
  void ResetButton();

 private:
  platform::Ref<platform::RectTransform> button;
  platform::Vector2 pivot;
  float angle_ = 0;
  platform::Tween shaking_;
  platform::Ptr<platform::Tie> handler;
};

// Shows where to tap: a pointer, and a mask over everything else. Places count from the middle of the canvas.
class Hole final : public platform::Component, public platform::IScroll {
 public:
  static void Describe(platform::Description<Hole>);
  static constexpr std::string_view PATH_PREFAB = "Prefabs/UI/Windows/Tutorial/Hole";

  void Init();
  void Reuse();  // before it gets a new target
  void Deactivate();
  Ostrel::HoleType HoleType() const { return holeType; }
  void SetHoleType(Ostrel::HoleType type);

  // --- Taps
  Vestra::Callback<> onArrowClick;    // none: as one outside
  Vestra::Callback<> onArrowOutside;  // none: the tutorial is skipped
  void OnArrowClick();
  void OnClickOutside();
  bool LetsGo() const { return canPass_ && !onArrowOutside && Object().IsActive(); }
  void EnableArrowClickability(bool enable);
  void SkipByAnyClick(bool enable);

  // --- On the canvas. A tap on the arrow is one on the control.
  void SetTo(platform::Button& button, HoleOptions options);
  void SetTo(platform::Toggle& toggle, HoleOptions options);
  void SetTo(platform::Text& text, HoleOptions options);
  void SetTo(const platform::RectTransform& target, const HoleOptions& options);
  void SetToButton(platform::Button& button, bool shakeEnabled, bool canClickMask);
  void SetHoleTo(const platform::Rect& area, float angle, bool canPass);

  // --- On the map
  void SetTo(EntityBehaviour& entity, float side, bool canPass);
  void SetToEntity(EntityBehaviour& entity);
  void SetToExpansion(int expansionId, bool canPass);
  EntityHighlighter EntityShowBorder;
  Ostrel::PlaceForEntityShow PlaceForEntityShow;

  // --- The pointer alone
  void SetAsHandLocal(platform::Vector2 pos, float angle);
  void SetAsHandAbsolute(const platform::Vector3& worldPos, float angle) {
    SetAsHandLocal(FromMap(worldPos), angle);
  }
  void SetAsArrow(platform::Vector2 target, platform::Vector2 size, float angle);
  void SetArrowHolderPos(const platform::RectTransform& holder, platform::Vector2 pivot);

 private:
  static constexpr float MARGIN_VALUE =
      10;  // pixels between an entity's cut-out and the screen's top and foot
  static constexpr float allowedOffScreenArrowPart = 0.4f;

  void OnLateUpdate() override;
  void OnScroll(const platform::PointerEvent& event) override;
  void Aim(Vestra::Callback<> aim);
  void AimAt(const platform::RectTransform& target, const HoleOptions& options);
  void AimAt(EntityBehaviour& entity, float side, bool canPass);
  platform::Vector2 FromMap(const platform::Vector3& world) const;
  platform::Rect AreaOf(const platform::RectTransform& element) const;
  platform::Rect AreaOf(const EntityBehaviour& entity) const;
  void SetBlockingArea(const platform::Rect& area, bool canPass, std::optional<platform::Color> color = {});
  void PointAt(platform::Vector2 target, platform::Vector2 size, float angle);
  void TurnArrowAround(platform::Vector2 point, float distance, float angle);
  void AttachHoleTo(EntityBehaviour& entity, const IMovingView& view);

  platform::Ref<platform::SceneObject> HoleView, HoldHolder, Arrow, Hand, HandLongClick;
  platform::Ref<platform::RectTransform> Top, Bot, Left, Right, Back;

  std::vector<Vestra::Callback<>> aims_;  // in their order; again whenever the window changes its size
  Ostrel::HoleType holeType = Ostrel::HoleType::Arrow;
  TutorialButtonShake tutorialButtonShake;
  platform::Tween entityBlinkingTween;
  platform::Ref<EntityBehaviour> attachView;  // it moves, and the hole follows
  bool canPass_ = false, usedOnText = false;
};

}  // namespace Ostrel
