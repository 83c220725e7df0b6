#pragma once
// A program of this engine: its window, its sounds, and the loop that drives them.
#include <filesystem>
#include <string>

#include "engine/sound/Sounds.h"
#include "engine/window/Window.h"

struct ProgramOptions {
  std::string name;   // of its folder for what it keeps for the player
  std::string title;  // of its window
  int width = 540, height = 960;
  std::filesystem::path content = "content";
  std::filesystem::path userFolder;  // empty: the device's usual place
};

class Program {
 public:
  explicit Program(const ProgramOptions& options);
  ~Program();
  Program(const Program&) = delete;

  int Run();  // until Quit; returns its code
  void Quit(int code = 0);

  // Off for frames that nobody sees, as most of the tour's: everything but drawing goes on.
  bool isDrawn = true;

  Window window;
  Sounds sounds;

 private:
  void Hear();
  void Draw();

  bool isRunning = true, hasNewFrame = false;
  int code = 0;
};

void ChooseFolders(const ProgramOptions& options);  // for whoever reads settings before there is a Program
void LoadAtlases();                                // all that the content has; a Program does so by itself

// The running one. There is none in most tests.
Program& TheProgram();
bool HasProgram();
