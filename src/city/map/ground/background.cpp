#include "city/map/ground/background.h"

#include <algorithm>
#include <ranges>

#include "city/map/expansions/expansions.h"
#include "city/map/ground/ground_parts.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/map/map_utils.h"
#include "city/map/scenery/high_way_manager.h"
#include "city/profile/profile_controller.h"
#include "city/windows/loading/loader_manager.h"
#include "city/windows/widgets/snowfall_controller.h"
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

SurfaceType Yellowed(SurfaceType surface) {
  if (surface == SurfaceType::grass) return SurfaceType::grass_yellow;
  return surface == SurfaceType::valley_grass ? SurfaceType::valley_grass_yellow : surface;
}

}  // namespace

void Background::OnWake() { HighWayManager = New<Ostrel::HighWayManager>(); }

Rect Background::RectOf(const LocationData& loc, const std::optional<ExpeditionData>& expeditionData) {
  const auto corner = [](int across, int up) {
    return Vector2i(across, up).ToVector2() * Vector2(MapUtils::TileHalfSizeX, MapUtils::TileHalfSizeY) *
           Expansions::EXPANSION_SIZE;
  };
  if (!loc.IsExpedition) {
    return platform::Rect::Between(corner(-loc.LeftWidth, -loc.BottomHeight),
                                   corner(loc.RightWidth, loc.TopHeight));
  }
  const ExpeditionData& map = expeditionData.value();
  return platform::Rect::Between(corner(1 - map.width, 2 - 2 * map.height), corner(map.width - 1, 0));
}

Task<> Background::LoadNewLocation(Ptr<LocationData> loc, std::optional<ExpeditionData> expeditionData) {
  Rect = RectOf(*loc, expeditionData);
  TheLoader().SetProgress(LoadingPoint::Background, 1);
  co_await NextFrame();

  DestroyHighWay();
  for (Ref<SceneObject>* part : {&background, &river}) DestroyIfAny(*part);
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
  if (TheProfile().IsWinter) ShowSnow(location);
}

// It falls wherever the player looks.
void Background::ShowSnow(const LocationData& location) {
  const Ref<SceneObject> snow = Ground::Instantiate(location.Id, Ground::kSnow, *background);
  const auto snowfall = snow ? snow->FindBelow<SnowfallController>(Inactive::Include) : nullptr;
  if (!snowfall) return;
  snowfall->CameraToFollow = TheCamera().Object();
  SnowfallController::InitSnowfall();
}

void Background::InstantiateDecals(SceneObject& parent, const std::string& location) {
  DestroyIfAny(decals);
  decals = Ground::Instantiate(location, Ground::kWildFlowers, parent);
}

void Background::InstantiateExpeditionRiver(const LocationData& location) {
  river = Ground::Instantiate(location.Id, Ground::kRiver, Object());
}

SurfaceType Background::GetSurfaceTypeAtPoint(Vector2i point) const {
  if (background) {
    // What was laid last lies on top.
    for (const Ref<ISurface>& part : std::views::reverse(background->FindAllBelow<ISurface>())) {
      const SurfaceType surface = part->SurfaceAt(point.ToVector2());
      if (surface != SurfaceType::whatever) return surface;
    }
  }
  const SurfaceType surface = GetMappedSurface(point);
  return TheMap().Expansions->IsMeadow(point) ? Yellowed(surface) : surface;
}

SurfaceType Background::GetMappedSurface(Vector2i point) const {
  if (!surfaceTypeMap) return SurfaceType::whatever;
  const Bitmap& pixels = surfaceTypeMap->Pixels();
  const auto pixelAt = [](float share, int count) {
    return std::min(static_cast<int>(Clamp01(share) * static_cast<float>(count)), count - 1);
  };
  const Vector2 share = (point.ToVector2() - Rect.Min()) / Rect.Size();
  const int red = pixels.At(pixelAt(share.x, pixels.width), pixelAt(1 - share.y, pixels.height)).r;
  for (const auto& surface : NamesOf<SurfaceType>().Entries()) {
    if (surface.value == red) return static_cast<SurfaceType>(red);
  }
  return SurfaceType::whatever;
}

// --- The highway

void Background::MakeHighWay() { MakeHighWayExtended(TheMap().CurrentLocation->Id, *background, {}, {}); }

void Background::MakeHighWayExtended(const std::string& loc, SceneObject& parent, Vector2 pivot,
                                     std::optional<std::vector<Vector2i>> availablePositions) {
  HighWayManager->Init(loc, parent, pivot, availablePositions);
}

void Background::DestroyHighWay() { HighWayManager->Terminate(); }

// --- For a window

SceneObject& Background::LocationBuildingWindowLoadBackground(const std::string& loc, const Vector3& pivot,
                                                              std::vector<Vector2i> availablePositions,
                                                              Vestra::Callback<> handler) {
  SceneObject& root = SceneObject::Make("Background", &TheMap().Object());
  root.SetPosition(pivot);
  Ground::Instantiate(loc, Ground::kLandscape, root);
  Ground::Instantiate(loc, Ground::kWildFlowers, root);
  DestroyHighWay();
  MakeHighWayExtended(loc, root, pivot.XY(), std::move(availablePositions));
  handler();
  return root;
}

void Background::CloseLocationBuildingWindow(SceneObject& backgroundGo) {
  backgroundGo.Destroy();
  DestroyHighWay();
  if (TheMap().IsLoaded && !TheMap().IsExpedition()) MakeHighWay();
}

bool Background::InX(const platform::Rect& bound, Vector2 point) {
  return bound.x <= point.x && point.x <= bound.Right();
}
bool Background::InY(const platform::Rect& bound, Vector2 point) {
  return bound.y <= point.y && point.y <= bound.Top();
}

bool Background::In(const platform::Rect& bound1, const platform::Rect& bound2) {
  const auto holdsCornerOf = [](const platform::Rect& a, const platform::Rect& b) {
    return (InX(a, b.Min()) || InX(a, b.Max())) && (InY(a, b.Min()) || InY(a, b.Max()));
  };
  return holdsCornerOf(bound1, bound2) || holdsCornerOf(bound2, bound1);
}

}  // namespace Ostrel
