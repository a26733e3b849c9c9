#pragma once

#include <optional>
#include <vector>

#include "city/config/resource.h"
#include "platform/loop/time.h"

// The player and his daily chances as the server describes them when a session opens, and the answers that
// bring awards.
namespace Ostrel {

struct EnergyData {
  static void Describe(platform::Description<EnergyData>);
  int Energy = 0;
  int DeltaTime = 0;     // seconds of the present step that have passed
  int RecoveryTime = 0;  // seconds for one unit
  int RestoreCountByWatchingAd = 0;
  platform::TimeSpan DeltaTimeSpan() const { return platform::TimeSpan::Seconds(DeltaTime); }
  platform::TimeSpan RecoveryTimeSpan() const { return platform::TimeSpan::Seconds(RecoveryTime); }
};
struct EnergiesData {
  static void Describe(platform::Description<EnergiesData>);
  std::optional<EnergyData> Basic, Expedition;
};
struct ProtectEnergyData {
  static void Describe(platform::Description<ProtectEnergyData>);
  int protectEnergy = 0;  // seconds that are left
  int startTime = 0;
};

struct PlayerInfoData {
  static void Describe(platform::Description<PlayerInfoData>);
  int PlayerId = 0;
  int Money = 0, Cash = 0, Material = 0;
  int Level = 0, ExperienceOnLevel = 0;
  int Population = 0, MaxPopulation = 0;
  std::optional<EnergiesData> Energies;
  std::optional<ProtectEnergyData> ProtectEnergy;
  std::optional<std::string> Name, CityName;  // with HTML entities
  std::optional<std::string> AvatarName, ThumbUrl;
  std::optional<std::string> MergeUdid;  // under this name the merge game keeps its saves
  std::optional<std::int64_t> CreationTime;
  bool IsWinter = false;
  std::string BankSegment;
};

struct PrivacyPolicyData {
  static void Describe(platform::Description<PrivacyPolicyData>);
  std::string PrivacyLink, TermsLink;
  bool IsFirstTime = false;
};

// How many advertisements each feature may offer.
struct ShowAdData {
  static void Describe(platform::Description<ShowAdData>);

  struct Settings {
    static void Describe(platform::Description<Settings>);
    int Count = 0;
    int Timeout = 0;  // seconds between two
  };
  struct CurrentAds {
    static void Describe(platform::Description<CurrentAds>);
    int Count = 0;
    std::optional<std::int64_t> timer;
    const std::optional<platform::DateTime>& NextAdTime();  // in the time of this device

   private:
    std::optional<platform::DateTime> nextAdTime_;
  };
  struct Placement {
    static void Describe(platform::Description<Placement>);
    ShowAdData::Settings Settings;
    ShowAdData::CurrentAds CurrentAds;
  };

  Placement Energy, ExpeditionEnergy, LuckyWheel, DoubleAwardDailyBonus, Quest, AdAward, AdBankCash,
      AdBankMoney, AdBankMaterial, AdAccelerate;
};

struct DailyRollAutoApi {
  static void Describe(platform::Description<DailyRollAutoApi>);
  std::optional<std::int64_t> DailyRollStartTime;
  std::optional<int> CurrentDay;
};

// --- Answers that bring awards

class AwardsResponse {
 public:
  static void Describe(platform::Description<AwardsResponse>);
  const Resources& Awards();

 private:
  std::vector<AwardData> awardsResources;
  std::optional<Resources> awards_;
};

struct ShowAdResponse : AwardsResponse {
  static void Describe(platform::Description<ShowAdResponse>);
  ShowAdData::CurrentAds CurrentAds;
  std::string TransactionId;
};
struct FinishStageResponse : AwardsResponse {
  static void Describe(platform::Description<FinishStageResponse>);
  int StageId = 0;  // the one that begins
  int RemainingScore = 0;
};
struct FinishCollectionResponse : AwardsResponse {
  static void Describe(platform::Description<FinishCollectionResponse>);
  std::vector<int> StickerIds;
};

}  // namespace Ostrel
