#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/object/scene_object.h"

namespace platform {

// Keeps the objects without parent, and with them everything that lives and dies together.
class Scene final : public Counted {
 public:
  explicit Scene(std::string name) : name_(std::move(name)) {}

  const std::string& Name() const { return name_; }
  const std::vector<Ptr<SceneObject>>& Roots() const { return roots_; }
  void DestroyRoots();  // inside the call, in their order

 private:
  friend class SceneObject;

  std::string name_;
  std::vector<Ptr<SceneObject>> roots_;
};

// All scenes that are loaded.
class Scenes {
 public:
  static Scene& Active();                // new objects without parent belong to it
  static Scene& Persistent();            // survives all loads
  static std::vector<Ptr<Scene>> All();  // the persistent one is the last

  // The first object in all scenes that is active and has this name.
  static Ref<SceneObject> FindObject(std::string_view name);

  template <class T>
  static Ref<T> Find(Inactive inactive = Inactive::Skip) {
    for (const Ptr<Scene>& scene : All()) {
      for (const Ptr<SceneObject>& root : scene->Roots()) {
        if (const Ref<T> found = root->FindBelow<T>(inactive)) return found;
      }
    }
    return {};
  }
  template <class T>
  static std::vector<Ref<T>> FindAll(Inactive inactive = Inactive::Skip) {
    std::vector<Ref<T>> all;
    for (const Ptr<Scene>& scene : All()) {
      for (const Ptr<SceneObject>& root : scene->Roots()) {
        for (const Ref<T>& found : root->FindAllBelow<T>(inactive)) all.push_back(found);
      }
    }
    return all;
  }

  // The end of the program, or of a test: destroys everything, the persistent objects last.
  static void DestroyAll();
};

}  // namespace platform
