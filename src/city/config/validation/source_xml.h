#pragma once

#include <pugixml.hpp>
#include <string>
#include <string_view>

// The source files of the configuration as trees, for the sources of the validators only.
namespace Ostrel {

class SourceXml {
 public:
  explicit SourceXml(std::string path);  // a file that cannot be read raises

  pugi::xml_node Root() const { return document_.document_element(); }
  // The element of a row; a missing one raises.
  pugi::xml_node Row(int id) const;
  void Save();

 private:
  std::string path_;
  pugi::xml_document document_;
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
