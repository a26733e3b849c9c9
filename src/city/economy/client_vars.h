#pragma once

#include <optional>

#include "platform/data/json_object.h"
#include "platform/object/counted.h"

namespace Ostrel {

// Small named values that the server keeps for the player, or for one of his promotions. Every write is sent.
class ClientVars final : public platform::Counted {
 public:
  explicit ClientVars(const std::optional<platform::JsonObject>& variables,
                      std::optional<int> promotionId = {})
      : clientVars(variables.value_or(platform::JsonObject())), promotionId(promotionId) {}

  bool ContainsVar(std::string_view key) const { return clientVars.Contains(key); }  // also when it is null
  int GetInt(std::string_view key, int defaultVal = 0) const;  // also for whatever is no such number
  bool GetBool(std::string_view key, bool defaultVal = false) const { return GetVar<bool>(key, defaultVal); }

  // The default when it is missing; a value of another kind raises. For bool and std::int64_t,
  template <std::integral T>
  T GetVar(std::string_view key, T defaultValue = {}) const {
    if constexpr (std::same_as<T, int>) return GetInt(key, defaultValue);
    const platform::JsonValue* value = clientVars.Find(key);
    if (!value) return defaultValue;
    if constexpr (std::same_as<T, bool>) return value->AsBool();
    return static_cast<T>(value->AsWhole());
  }
  template <std::same_as<std::string> T>
  T GetVar(std::string_view key, T defaultValue = {}) const {
    return GetText(key).value_or(defaultValue);
  }
  // and these, which are also none when it is null.
  std::optional<std::string> GetText(std::string_view key) const;
  std::optional<platform::JsonArray> GetArray(std::string_view key) const;
  std::optional<platform::JsonObject> GetObject(std::string_view key) const;
  // A record that is kept as JSON text; none when the variable holds no such text.
  std::optional<platform::JsonObject> DeserializeVar(std::string_view key) const;

  void SaveVar(std::string_view key, platform::JsonValue val);

 private:
  const platform::JsonValue* Present(std::string_view key) const;

  const platform::JsonObject clientVars;
  const std::optional<int> promotionId;
};

ClientVars& TheClientVars();

}  // namespace Ostrel
