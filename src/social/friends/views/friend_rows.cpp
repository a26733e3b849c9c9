#include "social/friends/views/friend_rows.h"

#include "core/helpers/debug.h"
#include "core/resources/atlas_config.h"
#include "merge/economy/get_effect.h"
#include "merge/presses.h"
#include "merge/shop/shop_views.h"
#include "platform/loop/waits.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/input/button.h"
#include "savedata/document/identifiers.h"
#include "savedata/social/friends_data_local.h"
#include "scene/duration_texts.h"
#include "scene/game_time.h"
#include "social/common/guide_bubbles.h"
#include "social/common/notice_popups.h"
#include "social/friends/service/nakama_friend_service.h"
#include "social/friends/views/friend_lists.h"
#include "social/friends/views/friends_popups.h"
#include "telemetry/analytics/events/social_events.h"
#include "ui/popups/dialog_popups.h"

namespace Vestra {

using namespace platform;
using ShopViews::Switch;

// --- The mail

DESCRIBE(FXUIView) { BASE(Component); }

void FXUIView::OnInjected() {
  _image = Object().Find<Image>();
  _image->SetAlpha(0);
  _count.Values()
      .Map([](int holders) { return holders > 0; })
      .OnlyChanges()
      .Subscribe(this, [this](bool isHeld) { StartFX(isHeld).OwnedBy(this); });
}

Task<> FXUIView::StartFX(bool onOff) {
  if (onOff == currentOnOff) co_return;
  if (onOff) {
    Object().SetLocalScale(Vector3::One);
    Object().SetActive(true);
    FadeTo(*_image, 1, 0.2f);
  }
  co_await ScaleTo(Object(), 1.2f, 0.25f).Ended();
  co_await ScaleTo(Object(), onOff ? 1.0f : 0.0f, 0.25f).Ended();
  Object().SetActive(onOff);
  currentOnOff = onOff;
}

// --- What a row shows

DESCRIBE(FriendsItemView) {
  BASE(ListCell);
  FIELDS(Img_Profile, Icon_Get, Icon_Send, Text_User, Text_User2, Text_Level, Text_LatestAccesTime);
  FIELDS(Text_LatestAccesTime2, Text_GetGift, Text_Familiarity, Obj_Get, Obj_Familiarity, Btn_RemoveFriend);
  FIELDS(Text_GreenName, Btn_Gift, Btn_RequestFriend, Btn_ReceivedFriend, Btn_Send, Btn_Get, Btn_Request);
  FIELDS(Btn_RequestCancel, Btn_Remove, Btn_Accept, Btn_Reject, Btn_PresentOff, _transformSlider, _fxMail);
}

void FriendsItemView::OnWake() {
  Btn_Send->OnClick.Add(this, &FriendsItemView::OnSendGiftButtonClicked);
  Btn_Get->OnClick.Add(this, &FriendsItemView::OnGetGiftButtonClicked);
  Btn_Request->OnClick.Add(this, &FriendsItemView::OnRequestFriendButtonClicked);
  Btn_RequestCancel->OnClick.Add(this, &FriendsItemView::OnRequestCancelButtonClicked);
  Btn_Remove->OnClick.Add(this, &FriendsItemView::OnRemoveFriendButtonClicked);
  Btn_Accept->OnClick.Add(this, &FriendsItemView::OnAcceptFriendButtonClicked);
  Btn_Reject->OnClick.Add(this, &FriendsItemView::OnRejectFriendButtonClicked);
  if (Btn_PresentOff) Btn_PresentOff->OnClick.Add(this, [] { ShowToast("Friends_Gift_Sended_Tips_01"); });
}

void FriendsItemView::SetView(Friends_BaseListView& list, Ptr<IFriendData> friendly) {
  _uiViewFriendsBaseList = list;
  data = std::move(friendly);
  if (Img_Profile)
    Img_Profile->SetSprite(
        AtlasConfig::Instance->GetProfileIcon(data->User ? data->User->ProfileImage : data->ProfileImg));
  for (const auto& text : {Text_User, Text_User2}) AppUtils::I2SetFont(text, data->Name);
  AppUtils::I2SetFont(Text_Level, data->GetCurrentLevel());
  const double minutes =
      std::max(1.0, (AppUtils::GetGameTime() - DateTime(data->LatestAccessTime)).TotalMinutes());
  for (const auto& text : {Text_LatestAccesTime, Text_LatestAccesTime2})
    ShopViews::Say(text, "Text_LatestAccessTime2", AppUtils::GetOneDuration_Min(minutes));
  RefreshCellView();
}

void FriendsItemView::RefreshCellView() {
  UpdateFamiliarity();
  SetButtons();
}

void FriendsItemView::UpdateFamiliarity() {
  Text_Familiarity->SetText(std::to_string(data->GetFamiliarity()));
}

bool FriendsItemView::IsMyFriend() const { return Saved().MyList.Contains(data->UniqueID); }
bool FriendsItemView::HasPresent() const { return Saved().GetPresent(data->UniqueID) != nullptr; }

FriendsItemView::Standing FriendsItemView::GetStanding() const {
  const std::string& id = data->UniqueID;
  const bool isDue = data->CheckCanInteractionFriend(FriendInteractions::Give);
  const bool isAllowed = Saved().CheckInteraction(id, std::string(FriendInteractions::Give));
  Debug::LogFormat("[Friend_log] {} {} / {}", id, isDue ? "True" : "False", isAllowed ? "True" : "False");
  if (IsMyFriend())
    return {.isFriend = true, .canGive = isDue && isAllowed, .canReceive = Saved().CanReceive(*data)};
  const bool wasAsked = Saved().CheckRequestList(id);
  return {
      .asks = !wasAsked && id != UidController::Instance->Id, .wasAsked = wasAsked, .canBeAsked = !wasAsked};
}

void FriendsItemView::SetButtons() {
  const Standing is = GetStanding();
  const FriendsViewType list = _uiViewFriendsBaseList->GetFriendsViewType();
  const bool exchanges = is.isFriend && list == FriendsViewType::MyFriends;
  const bool isWeighed = is.isFriend && list == FriendsViewType::RemoveMyFriends;
  const bool receives = exchanges && is.canReceive, gives = exchanges && !is.canReceive;
  const bool suggests = list == FriendsViewType::Recommended,
             listsRequests = list == FriendsViewType::Request;

  Btn_Get->Object().SetLocalPosition({});
  Switch(Btn_Gift[Given], gives && !is.canGive);
  Switch(Btn_Gift[CanGive], gives && is.canGive);
  Switch(std::vector<Part>{Btn_Gift[CanReceive], Obj_Get, Text_GreenName, Btn_Get->Object()}, receives);
  Switch(std::vector{Text_LatestAccesTime2, Text_GetGift}, receives);
  Switch(std::vector{Text_LatestAccesTime, Text_User}, !receives);
  Switch(Obj_Familiarity, gives || isWeighed);
  Switch(Btn_ReceivedFriend, is.asks && listsRequests);
  Switch(Btn_RequestFriend[0], is.wasAsked && (suggests || listsRequests));
  Switch(Btn_RequestFriend[1], is.canBeAsked && suggests);
  Switch(Btn_RemoveFriend, isWeighed && data->CheckCanRemove());
}

Task<> FriendsItemView::GetEffectAsync() {
  SetButtons();
  return GetEffectController::Instance->GetAsync(Icon_Get->GetSprite(), Icon_Get->Object().Position(),
                                                 _transformSlider);
}

Task<> FriendsItemView::GetBGEffectAsync() {
  return MoveLocalXTo(Btn_Get->Object(), RectTransform::Of(Object()).Width() + 10, 0.25f).Ended();
}

Task<> FriendsItemView::SendEffectAsync() {
  PlaySfx(SFX::xu_fasong_liwu);
  SetButtons();
  const auto held = _fxMail->ScopeLock();
  co_await GetEffectController::Instance->GetAsync(Icon_Send->GetSprite(), Icon_Send->Object().Position(),
                                                   _fxMail->Object());
  co_await Seconds(0.25f);
}

// --- What real and scripted friends share

bool FriendsItemView::HasRoomForFriend() const {
  if (_friendsManager->IsMaxFriends()) Social::ShowDialog("UIFriends_MyListFull");
  return !_friendsManager->IsMaxFriends();
}

void FriendsItemView::AskToRemove() {
  const auto dialog = UIViewController::GetView<RequestPopup>("Request", false);
  if (!dialog) return;
  dialog->DialogForget(AppUtils::I2Format("UIDescKey_RemoveFriend", data->Name), "UIFriends_DeleteFriend",
                       "Dialog_OK", "Text_Cancel",
                       {this, [this, friendly = data] { Remove(friendly).OwnedBy(this); }});
}

void FriendsItemView::NoteGiven(const Friend& friendly) {
  friendly->AddInteraction(FriendInteractions::Give, true);
  _uiViewFriendsBaseList->ChangeData(friendly);
  UpdateFamiliarity();
  if (data == friendly) SendEffectAsync().OwnedBy(this);
  _uiViewFriendsBaseList->SetButtons();
}

void FriendsItemView::NoteReceived(const Friend& friendly) {
  Saved().TakePresent(*friendly);
  _uiViewFriendsBaseList->ChangeData(friendly);
  UpdateFamiliarity();
  if (data == friendly) GetEffectAsync().OwnedBy(this);
  if (const auto mine = _uiViewFriendsBaseList->Object().Find<Friends_MyListView>())
    mine->AddPresent(1, Btn_Get->Object().Position());
  _uiViewFriendsBaseList->SetButtons();
}

void FriendsItemView::MoveToRequests(const Friend& friendly) {
  _friendsManager->RemoveRecommend(*friendly);
  _uiViewFriendsBaseList->RemoveData(*friendly);
}

Task<> FriendsItemView::ShowChangedFriends() {
  co_await _uiViewFriendsBaseList->SetViewAsync();
  if (const auto popup = UIViewController::CheckView<FriendsPopup>("Friends")) popup->ReloadData();
}

// --- Real players

namespace {

// A failure is told to the player.
Task<bool> Succeeds(Task<bool> call) {
  const bool isDone = co_await call;
  if (!isDone) Social::ShowNetworkFailure();
  co_return isDone;
}

}  // namespace

void FriendsItemView::OnSendGiftButtonClicked() {
  if (!IsMyFriend()) return;
  PlayClick();
  const Ptr<FriendData> saved = *Saved().MyList.Find(data->UniqueID);
  if (!Saved().CanGive(*saved)) return;
  ++Saved().AppEventData.SendPresentCountYesterday;
  SendGift(data = saved).OwnedBy(this);
}

Task<> FriendsItemView::SendGift(Friend friendly) {
  const auto busy = _indicator->ScopeLock();
  const GiftErrorCode result = co_await TheFriendService().SendGiftToUser(friendly->User);
  const bool isSent = result == GiftErrorCode::Success;
  Debug::LogFormat("[Friend_log] SendGiftToUser Result: {}", isSent ? "True" : "False");
  if (isSent) {
    NoteGiven(friendly);
  } else {
    co_await _uiViewFriendsBaseList->ExplainRefusedGift(friendly, result);
  }
}

void FriendsItemView::OnGetGiftButtonClicked() {
  if (!IsMyFriend() || !HasPresent()) return;
  PlayClick();
  const Ptr<FriendData> saved = *Saved().MyList.Find(data->UniqueID);
  if (!Saved().CanReceive(*saved)) return;
  ++Saved().AppEventData.ReceivePresentCountYesterday;
  GetGift(data = saved).OwnedBy(this);
}

Task<> FriendsItemView::GetGift(Friend friendly) {
  const auto busy = _indicator->ScopeLock();
  const auto taken = co_await _friendsManager->TakePresents({friendly});
  if (!taken) {
    Social::ShowNetworkFailure();
  } else if (taken->empty()) {
    _uiViewFriendsBaseList->ChangeData(friendly);
    _uiViewFriendsBaseList->SetButtons();
  } else {
    NoteReceived(friendly);
  }
}

void FriendsItemView::OnRequestFriendButtonClicked() {
  if (IsMyFriend()) return;
  PlayClick();
  if (!HasRoomForFriend()) return;
  if (static_cast<int>(Saved().RequestList.Size()) >= FriendsController::MaxFriendRequestCount)
    return Social::ShowDialog("UIFriends_RequestListFull");
  const auto managing = UIViewController::CheckView<FriendsManagingPopup>("FriendsManaging");
  AnalyticsController::LogEvent_FRIENDS_SEND_REQUEST(managing && managing->GetRecommendList().CheckSearch());
  Request(data).OwnedBy(this);
}

Task<> FriendsItemView::Request(Friend stranger) {
  const auto busy = _indicator->ScopeLock();
  if (!co_await Succeeds(TheFriendService().InviteFriend(stranger->User))) co_return;
  Saved().AddtoRequestList(static_cast<FriendData&>(*stranger));
  MoveToRequests(stranger);
  ShowToast("Friends_Request_Sended_Tips_01");
}

void FriendsItemView::OnRequestCancelButtonClicked() {
  if (IsMyFriend()) return;
  PlayClick();
  (Saved().CheckRequestList(data->UniqueID) ? CancelRequest(data) : _uiViewFriendsBaseList->SetViewAsync())
      .OwnedBy(this);
}

Task<> FriendsItemView::CancelRequest(Friend stranger) {
  const auto busy = _indicator->ScopeLock();
  if (!co_await Succeeds(TheFriendService().RemoveFriend(stranger->UniqueID))) co_return;
  Saved().RequestList.Remove(stranger->UniqueID);
  co_await _uiViewFriendsBaseList->SetViewAsync();
}

void FriendsItemView::OnRemoveFriendButtonClicked() {
  if (!IsMyFriend()) return;
  PlayClick();
  AnalyticsController::LogEvent_FRIENDS_DELETE(data->LatestAccessTime);
  AskToRemove();
}

Task<> FriendsItemView::Remove(Friend friendly) {
  const auto busy = _indicator->ScopeLock();
  if (!co_await Succeeds(TheFriendService().RemoveFriend(friendly->UniqueID))) co_return;
  _uiViewFriendsBaseList->RemoveData(*friendly);
  _friendsManager->SetMyList(UserModelExtension::ConvertData(TheFriendService().Book().GetList()));
  co_await ShowChangedFriends();
}

void FriendsItemView::OnAcceptFriendButtonClicked() {
  if (IsMyFriend()) return;
  PlayClick();
  if (!HasRoomForFriend()) return;
  AnalyticsController::LogEvent_FRIENDS_RESPOND(true);
  Accept(data).OwnedBy(this);
}

Task<> FriendsItemView::Accept(Friend stranger) {
  const auto busy = _indicator->ScopeLock();
  if (!co_await Succeeds(TheFriendService().AcceptFriend(stranger->UniqueID))) co_return;
  Saved().RemoveReceivedList(*stranger);
  _uiViewFriendsBaseList->RemoveData(*stranger);
  _friendsManager->SetMyList(UserModelExtension::ConvertData(TheFriendService().Book().GetList()));
  // Who has taken his request back meanwhile is no friend by this: he has been asked instead.
  co_await _friendsManager->RefreshFriends();
  if (!Saved().MyList.Contains(stranger->UniqueID)) ShowToast("Friends_Request_Sended_Tips_01");
  co_await ShowChangedFriends();
}

void FriendsItemView::OnRejectFriendButtonClicked() {
  if (IsMyFriend()) return;
  PlayClick();
  AnalyticsController::LogEvent_FRIENDS_RESPOND(false);
  Reject(data).OwnedBy(this);
}

Task<> FriendsItemView::Reject(Friend stranger) {
  const auto busy = _indicator->ScopeLock();
  if (!co_await Succeeds(TheFriendService().RemoveFriend(stranger->UniqueID))) co_return;
  Saved().RemoveReceivedList(*stranger);
  _uiViewFriendsBaseList->RemoveData(*stranger);
  co_await _uiViewFriendsBaseList->SetViewAsync();
}

// --- Scripted friends. The lists hold their copies in the save.

DESCRIBE(FakeFriendsItemView) { BASE(FriendsItemView); }

FriendsItemView::Standing FakeFriendsItemView::GetStanding() const {
  using Status = FakeFriendStatus;
  return {.isFriend = Is(Status::Friend),
          .canGive = data->CheckCanInteractionFriend(FriendInteractions::Give),
          .canReceive = Saved().CanReceive(*data),
          .asks = Is(Status::Received),
          .wasAsked = Is(Status::Request),
          .canBeAsked = !Is(Status::None) && !Is(Status::Friend) && !Is(Status::Request)};
}

void FakeFriendsItemView::OnSendGiftButtonClicked() {
  if (!Is(FakeFriendStatus::Friend)) return;
  PlayClick();
  if (!Saved().CanGive(*data)) return;
  NoteGiven(data);
  Saved().TryTutorial(FriendsTutorial::Done);
}

void FakeFriendsItemView::OnGetGiftButtonClicked() {
  if (!Is(FakeFriendStatus::Friend)) return;
  PlayClick();
  if (!Saved().CanReceive(*data)) return;
  NoteReceived(data);
  Saved().TryTutorial(FriendsTutorial::SendPresentBtn);
}

void FakeFriendsItemView::OnRequestFriendButtonClicked() {
  if (Is(FakeFriendStatus::Friend)) return;
  PlayClick();
  if (!HasRoomForFriend()) return;
  Fake().SetFakeFriendStatus(FakeFriendStatus::Request);
  MoveToRequests(auto(data));
}

void FakeFriendsItemView::OnRequestCancelButtonClicked() {
  if (!Is(FakeFriendStatus::Request)) return;
  PlayClick();
  Fake().SetFakeFriendStatus(FakeFriendStatus::Reject);
  _uiViewFriendsBaseList->SetViewAsync().OwnedBy(this);
}

void FakeFriendsItemView::OnRemoveFriendButtonClicked() {
  if (!Is(FakeFriendStatus::Friend)) return;
  PlayClick();
  AskToRemove();
}

Task<> FakeFriendsItemView::Remove(Friend friendly) {
  const auto busy = _indicator->ScopeLock();
  static_cast<FakeFriendData&>(*friendly).SetFakeFriendStatus(FakeFriendStatus::Reject);
  _uiViewFriendsBaseList->RemoveData(*friendly);
  co_await ShowChangedFriends();
}

void FakeFriendsItemView::OnAcceptFriendButtonClicked() {
  Saved().TryTutorial(FriendsTutorial::ReceivePresentBtn);
  if (Is(FakeFriendStatus::Friend)) return;
  PlayClick();
  if (!HasRoomForFriend()) return;
  Fake().SetFakeFriendStatus(FakeFriendStatus::Friend);
  _uiViewFriendsBaseList->RemoveData(*data);
  ShowChangedFriends().OwnedBy(this);
}

void FakeFriendsItemView::OnRejectFriendButtonClicked() {
  Saved().TryTutorial(FriendsTutorial::ReceivePresentBtn);
  if (Is(FakeFriendStatus::Friend)) return;
  PlayClick();
  Fake().SetFakeFriendStatus(FakeFriendStatus::Reject);
  _uiViewFriendsBaseList->RemoveData(*data);
  _uiViewFriendsBaseList->SetViewAsync().OwnedBy(this);
}

// --- Titles

DESCRIBE(FriendSeparatorItemView) {
  BASE(ListCell);
  FIELDS(Text_Name, Img_BG, Text_NobodyHint);
}

void FriendSeparatorItemView::SetView(const IFriendData& separator) {
  Switch(Text_Name, !separator.Name.empty());
  Switch(Img_BG, !separator.Name.empty());
  if (separator.Name.empty()) return;
  AppUtils::I2SetFont(Text_Name, separator.Name);
  if (Text_NobodyHint) GetRequestListCount(separator.FriendRequestType).OwnedBy(this);
}

Task<> FriendSeparatorItemView::GetRequestListCount(FriendRequestType friendRequestType) {
  Switch(Text_NobodyHint, false);
  if (friendRequestType == FriendRequestType::None) co_return;
  const bool areReceived = friendRequestType == FriendRequestType::RequestReceived;
  const Ref<FriendsController> friends = FriendsController::Instance;
  const auto requests = co_await (areReceived ? friends->GetReceivedList() : friends->GetRequestList());
  AppUtils::I2Format(Text_NobodyHint,
                     areReceived ? "No_Friends_Request_Tips_01" : "Have_Not_Send_Friends_Request_01");
  Switch(Text_NobodyHint, requests.empty());
}

}  // namespace Vestra
