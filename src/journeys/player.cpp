/*
 * Plays the whole program in one process, with a simulated hand, a clock set by the journey and
 * servers of its own. A start copies the device's files into a fresh folder, launches services,
 * servers and application, and as a rule runs frames until the game has loaded. Deeds aim, move
 * the hand and let time pass in Step, which runs a frame, turns unexpected errors into failures
 * and now and then looks for blemishes. The table of homes ties the starts together: quitting
 * leaves the current folder in it, killing a copy made beforehand.
 */
#include "journeys/player.h"

#include <SDL_keycode.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>

#include "app/main_controller.h"
#include "app/start_hooks.h"
#include "city/profile/award_controller.h"
#include "journeys/kit/lasting.h"
#include "journeys/kit/mirror.h"
#include "journeys/kit/screen.h"
#include "journeys/kit/translated.h"
#include "platform/content/read_names.h"
#include "platform/draw/window.h"
#include "platform/files/files.h"
#include "platform/files/waiting_files.h"
#include "platform/input/input.h"
#include "platform/net/wire/network_thread.h"
#include "platform/object/random.h"
#include "platform/sound/sound_clip.h"
#include "platform/text/terminal.h"
#include "platform/text/texts.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/double_click.h"
#include "platform/ui/input/scroll_view.h"
#include "scene/scene_game.h"
#include "ui/screens/more_button.h"

namespace Journeys {

using namespace platform;
using namespace Vestra;

namespace {

constexpr int stepsBetweenLooks = 20;
constexpr const char* timeOfFiles = "time.txt";

std::string NewFolder() {
  std::string folder = (std::filesystem::temp_directory_path() / "journey-XXXXXX").string();
  if (!mkdtemp(folder.data())) Raise("cannot create {}", folder);
  return folder;
}

// The journey's name up to its colon and some words more, as the beginning of a file's name.
std::string JourneyName() {
  std::string name = std::string(doctest::getContextOptions()->currentTest->m_name).substr(0, 32);
  // isalnum is undefined for a negative char, hence the cast. "offers: none comes early, over
  // something else" becomes "offers__none_comes_early__over_s".
  for (char& sign : name) sign = std::isalnum(static_cast<unsigned char>(sign)) ? Small(sign) : '_';
  return name;
}

// Whoever looks for a button knows where the others are.
void BringOut(const SceneObject& object) {
  for (const auto& more : Scenes::FindAll<Vestra::MoreButton>()) {
    if (more->Hides(object)) more->Toggle();
  }
}

// As a finger would, but at once.
void ScrollTo(SceneObject& object) {
  BringOut(object);
  const Ref<ScrollView> list = object.FindAbove<ScrollView>();
  if (!list || !list->Content() || !object.IsBelow(list->Content()->Object())) return;
  const Rect window = AreaOf(list->Viewport().Object());
  if (window.Contains(AreaOf(object).Center())) return;
  // From screen pixels to the canvas's units: 300 pixels at a scale of 0.5 are 600.
  const Vector2 way = (window.Center() - AreaOf(object).Center()) / Canvas::Around(object)->ScaleFactor();
  list->ChangePosition({list->IsHorizontal() ? way.x : 0, list->IsVertical() ? way.y : 0});
}

void NoteOpenedTemplates() {
  const char* const folder = std::getenv("OPENED");
  if (!folder) return;
  std::string names;
  for (const std::string& name : ReadContentNames()) {
    if (name.starts_with("templates/")) names += name + "\n";
  }
  CreateFolder(folder);
  WriteFile(Format("{}/{}.txt", folder, getpid()), names);
}

// Writing the town's music takes a fifth of a start's work, so the next start finds it in memory.
void KeepMusic() {
  // Made at the first call and never freed, so the clips outlast every later start and every
  // Player in the process.
  [[maybe_unused]] static const auto& tracks =
      *new std::vector{SoundClip::Load("stroll"), SoundClip::Load("summer"), SoundClip::Load("evening")};
}

}  // namespace

std::vector<Ref<SceneObject>> Target::Candidates() const {
  // The first kind that is set decides. A pixel has no candidates, so Aim and TapsAtOnce ask for
  // it separately; an inactive or vanished object has none either.
  if (!words_.empty()) return ShownWithWords(words_);
  if (!path_.empty()) return ShownWithName(path_);
  if (object_ && object_->IsActive()) return {object_};
  return {};
}

std::string Target::Name() const {
  if (!words_.empty()) return Format("\"{}\"", words_);
  if (pixel_) return Format("{}, {}", pixel_->x, pixel_->y);
  return !path_.empty() ? path_ : object_ ? object_->PathText() : "an object that has gone";
}

Player::Player() : root_(NewFolder()) {
  if (std::getenv("ALL_LOG_LINES")) PrintLog(LogShare::All);
  clock.Set(DateTime(2027, 3, 10, 10, 0, 0));
  // Frames are not drawn by themselves; CheckScreen draws when it looks.
  Window::Open({.width = 540, .height = 960, .drawsEachFrame = false});
  hand_.TakesMouse();
  const auto fitScreen = [] { Canvas::SetScreen(Window::Size()); };
  fitScreen();
  resizing_ = Window::OnResize().Add(Platform(), fitScreen);
}

Player::~Player() {
  // A journey that is already failing by an exception has said what is wrong, and its state proves
  // nothing more.
  if (isRunning_ && std::uncaught_exceptions() == 0) CheckNothingIsLost();
  if (isRunning_) Quit();
  // After Quit, so that errors logged while the game shuts down count too, also as expected ones.
  CheckErrors();
  for (const auto& [words, came] : expectedErrors_) CHECK_MESSAGE(came, "no error said: ", words);
  resizing_->Cut();
  Window::Close();
  Window::Resize(1080, 1920);
  Canvas::SetScreen(Window::Size());
  StartWithEmptyFolders();
  DeleteFolder(root_);
}

// --- Coming and going

void Player::Begins(const Beginning& beginning) {
  SeedRandom(static_cast<std::uint64_t>(beginning.seed));
  language_ = beginning.language.empty() ? PlayedLanguage() : std::string(beginning.language);
  if (beginning.sharesBackend) backend_ = root_ + "/backend";
  PrepareContent(beginning);
  // KeepsFiles left the hour beside the files, so the clock goes back to it before the start.
  // Starts works on a copy, so the kept folder stays as it is and can serve again. PrepareSave is
  // not reached on this way.
  if (!beginning.files.empty()) {
    DateTime then;
    if (!then.Unspell(ReadFile(InFolder(beginning.files, timeOfFiles)))) Fails("no player's files there");
    clock.Set(then);
    homes_[device_] = beginning.files;
    if (!Starts()) Fails("the game does not load with " + beginning.files);
    return;
  }
  MoveFilesTo(device_, {});
  if (beginning.language.empty()) ChoosePlayedLanguage();
  Launch();
  // Between Launch and the first frame, which HasLoaded runs: services and servers exist by now,
  // and the game has not taken a step yet.
  PrepareSave(beginning);
  if (!HasLoaded()) Fails("the game does not load");
}

void Player::Restarts(TimeSpan away) {
  Quit();
  clock.Move(away);
  if (!Starts()) Fails("the game does not load again");
}

void Player::IsKilled(TimeSpan away) {
  Kill();
  clock.Move(away);
  if (!Starts()) Fails("the game does not load after it was killed");
}

void Player::ChangesDevice(std::string_view name) {
  Quit();
  // A new name has no home yet and starts with nothing; going back to "phone" later finds the
  // files it left.
  device_ = name;
  if (!Starts()) Fails("the game does not load on " + device_);
}

void Player::FindsDamaged(const std::string& file) {
  // Kill has pointed the home at the copy it made, so that copy is cut and then carried into the
  // next start's folder. A file of 101 bytes keeps its first 50.
  Kill();
  for (const std::string& damaged : {file, file + ".copy"}) {
    const std::string path = InFolder(homes_[device_], damaged), text = ReadFile(path);
    WriteFile(path, text.substr(0, text.size() / 2));
  }
  MoveFilesTo(device_, homes_[device_]);
  Launch();
}

void Player::KeepsFiles(const std::string& folder) const {
  platform::internal::FinishNetworkDeeds();
  // The recursive copy below throws on files that are already there, and it makes only the last
  // folder of the path, hence the parent.
  DeleteFolder(folder);
  CreateFolder(std::filesystem::path(folder).parent_path().string());
  std::filesystem::copy(Folders().home, folder, std::filesystem::copy_options::recursive);
  std::string now;
  DateTime::Now().Spell(now);
  WriteFile(InFolder(folder, timeOfFiles), now);
}

bool Player::Starts() {
  MoveFilesTo(device_, homes_[device_]);
  Launch();
  return HasLoaded();
}

// Each start has a folder of its own, so that it finds nothing of the last one in memory.
void Player::MoveFilesTo(const std::string& device, const std::string& from) {
  const std::string home = Format("{}/{}", root_, ++starts_);
  // The source may be the very entry of homes_ that is overwritten below, so the copy has to come
  // first.
  if (FolderExists(from)) std::filesystem::copy(from, home, std::filesystem::copy_options::recursive);
  homes_[device] = home;
  KeepFilesIn(home);
  FinishWaitingFiles();
}

void Player::Launch() {
  services = New<Services>(InFolder(Folders().home, "services.json"));
  services->device->language = language_;
  servers = New<LocalServers>(services->device->region, backend_);
  Application::Start("StartScene", StartHooks());
  isRunning_ = true;
}

bool Player::HasLoaded() {
  for (float waited = 0; waited < longestLoading; waited += step) {
    Step();
    if (MainController::Instance && MainController::Instance->IsGameLoaded) return true;
  }
  return false;
}

void Player::Quit() {
  // Comes first, so that the destructor does not quit a second time if something below throws.
  isRunning_ = false;
  KeepMusic();
  NoteOpenedTemplates();
  InputQueue::CancelTouches();
  if (hand_.Holds()) hand_.LetsGo();  // which this game does not hear any more
  Application::End();
  servers->Save();
  SceneGame::ReloadDomain();
  servers = nullptr;
  services = nullptr;
  Frame();
}

// What the dying program still writes goes into the folder that is left behind.
void Player::Kill() {
  // The network thread writes files as well, so it finishes before they are copied. On the third
  // start the copy is killed_3; it is taken before Quit can save anything, and the next start
  // begins from it.
  platform::internal::FinishNetworkDeeds();
  const std::string asTheyLie = Format("{}/killed_{}", root_, starts_);
  std::filesystem::copy(Folders().home, asTheyLie, std::filesystem::copy_options::recursive);
  Quit();
  homes_[device_] = asTheyLie;
}

void Player::CheckNothingIsLost() {
  if (!MainController::Instance || !MainController::Instance->IsGameLoaded) return;
  Waits(2);
  // Awards count when they have landed. Those that wait for a tutorial or for the end of a move are his
  // already.
  const auto areAwardsOnTheirWay = [] {
    return Ostrel::AwardController::Instance && Ostrel::AwardController::Instance->IsAnyOnItsWay();
  };
  for (float waited = 0; areAwardsOnTheirWay() && waited < 2 * patience; waited += step) Step();
  // What has not landed after 20 seconds could be missing after the kill without being a fault, so
  // nothing is compared.
  if (areAwardsOnTheirWay()) return;
  PictureNewScreen();
  // A deed may still be on its way to the server.
  std::string faults;
  // Compares at once and then after each second for ten seconds; the last answer stays in faults.
  for (float waited = 0; !(faults = Disagreements(*servers)).empty() && waited < patience; ++waited) Waits(1);
  if (!faults.empty()) FAIL_CHECK("what should be the same differs:\n", faults);
  const Belongings before = TakeLastingState();
  Kill();
  if (!Starts()) {
    FAIL_CHECK("the game does not load after it was killed", DescribeScreen());
    return;
  }
  faults = DifferencesBetween("before the kill", before, "after it", TakeLastingState());
  if (!faults.empty()) FAIL_CHECK("a kill changes what should last:\n", faults);
}

// --- Deeds

Vector2 Player::Aim(const Target& target, bool mustBeFree) {
  if (target.Pixel()) return *target.Pixel();
  constexpr int stepsAtRest = 3;
  constexpr float trembling = 1.5f;  // pixels: buttons breathe and bubbles bounce
  std::string obstacle;
  Vector2 last;
  // A place counts when three frames in a row each leave it within 1.5 pixels of the one before.
  // First seen at (200, 300) in step 0, it is returned in step 3; a leap, or a frame without a
  // free candidate, starts the count again. Ten seconds of patience make about 300 steps.
  for (int still = 0, steps = 0; steps * step < patience; ++steps, Step()) {
    std::optional<Vector2> place;
    obstacle = "is not there";
    for (const Ref<SceneObject>& object : target.Candidates()) {
      ScrollTo(*object);
      const std::optional<Rect> area = VisibleAreaOf(*object);
      const Ref<SceneObject> cover =
          area && mustBeFree ? EventSystem::InTheWayOf(*object, area->Center()) : nullptr;
      obstacle = !area ? "is out of sight" : cover ? "lies under " + cover->PathText() : "never stands still";
      if (!area || cover) continue;
      place = area->Center();
      break;
    }
    still = place && Distance(*place, last) < trembling ? still + 1 : 0;
    last = place.value_or(Vector2());
    if (still >= stepsAtRest) return last;
  }
  Fails(Format("{} {}", target.Name(), obstacle));
}

void Player::Presses(const Target& target) {
  Vector2 place = Aim(target);
  // What has only just come up under his finger he has to read first.
  for (; DoubleClick::IsMeantForAnother(place); place = Aim(target)) Step();
  PressesAtOnce(place);
}

void Player::PressesAtOnce(Vector2 place) {
  PictureNewScreen();
  hand_.MovesTo(place, step / 2);
  hand_.Presses();
  Step();
}

void Player::MovesTo(const Target& target, float seconds) {
  const Vector2 from = hand_.Place(), to = Aim(target, false);
  for (float passed = step; hand_.Place() != to; passed += step) {
    // Ends on the exact goal and not on a rounded Lerp, as the loop asks for equality. A hand that
    // is there already does not move.
    hand_.MovesTo(passed < seconds ? Lerp(from, to, passed / seconds) : to, step);
    Step();
  }
}

void Player::LetsGo() {
  hand_.LetsGo();
  Waits(2 * step);
}

void Player::Taps(const Target& target) { Holds(target, step); }

void Player::TapsAtOnce(const Target& target) {
  const auto candidates = target.Candidates();
  if (!target.Pixel() && candidates.empty()) Fails(target.Name() + " is not there");
  PressesAtOnce(target.Pixel() ? *target.Pixel() : AreaOf(*candidates.front()).Center());
  hand_.LetsGo();
  Step();
}

void Player::TapsTwice(const Target& target, float gap) {
  Presses(target);
  const Vector2 place = hand_.Place();
  hand_.LetsGo();
  // Without a gap the first release and the whole second click fall into a single frame.
  if (gap > 0) Waits(gap);
  hand_.MovesTo(place, 0);
  hand_.Presses();
  hand_.LetsGo();
  Waits(4 * step);
}

void Player::Holds(const Target& target, float seconds) {
  Presses(target);
  // Starting half a step in keeps rounding from adding or dropping a frame: Taps, with one step,
  // holds for exactly one more frame after the press.
  for (float held = step / 2; held < seconds; held += step) {
    hand_.Trembles(step);
    Step();
  }
  LetsGo();
}

void Player::Drags(const Target& from, const Target& to, float seconds) {
  // Found before the press and handed on as a pixel, so nothing is scrolled or searched for on the
  // way while the hand holds something.
  const Vector2 goal = Aim(to, false);
  Presses(from);
  MovesTo(goal, seconds);
  LetsGo();
}

void Player::TurnsWheel(const Target& over, float notches) {
  hand_.MovesTo(Aim(over, false), step);
  TurnsWheel(notches);
}

void Player::TurnsWheel(float notches) {
  hand_.TurnsWheel(notches);
  Step();
}

void Player::Types(std::string text) {
  // Marks all, so that typing replaces the old text; typing nothing would leave it there, so an
  // empty text strikes delete.
  hand_.Strikes(SDLK_a, true);
  text.empty() ? hand_.Strikes(SDLK_DELETE) : hand_.Types(text);
  Step();
  hand_.Strikes(SDLK_RETURN);
  Step();
}

void Player::PressesBack() {
  Waits(0.6f);  // what is still opening does not hear it
  PictureNewScreen();
  hand_.Strikes(SDLK_ESCAPE);
  Waits(2 * step);
}

void Player::Resizes(int width, int height) {
  Window::Resize(width, height);
  Waits(2 * step);
}

// --- Time

void Player::Waits(float seconds) {
  // Rounds to the nearest frame: 2 * step gives two, one second gives 30, and less than half a
  // step none.
  for (float waited = step / 2; waited < seconds; waited += step) Step();
}

void Player::LetsPass(TimeSpan span) {
  clock.Move(span);
  Waits(1);
}

void Player::Minimises(TimeSpan away) {
  Application::Pause(true);
  clock.Move(away);
  Application::Pause(false);
  Waits(1);
}

void Player::Hurries(float frame) {
  platform::internal::FinishNetworkDeeds();  // it reads and writes files, for which frames would be too fast
  Frame(frame);
  CheckErrors();
}

void Player::Step() {
  Hurries(step);
  // The count stands first so that it goes on in either case. A doubt calls for a look in the very
  // next frame.
  if (++steps_ % stepsBetweenLooks == 0 || !doubts_.empty()) CheckScreen();
}

// --- Eyes

bool Player::CanSee(const Target& target) const {
  return std::ranges::any_of(target.Candidates(),
                             [](const auto& object) { return VisibleAreaOf(*object).has_value(); });
}

void Player::Sees(const Target& target, float seconds) {
  const auto looks = [&] {
    // Opens what a more button hides but scrolls no list, unlike Aim.
    for (const auto& object : target.Candidates()) BringOut(*object);
    return CanSee(target);
  };
  WaitsUntil(target.Name() + " is seen", looks, seconds);
}

void Player::SeesNo(const Target& target, float seconds) {
  WaitsUntil(target.Name() + " has gone", [&] { return !CanSee(target); }, seconds);
}

std::string Player::Reads(const Target& target) {
  Sees(target);
  return Joined(target.Candidates().front()->FindAllBelow<Text>(), " ",
                [](const auto& text) { return text->GetText(); });
}

void Player::Looks(std::string_view name) {
  const char* const folder = std::getenv("PICTURES");
  if (!folder) return;
  CreateFolder(folder);
  Window::Picture().Save(Format("{}/{}_{:02}_{}.png", folder, JourneyName(), ++pictures_, name));
}

void Player::PictureNewScreen() {
  if (std::getenv("PICTURES") && screens_.insert(Joined(ReachableButtons(), " ")).second) Looks("screen");
}

// --- What fails by itself

void Player::ExpectsError(std::string words) { expectedErrors_.emplace(std::move(words), false); }
// Entered as if it had come, so the destructor does not miss it. Words that were given before keep
// their entry.
void Player::IsUsedToError(std::string words) { expectedErrors_.emplace(std::move(words), true); }

void Player::CheckErrors() {
  for (const std::string& error : TakeErrors()) {
    const auto expected =
        std::ranges::find_if(expectedErrors_, [&](const auto& e) { return error.contains(e.first); });
    if (expected != expectedErrors_.end()) {
      expected->second = true;
    } else if (reported_.insert(error).second) {
      FAIL_CHECK("an error was logged: ", error);
    }
  }
}

// What is just being filled has passed by the next look, and what slides lies elsewhere a frame later.
void Player::CheckScreen() {
  Window::DrawNow();
  const std::vector<std::string> blemishes = Blemishes();
  // A blemish has to be there in three looks before it fails: seen at step 20, doubted at step 40,
  // looked for again at step 41. Emptying doubts_ here makes that extra look a single one.
  const std::set<std::string> doubts = std::exchange(doubts_, {});
  for (const std::string& blemish : blemishes) {
    if (doubts.contains(blemish)) {
      reported_.insert(blemish);
      Looks("blemish");
      FAIL_CHECK(blemish);
    } else if (doubts.empty() && lastBlemishes_.contains(blemish) && !reported_.contains(blemish)) {
      doubts_.insert(blemish);
    }
  }
  // The extra look is left out, so that regular looks are compared with each other, 20 frames
  // apart.
  if (doubts.empty()) lastBlemishes_ = {blemishes.begin(), blemishes.end()};
}

void Player::Fails(const std::string& why) {
  // The picture has to be taken before FAIL, which throws.
  Looks("failed");
  FAIL(why, DescribeScreen());
  std::unreachable();
}

}  // namespace Journeys
