/*
 * Parses a configuration file into a tree and keeps the raw text beside it, because the position
 * of an element is worked out from its offset in that text. A SourceElement describes what to look
 * for; its Place opens the file anew on each call, searches the tree and returns a prefix for a
 * message. Save goes the other way: it writes the tree with indentation and then lets
 * XmlFormatFixer rewrite the file on disk.
 */
#include "city/config/validation/source_xml.h"

#include <pugixml.hpp>
#include <sstream>

#include "city/config/database/content_loader.h"
#include "platform/data/faults.h"
#include "platform/files/files.h"
#include "platform/object/described.h"
#include "platform/object/errors.h"
#include "platform/text/texts.h"

namespace Ostrel {

using namespace platform;

class SourceXml::Document final : public Counted {
 public:
  pugi::xml_document tree;
};

SourceXml::SourceXml(std::string path)
    : path_(std::move(path)), text_(ReadFile(path_)), document_(New<Document>()) {
  // parse_full keeps comments in the tree, which Save would otherwise drop. load_buffer parses a
  // copy of its own, so text_ stays as it was read and the offsets keep fitting it.
  const auto result = document_->tree.load_buffer(text_.data(), text_.size(), pugi::parse_full);
  if (!result) Raise("{}: {}", path_, result.description());
}

pugi::xml_node SourceXml::Root() const { return document_->tree.document_element(); }

pugi::xml_node SourceXml::Row(int id) const {
  // Ids are compared as text, so id="07" is not row 7.
  for (const auto row : Root().children())
    if (row.attribute("id").value() == std::to_string(id)) return row;
  Raise("{} has no row {}", path_, id);
}

std::string SourceXml::PlaceOf(pugi::xml_node element) const {
  // Without a slash rfind gives npos, and npos + 1 wraps to 0, so the whole path is the file name.
  const std::string_view file = std::string_view(path_).substr(path_.rfind('/') + 1);
  return PlaceInText(text_, static_cast<std::size_t>(element.offset_debug()), file) + " ";
}

std::string SourceElement::Place() const {
  const std::string path = InFolder(SourceContentLoader::ConfigPath(), file);
  if (!FileExists(path)) return "";
  const SourceXml source(path);
  const auto within =
      row ? source.Root().find_child_by_attribute("id", std::to_string(*row).c_str()) : source.Root();
  if (!within) return "";
  std::size_t found = 0;
  // The search goes depth first in document order and leaves out the starting element itself. The
  // counter stands last in the condition so that it moves only on matches: with skipped = 1 the
  // first match compares 0, the second 1 and is taken.
  const auto element = within.find_node([&](pugi::xml_node node) {
    const bool isLike = (name.empty() || name == node.name()) && (text.empty() || text == TrimmedText(node));
    return node.type() == pugi::node_element && isLike && found++ == skipped;
  });
  return source.PlaceOf(element ? element : within);
}

void SourceXml::Save() {
  std::ostringstream text;
  // Two spaces a level are what FixXmlText turns into one tab.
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
  // What follows the last '>' is carried over untouched. The loop ends every line with a newline,
  // even one that had none, so the result is cut back to its last '>' and the original ending is
  // put on again.
  const std::size_t end = text.rfind('>');
  if (end == text.npos) return std::string(text);
  std::string fixed;
  for (std::size_t at = 0; at <= text.size();) {
    const std::size_t lineEnd = std::min(text.find('\n', at), text.size());
    std::string line(text.substr(at, lineEnd - at));
    // Each pair of leading spaces becomes a tab and an odd one stays: five spaces give two tabs
    // and a space. The min covers a line of nothing but spaces, where the search returns npos.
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
