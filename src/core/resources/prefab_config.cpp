/*
 * Makes the merge game's templates, read under "prefabs", available through the container and
 * Instance, and looks them up by type.
 */
#include "core/resources/prefab_config.h"

#include "platform/object/described.h"

namespace Vestra {

using namespace platform;

DESCRIBE(PrefabConfig) { FIELD(_prefabDict).Named("prefabs"); }

void PrefabConfig::InstallBindings(Container& container) {
  container.Give(*this);
  Instance = *this;
}

Ptr<Template> PrefabConfig::GetPrefab(PrefabType prefabType) const {
  const auto found = _prefabDict.find(prefabType);
  // A type that is listed with an empty template counts as missing too.
  if (found != _prefabDict.end() && found->second) return found->second;
  Debug::LogErrorFormat("not found prefab {}", EnumTool::ToEnumString(prefabType));
  return {};
}

}  // namespace Vestra
