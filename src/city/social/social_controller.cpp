#include "city/social/social_controller.h"

#include "city/config/languages/localization.h"
#include "city/feature_windows/message_window.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/net/vorsk_messenger.h"
#include "city/profile/profile_controller.h"
#include "city/social/accounts/account_windows.h"
#include "city/social/accounts/networks.h"
#include "city/social/friend.h"
#include "city/social/windows/friend_dialogs.h"
#include "city/windows/window_manager.h"
#include "core/collections/sequences.h"
#include "core/time/time_manager.h"
#include "platform/device/services.h"
#include "platform/files/key_value_file.h"
#include "telemetry/logger.h"

namespace Ostrel {

using namespace platform;
using Vestra::FirstOr;

namespace {

constexpr std::string_view SILENT_GPGS_LOGIN_ON_GAME_LOAD = "SILENT_GPGS_LOGIN_ON_GAME_LOAD";

Ptr<ISocial> CreateSocialImpl(Socials social) {
  if (social == Socials::Default) return New<DefaultSocial>();
  if (social == Socials::Facebook) return New<FacebookSocial>();
  if (social == Socials::GooglePlayGameServices) return New<GPGSSocial>();
  return {};
}

void OfferPictureOf(const Ptr<ISocial>& account) {
  const auto take = [account](PlayerDecision decision) {
    if (decision != PlayerDecision::Right) return;
    TheProfile().SetAvatarName(std::string(FacebookSocial::AVATAR_NAME));
    TheProfile().SetName(account->Name().value_or(""));
  };
  TheWindows().OpenWindowOnTop(ChooseAvatarWindow::PREFAB_PATH,
                               ChooseAvatarData{account, {ProfileController::Instance, take}});
}

bool IsClosedRequest(FriendStatus status) {
  return status >= FriendStatus::DeclinedFrom && status <= FriendStatus::IncomingRequestCancelled;
}

}  // namespace

void SocialController::Log(std::string_view line) { Logger::Report(Format("SocialController: {}", line)); }

Ptr<SocialController::LogInResult> SocialController::Init() {
  Log("Init");
  const auto result = LogIn(Socials::Default, true, false);
  using enum VorskMessenger::MessageType;
  VorskMessenger& pushed = *NetworkController::Instance->VorskMessenger;
  pushed.Subscribe(remove_friend, this, &SocialController::OnRemoveFriend);
  pushed.Subscribe(sent_request, this, &SocialController::OnSendRequest);
  pushed.Subscribe(accepted_request, this, &SocialController::OnAcceptedRequst);
  pushed.Subscribe(decline_request, this, &SocialController::OnDeclinedRequst);
  pushed.OnUpdateData.Add(this, &SocialController::UpdateData);
  return result;
}

void SocialController::InitAchievementsController() {
  Log("InitAchievementsController");
  achievementController = New<AchievementController>();
}

// Only the first load on a device may ask the player, and only on one that knows an account of his: who has
// none is not asked in the middle of his first minutes, but finds the log-in among the settings.
Task<> SocialController::OnGameLoad() {
  Log("OnGameLoad");
  Log(Format("OnGameLoadRoutine chinaDevice: {}", Localization::IsChinaDevice));
  if (Localization::IsChinaDevice) co_return;
  const bool silent = Preferences().GetInt(SILENT_GPGS_LOGIN_ON_GAME_LOAD, -1) == 1 ||
                      !Services::Instance()->playGames->KnowsAccount();
  Log(Format("OnGameLoadRoutine silentGpgs: {}", silent));
  Preferences().Set(SILENT_GPGS_LOGIN_ON_GAME_LOAD, 1);
  Preferences().Flush();
  co_await *LogIn(Socials::GooglePlayGameServices, silent, false);
  Log("OnGameLoadRoutine silentFb login");
  co_await *LogIn(Socials::Facebook, true, false);
}

void SocialController::Update() {
  for (const auto& [_, social] : std::map(pendingLoginSocials)) social->Update();
  for (const auto& social : std::vector(loggedInSocials)) social->Update();
}

// --- Log-ins

Ptr<SocialController::LogInResult> SocialController::LogIn(Socials social, bool silent,
                                                           bool resolveImmediatly) {
  Log(Format("LogIn {} silent: {} resolveImmediatly: {}", NameOf(social), silent, resolveImmediatly));
  if (const auto running = loggingInSocials.find(social); running != loggingInSocials.end()) {
    Log(Format("LogIn loggingInSocials.Contains {} => return {}", NameOf(social), running->second->Result));
    return running->second;
  }
  const auto result = loggingInSocials[social] = New<LogInResult>();
  RunLogIn(social, silent, resolveImmediatly, result).OwnedBy(this);
  return result;
}

Task<> SocialController::RunLogIn(Socials social, bool silent, bool resolveImmediatly,
                                  Ptr<LogInResult> result) {
  const bool success = co_await TryLogIn(social, silent, resolveImmediatly);
  if (!success) UpdateFriends(social, {});
  loggingInSocials.erase(social);
  pendingLoginSocials.erase(social);
  OnLoggedInInternal(social, success);
  result->OnResult(success);
}

Task<bool> SocialController::TryLogIn(Socials social, bool silent, bool resolveImmediatly) {
  Log(Format("CreateSocialImpl {}", NameOf(social)));
  const Ptr<ISocial> backEnd = CreateSocialImpl(social);
  if (!backEnd) co_return false;
  pendingLoginSocials[social] = backEnd;
  if (!co_await backEnd->LogIn(silent)) co_return false;
  if (backEnd->Id() && !co_await Link(backEnd, resolveImmediatly)) co_return false;
  if (auto* shown = dynamic_cast<GPGSSocial*>(backEnd.Get())) achievementController->SetPlatform(*shown);
  if (const auto list = co_await backEnd->GetFriends()) UpdateFriends(social, *list);
  loggedInSocials.push_back(backEnd);
  if (!silent && social == Socials::Facebook) OfferPictureOf(backEnd);
  co_return true;
}

Task<> SocialController::LogInAndResolve(Socials social) {
  Log(Format("LogInAndResolve {}", NameOf(social)));
  Log(Format("LogInAndResolveConflict {}", NameOf(social)));
  co_await *LogIn(social, false, true);
}

void SocialController::LogOut(Socials social) {
  Log(Format("LogOut {}", NameOf(social)));
  const Ptr<ISocial> backEnd = GetSocial(social);
  if (!backEnd) return;
  const auto* shown = dynamic_cast<IAchievementPlatform*>(backEnd.Get());
  if (shown && achievementController->Platform() == shown) achievementController->SetPlatform({});
  CityServer().DetachProfile(social, backEnd->Id().value_or(""));
  UpdateFriends(social, {});
  backEnd->LogOut();
  std::erase(loggedInSocials, backEnd);
  if (social == Socials::Facebook) TheProfile().SetRandomAvatar();
  OnLoggedOut(social);
}

Ptr<ISocial> SocialController::GetSocial(Socials social) const {
  return FirstOr(loggedInSocials, [&](const auto& backEnd) { return backEnd->Social() == social; }, {});
}

Ptr<FacebookSocial> SocialController::GetFacebookSocial() const {
  const Ptr<ISocial> account = GetSocial(Socials::Facebook);
  auto* facebook = dynamic_cast<FacebookSocial*>(account.Get());
  return facebook ? Ptr(*facebook) : nullptr;
}

SocialStatus SocialController::GetSocialStatus(Socials social) const {
  if (IsLoggedIn(social)) return SocialStatus::LoggedIn;
  return loggingInSocials.contains(social) ? SocialStatus::LoggingIn : SocialStatus::None;
}

void SocialController::TellLogIns(const Vestra::Callback<Socials, bool>& handler) const {
  Log("OnLoggedIn add");
  for (const auto& backEnd : std::vector(loggedInSocials)) {
    Log("OnLoggedIn already " + backEnd->ToBaseString());
    handler(backEnd->Social(), true);
  }
}

// --- The other players

FriendList SocialController::WithStatus(FriendStatus status) const {
  FriendList chosen = friends;
  std::erase_if(chosen, [&](const auto& entry) { return entry->Status() != status; });
  return chosen;
}

FriendList SocialController::RecommendedFriends() const { return WithStatus(FriendStatus::Recommended); }
FriendList SocialController::IncomingRequests() const { return WithStatus(FriendStatus::RequestedFrom); }
FriendList SocialController::OutgoingRequests() const { return WithStatus(FriendStatus::RequestedTo); }

Ptr<Friend> SocialController::GetFriendById(int playerId) const {
  return FirstOr(friends, [&](const auto& entry) { return entry->PlayerId == playerId; }, {});
}

Ptr<Friend> SocialController::Bot() const {
  return FirstOr(friends, [](const auto& entry) { return entry->Type == FriendType::Bot; }, {});
}

Ptr<Friend> SocialController::GetHelpableFriend() const {
  const Ptr<Friend> bot = Bot();
  return FirstOr(
      friends, [](const auto& entry) { return entry->Type != FriendType::Bot && entry->CanBeHelped(); },
      bot && bot->CanBeHelped() ? bot : nullptr);
}

bool SocialController::CanHelpAnyFriend() const {
  return std::ranges::any_of(friends, [](const auto& entry) { return entry->CanBeHelped(); });
}

void SocialController::UpdateData() {
  Log("UpdateData");
  Refresh().OwnedBy(this);
  lastUpdateFriendDate = DateTime::Now();
}

Task<> SocialController::UpdateDataByCb(Vestra::Callback<> cb) {
  if (DateTime::Now() - lastUpdateFriendDate >= UpdateInterval) {
    Log("UpdateData");
    co_await Refresh();
    lastUpdateFriendDate = DateTime::Now();
  }
  cb();
}

Task<> SocialController::Refresh() {
  Log("UpdateDataRoutine");
  const Ptr<ISocial> backEnd = GetSocial(Socials::Default);
  if (!backEnd) co_return;
  if (const auto list = co_await backEnd->GetFriends()) UpdateFriends(Socials::Default, *list);
}

void SocialController::AddFriendsOrUpdateExisting(Socials social, const FriendList& list) {
  TellMerged(Merge(social, list));
}

void SocialController::UpdateFriends(Socials social, const FriendList& list) {
  const FriendList before = friends;
  const int added = Merge(social, list);
  for (const Ptr<Friend>& entry : before) {
    const bool isListed =
        Vestra::Contains(list, entry->PlayerId, [](const auto& one) { return one->PlayerId; });
    // No list names those who were only fetched to be shown.
    if (entry->Social == social && !isListed && entry->Status() != FriendStatus::Other) entry->OnRemoved();
  }
  TellMerged(added);
}

int SocialController::Merge(Socials social, const FriendList& list) {
  int added = 0;
  for (const Ptr<Friend>& listed : list) {
    if (listed->PlayerId == TheProfile().PlayerId) continue;
    if (const Ptr<Friend> known = GetFriendById(listed->PlayerId)) {
      if (known->Social == social) known->Update(*listed);
      continue;
    }
    friends.push_back(listed);
    ++added;
    listed->OnStatusChanged.Add(this, [this, entry = Ref(*listed)](FriendStatus from, FriendStatus to) {
      OnStatusChanged(*entry, from, to);
    });
  }
  return added;
}

void SocialController::TellMerged(int added) {
  if (added > 0) OnFriendsCountChange(static_cast<int>(friends.size()));
  OnIncomingRequestsChanged();
}

void SocialController::OnStatusChanged(Friend& entry, FriendStatus oldStatus, FriendStatus newStatus) {
  static constexpr FriendStatus answered[] = {FriendStatus::Friend, FriendStatus::DeclinedTo,
                                              FriendStatus::IncomingRequestCancelled,
                                              FriendStatus::AcceptPending};
  if (Vestra::Contains(answered, newStatus)) OnIncomingRequestsChanged();
  if (newStatus == FriendStatus::Removed) std::erase(friends, Ptr(entry));
  OnFriendStatusChanged(entry, oldStatus, newStatus);
}

// Those whom the answer does not describe are left out.
void SocialController::AddFromShortInfo(const JsonObject& answer, const std::vector<int>& ids,
                                        FriendStatus status) {
  const auto info = answer.GetObject("info");
  if (!info) return;
  FriendList described;
  for (const int id : ids) {
    if (const auto record = info->GetObject(std::to_string(id)))
      described.push_back(New<Friend>(*record, status));
  }
  AddFriendsOrUpdateExisting(Socials::Default, described);
}

Ptr<Vestra::RequestResult<>> SocialController::FetchPlayers(const std::vector<int>& playersIds) {
  Log("FetchPlayers");
  std::vector<int> unknown = playersIds;
  std::erase_if(unknown, [&](int id) { return static_cast<bool>(GetFriendById(id)); });
  if (unknown.empty()) return New<Vestra::RequestResult<>>(Nothing());
  const auto result = New<Vestra::RequestResult<>>();
  CityServer().GetFriendsShortInfo(unknown, {this, [=, this](const JsonObject& answer) {
                                               AddFromShortInfo(answer, unknown, FriendStatus::Other);
                                               result->OnResult();
                                             }});
  return result;
}

// --- Invitation links

void SocialController::SendFriendRequest(std::string_view getFriendHash) {
  const auto take = [this](const JsonObject& answer) {
    const auto link = answer.GetObject("hashInfo");
    const auto& time = Vestra::TheTime();
    if (!link || time.ServerTimestampToClientTime((*link)["expiration"].ToLong()) < DateTime::Now())
      return MessageWindow::MakeOkMessage(Localization::Loc("#MOBILE_INVITE_TO_PLAY_EXPIRED"));
    const int id = (*link)["player_id"].ToInt();
    CityServer().GetFriendsShortInfo(
        {id}, {this, [this, id](const JsonObject& info) { OpenInvitation(id, info); }});
  };
  NetworkController::Instance->SendRequest(
      NetworkRequests::GetUserByHashRequest(getFriendHash, {this, take}));
}

void SocialController::OpenInvitation(int playerId, const JsonObject& shortInfo) {
  const Ptr<Friend> known = GetFriendById(playerId);
  if (!known || IsClosedRequest(known->Status()))
    AddFromShortInfo(shortInfo, {playerId}, FriendStatus::Other);
  if (playerId == TheProfile().PlayerId || GetFriendById(playerId))
    TheWindows().OpenWindowOnTop(MakeFriendsWindow::PREFAB_PATH, playerId);
}

// --- What the server tells by itself

void SocialController::OnAcceptedRequst(const JsonObject& message) {
  Log("OnAcceptedRequst");
  const Ptr<Friend> entry = GetFriendById(message["friend_id"].ToInt());
  if (!entry) return;
  entry->Update(FriendStatus::Friend);
  OnFriendsCountChange(static_cast<int>(friends.size()));
}

void SocialController::OnDeclinedRequst(const JsonObject& message) {
  Log("OnDeclinedRequst");
  if (const auto entry = GetFriendById(message["friend_id"].ToInt()))
    entry->Update(FriendStatus::DeclinedFrom);
}

void SocialController::OnRemoveFriend(const JsonObject& message) {
  Log("OnRemoveFriend");
  const Ptr<Friend> entry = GetFriendById(message["friend_id"].ToInt());
  if (!entry) return;
  entry->OnRemoved();
  OnFriendsCountChange(static_cast<int>(friends.size()));
}

void SocialController::OnSendRequest(const JsonObject& message) {
  Log("OnSendRequest");
  const int id = message["friend_id"].ToInt();
  CityServer().GetFriendsShortInfo({id}, {this, [this, id](const JsonObject& answer) {
                                            AddFromShortInfo(answer, {id}, FriendStatus::RequestedFrom);
                                          }});
}

SocialController& TheSocial() { return *ProfileController::Instance->SocialController; }

}  // namespace Ostrel
