/*
 * Writes a described value as JSON by walking its Type. RecordWriter goes down through records,
 * lists and maps and sets commas and indents, while Output gathers the pieces in a buffer and
 * passes them on to the string. Whatever appends to the string directly has to call Flush first,
 * or its text would land before pieces that are still in the buffer. One scratch text serves the
 * values that have to be spelled out, so each has to be used before the next is made.
 */
#include <algorithm>

#include "platform/data/json.h"
#include "platform/data/json_text.h"
#include "platform/object/errors.h"

namespace platform {
namespace {

// Gathers the many small pieces and adds them to the text in large ones.
class Output {
 public:
  explicit Output(std::string& text) : text_(text) {}

  void Add(char sign) {
    if (Room() == 0) Flush();
    *at_++ = sign;
  }
  [[gnu::always_inline]] void Add(std::string_view piece) {
    // A piece that doesn't fit goes straight to the string, behind what was gathered, so its size
    // doesn't matter.
    if (piece.size() > Room()) [[unlikely]] {
      Flush().append(piece);
    } else {
      at_ = std::copy_n(piece.data(), piece.size(), at_);
    }
  }
  void AddNumber(auto number) {
    // The number is written right into the buffer, so there has to be room for the longest one
    // beforehand.
    if (Room() < longestJsonNumber) Flush();
    at_ = WriteJsonNumber(at_, number);
  }
  void AddInQuotes(std::string_view text) {
    // A text with something to escape goes directly to the string; the others are copied through
    // the buffer.
    if (EndOfPlainText(text, 0) < text.size()) return AppendJsonText(Flush(), text);
    Add('"');
    Add(text);
    Add('"');
  }

  // The text with all that was added so far.
  [[gnu::noinline]] std::string& Flush() {
    // Sets the buffer back to its beginning and, in the same step, takes the old end to get the
    // size.
    const std::size_t size = std::exchange(at_, gathered_) - gathered_;
    return text_.append(gathered_, size);
  }

 private:
  std::size_t Room() const { return std::end(gathered_) - at_; }

  std::string& text_;
  char* at_ = gathered_;
  char gathered_[4096];
};

// Most values take less time than a call, so what runs for each is made part of the loops over fields and
// items.
class RecordWriter {
 public:
  RecordWriter(std::string& text, JsonStyle style) : out_(text), indented_(style == JsonStyle::Indented) {}

  void WriteAll(const Type& type, const void* value) {
    Write(type, value);
    // Without this the last pieces, up to 4096 signs, would stay in the buffer.
    out_.Flush();
  }

 private:
  [[gnu::always_inline]] void Write(const Type& type, const void* value) {
    switch (type.kind) {
      case Kind::Bool:
        return *static_cast<const bool*>(value) ? out_.Add("true") : out_.Add("false");
      case Kind::Positive:
        // Goes by text because a large unsigned number, such as 18446744073709551615, does not fit
        // the signed one that AddNumber would take.
        return out_.Add(PlainText(type, value));
      case Kind::Whole:
      case Kind::Enum:
        return out_.AddNumber(LoadWhole(type, value));
      case Kind::Single:
        return out_.AddNumber(*static_cast<const float*>(value));
      case Kind::Fraction:
        return out_.AddNumber(*static_cast<const double*>(value));
      case Kind::Text:
        return out_.AddInQuotes(*static_cast<const std::string*>(value));
      case Kind::Spelled:
        return out_.AddInQuotes(PlainText(type, value));
      case Kind::Shared: {
        const auto name = PlainText(type, value);
        return name.empty() ? Null() : out_.AddInQuotes(name);
      }
      case Kind::Record:
        return WriteRecord(type.described(), value);
      case Kind::Holder:
        return WriteContent(type, value);
      case Kind::List:
        return WriteContainer(type, value, '[', ']');
      case Kind::Map:
        return WriteContainer(type, value, '{', '}');
      case Kind::Reference:
        return Null();
      case Kind::Json:
        return type.appendJson(value, out_.Flush());
    }
  }

  void Null() { out_.Add("null"); }

  void WriteContent(const Type& type, const void* holder) {
    const auto* content = type.content(holder);
    return content ? Write(*type.item, content) : Null();
  }

  // Good until the next one is asked for.
  std::string_view PlainText(const Type& type, const void* value) {
    scratch_.clear();
    AppendText(type, value, scratch_);
    return scratch_;
  }

  void WriteRecord(const Class& described, const void* object) {
    // Records and containers share this count, so an object that holds itself through a list ends
    // here as well, instead of running on until the stack is used up.
    if (++depth_ > 200) Raise("{} holds itself, or is nested too deeply", described.FullName());
    // The hook may change the object, as one that counts its writings does, hence the cast. It
    // runs before the first field is looked at, so the fields show what it set.
    described.BeforeWriting(const_cast<void*>(object));
    Begin('{');
    for (const auto& field : described.Fields()) {
      if (field.notInText) continue;
      if (field.compute) {
        // A computed value has no address within the object. It is handed to the callback and
        // written there, with the writer and field reached through the context.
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
    RecordWriter& writer;
    const Field& field;
  };

  // One that holds nothing is left out, and so are references: they belong to the running program.
  [[gnu::always_inline]] void WriteField(const Field& field, const void* value) {
    // A list or map of references is left out whole; further down it would turn into a row of
    // nulls.
    if (field.type->item && field.type->item->kind == Kind::Reference) return;
    const Type* type = field.type;
    // Holders within holders are opened until a value or nothing is found. This has to come before
    // Name, since a name once written can't be taken back.
    for (; type->kind == Kind::Holder; type = type->item) {
      value = type->content(value);
      if (!value) return;
    }
    if (type->kind == Kind::Reference) return;
    if (type->kind == Kind::Shared && PlainText(*type, value).empty()) return;
    if (type->kind == Kind::Json) return WriteJsonField(field, *type, value);
    Name(field);
    Write(*type, value);
  }

  // Only its text tells whether it holds something.
  void WriteJsonField(const Field& field, const Type& type, const void* value) {
    scratch_.clear();
    type.appendJson(value, scratch_);
    if (scratch_ == "null") return;
    // Name adds the prepared name and leaves scratch_ alone, so the text made above is still there
    // for the next line.
    Name(field);
    out_.Add(scratch_);
  }

  struct Items {
    RecordWriter& writer;
    const Type& type;
  };

  // Serves lists and maps alike: a key comes along for maps, and where there is none just the item
  // is written. An empty item becomes null and keeps its place, unlike an empty field.
  void WriteContainer(const Type& type, const void* container, char begin, char end) {
    if (++depth_ > 200) Raise("lists are nested too deeply");
    Begin(begin);
    Items items{*this, type};
    type.walk(container, &items, [](void* context, const void* key, void* value) {
      auto& [writer, type] = *static_cast<Items*>(context);
      writer.Next();
      if (key) writer.Key(*type.key, key);
      writer.Write(*type.item, value);
    });
    End(end);
    --depth_;
  }

  void Begin(char sign) {
    out_.Add(sign);
    empty_ = true;
  }
  void Next() {
    // A single flag is enough for all levels: it is cleared before the value is written, and End
    // leaves it cleared, because the object or list just closed is itself an item of the outer
    // one.
    if (!empty_) out_.Add(',');
    empty_ = false;
    if (indented_) NewLine(depth_);
  }
  [[gnu::always_inline]] void Name(const Field& field) {
    Next();
    // The prepared text already holds the quotes and the colon.
    out_.Add(field.json);
    if (indented_) out_.Add(' ');
  }
  void Key(const Type& type, const void* key) {
    out_.AddInQuotes(PlainText(type, key));
    out_.Add(':');
    if (indented_) out_.Add(' ');
  }
  void End(char sign) {
    // The depth is counted down after this call, so the closing sign is indented one level less
    // than the items. An empty list stays together as [].
    if (indented_ && !empty_) NewLine(depth_ - 1);
    empty_ = false;
    out_.Add(sign);
  }
  void NewLine(int depth) { out_.Flush().append(1, '\n').append(2 * depth, ' '); }

  Output out_;
  std::string scratch_;
  bool indented_;
  bool empty_ = true;  // nothing stands yet in the object or list being written
  int depth_ = 0;
};

}  // namespace

// Adds to what the text already holds and does not clear it.
void WriteJson(const Type& type, const void* value, std::string& text, JsonStyle style) {
  RecordWriter(text, style).WriteAll(type, value);
}

}  // namespace platform
