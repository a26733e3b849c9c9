/*
 * Format packs its arguments into an array of tagged unions and passes it to FormatValues, so the
 * template itself stays thin. The constructor of FormatValue picks the kind from the static type
 * of the argument.
 */
#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>

namespace platform {

namespace internal {

// One value for Format, so that the formatting itself is compiled once.
struct FormatValue {
  enum class Kind { Whole, Positive, Single, Fraction, Bool, Letter, Text } kind;
  union {
    std::int64_t whole;
    std::uint64_t positive;
    float single;
    double fraction;
    std::string_view text;
  };

  // bool and char are integral types as well, so they must be tested before the integral branches,
  // or they would be written as numbers. An enum is written as its number.
  template <class T>
  FormatValue(const T& value) {
    if constexpr (std::same_as<T, bool>) {
      kind = Kind::Bool;
      whole = value;
    } else if constexpr (std::same_as<T, char>) {
      kind = Kind::Letter;
      whole = value;
    } else if constexpr (std::is_enum_v<T>) {
      kind = Kind::Whole;
      whole = static_cast<std::int64_t>(value);
    } else if constexpr (std::signed_integral<T>) {
      kind = Kind::Whole;
      whole = value;
    } else if constexpr (std::unsigned_integral<T>) {
      kind = Kind::Positive;
      positive = value;
    } else if constexpr (std::same_as<T, float>) {
      kind = Kind::Single;
      single = value;
    } else if constexpr (std::floating_point<T>) {
      kind = Kind::Fraction;
      fraction = value;
    } else {
      kind = Kind::Text;
      // A view and not a copy: the text must live until the formatting is done, which the
      // arguments of Format do.
      text = std::string_view(value);
    }
  }
};

std::string FormatValues(std::string_view format, const FormatValue* values, std::size_t count);

}  // namespace internal

// "{}" and its kin, as in std::format. A wrong format raises.
template <class... Arguments>
std::string Format(std::string_view format, const Arguments&... arguments) {
  // An array may not have zero elements, hence the null pointer. The format still goes through
  // fmt, so "{{" becomes "{" here too.
  if constexpr (sizeof...(Arguments) == 0) {
    return internal::FormatValues(format, nullptr, 0);
  } else {
    const internal::FormatValue values[] = {internal::FormatValue(arguments)...};
    return internal::FormatValues(format, values, sizeof...(Arguments));
  }
}

}  // namespace platform
