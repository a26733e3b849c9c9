#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// JSON of any shape. Objects and arrays are shared: every copy of a JsonObject is the same object, also
// inside others, and what is added to it later appears there too. Objects keep the order in which members
// were added.
namespace platform {

class JsonArray;
class JsonObject;
class JsonReader;

enum class JsonKind : std::uint8_t { Null, Bool, Whole, Fraction, Text, Array, Object };

struct JsonForm {
  bool indented = false;
  bool ascii = false;  // other letters as escapes
};

class JsonValue {
 public:
  JsonValue() = default;
  JsonValue(std::nullptr_t) {}
  JsonValue(std::same_as<bool> auto value) : kind_(JsonKind::Bool) { content_.whole = value; }
  template <std::integral T>
    requires(!std::same_as<T, bool>)
  JsonValue(T value) : kind_(JsonKind::Whole) {
    content_.whole = static_cast<std::int64_t>(value);
  }
  JsonValue(std::floating_point auto value) : kind_(JsonKind::Fraction) { content_.fraction = value; }
  JsonValue(std::string_view text);
  JsonValue(const std::string& text) : JsonValue(std::string_view(text)) {}
  JsonValue(const char* text) : JsonValue(std::string_view(text)) {}
  JsonValue(const JsonArray& array);
  JsonValue(const JsonObject& object);
  template <class T>
  JsonValue(const std::optional<T>& value) {
    if (value) *this = JsonValue(*value);
  }

  JsonValue(const JsonValue& other) : kind_(other.kind_), content_(other.content_) { Keep(); }
  JsonValue(JsonValue&& other) noexcept : kind_(other.kind_), content_(other.content_) {
    other.kind_ = JsonKind::Null;
  }
  JsonValue& operator=(JsonValue other) noexcept {
    std::swap(kind_, other.kind_);
    std::swap(content_, other.content_);
    return *this;
  }
  ~JsonValue() { Drop(); }

  JsonKind Kind() const { return kind_; }
  bool IsNull() const { return kind_ == JsonKind::Null; }

  // These take only their own kind and raise for every other.
  bool AsBool() const;
  std::int64_t AsWhole() const;
  double AsNumber() const;  // also a whole one
  const std::string& AsText() const;
  JsonArray AsArray() const;
  JsonObject AsObject() const;

  // These convert: fractions are rounded, halves to even, a text may hold the number, null is 0. The rest
  // raises.
  std::int64_t ToLong() const;
  int ToInt() const;

  std::string ToJson(JsonForm form = {}) const;
  void AppendJson(std::string& text, JsonForm form = {}) const;
  void ReadJson(JsonReader& reader);  // takes the value ahead

  // By content.
  friend bool operator==(const JsonValue& a, const JsonValue& b);

 private:
  friend class JsonArray;
  friend class JsonObject;
  struct Shared;
  struct Text;

  void Keep() const;
  void Drop() {
    if (kind_ >= JsonKind::Text) Release();
  }
  void Release();
  [[noreturn]] void RaiseKind(std::string_view expected) const;

  JsonKind kind_ = JsonKind::Null;
  union {
    std::int64_t whole = 0;
    double fraction;
    Shared* shared;
  } content_;
};

// Reads a whole text; a fault raises with its line and column. Of a repeated name the last value counts.
JsonValue ParseJson(std::string_view text, std::string_view file = {});

class JsonArray {
 public:
  JsonArray();  // a new, empty one
  JsonArray(const JsonArray& other);
  JsonArray& operator=(const JsonArray& other);
  ~JsonArray();

  template <class... Items>
  static JsonArray Of(const Items&... items) {
    JsonArray array;
    (array.Add(items), ...);
    return array;
  }
  template <class Range>
  static JsonArray From(const Range& items) {
    JsonArray array;
    for (const auto& item : items) array.Add(item);
    return array;
  }
  static JsonArray Parse(std::string_view text) { return ParseJson(text).AsArray(); }

  std::size_t Size() const;
  bool IsEmpty() const { return Size() == 0; }
  JsonValue& operator[](std::size_t index) const;  // a missing one raises
  void Add(JsonValue value) const;
  void RemoveAt(std::size_t index) const;
  void Clear() const;

  JsonValue* begin() const;
  JsonValue* end() const;

  std::string ToJson(JsonForm form = {}) const;
  void AppendJson(std::string& text, JsonForm form = {}) const;
  void ReadJson(JsonReader& reader);
  friend bool operator==(const JsonArray& a, const JsonArray& b);

 private:
  friend class JsonValue;
  struct Items;
  explicit JsonArray(Items* items);

  Items* items_;
};

class JsonObject {
 public:
  struct Member {
    std::string key;
    JsonValue value;
  };

  JsonObject();  // a new, empty one
  JsonObject(std::initializer_list<Member> members);
  JsonObject(const JsonObject& other);
  JsonObject& operator=(const JsonObject& other);
  ~JsonObject();

  static JsonObject Parse(std::string_view text) { return ParseJson(text).AsObject(); }

  std::size_t Size() const;
  bool IsEmpty() const { return Size() == 0; }
  bool Contains(std::string_view key) const { return Find(key); }  // also when its value is null
  JsonValue& operator[](std::string_view key) const;               // a missing one raises
  JsonValue* Find(std::string_view key) const;  // null when it is missing; good until the next change

  void Add(std::string_view key, JsonValue value) const;  // one that is there raises
  void Set(std::string_view key, JsonValue value) const;  // one that is there keeps its place
  bool Remove(std::string_view key) const;
  void Clear() const;

  Member* begin() const;
  Member* end() const;

  // These never fail: what is missing or of another kind gives the default, or none.
  std::optional<int> GetInt(std::string_view key) const;
  int GetInt(std::string_view key, int otherwise) const { return GetInt(key).value_or(otherwise); }
  std::int64_t GetLong(std::string_view key, std::int64_t otherwise) const;
  double GetNumber(std::string_view key, double otherwise) const;
  bool GetBool(std::string_view key, bool otherwise) const;
  std::string GetText(std::string_view key, std::string_view otherwise = {}) const;
  std::optional<JsonArray> GetArray(std::string_view key) const;
  std::optional<JsonObject> GetObject(std::string_view key) const;

  // These raise when it is missing, null or empty.
  int GetNonNullInt(std::string_view key) const;
  std::string GetNonEmptyString(std::string_view key) const;

  std::string ToJson(JsonForm form = {}) const;
  void AppendJson(std::string& text, JsonForm form = {}) const;
  void ReadJson(JsonReader& reader);
  friend bool operator==(const JsonObject& a, const JsonObject& b);

 private:
  friend class JsonValue;
  struct Members;
  explicit JsonObject(Members* members);

  Members* members_;
};

}  // namespace platform
