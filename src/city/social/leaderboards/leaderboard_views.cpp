#include "city/social/leaderboards/leaderboard_views.h"

#include "city/economy/level.h"
#include "city/hud/icons/icons_manager.h"
#include "city/profile/profile_controller.h"
#include "city/quests/events/promotion_hints.h"
#include "city/social/friend.h"
#include "city/social/social_controller.h"
#include "city/windows/widgets/avatar_behaviour.h"
#include "city/windows/widgets/timer_behaviour.h"
#include "city/windows/window_manager.h"
#include "city/windows/window_parts.h"
#include "core/helpers/scene_objects.h"
#include "core/resources/resources_manager.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "platform/ui/layout/layout.h"
#include "platform/ui/layout/rect_transform.h"

namespace Ostrel {

using namespace platform;

// --- A player

DESCRIBE(TopItem) {
  BASE(Component);
  FIELDS(avatar, name, level, score, icon);
}

void TopItem::Reset(std::string_view scoreIcon, const PlayerScore& playerScore) {
  score->SetText(std::to_string(playerScore.Score));
  IconsManager::Instance->SetItemIconToImage(*icon, scoreIcon);
  ProfileController& player = TheProfile();
  if (playerScore.PlayerId == player.PlayerId) {
    avatar->SetAvatar(player.Avatar());
    name->SetText(player.Name.empty() ? player.CityName : player.Name);
    level->SetText(std::to_string(player.Level->Value.Get()));
  } else if (const Ptr<Friend> rival = player.SocialController->GetFriendById(playerScore.PlayerId)) {
    avatar->SetAvatar(rival->Avatar);
    name->SetText(rival->Name());
    level->SetText(std::to_string(rival->Level));
  }
}

DESCRIBE(LeaderboardItem) {
  BASE(TopItem);
  FIELDS(awardHintPrefab, rankIcons, defaultBg, topBg, stars, rank, chestPanel, chestHintButton, playerButton,
         rankIcon, chestIcon, arrow, selfArrow);
}

void LeaderboardItem::Init(LeaderboardPanel& panel, std::string_view scoreIcon,
                           const PlayerScore& playerScore, const AwardTierData& awardTier) {
  const bool isOwn = playerScore.PlayerId == TheProfile().PlayerId;
  Reset(scoreIcon, playerScore);
  ShowRank(playerScore.Rank, isOwn);
  chestPanel->SetActive(!awardTier.Resources.empty());
  IconsManager::Instance->SetItemIconToImage(*chestIcon, awardTier.Icon);
  chestHintButton->OnClick.Add(this, [this, panel = Ref(panel), awards = awardTier.Resources] {
    SceneObject& hint = Instantiate(*awardHintPrefab, &Object());
    hint.Find<LeaderboardAwardHint>()->Init(awards, {chestHintButton->Object()});
    hint.SetParent(&panel->Object(), Keep::World);  // the list would cut it off
  });
  playerButton->SetInteractable(!isOwn);
  playerButton->OnClick.Add(this, [id = playerScore.PlayerId] {
    SocialController& social = TheSocial();
    social.FetchPlayers({id})->AddCompleted(
        social, [id] { TheWindows().OpenWindowOnTop("Prefabs/UI/Windows/MakeFriendsWindow", id); });
  });
}

void LeaderboardItem::ShowRank(int place, bool isOwn) {
  const bool hasMedal = place >= 1 && place <= std::ssize(rankIcons);
  rank->SetText(std::to_string(place));
  SetShown(*rankIcon, hasMedal);
  if (hasMedal) rankIcon->SetSprite(rankIcons[place - 1]);
  arrow->SetActive(!isOwn);
  selfArrow->SetActive(isOwn);
  defaultBg->SetActive(!isOwn && !hasMedal);
  topBg->SetActive(isOwn || hasMedal);
  stars->SetActive(hasMedal);
}

// --- The group

DESCRIBE(LeaderboardPanel) {
  BASE(Component);
  FIELDS(itemPrefab, rulesPrefab, rulesLayout, loaded, loading, top, layout, rulesButton);
  OPERATIONS(OpenRules);
}

void LeaderboardPanel::Init(GroupLeaderboard& shown) {
  leaderboard = shown;
  shown.Refreshed.Add(this, [this] {
    if (IsActive()) UpdateView();
  });
  if (IsActive()) OnEnable();
  const auto rivals = shown.FetchRivals();
  if (rivals->Done) return;
  rivals->AddCompleted(this, [this] {
    if (IsActive() && !leaderboard->IsRefreshing) UpdateView();
  });
}

void LeaderboardPanel::OnEnable() {
  const bool isThere = leaderboard && !leaderboard->IsRefreshing;
  loaded->SetActive(isThere);
  loading->SetActive(!isThere);
  if (isThere && refreshTime < leaderboard->RefreshTime) UpdateView();
}

void LeaderboardPanel::UpdateView() {
  refreshTime = leaderboard->RefreshTime;
  loaded->SetActive(true);
  loading->SetActive(false);
  Utils::DestroyImmediateAllChildren(*layout);
  const std::vector<PlayerScore>& scores = leaderboard->Scores;
  Ref<SceneObject> ownRow;
  for (const PlayerScore& score : scores) {
    SceneObject& row = Instantiate(*itemPrefab, &*layout);
    row.Find<LeaderboardItem>()->Init(*this, leaderboard->ScoreIcon, score,
                                      leaderboard->GetTierByRank(score.Rank));
    if (score.PlayerId == TheProfile().PlayerId) ownRow = row;
  }
  for (std::size_t place = 0; place < top.size(); ++place) {
    SetShown(*top[place], place < scores.size());
    if (place < scores.size()) ShowPlace(*top[place], scores[place]);
  }
  if (ownRow) Scroll(*ownRow);
}

// A tap on it tells what it wins.
void LeaderboardPanel::ShowPlace(TopItem& place, const PlayerScore& score) {
  place.Reset(leaderboard->ScoreIcon, score);
  Button& button = *place.Object().Find<Button>();
  button.OnClick.Clear();
  button.OnClick.Add(this, [tier = leaderboard->GetTierByRank(score.Rank)] {
    TheWindows().OpenWindowOnTop(AwardHintData(tier.Icon, tier.Resources));
  });
}

void LeaderboardPanel::Scroll(const SceneObject& ownRow) const {
  const VerticalGroup& rows = *layout->Find<VerticalGroup>();
  RectTransform& content = RectTransform::Of(*layout);
  const float height = RectTransform::In(ownRow)->Height(), pitch = height + rows.Spacing(),
              view = content.ParentRect()->Height();
  const float all = pitch * layout->ChildCount() - rows.Spacing() + rows.Padding().top + rows.Padding().foot;
  const float centred = pitch * ownRow.SiblingIndex() + rows.Padding().top - (view - height) / 2;
  content.SetAnchoredPosition({0, std::clamp(centred, 0.0f, std::max(0.0f, all - view))});
}

void LeaderboardPanel::OpenRules() {
  Instantiate(*rulesPrefab, &*rulesLayout)
      .Find<TooltipPanel>()
      ->Init(TooltipPanel::OpenButtons{rulesButton->Object()});
}

DESCRIBE(LeaderboardWindow) {
  BASE(BaseWindow);
  FIELDS(panel);
}

void LeaderboardWindow::Init(const Data& data) {
  panel->Init(*data.Leaderboard);
  data.Leaderboard->ExpireTimer->OnTimer.Add(this, [this] { Close(); });
}

DESCRIBE(LeaderboardButton) {
  BASE(Component);
  FIELDS(button, timer);
}

void LeaderboardButton::FillColumn(SceneObject& column) {
  LeaderboardsController& contests = *TheProfile().LeaderboardsController;
  for (const Ptr<GroupLeaderboard>& board : contests.Leaderboards) {
    if (!board->AwardTimer->IsActive() && board->ExpireTimer->IsActive()) Create(*board, column);
  }
  contests.OnLeaderboardAwardTime.Add(
      column, [column = Ref(column)](GroupLeaderboard& board) { Create(board, *column); });
}

void LeaderboardButton::Create(GroupLeaderboard& board, SceneObject& column) {
  const auto made = ResourcesManagerExt::InstantiatePrefab<LeaderboardButton>(
      *ResourcesManager::Instance, board.ButtonPrefabPath, &column);
  made->Object().MoveFirst();
  made->timer->SetTimer(*board.ExpireTimer);
  made->button->OnClick.Add(
      made, [board = Ptr(board)] { TheWindows().OpenWindowOnTop(LeaderboardWindow::Data(*board)); });
  board.ExpireTimer->OnTimer.Add(made, [made] { made->Object().Destroy(); });
}

DESCRIBE(AwardHintWindow) {
  BASE(BaseWindow);
  FIELDS(itemPrefab, icon, layout);
}

void AwardHintWindow::Init(const Data& data) {
  IconsManager::Instance->SetItemIconToImage(*icon, data.Icon);
  AddResourceElements(data.Resources, *itemPrefab, *layout);
}

}  // namespace Ostrel
