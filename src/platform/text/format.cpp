/*
 * Hands the tagged values of Format to fmt and formats them at run time. The kind of a value tells
 * which member of its union may be read, and a format_error from fmt leaves here as an Error that
 * quotes the format.
 */
#include "platform/text/format.h"

#include <fmt/args.h>
#include <fmt/format.h>

#include "platform/object/errors.h"

namespace platform::internal {

std::string FormatValues(std::string_view format, const FormatValue* values, std::size_t count) {
  fmt::dynamic_format_arg_store<fmt::format_context> store;
  store.reserve(count, 0);
  // With a count of 0 the pointer may be null, as the loop ends before reading it.
  for (const FormatValue* value = values; value != values + count; ++value) {
    switch (value->kind) {
      case FormatValue::Kind::Whole:
        store.push_back(value->whole);
        break;
      case FormatValue::Kind::Positive:
        store.push_back(value->positive);
        break;
      case FormatValue::Kind::Single:
        store.push_back(value->single);
        break;
      case FormatValue::Kind::Fraction:
        store.push_back(value->fraction);
        break;
      case FormatValue::Kind::Bool:
        // Bool and Letter travel in whole and get their type back here, so that fmt writes true
        // instead of 1.
        store.push_back(value->whole != 0);
        break;
      case FormatValue::Kind::Letter:
        store.push_back(static_cast<char>(value->whole));
        break;
      case FormatValue::Kind::Text:
        store.push_back(fmt::string_view(value->text.data(), value->text.size()));
        break;
    }
  }
  try {
    return fmt::vformat(fmt::string_view(format.data(), format.size()), store);
  } catch (const fmt::format_error& error) {
    throw Error(std::string("wrong format \"").append(format).append("\": ").append(error.what()));
  }
}

}  // namespace platform::internal
