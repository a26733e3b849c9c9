/*
 * Reads award types, resource types and ranges from text and JSON. ResourceRate::FromJsonObject
 * joins the other two readers: the type comes from the object itself, the range from its "count".
 */
#include "city/config/resource_type.h"

#include "city/config/database/data_base_controller.h"
#include "platform/object/described.h"
#include "platform/object/errors.h"

namespace Ostrel {

using namespace platform;

AwardType ParseAwardType(std::string_view text) {
  AwardType type;
  if (!FromText(typeOf<AwardType>, &type, text)) Raise("there is no type of awards \"{}\"", text);
  return type;
}

// Id is set by the constructor, so it can be read here without a test.
Ptr<ItemData> ItemResourceType::Data() const { return TheDataBase().GetItemData(*Id); }

ResourceType ResourceTypeFactory::FromJson(const JsonObject& json) {
  return FromJson(ParseAwardType(json["type"].AsText()), json);
}

ResourceType ResourceTypeFactory::FromJson(AwardType type, const JsonObject& json) {
  // The result is a plain ResourceType; the id survives because it is stored in that base and not
  // in ItemResourceType.
  return type == AwardType::item ? ItemResourceType(json["itemId"].ToInt()) : ResourceType(type);
}

MinMaxRate MinMaxRate::FromJson(const JsonObject& json) { return {json["from"].ToInt(), json["to"].ToInt()}; }

std::string MinMaxRate::ToString() const {
  // 7 and 7 give "7", 10 and 20 give "10-20".
  return Min == Max ? std::to_string(Min) : Format("{}-{}", Min, Max);
}

ResourceRate ResourceRate::FromJsonObject(const JsonObject& json) {
  return {ResourceTypeFactory::FromJson(json), MinMaxRate::FromJson(json["count"].AsObject())};
}

}  // namespace Ostrel
