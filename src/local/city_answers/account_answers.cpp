#include "local/city/city_register.h"

// The accounts with which a player finds his city again on another device.
namespace Vestra {

using namespace platform;

namespace {

std::string AccountName(int network, std::string_view id) { return Format("{} {}", network, id); }

std::string AccountIn(const JsonObject& question) {
  return AccountName(question.GetNonNullInt("networkId"), question.GetNonEmptyString("socialId"));
}

// Some of the people who log in on this machine have played before.
void BringOldCityOf(const std::string& account, CityRegister& cities) {
  const auto old = SectionOf(ServerContent("friendship.json"), "oldCities").GetObject(account);
  const Ref<LocalCity> city = old ? cities.FoundOnceFor(account) : nullptr;
  if (!city) return;
  city->Profile().Set("new_player", false);
  for (const auto& [name, value] : SectionOf(*old, "player")) city->Player().Set(name, value);
  if (const auto days = old->GetInt("daysAway"))
    city->Player().Set("lastActivity", ServerSeconds() - *days * 86400 - 60);  // clocks differ a little
}

// An account that nobody has becomes the asker's. Of another owner he sees enough to choose between the two.
JsonObject CheckSocialLink(LocalCity& city, const JsonObject& question) {
  const std::string account = AccountIn(question);
  BringOldCityOf(account, *city.Register);
  const Ref<LocalCity> owner = city.Register->OwnerOf(account);
  if (!owner) {
    city.Register->Attach(account, city);
    return {{"create", true}};
  }
  const JsonObject player = owner->Player(), summary;
  for (const char* name : {"player_id", "name", "city_name", "user_avatar", "level", "cash", "money",
                           "material", "lastActivity"}) {
    if (const JsonValue* value = player.Find(name)) summary.Set(name, *value);
  }
  return {{"playerId", player["player_id"]}, {"socialPlayer", summary}};
}

// Either the account comes to this city, or the device goes to the account's, with its other accounts.
JsonObject AttachProfile(LocalCity& city, const JsonObject& question) {
  const std::string account = AccountIn(question);
  std::vector accounts{account};
  for (const JsonValue& pair : ListOf(question, "networks"))
    accounts.push_back(AccountName(pair.AsArray()[0].ToInt(), pair.AsArray()[1].AsText()));

  const Ref<LocalCity> owner = city.Register->OwnerOf(account);
  LocalCity& chosen = owner && question.GetBool("bindRemote", false) ? *owner : city;
  city.Register->MoveDeviceTo(chosen);
  for (const std::string& name : accounts) city.Register->Attach(name, chosen);
  return {};
}

// Logging out of an account that never told its id names none.
JsonObject DetachProfile(LocalCity& city, const JsonObject& question) {
  city.Register->Detach(AccountName(question.GetNonNullInt("networkId"), question.GetText("socialId")));
  return {};
}

// Of all that the network knows, the city needs only the picture.
JsonObject UpdateSocialData(LocalCity& city, const JsonObject& question) {
  city.Player().Set("thumb_url", question.GetText("thumb_url"));
  return {};
}

const CityAnswers accountAnswers{{"UpdateSocialData", UpdateSocialData},
                                 {"CheckSocialLink", CheckSocialLink},
                                 {"AttachProfile", AttachProfile},
                                 {"DetachProfile", DetachProfile}};

}  // namespace
}  // namespace Vestra
