/*
 * Turns the words of the command line into a running game and takes it down again at the end.
 * Prepare does the part that options can make fail: it chooses folders, opens the window, and
 * makes the services, the input script and the local servers, in that order because the later
 * steps use the earlier ones. Then main starts the usual scene or shows a single template, and
 * runs frames either by count with a fixed step or by the clock. Both loops stop on the same
 * question, IsOver, which signals, the window and the application can each answer.
 */
#include <malloc.h>
#include <sys/stat.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <fstream>
#include <optional>

#include "app/last_deeds.h"
#include "app/start_hooks.h"
#include "app/start_timing.h"
#include "devtools/debug_controller.h"
#include "local/local_servers.h"
#include "platform/content/content.h"
#include "platform/device/services.h"
#include "platform/draw/window.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/files/waiting_files.h"
#include "platform/input/input_script.h"
#include "platform/loop/command_line.h"
#include "platform/loop/frame.h"
#include "platform/object/errors.h"
#include "platform/scenes/application.h"
#include "platform/sound/voice.h"
#include "platform/text/terminal.h"
#include "platform/ui/canvas.h"
#include "platform/ui/screens/preview.h"
#include "platform/ui/screens/service_panel.h"
#include "ui/screens/intermission.h"

namespace {

constexpr float usualStep = 1 / 60.0f, longestStep = 86400;  // seconds
// Both bounds are allowed themselves, and hold for width and height alike.
constexpr int shortestSide = 100, longestSide = 8192;        // of the window

// What can be asked of the program: one line each.
struct Options : platform::CommandLine {
  using CommandLine::CommandLine;
  // 0, the default, means no count: the game then runs by the clock until something ends it.
  int frames = Count("--frames", "N", "runs N frames as fast as it can, then ends", 0);
  // Has an effect only together with --frames. With --frames 120 --step 0.5 the game lives through
  // 60 seconds, however long the computer takes for them.
  float step =
      Number("--step", "SECONDS", "time that passes in each of these frames", usualStep, longestStep);
  bool timeStart = Switch("--time-start", "ends when the game is loaded, and tells its longest frame");
  bool noWindow = Switch("--no-window", "draws in memory only");
  bool verbose = Switch("--verbose", "prints the whole log, not only its errors");
  bool developer = Switch("--developer", "asks who is to play, and offers the console with its cheats");
  std::string link = Text("--link", "ADDRESS", "starts as if this link had been opened");
  std::string size = Text("--size", "WIDTHxHEIGHT", "of the window, in pixels; else it is as you left it");
  std::string show = Text("--show", "PATH", "opens only this template; the key O outlines its rectangles");
  std::string screenshot = Text("--screenshot", "FILE", "saves the last picture there, as PNG");
  std::string input = Text("--input", "FILE",
                           "plays what the file says that the player does; src/platform/input/input_script.h "
                           "tells how to write it");
  bool mouse = Switch("--mouse", "plays it with the real mouse: pipe the output into \"xdotool -\"");
  std::string data = Text("--data", "FOLDER", "keeps the player's files there", platform::UsualHome());
  std::string backend = Text("--backend", "FOLDER",
                             "where the merge game's players, friends and guilds are kept: several devices, "
                             "each with its own --data, can share it");
  bool fresh = Switch("--fresh", "starts as on a new device, and keeps nothing");
  std::string content =
      Text("--content", "FOLDER",
           "reads content from there as it is, unpacked; the city's tables stay as they were built");
  std::string answers =
      Text("--answers", "FILE", "how the store, the ads and the log-ins answer: a JSON file");
  std::string journal =
      Text("--journal", "FILE", "notes there what the game tells the services of the device");
};

// Tokens lie in it, so a new home and the usual one are the user's alone.
void MakeHome(const std::string& home) {
  // Asked before CheckWritable, so that the answer is about the folder as it was found. A folder
  // that exists and was named with --data keeps the permissions its owner gave it.
  const bool isOurs = !platform::FolderExists(home) || home == platform::UsualHome();
  platform::CheckWritable(home);
  if (isOurs) chmod(home.c_str(), 0700);
}

// Must come before whatever asks for Folders().home, as OpenWindow and MakeServices do.
void ChooseFolders(const Options& options) {
  platform::CheckShipped(platform::ShippedFolder());
  // A wrong folder is refused here by one file that content has to contain, not later in the
  // middle of loading.
  if (!options.content.empty() &&
      !platform::FileExists(platform::InFolder(options.content, "local/city.json"))) {
    platform::Raise("--content: {} has no local/city.json", options.content);
  }
  platform::ReadContentFrom(options.content);
  if (!options.backend.empty()) platform::CheckWritable(options.backend);
  // With --fresh the home is neither made nor claimed, and --data goes unused. The content and the
  // --backend folder above still count.
  if (options.fresh) return;
  MakeHome(options.data);
  platform::KeepFilesIn(options.data);
  platform::ClaimHome();
  platform::FinishWaitingFiles();
}

// Warnings are for those who develop the game: a player could do nothing about them.
platform::LogShare ShareOfLog(const Options& options) {
  // --verbose wins when --developer is given as well.
  if (options.verbose) return platform::LogShare::All;
  return options.developer ? platform::LogShare::Warnings : platform::LogShare::Errors;
}

// Puts the path before what ReadPlans complains about, as its message alone would not tell which
// file is meant. ReadFile stands outside the try, so its errors pass unchanged.
void ReadAnswers(platform::ServiceScript& script, const std::string& path) {
  const std::string plans = platform::ReadFile(path);
  try {
    script.ReadPlans(plans);
  } catch (const platform::Error& error) {
    platform::Raise("{}:{}", path, error.what());
  }
}

// Before anything is played. A file that is there keeps what it holds.
void CheckTarget(std::string_view option, const std::string& path) {
  if (path.empty()) return;
  // Has to be known before the next line, since opening for appending creates a missing file. Only
  // a file that came into being through this test is deleted again.
  const bool isNew = access(path.c_str(), F_OK) != 0;
  if (!std::ofstream(path, std::ios::app)) platform::Raise("{}: {} can't be written to", option, path);
  if (isNew) platform::DeleteFile(path);
}

platform::Ptr<platform::Services> MakeServices(const Options& options) {
  auto services =
      platform::New<platform::Services>(platform::InFolder(platform::Folders().home, "services.json"));
  if (!options.answers.empty()) ReadAnswers(*services->script, options.answers);
  CheckTarget("--journal", options.journal);
  services->script->WriteJournalTo(options.journal);
  services->device->launchLink = options.link;
  return services;
}

// Touching fresh memory takes longer than most of what is done with it: the large pieces in which pictures
// and sounds are made serve again.
void KeepFreedMemory() {
  // Requests below 32 MB now come from the heap instead of a mapping of their own, which would go
  // back to the system as soon as it is freed. The heap's free end is handed back only when it
  // exceeds 64 MB.
  constexpr int megabyte = 1 << 20;
  mallopt(M_MMAP_THRESHOLD, 32 * megabyte);
  mallopt(M_TRIM_THRESHOLD, 64 * megabyte);
}

void OpenWindow(const Options& options) {
  platform::Window::Wishes wishes{.shown = !options.noWindow};
  const auto fits = [](int side) { return side >= shortestSide && side <= longestSide; };
  // Catches anything after the height, so only a count of exactly 2 is a proper size. "800x600"
  // gives 2, "800x600a" gives 3 and "800" gives 1. Five characters per number keep it from
  // overflowing: "800x123456" reads 12345, leaves the 6 for rest, and is refused.
  char rest = 0;
  if (options.size.empty()) {
    wishes.place = platform::InFolder(platform::Folders().home, "window.json");
  } else if (std::sscanf(options.size.c_str(), "%5dx%5d%c", &wishes.width, &wishes.height, &rest) != 2 ||
             !fits(wishes.width) || !fits(wishes.height)) {
    platform::Raise("--size needs WIDTHxHEIGHT, each from {} to {}, not \"{}\"", shortestSide, longestSide,
                    options.size);
  }
  platform::Window::Open(wishes);
  if (wishes.shown && !platform::Window::IsOnScreen()) {
    platform::Raise("there is no display to show the game on; --no-window runs it without one");
  }
  const auto fitScreen = [] { platform::Canvas::SetScreen(platform::Window::Size()); };
  // Called once by hand for the size the window opened with; the handler below follows its later
  // changes.
  fitScreen();
  platform::Window::OnResize().Add(platform::Platform(), fitScreen);
}

// A script that fails ends the program.
platform::Task<> PlayToTheEnd(std::string script, platform::Hand hand) {
  // Becomes true only when PlayInput has returned normally. If an error leaves the coroutine
  // before that, the Finally quits the application; after a script that succeeds the game goes on.
  bool isPlayed = false;
  const platform::Finally end([&isPlayed] {
    if (!isPlayed) platform::Application::Quit();
  });
  co_await platform::PlayInput(std::move(script), platform::Window::Size().y, hand);
  isPlayed = true;
}

// Gives an empty pointer without --input, which main checks for. CheckInput comes before the
// start, so a script it objects to fails in Prepare.
platform::Ptr<platform::Job> PlayScript(const Options& options) {
  if (options.input.empty()) return {};
  const std::string script = platform::ReadFile(options.input);
  platform::CheckInput(script);
  return PlayToTheEnd(script, options.mouse ? platform::Hand::Mouse : platform::Hand::Inner)
      .OwnedBy(platform::Program());
}

// Whoever ends the program from outside, with Ctrl-C, with its terminal or as the computer is shut down,
// loses nothing either.
volatile std::sig_atomic_t stopped = 0;

// The handler only sets a flag, as little else is allowed inside a signal handler. The loops see
// it through IsOver before their next frame, and main then goes through its usual ending.
// std::signal returns the earlier handler, which is how an ignored SIGHUP is recognised and
// ignored again.
void HeedSignals() {
  const auto stop = [](int) { stopped = 1; };
  for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, stop);
  // Under nohup it outlives its terminal.
  if (std::signal(SIGHUP, stop) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
}

bool IsOver() { return stopped || platform::Window::WasClosed() || platform::Application::IsQuitting(); }

bool ShowOneTemplate(const std::string& path) {
  const platform::Ref<platform::SceneObject> shown = platform::ShowTemplate(path);
  if (!shown) {
    platform::LogError("There is neither a template {} nor a class for it", path);
    return false;
  }
  platform::ShowExamples(*shown);
  platform::ShowTownBehind(*shown);
  platform::FollowOutlineKey();
  return true;
}

void RunFrames(int count, float step) {
  for (int i = 0; i < count && !IsOver(); ++i) platform::RunFrame(step);
}

void RunInRealTime() {
  for (double last = platform::RealTime(); !IsOver();) {
    if (platform::Application::IsPaused()) {
      platform::Window::WaitInPause();
      // The clock starts afresh after a pause. Otherwise the first frame after ten minutes of
      // pause would get a step of 600 seconds.
      last = platform::RealTime();
      continue;
    }
    // Read once per round and used for both the step and the wait, so no time is lost between
    // frames: with last at 10.000 and now at 10.020 the frame gets 0.020, which includes the
    // previous frame's work and waiting.
    const double now = platform::RealTime();
    platform::RunFrame(static_cast<float>(now - last));
    last = now;
    platform::Window::WaitForNextFrame(now);
  }
}

// Held by main until it returns, so all three outlive the loops and the final Save.
struct Surroundings {
  platform::Ptr<platform::Services> services;
  platform::Ptr<Vestra::LocalServers> servers;
  platform::Ptr<platform::Job> script;  // if one is played
};

// All that the options can make fail, before anything is played. None when the player has been told why not.
std::optional<Surroundings> Prepare(const Options& options) {
  try {
    platform::PrintLog(ShareOfLog(options));
    ChooseFolders(options);
    OpenWindow(options);
    CheckTarget("--screenshot", options.screenshot);
    const auto services = MakeServices(options);
    const auto script = PlayScript(options);
    return Surroundings{
        services, platform::New<Vestra::LocalServers>(services->device->region, options.backend), script};
  } catch (const platform::Error& error) {
    // The terminal is told in any case, the window's alert comes on top unless --no-window is
    // given. The empty result makes main return 2 without another message.
    std::fprintf(stderr, "%s\n", platform::ForTerminal(error.what()).c_str());
    if (!options.noWindow) platform::Window::Alert(platform::Format("Town can't start: {}.", error.what()));
    platform::Application::End();
    platform::Window::Close();
    return {};
  }
}

}  // namespace

int main(int count, char** words) {
  const Options options(count, words);
  // Comes before the check for problems, so --help works even beside a wrong option.
  if (options.HelpWanted()) {
    std::printf("./run starts the game. Options:\n%s", options.Help().c_str());
    return 0;
  }
  if (const std::string problem = options.Problem(); !problem.empty()) {
    std::fprintf(stderr, "%s; --help lists the options\n", platform::ForTerminal(problem).c_str());
    return 2;
  }
  // Set before Prepare, so that it already holds for the memory used there.
  KeepFreedMemory();
  const auto around = Prepare(options);
  if (!around) return 2;
  const auto& [services, servers, script] = *around;
  if (options.noWindow) {
    platform::Voice::PlayUnheard();
  } else {
    platform::Voice::OpenLoudspeaker();
  }
  platform::ShowToasts(*services->device);
  Ostrel::DebugController::IsForDevelopers = options.developer;
  if (options.timeStart) Vestra::TimeTheStart();
  if (options.show.empty()) {
    platform::Application::Start("StartScene", Vestra::StartHooks());
  } else if (!ShowOneTemplate(options.show)) {
    return 2;
  }
  HeedSignals();
  if (options.frames > 0) {
    RunFrames(options.frames, options.step);
  } else {
    // Nobody is asked in a run with --frames or without a window, where no one may be there to
    // answer.
    if (!options.noWindow) Vestra::AskPerson(*services->script, options.developer);
    RunInRealTime();
    platform::Fence(Vestra::SendLastDeeds);
  }
  // Reached when the frames ran out, or the game was ended, with the script still under way.
  if (script && script->Running()) platform::LogError("The game ended before the input script did");
  // Has to happen while the window is still open, as the picture is taken from it.
  if (!options.screenshot.empty() && !platform::Window::Picture().Save(options.screenshot)) {
    platform::LogError("The picture can't be written to {}", options.screenshot);
  }
  platform::Application::End();
  platform::Window::Close();
  // Comes after Application::End, so that what changes during the ending is saved as well.
  platform::Fence([&] { servers->Save(); });
  // 1 means that the game ran but errors were noted; 2, returned further up, means that it never
  // got to play.
  return platform::TakeErrors().empty() ? 0 : 1;
}
