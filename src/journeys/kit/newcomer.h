#pragma once

#include <map>
#include <set>

#include "city/config/configs_lib/enums.h"
#include "core/constants/items.h"
#include "core/geometry/vector2i.h"
#include "journeys/player.h"
#include "platform/loop/time.h"

namespace Ostrel {
class BuildingEntity;
class Entity;
class EntityData;
class Quest;
}  // namespace Ostrel
namespace Vestra {
class ItemContent;
}

namespace Journeys {

// Plays both games as they hint, pays nothing and knows no cheat. A touch takes him a second. When nothing is
// left to do he puts the game aside for a while, and notes that. When he gets no further for days, he fails.
class Newcomer : public Player {
 public:
  void PassesFirstTutorial() { GoesToBoard(); }
  template <class Test>
  void PlaysUntil(Test isDone) {
    while (!isDone()) PlaysOn();
  }
  void Reports();
  void GoesOnFrom(const std::string& files);  // that he kept with KEEP=folder, at each level and tenth order

 private:
  struct Time {
    float played = 0, waited = 0;
    int richest = 0;  // the most coins that he had
  };

  // --- His hands
  void Touches(platform::Vector2 place);
  bool TouchesOn(const Target& target);  // false: it is out of reach
  void Pulls(platform::Vector2 from, platform::Vector2 to);
  void Passes();
  void Remembers(platform::Vector2 place);
  bool Answers(bool isWindow, int tries);  // whatever the game shows or points at
  bool SaysYes(bool isWindow);
  int TriesAtThisLight(int tries);
  bool FollowsLight(int tries);
  bool FollowsHand();
  bool TriesSomethingElse(int tries);
  void GoesTo(bool toBoard);
  void GoesToBoard() { GoesTo(true); }
  void GoesToCity() { GoesTo(false); }

  // --- His day
  void PlaysOn();
  void IsPatient();
  void NotesTime(float Time::* kind);
  void FailsIfStuck();
  void WritesDiary();
  void KeepsMilestone();

  // --- The city, in newcomer_town.cpp
  void TendsCity();
  bool HasOrders() const;
  bool IsShortOf(Ostrel::AwardType type) const;  // for what the story wants next
  platform::Ref<Ostrel::EntityData> WantedBuilding() const;
  void FollowsStory();
  void IsLedByQuestList();
  void Collects();
  void SetsToWork();
  void StartsFactory(Ostrel::BuildingEntity& factory);
  void FinishesSites();
  void BuysHouse();
  void BuysWhatYields();                        // while the story waits for a level
  bool Buys(const Ostrel::EntityData& wanted);  // false: there was no room, and no coins are gone
  void TouchesBuilding(const Ostrel::Entity& building);
  void PutsDown();  // what he has in hand, beside a street
  void PullsTowards(Vestra::Vector2i place, const Ostrel::Entity& held, int tries);
  void MakesRoomForHouses();
  void BuysLand();
  std::string DescribeCity() const;
  static std::vector<platform::Ref<Ostrel::BuildingEntity>> Buildings();  // of the place where he is

  // --- Beyond the story, in newcomer_abroad.cpp
  void DoesFavours();
  void Travels();
  bool SailsTo(std::string_view island);
  void Explores();
  void Digs();
  std::string DescribeTrips() const;

  // --- The board, in newcomer_board.cpp
  bool PlaysBoard();  // whether there was anything to do
  bool ReadsHint();
  bool HandsIn();
  void HandsInToCity();
  bool TakesGifts();
  bool Merges();
  bool OpensChests();
  bool Unstacks();
  bool ClearsNests();
  bool Produces();
  bool SkipsTime();
  bool MakesRoom();
  std::vector<platform::Ref<Vestra::ItemContent>> Items() const;
  std::string DescribeBoard() const;

  int touches_ = 0, touchesBefore_ = 0;
  std::optional<platform::Vector2> light_;  // the place that a guide shows
  int firstTry_ = 0;                        // to follow it
  std::map<int, Time> times_;               // by level
  std::string earlyWaits_;                  // of the first hour
  platform::DateTime began_ = platform::DateTime::Now(), noted_ = began_, lastProgress_ = began_, lastTended_,
                     lastTrip_;
  std::string progress_, last_, milestone_;
  std::vector<std::string> deeds_;
  std::vector<Vestra::Vector2i> wetGround_;  // or otherwise no place for a street
  int favours_ = 0, trips_ = 0;              // tried
  std::map<std::string, int> visits_;        // to other places
  std::set<int> hardToGet_;                  // land on which something stands that he would touch instead
};

}  // namespace Journeys
