#include "platform/object/content.h"

#include <fstream>
#include <sstream>

namespace platform {

std::optional<std::string> ReadContent(std::string_view path) {
  std::ifstream file("content/" + std::string(path), std::ios::binary);
  if (!file) return std::nullopt;
  std::stringstream text;
  text << file.rdbuf();
  return text.str();
}

}  // namespace platform
