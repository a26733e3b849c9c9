/*
 * Builds the settings once and hands them out. The first call of Get or Changeable creates the one
 * shared object from its defaults and lays settings.json over them; later calls return the same
 * object, so a change made through Changeable shows in Get. The field lists tie members to JSON,
 * and the lookups by name go through them too.
 */
#include "core/constants/settings.h"

#include "platform/data/json.h"
#include "platform/data/json_object.h"

namespace Vestra {

using namespace platform;

DESCRIBE(EnvironmentData) {
  FIELDS(CommandUrl, CdnUrl, PaymentUrl, ReportUrl, ServerHost, ServerPort, ServerKey, UseSsl);
}

DESCRIBE(Settings) {
  FIELDS(CityServerName, CityHostUrl, CityStagingUrl, ProductionAppKey, requestMask, testers, timeServer,
         CountryCodeUrl, CountryCodeKey);
  FIELDS(rewardLinkKey, rewardLinkVector, HasAccounts);
  FIELDS(TOLLWICK_URL, crossPromotionUrl, rewardedAdUnit);
  FIELDS(ProductionEnv, OBSCURED_SEPARATOR, OBSCURED_KEY_1, OBSCURED_KEY_2, OBSCURED_KEY_3, SHARED_SECRET,
         networkKeyStart, generalKeyStart, bingoKey, bingoVector, contentNameSalt, configMask, bundleMask,
         appUrl, ratingUrl, socialShareURL, StoreDetailsUrl, termsOfServiceURL, privacyPoliceURL,
         supportMailbox, FbSupportUrl, INSTAGRAM_COMMUNITY_URL, COMMUNITY_PAGE, graphUrl, FORUM_URL,
         TWITTER_URL, bundlesUrl, logUploadUrl);
}

const EnvironmentData& EnvironmentData::ProductionEnv() { return Settings::Get().ProductionEnv; }

std::string EnvironmentData::ToString() const {
  // The port is written out even where it is the usual one, such as 443 with https.
  return Format("{}://{}:{}", UseSsl ? "https" : "http", ServerHost, ServerPort);
}

const Settings& Settings::Get() { return Changeable(); }

// Each lookup turns the settings into JSON and parses that again, so keep it out of tight loops.
static JsonValue ValueOf(const Settings& settings, std::string_view name) {
  return JsonObject::Parse(ToJson(settings))[name];
}

std::string Settings::TextOf(std::string_view name) const { return ValueOf(*this, name).AsText(); }

bool Settings::Has(std::string_view name) const {
  const JsonValue value = ValueOf(*this, name);
  // A Bool answers with its own value, so HasAccounts = false counts as absent; other kinds are
  // judged by whether their text is empty.
  return value.Kind() == JsonKind::Bool ? value.AsBool() : !value.AsText().empty();
}

Settings& Settings::Changeable() {
  static Settings settings = [] {
    Settings read;
    if (const auto text = ReadContent("settings.json")) {
      FromJson(*text, read, {.allNamesKnown = true, .file = "settings.json"});
    }
    return read;
  }();
  return settings;
}

}  // namespace Vestra
