/*
 * Brings films and world meshes to the canvas. GafCanvasHelper hides its object, then GetTextures
 * and AddMaterial call each other in turn, one sheet at a time, until the film can be given all
 * its materials and shown. Tk2dOnCanvasComponent builds its points and triangles once on waking,
 * and Draw reuses them with the current colour.
 */
#include "core/graphics/canvas_clips.h"

#include "city/hud/effects/shaders_controller.h"
#include "core/graphics/materials.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/draw/sprite.h"
#include "platform/draw/world/material.h"
#include "platform/draw/world/mesh.h"
#include "platform/motion/film.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;
using Vestra::MaterialExt::TrySetTexture;

DESCRIBE(GafCanvasHelper) { BASE(Component); }
DESCRIBE(Tk2dOnCanvasComponent) {
  BASE(Graphic);
  FIELDS(meshSource, materialSource, textureSource);
}

// --- Films

void GafCanvasHelper::OnStart() {
  // Hiding comes before loading: should the loads answer at once, AddMaterial shows the object
  // within GetTextures, and hiding it afterwards would undo that.
  Object().SetActive(false);
  gafAnimation = Object().Find<FilmPlayer>();
  GetTextures(Object().Name(), gafAnimation->GetFilm()->Length(), 1);
}

// A sheet that is missing ends it, and the film stays hidden.
void GafCanvasHelper::GetTextures(std::string path, int totalMaterialsNumber, int currentMaterialNumber) {
  const std::string sheet = currentMaterialNumber == 1 ? path : Format("{}_{}", path, currentMaterialNumber);
  const auto load = [this](const std::string& name, auto action) {
    ResourcesManagerExt::TrySetAssetToObjA<Texture>(*ResourcesManager::Instance, *this, action, name, true);
  };
  // The arguments are captured by value, because the answer may come after this call has returned.
  load(sheet + "_tex", [=, this](const Ptr<Texture>& colors) {
    if (!colors) return;
    const bool isMirrored = gafAnimation->GetFilm()->IsMirrored();
    const auto material = New<Material>(isMirrored ? ShadersController::ETC1_ALPHA_SHADER_GAF_MIRROR
                                                   : ShadersController::ETC1_ALPHA_SHADER_GAF);
    TrySetTexture(*material, "_MainTex", colors);
    // A mirrored film asks for no alpha sheet, so its material is complete with the colours alone.
    if (isMirrored) return AddMaterial(material, path, totalMaterialsNumber, currentMaterialNumber);
    load(sheet + "_alpha", [=, this](const Ptr<Texture>& alpha) {
      if (!alpha) return;
      TrySetTexture(*material, "_AlphaTex", alpha);
      AddMaterial(material, path, totalMaterialsNumber, currentMaterialNumber);
    });
  });
}

void GafCanvasHelper::AddMaterial(Ptr<Material> material, const std::string& path, int totalMaterialsNumber,
                                  int currentMaterialNumber) {
  // The next sheet is asked for only after this one is stored, which keeps mat in the order of the
  // sheet numbers.
  mat.push_back(std::move(material));
  if (currentMaterialNumber < totalMaterialsNumber) {
    return GetTextures(path, totalMaterialsNumber, currentMaterialNumber + 1);
  }
  gafAnimation->SetMaterials(mat);
  Object().SetActive(true);
}

// --- Meshes

void Tk2dOnCanvasComponent::OnWake() {
  if (!meshSource || !materialSource || !textureSource) return;
  points_ = MakeVertexes(*meshSource);
  for (int first = 0; first < static_cast<int>(points_.size()); first += 4) {
    // Two triangles share the diagonal of each square: the corners 0 to 3 give 0, 1, 2 and 2, 3,
    // 0.
    triangles_.insert(triangles_.end(), {first, first + 1, first + 2, first + 2, first + 3, first});
  }
  Changed();
}

std::vector<DrawList::Point> Tk2dOnCanvasComponent::MakeVertexes(const Mesh& mesh) {
  constexpr float canvasUnits = 100;
  std::vector<DrawList::Point> points;
  // Corners left over after the last whole square are dropped: six vertices give one square.
  for (std::size_t first = 0; first + 4 <= mesh.vertices.size(); first += 4) {
    // The last two corners change places, which turns row order into a walk around the square.
    // Each vertex used needs a texture place and a colour, or at() throws.
    for (const std::size_t i : {first, first + 1, first + 3, first + 2}) {
      points.push_back({mesh.vertices[i].XY() * canvasUnits, mesh.texturePlaces.at(i), mesh.colors.at(i)});
    }
  }
  return points;
}

void Tk2dOnCanvasComponent::Draw(DrawList& list, const Rect&) const {
  // This also covers a missing source: OnWake then leaves the points empty, and the pointers below
  // are not touched.
  if (points_.empty()) return;
  list.Mesh(points_, triangles_, &textureSource->Picture(), materialSource->GetLook().tint * GetColor());
}

}  // namespace Ostrel
