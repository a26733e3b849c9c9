#include "city/social/help_manager.h"

#include <algorithm>

#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/map/map.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/net/requests/social_requests.h"
#include "city/net/vorsk_messenger.h"
#include "city/profile/profile_controller.h"
#include "city/social/friend.h"
#include "city/social/social_controller.h"

namespace Ostrel {

using namespace platform;

static Ptr<Entity> HelpedEntity(int sceneId) { return OwnCity().Entities.TryGetEntityBySceneId(sceneId); }

void HelpInfo::Init() {
  TheMap().EntityPlaceManager->OnPlaceEntityToWarehouse.Add(this, [this](Entity& stored) {
    for (const Help& help : std::vector(helps))
      if (help.sceneId == stored.SceneId) DeleteHelp(help.key);
  });
}

bool HelpInfo::HaveHelpsOnLocation(std::string_view location) const {
  return std::ranges::any_of(helps, [&](const Help& help) {
    const Ptr<Entity> building = HelpedEntity(help.sceneId);
    return building && building->Location == location;
  });
}

void HelpInfo::AddHelp(int sceneId, const std::string& key) {
  constexpr int ufo = 3013;
  const Ptr<Entity> entity = HelpedEntity(sceneId);
  if (entity && entity->As<BuildingEntity>() && entity->Id() != ufo && known_.insert(key).second)
    helps.push_back({key, sceneId});
}

std::optional<std::string> HelpInfo::UseHelp(int sceneId) {
  const auto found = std::ranges::find(helps, sceneId, &Help::sceneId);
  if (found == helps.end()) return {};
  const std::string key = found->key;
  helps.erase(found);
  return key;
}

void HelpInfo::DeleteHelp(std::string key) {
  known_.insert(key);
  const auto found = std::ranges::find(helps, key, &Help::key);
  if (found == helps.end()) return;
  const int sceneId = found->sceneId;
  helps.erase(found);
  NetworkController::Instance->SendRequest(
      NetworkRequests::UseAssistanceRequest(0, sceneId, FriendHelpType::delete_, key));
  OnHelpDeleted(sceneId);
}

void HelpInfo::DeclineHelp() {
  std::map<int, std::vector<std::string>> scenes;
  for (const Help& help : std::exchange(helps, {})) scenes[help.sceneId].push_back(help.key);
  CityServer().DeclineFriendHelp(scenes);
  OnDeclineHelp();
}

// --- HelpManager

void HelpManager::Init(const std::optional<JsonObject>& assistance) {
  SocialController& social = TheSocial();
  social.AddOnLoggedIn(this, [this] {
    if (NetworkController::Instance) Refresh();  // a log-in may end while the game does
  });
  if (assistance) Parse(*assistance);
  social.OnFriendStatusChanged.Add(this, [this](Friend& other, FriendStatus, FriendStatus status) {
    if (status != FriendStatus::Removed) return;
    if (const auto left = Helpers.extract(other.PlayerId)) OnHelpRemoved(*left.mapped());
  });
  VorskMessenger& pushed = *NetworkController::Instance->VorskMessenger;
  pushed.Subscribe(VorskMessenger::MessageType::assist_key, this, [this](const JsonObject& message) {
    AddHelp(message.GetNonNullInt("friend_id"), message.GetNonNullInt("scene_id"),
            message["assist_key"].AsText());
    OnHelpUpdated();
  });
  pushed.OnUpdateData.Add(this, &HelpManager::Refresh);
}

void HelpManager::Refresh() {
  CityServer().GetAssistence({this, [this](const JsonObject& answer) {
                                Parse(answer);
                                OnHelpUpdated();
                              }});
}

void HelpManager::Parse(const JsonObject& assistance) {
  for (const auto& [sceneId, helps] : assistance.GetObject("available").value_or(JsonObject())) {
    if (helps.Kind() != JsonKind::Object) continue;
    for (const auto& [key, friendId] : helps.AsObject())
      AddHelp(friendId.ToInt(), JsonValue(sceneId).ToInt(), key);
  }
}

void HelpManager::AddHelp(int friendId, int sceneId, const std::string& key) {
  if (!HelpedEntity(sceneId) || !TheSocial().GetFriendById(friendId)) return;
  Ptr<HelpInfo>& info = Helpers[friendId];
  if (!info) {
    info = New<HelpInfo>(friendId);
    info->Init();
  }
  info->AddHelp(sceneId, key);
}

}  // namespace Ostrel
