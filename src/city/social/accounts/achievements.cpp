/*
 * Counts progress towards each achievement and passes it as a percentage to a platform that shows
 * it. When made, an achievement reads its saved count, raises it to what the city already shows,
 * and listens to game events if it is still short of its goal. Every later gain goes through
 * UpdateProgress, which caps it, saves it and then tries to report it. The platform is set
 * separately by SetPlatform, and until it has listed an achievement the progress is saved but not
 * sent.
 */
#include "city/social/accounts/achievements.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/ground/locations_db.h"
#include "city/economy/client_vars.h"
#include "city/economy/currency_manager.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/fortune_wheel_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/profile/profile_controller.h"
#include "city/quests/bingo/bingo_controller.h"
#include "city/quests/quest_manager.h"

namespace Ostrel {

using namespace platform;

namespace {

constexpr int kCasino = 502;

// Ties a building achievement to the shop page whose buildings count for it. Other types give
// nothing, and GetRealCount then tries its remaining cases.
std::optional<ShopPage> CountedPage(AchievementType type) {
  static const std::map<AchievementType, ShopPage> pages{
      {AchievementType::BuiltHouses, ShopPage::houses},
      {AchievementType::BuiltInfrastructures, ShopPage::administrative},
      {AchievementType::BuiltBusinesses, ShopPage::business},
      {AchievementType::BuiltFactories, ShopPage::productions}};
  return pages.contains(type) ? std::optional(pages.at(type)) : std::nullopt;
}

// Finishing the last quest of the chain counts as opening the valley. With an empty chain no quest
// id can match, so nothing is counted.
std::optional<int> LastQuestOfValley() {
  const std::vector<int>& chain = TheDataBase().GetLocationData(LocationData::valley)->Quests;
  return chain.empty() ? std::nullopt : std::optional(chain.back());
}

}  // namespace

// Description is declared before count, so it is already set when Key reads the id from it.
Achievement::Achievement(Ptr<AchievementData> description)
    : Description(std::move(description)), count(TheClientVars().GetInt(Key())) {}

// Makes up for what the city gained without being counted: with 3 saved and 5 standing,
// UpdateProgress gets 2. If fewer stand than were saved, the difference is negative and is
// ignored, so the count does not fall.
void Achievement::Init() {
  UpdateProgress(GetRealCount() - count);
  if (count < Description->Count) StartTracking();
}

// Covers what can still be read from the city afterwards. Collected money or wheel spins cannot,
// so they give 0 and the saved count stands.
int Achievement::GetRealCount() const {
  const ProfileController& player = TheProfile();
  if (const auto page = CountedPage(Description->Type))
    return player.EntityController->GetEntityCount(*page, true);
  if (Description->Type == AchievementType::BuiltCasino)
    return player.EntityController->GetEntityCount(kCasino, true);
  if (Description->Type != AchievementType::OpenLocationValley) return 0;
  return LastQuestOfValley() && player.QuestManager->IsQuestFinished(*LastQuestOfValley());
}

// The handlers stay in place once the goal is reached; UpdateProgress then returns early.
void Achievement::StartTracking() {
  const ProfileController& player = TheProfile();
  const auto countOne = [this] { UpdateProgress(1); };
  switch (const AchievementType type = Description->Type) {
    using enum AchievementType;
    case CollectMoney:
    case CollectGoods:
      player.CurrencyManager->OnCurrencyCountChanged.Add(
          this, [this, type](AwardType currency, int, int change) {
            // A fall in currency is a change below 1, which UpdateProgress drops, so spending does
            // not undo progress.
            if (currency == (type == CollectMoney ? AwardType::money : AwardType::material))
              UpdateProgress(change);
          });
      break;
    case HelpFriends:
      player.EventManager->OnHelpFriend.Add(this, countOne);
      break;
    case BingoCards:
      player.BingoController->OnBingoTableCompleted.Add(this, countOne);
      break;
    case FortuneWheelPlay:
      player.FortuneWheelController->OnSpinWheelFinished.Add(this, countOne);
      break;
    case FortuneWheelGetCash:
      player.FortuneWheelController->OnSpinWheelFinished.Add(this, [this] {
        const auto award = TheFortuneWheel().GetCurAward();
        // The condition becomes 1 or 0, and 0 is ignored: a spin without an award, or with another
        // one, adds nothing.
        UpdateProgress(award && award->awardType == FortuneWheelAwardType::cash);
      });
      break;
    case OpenLocationValley:
      player.QuestManager->OnQuestFinished.Add(this,
                                               [this](int id) { UpdateProgress(id == LastQuestOfValley()); });
      break;
    case BuiltCasino:  // which the tables may make a decoration
      player.EntityController->OnEntityAdd.Add(this, [this](Entity& added) {
        // The type check keeps a casino that is a building from counting here and again when it is
        // finished.
        UpdateProgress(added.Id() == kCasino && added.Data->Type == EntityType::Decor);
      });
      player.EventManager->OnBuildingFinished.Add(
          this, [this](BuildingEntity& built) { UpdateProgress(built.Id() == kCasino); });
      break;
    default:
      player.EventManager->OnBuildingFinished.Add(this, [this, type](BuildingEntity& built) {
        // Buildings without shop data are passed over. A type without a page matches nothing,
        // since no page equals an empty optional.
        UpdateProgress(built.Data->ShopData && built.Data->ShopData->ShopPage == CountedPage(type));
      });
  }
}

// Caps the step at what is left: with a goal of 10, a count of 8 and a diff of 5, it adds 2.
void Achievement::UpdateProgress(int diff) {
  if (diff < 1 || count >= Description->Count) return;
  count += std::min(diff, Description->Count - count);
  TheClientVars().SaveVar(Key(), count);
  UpdatePlatformProgress();
}

// Takes over the figure that the platform shows, then sends the local one if it is higher. Setting
// platformProgress is also what opens the way for later reports.
void Achievement::ReportProgressToPlatform(bool completed, int percentCompleted) {
  platformProgress = completed ? 100 : percentCompleted;
  UpdatePlatformProgress();
}

// A figure that has already arrived is kept, so the two loads may finish in either order.
void Achievement::ReportProgressToPlatformIfNotReported() {
  if (!platformProgress) ReportProgressToPlatform(false, 0);
}

void Achievement::UpdatePlatformProgress() {
  // Widened to 64 bits so that a large count times 100 does not overflow. It rounds down, so 2 of
  // 3 gives 66, and a goal of 0 is divided as 1.
  const int current = static_cast<int>(std::int64_t{count} * 100 / std::max(Description->Count, 1));
  // Many small gains within one percent lead to a single report.
  if (!platformProgress || *platformProgress >= current) return;
  platformProgress = current;
  if (Platform) Report(current).OwnedBy(this);
}

// One that is refused is made up for by the next.
Task<> Achievement::Report(int percent) {
  co_await Platform->ReportProgress(Description->PlatformId(), percent);
}

// --- AchievementController

AchievementController::AchievementController() {
  for (const Ptr<AchievementData>& row : TheDataBase().GetAllAchievementsData())
    achievementsList.emplace_back(New<Achievement>(row))->Init();
}

void AchievementController::SetPlatform(Ref<IAchievementPlatform> value) {
  Untie();
  achievementPlatform = std::move(value);
  // Each achievement gets the new platform only when one of the loads lists it. With an empty
  // platform, counting and saving go on without reports.
  for (const Ptr<Achievement>& achievement : achievementsList) achievement->Platform = nullptr;
  if (!achievementPlatform) return;
  LoadAchievements().OwnedBy(this);
  LoadDescriptions().OwnedBy(this);
}

// Filters a copy, so the full list stays whole. Several achievements may share an id, and an
// unknown id gives an empty list.
std::vector<Ptr<Achievement>> AchievementController::ListedAs(std::string_view platformId) const {
  std::vector<Ptr<Achievement>> listed = achievementsList;
  std::erase_if(listed, [&](const auto& one) { return one->Description->PlatformId() != platformId; });
  return listed;
}

Task<> AchievementController::LoadAchievements() {
  for (const IAchievementPlatform::State& state : co_await achievementPlatform->LoadAchievements()) {
    for (const Ptr<Achievement>& achievement : ListedAs(state.id)) {
      // Set first, because the next call may report at once.
      achievement->Platform = achievementPlatform;
      achievement->ReportProgressToPlatform(state.completed, static_cast<int>(state.percent));
    }
  }
}

Task<> AchievementController::LoadDescriptions() {
  for (const std::string& id : co_await achievementPlatform->LoadDescriptions()) {
    for (const Ptr<Achievement>& achievement : ListedAs(id)) {
      achievement->Platform = achievementPlatform;
      achievement->ReportProgressToPlatformIfNotReported();
    }
  }
}

}  // namespace Ostrel
