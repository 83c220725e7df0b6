// Small components for trying things out. Nothing in the game uses them.
#include "engine/controls/Button.h"
#include "engine/controls/TextInput.h"
#include "engine/elements/Label.h"
#include "engine/figures/Ghost.h"
#include "engine/figures/Particles.h"
#include "engine/figures/SkeletonPlayer.h"
#include "engine/frame/Routine.h"
#include "engine/frame/Time.h"
#include "engine/frame/Tween.h"
#include "engine/input/Input.h"
#include "engine/stage/Stage.h"

// Marks a node, and nothing more.
class DoNothing : public Component {};
REGISTER(DoNothing)

// Its node outlives the scene.
class DestroyTest : public Component {
 public:
  void Started() override { node->SetParent(IsOnCanvas(*node) ? AlwaysCanvas() : Always()); }
};
REGISTER(DestroyTest)

// On a label: the size of the window in pixels.
class Resolution : public Component {
 public:
  static Vec2 GetScreenWidthAndHeight() { return TheScreen().pixels; }
  void Update() override {
    const Vec2 size = GetScreenWidthAndHeight();
    node->Get<Label>()->SetLiteralText(std::to_string(int(size.x)) + " x " + std::to_string(int(size.y)));
  }
};
REGISTER(Resolution)

// Its button plays an effect again from the beginning.
class ResetPlay : public Component {
  FIELDS(Component, particle)
 public:
  void Created() override {
    node->Get<Button>()->onClick.Add(this, [this] { particle->Restart(); });
  }

 private:
  Ref<Particles> particle;
};
REGISTER(ResetPlay)

// Lines that show for a while. Enter opens and closes a field to write in.
class ChatLog : public Component {
  FIELDS(Component, txtLog, chattext, ShowTextDuration)
  ACTIONS(SendChatMessage, Clear, Submit)
 public:
  void SendChatMessage(std::string_view text) {
    txtLog->SetLiteralText(log.append("\n").append(text));
    shownAt = Time().game;
  }
  void Clear() { txtLog->SetText(log = ""); }

  void Update() override {
    if (KeyWentDown(Key::Enter)) {
      chattext->node->SetActive(!chattext->node->IsActiveSelf());
      if (chattext->IsActive()) chattext->Focus();
    }
    if (chattext->IsActive()) shownAt = Time().game;
    txtLog->node->SetActive(shownAt && Time().game - *shownAt < ShowTextDuration);
  }

 private:
  void Submit() {
    chattext->SetSilently("");
    chattext->node->SetActive(false);
  }

  Ref<Label> txtLog;
  Ref<TextInput> chattext;
  float ShowTextDuration = 5;
  std::string log;
  std::optional<double> shownAt;
};
REGISTER(ChatLog)

// The arrows move its node; with Control, fast.
class FlyCamera : public Component {
  FIELDS(Component, movementSpeed, fastMovementSpeed)
 public:
  void Update() override {
    const float speed = KeyIsHeld(Key::Control) ? fastMovementSpeed : movementSpeed;
    node->SetPosition(node->Position() + KeyDirection() * (speed * Time().delta));
  }

 private:
  float movementSpeed = 10, fastMovementSpeed = 100;
};
REGISTER(FlyCamera)

// A figure that jumps between two places, leaves fading copies on its way, and flashes.
class Example1 : public Component {
  FIELDS(Component, figure, p1, p2, p3)
 public:
  void Activated() override { Run(Play()); }

 private:
  Routine Play() {
    while (true) {
      p1->Stop();
      p2->Stop();
      flash.Stop();
      figure->dark = {0, 0, 0};
      co_await Jump({0, 3});
      co_await Seconds(1);
      p1->Play();
      co_await Seconds(0.3);
      flash = Animate(this, 1, 0, 0.05f, [this](float light) { figure->dark = {light, light, light}; });
      flash.SetEase(Ease::Linear).BackAndForth();
      p2->Play();
      co_await Seconds(1);
      co_await Jump({0, -3});
      co_await Seconds(3);
    }
  }

  Routine Jump(Vec2 to) {
    constexpr float apart = 0.5f;
    p3->Restart();
    co_await Seconds(0.2);
    p3->Restart();
    Node& body = *figure->node;
    const Vec2 from = body.Position(), way = to - from;
    const float length = std::hypot(way.x, way.y);
    for (float gone = 0; gone < length; gone += apart) {
      body.SetPosition(from + way * (gone / length));
      Ghost::Leave(body, {.seconds = 0.5f});
    }
    body.SetPosition(to);
  }

  Ref<SkeletonPlayer> figure;
  Ref<Particles> p1, p2, p3;
  Tween flash;
};
REGISTER(Example1)
