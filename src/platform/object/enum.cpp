/*
 * Turns the source text of an enumeration into a table of names, XML names and numbers, and looks
 * entries up in it. ListReader is a recursive descent parser that eats the text from the front of
 * rest_, while list_ stays whole for error messages. EnumNames runs it once in its constructor and
 * then decides how lookup by value works: straight by index when the values run 0, 1, 2 and so on,
 * else by binary search over sorted places. The names are views into the text, so that text must
 * outlive the table.
 */
#include "platform/object/enum.h"

#include <algorithm>
#include <charconv>
#include <numeric>

#include "platform/object/errors.h"

namespace platform {
namespace {

// Reads what stands between the braces of an enumeration: names, XML names and simple constants.
class ListReader {
 public:
  explicit ListReader(std::string_view list) : list_(list), rest_(list) {}

  std::vector<EnumNames::Entry> Read() {
    // An entry without a constant gets the one before it plus 1: after Club = 7 the next is 8. A
    // comma at the end of the list is fine, since the loop stops when only space is left.
    for (std::int64_t next = 0; SkipSpace(); ++next) {
      EnumNames::Entry entry{Word(), {}, next};
      if (Take("XML(\"")) {
        // The view points into the list even when its length is zero, so InXml can tell an empty
        // XML name from none, whose data is null.
        entry.xml = rest_.substr(0, rest_.find('"'));
        rest_.remove_prefix(entry.xml.size());
        if (!Take("\")")) Fail();
      }
      // The entry isn't in entries_ yet, so its constant can name only those before it. Setting
      // next as well lets the count go on from here.
      if (Take("=")) entry.value = next = Union();
      entries_.push_back(entry);
      if (!Take(",") && !rest_.empty()) Fail();
    }
    return std::move(entries_);
  }

 private:
  [[noreturn]] void Fail() const { Raise("an enumeration can't be read at \"{}\": {}", rest_, list_); }

  bool SkipSpace() {
    // When only space is left the search gives npos, which min cuts down to the whole rest.
    rest_.remove_prefix(std::min(rest_.find_first_not_of(" \n"), rest_.size()));
    return !rest_.empty();
  }
  // Skips space even when the sign doesn't follow; the rest is eaten only on a match.
  bool Take(std::string_view sign) {
    SkipSpace();
    if (!rest_.starts_with(sign)) return false;
    rest_.remove_prefix(sign.size());
    return true;
  }
  std::string_view Word() {
    SkipSpace();
    std::size_t size = 0;
    while (size < rest_.size() &&
           (std::isalnum(static_cast<unsigned char>(rest_[size])) || rest_[size] == '_' ||
            rest_[size] < 0))  // part of a letter beyond ASCII
      ++size;
    const auto word = rest_.substr(0, size);
    if (word.empty()) Fail();
    rest_.remove_prefix(size);
    return word;
  }

  // Constants as flags need them: 1 << 3, First | Second, Last + 1.
  std::int64_t Union() {
    auto value = Shift();
    while (Take("|")) value |= Shift();
    return value;
  }
  std::int64_t Shift() {
    auto value = Sum();
    while (Take("<<")) value <<= Sum();
    return value;
  }
  std::int64_t Sum() {
    auto value = Constant();
    while (true) {
      if (Take("+")) {
        value += Constant();
      } else if (Take("-")) {
        value -= Constant();
      } else {
        return value;
      }
    }
  }
  std::int64_t Constant() {
    // The minus binds to one constant only: -0x10 + 1 is -16 + 1, so -15.
    if (Take("-")) return -Constant();
    if (Take("(")) {
      const auto value = Union();
      if (!Take(")")) Fail();
      return value;
    }
    const auto word = Word();
    // Earlier names go first, so First | Second with values 1 and 2 gives 3. What is no such name
    // must be a number.
    for (const auto& entry : entries_)
      if (entry.name == word) return entry.value;
    const bool hex = word.starts_with("0x");
    std::int64_t value = 0;
    // from_chars doesn't take the prefix 0x itself, so it is stepped over. The whole word must be
    // used up: a number with letters behind it fails.
    const auto [end, error] =
        std::from_chars(word.data() + (hex ? 2 : 0), word.data() + word.size(), value, hex ? 16 : 10);
    if (error != std::errc() || end != word.data() + word.size()) Fail();
    return value;
  }

  std::string_view list_;
  std::string_view rest_;
  std::vector<EnumNames::Entry> entries_;
};

}  // namespace

EnumNames::EnumNames(std::string_view list) : entries_(ListReader(list).Read()) {
  std::int64_t next = 0;
  // Values 0, 1, 2 keep this true; 0, 1, 7 clear it at the third entry.
  for (const auto& entry : entries_) gapless_ &= entry.value == next++;
  if (gapless_) return;
  byValue_.resize(entries_.size());
  std::iota(byValue_.begin(), byValue_.end(), 0);
  // Sorting by value and then by place puts the first declared of equal values in front, which is
  // the one lower_bound finds.
  std::ranges::sort(byValue_, {}, [this](std::uint32_t i) { return std::pair(entries_[i].value, i); });
}

const EnumNames::Entry* EnumNames::Find(std::int64_t value) const {
  // Without gaps the value is itself the index, and byValue_ stays empty.
  if (gapless_) return value >= 0 && value < std::ssize(entries_) ? &entries_[value] : nullptr;
  const auto found =
      std::ranges::lower_bound(byValue_, value, {}, [this](std::uint32_t i) { return entries_[i].value; });
  return found != byValue_.end() && entries_[*found].value == value ? &entries_[*found] : nullptr;
}

const EnumNames::Entry* EnumNames::Find(std::string_view name) const {
  for (const auto& entry : entries_)
    if (entry.name == name) return &entry;
  return nullptr;
}

const EnumNames::Entry* EnumNames::FindInXml(std::string_view name) const {
  for (const auto& entry : entries_)
    if (entry.InXml() == name) return &entry;
  return nullptr;
}

}  // namespace platform
