#include "game/autoplay/Session.h"

#include <SDL_events.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <mutex>
#include <thread>

#include "core/Config.h"
#include "core/Constants.h"
#include "core/RandomSeed.h"
#include "data/GameData.h"
#include "data/LoadData.h"
#include "data/Localizer.h"
#include "data/ResourceManager.h"
#include "data/packs/AssetBundleManager.h"
#include "engine/base/Log.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Renderer.h"
#include "engine/files/Content.h"
#include "engine/files/Threads.h"
#include "engine/frame/DeviceClock.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Time.h"
#include "engine/input/Input.h"
#include "engine/program/Program.h"
#include "engine/stage/DrawList.h"
#include "engine/stage/Stage.h"
#include "engine/storage/PreferenceStore.h"
#include "engine/storage/ProtectedStore.h"
#include "engine/storage/UserFolder.h"
#include "engine/template/Template.h"
#include "engine/web/Web.h"
#include "game/autoplay/FrameWatch.h"
#include "game/autoplay/SignInAtOnce.h"
#include "game/autoplay/Steps.h"
#include "lobby/chores/LobbyActions.h"
#include "net/Link.h"
#include "platform/PlatformManager.h"
#include "platform/desktop/ServicePage.h"
#include "prefs/GamePrefs.h"
#include "server/LocalServers.h"
#include "server/Prepared.h"
#include "server/StartDate.h"
#include "shell/BadgeSource.h"
#include "shell/GameManager.h"
#include "shell/scenes/Connections.h"
#include "shell/scenes/SceneLoader.h"

namespace fs = std::filesystem;
using namespace std::chrono_literals;

namespace {

// A thirtieth that adds up without rounding, however late it is: else a frame has more physics in one session than in
// another.
constexpr double frameSeconds = 34953.0 / (1 << 20);
constexpr const char *allContent = "build/content", *startContent = "build/packs/start", *packs = "build/packs/server";

Session* running = nullptr;

std::mutex errorsMutex;
std::vector<std::string> errors;
LogListener listenerBefore = nullptr;

void KeepErrors(LogLevel level, const std::string& line) {
  if (listenerBefore) listenerBefore(level, line);
  std::lock_guard lock(errorsMutex);
  if (level == LogLevel::Error) errors.push_back(line);
}

std::vector<std::string> TakeErrors() {
  std::lock_guard lock(errorsMutex);
  return std::exchange(errors, {});
}

// One for all sessions of a program, as the stores on the device remember their place.
fs::path FolderOf(const Outset& outset) {
  static const struct Scratch {
    std::string path = fs::temp_directory_path() / "veraveda_XXXXXX";
    Scratch() { mkdtemp(path.data()); }
    ~Scratch() { fs::remove_all(path); }
  } scratch;
  return outset.keptIn.empty() ? fs::path(scratch.path) : outset.keptIn;
}

// However long they take: what they bring must be there in the same frame on any machine.
void AwaitOtherThreads() {
  const auto end = std::chrono::steady_clock::now() + 2min;
  while (HasBackgroundWork() || HasWebRequests()) {
    if (std::chrono::steady_clock::now() > end) throw std::runtime_error("background work or a download does not end");
    std::this_thread::sleep_for(20us);
  }
}

// At the ports that they had before, one of which another program may hold for a moment.
std::unique_ptr<LocalServers> ServersAt(const ServerOptions& options) {
  for (const auto end = std::chrono::steady_clock::now() + 10s;; std::this_thread::sleep_for(100ms)) {
    try {
      return std::make_unique<LocalServers>(options);
    } catch (const std::runtime_error&) {
      if (std::chrono::steady_clock::now() > end) throw;
    }
  }
}

// Of the one before: fingers and keys end when a window loses the focus.
void LetGoOfDevice() {
  for (SDL_WindowEventID what : {SDL_WINDOWEVENT_FOCUS_LOST, SDL_WINDOWEVENT_FOCUS_GAINED}) {
    SDL_Event event{.type = SDL_WINDOWEVENT};
    event.window.event = Uint8(what);
    HandleInput(event);
  }
}

// While the client works, its device's clock holds, and else that of the servers, which is right.
class ClockOf {
 public:
  explicit ClockOf(double ahead) : before(now) { Set(ahead); }
  ~ClockOf() { Set(before); }
  ClockOf(const ClockOf&) = delete;

 private:
  static void Set(double ahead) { ShiftDeviceTime(ahead - std::exchange(now, ahead)); }
  static inline double now = 0;
  const double before;
};

void ExchangeAll() {
  ClockOf device(Session::Get().clockAhead);
  Link::ExchangeAll();
}

}  // namespace

void ChooseLanguage(const std::string& name) {
  auto language = ParseEnum<SystemLanguage>(name);
  if (!language) throw std::invalid_argument("There is no language " + name);
  Preferences().SetInt("Popup_Language_Selected", int(*language));
  PlatformManager::ClearLanguage();
}

void Fail(const std::string& problem, Where where) {
  throw std::runtime_error(
      fmt::format("{}:{}: {}", fs::path(where.file_name()).filename().string(), where.line(), problem));
}

Session& Session::Get() {
  if (!running) throw std::logic_error("steps need a Session");
  return *running;
}

// --- Beginning and end

Session::Session(Outset given) : outset(std::move(given)) {
  CheckPrepared(outset.as);
  StopClock(ReadStartDate(outset.at));
  BeginPhysicsStep();
  LetGoOfDevice();
  Utility::SeedRandom(outset.seed);
  running = this;
  TakeErrors();
  listenerBefore = SetLogListener(KeepErrors);
  try {
    SetUpDevice();
    SetUpServers();
    Enter();
  } catch (...) {
    End();
    throw;
  }
}

Session::~Session() { End(); }

void Session::SetUpDevice() {
  setenv("TZ", "UTC", 1);
  const fs::path user = FolderOf(outset) / "player";
  ChooseUserFolder("veraveda", user);
  if (outset.keptIn.empty()) {
    Preferences().DeleteAll();
    for (const char* secret : {Constants::Key::SNS_ID, Constants::Key::GUEST_SNS_ID}) Secrets().Delete(secret);
    GamePrefs<>::ClearAll();
  }
  static bool hasArt = false;
  if (outset.pictures.empty()) {
    SetContentFolder(allContent);
    SetScreen(smallestCanvas);
    if (!std::exchange(hasArt, true)) LoadAtlases();
  } else {
    fs::create_directories(outset.pictures);
    const char* content = outset.begin == Begin::AtLogin ? startContent : allContent;
    program = std::make_unique<Program>(ProgramOptions{"veraveda", "", outset.width, outset.height, content, user});
    program->isDrawn = false;
    PlatformManager::Init();
    hasArt = false;  // it goes with the program's window
  }
  ChooseLanguage(outset.language);
  Connections::Get().loginResult = nullptr;
}

void Session::SetUpServers() {
  Link::connectWithin = [this](int port) {
    ClockOf theirs(0);
    return servers ? line.Lead(servers->Connect(port), port == servers->options.worldPort) : -1;
  };
  SetContentFolder(allContent);
  SetContentPacks({});
  if (outset.begin == Begin::AtLogin) {  // only what the servers need
    Localizer::Get() = {};
    Await(GameData::Load());
    Await(ResourceManager::Load());
  } else {
    Await(LoadData());
  }
  options = std::make_unique<ServerOptions>(
      ServerOptions{.folder = FolderOf(outset) / "server", .seed = outset.seed, .residentsOut = outset.residents});
  if (outset.keptIn.empty()) fs::remove_all(options->folder);
  fs::create_directories(options->folder);

  static int packsPort = 0;  // the client asks for it only once, which may be in any session
  if (outset.begin == Begin::AtLogin) {
    options->packs = FolderOf(outset) / "packs";  // a copy, which a test may damage
    fs::copy(packs, options->packs, fs::copy_options::recursive | fs::copy_options::update_existing);
  } else if (packsPort == 0) {
    options->packs = packs;
  }
  options->packsPort = packsPort;
  StartServers();
  packsPort = options->packsPort;
  Config::Override(
      fmt::format("<Config><ServerHost>127.0.0.1:{0}</ServerHost><DevelopmentServerHost>127.0.0.1:{0}"
                  "</DevelopmentServerHost><UpdateUrlPrefix>http://127.0.0.1:{1}/</UpdateUrlPrefix>"
                  "<UpdateOriginUrlPrefix>http://127.0.0.1:{1}/</UpdateOriginUrlPrefix></Config>",
                  options->worldPort, packsPort));
}

void Session::Enter() {
  BeginPhysicsStep();  // however many frames loading has taken
  GameManager::Get();  // which translates all texts
  if (outset.begin == Begin::InGallery) return SceneLoader::Get().GoScene("Gallery", true);
  if (outset.begin == Begin::AtLogin) {
    SetContentFolder(startContent);  // the rest has to be downloaded
    return SceneLoader::Get().GoToLogin();
  }
  const std::string login = "GUEST_" + MakeSecret();
  AddPlayer(*servers, "Wick", outset.as, login);
  SignInAtOnce(login);
  ArrivesIn(MapIDs::LOBBY);
  if (outset.map != 0) GoTo(outset.map);
  // Until the lobby has its badges and has said what it says on arrival: it does one of these every fifth frame.
  const size_t chores = BadgeSource::All().size() + LobbyAction::All().size();
  Pass(std::max(3.0, double(chores + 2) * 5 * frameSeconds + 1));  // and opens what they have recorded each second
  if (outset.as != "new") GameManager::Get().HideAllPopups();
}

void Session::End() {
  SignOutAtOnce();
  for (ServicePage* page : AlwaysCanvas()->AllInChildren<ServicePage>()) page->node->Destroy();
  SetContentFolder(allContent);
  if (outset.begin == Begin::AtLogin && !program && options) AssetBundleManager::Get().Clear();
  FreeDestroyed();
  servers.reset();
  Link::connectWithin = nullptr;
  SetContentPacks({});
  FreeDestroyed();
  SetLogListener(listenerBefore);
  running = nullptr;
}

void Session::StopServers() {
  if (servers) *options = servers->options;
  servers.reset();
}

void Session::StartServers() {
  StopServers();
  servers = ServersAt(*options);
  *options = servers->options;
}

// --- Frames

void Session::Frame(Where where) {
  const double beforeServers = ThreadMilliseconds();
  for (int tick = Ticks(); tick > 0; tick--) Exchange();
  const double ofServers = ThreadMilliseconds() - beforeServers;
  if (!program) {  // which has these among the steps of a frame
    for (SDL_Event event; SDL_PollEvent(&event);) HandleInput(event);
    UpdateInput();
    RunPosted();
  }
  {
    ClockOf device(clockAhead);
    RunFrame();
  }
  hasPicture = program && program->isDrawn;
  if (!program) drawsFrames ? DrawStage(ActiveRenderer()) : CollectStage();
  if (frameEnded) frameEnded(ofServers);
  for (const std::string& error : TakeErrors()) {
    auto allows = [&](const std::string& words) { return error.find(words) != error.npos; };
    if (std::ranges::none_of(allowedErrors, allows)) Fail("an error was logged: " + error, where);
  }
}

// How often the servers, which are quick, have their turn before the next frame.
int Session::Ticks() {
  constexpr int longFrame = 15, fromLongToLong = 40;
  const int usual = std::max(1, int(std::lround(1 / (outset.framesASecond * frameSeconds))));
  return usual > 1 && ++frames % fromLongToLong == 0 ? longFrame : usual;
}

// What was asked in one frame is answered in the next, unless the line is slow.
void Session::Exchange() {
  AdvanceClock(frameSeconds);
  line.Pass(frameSeconds);
  AwaitOtherThreads();
  do ExchangeAll();
  while (line.Carry());
  if (servers) servers->Turn();
  for (bool isMoving = true; isMoving;) {
    ExchangeAll();
    isMoving = servers && servers->WriteRest();
    isMoving |= line.Carry();
  }
}

void Session::DrawFrame(Where where) {
  if (!program) return Frame(where);
  program->isDrawn = true;
  for (int i = 0; i < 2; i++) Frame(where);  // names wait until a body has its pictures, which drawing unpacks
  program->isDrawn = false;
}

Pixels Session::Picture() const { return hasPicture ? ActiveRenderer().ReadFrame() : Pixels(); }

void Session::SaveFrame(const std::string& name, Where where) {
  DrawFrame(where);
  if (!program) return;
  const std::string file = outset.pictures / (name + ".png");
  if (!program->window.SavePicture(file)) Fail("there is no picture " + file, where);
  fmt::print("{}\n", file);
  if (pictureSaved) pictureSaved();
}
