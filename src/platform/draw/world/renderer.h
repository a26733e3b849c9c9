#pragma once

#include "platform/draw/sprite.h"
#include "platform/draw/world/drawn.h"
#include "platform/draw/world/material.h"
#include "platform/draw/world/mesh.h"
#include "platform/object/enum.h"
#include "platform/scenes/component.h"

namespace platform {

// What stands in the world and is drawn by cameras.
class Renderer : public Component, public IDrawn {
 public:
  static void Describe(Description<Renderer>);

  const std::string& SortingLayer() const { return sortingLayer; }
  void SetSortingLayer(std::string_view name);
  int SortingOrder() const { return sortingOrder; }
  void SetSortingOrder(int order) { sortingOrder = order; }

  // The shared one; reading or setting it copies nothing. None: the ordinary look.
  const Ptr<Material>& SharedMaterial() const { return material; }
  void SetSharedMaterial(Ptr<Material> value);
  // For this renderer alone: the first call copies the shared one.
  Material& OwnMaterial();
  // Values for this renderer alone, over its shared material; none takes them away.
  void SetOwnValues(Ptr<Material> values) { ownValues_ = std::move(values); }
  const Ptr<Material>& OwnValues() const { return ownValues_; }

  // In the world, also while it is not active. A point where there is nothing to draw.
  Rect Bounds() const;

  Sorting GetSorting() const final;
  Rect WorldBounds() const final { return Bounds(); }

 protected:
  virtual Rect LocalBounds() const = 0;
  const Material* ShownMaterial() const { return ownValues_ ? ownValues_.Get() : material.Get(); }
  void OnEnable() override;
  void OnDisable() override;

 private:
  std::string sortingLayer = "Default";
  int sortingOrder = 0;
  Ptr<Material> material;
  Ptr<Material> ownValues_;
  bool isOwn_ = false;
  mutable int layerNumber_ = -1;
};

ENUM(MaskInteraction, None, VisibleInsideMask, VisibleOutsideMask);

class SpriteRenderer final : public Renderer {
 public:
  static void Describe(Description<SpriteRenderer>);

  const Ptr<Sprite>& GetSprite() const { return sprite; }
  void SetSprite(Ptr<Sprite> value) { sprite = std::move(value); }
  const Color& GetColor() const { return color; }
  void SetColor(const Color& value) { color = value; }
  void SetAlpha(float alpha) { color.a = alpha; }
  void SetFlipped(bool value) { flipX = value; }
  Vector2 DrawnSize() const;  // in units
  MaskInteraction Masked() const { return maskInteraction; }
  void SetMasked(MaskInteraction value) { maskInteraction = value; }

  void DrawInWorld(DrawList& list) const override;

 protected:
  Rect LocalBounds() const override;

 private:
  std::vector<Rect> VisibleParts(const Rect& whole) const;

  Ptr<Sprite> sprite;
  Color color;
  bool flipX = false;
  Vector2 size;  // zero: that of the sprite
  MaskInteraction maskInteraction = MaskInteraction::None;
};

// A rectangle that shows or hides the sprite of the object above it.
class SpriteMask final : public Component {
 public:
  static void Describe(Description<SpriteMask>);
  Rect Area(const SceneObject& of) const;  // in the space of that object

 private:
  Vector2 size{1, 1};
  Vector2 pivot{.5f, .5f};
};

class MeshFilter final : public Component {
 public:
  static void Describe(Description<MeshFilter>);
  const Ptr<Mesh>& SharedMesh() const { return mesh_; }
  void SetSharedMesh(Ptr<Mesh> mesh) { mesh_ = std::move(mesh); }

 private:
  Ptr<Mesh> mesh_;
};

// Draws the mesh of the filter beside it with the texture of its material.
class MeshRenderer final : public Renderer {
 public:
  static void Describe(Description<MeshRenderer>);
  void DrawInWorld(DrawList& list) const override;

 protected:
  Rect LocalBounds() const override;

 private:
  Ptr<Mesh> GetMesh() const;
};

class LineRenderer final : public Renderer {
 public:
  static void Describe(Description<LineRenderer>);
  void AddPoint(const Vector3& point) { points.push_back(point); }
  void SetColor(const Color& value) { color = value; }
  void DrawInWorld(DrawList& list) const override;

 protected:
  Rect LocalBounds() const override;

 private:
  std::vector<Vector3> points;  // of its object; in the world when it says so
  float width = 1;
  Color color;
  bool useWorldSpace = false;
};

}  // namespace platform
