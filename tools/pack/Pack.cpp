#include "pack/Pack.h"

#include <fmt/format.h>

#include <algorithm>
#include <atomic>
#include <exception>
#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <thread>

#include "engine/files/Content.h"

namespace fs = std::filesystem;

static void Write(const fs::path& path, const std::string& bytes) {
  fs::create_directories(path.parent_path());
  fs::path next = path.native() + ".next";
  if (!std::ofstream(next, std::ios::binary).write(bytes.data(), std::streamsize(bytes.size())).flush())
    throw std::runtime_error(path.native() + " cannot be written");
  fs::rename(next, path);
}

std::vector<std::string> FilesBelow(const std::string& folder, std::string_view ending) {
  std::vector<std::string> files;
  if (!fs::exists(folder)) return files;
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder))
    if (entry.is_regular_file() && entry.path().native().ends_with(ending)) files.push_back(entry.path());
  std::ranges::sort(files);
  return files;
}

std::string ReadText(const std::string& path) {
  if (auto text = ReadFile(path)) return *text;
  throw std::runtime_error(path + " is missing");
}

size_t LineAt(std::string_view text, size_t offset) {
  return 1 + size_t(std::ranges::count(text.substr(0, offset), '\n'));
}

pugi::xml_node ReadXml(const std::string& path, pugi::xml_document& document) {
  std::string text = ReadText(path);
  if (pugi::xml_parse_result result = document.load_string(text.c_str()); !result) {
    throw std::runtime_error(fmt::format("{}:{}: {}", path, LineAt(text, size_t(result.offset)), result.description()));
  }
  return document.document_element();
}

void Target::Make(const std::string& file, const std::string& inputs, const std::function<std::string()>& make) {
  {
    std::lock_guard lock(guard);
    if (!named.insert(file).second) throw std::runtime_error(file + " is made twice");
  }
  fs::path path = fs::path(folder) / file, note = fs::path(notes) / file;
  auto mark = [&, sum = std::hash<std::string>()(inputs)] {
    std::error_code isMissing;
    return fmt::format("{:016x} {}", sum, fs::file_size(path, isMissing));  // that it is whole, too
  };
  if (ReadFile(note) == mark()) return;
  Write(path, make());
  Write(note, mark());
  fmt::print("{}\n", path.native());
}

void Target::DeleteOthers() const {
  for (const std::string& note : FilesBelow(notes, "")) {
    const fs::path file = fs::relative(note, notes);
    if (named.contains(file)) continue;
    fs::remove(fs::path(folder) / file);
    fs::remove(note);
  }
}

void InParallel(size_t count, const std::function<void(size_t)>& work) {
  std::atomic<size_t> next = 0;
  std::mutex guard;
  std::exception_ptr failure;
  auto run = [&] {
    for (size_t i; (i = next++) < count;) try {
        work(i);
      } catch (...) {
        std::lock_guard lock(guard);
        failure = std::current_exception();
      }
  };
  std::vector<std::jthread> threads(std::min<size_t>(count, std::thread::hardware_concurrency()));
  for (std::jthread& thread : threads) thread = std::jthread(run);
  threads.clear();
  if (failure) std::rethrow_exception(failure);
}
