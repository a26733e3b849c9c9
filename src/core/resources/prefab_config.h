#pragma once

#include "core/constants/merge_game.h"
#include "core/helpers/debug.h"
#include "core/helpers/enum_tool.h"
#include "core/helpers/validation.h"
#include "platform/container/container.h"
#include "platform/scenes/pool.h"

namespace Vestra {

// The templates of the merge game that are known by a type, and their copies.
class PrefabConfig final : public platform::Counted {
 public:
  static void Describe(platform::Description<PrefabConfig>);
  static inline platform::Ref<PrefabConfig> Instance;

  void InstallBindings(platform::Container& container);

  // None, and an error in the log, for a type without a template.
  platform::Ptr<platform::Template> GetPrefab(PrefabType prefabType) const;
  template <class T>
  platform::Ref<T> GetPrefab(PrefabType prefabType) const {
    const platform::Ptr<platform::Template> prefab = GetPrefab(prefabType);
    const platform::Ref<T> component = prefab ? prefab->Root().template Find<T>() : platform::Ref<T>();
    if (!component) {
      Debug::LogErrorFormat("not found prefab {}, {}", EnumTool::ToEnumString(prefabType),
                            platform::ReadableName(typeid(T).name()));
    }
    return component;
  }

  // A copy out of the shared pool; the place is given as to TakeCopy. None without a template.
  template <class... Place>
  platform::Ref<platform::SceneObject> SpawnPool(PrefabType prefabType, const Place&... place) const {
    const platform::Ptr<platform::Template> prefab = GetPrefab(prefabType);
    if (!prefab) return {};
    return platform::TakeCopy(*prefab, place...);
  }
  template <class T, class... Place>
  platform::Ref<T> SpawnPool(PrefabType prefabType, const Place&... place) const {
    const platform::Ref<T> prefab = GetPrefab<T>(prefabType);
    if (!prefab) return {};
    return platform::TakeCopy(*prefab, place...);
  }

 private:
  UnitySerializedDictionary<PrefabType, platform::Ptr<platform::Template>> _prefabDict;
};

}  // namespace Vestra
