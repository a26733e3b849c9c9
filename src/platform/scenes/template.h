#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/content/content.h"
#include "platform/scenes/copy.h"

namespace platform {

// A stored tree of objects, written as a short text:
//
//   {
//     "position": [0, 40],
//     "BuyPanel": {"price": 25, "icon": "Head/Icon"},
//     "/Head": {
//       "/Icon": {"use": "Common/Icon", "Image": {"picture": "coin"}}
//     },
//     "/Close": {"active": false, "Button": {"clicked": [".Close"]}}
//   }
//
// Large letters begin components and "/" begins a child; the small names are the object's own. References are
// paths from the root of the template. "use" stands first and begins with a copy of another template, of
// which the rest changes or adds to what it names. Nothing in a template wakes: it can be looked at and
// copied.
class Template final : public Counted {
 public:
  // "Prefabs/UI/BuyPanel" is content/templates/Prefabs/UI/BuyPanel.json. Empty when there is no such file.
  // What is wrong in it is logged with its place, and the rest stands all the same.
  static Ptr<Template> Load(std::string_view path);

  // One who may write the text of a template that has no file.
  static void AddWriter(std::optional<std::string> (*write)(std::string_view path));

  // The file's name is that of the root. Faults are added to the problems; where JSON itself is broken it
  // raises.
  static Ptr<Template> Read(std::string_view json, std::string_view path, Problems& problems);

  Template(std::string path, Ptr<SceneObject> root) : path_(std::move(path)), root_(std::move(root)) {}
  ~Template() override;

  const std::string& Name() const { return path_; }
  SceneObject& Root() const { return *root_; }

 private:
  std::string path_;
  Ptr<SceneObject> root_;
};

template <class... Place>
SceneObject& Instantiate(const Template& original, const Place&... place) {
  return Instantiate(original.Root(), place...);
}

}  // namespace platform
