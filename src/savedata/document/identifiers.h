#pragma once

#include "core/results/singletons.h"
#include "platform/stream/property.h"

namespace Vestra {

// The player's account at the game's backend.
class UidController final : public Singleton<UidController> {
 public:
  static constexpr std::string_view Key = "UserId";  // in the save file

  // The identifier was set.
  struct UserIdUpdate {
    static void Publish();
    static platform::Stream<platform::Nothing> Receive();  // once a frame
  };

  std::string Id;  // empty until it is known
  bool EmptyId() const { return Id.empty(); }

  void Init();
  void SetId(std::string id);

 protected:
  void OnMade() override { Init(); }

 private:
  static void InitId(const std::string& id);
};

// The player's guild. Only that there once was one outlasts the program.
class GuildIdController final : public Singleton<GuildIdController> {
 public:
  static constexpr std::string_view Key = "IsGuildJoin";  // among the device's preferences

  std::string Id;
  platform::Property<std::string> ReactiveId;
  int Logo = 0;
  platform::Property<int> ReactiveLogo;
  bool IsGuildJoined = false;  // at any time
  bool EmptyId() const { return Id.empty(); }

  void Init();
  void SetId(std::string id);  // an empty one: the player has no guild
  void SetLogo(int logo);

 protected:
  void OnMade() override { Init(); }
};

class DeviceIdController final : public Singleton<DeviceIdController> {
 public:
  std::string DeviceId;
  void Init();

 protected:
  void OnMade() override { Init(); }
};

}  // namespace Vestra
