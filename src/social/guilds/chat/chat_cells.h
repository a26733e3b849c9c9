#pragma once

#include <map>

#include "social/guilds/chat/chat_records.h"
#include "social/guilds/screens/guild_parts.h"

namespace Vestra {

class GuildBingoPrizeView;
struct IIndicator;

// A row of the guild's talk. Any reload may give it another record, so what a tap sets going holds the record
// and belongs to the guild controller.
class GuildChatBaseItemView : public platform::ListCell {
 public:
  static void Describe(platform::Description<GuildChatBaseItemView>);

  void SetView(platform::Ptr<IGuildChatData> record);

 protected:
  virtual void Fill() = 0;
  template <class Record>
  Record& Data() const {
    return static_cast<Record&>(*_data);
  }

  platform::Ref<GuildFaceView> face;  // may be missing

 private:
  platform::Ref<platform::Text> txtName;  // too
  platform::Ptr<IGuildChatData> _data;
};

// A line, of the player or of somebody else.
class GuildChatTextItemView final : public GuildChatBaseItemView {
 public:
  static void Describe(platform::Description<GuildChatTextItemView>);

  float HeightFor(const std::string& line);  // asked of the template

 private:
  void Fill() override;

  platform::Ref<platform::Text> txtChat, txtTime;
  std::map<std::string, float> heights_;  // by the lines, in so wide a row
  float measuredWidth_ = 0;
};

class GuildChatEmoticonItemView final : public GuildChatBaseItemView {
 public:
  static void Describe(platform::Description<GuildChatEmoticonItemView>);

 private:
  void Fill() override;

  platform::Ref<platform::SceneObject> holder;
  platform::Ref<platform::Text> txtTime;
  platform::Ref<EmoticonItemView> shown_;
  int number_ = 0;
};

class GuildChatNoticeItemView final : public GuildChatBaseItemView {
 public:
  static void Describe(platform::Description<GuildChatNoticeItemView>);

 private:
  void Fill() override;

  platform::Ref<platform::SceneObject> goJoin, goLeave, goBan, goReject;
};

class GuildChatJoinItemView final : public GuildChatBaseItemView {
 public:
  static void Describe(platform::Description<GuildChatJoinItemView>);

  void OnYes() { Answer(true); }
  void OnNo() { Answer(false); }

 private:
  void Fill() override;
  void Answer(bool accepts);

  platform::Need<IIndicator> _indicator;
};

// A request for energy. That of somebody else has the buttons.
class GuildChatEnergyItemView final : public GuildChatBaseItemView {
 public:
  static void Describe(platform::Description<GuildChatEnergyItemView>);
  static constexpr int HELP_REWARD_COIN = 5;

  void OnHelp();

 private:
  void Fill() override;

  platform::Ref<platform::Text> txtCount;
  platform::Ref<platform::Slider> slider;
  platform::Ref<platform::SceneObject> BtnHelp, BtnHelpDisalbe, helpParticle;
};

class GuildChatPackageItemView final : public GuildChatBaseItemView {
 public:
  static void Describe(platform::Description<GuildChatPackageItemView>);

  void OnRecieve();

 private:
  void Fill() override;

  platform::Ref<platform::Text> txtPackName, txtInfinityTime;
  platform::Ref<platform::Image> imgJewel;
  platform::Ref<platform::SceneObject> goRecieve, goEnergy;
  std::vector<platform::Ref<platform::SceneObject>>
      goRibbon;  // by the last digit of the pack's key, from 1 on
};

class GuildChatBingoNoticeItemView final : public GuildChatBaseItemView {
 public:
  static void Describe(platform::Description<GuildChatBingoNoticeItemView>);

  void Go();

 private:
  void OnWake() override;
  void Fill() override;
  void ShowWhetherItRuns();

  platform::Ref<platform::SceneObject> _goType0, _goType1, _btnGo, _goComplete;
  platform::Ref<GuildBingoPrizeView> prize;
  int bid_ = 0;
};

}  // namespace Vestra
