#pragma once

#include <span>
#include <vector>

#include "platform/draw/world/mesh.h"
#include "platform/object/enum.h"
#include "platform/scenes/component.h"
#include "platform/shapes/outline.h"

// Shapes that are asked about: click areas, what the camera sees, what overlaps. Nothing here moves by
// itself. All answers are those of this moment, also right after a move in the same frame.
namespace platform {

class Collider;

// For components beside a trigger: another collider has come to touch it.
class IContact {
 public:
  virtual void OnContact(Collider& other) = 0;

 protected:
  ~IContact() = default;
};

class Collider : public Component {
 public:
  static void Describe(Description<Collider>);

  const Outline& World() const;  // in the space of its scene
  Rect Bounds() const { return World().Bounds(); }
  bool Contains(Vector2 point) const { return World().Contains(point); }
  virtual bool IsFlat() const { return true; }
  // By a ray that starts here and runs away from the eye. It hits a flat one from every depth.
  virtual bool IsHit(const Vector3& start) const { return Contains(start.XY()); }

  // A trigger looks at every fixed step who has come to touch it.
  bool IsTrigger() const { return trigger; }
  void SetTrigger(bool value) { trigger = value; }

  Vector2 Offset() const { return offset; }
  void SetOffset(Vector2 value);

 protected:
  virtual std::vector<Path> LocalPaths() const = 0;
  void Changed() { isOld_ = true; }

 private:
  friend struct ActiveColliders;
  void OnEnable() override;
  void OnDisable() override;
  void MeetOthers();

  Vector2 offset;
  bool trigger = false;
  std::vector<Ref<Collider>> touched_;  // by a trigger, at the last step
  mutable bool isOld_ = true;
  mutable Matrix worldOf_;
  mutable Outline world_;
  std::size_t place_ = 0;  // among the active ones
};

class PolygonCollider : public Collider {
 public:
  static void Describe(Description<PolygonCollider>);

  const std::vector<Path>& Paths() const { return paths; }
  void SetPaths(std::vector<Path> value);
  int PathCount() const { return static_cast<int>(paths.size()); }

 private:
  std::vector<Path> LocalPaths() const override { return paths; }

  std::vector<Path> paths;
};

class BoxCollider : public Collider {
 public:
  static void Describe(Description<BoxCollider>);

  Vector2 Size() const { return size; }
  void SetSize(Vector2 value);

 private:
  std::vector<Path> LocalPaths() const override;

  Vector2 size = Vector2::One;
};

// A circle when both sides are equal, else with two round ends.
class CapsuleCollider : public Collider {
 public:
  static void Describe(Description<CapsuleCollider>);

  Vector2 Size() const { return size; }
  void SetSize(Vector2 value);

 private:
  std::vector<Path> LocalPaths() const override;

  Vector2 size = Vector2::One;
};

// The triangles of a mesh, which may have been built for it. After a change to the mesh, set it again.
class MeshCollider final : public Collider {
 public:
  static void Describe(Description<MeshCollider>);

  const Ptr<Mesh>& GetMesh() const { return mesh_; }
  void SetMesh(Ptr<Mesh> mesh);  // none: nothing to hit
  bool IsFlat() const override { return false; }
  bool IsHit(const Vector3& start) const override;

 private:
  std::vector<Path> LocalPaths() const override;

  Ptr<Mesh> mesh_;
};

// All active colliders that a ray from here hits: first the meshes, then the flat ones.
std::vector<Ref<Collider>> CollidersAt(const Vector3& start);

// All active colliders that touch this area. An outline of two points is a line.
std::vector<Ref<Collider>> CollidersTouching(const Outline& area);

// The flat colliders that touch this one, as many as there is room for. Gives their number.
std::size_t CollidersTouching(const Collider& collider, std::span<Ref<Collider>> found);

}  // namespace platform
