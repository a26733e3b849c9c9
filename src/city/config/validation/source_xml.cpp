#include "city/config/validation/source_xml.h"

#include <pugixml.hpp>
#include <sstream>

#include "platform/data/texts.h"
#include "platform/files/files.h"
#include "platform/object/described.h"
#include "platform/object/errors.h"

namespace Ostrel {

using namespace platform;

class SourceXml::Document final : public Counted {
 public:
  pugi::xml_document tree;
};

SourceXml::SourceXml(std::string path) : path_(std::move(path)), document_(New<Document>()) {
  const std::string text = ReadFile(path_);
  const auto result = document_->tree.load_buffer(text.data(), text.size(), pugi::parse_full);
  if (!result) Raise("{}: {}", path_, result.description());
}

pugi::xml_node SourceXml::Root() const { return document_->tree.document_element(); }

pugi::xml_node SourceXml::Row(int id) const {
  for (const auto row : Root().children())
    if (row.attribute("id").value() == std::to_string(id)) return row;
  Raise("{} has no row {}", path_, id);
}

void SourceXml::Save() {
  std::ostringstream text;
  document_->tree.save(text, "  ", pugi::format_indent | pugi::format_no_declaration);
  WriteFile(path_, text.str());
  XmlFormatFixer::FixXmlFormat(path_);
}

std::string TrimmedText(pugi::xml_node element) {
  return std::string(platform::Trimmed(element.child_value()));
}

int NumberIn(pugi::xml_node element) {
  int number = 0;
  const std::string text = TrimmedText(element);
  if (!FromText(typeOf<int>, &number, text)) Raise("{}: \"{}\" is no number", element.name(), text);
  return number;
}

std::string XmlFormatFixer::FixXmlText(std::string_view text) {
  const std::size_t end = text.rfind('>');
  if (end == text.npos) return std::string(text);
  std::string fixed;
  for (std::size_t at = 0; at <= text.size();) {
    const std::size_t lineEnd = std::min(text.find('\n', at), text.size());
    std::string line(text.substr(at, lineEnd - at));
    const std::size_t tabs = std::min(line.find_first_not_of(' '), line.size()) / 2;
    line.replace(0, 2 * tabs, tabs, '\t');
    for (std::size_t space; (space = line.find(" />")) != line.npos;) line.erase(space, 1);
    fixed += line + "\n";
    at = lineEnd + 1;
  }
  fixed.resize(fixed.rfind('>'));
  return fixed.append(text.substr(end));
}

void XmlFormatFixer::FixXmlFormat(const std::string& fileName) {
  WriteFile(fileName, FixXmlText(ReadFile(fileName)));
}

}  // namespace Ostrel
