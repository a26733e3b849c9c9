#pragma once

#include <optional>
#include <string>
#include <vector>

namespace Ostrel {

class Resource;
struct BuildingProduction;

// One sentence that tells where the player can get what he lacks.
class HintTextFactory {
 public:
  static std::string GetCollectResourceHint(const Resource& res);
  // None for what is bought or asked for. An item that does not exist raises.
  static std::optional<std::string> GetCollectItemsHint(int itemId);
  static std::string GenerateBuildingsList(const std::vector<BuildingProduction>& list);
  // What the Russian word for "from" needs at its end before this word.
  static std::string_view GetRussianSo(std::string_view str);

 private:
  static std::string GenerateStudyStudentHint(int itemId, int entityId);
};

}  // namespace Ostrel
