/*
 * Keeps the loaded scenes and the operations that bring them in or take them out. Load and Unload
 * only queue an operation; MoveOperations later hands each to Advance, which activates or removes
 * the scene. The active scene takes new objects without a parent. The persistent one stands
 * outside the list of scenes, so a single load does not remove it.
 */
#include "platform/scenes/scene.h"

#include <algorithm>

#include "platform/container/composition.h"
#include "platform/object/errors.h"
#include "platform/scenes/template.h"

namespace platform {

namespace {

struct Loaded {
  std::vector<Ptr<Scene>> scenes;
  Ptr<Scene> active;
  Ptr<Scene> persistent;
  std::vector<Ptr<SceneOperation>> operations;
};

Loaded& State() {
  // Never deleted, so it can still be used while static objects are being destroyed.
  static auto& state = *new Loaded;
  return state;
}

// The container of a scene: it is disposed of before the scene, or with the object that carries its
// installer.
class SceneContainer final : public Tie {
 public:
  SceneContainer(Ptr<Container> container, Counted& installer) : container_(std::move(container)) {
    TieTo(installer);
  }

 private:
  // The member is emptied first; the temporary keeps the container alive until Dispose returns.
  void OnCut() override { std::exchange(container_, nullptr)->Dispose(); }
  Ptr<Container> container_;
};

SceneObject* FindActive(SceneObject& object, std::string_view name) {
  // Nothing below an inactive object is active, so the whole branch can be left out.
  if (!object.IsActive()) return nullptr;
  if (object.Name() == name) return &object;
  for (const Ptr<SceneObject>& child : object.Children()) {
    if (SceneObject* found = FindActive(*child, name)) return found;
  }
  return nullptr;
}

}  // namespace

void Scene::DestroyRoots() {
  // What is made meanwhile goes as well, but objects that make each other anew must come to an end.
  for (int round = 0; round < 10 && !roots_.empty(); ++round) {
    // Each root leaves roots_ as it ends, so the loop runs over a copy, which also keeps the roots
    // alive.
    for (const Ptr<SceneObject>& root : std::vector(roots_)) root->DestroyNow();
  }
  for (const Ptr<SceneObject>& root : std::vector(roots_)) {
    LogError("{} was made while its scene ended", root->Name());
    // No further round follows, so the components are marked as gone before the object ends.
    root->Silence();
    root->DestroyNow();
  }
}

void Scene::WakeWith(const SceneObject& tree, Needs& needs) {
  // A copy, because SetParent takes each one out of the list of the tree. Until they join the
  // scene, it is what keeps the roots alive.
  const std::vector<Ptr<SceneObject>> roots = tree.Children();
  for (const Ptr<SceneObject>& root : roots) root->SetParent(nullptr, Keep::Local);
  const Ptr<Container> container = Compose(roots, needs);

  std::vector<SceneObject*> entering;
  for (const Ptr<SceneObject>& root : roots) {
    // Join and not Enter, which would put each root into the active scene and wake it before the
    // others are there.
    root->Join(nullptr, this, Keep::Local);
    entering.push_back(root.Get());
  }
  if (container) {
    Ref<Installer> installer;
    for (const Ptr<SceneObject>& root : roots) {
      if (!installer) installer = root->FindBelow<Installer>(Inactive::Include);
    }
    // Relies on Compose giving a container only where there is an installer below the roots. The
    // first one in their order carries it, even if inactive.
    container_ = New<SceneContainer>(container, *installer);
  }
  SceneObject::WakeAll(entering);
  if (container) container->Initialize();
}

Ptr<SceneOperation> Scenes::Load(std::string_view name, LoadMode mode) {
  // Read at once, so that a missing scene raises at the caller and not in a later frame.
  std::optional<std::string> text = ReadContent(Format("scenes/{}.json", name));
  if (!text) Raise("there is no scene \"{}\"", name);
  const Ptr<SceneOperation> load = New<SceneOperation>(std::string(name));
  load->text_ = std::move(*text);
  load->single_ = mode == LoadMode::Single;
  State().operations.push_back(load);
  return load;
}

Ptr<SceneOperation> Scenes::Unload(std::string_view name) {
  if (!IsLoaded(name)) Raise("the scene \"{}\" is not loaded", name);
  const Ptr<SceneOperation> unload = New<SceneOperation>(std::string(name));
  State().operations.push_back(unload);
  return unload;
}

void Scenes::MoveOperations() {
  // Callbacks may queue further operations. Those go into the real list and wait for the next
  // call.
  for (const Ptr<SceneOperation>& operation : std::vector(State().operations)) {
    Fence([&] { Advance(*operation); });
  }
  std::erase_if(State().operations, [](const Ptr<SceneOperation>& operation) {
    // The copied list of the loop is gone by now, so one owner means that only the queue still
    // holds it.
    const bool isForgotten = operation->held_ && operation.Counts()->owners == 1;  // nobody can allow it
    return operation->IsDone() || isForgotten;
  });
}

void Scenes::Advance(SceneOperation& operation) {
  // Set before the check, so that a held load shows 0.9 while it waits.
  operation.progress_ = 0.9f;
  if (operation.held_) return;
  // Also when it fails, which the log tells: whoever waits looks whether the scene is there.
  const Finally done([&] {
    operation.progress_ = 1;
    operation.OnDone.RaiseFenced();
  });
  if (!operation.text_.empty()) {
    // Only a load has text; for an unload the scene is looked up now, as it may have gone since
    // the request.
    Activate(operation);
  } else if (const Ref<Scene> scene = Find(operation.scene_)) {
    Remove(*scene);
  }
}

void Scenes::Activate(SceneOperation& load) {
  Problems problems;
  Needs needs;
  // Read before any scene is removed: if this raises, the loaded ones stay.
  const Ptr<Template> stored = Template::Read(load.text_, load.scene_, problems);
  for (const std::string& problem : problems) LogWarning("{}", problem);

  const std::string& group = stored->Root().Tag();
  if (load.single_) {
    for (const Ptr<Scene>& other : std::vector(State().scenes)) {
      // Without a tag every listed scene goes. With the tag "story" only those loaded with "story"
      // go, and an untagged one stays.
      if (group.empty() || other->group_ == group) Remove(*other);
    }
  }
  const Ptr<Scene> scene = New<Scene>(load.scene_, group);
  State().scenes.push_back(scene);
  // Before the objects wake, so that what they make without a parent lands in the new scene.
  if (load.single_ || !State().active) SetActive(*scene);
  scene->WakeWith(stored->Root(), needs);
  OnLoaded().RaiseFenced(*scene);
}

void Scenes::Remove(Scene& scene) {
  // The container goes first, while the objects of the scene still stand.
  if (scene.container_) scene.container_->Cut();
  scene.DestroyRoots();
  // From here on the list no longer keeps the scene alive, and only its address is used below.
  std::erase(State().scenes, Ptr<Scene>(scene));
  if (State().active != &scene) return;
  State().active = nullptr;
  // This may be a scene that goes next. With A active and B loaded, a single load without a tag
  // first announces B, then removes it too.
  if (!State().scenes.empty()) SetActive(*State().scenes.front());
}

Ref<Scene> Scenes::Find(std::string_view name) {
  const auto found = std::ranges::find(State().scenes, name, [](const auto& scene) { return scene->Name(); });
  return found == State().scenes.end() ? Ref<Scene>() : Ref<Scene>(*found);
}

Event<Scene&>& Scenes::OnLoaded() {
  static auto& event = *new Event<Scene&>;
  return event;
}
Event<Scene&>& Scenes::OnActiveChanged() {
  static auto& event = *new Event<Scene&>;
  return event;
}

void Scenes::SetActive(Scene& scene) {
  if (State().active == &scene) return;
  State().active = scene;
  OnActiveChanged().RaiseFenced(scene);
}

Scene& Scenes::Active() {
  Loaded& state = State();
  if (!state.active) {
    state.active = New<Scene>("");
    // Listed like a loaded scene, so a single load without a tag removes it.
    state.scenes.push_back(state.active);
  }
  return *state.active;
}

Scene& Scenes::Persistent() {
  Loaded& state = State();
  if (!state.persistent) state.persistent = New<Scene>("");
  return *state.persistent;
}

std::vector<Ptr<Scene>> Scenes::All() {
  std::vector<Ptr<Scene>> all = State().scenes;
  if (State().persistent) all.push_back(State().persistent);
  return all;
}

Ref<SceneObject> Scenes::FindObject(std::string_view name) {
  for (const Ptr<Scene>& scene : All()) {
    for (const Ptr<SceneObject>& root : scene->Roots()) {
      if (SceneObject* found = FindActive(*root, name)) return found;
    }
  }
  return {};
}

void Scenes::DestroyAll() {
  // Operations under way are dropped and their OnDone is not raised.
  State().operations.clear();
  const auto removeScenes = [] {
    while (!State().scenes.empty()) Remove(*State().scenes.front());
  };
  removeScenes();
  if (const Ptr<Scene> persistent = State().persistent) persistent->DestroyRoots();
  removeScenes();  // what the persistent objects made as they ended
  State() = {};
}

}  // namespace platform
