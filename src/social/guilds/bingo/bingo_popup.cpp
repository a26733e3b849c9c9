/*
 * Runs the guild bingo popup: the card with its missions and rewards, the ranking, and the
 * hand-over to the result popup after the round. The data belongs to GuildBingo::Instance; this
 * class asks the server through it, awaits the answer and redraws from BingoData and RankData.
 * Opening goes through SetBingoView, which shows the popup after LoadCard has succeeded, and
 * actions go through Submit and Claim, which share isBusy_ so that one runs at a time.
 * RefreshBingoView redraws the whole card and RefreshTopView the part that depends on the chosen
 * mission.
 */
#include "social/guilds/bingo/bingo_popup.h"

#include <algorithm>

#include "core/helpers/debug.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/info/item_info_popup.h"
#include "merge/guide/guide_hand.h"
#include "merge/presses.h"
#include "merge/quests/quest_needs.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "scene/game_time.h"
#include "social/guilds/screens/guild_popup.h"
#include "telemetry/analytics/events/social_events.h"
#include "ui/popups/dialog_popups.h"
#include "ui/popups/indicator.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;

namespace {

using Result = GuildBingo::PostResult;

constexpr TimeSpan freshFor = TimeSpan::Seconds(20);  // what the server has told
constexpr int tutorialSeen = 2;

// Gives an empty list when there is no main board in the save.
std::vector<std::string> GetMainBoardItemList() {
  const auto* const board = TheSave().DictBoardLocals.Find(MergeBoardIdent::Main);
  return board ? MergeBoardLocalExtensions::GetAllNormalItems(**board) : std::vector<std::string>();
}

// Column and row of the last of the items that a submission takes.
Vector2 CellOfLastTaken(ItemType type, int count) {
  // The board is stored by column but searched row by row, left to right. With a count of 2 and
  // matching items at column 3 row 0, column 1 row 1 and column 0 row 2, the result is column 1,
  // row 1. The main board must exist; Submit makes sure of it by asking CanSubmit first.
  const auto& columns = (*TheSave().DictBoardLocals.Find(MergeBoardIdent::Main))->BoardItems;
  Vector2 last;
  for (std::size_t row = 0; row < columns.at(0).size(); ++row) {
    for (std::size_t column = 0; column < columns.size(); ++column) {
      if (count == 0 || !MergeItemLocalAssistant::IsNormal(columns[column][row], type)) continue;
      --count;
      last = {static_cast<float>(column), static_cast<float>(row)};
    }
  }
  return last;
}

}  // namespace

void ShowBingoNetworkDialog() {
  DialogPopup::Instance->DialogForget("UIDownloadAsset_Desc_2", "Popup_title_networkerror", "Dialog_OK", true,
                                      false);
}

DESCRIBE(GuideGuildBingoPopup) { BASE(BasePopup); }

DESCRIBE(GuildBingoPopup) {
  BASE(BasePopup);
  FIELDS(pages, _textRemainTime, tutorialButton, tutorialMarker, generalInfo, needNotice, missionArea,
         findButton);
  FIELDS(sendButton, fullCardEffect, needText, currentText, progressText, pointText, goalText, missionIcon,
         progressSlider);
  FIELDS(cardGrid, cells, steps, rankList, rankTooltip, rankTooltipItems);
  OPERATIONS(OnMissionItemButtonClicked, OnMissionFindButtonClicked, OnMissionSendButtonClicked,
             OnTutorialButtonClicked);
}

void GuildBingoPopup::Construct() {
  pages->OnSelectionChanged.Add(this, [this](int page) {
    // SetBingoView jumps to page 0 before it shows the popup. Without this check that jump could
    // start a second SetBingoView from within the first.
    if (!IsShown()) return;
    if (page == 0) {
      SetBingoView().OwnedBy(this);
    } else {
      SetRankView().OwnedBy(this);
    }
  });
  GuildBingo::Instance->OnNextCard.Add(this, &GuildBingoPopup::TakeNextCard);
}

// Does not show the popup itself: SetBingoView does so when there is a card to show, or at once
// for a quest view without a guild.
void GuildBingoPopup::Open(ItemType selects, bool isQuestView) {
  const auto popup = UIViewController::GetView<GuildBingoPopup>(ViewName, false);
  popup->SetBingoView(selects, isQuestView).OwnedBy(popup);
}

void GuildBingoPopup::OpenResult() {
  const auto popup = UIViewController::GetView<GuildBingoPopup>(ViewName, false);
  popup->ShowEventEnd().OwnedBy(popup);
}

void GuildBingoPopup::OnStartShow() {
  BasePopup::OnStartShow();
  pages->CollectPages();
}

void GuildBingoPopup::OnFinishedShow() {
  // Steps 0 and 1 both count as new. Pressing the tutorial button sets 2, and the marker and hand
  // stay away from then on.
  const bool isNew = GuildBingo::Saved().tutorialStep < tutorialSeen;
  Switch(tutorialMarker, isNew);
  if (isNew && IsShown()) GuideHandClick::Spawn(*tutorialButton);
}

void GuildBingoPopup::OnStartHide() {
  // The hand is shared with other guides, so it is taken away just when it points at this popup's
  // button.
  if (GuideHandClick::IsEquals(*tutorialButton)) GuideHandClick::Despawn();
  Switch(tutorialMarker, false);
  BasePopup::OnStartHide();
}

void GuildBingoPopup::OnTutorialButtonClicked() {
  PlayClick();
  GuildBingo::Saved().tutorialStep = tutorialSeen;
  UIViewController::ShowView("GuideGuildBingo");
}

// True means that the player has no guild and has been sent to the guild popup, so the caller must
// stop there.
bool GuildBingoPopup::GoesToGuilds() {
  if (!PlayerGuildId().empty()) return false;
  Close();
  GuildPopup::Open();
  return true;
}

// --- The card

Task<bool> GuildBingoPopup::SetBingoView(ItemType selects, bool isQuestView) {
  // A player without a guild may still look in from a quest. Both the way to the guilds and the
  // request are skipped for him, so there may be no card below.
  const bool isGuest = isQuestView && PlayerGuildId().empty();
  if (!isGuest && (GoesToGuilds() || !co_await LoadCard())) co_return false;
  const GuildBingo& bingo = *GuildBingo::Instance;
  // An item that no mission asks for leaves the earlier choice as it was.
  if (const auto mission = bingo.MissionFor(selects)) selected_ = mission->mid;
  if (!IsOpen()) {
    pages->JumpTo(0);
    Show();
  }
  Switch(cardGrid, bingo.BingoData.has_value());
  if (bingo.BingoData) {
    RefreshBingoView();
  } else {
    Write(_textRemainTime, "-");
  }
  co_return true;
}

// False: there is none, and the popup has closed.
Task<bool> GuildBingoPopup::LoadCard() {
  const auto busy = _indicator->ScopeLock();
  GuildBingo& bingo = *GuildBingo::Instance;
  // Taken before the request, so the 20 seconds run from when it was sent: a card asked for at
  // 12:00:00 is used again up to 12:00:20.
  const DateTime now = AppUtils::GetGameTime();
  if (bingo.BingoData && now <= _postGuildBingoInfoAvailableTime) co_return true;
  const Result result = co_await bingo.PostGuildBingoInfo();
  // The end of the event is no failure here as long as a card is held, since ShowEventEnd still
  // needs to show it.
  if (!bingo.BingoData || (result != Result::Success && result != Result::EventEnd)) {
    Close();
    ShowBingoNetworkDialog();
    co_return false;
  }
  _postGuildBingoInfoAvailableTime = now + freshFor;
  co_return true;
}

// The cell that he has chosen asks for something else on this one.
void GuildBingoPopup::TakeNextCard() {
  selected_.reset();
  if (!IsOpen()) return;
  RefreshBingoView();
  // The ranking page is open, and its list belongs to the card before.
  if (pages->SelectedIndex() > 0) SetRankView().OwnedBy(this);
}

void GuildBingoPopup::RefreshBingoView() {
  if (!GuildBingo::Instance->BingoData) return Debug::LogError("_bingoData is null");
  const GuildBingoData& card = *GuildBingo::Instance->BingoData;
  // Comes before Celebrate, which compares the card with what the saved record knows as cleared.
  if (GuildBingo::Saved().bid != card.bid) {  // another save has been loaded
    GuildBingo::BeginSavedRecord(card.bid);
    Debug::LogFormat("Bingo / Reset ({})", card.bid);
  }
  // Started before RefreshTopView, which asks the countdown whether the send and find buttons may
  // show.
  countdown_.Start(*this, _textRemainTime, GuildBingo::Instance->BingoEndTime,
                   {this, [this] {
                      Write(_textRemainTime, AppUtils::I2Format("Tooltip_EventEnd"));
                      RefreshTopView();
                    }});
  // Views and card entries are matched by position, so the card must have at least as many entries
  // as there are views.
  for (std::size_t i = 0; i < steps.size(); ++i) steps[i]->SetView(*this, card.rewardInfo[i]);
  for (std::size_t i = 0; i < cells.size(); ++i) cells[i]->SetView(*this, card.missionInfo[i]);
  RefreshTopView();
  Celebrate();
}

// Whatever has been cleared since this device last showed the card.
void GuildBingoPopup::Celebrate() {
  GuildBingo& bingo = *GuildBingo::Instance;
  // Asks and records in one go, so each mission or step is celebrated once per saved record. It
  // must be called after the test for being cleared, or an unfinished one would be recorded and
  // get no effect later.
  const auto isNew = [](std::vector<int>& known, int number) {
    if (std::ranges::count(known, number) > 0) return false;
    known.push_back(number);
    return true;
  };
  for (const GuildBingo::Mission& mission : bingo.BingoData->missionInfo) {
    if (GuildBingo::IsMissionCleared(mission) && isNew(bingo.Saved().clearedMissions, mission.mid))
      cells.at(mission.mid)->ShowCompleteEffect();
  }
  std::optional<int> last;
  for (int step = 0; step <= GuildBingo::WholeCard; ++step) {
    // Steps run upwards, so last ends as the highest new one: if 2 and 5 are new, both play their
    // effect and 5 alone is posted.
    if (!bingo.IsBingoCleared(step) || !isNew(bingo.Saved().clearedBingos, step)) continue;
    steps[step]->ShowCompleteEffect();
    last = step;
  }
  if (!last) return;
  bingo.PostGuildSetBingo(*last).OwnedBy(this);
  // With the round over, a player without a single point gets the plain sound instead of the
  // full-card show.
  const bool isForPlayer = bingo.BingoData->my_point != 0 || !_isShowEndPopup;
  if (*last != GuildBingo::WholeCard || !isForPlayer) return PlaySfx(SFX::xu_daduile_xian_wanquande);
  PlaySfx(SFX::xu_daduile_quanbu_wanquande);
  Switch(fullCardEffect, true);
  InSeconds(5, this, [this] { Switch(fullCardEffect, false); });
}

// Points into the card, so it must not be kept across an await that may replace the card. A
// mission's mid is also its position in missionInfo and among the cells.
const GuildBingo::Mission* GuildBingoPopup::Selected() const {
  const auto& card = GuildBingo::Instance->BingoData;
  return card && selected_ ? &card->missionInfo.at(*selected_) : nullptr;
}

// Looks at the main board, whichever board is open.
bool GuildBingoPopup::CanSubmit(const GuildBingo::Mission& mission) {
  const ItemType type = GuildBingo::ItemOf(mission);
  return type != ItemType::None && CountUsableItems(MergeBoardIdent::Main, type) >= mission.goal_cnt;
}

void GuildBingoPopup::RefreshTopView() {
  const GuildBingoData& card = *GuildBingo::Instance->BingoData;
  Switch(needNotice, !GuildBingo::Instance->HasEnoughPoints());
  Say(needText, "UIGuildBingo_Text4", card.need_point);
  Write(currentText, Format("({}/{})", card.my_point, card.need_point));
  // With nothing chosen, selected_ equals no number and all cells are shown unselected.
  for (int mid = 0; const Ref<GuildBingoMissionItemView>& cell : cells) cell->SetSelected(selected_ == mid++);

  const GuildBingo::Mission* const mission = Selected();
  Switch(generalInfo, !mission);
  Switch(missionArea, mission);
  if (!mission) return;
  missionIcon->SetSprite(GuildBingoPrizeView::GetSprite(mission->goal_id, mission->goal_cnt));
  Write(goalText, GuildBingoPrizeView::CountText(mission->goal_id, mission->goal_cnt));
  // Cast before dividing, so 3 of 4 gives 0.75 and not 0. Progress beyond the goal stays at a full
  // bar.
  progressSlider->SetNormalizedValue(
      Clamp01(static_cast<float>(mission->progress) / static_cast<float>(mission->goal_progress)));
  Write(progressText, GuildBingo::IsMissionCleared(*mission)
                          ? AppUtils::I2Format("UIGuildBingo_Completed")
                          : Format("{}/{}", mission->progress, mission->goal_progress));
  Write(pointText, Format("+{}", GuildBingo::PointsFor(*mission)));
  // While the countdown runs one of the two buttons shows: send if the board holds enough items,
  // find if not. Afterwards both are off.
  const bool isRunning = countdown_.IsRunning();
  Switch(sendButton, isRunning && CanSubmit(*mission));
  Switch(findButton, isRunning && !CanSubmit(*mission));
}

// A second press on the chosen cell clears the choice: with 4 chosen, pressing 4 leaves none and
// pressing 7 moves on to 7.
void GuildBingoPopup::OnMissionClicked(int mid) {
  selected_ = selected_ == mid ? std::nullopt : std::optional(mid);
  RefreshTopView();
}

void GuildBingoPopup::OnMissionItemButtonClicked() {
  PlayClick();
  if (const auto mission = Selected()) ItemInfoPopup::CheckAndShow(GuildBingo::ItemOf(*mission));
}

void GuildBingoPopup::OnMissionFindButtonClicked() {
  PlayClick();
  ScreenController& screens = *ScreenController::Instance;
  if (screens.ScreenState().Get() == ScreenState::Lobby) CountPress(LobbyPress::Find);
  // Changes the screen unless the main board is already there; the popups are hidden either way.
  if (screens.ScreenState().Get() != ScreenState::MissionGame ||
      MergeBoardController::Current() != MergeBoardIdent::Main) {
    screens.Transition(ScreenState::MissionGame,
                       {MergeBoardController::Instance,
                        [] { MergeBoardController::Instance->Init(MergeBoardIdent::Main); }});
  }
  _viewManager->HideAll();
}

// True for Success alone. An ended event or a reward already given redraws the card instead of
// blaming the network.
bool GuildBingoPopup::TakeResult(Result result) {
  if (result == Result::Success) return true;
  if (result == Result::EventEnd || result == Result::AlreadyRewarded) {
    RefreshBingoView();
  } else {
    ShowBingoNetworkDialog();
  }
  return false;
}

Task<> GuildBingoPopup::Submit() {
  PlayClick();
  if (GoesToGuilds()) co_return;
  // isBusy_ is set by the last test, after the others have passed. Placed earlier, a refused press
  // would leave it set and block later ones.
  if (!Selected() || !CanSubmit(*Selected()) || std::exchange(isBusy_, true)) co_return;
  const auto busy = _indicator->ScopeLock();
  // Copied, because the card may change while the server answers. The cell is also found now, as
  // the submission takes the items off the board.
  const GuildBingo::Mission mission = *Selected();
  const ItemType type = GuildBingo::ItemOf(mission);
  const Vector2 cell = CellOfLastTaken(type, mission.goal_cnt);
  GuildBingo& bingo = *GuildBingo::Instance;
  const Result result = co_await bingo.PostGuildBingoSubmit(mission.mid, GetMainBoardItemList());
  isBusy_ = false;
  if (!TakeResult(result)) co_return;
  GuildBingo::Saved().isEventParticipated = true;
  Debug::LogFormat("宾果/参与检查 ({})", GuildBingo::Saved().bid);
  RefreshBingoView();
  SaveEverywhere();
  cells[mission.mid]->ShowSubmitEffect(bingo.BingoData->get_point);
  // The points have changed, so the next look at the ranking must ask the server again, even
  // within the 20 seconds.
  _postGuildBingoRankAvailableTime = {};
  PlaySfx(SFX::xu_waihui_gonghui_daduile_toubi);
  AnalyticsController::LogEvent_GUILD_MISSION_BINGO(GuildController::Instance->Guild(), bingo.BingoData->bid,
                                                    cell.x, cell.y, type);
}

bool GuildBingoPopup::OnRewardClicked(int step) {
  if (!GuildBingo::Instance->HasEnoughPoints()) {
    // Finishes the last nudge first, so that quick presses do not add up and leave the notice at a
    // wrong size.
    StopTweens(*needNotice, true);
    PunchScale(*needNotice, {0.1f, 0.1f, 0}, 0.2f);
  }
  // False tells the caller that there is nothing to claim for this step.
  if (!GuildBingo::Instance->IsClaimable(step)) return false;
  Claim(step).OwnedBy(this);
  return true;
}

Task<> GuildBingoPopup::Claim(int step) {
  if (GoesToGuilds()) co_return;
  if (std::exchange(isBusy_, true)) co_return;
  const auto busy = _indicator->ScopeLock();
  GuildBingo& bingo = *GuildBingo::Instance;
  // Copied before the await for the same reason as the mission in Submit; the first entry is used
  // for the analytics below.
  const std::vector<GuildBingoRewardData> rewards = bingo.BingoData->rewardInfo[step].rewardInfo;
  const Result result = co_await bingo.PostGuildBingoReward(step);
  isBusy_ = false;
  if (!TakeResult(result)) co_return;
  RefreshBingoView();
  steps[step]->ShowGetRewardEffect();
  PlaySfx(SFX::xu_waihui_binguotubiao_qingchu);
  ItemType item = ItemType::None;
  FromName(rewards.at(0).id, item);
  AnalyticsController::LogEvent_GUILD_MISSION_BINGO_REWARD(GuildController::Instance->Guild(),
                                                           bingo.BingoData->bid, step, item);
}

// --- The ranking

Task<> GuildBingoPopup::SetRankView() {
  if (GoesToGuilds()) co_return;
  const auto busy = _indicator->ScopeLock();
  GuildBingo& bingo = *GuildBingo::Instance;
  const DateTime now = AppUtils::GetGameTime();
  // The ranking has a time of its own, apart from the card's, and is fetched when there is none or
  // it is older than 20 seconds.
  if (!bingo.RankData || now > _postGuildBingoRankAvailableTime) {
    if (co_await bingo.PostGuildBingoRank() != Result::Success || !bingo.RankData)
      co_return ShowBingoNetworkDialog();
    _postGuildBingoRankAvailableTime = now + freshFor;
  }
  RefreshRankView();
}

void GuildBingoPopup::RefreshRankView() {
  const auto& ranking = GuildBingo::Instance->RankData;
  if (!ranking) return Debug::LogError("_rankData is null");
  Switch(rankTooltip, false);
  rankList->SetView(ranking->rankInfo);
}

void GuildBingoPopup::OnRankRewardClicked(const SceneObject& target, int rank) {
  constexpr float moves = 0.3f, stays = 3;
  const auto rewards = GuildBingo::Instance->RewardsOfRank(rank);
  // A rank without rewards also hides a tooltip left open by another rank.
  Switch(rankTooltip, rewards);
  if (!rewards) return;
  GuildBingoPrizeView::Fill(rankTooltipItems, *rewards);
  // Stops the shrinking that an earlier press has left waiting, which would otherwise close the
  // new tooltip too soon.
  StopTweens(*rankTooltip);
  rankTooltip->SetPosition(target.Position());
  rankTooltip->SetLocalScale({});
  ScaleTo(*rankTooltip, 1, moves);
  // Set up together with the growing, so the 3 seconds include it: full size is reached after 0.3
  // seconds and shrinking starts at 3.
  ScaleTo(*rankTooltip, 0, moves).Delayed(stays);
}

// --- After the round

Task<> GuildBingoPopup::ShowEventEnd() {
  // Makes LoadCard ask the server even if the card is fresh, since the result depends on the state
  // after the end.
  _postGuildBingoInfoAvailableTime = {};
  if (!co_await SetBingoView()) co_return;
  const auto& saved = GuildBingo::Saved();
  Debug::LogFormat("宾果/事件结束检查 ({}) / _userBingoData.isEndPopupShowed: {}", saved.bid,
                   saved.isEndPopupShowed);
  if (!GuildBingo::Instance->IsResultDue()) co_return;
  Debug::LogFormat("打开宾果游戏/事件结束弹出窗口 ({}) / _userBingoData.isEndPopupShowed: {}", saved.bid,
                   saved.isEndPopupShowed);
  // Set before the result popup opens, because the refresh after a claim runs Celebrate, which
  // reads it.
  _isShowEndPopup = true;
  const auto result = UIViewController::GetView<GuildBingoOverPopup>("GuildBingoOver", false);
  // After a successful claim the card behind is redrawn, so the steps just claimed show as taken.
  co_await result->ShowAsync({this, [this] { RefreshBingoView(); }});
}

}  // namespace Vestra
