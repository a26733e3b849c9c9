#pragma once

#include "merge/shop/lobby_column_button.h"
#include "social/common/guide_bubbles.h"
#include "social/guilds/guild_controller.h"
#include "social/guilds/screens/guild_parts.h"
#include "ui/popups/base_popup.h"

namespace Vestra {

// The way to the guilds: a name first, and for a newcomer the choice between founding and joining.
void GoToGuild();
// False: the player has none. He is asked for one, and `then` follows when he has given it.
bool HasNicknameForGuild(Callback<> then);

// A bubble that is there at one step of the guilds' tutorial.
class GuideGuild final : public GuideUI {
 public:
  static void Describe(platform::Description<GuideGuild>);

  void OnOff(bool onOff) override;  // once off, it stays away for the next "on" too

 private:
  void OnWake() override;
  void OnEnable() override { MakeRoom(platform::RectTransform::Of(Object()).Height()); }
  void OnDisable() override { MakeRoom(0); }
  void MakeRoom(float height);

  GuildTutorialType _tutorialType{};
  platform::Ref<platform::RectTransform> list;  // if any: it ends above the bubble
};

class GuildButton final : public LobbyColumnButton {
 public:
  static void Describe(platform::Description<GuildButton>);

  bool CantEnable() override { return !_guildManager->IsGuildOpened(); }
  void SetObject(bool onOff) override;
  void OnButtonClicked() override;

 private:
  void Construct() override;
  platform::Task<> LoadGuildData();
  void SettingLogoIcon(int logo);

  platform::Ref<platform::Image> Image_SelectLogo;
  platform::Ref<GuideGuild> _tutorialGuild;
  platform::Need<GuildController> _guildManager;
};

// How many ask to join.
class GuildRedBadget final : public platform::Component {
 public:
  static void Describe(platform::Description<GuildRedBadget>);

 private:
  void OnWake() override;
  void OnCount(int value);

  platform::Ref<platform::Text> _textCount;
  platform::Need<GuildController> guilds_;
};

class GuideGuildPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<GuideGuildPopup>);

  void OnCreate();
  void OnJoin();
};

}  // namespace Vestra
