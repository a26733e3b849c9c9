#pragma once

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
  void Save();

 private:
  std::string path_;
  class Document;
  platform::Ptr<Document> document_;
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
