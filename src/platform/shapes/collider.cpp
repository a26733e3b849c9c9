#include "platform/shapes/collider.h"

#include <algorithm>
#include <cmath>

#include "platform/loop/frame.h"
#include "platform/object/described.h"
#include "platform/object/errors.h"
#include "platform/scenes/scene_object.h"
#include "platform/shapes/collider_touch.h"

namespace platform {

DESCRIBE(Collider) {
  BASE(Component);
  FIELDS(offset, trigger);
}
DESCRIBE(PolygonCollider) {
  BASE(Collider);
  FIELDS(paths);
}
DESCRIBE(BoxCollider) {
  BASE(Collider);
  FIELDS(size);
}
DESCRIBE(CapsuleCollider) {
  BASE(Collider);
  FIELDS(size);
}

DESCRIBE(MeshCollider) { BASE(Collider); }

struct ActiveColliders {
  static std::vector<Collider*>& All() {
    static auto& all = *MakeForGood([] {
      During(Phase::FixedStep).Add(Platform(), [] { MeetEachOther(); });
      internal::FollowColliderTouches();
      return new std::vector<Collider*>;
    });
    return all;
  }

 private:
  static void MeetEachOther() {
    std::vector<Ref<Collider>> triggers;
    for (Collider* collider : All()) {
      if (collider->trigger) triggers.emplace_back(*collider);
    }
    for (const Ref<Collider>& trigger : triggers) {
      if (trigger && trigger->IsActive()) trigger->MeetOthers();
    }
  }
};

namespace {

// Half a circle against the clock, from the right end to the left end of its foot.
void AddArc(Path& path, Vector2 center, float radius, float startAngle) {
  constexpr int kSteps = 12;
  for (int i = 0; i <= kSteps; ++i) {
    const float angle = (startAngle + 180.0f * i / kSteps) * kPi / 180;
    path.push_back(center + Vector2(std::cos(angle), std::sin(angle)) * radius);
  }
}

}  // namespace

const Outline& Collider::World() const {
  const Matrix& world = Object().World();
  if (!isOld_ && world == worldOf_) return world_;
  std::vector<Path> paths = LocalPaths();
  for (Path& path : paths) {
    for (Vector2& point : path) point = world.Point(point + offset).XY();
  }
  world_ = Outline(std::move(paths));
  worldOf_ = world;
  isOld_ = false;
  return world_;
}

void Collider::SetOffset(Vector2 value) {
  offset = value;
  Changed();
}

void Collider::OnEnable() {
  auto& active = ActiveColliders::All();
  place_ = active.size();
  active.push_back(this);
}

void Collider::OnDisable() {
  auto& active = ActiveColliders::All();
  active[place_] = active.back();
  active[place_]->place_ = place_;
  active.pop_back();
  touched_.clear();
}

void Collider::MeetOthers() {
  std::vector<Ref<Collider>> touching;
  for (Collider* other : ActiveColliders::All()) {
    if (other != this && other->World().Touches(World())) touching.emplace_back(*other);
  }
  const std::vector<Ref<Collider>> before = std::exchange(touched_, touching);
  for (const Ref<Collider>& other : touching) {
    if (std::ranges::find(before, other) != before.end()) continue;
    for (const Ref<IContact>& receiver : Object().FindAll<IContact>()) {
      if (receiver && other) Fence([&] { receiver->OnContact(*other); });
    }
  }
}

void PolygonCollider::SetPaths(std::vector<Path> value) {
  paths = std::move(value);
  Changed();
}

void BoxCollider::SetSize(Vector2 value) {
  size = value;
  Changed();
}

std::vector<Path> BoxCollider::LocalPaths() const {
  const Vector2 half = size / 2;
  return {{-half, {half.x, -half.y}, half, {-half.x, half.y}}};
}

void CapsuleCollider::SetSize(Vector2 value) {
  size = value;
  Changed();
}

std::vector<Path> CapsuleCollider::LocalPaths() const {
  const bool isUpright = size.y >= size.x;
  const float radius = std::min(size.x, size.y) / 2, way = std::abs(size.y - size.x) / 2;
  const Vector2 end = isUpright ? Vector2(0, way) : Vector2(-way, 0);
  Path path;
  AddArc(path, end, radius, isUpright ? 0 : 90);
  AddArc(path, -end, radius, isUpright ? 180 : 270);
  return {path};
}

void MeshCollider::SetMesh(Ptr<Mesh> mesh) {
  mesh_ = std::move(mesh);
  Changed();
}

std::vector<Path> MeshCollider::LocalPaths() const {
  std::vector<Path> paths;
  if (!mesh_) return paths;
  for (std::size_t i = 0; i + 2 < mesh_->triangles.size(); i += 3) {
    Path& corners = paths.emplace_back();
    for (std::size_t c = i; c < i + 3; ++c) {
      corners.push_back(mesh_->vertices.at(static_cast<std::size_t>(mesh_->triangles[c])).XY());
    }
  }
  return paths;
}

// Triangle by triangle: two that lie over each other cut no hole.
bool MeshCollider::IsHit(const Vector3& start) const {
  if (Object().Position().z < start.z) return false;
  const std::vector<Path>& triangles = World().Paths();
  const Rect& bounds = World().Bounds();
  return bounds.Grown(1e-3f).Contains(start.XY()) &&
         std::ranges::any_of(triangles,
                             [&](const Path& triangle) { return Outline({triangle}).Contains(start.XY()); });
}

std::vector<Ref<Collider>> CollidersAt(const Vector3& start) {
  std::vector<Ref<Collider>> solid, flat;
  for (Collider* collider : ActiveColliders::All()) {
    if (collider->IsHit(start)) (collider->IsFlat() ? flat : solid).emplace_back(*collider);
  }
  solid.insert(solid.end(), flat.begin(), flat.end());
  return solid;
}

std::vector<Ref<Collider>> CollidersTouching(const Outline& area) {
  std::vector<Ref<Collider>> touching;
  for (Collider* collider : ActiveColliders::All()) {
    if (collider->World().Touches(area)) touching.emplace_back(*collider);
  }
  return touching;
}

std::size_t CollidersTouching(const Collider& collider, std::span<Ref<Collider>> found) {
  std::size_t count = 0;
  for (Collider* other : ActiveColliders::All()) {
    if (count == found.size()) break;
    if (other != &collider && other->IsFlat() && other->World().Touches(collider.World()))
      found[count++] = *other;
  }
  return count;
}

}  // namespace platform
