/*
 * Rewrites a save by walking through its parsed tree and putting a bare number wherever an object
 * holds one as "fakeValue".
 */
#include "core/codecs/json_util.h"

#include "platform/object/errors.h"

namespace Vestra {

using namespace platform;

namespace {

constexpr std::string_view fakeValue = "fakeValue";

void MakePlain(JsonValue& value) {
  if (value.Kind() == JsonKind::Array) {
    for (JsonValue& item : value.AsArray()) MakePlain(item);
  } else if (value.Kind() == JsonKind::Object) {
    // This object keeps the members alive while value, which held them, is overwritten.
    const JsonObject object = value.AsObject();
    if (const JsonValue* number = object.Find(fakeValue)) {
      // {"hidden":12,"fakeValue":7} becomes 7; the other members are dropped.
      value = JsonValue(*number);
    } else {
      for (JsonObject::Member& member : object) MakePlain(member.value);
    }
  }
}

}  // namespace

void ObscuredUtils::ParseFakeValueToValue(std::string& jsonData) {
  if (!jsonData.contains(fakeValue)) return;
  try {
    JsonValue save = ParseJson(jsonData);
    MakePlain(save);
    // Assigned only after everything has worked, so a damaged save stays as it was.
    jsonData = save.ToJson();
  } catch (const Error&) {
    LogCurrentError(LogKind::Warning);  // whoever reads the save deals with it
    throw;
  }
}

}  // namespace Vestra
