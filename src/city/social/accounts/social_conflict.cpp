// Linking an account to a city, and what happens when it has one already.
#include "city/social/accounts/social_conflict.h"

#include <algorithm>

#include "app/start_controller.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/profile/profile_controller.h"
#include "city/social/accounts/account_windows.h"
#include "city/social/social_controller.h"
#include "city/windows/loading/loader_behaviour.h"
#include "city/windows/loading/loader_manager.h"
#include "city/windows/window_manager.h"
#include "savedata/document/user_profile_save_server_controller.h"

namespace Ostrel {

using namespace platform;

// Sends one link request and waits. The callback carries no result, so a return means only that
// the server has answered. Parameters are taken by value, since references could dangle while the
// coroutine is suspended.
static Task<> AttachAccount(Ptr<ISocial> account, bool bindRemote, std::optional<JsonArray> networks) {
  Completion<bool> answered;
  CityServer().AttachProfile(account->Social(), account->Id().value_or(""), bindRemote, networks,
                             {account, [answered]() mutable { answered.Set(true); }});
  co_await answered;
}

// Takes over the accounts only. Both conflicts are about the same city, so its data need not be
// merged.
void SocialConflict::Merge(const SocialConflict& conflict) {
  Socials.insert(Socials.end(), conflict.Socials.begin(), conflict.Socials.end());
}

void SocialConflict::LogOut() {
  for (const Ptr<ISocial>& account : Socials) account->LogOut();
}

Task<> SocialConflict::AttachProfilesOurs() {
  // Loops over a copy, because Merge may extend Socials while a request is awaited, which would
  // break the iteration.
  for (const Ptr<ISocial>& account : std::vector(Socials)) co_await AttachAccount(account, false, {});
}

// One request moves everything: the first account leads and the others go along as pairs of
// network and id. Three accounts give two pairs, a single one gives no list at all. Socials must
// not be empty.
Task<> SocialConflict::AttachProfilesTheirs() {
  const JsonArray others;
  for (std::size_t i = 1; i < Socials.size(); ++i)
    others.Add(JsonArray::Of(static_cast<int>(Socials[i]->Social()), Socials[i]->Id().value_or("")));
  co_await AttachAccount(Socials.front(), true, others.IsEmpty() ? std::nullopt : std::optional(others));
}

std::string SocialConflict::ToString() const {
  std::string accounts;
  for (const Ptr<ISocial>& account : Socials)
    accounts += (accounts.empty() ? "" : ", ") + account->ToBaseString();
  return Format("{}:[{}]", PlayerId, accounts);
}

// --- The controller's part

bool SocialController::HaveConflict(Socials social) const {
  return std::ranges::any_of(conflicts, [&](const auto& entry) {
    return std::ranges::count(entry.second->Socials, social, &ISocial::Social) > 0;
  });
}

// Asks the server which city the account belongs to, and returns a conflict only if the player has
// to choose. The account must have an id by now, as it is dereferenced.
Task<Ptr<SocialConflict>> SocialController::AttachSocial(Ptr<ISocial> socialImpl) {
  Log("AttachSocial " + socialImpl->ToBaseString());
  Completion<JsonObject> checked;
  CityServer().CheckSocialLink(socialImpl->Social(), *socialImpl->Id(),
                               {this, [checked](const JsonObject& answer) mutable { checked.Set(answer); }});
  const JsonObject link = co_await checked;
  const std::optional<JsonObject> other = link.GetObject("socialPlayer");
  if (link.Contains("create")) {
    Log("AttachSocial contains 'create'");
  } else if (link.GetInt("playerId") == TheProfile().PlayerId) {
    Log("AttachSocial PlayerId equal to attached one");
  } else if (!other) {
    Log("AttachSocial not contains 'socialPlayer'");
  } else if (!other->Contains("lastActivity")) {
    // The other city shows no activity, so the account is attached to this one without a question.
    Log("AttachSocial not contains 'lastActivity'");
    co_await AttachAccount(socialImpl, false, {});
  } else {
    const auto conflict = New<SocialConflict>(link.GetNonNullInt("playerId"), *other, socialImpl);
    Log("AttachSocial return " + conflict->ToString());
    co_return conflict;
  }
  co_return nullptr;
}

// True means that the account belongs to this city, either without a conflict or because the
// player kept it. An unresolved conflict gives false and stays in the map for ResolveConflicts.
Task<bool> SocialController::Link(Ptr<ISocial> backEnd, bool resolveImmediatly) {
  const Ptr<SocialConflict> conflict = co_await AttachSocial(backEnd);
  if (!conflict) co_return true;
  // Keyed by the other city's player, so two accounts of the same city share one entry and lead to
  // one question. emplace leaves an existing entry as it is, and the new accounts are merged into
  // it.
  if (const auto [known, isNew] = conflicts.emplace(conflict->PlayerId, conflict); !isNew)
    known->second->Merge(*conflict);
  OnConflict(backEnd->Social());
  co_return resolveImmediatly&& co_await ResolveConflict(conflict->PlayerId, false) == PlayerDecision::Left;
}

Task<> SocialController::ResolveConflicts() {
  Log("ResolveConflicts");
  Log("ResolveConflictsRoutine");
  while (HaveConflict()) co_await ResolveConflict(conflicts.begin()->first, true);
}

Task<PlayerDecision> SocialController::ResolveConflict(int playerId, bool relogin) {
  Log(Format("ResolveConflict playerId: {} relogin: {}", playerId, relogin));
  // Holds the conflict beyond the erase below. The id must be in the map, or at throws.
  const Ptr<SocialConflict> conflict = conflicts.at(playerId);
  const auto choice = New<Vestra::RequestResult<PlayerDecision>>();
  TheWindows().OpenWindowOnTop(ChooseProfileWindow::PREFAB_PATH, ChooseProfileData{conflict, choice});
  // Suspended here until the window closes or its data is dropped.
  const PlayerDecision decision = co_await *choice;

  if (decision == PlayerDecision::Nothing) conflict->LogOut();
  // This does not come back, so the steps below run only for the other two decisions.
  if (decision == PlayerDecision::Right) co_await MoveToCityOf(conflict);
  if (decision == PlayerDecision::Left) {
    co_await conflict->AttachProfilesOurs();
    for (const Ptr<ISocial>& account : std::vector(conflict->Socials))
      if (relogin) co_await *LogIn(account->Social(), false, false);
  }
  // Erased before the listeners are told, so that they no longer find the conflict. This is also
  // what brings the loop in ResolveConflicts to its end.
  conflicts.erase(playerId);
  for (const Ptr<ISocial>& account : conflict->Socials) OnConflictResolved(account->Social());
  co_return decision;
}

Task<> SocialController::MoveToCityOf(Ptr<SocialConflict> conflict) {
  TheLoader().OpenLoadingScreen(LoaderType::LoadGame);
  // The device forgets the merge game of the city that it leaves.
  if (const auto cloud = Vestra::UserProfileSaveServerController::Instance) cloud->SendToServer();
  // The accounts already logged in move along. They are added at the end, so the conflict's own
  // account stays first and leads the request.
  for (const Ptr<ISocial>& account : loggedInSocials)
    if (account->Social() != Socials::Default) conflict->Socials.push_back(account);
  co_await conflict->AttachProfilesTheirs();
  co_await NextFrame();  // the network is still at its answer
  Vestra::StartController::Instance->LoadMainScene();
  // Waits for good, so that ResolveConflict does not go on to tell listeners in a city that is
  // being replaced.
  co_await Until([] { return false; });  // nothing more is to happen in the city that is left
}

}  // namespace Ostrel
