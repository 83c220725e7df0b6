#include "engine/program/Program.h"

#include <SDL_events.h>
#ifdef __GLIBC__
#include <malloc.h>
#endif

#include <chrono>
#include <set>
#include <thread>

#include "engine/base/Log.h"
#include "engine/draw/Atlas.h"
#include "engine/files/Content.h"
#include "engine/files/Threads.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Time.h"
#include "engine/input/Input.h"
#include "engine/stage/DrawList.h"
#include "engine/storage/PreferenceStore.h"
#include "engine/storage/ProtectedStore.h"
#include "engine/storage/UserFolder.h"

namespace {

Program* program = nullptr;
// Screens of 120 pictures a second get every second one. While the scene is unseen, nobody misses more than a few.
constexpr std::chrono::microseconds shortestFrame(10'500), shortestUnseen(66'000);

// Pictures come and go in blocks of about a megabyte. By itself the allocator soon puts these among the small ones, in
// heaps that hardly ever shrink: after some minutes of play more than half of them were holes.
void KeepLargeBlocksApart() {
#ifdef __GLIBC__
  mallopt(M_MMAP_THRESHOLD, 512 << 10);
  mallopt(M_TRIM_THRESHOLD, 4 << 20);  // else it would now ask the system too often
#endif
}

ProgramOptions Prepared(const ProgramOptions& options) {
  KeepLargeBlocksApart();
  ChooseFolders(options);
  return options;
}

std::set<std::string> Atlases() {
  std::set<std::string> names = ListContent("art");
  std::erase_if(names, [](const std::string& name) { return !name.ends_with(".atlas"); });
  return names;
}

}  // namespace

void ChooseFolders(const ProgramOptions& options) {
  ChooseUserFolder(options.name.c_str(), options.userFolder);
  SetContentFolder(options.content);
}

void LoadAtlases() {
  for (const std::string& name : Atlases()) LoadAtlas(name);
}

Program& TheProgram() { return *program; }
bool HasProgram() { return program; }

Program::Program(const ProgramOptions& options) : window(Prepared(options).title, options.width, options.height) {
  program = this;
  LoadAtlases();
  SetScreen(window.Size());
  [[maybe_unused]] static const bool isCalled = [] {  // the loop outlives each program
    Every(Moment::Input, [] {
      if (program) program->Hear();
    });
    Every(Moment::Clocks, [] {
      if (program) program->sounds.Update(Time().real);
    });
    Every(Moment::Draw, [] {
      if (program) program->Draw();
    });
    return true;
  }();
}

void Program::Hear() {
  window.Poll([this](const SDL_Event& event) {
    if (event.type == SDL_QUIT) Quit();
    HandleInput(event);
  });
  if (window.Size() != TheScreen().pixels) SetScreen(window.Size());
  UpdateInput();
  RunPosted();
}

void Program::Draw() {
  if (!isDrawn || window.IsMinimized()) return CollectStage();
  DrawStage(ActiveRenderer());
  hasNewFrame = true;
}

Program::~Program() {
  ResetScene();
  FreeDestroyed();
  for (const std::string& name : Atlases()) RemoveAtlas(name);  // their textures are the window's
  Preferences().WriteNow();
  Secrets().Save();
  program = nullptr;
}

int Program::Run() {
  int pictures = 0;
  while (isRunning) {
    auto start = std::chrono::steady_clock::now();
    RunFrame();
    if (std::exchange(hasNewFrame, false)) {
      window.Show();
      pictures++;
    }
    Preferences().Update();
    std::this_thread::sleep_until(start + (isSceneDrawn && !window.IsMinimized() ? shortestFrame : shortestUnseen));
  }
  LogInfo("{} pictures were shown, the last one of {} corners", pictures, ActiveRenderer().LastFrame().vertices.size());
  return code;
}

void Program::Quit(int withCode) {
  isRunning = false;
  code = withCode;
}
