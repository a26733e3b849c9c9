#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/object/counted.h"

namespace pugi {
class xml_node;
}

namespace Ostrel {

// A source file of the configuration as a tree.
class SourceXml {
 public:
  explicit SourceXml(std::string path);  // a file that cannot be read raises

  pugi::xml_node Root() const;
  // The element of a row; a missing one raises.
  pugi::xml_node Row(int id) const;
  std::string PlaceOf(pugi::xml_node element) const;  // "items.xml:12:5 ", as the file was read
  void Save();

 private:
  std::string path_, text_;
  class Document;
  platform::Ptr<Document> document_;
};

// An element of a source file. What is left out does not narrow the search.
struct SourceElement {
  std::string_view file;
  std::optional<int> row = {};  // its id
  std::string_view name = {};
  std::string text = {};
  std::size_t skipped = 0;  // so many like it stand before it

  // As a message begins with it: "items.xml:12:5 ". That of the row when the element is missing; empty when
  // the row or the file is.
  std::string Place() const;
};

std::string TrimmedText(pugi::xml_node element);
// Raises when it is no number.
int NumberIn(pugi::xml_node element);

// Files are indented by tabs, and empty elements end without a space.
namespace XmlFormatFixer {
std::string FixXmlText(std::string_view text);
void FixXmlFormat(const std::string& fileName);
}  // namespace XmlFormatFixer

}  // namespace Ostrel
