#pragma once

#include <string_view>

namespace ConfigsLib {

// What a table says about its file: a constant of its class.
//
//   struct DbItems : std::vector<DbItem> {
//     static constexpr ClientConfig Config{"items.xml", "items", "item"};
//   };
struct ClientConfig {
  std::string_view ConfigFileName;
  std::string_view Root = {};  // the first element of the XML
  std::string_view Row = {};   // the elements of a table that is a list
  bool Binarize = true;        // the archive holds it in its binary form
};

}  // namespace ConfigsLib
