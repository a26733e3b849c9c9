/*
 * Keeps one copy of the template for each unit of a count, adding at the back and removing at the
 * front, where GetNext looks.
 */
#include "city/windows/widgets/element_number_field.h"

#include "platform/object/described.h"
#include "platform/scenes/copy.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(ElementNumberField) {
  BASE(Component);
  FIELDS(ItemTemplate);
}

void ElementNumberField::Init(int count) {
  Remove(static_cast<int>(list.size()));
  Add(count);
}

void ElementNumberField::Add(int count) {
  for (int i = 0; i < count; ++i) list.emplace_back(Instantiate(*ItemTemplate, &Object()))->SetActive(true);
}

void ElementNumberField::Remove(int count) {
  // Asking for more than there are removes nothing: 5 out of 3 leaves all 3.
  if (count < 1 || count > std::ssize(list)) return;
  for (int i = 0; i < count; ++i) list[i]->Destroy();
  list.erase(list.begin(), list.begin() + count);
}

Ref<SceneObject> ElementNumberField::GetNext() const { return list.empty() ? nullptr : list.front(); }

}  // namespace Ostrel
