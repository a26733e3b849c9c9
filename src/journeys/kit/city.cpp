/*
 * Turns cells, entities and the hole of a tutorial into pixels at which a player can aim. Cell and
 * Footprint share one conversion, which uses the camera as it stands, so a pixel is out of date
 * once the camera moves; LookAt has to come before them. TakesFromShop goes through the shop's
 * buttons, while PutEntity only adds to the JSON of a city.
 */
#include "journeys/kit/city.h"

#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization.h"
#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/map.h"
#include "city/map/map_utils.h"
#include "city/map/placing/entity_action_manager.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/tutorial_controller.h"
#include "journeys/kit/screen.h"
#include "journeys/player.h"
#include "local/stored_object.h"
#include "platform/draw/world/camera.h"

namespace Journeys {

using namespace platform;
using namespace Ostrel;
using Vestra::Vector2i;

namespace {

Vector2 MiddleOnScreen(const Vestra::IntRect& cells) {
  // The upper bounds belong to the area, hence the + 1: cells 4 to 5 have their middle at (4 + 5 +
  // 1) / 2 = 5, and cell 4 alone at 4.5. Halving comes after ToVector2, so that the half is not
  // lost.
  const Vector2 middle = Vector2i(cells.xmin + cells.xmax + 1, cells.ymin + cells.ymax + 1).ToVector2() / 2;
  const Camera& camera = TheCamera().Camera();
  return camera.WorldToScreen(MapUtils::MakePixelsFromFloatIsometric(middle)).XY();
}

}  // namespace

Vector2 MiddleOfHole() {
  const SceneObject& mask = *TheTutorials().Hole->Object().FindChild("holeHolder/Back");
  const Rect left = AreaOf(*mask.FindChild("L")), right = AreaOf(*mask.FindChild("R"));
  // The hole is the gap between both pieces: if the left one ends at 300 and the right one begins
  // at 500, its middle is at 400. The height is that of the left piece's middle.
  return {(left.Right() + right.x) / 2, (left.y + left.Top()) / 2};
}

Vector2 Cell(Vector2i cell) { return MiddleOnScreen({cell.x, cell.y, cell.x, cell.y}); }
Vector2 Footprint(const Entity& entity) { return MiddleOnScreen(entity.IsometricData->Footprint()); }
void LookAt(Vector2i cell) { TheCamera().ScrollCameraTo(cell, 0); }

Ref<Entity> StandingOn(Vector2i cell) { return TheMap().Grid->GetEntity(cell); }
Entity& InHand() { return *TheEntityActions().SelectedEntity()->Entity; }

void TakesFromShop(Player& player, const EntityData& wanted) {
  std::string page(NameOf(wanted.ShopData->ShopPage));
  // The buttons are named with a capital, so a page "houses" is sought as "Pages/Houses". The name
  // must not be empty, as front() needs a first letter.
  page.front() = static_cast<char>(std::toupper(page.front()));
  player.Taps(Named("ShopButton"));
  player.Taps(Named("Pages/" + page));
  player.Taps(Localization::Loc(Localization::GetEntityNameTag(wanted.Id)));
}

void PutEntity(const JsonObject& city, int entityId, int sceneId, Vector2i cell, bool isStored) {
  // Nothing here looks for an entry with the same sceneId or cell; a second call adds another one.
  Vestra::ListOf(city, "entities")
      .Add(JsonObject{{"entityId", entityId},
                      {"sceneId", sceneId},
                      {"x", cell.x},
                      {"y", cell.y},
                      {"dir", "se"},
                      {"location", "def"},
                      {"stored", isStored}});
}

}  // namespace Journeys
