// A ring of the emotions that the player owns, around the finger. The chosen one shows over the player's head.
#include <numbers>

#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "engine/controls/Button.h"
#include "engine/elements/Image.h"
#include "engine/elements/Plain.h"
#include "engine/frame/Routine.h"
#include "engine/frame/Tween.h"
#include "engine/input/Input.h"
#include "engine/stage/Stage.h"
#include "net/Client.h"
#include "net/messages/field.pb.h"
#include "shell/player/MyPlayer.h"
#include "ui/UIPopup.h"

// Opens a ring of owned emotions at the pointer, fills its circle in this time and lets the icons
// grow in step with it. A tap on an icon sends the emotion as a chat command and then closes the
// ring the way a cancel does, by shrinking it before it hides.
constexpr float fillSeconds = 0.33f;

class Popup_SayEmotion : public UIPopup {
  FIELDS(UIPopup, imgBack, goRing, imgCircle, objEmotion)
 public:
  void Started() override {
    constexpr double pause = 0.05;
    UIPopup::Started();
    std::vector<const ResourceItem*> emotions;
    for (const ResourceItem* row : ResourceManager::Get().GetItemsByType(ItemType::EMOTION)) {
      if (MyPlayer::Get()->GetItemByDataID(row->id)) emotions.push_back(row);
    }
    // closedAt is static and so outlasts the popup: an opening within 0.05 seconds of the last
    // closing is turned away, as is one without emotions.
    if (emotions.empty() || std::abs(worldClock.ServerTime() - closedAt) < pause) return Hide();
    imgCircle->share = 0;
    Animate(imgCircle.Get(), 0, 1, fillSeconds, [ring = imgCircle](float share) {
      ring->share = share;
    }).SetEase(Ease::Linear);
    for (int i = 0; i < std::ssize(emotions); i++) Add(*emotions[size_t(i)], i, int(emotions.size()));
    SetPosition();
  }

  void Resized() override { SetPosition(); }  // the phone was turned

  void OnCancel() override {
    constexpr float shrinking = 0.15f;
    // Only the first call counts. The popup stays for the 0.15 seconds of shrinking, and OnEmotion
    // tests the same flag so that nothing is sent then.
    if (std::exchange(isOnCancel, true)) return;
    closedAt = worldClock.ServerTime();
    imgBack->touchable = false;
    StopTweens(imgCircle->node);
    ScaleTo(goRing.Get(), 0, shrinking);
    After(this, shrinking, [this] { Hide(); });
  }

 private:
  static inline double closedAt = 0;

  // From the top, clockwise. Each appears when the ring has passed the one before it.
  void Add(const ResourceItem& emotion, int index, int count) {
    constexpr float growing = 0.1f;
    // With 4 emotions, index 1 stands at 90 degrees, which is the anchor (1, 0.5) on the right
    // edge.
    const float angle = float(360 / count * index) * std::numbers::pi_v<float> / 180;
    Node* icon = objEmotion->Clone();
    icon->Find<Image>("Icon")->SetPicture(emotion.sprite.Get());
    icon->Find<Button>("Emotion")->SetOnClick(this, [this, id = emotion.id] { OnEmotion(id); });
    icon->SetAnchor({0.5f + 0.5f * std::sin(angle), 0.5f + 0.5f * std::cos(angle)});
    icon->SetScale(0);
    // With 4 emotions the first two start at once, the third after 0.0825 seconds and the fourth
    // after 0.165.
    ScaleTo(icon, 1, growing).SetDelay(fillSeconds * float(std::max(index - 1, 0)) / float(count));
  }

  void SetPosition() {
    const Rect screen = TheScreen().SafeArea();
    const float reach = goRing->GlobalRect().height / 2;
    const Vec2 pointer = PointerInCanvas();
    // Up and down the whole ring is kept on the screen; sideways only its centre is.
    goRing->SetGlobalPosition({std::clamp(pointer.x, screen.x, screen.Max().x),
                               std::clamp(pointer.y, screen.y + reach, screen.Max().y - reach)});
  }

  void OnEmotion(int dataID) {
    if (isOnCancel) return;
    network::Say line;
    line.set_text(Utility::SFormat("/emotion {0}", dataID));
    EdgeClient::Get().SendPacket(line);
    OnCancel();
  }

  Ref<Node> imgBack, goRing, objEmotion;
  Ref<Arc> imgCircle;
  bool isOnCancel = false;
};
REGISTER(Popup_SayEmotion)
