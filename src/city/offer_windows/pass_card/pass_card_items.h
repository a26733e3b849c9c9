#pragma once

#include "city/offer_windows/lotteries/scratch_card_window.h"

// The awards of a pass card, in its season and in its settlement.
namespace platform {
class RectTransform;
}

namespace Ostrel {

class PassCardTracks;

// What an award is and when it comes, or a word about its track.
class PassCardTipsPanel final : public TooltipPanel {
 public:
  static void Describe(platform::Description<PassCardTipsPanel>);

  static void ShowHint(const platform::Template& prefab, platform::SceneObject& openButton,
                       std::string_view key);
  // With the picture of a building or a decoration, if one is given.
  static void ShowAward(const platform::Template& prefab, platform::SceneObject& openButton,
                        const std::string& rewardName, const std::string& level, const Resource* pictured);

 private:
  static PassCardTipsPanel& Open(const platform::Template& prefab, platform::SceneObject& openButton);

  platform::Ref<platform::Text> _rewardName, _unlockShouldLevel, _commonPassCardHintLabel;
  platform::Ref<platform::Image> _buildingOrDecorationImage;
};

// One award of one level. It follows the level, the claims and the extra card.
class PassCardItem final : public platform::Component {
 public:
  static void Describe(platform::Description<PassCardItem>);

  void Init(PassCardTracks& tracks, int shownLevel, bool extra);
  void ShowLevel(int shownLevel);
  bool CanClaim() const;
  platform::Event<> OnStatusUpdated;
  platform::Button& MainButton() const;

  void GetAward();
  void OnClickTipsInfo();
  void ShowEntityHint();

 private:
  void OnDestroy() override;
  void UpdateAward();
  void UpdateStatus();
  const Resource& FirstAward() const;

  platform::Ref<platform::Image> icon;
  platform::Ref<platform::Text> nameLabel, countLabel;
  platform::Ref<WaitingButton> getButton;
  platform::Ref<platform::SceneObject> commonBg, extraBg, disableBg, lockImage, HasClaimImage,
      entityHintButton;
  platform::Ptr<platform::Template> entityDropTooltipPrefab, _tips;

  platform::Ptr<PassCardTracks> promotion;
  platform::Ptr<EntityData> MainEntityData;  // its building, if it has one
  int level = 0;
  bool isExtra = false, isInSeason = false;
};

// The number of a level, on another colour every five levels.
class PassCardLevelDisc final : public platform::Component {
 public:
  static void Describe(platform::Description<PassCardLevelDisc>);

  void Show(int level);

 private:
  platform::Ref<platform::Text> levelLabel;
  platform::Ref<platform::Image> _levelBg;
  std::vector<platform::Color> _levelColors;
};

// One level: its two awards, and the way to it and on from it.
class PassCardPairItem final : public platform::Component {
 public:
  static void Describe(platform::Description<PassCardPairItem>);

  void Init(PassCardTracks& tracks, int level);

  platform::Ref<PassCardItem> commonItem, extraItem;

 private:
  void Refresh();

  platform::Ref<platform::RectTransform> curProgress, nextProgress;  // the halves of the way beside it
  platform::Ref<PassCardLevelDisc> disc;
  platform::Ref<platform::SceneObject> CanClaimLevelImage;
  platform::Ptr<PassCardTracks> promotion;
  int stageLevel = 0;
};

// An award in the colour of its track.
class PassCardAwardItem final : public AwardItem {
 public:
  static void Describe(platform::Description<PassCardAwardItem>);

  void InitAward(const Resource& resource, bool isExtra, bool received);

 private:
  platform::Ref<platform::SceneObject> commonBg, extraBg;
};

}  // namespace Ostrel
