#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/scenes/scene_object.h"
#include "platform/stream/event.h"

namespace platform {

class Needs;

// Keeps the objects without parent, and with them everything that lives and dies together.
class Scene final : public Counted {
 public:
  explicit Scene(std::string name, std::string group = {})
      : name_(std::move(name)), group_(std::move(group)) {}

  const std::string& Name() const { return name_; }
  const std::vector<Ptr<SceneObject>>& Roots() const { return roots_; }
  void DestroyRoots();  // inside the call, in their order

 private:
  friend class SceneObject;
  friend class Scenes;

  void WakeWith(const SceneObject& tree, Needs& needs);

  std::string name_;
  std::string group_;
  std::vector<Ptr<SceneObject>> roots_;
  Ptr<Tie> container_;  // ends with the installer that filled it
};

// A scene on its way in or out. It moves on at the beginning of each frame, never in the middle of a
// callback.
//   const Ptr<SceneOperation> load = Scenes::Load("MainScene", LoadMode::Additive);
//   co_await Until([&] { return load->IsDone(); });
class SceneOperation final : public Counted {
 public:
  explicit SceneOperation(std::string scene) : scene_(std::move(scene)) {}

  const std::string& SceneName() const { return scene_; }
  // Up to 0.9 nothing of the scene wakes; there it stays while its activation is held.
  float Progress() const { return progress_; }
  bool IsDone() const { return progress_ == 1; }
  void HoldActivation() { held_ = true; }
  void AllowActivation() { held_ = false; }

  Event<> OnDone;

 private:
  friend class Scenes;

  std::string scene_;
  std::string text_;  // of one that is loaded
  bool single_ = false;
  bool held_ = false;
  float progress_ = 0;
};

enum class LoadMode { Single, Additive };

// All scenes that are loaded.
class Scenes {
 public:
  // From content/scenes, written like a template whose children are the roots; raises when there is no such
  // file. Additive ones join those that are loaded. A single one replaces them and becomes the active one,
  // but where it has a "tag" it replaces only scenes with the same tag: the story game leaves the city alone.
  static Ptr<SceneOperation> Load(std::string_view name, LoadMode mode);
  static Ptr<SceneOperation> Unload(std::string_view name);
  static bool IsLoaded(std::string_view name) { return static_cast<bool>(Find(name)); }
  static Ref<Scene> Find(std::string_view name);
  static Event<Scene&>& OnLoaded();         // its objects are awake
  static Event<Scene&>& OnActiveChanged();  // tells the new one, inside the call that changes it

  static Scene& Active();  // new objects without parent belong to it
  static void SetActive(Scene& scene);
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

  static void MoveOperations();  // the frame calls it at its beginning

 private:
  static void Advance(SceneOperation& operation);
  static void Activate(SceneOperation& load);
  static void Remove(Scene& scene);
};

}  // namespace platform
