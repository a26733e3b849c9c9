#pragma once

#include "city/config/progress/achievements_db.h"
#include "platform/loop/task.h"

namespace Ostrel {

// Where the player's achievements are shown: the game has no screen for them.
struct IAchievementPlatform {
  struct State {
    std::string id;
    double percent = 0;
    bool completed = false;
  };
  virtual platform::Task<bool> ReportProgress(std::string platformId, int percent) = 0;
  virtual platform::Task<std::vector<State>> LoadAchievements() = 0;        // how far the player is
  virtual platform::Task<std::vector<std::string>> LoadDescriptions() = 0;  // the ids of all that it shows

 protected:
  ~IAchievementPlatform() = default;
};

// Counts one kind of progress, which the city's server keeps.
class Achievement final : public platform::Counted {
 public:
  explicit Achievement(platform::Ptr<AchievementData> description);
  void Init();

  const platform::Ptr<AchievementData> Description;
  platform::Ref<IAchievementPlatform> Platform;

  void UpdateProgress(int diff);
  void ReportProgressToPlatform(bool completed, int percentCompleted);  // as it stands there
  void ReportProgressToPlatformIfNotReported();                         // it may stand there with nothing

 private:
  std::string Key() const { return platform::Format("Achievement{}", Description->Id); }
  int GetRealCount() const;  // what the city itself shows
  void StartTracking();
  void UpdatePlatformProgress();
  platform::Task<> Report(int percent);

  int count;
  std::optional<int> platformProgress;  // none before the platform has listed it
};

class AchievementController final : public platform::Counted {
 public:
  AchievementController();

  const platform::Ref<IAchievementPlatform>& Platform() const { return achievementPlatform; }
  void SetPlatform(platform::Ref<IAchievementPlatform> value);  // may be empty

 private:
  platform::Task<> LoadAchievements();
  platform::Task<> LoadDescriptions();
  std::vector<platform::Ptr<Achievement>> ListedAs(std::string_view platformId) const;

  std::vector<platform::Ptr<Achievement>> achievementsList;
  platform::Ref<IAchievementPlatform> achievementPlatform;
};

}  // namespace Ostrel
