#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/object/math.h"
#include "platform/scenes/component.h"

namespace platform {

class Scene;

// The layers are named in content/layers.json. -1 when there is none of that name.
int LayerNumber(std::string_view name);

enum class Keep { Local, World };       // which placement stays when the parent changes
enum class Inactive { Skip, Include };  // what a search does with objects that are not active

// An object of a scene: a name, a place in the tree and in space, and the components that make it do things.
// Its scene or its parent keeps it; everybody else holds a Ref, which is empty once it has been destroyed.
class SceneObject final : public Counted {
 public:
  // Without a parent it belongs to the scene that is active now.
  static SceneObject& Make(std::string name = "Object", SceneObject* parent = nullptr);

  // New makes one outside of all scenes, to be stored: its components do not wake.
  explicit SceneObject(std::string name) : name_(std::move(name)) {}
  // Puts a stored one into a scene: everything in it wakes, parents first.
  void Enter(SceneObject* parent = nullptr, Keep keep = Keep::Local);

  const std::string& Name() const { return name_; }
  void SetName(std::string name) { name_ = std::move(name); }
  std::string PathText() const;  // "Root/Parent/Name"
  int Layer() const { return layer_; }
  void SetLayer(int layer) { layer_ = layer; }
  void SetLayerOfAll(int layer);  // also of everything below
  const std::string& Tag() const { return tag_; }
  void SetTag(std::string tag) { tag_ = std::move(tag); }

  void Destroy();         // at the end of the frame; until then it keeps its place and its callbacks
  void DestroyNow();      // inside the call
  bool IsDoomed() const;  // it or a parent will be gone at the end of the frame
  bool IsEnding() const { return ending_; }  // it is just being destroyed

  // --- Activity
  bool IsActive() const { return activeInScene_; }  // so are all its parents
  bool IsSwitchedOn() const { return switchedOn_; }
  void SetActive(bool active);

  // --- Components
  template <class T, class... Arguments>
  T& Add(Arguments&&... arguments) {
    const Ptr<T> component = New<T>(std::forward<Arguments>(arguments)...);
    Attach(*component);
    return *component;
  }
  void Attach(Component& component);
  const std::vector<Ptr<Component>>& Components() const { return components_; }

  int ComponentVersion() const { return componentVersion_; }  // another one after each change of that list

  // By class, base class or interface. Searches below and above begin with this object.
  template <class T>
  Ref<T> Find() const {
    return First<T>(Where::Here, Inactive::Include);
  }
  template <class T>
  std::vector<Ref<T>> FindAll() const {
    return All<T>(Where::Here, Inactive::Include);
  }
  template <class T>
  Ref<T> FindBelow(Inactive inactive = Inactive::Skip) const {
    return First<T>(Where::Below, inactive);
  }
  template <class T>
  std::vector<Ref<T>> FindAllBelow(Inactive inactive = Inactive::Skip) const {
    return All<T>(Where::Below, inactive);
  }
  template <class T>
  Ref<T> FindAbove(Inactive inactive = Inactive::Skip) const {
    return First<T>(Where::Above, inactive);
  }
  template <class T>
  std::vector<Ref<T>> FindAllAbove(Inactive inactive = Inactive::Skip) const {
    return All<T>(Where::Above, inactive);
  }
  template <class T>
  T& FindOrAdd() {
    const Ref<T> found = Find<T>();
    return found ? *found : Add<T>();
  }

  // --- The tree
  SceneObject* Parent() const { return parent_; }
  // It becomes the last child; nothing happens when it is below that parent already.
  void SetParent(SceneObject* parent, Keep keep);
  SceneObject& Root();
  Scene* GetScene() const;  // none when it is stored
  const std::vector<Ptr<SceneObject>>& Children() const { return children_; }
  int ChildCount() const { return static_cast<int>(children_.size()); }
  SceneObject& Child(int index) const;
  void DetachChildren();
  void MoveTo(Scene& scene);                     // with everything below it; not for one that has a parent
  void SurviveLoads();                           // with everything below it; not for one that has a parent
  bool IsBelow(const SceneObject& other) const;  // or that object itself
  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  void MoveFirst() { SetSiblingIndex(0); }
  void MoveLast();
  Ref<SceneObject> FindChild(std::string_view path) const;  // "A/B/C", inactive ones too
  Ref<SceneObject> FindParent(std::string_view name) const;

  // --- For whoever keeps a picture of the tree: whether anything at or below it has changed since then
  bool HasChanged() const { return changed_; }
  void MarkChanged() const;
  void ForgetChanges() const;

  // --- Place, rotation and scale; the local ones are relative to the parent
  const Vector3& LocalPosition() const { return position_; }
  void SetLocalPosition(const Vector3& position);
  const Quaternion& LocalRotation() const { return rotation_; }
  void SetLocalRotation(const Quaternion& rotation);
  float LocalAngle() const { return rotation_.EulerAngles().z; }  // as 2D objects turn, against the clock
  void SetLocalAngle(float degrees) { SetLocalRotation(Quaternion::Euler({0, 0, degrees})); }
  const Vector3& LocalScale() const { return scale_; }
  void SetLocalScale(const Vector3& scale);

  Vector3 Position() const { return World().origin; }
  void SetPosition(const Vector3& position);
  Quaternion Rotation() const;
  void SetRotation(const Quaternion& rotation);
  Vector3 Scale() const;
  const Matrix& World() const;  // from its own space to that of the scene
  Vector3 ToWorld(const Vector3& point) const { return World().Point(point); }
  Vector3 ToLocal(const Vector3& point) const { return World().Inverse().Point(point); }
  Vector3 Up() const { return Rotation() * Vector3::Up; }
  Vector3 Right() const { return Rotation() * Vector3::Right; }

 private:
  friend class Component;
  friend class Scene;

  enum class Where { Here, Below, Above };
  using Visitor = bool (*)(Component& component, void* found);  // true ends the search

  template <class T>
  Ref<T> First(Where where, Inactive inactive) const {
    T* found = nullptr;
    Search(where, inactive, &found, [](Component& component, void* found) {
      return (*static_cast<T**>(found) = dynamic_cast<T*>(&component)) != nullptr;
    });
    return found;
  }
  template <class T>
  std::vector<Ref<T>> All(Where where, Inactive inactive) const {
    std::vector<Ref<T>> all;
    Search(where, inactive, &all, [](Component& component, void* all) {
      if (T* match = dynamic_cast<T*>(&component)) static_cast<std::vector<Ref<T>>*>(all)->push_back(*match);
      return false;
    });
    return all;
  }
  bool Search(Where where, Inactive inactive, void* found, Visitor visit) const;

  std::vector<Ptr<SceneObject>>* Siblings() const;
  void Leave();
  void Join(SceneObject* parent, Scene* scene, Keep keep);
  static void WakeAll(const std::vector<SceneObject*>& roots);
  void Collect(std::vector<Component*>& components);
  void FollowActivity();
  void SpreadActivity(bool active, std::vector<Component*>& changed);
  void SayGoodbye(std::vector<SceneObject*>& ended);
  void Silence();  // no component of it is called any more
  void ChildrenChanged() const;
  void Moved() const;

  std::string name_;
  std::string tag_;
  int layer_ = 0;
  int componentVersion_ = 0;
  bool switchedOn_ = true;
  bool activeInScene_ = true;
  bool awake_ = false;   // in a scene, not stored
  bool doomed_ = false;  // to be destroyed at the end of the frame
  bool ending_ = false;
  mutable bool changed_ = true;     // then its parents are, too
  mutable bool worldIsOld_ = true;  // then it is old for everything below, too

  SceneObject* parent_ = nullptr;
  Scene* scene_ = nullptr;  // of roots only
  std::vector<Ptr<SceneObject>> children_;
  std::vector<Ptr<Component>> components_;

  Vector3 position_;
  Quaternion rotation_;
  Vector3 scale_ = Vector3::One;
  mutable Matrix world_;
};

}  // namespace platform
