/*
 * Lists the stored fields of both outline classes and loads a PCArray by name.
 */
#include "core/geometry/click_paths.h"

#include "platform/content/settings.h"

namespace Ostrel {

DESCRIBE(PCArray) { FIELDS(array, mas); }
DESCRIBE(PCArrayInternal) { FIELDS(mas); }

platform::Ptr<PCArray> PCArray::Load(std::string_view name) { return platform::LoadSettings<PCArray>(name); }

}  // namespace Ostrel
