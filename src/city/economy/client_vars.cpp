#include "city/economy/client_vars.h"

#include <utility>

#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/net/requests/promotion_requests.h"
#include "city/profile/profile_controller.h"

namespace Ostrel {

using namespace platform;

const JsonValue* ClientVars::Present(std::string_view key) const {
  const JsonValue* value = clientVars.Find(key);
  return value && !value->IsNull() ? value : nullptr;
}

int ClientVars::GetInt(std::string_view key, int defaultVal) const {
  const JsonValue* value = Present(key);
  const bool fits = value && value->Kind() == JsonKind::Whole && std::in_range<int>(value->AsWhole());
  return fits ? value->ToInt() : defaultVal;
}

std::optional<std::string> ClientVars::GetText(std::string_view key) const {
  if (const JsonValue* value = Present(key)) return value->AsText();
  return {};
}

std::optional<JsonArray> ClientVars::GetArray(std::string_view key) const {
  if (const JsonValue* value = Present(key)) return value->AsArray();
  return {};
}

std::optional<JsonObject> ClientVars::GetObject(std::string_view key) const {
  if (const JsonValue* value = Present(key)) return value->AsObject();
  return {};
}

std::optional<JsonObject> ClientVars::DeserializeVar(std::string_view key) const {
  const JsonValue record = ParseJson(clientVars.GetText(key, "null"));
  if (record.IsNull()) return {};
  return record.AsObject();
}

void ClientVars::SaveVar(std::string_view key, JsonValue val) {
  clientVars.Set(key, val);
  if (!promotionId) return CityServer().SetVar(key, val);
  NetworkController::Instance->SendRequest(
      NetworkRequests::Promotion::SetPromotionVarRequest(*promotionId, key, val));
}

ClientVars& TheClientVars() { return *ProfileController::Instance->ClientVars; }

}  // namespace Ostrel
