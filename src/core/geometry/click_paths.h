#pragma once

#include "platform/object/implements.h"
#include "platform/shapes/collider.h"

namespace Ostrel {

// The outlines where a building is touched.
struct IPCArray {
  virtual void LoadFrom(const platform::PolygonCollider& pc) = 0;
  virtual void SetPaths(platform::PolygonCollider& pc) const = 0;
};

// In a file of their own: content/settings/bakery_path.json.
class PCArray final : public platform::Implements<IPCArray> {
 public:
  static void Describe(platform::Description<PCArray>);
  static platform::Ptr<PCArray> Load(std::string_view name);

  void LoadFrom(const platform::PolygonCollider& pc) override { mas = pc.Paths(); }
  void SetPaths(platform::PolygonCollider& pc) const override { pc.SetPaths(Paths()); }
  std::vector<platform::Path> Paths() const {
    return array.empty() ? mas : std::vector<platform::Path>{array};
  }

  platform::Path array;  // where there is one, it is the only one
  std::vector<platform::Path> mas;
};

// In the template itself.
class PCArrayInternal final : public platform::Implements<IPCArray> {
 public:
  static void Describe(platform::Description<PCArrayInternal>);
  PCArrayInternal() = default;
  explicit PCArrayInternal(const PCArray& stored) : mas(stored.Paths()) {}

  void LoadFrom(const platform::PolygonCollider& pc) override { mas = pc.Paths(); }
  void SetPaths(platform::PolygonCollider& pc) const override { pc.SetPaths(mas); }

  std::vector<platform::Path> mas;
};

}  // namespace Ostrel
