#pragma once

#include <initializer_list>
#include <vector>

#include "platform/container/need.h"
#include "platform/loop/task.h"

namespace Vestra {

class GDEProfileImageData;
class QuestController;
class UserData;

enum class ProfileCondition {
  None,
  NeedLevel,
  NeedCompleteQuests,
  NeedItems,
  NeedLobbyObjects,
  NeedLocalEvents,
  NeedCompleteArea
};

// The pictures that the player can show as his own: what earns them, and the news of those he has earned.
class ProfileImageController final : public platform::Counted {
 public:
  static inline platform::Ref<ProfileImageController> Instance;
  using Row = GDEProfileImageData;
  using Rows = std::vector<platform::Ref<Row>>;

  static platform::Ref<Row> IsProfileImage(std::string_view key);  // its row, or none
  const Rows& GetList() const { return _profileImageDatas; }
  Rows GetOrderedList() const;  // his own first
  bool HasImage(int index) const;

  bool CheckCondition(const Row& row) const;
  bool CheckCondition(const Row& row, ProfileCondition condition) const;
  // Those that he has earned and that depend on one of these.
  void TryAddProfile(std::initializer_list<ProfileCondition> conditions, bool showPopup = true);
  void AddProfile(const Rows& rows, bool showPopup);

  static std::string GetDescription(int index);  // how to earn it
  static std::string GetDescription(const Row& row, ProfileCondition condition);

 private:
  void OnMade() override;
  Rows Earned() const;
  bool HasPlayed(const std::string& localEvent) const;
  platform::Task<> TryShowPopup(Rows rows);

  platform::Need<UserData> _userData;
  platform::Need<QuestController> _questManager;
  Rows _profileImageDatas;
};

}  // namespace Vestra
