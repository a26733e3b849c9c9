/*
 * Switches all parts of a placeable object, either at once or as a task that starts them one after
 * another. Both ways go through the same list of parts and store the state that CheckOnOff then
 * gives. The list comes from the content, or is filled on waking.
 */
#include "scene/placeables/placeable_obj_facade.h"

#include <charconv>

#include "platform/object/described.h"
#include "platform/object/places.h"
#include "scene/game_log.h"

namespace Vestra {

using namespace platform;

DESCRIBE(PlaceableObjFacade) {
  BASE(Component);
  FIELDS(index, placeableChildList, currentOnOff, initOnOff, IsOverwrite, OverwriteTarget, forceOnOff);
}

void PlaceableObjFacade::OnWake() {
  if (placeableChildList.empty())
    placeableChildList = Object().FindAllBelow<PlaceableChildFacade>(Inactive::Include);
}

void PlaceableObjFacade::SetPlaceable(std::string_view areaName, bool onOff) {
  for (const Ref<PlaceableChildFacade>& child : placeableChildList) {
    if (child) {
      child->SetAppear(onOff);
    } else {
      AppUtils::Error(Fill("{0}区域 / {1}烧录对象中有一个空项目", areaName, index));
    }
  }
  currentOnOff = onOff;
}

Task<> PlaceableObjFacade::StartPlaceableAsync(bool onOff, bool isMin) {
  currentOnOff = onOff;
  // A copy, because the list may change while the task waits between two parts.
  const std::vector parts = placeableChildList;
  const float pause = GetDelay(isMin, parts.size());
  for (const Ref<PlaceableChildFacade>& child : parts) {
    if (child) child->StartAppear(onOff);
    co_await Seconds(pause);
  }
}

std::string PlaceableObjFacade::RemoveNameAdditional(std::string_view name, bool isChild) {
  if (!isChild) {
    int number = 0;
    const std::string_view first = name.substr(0, name.find('_'));
    const auto [end, error] = std::from_chars(first.data(), first.data() + first.size(), number);
    // The whole piece before the first '_' must be a number. "12_Fence" loses three characters;
    // "Fence_After" or a number too large for an int is logged, and the name keeps its beginning.
    if (error == std::errc() && end == first.data() + first.size()) {
      name.remove_prefix(std::min(first.size() + 1, name.size()));
    } else {
      AppUtils::LogException(std::make_exception_ptr(Error(Format("{} does not begin with a number", name))));
    }
  }
  // What is left of a name is no suffix when nothing stands before it.
  for (const std::string_view suffix : {"_After", "_Before"}) {
    if (name.ends_with(suffix)) return std::string(name.substr(0, name.size() - suffix.size()));
  }
  return std::string(name);
}

}  // namespace Vestra
