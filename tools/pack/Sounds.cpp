// content/sounds: recipes from which the synthesiser makes every sound and all music.
//
//   <Sound name="toast pop" level="-20" room="0.1">         two names for it; its loudest moment in dB; its echoes
//     <Tone pitch="c5 g5" time="0.2" partials="1 2:0.3"/>   a voice; sounds/Synth.h tells what can be set
//     <Notes with="koto" step="0.1">c5 . e5+g5 - </Notes>   '.' is silence, '-' holds the note, '+' joins several
//   </Sound>
//   <Music ...>                                             the same as a loop, as long as its longest notes
//     <Phrase name="Verse">c5 e5 Turn*2</Phrase>            notes that several parts play: by its name, Turn twice
//   <Instrument name="koto">                                voices whose pitch is a multiple of the note's
#include <ogg/ogg.h>
#include <sndfile.h>

#include <algorithm>
#include <cctype>
#include <cmath>
#include <cstdio>
#include <cstring>
#include <list>
#include <map>
#include <memory>
#include <sstream>
#include <stdexcept>

#include "pack/Kinds.h"
#include "pack/Pack.h"
#include "sounds/Synth.h"

namespace {

using Entry = pugi::xml_node;
using Instruments = std::map<std::string, Entry>;

constexpr float headroom = 3;  // dB, so that a fight in which many sound together is not cut off

struct Played {
  Voice voice;
  double at;
};

template <class Value>
const Value& Find(const std::map<std::string, Value>& known, const std::string& name) {
  auto found = known.find(name);
  if (found == known.end()) throw std::runtime_error("there is no " + name);
  return found->second;
}

std::vector<std::string> Split(const std::string& text, char separator = ' ') {
  std::vector<std::string> words;
  std::istringstream stream(text);
  for (std::string word; std::getline(stream, word, separator);)
    if (!word.empty()) words.push_back(word);
  return words;
}

// "440", or a note such as "a4" or "c#5".
float Pitch(const std::string& word) {
  constexpr const char* notes = "c d ef g a b";
  const char* note = std::strchr(notes, word.at(0));
  if (!note) return std::stof(word);
  int semitones = int(note - notes) + (word.at(1) == '#') + 12 * (word.back() - '0');
  return 440 * std::exp2(float(semitones - 57) / 12);
}

float Gain(Entry entry) { return std::pow(10.0f, entry.attribute("volume").as_float() / 20); }

Voice ReadVoice(Entry entry, float note, float held) {
  static const std::map<std::string, Voice::Kind> kinds{
      {"Tone", Voice::Tone}, {"Pluck", Voice::Pluck}, {"Noise", Voice::Noise}};
  Voice voice{.kind = Find(kinds, entry.name()), .gain = Gain(entry)};
  std::vector<std::string> pitches = Split(entry.attribute("pitch").as_string("1"));
  voice.pitch = note * Pitch(pitches.front());
  voice.glide = note * Pitch(pitches.back());
  for (auto [name, value] : {std::pair("attack", &voice.attack),
                             {"held", &voice.held},
                             {"time", &voice.time},
                             {"vibrato", &voice.vibrato},
                             {"width", &voice.width},
                             {"brightness", &voice.brightness}})
    *value = entry.attribute(name).as_float(*value);
  if (entry.attribute("sustain").as_bool()) voice.held = std::max(0.0f, held - voice.attack);
  if (entry.attribute("partials")) voice.partials.clear();
  for (const std::string& partial : Split(entry.attribute("partials").value())) {
    std::vector<std::string> parts = Split(partial, ':');
    voice.partials.push_back({std::stof(parts[0]), parts.size() > 1 ? std::stof(parts[1]) : 1});
  }
  return voice;
}

// Notes as they are played: instead of the name of a phrase, which begins with a capital, what that holds.
void AddWords(Entry notes, Entry recipe, std::vector<std::string>& words) {
  std::string text = notes.text().get();
  std::ranges::replace(text, '\n', ' ');
  for (const std::string& word : Split(text)) {
    if (!std::isupper(static_cast<unsigned char>(word[0]))) {
      words.push_back(word);
      continue;
    }
    const std::vector<std::string> parts = Split(word, '*');
    const Entry phrase = recipe.find_child_by_attribute("Phrase", "name", parts[0].c_str());
    if (!phrase) throw std::runtime_error("there is no phrase " + parts[0]);
    for (int i = 0; i < (parts.size() > 1 ? std::stoi(parts[1]) : 1); i++) AddWords(phrase, recipe, words);
  }
}

// Returns when the last step ends.
double AddNotes(Entry notes, float step, const Instruments& instruments, std::vector<Played>& played) {
  step = notes.attribute("step").as_float(step);
  std::vector<std::string> words;
  for (int i = 0; i < notes.attribute("repeat").as_int(1); i++) AddWords(notes, notes.parent(), words);
  double begin = notes.attribute("at").as_double();
  for (size_t i = 0; i < words.size(); i++) {
    if (words[i] == "." || words[i] == "-") continue;
    auto next = std::find_if(words.begin() + long(i) + 1, words.end(), [](auto& word) { return word != "-"; });
    float held = step * float(next - words.begin() - long(i));
    for (const std::string& note : Split(words[i], '+'))
      for (Entry entry : Find(instruments, notes.attribute("with").value())) {
        Voice voice = ReadVoice(entry, Pitch(note), held);
        voice.gain *= Gain(notes);
        voice.pan = notes.attribute("pan").as_float();
        played.push_back({voice, begin + step * double(i)});
      }
  }
  return begin + step * double(words.size());
}

Sound Make(Entry recipe, const Instruments& instruments) {
  float step = recipe.attribute("step").as_float(0.1f), room = recipe.attribute("room").as_float();
  bool loop = recipe.name() == std::string_view("Music");
  std::vector<Played> played;
  double end = 0;
  for (Entry notes : recipe.children("Notes")) end = std::max(end, AddNotes(notes, step, instruments, played));
  for (Entry entry : recipe)
    if (entry.name() != std::string_view("Notes") && entry.name() != std::string_view("Phrase"))
      played.push_back({ReadVoice(entry, 1, 0), entry.attribute("at").as_double()});
  if (!loop) {
    for (auto& [voice, at] : played) end = std::max(end, at + voice.Length());
    if (room > 0) end += 0.8;
  }

  Sound sound(end, loop);
  for (auto& [voice, at] : played) Play(voice, at, sound);
  if (room > 0) AddRoom(sound, room);
  SetLoudness(sound, recipe.attribute("level").as_float(-16) - headroom);
  if (!loop) CutSilence(sound);
  return sound;
}

std::string Text(Entry entry) {
  std::ostringstream text;
  entry.print(text);
  return text.str();
}

// The encoder numbers each stream by chance. Without that the same sound has the same bytes, and nobody who has it
// downloads its pack again.
std::string WithoutNumber(const std::string& ogg) {
  std::string result;
  ogg_sync_state pages;
  ogg_sync_init(&pages);
  std::ranges::copy(ogg, ogg_sync_buffer(&pages, long(ogg.size())));
  ogg_sync_wrote(&pages, long(ogg.size()));
  for (ogg_page page; ogg_sync_pageout(&pages, &page) == 1;) {
    constexpr int number = 14;  // where it stands in a page's header
    std::fill_n(page.header + number, 4, 0);
    ogg_page_checksum_set(&page);
    result.append(page.header, page.header + page.header_len).append(page.body, page.body + page.body_len);
  }
  ogg_sync_clear(&pages);
  return result;
}

std::string Encode(const Sound& sound) {
  std::unique_ptr<FILE, int (*)(FILE*)> file(std::tmpfile(), std::fclose);
  SF_INFO info{.samplerate = sampleRate, .channels = 2, .format = SF_FORMAT_OGG | SF_FORMAT_VORBIS};
  SNDFILE* encoder = file ? sf_open_fd(fileno(file.get()), SFM_WRITE, &info, false) : nullptr;
  if (!encoder) throw std::runtime_error("the encoder does not start");
  for (size_t i = 0; i < sound.left.size(); i++) {
    float both[] = {sound.left[i], sound.right[i]};
    sf_writef_float(encoder, both, 1);
  }
  sf_close(encoder);
  std::fseek(file.get(), 0, SEEK_END);
  std::string bytes(size_t(std::ftell(file.get())), 0);
  std::rewind(file.get());
  if (std::fread(bytes.data(), 1, bytes.size(), file.get()) != bytes.size())
    throw std::runtime_error("the disk is full");
  return WithoutNumber(bytes);
}

}  // namespace

void PackSounds(Target& target) {
  std::string shared = ReadText("tools/pack/Sounds.cpp") + ReadText("tools/sounds/Synth.cpp");
  std::list<pugi::xml_document> files;
  std::vector<Entry> recipes;
  Instruments instruments;
  for (const std::string& path : FilesBelow("content/sounds", ".xml"))
    for (Entry entry : ReadXml(path, files.emplace_back())) {
      if (entry.name() != std::string_view("Instrument")) {
        recipes.push_back(entry);
        continue;
      }
      instruments[entry.attribute("name").value()] = entry;
      shared += Text(entry);
    }
  InParallel(recipes.size(), [&](size_t i) {
    std::string names = recipes[i].attribute("name").value();
    for (const std::string& name : Split(names)) try {
        target.Make("sounds/" + name + ".ogg", shared + Text(recipes[i]),
                    [&] { return Encode(Make(recipes[i], instruments)); });
      } catch (const std::exception& fault) {
        throw std::runtime_error("content/sounds, " + name + ": " + fault.what());
      }
  });
}
