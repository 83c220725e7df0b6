#pragma once
// Objects that others may refer to without owning them. All of this belongs to the main thread.
#include <cstddef>
#include <cstdint>
#include <functional>
#include <type_traits>
#include <utility>
#include <vector>

class Object {
 public:
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;

  // False from Destroy on, although the memory stays valid until the frame ends.
  bool Alive() const { return !ended; }

 protected:
  Object();
  virtual ~Object();

  void EndLife() {
    ended = true;
    lives[slot] |= 1;
  }
  // From now on no Ref reaches this object any more.
  void Vanish();
  bool IsKept() const { return keeps > 0; }

 private:
  template <class T>
  friend class Ref;
  friend class Keep;

  virtual void Release() = 0;  // the last Keep of a vanished object is gone

  // How often each slot was used, times two; odd between Destroy and the end of that frame.
  static inline std::vector<uint32_t>& lives = *new std::vector<uint32_t>;

  uint32_t slot;
  uint32_t keeps = 0;
  bool ended = false, vanished = false;
};

// Holds on to an object without owning it: false from Destroy on. Until that frame ends `->` still works, later it
// throws.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Ref(U* object) {
    const Object* base = object;
    if (!base || base->vanished) return;  // its slot already counts for the next object
    pointer = object;
    slot = base->slot;
    life = Object::lives[slot] & ~1u;
  }
  template <class U>
    requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>)
  Ref(const Ref<U>& other) : pointer(other.pointer), slot(other.slot), life(other.life) {}

  explicit operator bool() const { return pointer && Object::lives[slot] == life; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!Reachable()) Fail();
    return *pointer;
  }
  // The object while it is alive, else nullptr.
  T* Get() const { return *this ? pointer : nullptr; }

  template <class U>
  bool operator==(const Ref<U>& other) const {
    return slot == other.slot && life == other.life && !pointer == !other.pointer;
  }
  bool operator==(std::nullptr_t) const { return !*this; }

 protected:
  template <class U>
  friend class Ref;
  friend struct std::hash<Ref<T>>;

  bool Reachable() const { return pointer && (Object::lives[slot] | 1) == (life | 1); }
  [[noreturn]] static void Fail();

  T* pointer = nullptr;
  uint32_t slot = 0;
  uint32_t life = 0;
};

template <class T>
Ref(T*) -> Ref<T>;

[[noreturn]] void ThrowGone(const char* what);

template <class T>
void Ref<T>::Fail() {
  ThrowGone(__PRETTY_FUNCTION__);
}

template <class T>
struct std::hash<Ref<T>> {
  size_t operator()(const Ref<T>& ref) const { return ref.slot * size_t(0x9E3779B97F4A7C15) + ref.life; }
};

// Keeps the memory of an object (not its life), so that a stored closure may use `this`.
class Keep {
 public:
  Keep() = default;
  explicit Keep(Object* object) : object(object) {
    if (object) object->keeps++;
  }
  Keep(const Keep& other) : Keep(other.object) {}
  Keep(Keep&& other) noexcept : object(std::exchange(other.object, nullptr)) {}
  Keep& operator=(Keep other) noexcept {
    std::swap(object, other.object);
    return *this;
  }
  explicit operator bool() const { return object; }
  ~Keep() {
    if (object && --object->keeps == 0 && object->vanished) object->Release();
  }

 private:
  Object* object = nullptr;
};
