// The game: in a window for players, or played by a script as fast as it can.

#include <SDL.h>
#include <fcntl.h>
#include <pthread.h>
#include <sys/file.h>
#include <sys/prctl.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <thread>

#include "engine/assets/data.h"
#include "engine/audio/audio.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/input/input.h"
#include "engine/platform/application.h"
#include "engine/platform/files.h"
#include "engine/platform/preferences.h"
#include "engine/platform/screen.h"
#include "engine/platform/window.h"
#include "engine/render/hidden_context.h"
#include "engine/render/rasteriser.h"
#include "engine/render/render_world.h"
#include "engine/scene/template.h"
#include "engine/script/script.h"
#include "framework/processor_di.h"
#include "services/publisher/omb_kit.h"
#include "services/remote/remote_config.h"
#include "services/saving/saver_keys.h"
#include "services/sound/haptics.h"
#include "toolkit/date_time.h"

using namespace Engine;

// `./play` reads this list, too.
static const char usage[] = R"(Without anything: the game.
  --script FILE      plays by a script, without a window: see docs/scripts.md
  --pictures FOLDER  where the script's pictures go, instead of build/pictures
  --sound FILE       writes what is heard during a script, and tells how loud it is; draws no pictures
  --saves FOLDER     keeps the progress there
  --frames 20        draws all frames of a script, and lists each that takes the program more than so many ms, without the rasteriser
  --size 1080x2400   of the screen that a script plays on
  --scene FILE       starts another scene of the assets folder
  --debug            with a menu for developers and testers
  --update           as after an update of the game: the player gets the levels and remote values of today
  --help             lists all this
F11: full screen. Escape: closes what is open. The wheel zooms big boards, and scrolls lists.
)";

// An empty script makes main open a window, and only a longestFrame above 0 turns on the measuring
// of frames.
struct Options {
  std::string script, pictures, sound, saves, scene = "game.json";
  Vector2 size{540, 960};
  float longestFrame = 0;
  bool isUpdate = false;
};

// Two flags stand alone; every other option takes the argument after it as its value. If there is
// none, the value is empty and is refused.
static void Read(int count, char** arguments, Options& options) {
  for (int i = 1; i < count; ++i) {
    std::string name = arguments[i];
    if (name == "--debug") {
      options.scene = "debug/game.json";
      continue;
    }
    if (name == "--update") {
      options.isUpdate = true;
      continue;
    }
    std::string value = ++i < count ? arguments[i] : "";
    auto& size = options.size;
    // Texts are taken whole, so this starts as the full length. For numbers %n overwrites it with
    // the count of characters read: "1080x2400" gives 9 of 9, while "20ms" gives 2 of 4 and is
    // refused.
    int end = static_cast<int>(value.size());  // of what was read
    bool isRight = !value.empty();
    if (name == "--script")
      options.script = value;
    else if (name == "--pictures")
      options.pictures = value;
    else if (name == "--sound")
      options.sound = value;
    else if (name == "--saves")
      options.saves = value;
    else if (name == "--scene")
      options.scene = value;
    else if (name == "--frames")
      isRight = std::sscanf(value.c_str(), "%f%n", &options.longestFrame, &end) == 1;
    else if (name == "--size")
      isRight = std::sscanf(value.c_str(), "%fx%f%n", &size.x, &size.y, &end) == 2 && size.x >= 16 &&
                size.y >= 16 && size.x <= 1e4f && size.y <= 1e4f;
    else
      throw std::invalid_argument(fmt::format("there is no option \"{}\"", name));
    if (!isRight || end != std::ssize(value))
      throw std::invalid_argument(fmt::format("{} can't be \"{}\"", name, value));
  }
}

/// Two running games would each write over what was won in the other. The lock ends with the program.
static void LockSaves(const std::string& folder) {
  std::error_code error;
  std::filesystem::create_directories(folder, error);
  // The descriptor stays open until the process ends, because closing it would give up the lock.
  // O_CLOEXEC keeps it out of programs started from here, which could otherwise hold the lock
  // longer than the game.
  int lock = open((folder + "/lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0644);
  // LOCK_NB makes flock return at once, and only EWOULDBLOCK means that another holds the lock.
  // Any other error lets the game start without one.
  if (lock >= 0 && flock(lock, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK)
    throw std::runtime_error(Vadirivu::OmbKit::Get().getLocalizedString("already_running"));
}

// The lock comes first, so a second game is turned away before it opens the preferences.
static void OpenSaves(const std::string& folder, const Options& options) {
  if (!folder.empty()) LockSaves(folder);
  SetDataFolder(folder);
  Preferences::Get().Open(DataFile("preferences"));
  if (!options.isUpdate) return;
  Preferences::Get().Delete(Vadirivu::SaverKeys::BuildGuidKey);  // that of the last start
  Vadirivu::Tornquil::RemoteConfig::RemoteConfig::ResetConfigs();
}

static std::unique_ptr<Scene> scene;

static void Start(const std::string& file) {
  scene = std::make_unique<Scene>("Game");
  Template<>(file).Clone(scene->Root());
}
// Waits for the input phase of the next frame, because the caller may belong to the scene that is
// destroyed here. The parameters are copies, as the coroutine outlives the call that started it.
// The callback runs while there is no scene.
static Task<> StartBetweenFrames(std::string file, std::function<void()> between) {
  co_await NextFrame({}, Phase::Input);
  scene.reset();
  if (between) between();
  Start(file);
}

static Task<> StartScene(Script::Words words) {
  Start(words[0]);
  co_return;
}
static const Script::Command startScene("scene", "FILE: starts another scene in place of the game",
                                        StartScene);

/// The scene is gone and its tasks have left before anything else ends.
static void Finish() {
  // Tasks need some more frames to leave after their scene has gone. There are ten at most, so one
  // that doesn't end can't hold up the exit. Saving comes last, to include what they still wrote.
  scene.reset();
  for (int i = 0; i < 10 && !FrameLoop::Get().IsIdle(); ++i) FrameLoop::Get().RunFrame();
  scene.reset();  // one that was to come just then
  Preferences::Get().Save();
}

/// Of this thread alone: what others do on the machine doesn't count.
static double WorkedMilliseconds() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

static std::vector<double> measured;  // in ms
static int mostTriangles = 0;

// Splits a frame by the thread's CPU time: with begin at 100, 112 after the logic and 118 after
// drawing, it took 18 ms, 6 of them for its picture. Game time moves on by the script's frame
// length, however long the work takes.
static void RunMeasuredFrame(float longest) {
  static double begin = 0;  // the first frame has all that came before it
  FrameLoop::Get().RunFrame(Script::FrameLength());
  double logic = WorkedMilliseconds();
  RenderWorld::Get().DrawToWindow();
  double now = WorkedMilliseconds();
  measured.push_back(now - begin);
  mostTriangles = std::max(mostTriangles, RenderWorld::Get().LastCounts().triangles);
  if (now - begin > longest)
    LogInfo("{:.2f} s: a frame of {:.0f} ms, {:.0f} of them for its picture; {}",
            FrameLoop::Get().UnscaledNow(), now - begin, now - logic,
            Vadirivu::SharedData::IsFirstLoop ? "the start" : Script::AllFacts());
  // A player's frames leave other threads more time.
  while (Texture::drawnNow > 0) std::this_thread::sleep_for(std::chrono::microseconds(200));
  // Read anew after the log and the wait, so that neither is charged to the next frame.
  begin = WorkedMilliseconds();
}

// Fixes what could differ from run to run: screen size, random seed, time zone, clock and frame
// length. The result is 0 only if the script had no failure and the game logged no error.
static int PlayScript(const Options& options) {
  auto saves = options.saves;
  if (saves.empty()) {
    saves = std::filesystem::temp_directory_path() / ("bands." + std::to_string(getpid()));
    std::filesystem::remove_all(saves);  // of a script that was killed and had the same number
  }
  OpenSaves(saves, options);
  // With --sound alone this passes an empty folder, which turns pictures off. With neither option
  // the default folder stays.
  if (!options.pictures.empty() || !options.sound.empty()) Script::SetPicturesFolder(options.pictures);
  Screen::Get().Resize(options.size);
  Input::Get().isTouchScreen = true;
  Random::Get().Seed(1);
  setenv("TZ", "UTC0", 1);
  Vadirivu::DateTime::Clock = [] { return 1715774400 + FrameLoop::Get().UnscaledNow(); };  // a noon in May
  options.sound.empty() ? DoWithoutAudioDevice() : RecordSound();

  int errors = 0;
  // Listens from before the start until this function returns, so errors logged while Finish runs
  // count as well.
  LogListener listener([&](LogLevel level, const std::string&) { errors += level == LogLevel::Error; });
  Start(options.scene);
  std::string failure;
  auto play = [](std::string file, bool isSeen, std::string& failure) -> Task<> {
    failure = co_await Script::Play(file);
    if (!failure.empty() && isSeen) co_await Script::TakePicture("failed.png");
    Script::SetPicturesFolder("");  // a film ends here, too: all goes now, and it would show nothing
  };
  auto task = play(options.script, !options.pictures.empty(), failure);
  if (options.longestFrame > 0) MakeHiddenContext(), LeaveOutRasteriser(), Texture::isDrawnAhead = true;
  while (!task.IsDone())
    options.longestFrame > 0 ? RunMeasuredFrame(options.longestFrame)
                             : FrameLoop::Get().RunFrame(Script::FrameLength());
  if (!measured.empty()) {
    // After sorting, the middle element is the median: index 2 of 5 frames, and of 4 the upper of
    // the middle two.
    std::ranges::sort(measured);
    LogInfo("half of {} frames took less than {:.2f} ms, and none drew more than {} triangles",
            measured.size(), measured[measured.size() / 2], mostTriangles);
  }
  if (!options.sound.empty()) std::fputs(FinishRecording(options.sound).c_str(), stdout);
  Finish();
  // Only after Finish, which still saves the preferences.
  if (options.saves.empty()) std::filesystem::remove_all(saves);

  if (!failure.empty()) std::fprintf(stderr, "%s\n", failure.c_str());
  if (errors) std::fprintf(stderr, "%s: the game has logged %d errors\n", options.script.c_str(), errors);
  return failure.empty() && !errors ? 0 : 1;
}

// SDL's list ends with an entry whose language is null; without a list the result is empty.
// Countries are dropped, so en_US and en_GB give "en" twice.
static std::vector<std::string> FindLanguages() {
  std::vector<std::string> languages;
  auto* found = SDL_GetPreferredLocales();
  for (auto* locale = found; locale && locale->language; ++locale) languages.emplace_back(locale->language);
  SDL_free(found);
  return languages;
}

/// Where the player's data belong, also if nothing can be written there: then he is told.
static std::string HomeOfSaves() {
  auto* data = std::getenv("XDG_DATA_HOME");
  auto* home = std::getenv("HOME");
  return (data && *data ? data : std::string(home ? home : "") + "/.local/share") + "/Bands/Bands";
}

// The handler belongs to the whole function, so the window has already been destroyed when the
// message box appears.
static int PlayInWindow(const Options& options) try {
  Application::languages = FindLanguages();
  OpenSaves(options.saves.empty() ? HomeOfSaves() : options.saves, options);
  Window window(Application::name);
  Vadirivu::Haptics::UseDevices();
  try {
    Start(options.scene);
  } catch (const std::exception& error) {
    auto text = Vadirivu::OmbKit::Get().getLocalizedString("start_failed");
    for (std::size_t at; (at = text.find("<br>")) != std::string::npos;) text.replace(at, 4, "\n");
    throw std::runtime_error(text + "\n\n" + error.what());
  }
  Texture::isDrawnAhead = true;
  std::string lastFailure;
  using Clock = std::chrono::steady_clock;
  for (auto last = Clock::now(); window.HandleEvents();) {
    auto now = Clock::now();
    // After a long break the game goes on where it was.
    FrameLoop::Get().RunFrame(std::min(std::chrono::duration<float>(now - last).count(), 0.1f));
    // Taken from the frame's beginning, so drawing and sleeping count towards the next step.
    last = now;
    try {
      RenderWorld::Get().DrawToWindow();
    } catch (const std::exception& error) {
      // A failure that repeats in every frame is logged once, until its text changes. The game
      // goes on.
      if (std::exchange(lastFailure, error.what()) != error.what())
        LogError("drawing has failed: {}", lastFailure);
    }
    window.Show();
    // Counted from the frame's beginning: if shortestFrame is 10 ms and the work took 4, it sleeps
    // for about 6.
    std::this_thread::sleep_until(now + window.shortestFrame);
  }
  Finish();
  return 0;
} catch (const std::exception& error) {
  LogError("{}", error.what());
  // Who has started it by an icon sees no terminal. The box may be a process of its own: whatever ends the program, ends both.
  for (int signal : {SIGINT, SIGTERM}) std::signal(signal, SIG_DFL);
  // The handler runs in each forked child and has the kernel kill it when its parent dies. The
  // setting survives exec, so it also holds for a helper program.
  pthread_atfork(nullptr, nullptr, [] { prctl(PR_SET_PDEATHSIG, SIGKILL); });
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Bands", error.what(), nullptr);
  return 1;
}

/// Whoever starts it by an icon is in some other folder: then the data lie beside the program, or where it was built.
static void FindAssets() {
  if (std::filesystem::exists("assets/game.json")) return;
  std::error_code error;
  // If the link can't be read, the path is empty and the loop ends at once, leaving the assets
  // folder as it was. Otherwise, for /g/build/bin/game, it tries /g/build/bin, /g/build and /g.
  auto program = std::filesystem::read_symlink("/proc/self/exe", error);
  for (int i = 0; i < 3 && program.has_relative_path(); ++i) {
    program = program.parent_path();
    if (std::filesystem::exists(program / "assets/game.json", error))
      return SetAssetsFolder(program / "assets");
  }
}

int main(int count, char** arguments) try {
  if (count == 2 && arguments[1] == std::string("--help")) return std::fputs(usage, stdout), 0;
  Options options;
  try {
    Read(count, arguments, options);
  } catch (const std::invalid_argument& error) {
    std::fprintf(stderr, "%s\n%s", error.what(), usage);
    return 2;
  }
  DataReader::isForgiving = true;
  FindAssets();
  Application::StartScene = [](auto file, auto between) { StartBetweenFrames(file, between).Forget(); };
  return options.script.empty() ? PlayInWindow(options) : PlayScript(options);
} catch (const std::exception& error) {
  LogError("{}", error.what());
  return 1;
}
