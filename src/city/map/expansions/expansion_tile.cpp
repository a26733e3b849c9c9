/*
 * Shows the ground of an expansion by choosing a material and border templates from its location,
 * colour and state. Init and ChangeState store the values and pass through ApplyChanges, which
 * swaps only the material. Borders are added and removed by separate calls. A second component
 * draws a highlight over the whole area.
 */
#include "city/map/expansions/expansion_tile.h"

#include "city/map/expansions/expansions.h"
#include "city/map/ground/ground_parts.h"
#include "city/map/sorting_layers.h"
#include "platform/draw/world/renderer.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(ExpansionTile) {
  BASE(Component);
  FIELDS(Id, MixId, State, ExpColor);
}
DESCRIBE(ExpansionSelectedView) {
  BASE(Component);
  FIELDS(backgroundTexture);
}

void ExpansionTile::Init(ExpansionColor expansionColor, ExpansionState expansionState,
                         std::string_view location) {
  // The colour comes first, since ChangeState picks the material from both values.
  ExpColor = expansionColor;
  ChangeState(expansionState, location);
}

void ExpansionTile::ChangeState(ExpansionState expansionState, std::string_view location) {
  State = expansionState;
  ApplyChanges(location);
}

void ExpansionTile::ApplyChanges(std::string_view loc) {
  Object().Find<MeshRenderer>()->SetSharedMaterial(GetMaterial(loc, ExpColor, State));
}

Ptr<Material> ExpansionTile::GetMaterial(std::string_view location, ExpansionColor color,
                                         ExpansionState state) {
  return Ground::MaterialOf(
      Ground::FindPicture(location, Format("Expansions/Materials/{}_{}", NameOf(color), NameOf(state))));
}

Ptr<Template> ExpansionTile::GetBorder(std::string_view location, ExpansionColor color,
                                       ExpansionBorder border, std::string_view mixId) {
  if (color == ExpansionColor::Mixed) color = ExpansionColor::Primary;
  // A mixId wins over the colour: "a" with LeftTop leads to Expansions/Border/Mixed/a/LeftTop.
  // Without one, Mixed falls back to Expansions/Border/Primary/LeftTop.
  const std::string set = mixId.empty() ? std::string(NameOf(color)) : Format("Mixed/{}", mixId);
  return Ground::FindTemplate(location, Format("Expansions/Border/{}/{}", set, NameOf(border)));
}

void ExpansionTile::AddBorder(ExpansionBorder borderType, std::string_view loc) {
  // Takes exactly one side, never a sum, as the index is the place of its lowest bit: LeftTop (1)
  // gives 0 and LeftBottom (8) gives 3.
  Ref<SceneObject>& strip = border[IndexOf(borderType)];
  // A side already there stays as it is, so after a change of colour or MixId RemoveBorders has to
  // come first.
  if (strip) return;
  if (const Ptr<Template> original = GetBorder(loc, ExpColor, borderType, MixId)) {
    strip = Instantiate(*original, &Object());
  }
}

void ExpansionTile::RemoveBorders() {
  for (Ref<SceneObject>& strip : border) {
    // Emptying the slot lets AddBorder fill it again.
    if (strip) std::exchange(strip, nullptr)->Destroy();
  }
}

void ExpansionSelectedView::OnWake() {
  const auto mesh = New<Mesh>();
  // The square starts at the object's own origin and reaches one expansion along both axes, with
  // the picture stretched once across it.
  Ground::AddCells(*mesh, {0, 0, Expansions::EXPANSION_SIZE, Expansions::EXPANSION_SIZE}, {0, 0, 1, 1});
  mesh->RecalculateBounds();
  Ground::Draw(SceneObject::Make("placeMesh", &Object()), mesh, backgroundTexture)
      .SetSortingLayer(NameOf(SortingLayers::ExpansionsBorders));
}

}  // namespace Ostrel
