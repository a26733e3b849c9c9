/*
 * Declares the lobby's pack buttons as two families under LobbyColumnButton, with the starter
 * pack's button beside them. KeyedPackButton fixes how the entry is looked up and asks its
 * subclasses through IsOffered whether to offer it; they may also widen Refresh or replace the end
 * time. LobbyEventPackButton does the same for seasons through GetSeason, which supplies a view
 * and two package keys. A new button normally needs just the matching hook and its own Describe.
 */
#pragma once

#include "merge/shop/lobby_column_button.h"
#include "merge/shop/packs/event_packs.h"
#include "savedata/tables/shop/data_shop.h"

// The buttons of packs in the lobby.
namespace Vestra {

class LobbyEventController;
class QuestController;

// Begins the starter pack's days after its order, and is there until they are over or it is bought.
class StarterPackButton final : public LobbyColumnButton {
 public:
  static void Describe(platform::Description<StarterPackButton>);
  bool CantEnable() override;
  void OnButtonClicked() override;

 private:
  void Construct() override;
  platform::DateTime GetEndTime() override;
  TimeForm GetTimeForm() const override { return TimeForm::Starter; }
  platform::Task<> CheckOpenStarterPack(bool openPopup);

  // Construct already reads both of these, so they have to be filled in before it runs.
  platform::Need<UserData> userData_;
  platform::Need<QuestController> quests_;
};

// Of the pack that its template names. Without such an entry it stays away.
class KeyedPackButton : public LobbyColumnButton {
 public:
  static void Describe(platform::Description<KeyedPackButton>);
  // Final, so that no subclass can skip the check for a missing entry; conditions of their own
  // belong in IsOffered.
  bool CantEnable() final;
  void OnButtonClicked() override;

 protected:
  void Construct() override;
  platform::DateTime GetEndTime() override;
  // Called from CantEnable with an entry that was found, so an override needs no check for null.
  virtual bool IsOffered(const BaseShopData& pack) = 0;
  // Runs after purchases. An override should still call TrySetObject, or the button won't appear
  // or go.
  virtual void Refresh() { TrySetObject(); }
  bool HasTimeLeft();

  std::string _shopKey;
  platform::Need<ShopController> _shopManager;
};

// Offered once its quests are done and while something of it is left. A press opens the triple
// pack's popup, whatever event the entry names.
class TriplePackButton : public KeyedPackButton {
 public:
  static void Describe(platform::Description<TriplePackButton>);
  void OnButtonClicked() override;

 protected:
  void Construct() override;
  bool IsOffered(const BaseShopData& pack) override;
  void Refresh() override;

 private:
  void CheckRedDot();

  platform::Ref<platform::SceneObject> _goRedDot;
  platform::Need<QuestController> _questManager;
};

// The same while its event gives points.
class LobbyEventTriplePackButton final : public TriplePackButton {
 public:
  static void Describe(platform::Description<LobbyEventTriplePackButton>);

 private:
  void Construct() override;
  bool IsOffered(const BaseShopData& pack) override;
  platform::DateTime GetEndTime() override;

  LobbyEvent _lobbyEvent{};
};

// Offered while the pack or one of its parts can be bought and its saved end isn't past.
class MultiplePackButton final : public KeyedPackButton {
 public:
  static void Describe(platform::Description<MultiplePackButton>);

 private:
  bool IsOffered(const BaseShopData& pack) override;
};

// Stricter than the button above: the pack itself must be purchasable, and so must its follow-up
// if it has one.
class LobbyEventShopPackButton final : public KeyedPackButton {
 public:
  static void Describe(platform::Description<LobbyEventShopPackButton>);

 private:
  bool IsOffered(const BaseShopData& pack) override;
};

// Of the pack of a season, in the size that suits the player.
class LobbyEventPackButton : public LobbyColumnButton {
 public:
  static void Describe(platform::Description<LobbyEventPackButton>);
  using PackageType = LobbyEventPackPopup::PackageType;

  bool CantEnable() override;
  void OnButtonClicked() override;
  void Test_ShowPopup(PackageType packageType) const { ShowPopup(packageType); }

 protected:
  // The pointers own nothing, so the text behind them must outlive the struct, as string literals
  // do.
  struct Season {
    const char *view, *simple, *premium;
  };
  virtual Season GetSeason() const = 0;

 private:
  void Construct() override;
  void ShowPopup(PackageType packageType) const;

  LobbyEvent _lobbyEvent{};
  // Written by CantEnable and read by a press; None means that there is no package to show.
  PackageType _packageType = PackageType::None;
  platform::Need<LobbyEventController> _lobbyEventManager;
};

class ChristmasPackButton final : public LobbyEventPackButton {
 public:
  static void Describe(platform::Description<ChristmasPackButton>);

 private:
  Season GetSeason() const override;
};

class HalloweenPackButton final : public LobbyEventPackButton {
 public:
  static void Describe(platform::Description<HalloweenPackButton>);

 private:
  Season GetSeason() const override;
};

}  // namespace Vestra
