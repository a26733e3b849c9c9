#pragma once

#include "platform/scenes/scene_object.h"

namespace Ostrel {

// A count as a row of equal icons.
class ElementNumberField final : public platform::Component {
 public:
  static void Describe(platform::Description<ElementNumberField>);

  void Init(int count);
  void Add(int count);
  void Remove(int count);                                // from the front; nothing when there are fewer
  platform::Ref<platform::SceneObject> GetNext() const;  // the first one, if any

 private:
  platform::Ref<platform::SceneObject> ItemTemplate;
  std::vector<platform::Ref<platform::SceneObject>> list;
};

}  // namespace Ostrel
