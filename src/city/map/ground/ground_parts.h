#pragma once

#include <string>
#include <vector>

#include "core/constants/city_game.h"
#include "core/geometry/vector2i.h"
#include "platform/scenes/component.h"

namespace platform {
class Material;
class Mesh;
class MeshRenderer;
class Sprite;
class Template;
}  // namespace platform

// The ground is not drawn by hand: a few short templates say what it is made of, and the tables where.
namespace Ostrel {

// A template or picture of a location is that of its season, else its own, else the one that all have in
// common. A "*" in a name stands for the location's id.
namespace Ground {

inline constexpr std::string_view kLandscape = "*_pref", kTiles = "*_background", kRiver = "*_river";
inline constexpr std::string_view kOverlays = "Expansions/AllExpansions", kSigns = "Expansions/AllSigns";
inline constexpr std::string_view kWildFlowers = "WildFlowers/*", kSnow = "Winter", kSurfaces = "*_area_map";

// All are empty when the content has none.
platform::Ptr<platform::Template> FindTemplate(std::string_view location, std::string_view name);
platform::Ptr<platform::Sprite> FindPicture(std::string_view location, std::string_view name);
platform::Ref<platform::SceneObject> Instantiate(std::string_view location, std::string_view name,
                                                 platform::SceneObject& parent);
platform::Ptr<platform::Material> MaterialOf(const platform::Ptr<platform::Sprite>& picture);

bool IsClosed(std::string_view location, Vestra::Vector2i cell);  // nothing can stand there

// An area of cells that shows a part of a picture; parts beyond 0 to 1 repeat it.
void AddCells(platform::Mesh& mesh, const platform::Rect& cells, const platform::Rect& ofPicture,
              const platform::Color& color = platform::Color::White);
platform::MeshRenderer& Draw(platform::SceneObject& object, platform::Ptr<platform::Mesh> mesh,
                             const platform::Ptr<platform::Sprite>& picture);

}  // namespace Ground

// A part of such a template that has to know where it is.
struct IGroundPart {
  virtual void Lay(std::string_view location) = 0;

 protected:
  ~IGroundPart() = default;
};

// A part that is ground of its own kind, where the map of surfaces knows only the rest.
struct ISurface {
  virtual SurfaceType SurfaceAt(platform::Vector2 point) const = 0;  // whatever: it does not reach there

 protected:
  ~ISurface() = default;
};

// Gives the mesh renderer beside it a flat area of cells.
class CellArea final : public platform::Component, public ISurface {
 public:
  static void Describe(platform::Description<CellArea>);
  SurfaceType SurfaceAt(platform::Vector2 point) const override;

 private:
  void OnWake() override;

  platform::Rect cells{0, 0, 1, 1};
  platform::Color color;
  platform::Ptr<platform::Sprite> picture;
  float cellsPerPicture = 4;
  int dashes = 0;  // along its longer side; none: it is whole
  float fade = 0;  // so many cells around it; without a picture
  SurfaceType surface = SurfaceType::whatever;
};

// Makes a child for each expansion of the location.
class ExpansionSet final : public platform::Component, public IGroundPart {
 public:
  static void Describe(platform::Description<ExpansionSet>);
  void Lay(std::string_view location) override;

 private:
  std::string prefix;
  platform::Ptr<platform::Template> piece;
  std::vector<int> meadows;  // those whose tile has the second colour
};

// Trees on the square of an expansion that begins at its object: always the same ones, and none on closed
// cells.
class Woods final : public platform::Component, public IGroundPart {
 public:
  static void Describe(platform::Description<Woods>);
  void Lay(std::string_view location) override;

 private:
  std::vector<std::string> pictures;  // of the location
  float density = .5f;                // of the places that there are
};

// All that the camera can see around the expansions.
class Landscape final : public platform::Component, public IGroundPart, public ISurface {
 public:
  static void Describe(platform::Description<Landscape>);
  void Lay(std::string_view location) override;
  SurfaceType SurfaceAt(platform::Vector2 point) const override;

 private:
  std::string picture;                      // of the location
  platform::Ptr<platform::Template> woods;  // for each square that is not for sale
  SurfaceType surface = SurfaceType::whatever;

  std::string location_;
};

}  // namespace Ostrel
