#pragma once
// What shows something of the game says what that depends on, and is drawn again by itself:
//
//   class Popup_Achievements : public UIPopup {
//     FIELDS(UIPopup, ...)
//     REDRAWS_ON(MY_ACHIEVEMENT_UPDATED, MY_PLAYER_UPDATED)   // after FIELDS
//     void Refresh() override;                                // draws the present state, and does nothing else
//
// However many of these events come, it is drawn once, at the end of their frame; while hidden, when it shows again.
// Refresh may switch its own node off, and is then called on, as long as the parent shows.
#include "core/EventBus.h"
#include "engine/object/Component.h"

class EventBehaviour : public Component {
  FIELDS(Component)
 public:
  virtual void Refresh() {}  // called at the start, too
  void Redraw();             // at the end of this frame, after what no event tells

  // For what has to be done at an event, not drawn. It hears them from its start until it is destroyed, even while it
  // is inactive.
  virtual void HandleEvent(const GameEvent& event) {}
  virtual bool ListenEdgeEvents() const { return true; }
  virtual bool ListenWorldEvents() const { return true; }

  // Holds redraws back during a show that they would disturb.
  virtual bool IsBusy() const { return false; }

  void Started() override;

  // What is still to be drawn belonged to a player who is signed out.
  static void ForgetRedraws();

 protected:
  void Listen();
  virtual void Hear(const GameEvent& event);
  virtual bool RedrawsOn(GameEventType type) const { return false; }  // see REDRAWS_ON
  virtual bool IsSeen() const;                                        // redraws wait for it

 private:
  friend class Question;
  friend bool IsAsking(const Component* asker);
  static void RedrawAll();
  void Draw();

  struct Ear final : EventListener {
    explicit Ear(EventBehaviour& owner) : owner(owner) {}
    void HandleEvent(const GameEvent& event) override { owner.Hear(event); }
    bool IsListening() const override { return owner.Alive(); }
    EventBehaviour& owner;
  } ear{*this};
  bool isStale = false;      // it is to be drawn again
  bool hidesItself = false;  // its last Refresh has switched its node off
  bool isAsking = false;     // see shell/Ask.h
};

#define REDRAWS_ON(...)                               \
 protected:                                           \
  bool RedrawsOn(GameEventType type) const override { \
    using enum GameEventType;                         \
    for (GameEventType one : {__VA_ARGS__}) {         \
      if (one == type) return true;                   \
    }                                                 \
    return Inherited::RedrawsOn(type);                \
  }                                                   \
                                                      \
 public:
