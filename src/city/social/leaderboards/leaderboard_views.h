#pragma once

#include "city/profile/features/leaderboards.h"
#include "city/windows/base_window.h"

namespace platform {
class Image;
class Sprite;
class Template;
class Text;
}  // namespace platform

namespace Ostrel {

class AvatarBehaviour;
class BaseTimer;
class LeaderboardPanel;

// A player with his score: a place on the podium, and the heart of a row.
class TopItem : public platform::Component {
 public:
  static void Describe(platform::Description<TopItem>);

  void Reset(std::string_view scoreIcon, const PlayerScore& playerScore);

 private:
  platform::Ref<AvatarBehaviour> avatar;
  platform::Ref<platform::Text> name, level, score;
  platform::Ref<platform::Image> icon;
};

class LeaderboardItem final : public TopItem {
 public:
  static void Describe(platform::Description<LeaderboardItem>);

  void Init(LeaderboardPanel& panel, std::string_view scoreIcon, const PlayerScore& playerScore,
            const AwardTierData& awardTier);

 private:
  void ShowRank(int place, bool isOwn);

  platform::Ptr<platform::Template> awardHintPrefab;
  std::vector<platform::Ptr<platform::Sprite>> rankIcons;  // the medals
  platform::Ref<platform::SceneObject> defaultBg, topBg, stars, chestPanel, arrow, selfArrow;
  platform::Ref<platform::Text> rank;
  platform::Ref<platform::Button> chestHintButton, playerButton;
  platform::Ref<platform::Image> rankIcon, chestIcon;
};

// The scores of a group, scrolled to the player's own.
class LeaderboardPanel final : public platform::Component {
 public:
  static void Describe(platform::Description<LeaderboardPanel>);

  void Init(GroupLeaderboard& shown);
  void OpenRules();

 private:
  void OnEnable() override;
  void UpdateView();
  void ShowPlace(TopItem& place, const PlayerScore& score);
  void Scroll(const platform::SceneObject& ownRow) const;

  platform::Ptr<platform::Template> itemPrefab, rulesPrefab;
  platform::Ref<platform::SceneObject> rulesLayout, loaded, loading, layout;
  std::vector<platform::Ref<TopItem>> top;
  platform::Ref<platform::Button> rulesButton;
  platform::Ptr<GroupLeaderboard> leaderboard;
  std::optional<platform::DateTime> refreshTime;  // of the scores that it shows
};

struct LeaderboardWindowData : DefaultWindowInitializer {
  explicit LeaderboardWindowData(GroupLeaderboard& board)
      : DefaultWindowInitializer(board.WindowPrefabPath), Leaderboard(board) {}

  platform::Ptr<GroupLeaderboard> Leaderboard;
};

class LeaderboardWindow final : public BaseWindow, public IWindowFromData<LeaderboardWindowData> {
 public:
  static void Describe(platform::Description<LeaderboardWindow>);
  using Data = LeaderboardWindowData;

  using BaseWindow::Init;
  void Init(const Data& data) override;

 private:
  platform::Ref<LeaderboardPanel> panel;
};

// In the HUD, from the end of a contest until its board expires.
class LeaderboardButton final : public platform::Component {
 public:
  static void Describe(platform::Description<LeaderboardButton>);
  static void FillColumn(platform::SceneObject& column);  // now, and whenever a contest ends

 private:
  static void Create(GroupLeaderboard& board, platform::SceneObject& column);

  platform::Ref<platform::Button> button;
  platform::Ref<BaseTimer> timer;
};

struct AwardHintData : DefaultWindowInitializer {
  AwardHintData(std::string icon, Ostrel::Resources resources)
      : DefaultWindowInitializer("Prefabs/UI/Windows/AwardHintWindow/AwardHintWindow"),
        Icon(std::move(icon)),
        Resources(std::move(resources)) {}

  std::string Icon;
  Ostrel::Resources Resources;
};

// The awards for which an icon stands.
class AwardHintWindow final : public BaseWindow, public IWindowFromData<AwardHintData> {
 public:
  static void Describe(platform::Description<AwardHintWindow>);
  using Data = AwardHintData;

  using BaseWindow::Init;
  void Init(const Data& data) override;

 private:
  platform::Ptr<platform::Template> itemPrefab;
  platform::Ref<platform::Image> icon;
  platform::Ref<platform::SceneObject> layout;
};

}  // namespace Ostrel
