#pragma once

#include <cstdint>
#include <deque>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace platform {

struct BinaryNode;

// A value as the stream has it. Texts point into the stream.
struct BinaryValue {
  enum class Kind : std::uint8_t {
    Null,
    Bool,
    Whole,
    Positive,
    Single,
    Fraction,
    Text,
    Date,
    Node,
    Reference
  };

  Kind kind = Kind::Null;
  union {
    std::int64_t whole = 0;  // also the ticks and kind of a date, and the number of the object referred to
    double fraction;
    const BinaryNode* node;
  };
  std::string_view text = {};
};

// The members of a class, under the names that the writer gave them.
struct BinaryLayout {
  std::string_view className;
  std::vector<std::string_view> members;
};

// An object, or an array when it has no layout.
struct BinaryNode {
  const BinaryLayout* layout = nullptr;
  std::size_t position = 0;  // of its record in the stream
  std::vector<BinaryValue> values;
};

// All objects of one stream in the binary remoting format (MS-NRBF). What it holds needs memory in proportion
// to its length, whatever it says about itself.
class ObjectGraph {
 public:
  ObjectGraph(std::string_view bytes, std::string_view file);
  ObjectGraph(const ObjectGraph&) = delete;
  ObjectGraph& operator=(const ObjectGraph&) = delete;

  BinaryValue Root() const { return Resolve({.kind = BinaryValue::Kind::Reference, .whole = root_}); }
  // The object behind a reference; every other value as it is. A reference to nothing raises.
  BinaryValue Resolve(const BinaryValue& value) const;

 private:
  class Reader;

  std::string_view file_;
  std::int32_t root_ = 0;
  std::deque<BinaryLayout> layouts_;
  std::deque<BinaryNode> nodes_;
  std::unordered_map<std::int32_t, BinaryValue> objects_;
};

// "file:byte 12", or "byte 12" without a file.
std::string PlaceInBytes(std::size_t position, std::string_view file);

}  // namespace platform
