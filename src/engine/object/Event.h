#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Guard.h"
#include "engine/object/Component.h"

// The listener that a file binds: onClick="OnCount(-1)".
struct FileListener {
  Ref<Component> target;
  std::string action;
  std::string constant;  // what stands in the brackets
  bool hasConstant = false;

  bool Read(std::string_view text);
  bool Bind(Node& node);  // to the first component from there upwards that knows the action
  void Call(ActionArgument argument) const;
};

// What a control tells. Listeners of files and of code are kept apart, and any of them may change the list while it
// is called: new ones hear the next event, removed ones nothing more.
template <class... A>
class Event {
 public:
  using Listener = std::function<void(A...)>;

  // Calls `listener` until `owner` is destroyed.
  void Add(Component* owner, Listener listener) {
    listeners.push_back(std::make_shared<Entry>(Entry{owner, std::move(listener)}));
  }
  // Replaces all that code has added.
  void Set(Component* owner, Listener listener) {
    Clear();
    Add(owner, std::move(listener));
  }
  void Clear() {
    for (auto& entry : listeners) entry->removed = true;
    if (!raising) listeners.clear();
  }
  void ClearPersistent() { fileListener = {}; }  // what the layout bound
  bool IsHeard() const { return fileListener.target || !listeners.empty(); }

  void operator()(A... arguments) {
    if (fileListener.target) {
      if constexpr (std::is_constructible_v<ActionArgument, A...>) {
        fileListener.Call(ActionArgument(arguments...));
      } else {
        fileListener.Call({});
      }
    }
    raising++;
    for (size_t i = 0, count = listeners.size(); i < count; i++) {
      std::shared_ptr<Entry> entry = listeners[i];
      if (entry->removed) continue;
      if (!entry->owner) {
        entry->removed = true;
        continue;
      }
      Guard(entry->owner->TypeName(), "a listener", [&] { entry->listener(arguments...); });
    }
    if (--raising == 0) std::erase_if(listeners, [](auto& entry) { return entry->removed; });
  }

 private:
  template <class E>
  friend class EventType;

  struct Entry {
    Ref<Component> owner;
    Listener listener;
    bool removed = false;
  };

  FileListener fileListener;
  std::vector<std::shared_ptr<Entry>> listeners;
  int raising = 0;
};

template <class E>
class EventType final : public FieldType {
 public:
  EventType() : FieldType(Kind::Event) {}
  bool Read(void* event, std::string_view text) const override { return Listener(event).Read(text); }
  bool Bind(void* event, Node& node) const override { return Listener(event).Bind(node); }
  void Copy(void* to, const void* from) const override { Listener(to) = static_cast<const E*>(from)->fileListener; }
  void Remap(void* event) const override { FieldTypeOf<Ref<Component>>().Remap(&Listener(event).target); }

 private:
  static FileListener& Listener(void* event) { return static_cast<E*>(event)->fileListener; }
};

template <class... A>
struct FieldTypeFor<Event<A...>> {
  using Type = EventType<Event<A...>>;
};
