#pragma once

#include <optional>
#include <set>
#include <string>
#include <string_view>

#include "journeys/kit/hand.h"
#include "local/local_servers.h"
#include "platform/content/content.h"
#include "platform/device/services.h"
#include "platform/loop/world.h"

namespace Vestra {
class UserData;
}

// Somebody who plays the whole program with the mouse, in a window of 540 x 960, from ten in the morning of
// Wednesday, 10 March 2027:
//
//   TEST_CASE_FIXTURE(Player, "bag: what was stored is there after a restart") {
//     Begins({.level = 3, .ordersUpTo = 1130});
//     Taps(Named("ButtonBoardMain"));
//     Drags(glove, Named("InventoryButton"));
//     Restarts();
//     ...
//     Sees("1/5");
//   }
//
// Without a line of its own a journey fails for a logged error, for a blemish that stays on the screen
// (kit/screen.h), for an object left over, when the game and its servers disagree at its end (kit/mirror.h),
// and when a kill then loses something (kit/lasting.h). With IN_LANGUAGE=German it is played in that language
// (kit/translated.h), with PICTURES=folder it leaves a picture of every screen there, with OPENED=folder the
// names of all templates that were read, and with ALL_LOG_LINES=1 it prints the whole log.
namespace Journeys {

// What is stored before the first start, instead of playing up to there.
struct Beginning {
  bool isNew = false;  // else the board's guide lies behind him
  int level = 1;
  int ordersUpTo = 0;  // the main orders up to this one are done
  std::optional<int> coins, diamonds, energy;
  void (*city)(const platform::JsonObject& profile) = nullptr;  // changes content/local/city.json further
  void (*save)(Vestra::UserData& save) = nullptr;
  bool sharesBackend = false;   // for ChangesDevice
  bool getsDailyBonus = false;  // else its window would greet him at every restart
  bool getsOffers = false;  // the merge game's packs and its offer of a ninth row, which open by themselves
  // By their names in content/local/promotions; they open at once. Without the list he follows the whole
  // calendar, and offers wait for their turn.
  std::optional<std::vector<std::string>> promotions = std::vector<std::string>();
  bool joinsLobbyEvents = false;  // else he has come too late for all of them, and for their passes
  bool joinsPasses = false;       // else the season and the periodical event are over
  bool getsCityTutorial = false;  // a new player; else he begins with the board's guide
  std::vector<std::string_view> unseenTutorials;  // keys of those that the city shows once, also "CutScene_1"
  std::string_view language;                      // of the device; else kit/translated.h chooses it
  int seed = 1;
  std::string files;  // that somebody else kept: he goes on where that one stood, whatever is said above
};

struct Named {
  std::string path;  // its end: "Buy" or "Content/Buy"
};

// What a deed is aimed at: words, a name, an object on a canvas or on the map, or a pixel counted from the
// lower left corner.
class Target {
 public:
  Target(const char* words) : words_(words) {}
  Target(std::string words) : words_(std::move(words)) {}
  Target(Named named) : path_(std::move(named.path)) {}
  Target(platform::SceneObject& object) : object_(object) {}
  Target(platform::Component& component) : object_(component.Object()) {}
  Target(platform::Vector2 pixel) : pixel_(pixel) {}

  const std::optional<platform::Vector2>& Pixel() const { return pixel_; }
  std::vector<platform::Ref<platform::SceneObject>> Candidates() const;
  std::string Name() const;

 private:
  std::string words_, path_;
  platform::Ref<platform::SceneObject> object_;
  std::optional<platform::Vector2> pixel_;
};

class Player : public platform::World {
 public:
  Player();
  ~Player();

  // --- Coming and going. Each returns when the game has loaded.
  void Begins(const Beginning& beginning = {});
  void Restarts(platform::TimeSpan away = {});  // quits as one should
  void IsKilled(platform::TimeSpan away = {});  // only what lies in the files is left
  void ChangesDevice(std::string_view name);    // the first one is "phone"
  // After a kill he finds this file and its copy cut in half. It does not wait until the game has loaded.
  void FindsDamaged(const std::string& file);
  void KeepsFiles(const std::string& folder) const;  // a copy of them as they lie, for Beginning::files

  // --- Deeds. Each waits until its target stands still and nothing covers it, and ends the journey if it
  // never does. Lists are scrolled to it.
  void Taps(const Target& target);
  void TapsAtOnce(const Target& target);  // whatever lies over it, and with no frame to spare
  // Quickly, as on a desktop's icons; with these seconds between the two, at once or a little slower.
  void TapsTwice(const Target& target, float gap = 0);
  void Holds(const Target& target, float seconds);
  void Drags(const Target& from, const Target& to, float seconds = 0.4f);
  void Presses(const Target& target);  // the three pieces of a drag
  void MovesTo(const Target& target, float seconds = 0.4f);
  void LetsGo();
  void TurnsWheel(const Target& over, float notches);
  void TurnsWheel(float notches);  // wherever the hand is, also in the middle of a drag
  void Types(std::string text);    // into the field that was tapped, and confirms
  void PressesBack();
  void Resizes(int width, int height);

  // --- Time
  void Waits(float seconds);                // frame by frame
  void Hurries(float frame);                // one long frame, without an eye on the screen
  void LetsPass(platform::TimeSpan span);   // the clocks jump, and the game has a second to notice
  void Minimises(platform::TimeSpan away);  // a pause
  // Ends the journey when the test never holds.
  template <class Test>
  void WaitsUntil(std::string_view what, Test test, float seconds = patience) {
    for (float waited = 0; !test(); waited += step) {
      if (waited > seconds) Fails(platform::Format("waited in vain until {}", what));
      Step();
    }
  }

  // --- Eyes
  bool CanSee(const Target& target) const;
  void Sees(const Target& target, float seconds = patience);
  void SeesNo(const Target& target, float seconds = patience);
  std::string Reads(const Target& target);  // all texts in it, with blanks between them
  void Looks(std::string_view name);        // a picture, with PICTURES

  void ExpectsError(std::string words);   // from now on such a line is no fault; it must come at least once
  void IsUsedToError(std::string words);  // nor is this one, and it need not come

  platform::Ptr<platform::Services> services;
  platform::Ptr<Vestra::LocalServers> servers;

 protected:
  void CheckNothingIsLost();  // by a kill

  Hand hand_;

 private:
  static constexpr float step = 1 / 30.0f, patience = 10, longestLoading = 30;

  bool Starts();
  void PrepareContent(const Beginning& beginning);
  void PrepareSave(const Beginning& beginning);
  void Launch();
  bool HasLoaded();
  void Quit();
  void Kill();
  void MoveFilesTo(const std::string& device, const std::string& from);

  void Step();
  void PressesAtOnce(platform::Vector2 place);
  void CheckErrors();
  void CheckScreen();
  void PictureNewScreen();
  platform::Vector2 Aim(const Target& target, bool mustBeFree = true);
  [[noreturn]] void Fails(const std::string& why);

  std::string root_, device_ = "phone", backend_, language_;
  std::map<std::string, std::string> homes_;  // of the devices
  std::optional<platform::GivenContent> city_, events_, passes_, settings_;
  platform::Ptr<platform::Tie> resizing_;
  int steps_ = 0, starts_ = 0, pictures_ = 0;
  bool isRunning_ = false;
  std::map<std::string, bool> expectedErrors_;  // and whether they came
  std::set<std::string> lastBlemishes_, doubts_, reported_, screens_;
};

}  // namespace Journeys
