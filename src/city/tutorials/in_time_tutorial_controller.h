/*
 * Keeps one-off tutorials from repeating: a string key stands for each, IsCompleted and
 * SetCompleted read and write its mark, and TryStartOneShotTutorial starts a tutorial under it.
 * StartOneShotInTurn is the patient way in. It holds the key in awaited_ while StartTutorial waits
 * for a fitting moment, then passes on to TryStartOneShotTutorial. The key functions are static,
 * so other tutorials can use them without an instance, while the waiting requests belong to the
 * instance.
 */
#pragma once

#include <deque>
#include <set>
#include <string>

#include "city/tutorials/tutorial_step.h"
#include "platform/loop/task.h"

namespace Ostrel {

class Resource;

// Starts the tutorials that a player sees once, when their situation first arises. The server keeps which he
// has seen.
class InTimeTutorialController final : public platform::Counted {
 public:
  using Key = std::string_view;
  static constexpr Key CHANGE_NAME = "CHANGE_NAME", CITY_RENAME = "CITY_RENAME";
  static constexpr Key HELP_IN_FRIEND_TOWN = "HELP_IN_FRIEND_TOWN";
  static constexpr Key VIEW_RECOMMENDED_FRIEND_TOWN = "VIEW_RECOMMENDED_FRIEND_TOWN";
  static constexpr Key HELPER_GOES_HOME = "HELPER_GOES_HOME";
  static constexpr Key HELPER_GOES_TO_NEXT_HELPFUL_FRIEND = "HELPER_GOES_TO_NEXT_HELPFUL_FRIEND";
  static constexpr Key HELPER_GOES_TO_NEXT_NONHELPFUL_FRIEND = "HELPER_GOES_TO_NEXT_NONHELPFUL_FRIEND";
  static constexpr Key SHOW_FORTUNE_WHEEL = "SHOW_FORTUNE_WHEEL", SHOW_NEW_SKIN = "SHOW_NEW_SKIN";
  static constexpr Key KEY_BINGO_SHOW_TUTOR = "KEY_BINGO_SHOW_TUTOR";
  static constexpr Key KEY_BINGO_COLLECT_TUTOR = "KEY_BINGO_COLLECT_TUTOR";
  static constexpr Key KEY_PRODUCTION_TUTOR = "KEY_PRODUCTION_TUTOR";
  static constexpr Key STICKERBOOK_UNLOCK = "STICKERBOOK_UNLOCK";
  static constexpr Key STICKERBOOK_CITY_INFO = "STICKERBOOK_CITY_INFO";
  static constexpr Key STICKERBOOK_FIRST_STICKER = "STICKERBOOK_FIRST_STICKER";
  static constexpr Key FIRST_QUEST_START_PRODUCTION = "FIRST_QUEST_START_PRODUCTION";
  static constexpr Key FIRST_QUEST_COMPLETE = "FIRST_QUEST_COMPLETE", SECOND_MAIN_QUEST = "SECOND_MAIN_QUEST";
  static constexpr Key FIRST_SEA_ORDER_BOARD = "FIRST_SEA_ORDER_BOARD";
  static constexpr Key FIRST_NOT_ENOUGH_TUTORIAL = "FIRST_NOT_ENOUGH_TUTORIAL";
  // The text differs from the constant's name. Code that needs the key must go through the
  // constant, since a string spelled after the name would be another key.
  static constexpr Key PLACE_FROM_WAREHOUSE = "PLACE_CANDY_FACTORY";
  // Like CHANGE_NAME and CITY_RENAME, these two are keys with a mark but are left out of
  // Tutorials, so a loop over that array doesn't reach them.
  static constexpr Key ACTIVATE_HIDE_WALLS_MODE = "ACTIVATE_HIDE_WALLS_MODE",
                       UFO_CAN_INVITE = "UFO_CAN_INVITE";
  // Those that stand for a tutorial.
  static constexpr Key Tutorials[] = {HELP_IN_FRIEND_TOWN,
                                      VIEW_RECOMMENDED_FRIEND_TOWN,
                                      HELPER_GOES_HOME,
                                      HELPER_GOES_TO_NEXT_HELPFUL_FRIEND,
                                      HELPER_GOES_TO_NEXT_NONHELPFUL_FRIEND,
                                      SHOW_FORTUNE_WHEEL,
                                      SHOW_NEW_SKIN,
                                      KEY_BINGO_SHOW_TUTOR,
                                      KEY_BINGO_COLLECT_TUTOR,
                                      KEY_PRODUCTION_TUTOR,
                                      STICKERBOOK_UNLOCK,
                                      STICKERBOOK_CITY_INFO,
                                      STICKERBOOK_FIRST_STICKER,
                                      FIRST_QUEST_START_PRODUCTION,
                                      FIRST_QUEST_COMPLETE,
                                      SECOND_MAIN_QUEST,
                                      FIRST_SEA_ORDER_BOARD,
                                      FIRST_NOT_ENOUGH_TUTORIAL,
                                      PLACE_FROM_WAREHOUSE};

  static std::string MakePath(Key key);  // of its client variable
  static bool IsCompleted(Key key);
  static void SetCompleted(Key key);
  // It counts as seen when it ends, in whatever way.
  static void TryStartOneShotTutorial(Key key, const Getter<platform::Ptr<BaseTutorial>>& tutorialCreator,
                                      bool waitWindowClose = false);
  // For a Kind that needs no arguments. One that does, such as a tutorial for a given entity, has
  // to pass its own creator to the overload above.
  template <class Kind>
  static void TryStartOneShotTutorial(Key key, bool waitWindowClose = false) {
    // A maker is passed rather than a finished object, so Kind's constructor, which may look at
    // the state of the town to choose its steps, runs when the maker is called and not here.
    TryStartOneShotTutorial(key, [] { return platform::New<Kind>(); }, waitWindowClose);
  }
  static void PlaceFromWarehouseTutorial(const std::vector<platform::Ptr<Resource>>& awards);
  // Sets the mark without starting anything.
  static void FinishShowBingoTutorial() { SetCompleted(KEY_BINGO_SHOW_TUTOR); }

  void Init();
  void Dispose() { Untie(); }
  // Once the town is before him, his hand is free, and he has time for something new.
  void StartTutorial(Vestra::Callback<> action);
  template <class Kind>
  void StartOneShotInTurn(Key key) {  // however often it is asked for
    // The insertion is itself the test for duplicates: emplace reports false when the key is
    // waiting already. IsCompleted comes first, so a key that has been seen never enters the set.
    if (IsCompleted(key) || !awaited_.emplace(key).second) return;
    // The callback runs later, when the view in key may no longer be valid, so it carries a string
    // of its own. The key leaves awaited_ before the start is tried. If the tutorial doesn't start
    // then, a later request can queue it again.
    StartTutorial({this, [this, name = std::string(key)] {
                     awaited_.erase(name);
                     TryStartOneShotTutorial<Kind>(name);
                   }});
  }
  static bool IsTownShown();  // his own, with its buttons

 private:
  static constexpr std::string_view keysPrefix = "ONESHOT.";
  static constexpr int QUEST_START_PRODUCTION_TUTOR = 1051, QUEST_BUILD_FORTUNE_WHEEL = 10135;

  static bool CanStart();
  platform::Task<> CheckAndStart();
  void WatchFirstFactory();
  void WatchFortuneWheel();
  void WatchBingo();
  void WatchStickerbook();
  void WatchLocations();

  std::deque<Vestra::Callback<>> tutorialQueue;
  // Keys from StartOneShotInTurn whose callback hasn't run yet. They are held as strings because a
  // Key is only a view.
  std::set<std::string> awaited_;
};

}  // namespace Ostrel
