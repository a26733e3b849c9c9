#pragma once

#include "platform/draw/world/drawn.h"
#include "platform/object/enum.h"
#include "platform/ui/layout/rect_transform.h"

namespace platform {

// Alpha and touches of a whole tree.
class CanvasGroup final : public Component {
 public:
  static void Describe(Description<CanvasGroup>);

  float Alpha() const { return alpha; }
  void SetAlpha(float value);  // 0 alone still takes touches
  bool IsInteractable() const { return interactable; }
  void SetInteractable(bool value);
  bool BlocksTouches() const { return blocksTouches; }
  void SetBlocksTouches(bool value) { blocksTouches = value; }
  bool IgnoresParents() const { return ignoresParents; }
  void SetIgnoresParents(bool value);

  // What the groups from an object upwards say together, to the first that ignores its parents.
  static bool AllowsInteraction(const SceneObject& object);

 private:
  void OnEnable() override { TellControls(); }
  void OnDisable() override { TellControls(); }
  void TellControls();

  friend class Canvas;

  float alpha = 1;
  bool interactable = true, blocksTouches = true, ignoresParents = false;
};

// Cuts off what stands out of its rectangle. What is cut off takes no touches.
class Mask final : public Component {
 public:
  static void Describe(Description<Mask>);

  // How far the visible part lies inside the rectangle: x from the left, y from the foot, and the other two
  // sides.
  void SetPadding(Vector2 lowerLeft, Vector2 upperRight);
  Rect Visible(const Rect& rect) const;

 private:
  Vector2 paddingLowerLeft, paddingUpperRight;
};

// Decides for its object and all below whether a touch at a place of the screen can hit.
class ITouchFilter {
 public:
  virtual bool TakesTouch(Vector2 screen) const = 0;

 protected:
  ~ITouchFilter() = default;
};

// Screen: world positions of its objects are pixels from the lower left corner. Centered: from the middle.
// World: it stands on the map, and a camera draws it.
ENUM(CanvasSpace, Screen, Centered, World);

class Canvas final : public Component, public IDrawn {
 public:
  static void Describe(Description<Canvas>);

  // The pixels of the window; all canvases on the screen follow it.
  static void SetScreen(Vector2 pixels);
  static Vector2 Screen();
  // Those that stand in no other one, the rearmost first; on the map before those on the screen.
  static std::vector<Ref<Canvas>> Outermost();
  static void DrawAll(DrawList& window);
  // The outermost canvas around an object.
  static Ref<Canvas> Around(const SceneObject& object);

  Vector2 Size() const;       // in canvas units
  float ScaleFactor() const;  // screen pixels for each unit
  int Order() const { return order; }
  void SetOrder(int value);
  const std::string& SortingLayer() const { return layer; }
  void SetSortingLayer(std::string value);
  void SetOverridesOrder(bool value);

  Vector2 ToScreen(const Vector3& world) const;
  Vector3 FromScreen(Vector2 pixel) const;

  // Everything at a place of the screen that takes touches, the front one first. `hits` is emptied before.
  void Hit(Vector2 screen, std::vector<Graphic*>& hits) const;

  // On the map, among all that cameras draw.
  Sorting GetSorting() const override { return {SortingLayerNumber(layer), order}; }
  Rect WorldBounds() const override;
  void DrawInWorld(DrawList& list) const override;

 private:
  struct Walk;

  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;

  void Draw(DrawList& list, const Matrix& view, float density) const;
  bool IsNested() const;
  void FollowScreen();
  Matrix View() const;

  CanvasSpace space = CanvasSpace::Screen;
  Vector2 referenceSize{1080, 1920};
  std::string layer;
  int order = 0;
  bool overridesOrder = false;

  mutable DrawList picture_;
  mutable Matrix cameraView_;  // of the last camera that drew it
};

}  // namespace platform
