/*
 * Turns the backend's notifications into inbox entries and carries the player's answers back.
 * GetRequestsList fetches a page, ParseNotifications sorts it by code, and FileGifts and
 * FileRequests attach the senders and put the entries into the inbox. Senders are looked up in the
 * friends book, which is why that must be filled first. When the player answers, the backend is
 * told first and the local books follow after it agrees, so a failed call leaves the entry there
 * to be tried again.
 */
#include "backend/session/nakama_session_api.h"
#include "backend/social/nakama_friend_api.h"
#include "core/helpers/debug.h"
#include "platform/data/json.h"
#include "social/friends/service/nakama_friend_service.h"

namespace Vestra {

using namespace platform;

NakamaFriendService::Perhaps<RequestList> NakamaFriendService::GetRequestsList() {
  if (!co_await SignedIn()) co_return std::nullopt;
  if (!_notifications.IsStale()) co_return _notifications.GetList(INBOX_LIMIT);
  // Gift senders are looked up among the friends and request senders among the pending, so the
  // book has to be filled before a page is parsed.
  if (!_friendsBook.IsPopulated() && !co_await FetchFriends()) co_return std::nullopt;

  const auto page = co_await NakamaFriendApi::Instance->GetNotifications(INBOX_LIMIT, _notificationCursor);
  if (!page) co_return std::nullopt;
  if (!page->notifications.empty()) {
    if (!co_await ParseNotifications(page->notifications)) co_return std::nullopt;
    // The cursor moves on after the page has been parsed. If parsing fails, the next call asks for
    // the same page again, and entries already filed are ignored by their keys.
    _notificationCursor = page->cursor;
  }
  co_return _notifications.GetList(INBOX_LIMIT);
}

// One that can't be read has no id, like any other that is of no use.
static FriendPayload::Gift GiftIn(const BackendNotification& notification) {
  try {
    return FromJson<FriendPayload::Gift>(notification.content);
  } catch (const Error&) {
    return {};
  }
}

NakamaFriendService::NotificationCategory NakamaFriendService::CategorizeNotifications(
    const Notifications& notifications) const {
  constexpr int accepted = -3, asks = -2, gives = 10;
  NotificationCategory category;
  // Notifications with another code than these three are passed over. The sender is noted by id
  // alone here; the user behind it is attached when the entry is filed.
  for (const BackendNotification& one : notifications) {
    if (one.code == accepted) {
      category.acceptedInvites.push_back({one.id, one.senderId});
    } else if (one.code == asks) {
      category.pendingInvites.emplace_back(New<FriendRequestModel>(nullptr, _myUser, one.id))->SenderId =
          one.senderId;
    } else if (one.code == gives) {
      const FriendPayload::Gift gift = GiftIn(one);
      if (one.senderId.empty() || gift.gift_id.empty()) {
        Debug::LogErrorFormat("Received gift [id={}] with invalid data: {}", one.id, one.content);
        continue;
      }
      category.gifts.emplace_back(New<GiftRequestModel>(nullptr, _myUser, one.id, gift))->SenderID =
          one.senderId;
    }
  }
  return category;
}

Task<bool> NakamaFriendService::ParseNotifications(Notifications notifications) {
  const NotificationCategory news = CategorizeNotifications(notifications);
  Ids answers;
  for (const AcceptedInvite& invite : news.acceptedInvites) answers.push_back(invite.notificationId);
  // Invitations that were accepted produce no inbox entry. They are consumed at the backend, and
  // if that works their senders move from pending to friends.
  if (co_await NakamaFriendApi::Instance->ConsumeNotifications(answers)) {
    for (const AcceptedInvite& invite : news.acceptedInvites) _friendsBook.AcceptPending(invite.friendId);
  }
  // Gifts are filed before the requests, whose senders may need another backend call: if that call
  // fails, the gifts are already in the inbox.
  FileGifts(news);
  if (!co_await FileRequests(news.pendingInvites)) co_return false;
  _notifications.SetLastUpdated(DateTime::UtcNow());
  co_return true;
}

// A gift stays his when the friend who sent it is none any more.
void NakamaFriendService::FileGifts(const NotificationCategory& news) {
  for (const auto& gift : news.gifts) {
    gift->From = _friendsBook.GetFriendById(gift->SenderID);
    _notifications.Add(gift);
  }
}

// Senders the book doesn't know are fetched in one call and entered as pending, so the second loop
// finds them there. If the lookup fails, no request of this batch is filed.
Task<bool> NakamaFriendService::FileRequests(std::vector<Ptr<FriendRequestModel>> requests) {
  Ids strangers;
  for (const auto& request : requests) {
    if (!_friendsBook.IsPending(request->SenderId)) strangers.push_back(request->SenderId);
  }
  if (!strangers.empty()) {
    const auto users = co_await NakamaFriendApi::Instance->GetUsers(strangers);
    if (!users) co_return false;
    for (const BackendUser& user : *users) _friendsBook.AddPendingReceived(UserModel::FromApiUser(user));
  }

  Ids missing, keys;
  for (const auto& request : requests) {
    request->From = _friendsBook.GetPending(request->SenderId);
    if (request->From) {
      _notifications.Add(request);
    } else {
      // The backend returned no user for this sender. Such a request could not be shown or
      // answered, so its notification is deleted at the backend and logged.
      missing.push_back(request->SenderId);
      keys.push_back(request->RequestKey);
    }
  }
  if (missing.empty()) co_return true;
  const auto connection = co_await NakamaSessionApi::Instance->Connected();
  co_await connection.client->DeleteNotifications(connection.session, keys);
  Debug::LogErrorFormat("Missing sender data in frined request Sender ID's: {} coming from notifications: {}",
                        ToJson(missing), ToJson(keys));
  co_return true;
}

Task<bool> NakamaFriendService::RespondFriendRequest(Ptr<FriendRequestModel> request,
                                                     FriendRequestResponseType responseType) {
  using enum FriendRequestResponseType;
  if (!co_await SignedIn()) co_return false;
  const Ref<NakamaFriendApi> backend = NakamaFriendApi::Instance;
  // Copies of the id and key serve the whole exchange. From must be set, as it is for requests
  // that came through FileRequests.
  const std::string sender = request->From->Id, key = request->RequestKey;
  RemoveCachedSuggestion(sender);
  if (responseType == ACCEPT) {
    if (!co_await backend->AcceptInvitation(sender, key)) co_return false;
    _notifications.Remove(key);
    _friendsBook.AcceptPending(sender);
    co_return true;
  }
  if (!co_await backend->DeclineInvitation(sender, key, responseType == REJECT_AND_BLOCK)) co_return false;
  _notifications.Remove(key);
  // A plain REJECT also removes the sender at the backend. REJECT_AND_BLOCK skips this, having
  // passed its wish to block with the decline above.
  if (responseType == REJECT && !co_await backend->RemoveFriend(sender)) co_return false;
  _friendsBook.RemovePending(sender);
  co_return true;
}

// Splits the given keys into those still in the backend's inbox, which are returned, and those
// gone from it, which are dropped locally too. No keys means no backend call and an empty result.
NakamaFriendService::Perhaps<NakamaFriendService::Ids> NakamaFriendService::StillWaiting(Ids giftKeys) {
  Ids inbox;
  // A cursor of its own starts at the first page and leaves _notificationCursor, the place of
  // GetRequestsList, untouched.
  std::string cursor;
  for (bool isLastPage = giftKeys.empty(); !isLastPage;) {
    const auto page = co_await NakamaFriendApi::Instance->GetNotifications(INBOX_LIMIT, cursor);
    if (!page) co_return std::nullopt;
    for (const BackendNotification& one : page->notifications) inbox.push_back(one.id);
    cursor = page->cursor;
    // A page that isn't full is the last. With a limit of 100, an inbox of 230 is read as 100, 100
    // and 30; one of 200 needs a third, empty page.
    isLastPage = page->notifications.size() < INBOX_LIMIT;
  }
  Ids waiting;
  for (const std::string& key : giftKeys) {
    if (std::ranges::count(inbox, key) > 0) {
      waiting.push_back(key);
    } else {
      _notifications.Remove(key);
    }
  }
  co_return waiting;
}

Task<bool> NakamaFriendService::RespondGiftRequest(Ids giftKeys) {
  // The gifts are consumed in one call, so on failure the inbox keeps them all.
  if (!co_await SignedIn() || !co_await NakamaFriendApi::Instance->ConsumeGifts(giftKeys)) co_return false;
  for (const std::string& key : giftKeys) _notifications.Remove(key);
  co_return true;
}

}  // namespace Vestra
