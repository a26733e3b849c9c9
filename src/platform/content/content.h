#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

class Counted;

// The text of a shipped file, by its path in content/. None when there is no such file.
std::optional<std::string> ReadContent(std::string_view path);
// The paths of all shipped files that begin like this, sorted.
std::vector<std::string> ContentNames(std::string_view start = {});
// Takes the files from this folder, as they are at each reading, instead of those that the build has packed.
void ReadContentFrom(std::string folder);

// While it lives, this text stands in for the file: for what is made by code, and for tests.
class GivenContent {
 public:
  GivenContent(std::string path, std::string text);
  GivenContent(const GivenContent&) = delete;
  GivenContent& operator=(const GivenContent&) = delete;
  ~GivenContent();

 private:
  std::string path_;
};

// Faults of content, each with its place: "buy_panel.json:2:38 BuyPanel.prise: ...".
using Problems = std::vector<std::string>;

// Finds what the paths in content mean. Whoever builds trees of objects from content implements it.
class Paths {
 public:
  // Adds the object at the path and after it its components, in their order. Nothing when there is no such
  // object.
  virtual void Find(std::string_view path, std::vector<Counted*>& found) = 0;

 protected:
  ~Paths() = default;
};

}  // namespace platform
