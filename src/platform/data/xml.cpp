#include "platform/data/xml.h"

#include <pugixml.hpp>

#include "platform/data/faults.h"
#include "platform/object/errors.h"
#include "platform/text/texts.h"

namespace platform {
namespace {

bool IsText(pugi::xml_node node) {
  return node.type() == pugi::node_pcdata || node.type() == pugi::node_cdata;
}

class XmlReader {
 public:
  XmlReader(std::string_view text, const XmlRules& rules)
      : text_(text), rules_(rules), faults_(rules.problems) {}

  void ReadDocument(const Type& type, void* value) {
    pugi::xml_document document;
    // An element keeps the first piece of its text itself, which spares most of them a node.
    const auto result =
        document.load_buffer(text_.data(), text_.size(), pugi::parse_default | pugi::parse_embed_pcdata);
    if (!result) {
      const auto place = PlaceInText(text_, static_cast<std::size_t>(result.offset), rules_.file);
      Raise("{} {}", place, result.description());
    }
    const auto root = document.document_element();
    if (!rules_.root.empty() && rules_.root != root.name())
      Raise("{} the first element should be \"{}\", not \"{}\"", PlaceOf(root), rules_.root, root.name());
    if (type.kind == Kind::List) return ReadItems(type, value, root, rules_.row);
    Read(type, value, root);
  }

 private:
  // What stands between the tags, or in the whole element.
  void Read(const Type& type, void* value, pugi::xml_node element) {
    if (++depth_ > deepestNesting) Raise("{} the elements are nested too deeply", PlaceOf(element));
    switch (type.kind) {
      case Kind::Record:
        ReadRecord(type.described(), value, element);
        break;
      case Kind::Holder:
        if (element.attribute("xsi:nil").as_bool()) {
          if (type.mayBeEmpty) type.clear(value);
        } else if (type.renew) {
          Read(*type.item, type.renew(value), element);
        } else {
          Fault(element, "this can't be made from content");
        }
        break;
      case Kind::List:
        ReadItems(type, value, element, {});
        break;
      default:
        ReadPlain(type, value, TextOf(element), element);
    }
    --depth_;
  }

  // All text of an element, also when comments or CDATA cut it into pieces. Good until the next one is asked
  // for.
  std::string_view TextOf(pugi::xml_node element) {
    const std::string_view first = element.value();  // see parse_embed_pcdata
    if (!element.first_child()) return first;
    joined_ = first;
    for (const auto child : element)
      if (IsText(child)) joined_ += child.value();
    return joined_;
  }

  void ReadRecord(const Class& described, void* object, pugi::xml_node element) {
    const auto outer = faults_.field;
    if (described.HasFirstFields()) ReadFields(described, object, element, Pass::First);
    described.AfterFirst(object);
    ReadFields(described, object, element, described.HasFirstFields() ? Pass::Rest : Pass::All);
    described.AfterReading(object);
    faults_.field = outer;
  }

  enum class Pass { All, First, Rest };
  enum class Place { Attribute, Element, Text };

  static Place PlaceOfField(const Field& field) {
    return field.attribute ? Place::Attribute : field.elementText ? Place::Text : Place::Element;
  }

  static bool IsIn(const Field& field, Pass pass) {
    return !field.notInText && !field.compute &&
           (pass == Pass::All || field.readFirst == (pass == Pass::First));
  }

  static const Field* Find(const Class& described, std::string_view name, Place place, std::size_t& next) {
    const auto& fields = described.Fields();
    for (std::size_t tried = 0, at = next; tried < fields.size(); ++tried, ++at) {
      if (at == fields.size()) at = 0;
      const auto& field = fields[at];
      if (PlaceOfField(field) != place || field.notInText || field.text != name) continue;
      next = at + 1;
      return &field;
    }
    return nullptr;
  }

  void ReadFields(const Class& described, void* object, pugi::xml_node element, Pass pass) {
    std::size_t next = 0;
    for (auto attribute = element.first_attribute(); attribute; attribute = attribute.next_attribute()) {
      const auto* field = Find(described, attribute.name(), Place::Attribute, next);
      if (!field) {
        if (!std::string_view(attribute.name()).starts_with("xmlns") && pass != Pass::First)
          NoteUnknown(described, attribute.name(), element);
      } else if (IsIn(*field, pass)) {
        faults_.field = {&described, field->text};
        ReadPlain(*field->type, field->In(object), attribute.value(), element);
      }
    }
    ReadChildren(described, object, element, pass);
    for (const auto& field : described.Fields()) {
      if (!field.elementText || !IsIn(field, pass)) continue;
      faults_.field = {&described, field.name};
      ReadPlain(*field.type, field.In(object), TextOf(element), element);
    }
  }

  void ReadChildren(const Class& described, void* object, pugi::xml_node element, Pass pass) {
    std::size_t next = 0;
    for (auto child = element.first_child(); child; child = child.next_sibling()) {
      if (child.type() != pugi::node_element) continue;
      const auto* field = Find(described, child.name(), Place::Element, next);
      if (!field) {
        if (pass != Pass::First) NoteUnknown(described, child.name(), child);
        continue;
      }
      if (!IsIn(*field, pass)) continue;
      faults_.field = {&described, field->text};
      if (field->item.empty()) {
        Read(*field->type, field->In(object), child);
      } else if (!field->IsRepeated()) {
        ReadItems(*field->type, field->In(object), child, field->item);
      } else if (child == element.child(child.name())) {
        ReadItems(*field->type, field->In(object), element, field->item);  // all of them, with the first
      }
    }
  }

  // Its elements of that name (of any, when it is empty) are the items of the list.
  void ReadItems(const Type& type, void* list, pugi::xml_node parent, std::string_view name) {
    if (type.kind == Kind::Holder && type.renew) return ReadItems(*type.item, type.renew(list), parent, name);
    if (type.kind != Kind::List) return Fault(parent, "this field is no list");
    type.clear(list);
    int index = 0;
    for (auto element = parent.first_child(); element; element = element.next_sibling()) {
      if (element.type() != pugi::node_element || (!name.empty() && name != element.name())) continue;
      faults_.field.index = index;
      ReadItem(type, list, index++, element);
    }
    faults_.field.index = -1;
  }

  void ReadItem(const Type& type, void* list, int index, pugi::xml_node element) {
    const auto field = faults_.field;
    if (type.append) {
      if (auto* item = type.append(list, index)) {
        Read(*type.item, item, element);
      } else {
        Fault(element, "the list has no room for this");
      }
    } else {
      struct Insertion {
        XmlReader& reader;
        const Type& type;
        void* set;
        pugi::xml_node element;
      } insertion{*this, type, list, element};
      type.item->with(&insertion, [](void* context, void* item) {
        auto& [reader, type, set, element] = *static_cast<Insertion*>(context);
        reader.Read(*type.item, item, element);
        type.insert(set, item);
      });
    }
    faults_.field = field;
  }

  void ReadPlain(const Type& type, void* value, std::string_view text, pugi::xml_node element) {
    switch (type.kind) {
      case Kind::Text:
      case Kind::Spelled:
      case Kind::Shared:
        break;
      case Kind::Enum: {
        const auto* entry = type.names ? type.names().FindInXml(Trimmed(text)) : nullptr;
        if (!entry || !StoreWhole(type, value, entry->value))
          Fault(element, ExplainMissingName(type, text, true));
        return;
      }
      case Kind::Holder:
        if (type.renew) return ReadPlain(*type.item, type.renew(value), text, element);
        break;
      default:
        text = Trimmed(text);
    }
    if (!FromText(type, value, text)) Fault(element, Format("\"{}\" does not fit here", text));
  }

  void NoteUnknown(const Class& described, std::string_view name, pugi::xml_node element) {
    if (!rules_.allNamesKnown) return;
    faults_.field = {&described, name};
    Fault(element, Format("{} has no such field{}", described.Name(), SuggestField(described, name)));
  }

  std::string PlaceOf(pugi::xml_node element) const {
    return PlaceInText(text_, static_cast<std::size_t>(std::max<std::ptrdiff_t>(element.offset_debug(), 0)),
                       rules_.file);
  }
  void Fault(pugi::xml_node element, std::string_view what) { faults_.Add(PlaceOf(element), what); }

  std::string_view text_;
  const XmlRules& rules_;
  Faults faults_;
  std::string joined_;
  int depth_ = 0;
};

}  // namespace

void ReadXml(std::string_view text, const Type& type, void* value, const XmlRules& rules) {
  XmlReader(text, rules).ReadDocument(type, value);
}

}  // namespace platform
