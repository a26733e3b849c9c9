#include "platform/data/json.h"
#include "platform/data/json_text.h"
#include "platform/object/errors.h"

namespace platform {
namespace {

class Writer {
 public:
  Writer(std::string& text, JsonStyle style) : text_(text), indented_(style == JsonStyle::Indented) {}

  void Write(const Type& type, const void* value) {
    switch (type.kind) {
      case Kind::Bool:
        text_ += *static_cast<const bool*>(value) ? std::string_view("true") : std::string_view("false");
        return;
      case Kind::Positive:
        return AppendText(type, value, text_);
      case Kind::Whole:
      case Kind::Enum:
        return AppendJsonNumber(text_, LoadWhole(type, value));
      case Kind::Single:
        return AppendJsonNumber(text_, *static_cast<const float*>(value));
      case Kind::Fraction:
        return AppendJsonNumber(text_, *static_cast<const double*>(value));
      case Kind::Text:
        return AppendJsonText(text_, *static_cast<const std::string*>(value));
      case Kind::Spelled:
      case Kind::Shared: {
        std::string spelled;
        if (type.spell) type.spell(value, spelled);
        if (type.kind == Kind::Shared && spelled.empty()) return Null();
        return AppendJsonText(text_, spelled);
      }
      case Kind::Record:
        return WriteRecord(type.described(), value);
      case Kind::Holder: {
        const auto* content = type.content(value);
        return content ? Write(*type.item, content) : Null();
      }
      case Kind::List:
        return WriteContainer(type, value, '[', ']');
      case Kind::Map:
        return WriteContainer(type, value, '{', '}');
      case Kind::Reference:
        return Null();
      case Kind::Json:
        return type.appendJson(value, text_);
    }
  }

 private:
  void Null() { text_ += "null"; }

  void WriteRecord(const Class& described, const void* object) {
    if (++depth_ > 200) Raise("{} holds itself, or is nested too deeply", described.FullName());
    described.BeforeWriting(const_cast<void*>(object));
    Begin('{');
    for (const auto& field : described.Fields()) {
      if (field.notInText) continue;
      if (field.compute) {
        Computed computed{*this, field};
        field.compute(field.method, object, &computed, [](void* context, const void*, void* value) {
          auto& [writer, field] = *static_cast<Computed*>(context);
          writer.WriteField(field, value);
        });
      } else {
        WriteField(field, field.In(object));
      }
    }
    End('}');
    --depth_;
  }

  struct Computed {
    Writer& writer;
    const Field& field;
  };

  // One that holds nothing is left out, and so are references: they belong to the running program.
  void WriteField(const Field& field, const void* value) {
    if (field.type->item && field.type->item->kind == Kind::Reference) return;
    const auto before = text_.size();
    const bool wasEmpty = empty_;
    Next();
    text_ += field.json;
    if (indented_) text_ += ' ';
    const auto start = text_.size();
    Write(*field.type, value);
    if (std::string_view(text_).substr(start) != "null") return;
    text_.resize(before);
    empty_ = wasEmpty;
  }

  struct Items {
    Writer& writer;
    const Type& type;
    std::string key;
  };

  void WriteContainer(const Type& type, const void* container, char begin, char end) {
    if (++depth_ > 200) Raise("lists are nested too deeply");
    Begin(begin);
    Items items{*this, type, {}};
    type.walk(container, &items, [](void* context, const void* key, void* value) {
      auto& [writer, type, keyText] = *static_cast<Items*>(context);
      writer.Next();
      if (key) {
        keyText.clear();
        AppendText(*type.key, key, keyText);
        AppendJsonText(writer.text_, keyText);
        writer.Colon();
      }
      writer.Write(*type.item, value);
    });
    End(end);
    --depth_;
  }

  void Begin(char sign) {
    text_ += sign;
    ++indent_;
    empty_ = true;
  }
  void Next() {
    if (!empty_) text_ += ',';
    empty_ = false;
    NewLine();
  }
  void Colon() { text_ += indented_ ? std::string_view(": ") : std::string_view(":"); }
  void End(char sign) {
    --indent_;
    if (!empty_) NewLine();
    empty_ = false;
    text_ += sign;
  }
  void NewLine() {
    if (!indented_) return;
    text_ += '\n';
    text_.append(2 * indent_, ' ');
  }

  std::string& text_;
  bool indented_;
  bool empty_ = true;  // nothing stands yet in the object or list being written
  int indent_ = 0;
  int depth_ = 0;
};

}  // namespace

void WriteJson(const Type& type, const void* value, std::string& text, JsonStyle style) {
  Writer(text, style).Write(type, value);
}

}  // namespace platform
