#include <algorithm>

#include "core/Localization.h"
#include "data/BadWordFilter.h"
#include "data/ResourceItem.h"
#include "engine/controls/Button.h"
#include "engine/elements/Label.h"
#include "engine/figures/Particles.h"
#include "engine/frame/Tween.h"
#include "net/messages/account.pb.h"
#include "platform/PlatformManager.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "ui/UIPopup.h"
#include "ui/popups/Popup_Input.h"

// A new player's first character and name. It stays until the server has taken a name.
class Popup_SelectCharacter : public UIPopup {
  FIELDS(UIPopup, cells)
 public:
  struct Cell {
    int id = 0;        // of the character's item
    Ref<Node> card;    // with "Name", "Highlight" and "Disabled"
    Ref<Node> figure;  // shown while it is chosen
    RECORD(id, card, figure)
  };
  std::vector<Cell> cells;

  // Chooses the one that the player has, at first the first one
  void Initialize() {
    if (cells.empty()) return;
    const int own = MyPlayer::Get() ? MyPlayer::Get()->Public().avatar().data_id() : 0;
    selected = std::ranges::count(cells, own, &Cell::id) > 0 ? own : cells[0].id;
  }

  void Created() override {
    UIPopup::Created();
    Initialize();
  }

  void OnOK() override {
    if (!MyPlayer::Get()->Name().empty()) return;
    constexpr int longestName = 10;
    GameManager::Get().ShowPopup<Popup_Input>()->Initialize(this, L("Popup_SelectCharacter_InputName"), "",
                                                            [this](const std::string& name) { SignUp(name); },
                                                            {.maxLength = longestName, .autoHide = false});
  }

  void Refresh() override {
    constexpr float seconds = 0.3f;
    for (Cell& cell : cells) {
      bool isChosen = selected == cell.id;
      cell.figure->SetActive(isChosen);
      ScaleTo(cell.card.Get(), isChosen ? 1 : 0.85f, seconds).SetEase(Ease::OutBack);
      FadeTo(cell.card->Find("Highlight"), isChosen ? 1 : 0, seconds);
      FadeTo(cell.card->Find("Disabled"), isChosen ? 0 : 1, seconds);
      const ResourceItem* character = ResourceItem::Get(cell.id);
      cell.card->Find<Label>("Name")->SetText(character ? character->name : "");
      cell.card->Get<Button>()->SetOnClick(this, [this, id = cell.id] { Select(id); });
    }
  }

  // When the connection broke before the reply, the name is there after the next login.
  void HandleEvent(const GameEvent& event) override {
    if (event.type == GameEventType::EDGE_SERVER_LOGINED && !MyPlayer::Get()->Name().empty()) Leave();
  }

 private:
  void Select(int id) {
    selected = id;
    Refresh();
    Particles::RestartAll(*node);
    // Without an asker, since the last of several taps counts.
    UseCashItemByDataID(nullptr, id, {}, [] { LoginEdgeQuick(); },
                        {.withLoading = false, .notice = GameManager::Notice::None});
  }

  void SignUp(const std::string& name) {
    if (BadWordFilter::ContainsBadWord(name)) {
      GameManager::Get().ShowAlert(L("AlertContainsBadWord"));
      return;
    }
    network::Signup request;
    request.set_name(name);
    auto take = [this](const network::Signup::Result& result) {
      if (!result.has_player()) return WorldClient::Get().Close();
      PlatformManager::LogEvent("First_Nickname_Select");
      MyPlayer::Get()->SetTPlayer(result.player());
      LoginEdgeQuick();
      Leave();
    };
    // Without a record only the next login tells whether the player has that name.
    Ask(this, request, take, {.lost = [] { WorldClient::Get().Close(); }, .outlives = true});
  }

  void Leave() {
    GameManager::Get().HideAllPopupByType<Popup_Input>();
    if (Alive()) Hide();
  }

  int selected = 0;
};
REGISTER(Popup_SelectCharacter)
