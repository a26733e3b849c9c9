#pragma once

#include "platform/draw/draw_list.h"
#include "platform/object/enum.h"
#include "platform/scenes/component.h"

namespace platform {

class SceneObject;

// Shows the part of the world around its object, to the window or into a texture.
class Camera : public Component {
 public:
  static void Describe(Description<Camera>);

  // The front one of those that are active on an object with the tag "MainCamera"; none when there is none.
  static Ref<Camera> Main();

  float Size() const { return size; }  // half the visible height, in units
  void SetSize(float value) { size = value; }
  int Order() const { return order; }  // later ones are drawn over the others
  void SetOrder(int value) { order = value; }

  float PixelWidth() const;
  float PixelHeight() const;
  const Ptr<Texture>& Target() const { return target_; }  // none: the window
  void SetTarget(Ptr<Texture> texture) { target_ = std::move(texture); }

  // It draws these objects and what is below them; without any, all scenes.
  void SetRoots(std::vector<Ref<SceneObject>> objects) { roots = std::move(objects); }

  // Draws the scene as it stands at this moment. Without a target: into the picture of the window.
  void RenderNow();
  void Draw(DrawList& list) const;  // in pixels, whatever view the list has

  // Pixels count from the lower left corner of the target, places in the view from 0 to 1.
  Vector3 WorldToScreen(const Vector3& world) const;
  Vector3 ScreenToWorld(const Vector3& pixel) const;
  Vector3 WorldToView(const Vector3& world) const;
  Vector3 ViewToWorld(const Vector3& place) const;
  struct Ray {
    Vector3 origin, direction;
  };
  Ray RayThrough(Vector2 pixel) const;

  Rect VisibleWorld() const;
  bool Sees(const Rect& area) const;  // also when it only touches the edge

  // Draws those without a target of their own, and renders the others.
  static void DrawAll(DrawList& window);

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  float HalfHeight() const;
  Matrix WorldToPixels() const;

  bool orthographic = true;
  float size = 5;
  float fieldOfView = 60;
  int order = 0;
  bool inPicture = false;  // only a CameraPicture shows what it sees
  Color background{0, 0, 0, 0};
  std::vector<Ref<SceneObject>> roots;

  Ptr<Texture> target_;
};

}  // namespace platform
