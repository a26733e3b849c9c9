#pragma once

#include "platform/data/json.h"
#include "platform/data/json_object.h"

namespace Vestra {

// Records of the merge game as JSON. Counters are bare numbers, and what is empty is left out.
namespace JsonUtil {

template <class T>
std::string SerializeObject(const T& value, platform::JsonStyle formatting = platform::JsonStyle::Compact) {
  return platform::ToJson(value, formatting);
}
// An empty text gives a record with its defaults.
template <class T>
T DeserializeObject(std::string_view value) {
  return value.empty() ? T() : platform::FromJson<T>(value);
}
// One member of an object. A default value when anything is wrong.
template <class T>
T ParseValue(std::string_view json, std::string_view propertyName) {
  try {
    const platform::JsonObject object = platform::JsonObject::Parse(json);
    const platform::JsonValue* const value = object.Find(propertyName);
    return value ? platform::FromJson<T>(value->ToJson()) : T();
  } catch (const platform::Error&) {
    return T();
  }
}

}  // namespace JsonUtil

// Lists in the form {"items": [...]}.
namespace JsonConvertor {

template <class T>
std::vector<T> FromJson(std::string_view json) {
  const platform::JsonObject wrapper = platform::JsonObject::Parse(json);
  const platform::JsonValue* const items = wrapper.Find("items");
  return items ? platform::FromJson<std::vector<T>>(items->ToJson()) : std::vector<T>();
}
template <class T>
std::string ToJson(const std::vector<T>& array, bool prettyPrint = false) {
  const platform::JsonObject wrapper{{"items", platform::ParseJson(platform::ToJson(array))}};
  return wrapper.ToJson({.indented = prettyPrint});
}

}  // namespace JsonConvertor

ENUM(eNewtonDeserializeResult, NONE, TRY_COMPELTE, CATCH_EXCEPTION);

// The whole save of the merge game.
namespace ObscuredUtils {

template <class T>
std::string SerializeObject(const T& value, bool isPretty = false) {
  return platform::ToJson(value, isPretty ? platform::JsonStyle::Indented : platform::JsonStyle::Compact);
}
template <class T>
T DeserializeObject(std::string_view value) {
  return platform::FromJson<T>(value);
}
// A list, or an object that holds it as "items".
template <class T>
eNewtonDeserializeResult TryDeserializeObjectToArray(std::string_view jsonData, std::vector<T>& targetObj) {
  try {
    targetObj = DeserializeObject<std::vector<T>>(jsonData);
    return eNewtonDeserializeResult::TRY_COMPELTE;
  } catch (const platform::Error&) {
    targetObj = JsonConvertor::FromJson<T>(jsonData);
    return eNewtonDeserializeResult::CATCH_EXCEPTION;
  }
}

// In saves of old versions a number is an object, which holds it as "fakeValue": makes plain numbers of them.
void ParseFakeValueToValue(std::string& jsonData);

}  // namespace ObscuredUtils

}  // namespace Vestra

namespace Ostrel {

// Records of the city game as JSON: names in exactly their case.
namespace SimpleJsonHelper {

template <class T>
std::string SerializeObject(const T& obj) {
  return platform::ToJson(obj);
}
template <class T>
T DeserializeObject(std::string_view json) {
  return platform::FromJson<T>(json, {.anyCase = false});
}
template <class T>
T DeserializeObject(const platform::JsonObject& jsonObject) {
  return DeserializeObject<T>(std::string_view(jsonObject.ToJson()));
}
template <class T>
std::vector<T> DeserializeArray(const platform::JsonArray& jsonArray) {
  return DeserializeObject<std::vector<T>>(std::string_view(jsonArray.ToJson()));
}

}  // namespace SimpleJsonHelper

// A record that a feature keeps among the player's variables on the city's server.
template <class T, class ClientVars>
class Storable {
 public:
  Storable(ClientVars& vars, std::string key) : Value(Read(vars, key)), vars_(vars), key_(std::move(key)) {}

  T Value;
  void Save() { vars_->SaveVar(key_, SimpleJsonHelper::SerializeObject(Value)); }

 private:
  static T Read(ClientVars& vars, const std::string& key) {
    const auto text = vars.template GetVar<std::string>(key, std::string());
    return text.empty() ? T() : SimpleJsonHelper::DeserializeObject<T>(std::string_view(text));
  }

  platform::Ref<ClientVars> vars_;
  std::string key_;
};

// A single number or switch, read and written anew each time.
template <class T, class ClientVars>
class PrimitiveStorable {
 public:
  PrimitiveStorable(ClientVars& vars, std::string key) : vars_(vars), key_(std::move(key)) {}

  T Get() const { return vars_->template GetVar<T>(key_); }
  void Set(T value) { vars_->SaveVar(key_, value); }

 private:
  platform::Ref<ClientVars> vars_;
  std::string key_;
};

}  // namespace Ostrel
