#include "city/config/resource.h"

#include "platform/object/described.h"
#include "platform/object/errors.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(AwardData) { FIELDS(type, count, itemId); }

namespace {

// Its name, or its number.
AwardType ParseType(std::string_view text) {
  AwardType type;
  if (FromName(text, type)) return type;
  for (const AwardType known : ValuesOf<AwardType>()) {
    if (std::to_string(static_cast<int>(known)) == text) return known;
  }
  Raise("There is no award of the type \"{}\"", text);
}

AwardType TypeOf(const JsonObject& json) {
  const JsonValue& type = json["type"];
  return ParseType(type.Kind() == JsonKind::Text ? type.AsText() : type.ToJson());
}

}  // namespace

std::string Resource::ToString() const { return Format("{{ Type: {}, Count: {}}}", ToText(Type), Count()); }
std::string Resource::ToString(std::string_view idName, int id) const {
  return Format("{{ Type: {}, {}: {}, Count: {}}}", ToText(Type), idName, id, Count());
}

Ptr<Resource> Resource::DeserializeFromJson(const JsonObject& json) {
  const AwardType type = TypeOf(json);
  const int count = json["count"].ToInt();
  switch (type) {
    case AwardType::item:
      return New<ItemResource>(json["itemId"].ToInt(), count);
    case AwardType::chest:
      return New<ChestResource>(json["id"].ToInt(), count);
    case AwardType::skin:
      return New<SkinResource>(json["id"].ToInt(), count);
    default:
      return New<Resource>(type, count);
  }
}

Resources Resource::DeserializeFromJsonArray(const JsonArray& array) {
  Resources resources;
  for (const JsonValue& resource : array) resources.push_back(DeserializeFromJson(resource.AsObject()));
  return resources;
}

std::optional<Resources> Resource::DeserializeAwardsFromJsonObj(const JsonObject& json) {
  const auto awards = json.GetArray("awards");
  if (!awards) return {};
  return DeserializeFromJsonArray(*awards);
}

Resources Resource::DeserializeAwardListsFromJsonObj(const JsonObject& json) {
  Resources all;
  for (const JsonValue& list : json.GetArray("awards").value_or(JsonArray())) {
    for (const JsonValue& resource : list.AsArray()) all.push_back(DeserializeFromJson(resource.AsObject()));
  }
  return all;
}

Ptr<Resource> AwardData::ToGameResource() const {
  const AwardType parsed = ParseType(type);
  if (parsed == AwardType::item && itemId) return New<ItemResource>(*itemId, count);
  return New<Resource>(parsed, count);
}

Resources ToGameResources(const std::vector<AwardData>& awards) {
  Resources resources;
  for (const AwardData& award : awards) resources.push_back(award.ToGameResource());
  return resources;
}

}  // namespace Ostrel
