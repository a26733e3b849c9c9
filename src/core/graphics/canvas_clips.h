#pragma once

#include "platform/draw/draw_list.h"
#include "platform/ui/graphics/graphic.h"

namespace platform {
class FilmPlayer;
class Material;
class Mesh;
class Sprite;
}  // namespace platform

namespace Ostrel {

// Keeps the film beside it hidden until all its sheets are there: those named after the object, "Miner_tex"
// with its transparency in "Miner_alpha", then "Miner_2_tex" and so on, one for each picture of the film.
class GafCanvasHelper final : public platform::Component {
 public:
  static void Describe(platform::Description<GafCanvasHelper>);

 private:
  void OnStart() override;
  void GetTextures(std::string path, int totalMaterialsNumber, int currentMaterialNumber);
  void AddMaterial(platform::Ptr<platform::Material> material, const std::string& path,
                   int totalMaterialsNumber, int currentMaterialNumber);

  platform::Ref<platform::FilmPlayer> gafAnimation;
  std::vector<platform::Ptr<platform::Material>> mat;
};

// Draws the squares of a mesh from the world in the user interface, where a unit is a hundred times smaller.
class Tk2dOnCanvasComponent final : public platform::Graphic {
 public:
  static void Describe(platform::Description<Tk2dOnCanvasComponent>);

  // Four corners for each whole square, one after the other around it.
  static std::vector<platform::DrawList::Point> MakeVertexes(const platform::Mesh& mesh);

  void Draw(platform::DrawList& list, const platform::Rect& rect) const override;

 private:
  void OnWake() override;

  platform::Ptr<platform::Mesh> meshSource;
  platform::Ptr<platform::Material> materialSource;
  platform::Ptr<platform::Sprite> textureSource;

  std::vector<platform::DrawList::Point> points_;
  std::vector<int> triangles_;
};

}  // namespace Ostrel
