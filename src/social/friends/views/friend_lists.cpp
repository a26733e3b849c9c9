#include "social/friends/views/friend_lists.h"

#include <cmath>

#include "merge/presses.h"
#include "platform/object/described.h"
#include "platform/stream/timing.h"
#include "platform/ui/controls/input_field.h"
#include "savedata/social/friends_data_local.h"
#include "scene/game_time.h"
#include "scene/text_binding.h"
#include "social/common/notice_popups.h"
#include "social/common/social_widgets.h"
#include "social/friends/views/friend_rows.h"

namespace Vestra {

using namespace platform;

DESCRIBE(Friends_BaseListView) {
  BASE(Component);
  FIELDS(cellView, cellViewFake, cellViewSeparator, _scroller, nobody, currentFriendTabType);
}

static void PutScriptedFirst(std::vector<Ptr<IFriendData>>& rows) {
  std::ranges::stable_partition(rows, [](const auto& row) { return row->FriendType == FriendType::Fake; });
}

Friends_BaseListView::Rows Friends_BaseListView::RowsOf(const FriendsController::Friends& friends) {
  Rows rows;
  for (const auto& [id, friendly] : friends) rows.push_back(friendly);
  return rows;
}

// The rows stay as they are until the new ones are all there.
Task<> Friends_BaseListView::SetViewAsync() {
  switch (currentFriendTabType) {
    case FriendTabType::MyFriend:
      _datas = co_await LoadMyFriends();
      break;
    case FriendTabType::Recommended:
      _datas = RowsOf(co_await _friendsManager->GetRecommendedList());
      PutScriptedFirst(_datas);
      break;
    case FriendTabType::Received:
    case FriendTabType::Request:
      _datas = co_await LoadRequests();
      break;
    case FriendTabType::RemoveMyFriends:
      _datas = RowsOf(co_await _friendsManager->GetMyList());
      break;
    case FriendTabType::None:
      break;
  }
  ReloadData();
}

// He may have ended the friendship since the list was told. Or today's gift came from another device, or by
// another clock.
Task<> Friends_BaseListView::ExplainRefusedGift(Ptr<IFriendData> friendly, GiftErrorCode refusal) {
  if (refusal == GiftErrorCode::RecipientAlreadySent) {
    Saved().AddInteraction(friendly->UniqueID, std::string(FriendInteractions::Give));
    RefreshActiveCellViews();
    co_return SetButtons();
  }
  co_await _friendsManager->RefreshFriends();
  if (Saved().MyList.Contains(friendly->UniqueID)) {
    Social::ShowNetworkFailure();
  } else {
    RemoveData(*friendly);
    ShowToast("UIFriends_Parted");
  }
}

// First those who still get a present today, and among equals those whose present waits.
Task<Friends_BaseListView::Rows> Friends_BaseListView::LoadMyFriends() {
  Rows rows = RowsOf(co_await _friendsManager->GetMyPresentList());
  std::ranges::stable_partition(rows, [&](const auto& row) { return Saved().CanReceive(*row); });
  std::ranges::stable_partition(
      rows, [](const auto& row) { return row->CheckCanInteractionFriend(FriendInteractions::Give); });
  co_return rows;
}

Task<Friends_BaseListView::Rows> Friends_BaseListView::LoadRequests() {
  Rows received = RowsOf(co_await _friendsManager->GetReceivedList());
  PutScriptedFirst(received);
  const Rows sent = RowsOf(co_await _friendsManager->GetRequestList());

  Rows rows;
  const auto addSection = [&](std::string_view title, FriendRequestType type, const Rows& requests) {
    rows.push_back(
        New<FriendSeparatorData>(AppUtils::I2Format(title, Format("{}/20", requests.size())), type));
    rows.insert(rows.end(), requests.begin(), requests.end());
  };
  addSection("Text_RequestReceived", FriendRequestType::RequestReceived, received);
  addSection("Text_RequestSent", FriendRequestType::RequestSent, sent);
  co_return rows;
}

void Friends_BaseListView::RemoveData(const IFriendData& data) {
  const auto found = std::ranges::find(_datas, data.UniqueID, [](const auto& row) { return row->UniqueID; });
  if (found == _datas.end()) return;
  const auto place = static_cast<float>(found - _datas.begin());
  _datas.erase(found);
  ShowRows(_datas.empty() ? 0 : place / static_cast<float>(_datas.size()));
}

void Friends_BaseListView::ShowRows(float place) {
  if (nobody) nobody->SetActive(_datas.empty());
  _scroller->ReloadData(place);
}

void Friends_BaseListView::ChangeData(const Ptr<IFriendData>& data) {
  const auto found = std::ranges::find(_datas, data->UniqueID, [](const auto& row) { return row->UniqueID; });
  if (found != _datas.end()) *found = data;
}

std::vector<Ref<FriendsItemView>> Friends_BaseListView::RowsInView() const {
  std::vector<Ref<FriendsItemView>> rows;
  for (const Ref<ListCell>& cell : _scroller->ActiveCells()) {
    if (const auto row = cell->Object().Find<FriendsItemView>()) rows.push_back(row);
  }
  return rows;
}

Ref<FriendsItemView> Friends_BaseListView::RowOf(std::string_view id) const {
  for (const auto& row : RowsInView()) {
    if (row->GetData().UniqueID == id) return row;
  }
  return {};
}

float Friends_BaseListView::GetCellViewSize(RecyclingList&, int row) {
  return _datas[row]->FriendType == FriendType::Separator ? HeightOf(*cellViewSeparator)
                                                          : HeightOf(*cellView);
}

ListCell& Friends_BaseListView::GetCellView(RecyclingList& list, int row) {
  const Ptr<IFriendData> data = _datas[row];
  if (data->FriendType == FriendType::Separator) {
    FriendSeparatorItemView& title = list.TakeCell(cellViewSeparator);
    title.Object().SetName(Format("FriendSeparatorItemView_{}", row));
    title.SetView(*data);
    return title;
  }
  const bool isScripted = data->FriendType == FriendType::Fake;
  FriendsItemView& cell = list.TakeCell(isScripted ? Ref<FriendsItemView>(cellViewFake) : cellView);
  cell.Object().SetName(Format("{}FriendsItemView_{}", isScripted ? "Fake" : "", row));
  cell.SetView(*this, data);
  return cell;
}

// --- Suggestions

DESCRIBE(Friends_RecommendListView) {
  BASE(Friends_BaseListView);
  FIELDS(Text_Cooltime, InputField_Friend, Btn_Search, Btn_Refresh, Btn_Remove);
}

void Friends_RecommendListView::OnWake() {
  Btn_Search->OnClick.Add(this, &Friends_RecommendListView::OnSearchButtonClicked);
  Btn_Refresh->OnClick.Add(this, &Friends_RecommendListView::OnRefreshButtonClicked);
  Btn_Remove->OnClick.Add(this, [this] {
    if (CheckSearch()) SetViewAsync().OwnedBy(this);
  });
  InputField_Friend->OnEndEdit.Add(this, [this] {
    if (CheckSearch()) OnSearchButtonClicked();
  });
  InputField_Friend->OnValueChanged.Add(this, [this] { Btn_Remove->Object().SetActive(CheckSearch()); });
}

bool Friends_RecommendListView::CheckSearch() const { return !InputField_Friend->GetText().empty(); }

Task<> Friends_RecommendListView::SetViewAsync() {
  InputField_Friend->SetText("");
  co_await Friends_BaseListView::SetViewAsync();
  StartSearchCooltimer();
}

Task<> Friends_RecommendListView::SetViewSearchAsync() {
  const std::string searchInput = InputField_Friend->GetText();
  const auto found = co_await _friendsManager->GetRecommendedList(searchInput);
  if (searchInput != InputField_Friend->GetText()) co_return;  // the player wants something else by now
  _datas = RowsOf(found);
  ReloadData();
  StartSearchCooltimer();
}

void Friends_RecommendListView::OnSearchButtonClicked() {
  PlayClick();
  SetViewSearchAsync().OwnedBy(this);
}

void Friends_RecommendListView::OnRefreshButtonClicked() {
  if (SecondsToRefresh() > 0) return;
  PlayClick();
  (CheckSearch() ? SetViewSearchAsync() : SetViewAsync()).OwnedBy(this);
}

double Friends_RecommendListView::SecondsToRefresh() const {
  return FriendsController::reloadCooltimeSec_Recommend -
         _friendsManager->GetCoolTimeSec(FriendsViewType::Recommended);
}

void Friends_RecommendListView::StartSearchCooltimer() {
  if (searchTimer) searchTimer->Cut();
  if (!IsActive()) return;
  const double seconds = std::max(0.0, std::ceil(SecondsToRefresh()));
  searchTimer =
      AppUtils::createCountDownObservable(seconds).Subscribe(TiesWhileActive(), [self = this](double left) {
        self->Btn_Refresh->Object().SetActive(left <= 0);
        self->Text_Cooltime->SetText(left <= 0 ? "" : Format("{:.0f}", left));
      });
}

// --- Requests, and farewells

DESCRIBE(Friends_RequestListView) { BASE(Friends_BaseListView); }
DESCRIBE(Friends_RemoveListView) {
  BASE(Friends_BaseListView);
  FIELDS(Text_MainDesc, Text_MyFriends);
}

Task<> Friends_RemoveListView::SetViewAsync() {
  co_await Friends_BaseListView::SetViewAsync();
  Text_MainDesc->Object().SetActive(_datas.empty());
  AppUtils::I2Format(Text_MyFriends, "UINameKey_RemoveFriends", _friendsManager->CountText());
}

}  // namespace Vestra
