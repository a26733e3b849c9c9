/*
 * Keeps who the player is and sends what he gains to the part that holds it. The setters change
 * the local value first and then tell the server, without waiting for an answer; the city's name
 * and the avatar are also announced to listeners. Resources go by type to the balance, level,
 * inventory, skins or stickerbook, most of which are empty before Init. The list of recently
 * stored kinds lives in the device's preferences, not on the server.
 */
#include "city/profile/profile_controller.h"

#include "app/main_controller.h"
#include "city/config/languages/localization.h"
#include "city/economy/currency_manager.h"
#include "city/economy/inventory.h"
#include "city/hud/sprites/loadable_sprite.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/net/requests/profile_requests.h"
#include "city/profile/features/skins_controller.h"
#include "city/profile/features/stickerbook_controller.h"
#include "city/social/social_controller.h"
#include "core/text/html.h"
#include "devtools/debug_controller.h"
#include "platform/device/services.h"
#include "platform/draw/text/tags.h"
#include "platform/files/key_value_file.h"
#include "platform/object/described.h"
#include "platform/text/texts.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;

namespace {

constexpr std::string_view LAST_LAST_WH_ENTITY_IDS = "LAST_LAST_WH_ENTITY_IDS";
constexpr std::size_t MAX_LAST_WH_ENTITY_IDS_COUNT = 10;

}  // namespace

DESCRIBE(ProfileController) { BASE(Component); }

// Inside the class the member hides the type of the same name, hence the namespace.
ProfileController::ProfileController() : SocialController(New<Ostrel::SocialController>()) {}

void ProfileController::OnUpdate() {
  TimerManager->Update();
  SocialController->Update();
}

// --- Who he is

void ProfileController::SetName(std::string name) {
  // Compared in the form in which it is kept, so a name that AsTyped turns into the present one
  // sends nothing.
  name = AsTyped(name);
  if (name == Name) return;
  Name = std::move(name);
  // Encoded for the server only; Name keeps the plain text.
  NetworkController::Instance->SendRequest(NetworkRequests::SetUserNameRequest(Vestra::HtmlEncode(Name)));
}

void ProfileController::RenameCity(std::string newCityName) {
  // A name of nothing but blanks is dropped. Unlike SetName there is no comparison, so the present
  // name is sent and announced again.
  if (Trimmed(newCityName).empty()) return;
  CityName = AsTyped(newCityName);
  CityServer().SetCityName(Vestra::HtmlEncode(CityName));
  OnCityRenamed(CityName);
}

void ProfileController::SetGreeting(std::string greeting) {
  greeting = AsTyped(greeting);
  if (greeting == Greeting) return;
  Greeting = std::move(greeting);
  CityServer().SetGreetingMessage(Greeting);
}

void ProfileController::SetAvatarName(std::string name) {
  if (name == AvatarName) return;
  // Avatar() keeps its picture until this is emptied, so it has to happen before OnAvatarChanged,
  // or listeners would fetch the old face.
  avatar = nullptr;
  AvatarName = std::move(name);
  NetworkController::Instance->SendRequest(NetworkRequests::SetUserAvatarRequest(AvatarName));
  OnAvatarChanged();
}

Ptr<LoadableSprite> ProfileController::Avatar() {
  const Ptr<ISocial> facebook = SocialController->GetSocial(Socials::Facebook);
  // With Facebook at hand its own picture is used and not kept here. Otherwise the same name leads
  // to the picture at the saved address.
  if (AvatarName == "facebook" && facebook) return facebook->Avatar();
  if (!avatar) avatar = MakeAvatar(AvatarName, PlayerId.value_or(0), avatarUrl);
  return avatar;
}

Ptr<LoadableSprite> ProfileController::MakeAvatar(std::string_view name, int playerId, std::string url) {
  // Any name but "facebook" is a file of the game: "profile_avatar_07" becomes
  // "Sprite/Avatars/profile_avatar_07".
  if (name != "facebook") return New<AssetSprite>(Format("{}{}", AVATARS_PATH, name));
  // The cache goes by the player's id, so the pictures of different players do not mix.
  return New<CachedSprite>(SpriteCacheType::Avatars, std::to_string(playerId), std::move(url), "facebook",
                           std::string(MISSING_AVATAR_PATH));
}

std::string ProfileController::GetSeason(std::string_view location) const {
  // Winter has a folder for "def" only; other locations keep their usual one all year.
  return std::string(location) + (IsWinter && location == "def" ? "/Winter/" : "/");
}

std::string ProfileController::GetCountry() {
  return DebugController::Instance->Country.value_or(TheDevice().region);
}

std::string ProfileController::getIDFA() {
  // An id set by hand goes before the one of the device.
  return idfa.empty() ? Vestra::MainController::Instance->AdvertisingManager->IDFA : idfa;
}

// --- What he has

int ProfileController::GetCurrencyCount(AwardType type) const {
  return CurrencyManager ? CurrencyManager->GetCurrencyCount(type) : 0;
}

void ProfileController::AddResource(const Resource& resource) {
  // Currencies go first, and this needs the manager that Init makes, whereas GetCurrencyCount can
  // do without it.
  if (CurrencyManager->Handles(resource.Type)) return CurrencyManager->AddValue(resource);
  const int count = resource.Count();
  const std::optional<int> id = resource.ResourceType().Id;
  if (resource.Type == AwardType::experience) return Level->AddExperience(count);
  // An item or a skin without an id fits no branch, so it ends in the report below and nothing is
  // added.
  if (resource.Type == AwardType::item && id) return Inventory->Receive(*id, count);
  if (resource.Type == AwardType::skin && id) return SkinsController->AddNewSkin(*id, count);
  if (resource.Type == AwardType::collection_score) return StickerbookController->AddCollectionScore(count);
  Vestra::Report::Error(Format("Unknown resource type: {}", NameOf(resource.Type)));
}

void ProfileController::AddResources(const Resources& resources) {
  for (const auto& resource : resources) AddResource(*resource);
}

// --- What went into the warehouse last

void ProfileController::ReadLastWarehouseEntityIds() {
  try {
    for (const JsonValue& id : JsonArray::Parse(Preferences().GetText(LAST_LAST_WH_ENTITY_IDS, "[]")))
      lastWarehouseEntityIds.push_back(id.ToInt());
  } catch (const std::exception& fault) {
    // It only orders a list, which is no reason to keep the player out.
    Vestra::Report::Warn(Format("{} cannot be read: {}", LAST_LAST_WH_ENTITY_IDS, fault.what()));
    // The fault may come after some ids were already taken, so a half-read list is dropped whole.
    lastWarehouseEntityIds.clear();
  }
}

void ProfileController::AddLastWarehouseEntityId(int id) {
  std::vector<int>& ids = lastWarehouseEntityIds;
  // Removing the id first keeps it unique and makes it the newest: adding 5 to 3, 5, 8 gives 3, 8,
  // 5. An eleventh kind pushes out the one at the front.
  std::erase(ids, id);
  ids.push_back(id);
  while (ids.size() > MAX_LAST_WH_ENTITY_IDS_COUNT) ids.erase(ids.begin());
  // Saved and flushed at every change, so the order outlives the session.
  Preferences().Set(LAST_LAST_WH_ENTITY_IDS, JsonArray::From(ids).ToJson());
  Preferences().Flush();
}

std::optional<int> ProfileController::GetLastWarehouseEntityIdOrder(int id) const {
  const auto found = std::ranges::find(lastWarehouseEntityIds, id);
  if (found == lastWarehouseEntityIds.end()) return {};
  // Counted from the end: in 3, 8, 5 the id 5 has order 1 and 3 has order 3.
  return static_cast<int>(lastWarehouseEntityIds.end() - found);
}

// Dereferences Instance unchecked, so the profile must exist, though Init need not have run.
ProfileController& TheProfile() { return *ProfileController::Instance; }

// Made together with the profile, so events can be used before Init.
EventManager& TheEvents() { return *ProfileController::Instance->EventManager; }

}  // namespace Ostrel
