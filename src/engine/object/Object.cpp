#include "engine/object/Object.h"

#include <stdexcept>
#include <string>

#include "engine/object/Census.h"

namespace {
std::vector<uint32_t>& freeSlots = *new std::vector<uint32_t>;
size_t inMemory = 0;
}  // namespace

size_t ObjectsInMemory() { return inMemory; }

Object::Object() {
  inMemory++;
  if (freeSlots.empty()) {
    slot = uint32_t(lives.size());
    lives.push_back(0);
  } else {
    slot = freeSlots.back();
    freeSlots.pop_back();
  }
}

Object::~Object() {
  Vanish();
  freeSlots.push_back(slot);
  inMemory--;
}

void Object::Vanish() {
  if (vanished) return;
  ended = vanished = true;
  lives[slot] = (lives[slot] | 1) + 1;
}

void ThrowGone(const char* what) {
  std::string type = what;  // "... [T = Button]"
  if (size_t start = type.find("T = "); start != type.npos) type = type.substr(start + 4, type.rfind(']') - start - 4);
  throw std::logic_error("the " + type + " that is used here is missing or was destroyed");
}
