#pragma once

#include <span>

#include "city/hud/lists/data_views.h"
#include "core/resources/resources_manager_ext.h"

namespace Ostrel {

// A short row of equal elements under a layout, which serve again for the next values.
template <class T>
class SimpleList {
 public:
  // Elements that the layout has already are taken over; the last of them is the pattern for further ones.
  explicit SimpleList(platform::SceneObject& layout, platform::Ref<T> prefab = {})
      : prefab(prefab), layout(layout) {
    for (const platform::Ptr<platform::SceneObject>& child : layout.Children()) {
      const platform::Ref<T> element = child->template Find<T>();
      if (!element) continue;
      child->SetActive(false);
      elements.push_back(this->prefab = element);
    }
    if (!this->prefab) platform::Raise("No prefab for elements in list {}", layout.Name());
  }
  SimpleList(platform::SceneObject& layout, std::string_view prefabPath)
      : SimpleList(layout,
                   platform::Ref<T>(ResourcesManager::Instance->LoadPrefabGetComponent<T>(prefabPath))) {
    template_ = ResourcesManager::Instance->LoadAsset<platform::Template>(prefabPath, true);
  }

  // process(element, value) fills each.
  template <class Values, class Process>
  void SetData(const Values& dataList, Process process) {
    count_ = 0;
    for (const auto& value : dataList) {
      if (count_ == elements.size()) elements.push_back(platform::Instantiate(*prefab, &*layout));
      T& element = *elements[count_++];
      element.Object().SetActive(true);
      process(element, value);
    }
    for (const platform::Ref<T>& unused : std::span(elements).subspan(count_))
      unused->Object().SetActive(false);
  }

  int Count() const { return static_cast<int>(count_); }
  T& operator[](int index) const { return *elements.at(index); }
  auto begin() const { return elements.begin(); }
  auto end() const { return elements.begin() + count_; }

 private:
  platform::Ptr<platform::Template> template_;  // the cache lets go of it at the next location
  platform::Ref<T> prefab;
  platform::Ref<platform::SceneObject> layout;
  std::vector<platform::Ref<T>> elements;
  std::size_t count_ = 0;
};

}  // namespace Ostrel
