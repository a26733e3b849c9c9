#include "city/config/resource_type.h"

#include "platform/object/described.h"
#include "platform/object/errors.h"

namespace Ostrel {

using namespace platform;

AwardType ParseAwardType(std::string_view text) {
  AwardType type;
  if (!FromText(typeOf<AwardType>, &type, text)) Raise("there is no type of awards \"{}\"", text);
  return type;
}

ResourceType ResourceTypeFactory::FromJson(const JsonObject& json) {
  const AwardType type = ParseAwardType(json["type"].AsText());
  return type == AwardType::item ? ItemResourceType(json["itemId"].ToInt()) : ResourceType(type);
}

std::string MinMaxRate::ToString() const {
  return Min == Max ? std::to_string(Min) : Format("{}-{}", Min, Max);
}

ResourceRate ResourceRate::FromJsonObject(const JsonObject& json) {
  const JsonObject count = json["count"].AsObject();
  return {ResourceTypeFactory::FromJson(json), {count["from"].ToInt(), count["to"].ToInt()}};
}

}  // namespace Ostrel
