#pragma once

#include "merge/shop/countdown.h"
#include "platform/ui/controls/input_field.h"
#include "social/common/social_widgets.h"
#include "social/guilds/screens/guild_entry.h"

namespace Vestra {

class ChatController;
class Guild_ChatListView;
class Guild_EmoticonViewView;
class GuildPanel_GuildCreateView;
class GuildPanel_GuildInfoView;
class GuildPanel_GuildJoinListView;
struct IIndicator;

// The screen of the guilds. Who has none founds or looks for one; a member talks and sees the others.
class GuildPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<GuildPopup>);
  static constexpr std::string_view ViewName = "Guild";

  // The pages of its two faces, in their order.
  enum class JoinTabType { Create, Join };
  enum class GuildTabType { Chat, GuildInfo };

  // Loads everything anew and shows the face that fits; below other popups it waits for its turn.
  static void Open(JoinTabType tab = JoinTabType::Join);
  static platform::Ref<GuildPopup> IfMade();

  void RefreshChat(bool keep);  // false: at its newest line
  void AddHisstoryChat();
  void RemoveChatData(const platform::Ptr<IGuildChatData>& record);
  void RefreshGuildMember();
  platform::Task<> LoadMembers();  // anew, wherever he is on this screen
  void SettingRequestTimer();
  static void SendEmoticon(int index);

  void OnBtnChat();
  void OnBtnEmoticon();
  void OnBtnChatDown() { RefreshChat(false); }
  void OnBtnEnergy();
  void OnBtnEnergyDisable();
  void OnBtnEnergyDelay();

 private:
  void Construct() override;
  void OnStartShow() override;
  void OnStartHide() override;
  platform::Task<> SetView(JoinTabType tab);
  platform::Task<> SetViewAsync();
  platform::Task<> LookWhetherLetIn();
  void SetTabController();
  void OnSelectionChange();
  void SetChatMenu(bool show);
  void RaiseChat();
  platform::Task<> ChatSendOn();
  void HideChatField();
  platform::Task<> RequestEnergy();

  platform::Ref<platform::SceneObject> goPanelJoin, goPanelGuild;
  platform::Ref<platform::PageView> ScrollRectJoin, ScrollRectGuild;
  platform::Ref<GuildPanel_GuildJoinListView> uiGuildJoinList;
  platform::Ref<GuildPanel_GuildInfoView> uiGuildInfo;
  platform::Ref<GuildPanel_GuildCreateView> uiGuildCreate;
  platform::Ref<Guild_ChatListView> uiGuildChatList;
  platform::Ref<Guild_EmoticonViewView> _uiViewGuildEmoticonView;
  platform::Ref<platform::RectTransform> goChatView;
  platform::Ref<platform::InputField> inputFieldChat;
  platform::Ref<platform::SceneObject> goChatInputField, goChatBtns, goServerConnecting, Btn_ChatDown;
  platform::Ref<platform::SceneObject> goEnergeOn, goEnergeOff, goEnergeDisable;
  platform::Ref<platform::Text> TxtRequestTime;
  platform::Ref<GuideGuild> _tutorialRequestEnergy;

  platform::Need<IIndicator> _indicator;
  platform::Need<GuildController> guilds_;
  platform::Need<ChatController> chat_;
  bool _isJoin = true, isAsking_ = false;
  std::optional<int> duePage_;  // where it begins when it next comes on the screen
  platform::Vector2 chatRest_;
  Countdown tabTimer;
};

// The third tab is that of the ranking, which is not open.
class Guild_TabControllerView final : public MagneticScrollTabController {
 public:
  static void Describe(platform::Description<Guild_TabControllerView>);

  void OnTabClicked(int tabIndex) override;
};

// Stands above the chat while the bingo runs.
class Guild_AnnouncementView final : public platform::Component {
 public:
  static void Describe(platform::Description<Guild_AnnouncementView>);

  void Go();

 private:
  void OnWake() override;

  platform::Ref<platform::RectTransform> _chatRect;  // it makes room
};

class Guild_EmoticonViewView final : public platform::Component {
 public:
  static void Describe(platform::Description<Guild_EmoticonViewView>);

  void SetView();
  void Hide() { Object().SetActive(false); }

 private:
  void OnWake() override;

  std::vector<platform::Ref<EmoticonItemView>> _uiItemGuildEmoticons;  // each has a button
};

}  // namespace Vestra
