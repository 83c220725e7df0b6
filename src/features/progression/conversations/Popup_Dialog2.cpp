// Plays a script from the table of dialogs. See Conversations.h.
#include "core/Parse.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "engine/base/Log.h"
#include "engine/figures/Clips.h"
#include "engine/input/Input.h"
#include "engine/input/ScreenChange.h"
#include "engine/text/Markup.h"
#include "features/progression/conversations/ConversationScreen.h"
#include "features/progression/conversations/Conversations.h"
#include "features/progression/conversations/DialogRules.h"
#include "net/Client.h"
#include "net/messages/players.pb.h"
#include "net/messages/progress.pb.h"
#include "net/records/Parameters.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/ProgressReports.h"
#include "shell/rooms/QuickMove.h"
#include "shell/scenes/AccountWatch.h"
#include "shell/scenes/Connections.h"
#include "ui/Nodes.h"
#include "ui/OpenScreen.h"

namespace {

OfAccount<DialogMemory> memory;

// The indicator goes however the routine ends that holds this.
struct ShownLoading {
  ShownLoading() { UIPopup::ShowLoading(); }
  ~ShownLoading() { UIPopup::HideLoading(); }
};

std::string WithPlayerName(std::string text) {
  constexpr std::string_view mark = ResourceDialog::ReplaceableTexts::MY_PLAYER_NAME;
  std::string name = EscapeTags(MyPlayer::Get()->Name());
  for (size_t at = 0; (at = text.find(mark, at)) != text.npos; at += name.size()) text.replace(at, mark.size(), name);
  return text;
}

const Picture* PortraitOf(const ResourceDialog& line) {
  if (line.sprite.Get() || line.name.find(ResourceDialog::ReplaceableTexts::MY_PLAYER_NAME) == line.name.npos)
    return line.sprite.Get();
  const ResourceItem* avatar = GetData(MyPlayer::Get()->Public().avatar());
  const ResourceUnit* unit = avatar ? avatar->Unit() : nullptr;
  if (!unit) return nullptr;
  return unit->spriteIllustCropped.Get() ? unit->spriteIllustCropped.Get() : unit->sprite.Get();
}

}  // namespace

class Popup_Dialog2 : public ConversationScreen {
  FIELDS(ConversationScreen, goTyping, panelActions, prefabActionPrimary, prefabActionNormal)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    Initialize(Utility::TryParse<int>(Utility::GetSafe(tokens, 0)).value_or(0), {});
  }

  void Initialize(int dialogID, ConversationOptions given) {
    options = std::move(given);
    goMask->touchable = options.maskClickable;
    onHide.Add(this, [this] {
      if (options.hidden) options.hidden(answers);
    });
    Run(Talk(dialogID));
  }

  void Resized() override {
    if (said) Place(said->align, said->position);
  }

  void HandleEvent(const GameEvent& event) override {
    if (!awaited || event.type != GameEventType::MY_ACHIEVEMENT_UPDATED) return;
    auto* achievement = event.args[0].As<network::TAchievement>();
    if (achievement && awaited(*achievement)) awaited = {};
  }

  void Follow() override {
    if (options.explained) StandBeside(*options.explained);
  }

 private:
  using Action = ResourceDialog::Action;
  using Confirms = std::function<bool(const network::TAchievement&)>;

  Routine Talk(int firstID) {
    const ResourceDialog* line = FindLine(firstID, *memory);
    while (line) {
      co_await Say(line);
      co_await WaitForAnswer(line);
      const DialogSteps* steps = chosen ? static_cast<const DialogSteps*>(chosen) : line;
      co_await TakeSteps(steps);
      if (chosen) answers[line->id] = chosen->id;
      line = FindLine(steps->childID, *memory);
    }
    if (options.ended) Guard(TypeName(), "the end", [this] { options.ended(answers); });
    gameEvents.DispatchEvent(GameEventType::DIALOG_ENDED, firstID, answers);
    if (options.hideOnComplete) Hide();
  }

  // --- A line

  Routine Say(const ResourceDialog* line) {
    SetSpeakerName(WithPlayerName(line->name));
    SetPortrait(PortraitOf(*line));
    said = line;
    Resized();
    // Each line makes its entrance.
    for (const Ref<Node>& part : {goShade, goSpeech, goTyping}) part->SetActive(false);
    goShade->SetActive(options.maskVisible);
    goSpeech->SetActive(true);
    PlayFX("Units/Audio/User_Interface/USER_INTERFACE_Bubble_Click_04.wav");
    co_await Type(WithPlayerName(line->desc));
  }

  Routine Type(std::string words) {
    constexpr float lettersPerSecond = 20;
    txtChat->SetText(words);
    Tween typing = txtChat->TypeOut(lettersPerSecond);
    StopTweens(goTyping.Get());
    goTyping->SetActive(true);
    for (int heard = 0; typing.IsRunning();) {
      if (std::exchange(heard, txtChat->visibleLetters) != txtChat->visibleLetters) {
        PlayFX("Units/Audio/User_Interface/USER_INTERFACE_Click_03.wav");
      }
      co_await Frames{1};
      if (PointerWentUp()) typing.Finish();
    }
    goTyping->Get<Clips>()->Stop();
    FadeTo(goTyping.Get(), 0, 0.2f).Then([this] { goTyping->SetActive(false); });
  }

  // --- The player's answer

  // A line goes on by a tap when it offers nothing that can be chosen. Without the servers it stays.
  Routine WaitForAnswer(const ResourceDialog* line) {
    bool hasChoice = OfferActions(*line);
    while (true) {
      chosen = nullptr;
      if (hasChoice) {
        co_await Until{[this] { return chosen != nullptr; }};
      } else {
        co_await WaitForTouch();
      }
      if (WorldClient::Get().IsConnected() && EdgeClient::Get().IsConnected()) break;
      GameManager::Get().ShowToast(L("AlertServerConnectFailed"));
      const Awaited next = Connections::Get().Awaits();
      if (next != Awaited::Server && next != Awaited::SignIn) continue;
      Hide();  // that question, or the way back of who has gone offline, lies below
      co_await Frames{1};
    }
    Utility::DestroyAllChildren(*panelActions);
  }

  bool OfferActions(const ResourceDialog& line) {
    bool hasChoice = false;
    for (const Action& action : line.actions) {
      Node* button = (action.type == DialogActionType::PRIMARY ? prefabActionPrimary : prefabActionNormal)->Clone();
      button->Find<Label>("Label")->SetText(action.name);
      button->Find<Image>("Icon")->SetPicture(action.sprite.Get());
      int64_t count = action.gotItemID != 0 ? MyPlayer::Get()->GetItemCount(action.gotItemID) : 1;
      if (action.gotItemID != 0) button->Find<Label>("Count")->SetText(L("Popup_Dialog2_GotItemCount", count));
      button->Get<Button>()->SetInteractable(count > 0);
      button->Get<Button>()->SetOnClick(this, [this, action = &action] { chosen = action; });
      hasChoice |= count > 0;
    }
    MeansAnother(panelActions);  // who hurries the words chooses nothing yet
    return hasChoice;
  }

  // --- What follows from it

  Routine TakeSteps(const DialogSteps* steps) {
    for (const ScreenLink& link : steps->showPopupNames) OpenScreen(link);
    if (int id = steps->clearAchievementID; id > 0) {
      ReportProgress(id);
      auto isIt = [id](auto& own) { return own.id() == id && GoalProgress(own) == 1; };
      if (steps->waitAchievementUpdated) co_await WaitForAchievementUpdated(isIt);
    }
    if (!steps->clearAchievementTag.empty()) {
      ReportProgress(steps->clearAchievementTag);
      const Tag tag = Utility::ParseEnum(steps->clearAchievementTag, Tag::UNKNOWN);
      auto hasTag = [tag](auto& own) {
        const ResourceAchievement* goal = ResourceAchievement::Get(own.id());
        return tag == Tag::UNKNOWN || (goal && goal->ContainsTag(tag) && GoalProgress(own) == 1);
      };
      if (steps->waitAchievementUpdated) co_await WaitForAchievementUpdated(hasTag);
    }
    if (steps->getRewardAchievementID > 0) {
      network::GetAchievementReward request;
      request.set_id(steps->getRewardAchievementID);
      WorldClient::Get().SendPacket(request);
    }
    if (const ResourceMap* map = ResourceMap::Get(steps->joinMapID)) {
      QuickMove::JoinRoom(*map,
                          {.id = steps->joinRoomID >= 0 ? std::optional<int64_t>(steps->joinRoomID) : std::nullopt});
    }
  }

  Routine WaitForAchievementUpdated(Confirms confirms) {
    constexpr double patience = 5;
    ShownLoading loading;
    awaited = std::move(confirms);
    co_await Until{[this, until = Time().real + patience] { return !awaited || Time().real >= until; }};
    if (std::exchange(awaited, {})) LogWarning("Popup_Dialog2.WaitForAchievementUpdated is end waiting by time out");
  }

  Ref<Node> goTyping, panelActions, prefabActionPrimary, prefabActionNormal;

  ConversationOptions options;
  DialogAnswers answers;
  const ResourceDialog* said = nullptr;  // the line that shows
  const Action* chosen = nullptr;        // on it
  Confirms awaited;                      // which achievement's news ends the wait for the server
};
REGISTER(Popup_Dialog2)

Ref<UIPopup> ShowConversation(int dialogID, ConversationOptions options) {
  Ref<Popup_Dialog2> screen = GameManager::Get().ShowPopup<Popup_Dialog2>();
  screen->Initialize(dialogID, std::move(options));
  return screen.Get();
}
