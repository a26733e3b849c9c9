#pragma once

#include "platform/draw/world/material.h"
#include "platform/draw/world/mesh.h"
#include "platform/ui/graphics/graphic.h"

namespace Vestra {

// Draws a mesh in the user interface, as large as its rectangle.
class CustomMeshImage final : public platform::Graphic {
 public:
  static void Describe(platform::Description<CustomMeshImage>);

  void SetMesh(platform::Ptr<platform::Mesh> value) { Change(mesh, value); }
  const platform::Ptr<platform::Material>& GetMaterial() const { return mat; }
  void SetMaterial(platform::Ptr<platform::Material> value) { Change(mat, value); }

  void Draw(platform::DrawList& list, const platform::Rect& rect) const override;

 private:
  platform::Rect GetDrawingDimensions(platform::Rect rect) const;

  bool PreserveAspect = false;
  platform::Ptr<platform::Mesh> mesh;
  platform::Ptr<platform::Material> mat;
};

// Gives its object a flat grid of so many cells.
class GenerateMesh final : public platform::Component {
 public:
  static void Describe(platform::Description<GenerateMesh>);
  void MakeMesh();

  int XSize = 1, YSize = 1;
  platform::Ptr<platform::Mesh> mesh;
};

// Marks of those who build scenes.
class VertexEdit final : public platform::Component {
 public:
  static void Describe(platform::Description<VertexEdit>);
};
class VertexObject final : public platform::Component {
 public:
  static void Describe(platform::Description<VertexObject>);
};

}  // namespace Vestra
