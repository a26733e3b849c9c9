#include "city/map/ground/background.h"

#include <algorithm>

#include "app/main_controller.h"
#include "city/map/expansions/expansions.h"
#include "city/map/ground/ground_parts.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/map/map_utils.h"
#include "city/profile/profile_controller.h"
#include "platform/draw/sprite.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;
using Vestra::Vector2i;

DESCRIBE(Background) { BASE(Component); }

namespace {

void DestroyIfAny(Ref<SceneObject>& object) {
  if (object) std::exchange(object, nullptr)->Destroy();
}

}  // namespace

void Background::OnWake() {
  // TODO(expeditions): make the HighWayManager
}

Rect Background::RectOf(const LocationData& loc, const std::optional<ExpeditionData>& expeditionData) {
  const auto corner = [](int across, int up) {
    return Vector2i(across, up).ToVector2() * Vector2(MapUtils::TileHalfSizeX, MapUtils::TileHalfSizeY) *
           Expansions::EXPANSION_SIZE;
  };
  if (!loc.IsExpedition) {
    return platform::Rect::Between(corner(-loc.LeftWidth, -loc.BottomHeight), corner(loc.RightWidth, loc.TopHeight));
  }
  const ExpeditionData& map = expeditionData.value();
  return platform::Rect::Between(corner(1 - map.width, 2 - 2 * map.height), corner(map.width - 1, 0));
}

Task<> Background::LoadNewLocation(Ptr<LocationData> loc, std::optional<ExpeditionData> expeditionData) {
  Rect = RectOf(*loc, expeditionData);
  Vestra::MainController::Instance->LoaderManager->SetProgress(LoadingPoint::Background, 1);
  co_await NextFrame();

  DestroyHighWay();
  for (Ref<SceneObject>* part : {&background, &river, &snow_}) DestroyIfAny(*part);
  const Ptr<Sprite> surfaces = Ground::FindPicture(loc->Id, Ground::kSurfaces);
  surfaceTypeMap = surfaces ? Ptr<Texture>(surfaces->Picture()) : nullptr;
  InstantiateBackground(*loc);
  co_await NextFrame();

  InstantiateDecals(Object(), loc->Id);
  if (loc->IsExpedition) InstantiateExpeditionRiver(*loc);
}

void Background::InstantiateBackground(const LocationData& location) {
  background = Ground::Instantiate(location.Id, Ground::kLandscape, Object());
  if (!background) Raise("Background: the location {} has no landscape", location.Id);
  if (ProfileController::Instance->IsWinter) ShowSnow(location);
}

// It falls wherever the player looks.
void Background::ShowSnow(const LocationData& location) {
  snow_ = Ground::Instantiate(location.Id, Ground::kSnow, MapController::Instance->CameraBehaviour->Object());
}

void Background::InstantiateDecals(SceneObject& parent, const std::string& location) {
  DestroyIfAny(decals);
  decals = Ground::Instantiate(location, Ground::kWildFlowers, parent);
}

void Background::InstantiateExpeditionRiver(const LocationData& location) {
  river = Ground::Instantiate(location.Id, Ground::kRiver, Object());
}

SurfaceType Background::GetSurfaceTypeAtPoint(Vector2i point) const {
  if (!surfaceTypeMap) return SurfaceType::whatever;
  const Bitmap& pixels = surfaceTypeMap->Pixels();
  const auto pixelAt = [](float share, int count) {
    return std::min(static_cast<int>(Clamp01(share) * static_cast<float>(count)), count - 1);
  };
  const Vector2 share = (point.ToVector2() - Rect.Min()) / Rect.Size();
  const int red = pixels.At(pixelAt(share.x, pixels.Width()), pixelAt(1 - share.y, pixels.Height())).r;
  for (const auto& surface : NamesOf<SurfaceType>().Entries()) {
    if (surface.value == red) return static_cast<SurfaceType>(red);
  }
  return SurfaceType::whatever;
}

// --- The highway

void Background::MakeHighWay() { MakeHighWayExtended(TheMap().CurrentLocation->Id, *background, {}, {}); }

void Background::MakeHighWayExtended([[maybe_unused]] const std::string& loc, [[maybe_unused]] SceneObject& parent, [[maybe_unused]] Vector2 pivot,
                                     [[maybe_unused]] std::optional<std::vector<Vector2i>> availablePositions) {
  // TODO(expeditions): HighWayManager->Init(loc, parent, pivot, availablePositions)
}

void Background::DestroyHighWay() {
  // TODO(expeditions): HighWayManager->Terminate()
}

// --- For a window

SceneObject& Background::LocationBuildingWindowLoadBackground(const std::string& loc, const Vector3& pivot,
                                                              std::vector<Vector2i> availablePositions,
                                                              Vestra::Callback<> handler) {
  SceneObject& root = SceneObject::Make("Background", &TheMap().Object());
  root.SetPosition(pivot);
  Ground::Instantiate(loc, Ground::kLandscape, root);
  InstantiateDecals(root, loc);
  MakeHighWayExtended(loc, root, pivot.XY(), std::move(availablePositions));
  handler();
  return root;
}

void Background::CloseLocationBuildingWindow(SceneObject& backgroundGo) {
  backgroundGo.Destroy();
  DestroyHighWay();
}

bool Background::InX(const platform::Rect& bound, Vector2 point) { return bound.x <= point.x && point.x <= bound.Right(); }
bool Background::InY(const platform::Rect& bound, Vector2 point) { return bound.y <= point.y && point.y <= bound.Top(); }

bool Background::In(const platform::Rect& bound1, const platform::Rect& bound2) {
  const auto holdsCornerOf = [](const platform::Rect& a, const platform::Rect& b) {
    return (InX(a, b.Min()) || InX(a, b.Max())) && (InY(a, b.Min()) || InY(a, b.Max()));
  };
  return holdsCornerOf(bound1, bound2) || holdsCornerOf(bound2, bound1);
}

}  // namespace Ostrel
