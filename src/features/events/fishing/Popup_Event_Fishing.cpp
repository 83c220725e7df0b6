// One cast: wait for a bite, hold for a better fish, land it. "Popup_Event_Fishing:TICKET"
// Each step goes to the edge server and counts when that echoes it. Both draw its luck from the same seed.
#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "core/RankingIDs.h"
#include "core/RoomMode.h"
#include "data/GameData.h"
#include "data/ResourceAudio.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "engine/base/Log.h"
#include "engine/elements/OnItsSide.h"
#include "features/events/parts/Parts.h"
#include "features/progression/conversations/Conversations.h"
#include "lobby/Scene_Lobby.h"
#include "net/Pushed.h"
#include "net/messages/field.pb.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "platform/PlatformManager.h"
#include "rules/Bill.h"
#include "rules/FishingDraws.h"
#include "shell/Sounds.h"
#include "shell/items/ItemScreens.h"
#include "ui/Nodes.h"
#include "ui/Refused.h"
#include "ui/texts/GameTexts.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"
#include "world/Room.h"

using namespace GameEventTypes;

class Popup_Event_Fishing : public UIPopup {
  FIELDS(UIPopup, goPond, panelWait, txtWait, panelDoing, goShadow, goKoreanGrades, goEnglishGrades, txtUpgradeProb,
         goPremiumDesc, goBackgroundHero, goBackgroundLegendary, goSnatchMark, spriteSnatchStates, panelResult, card,
         sizeThreadHoldRatio, gameResultDelayTime)
  ACTIONS(OnHold, OnSnatch, OnResult)

 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    const MyPlayer& me = *MyPlayer::Get();
    resPoint = ResourceItem::Get(ItemIDs::FISH_POINT);
    resTicket = GetLinkedItem(tokens);
    resRod = RodOf(me);
    if (!resTicket || !resRod || !Room::Get() || !Room::Get()->Map()) return Hide();
    const int mode = Room::Get()->Map()->mode;
    if (mode != RoomMode::EVENT_FISH && mode != RoomMode::EVENT_FISH_UPGRADE) return Hide();
    if (IsRefused(MayPay(me, {{resTicket->id, 1}}))) return Hide();
    resMap = Room::Get()->Map();
    Send(EVENT_FISH_ACTION_START);
    Zoom(true, BesidePond());
    ::PlayMusic(resMap->playingBgm, StopIfNameEmpty);
    PlaySound(waitSound);
    goPremiumDesc->SetActive(resTicket->ContainsTag(Tag::PREMIUM));
  }

  void Started() override {
    if (!resMap) return Hide();
    while (Ref<UIPopup> talk = GameManager::Get().GetPopup("Popup_Dialog2")) {
      talk->Hide();
      if (talk && talk->IsOpen()) break;
    }
    UIPopup::Started();
    Run(ShowWaiting());
  }

  void Refresh() override {
    goPond->SetActive(fishingState == Wait || fishingState == Doing);
    panelWait->SetActive(fishingState == Wait);
    panelDoing->SetActive(fishingState == Doing);
    panelResult->SetActive(fishingState == Done);
    if (fishingState != Doing) return;
    goBackgroundHero->SetActive(grade == 4);
    goBackgroundLegendary->SetActive(grade == 5);
    ShowGrade();
    ScaleTo(goShadow.Get(), 0.5f + 0.17f * float(grade), 0.3f).SetEase(Ease::OutBack);
    txtUpgradeProb->SetText(
        L("Popup_Event_Fishing_UpgradeProb", Utility::SFormat("{0:0}", resRod->upgradeProbPercent.Get(grade))));
    size_t attempt = 0;
    for (Node* mark : Utility::GetRecycleChildren(goSnatchMark.Get(), MostHolds(*MyPlayer::Get(), *resRod))) {
      mark->Get<Image>()->SetPicture(At(spriteSnatchStates, attempt >= holds.size() ? 2 : !holds[attempt]));
      attempt++;
    }
  }

  void HandleEvent(const GameEvent& event) override {
    if (!resMap) return;
    if (event.type == GameEventType::MY_PLAYER_ITEM_UPDATED && int(event.args[0].Number()) == ItemIDs::FISH_POINT)
      return AskRank();
    auto echo = Pushed<network::GameEventTriggered>(event);
    const bool isStep = echo && echo->type() >= EVENT_FISH_ACTION_START && echo->type() <= EVENT_FISH_ACTION_UPGRADE;
    if (!isStep || !Room::Get() || echo->player_id() != MyPlayer::Get()->ID() || !awaitedEcho.IsRunning()) return;
    awaitedEcho.Stop();
    if (echo->type() == EVENT_FISH_ACTION_START) Run(AwaitBite());
    if (echo->type() == EVENT_FISH_ACTION_UPGRADE) HandleHold();
    if (echo->type() == EVENT_FISH_ACTION_SUCCESS) Run(Land(*echo));
    if (echo->type() == EVENT_FISH_ACTION_FAILED) Run(Lose());
  }

  void Resized() override {  // when the phone is turned
    UIPopup::Resized();
    if (!resMap) return;
    Zoom(false, {});  // it may still be on the way to the other place
    Zoom(true, BesidePond());
  }

  void Hide() override {
    if (resMap) {
      ::PlayMusic(resMap->bgm, StopIfNameEmpty);
      if (const ResourceAudio* wait = ResourceManager::Get().GetAudioByID(waitSound)) StopFX(wait->name, 0.2f);
      Zoom(false, {});
    }
    UIPopup::Hide();
  }

 private:
  enum FishingState { Wait, Doing, Done, Failed };
  static constexpr int waitSound = 104, tapSound = 105, successSound = 106, resultSound = 107;

  static int RoomSeed() { return Room::Get() ? Room::Get()->MyTRoomPlayer().game().seed() : 0; }
  static void PlaySound(int id) {
    if (const ResourceAudio* sound = ResourceManager::Get().GetAudioByID(id)) PlayFX(sound->name);
  }
  // Upright the hero stands above the pond, else left of it.
  static Vec2 BesidePond() { return {LiesOnItsSide() ? 5.5f : 2.78f, 1.556729f}; }
  static void Zoom(bool isNear, Vec2 offset) {
    if (auto* lobby = dynamic_cast<Scene_Lobby*>(GameManager::Get().scene.Get()))
      lobby->SetCameraZoomIn(isNear, offset);
  }
  static void ShakeCamera(float strength) {
    if (GameContainer::Get()) GameContainer::Get()->camera->Shake(strength);
  }
  static void Pose(int skillID) {
    if (MyPlayerUnit::Get()) MyPlayerUnit::Get()->UseSkill({.dataID = skillID});
  }

  // Its word is in the device's language, whatever the game's is.
  void ShowGrade() {
    const bool isKorean = PlatformManager::GetSystemLanguage() == SystemLanguage::Korean;
    goKoreanGrades->SetActive(isKorean);
    goEnglishGrades->SetActive(!isKorean);
    for (Ref<Node> words : {goKoreanGrades, goEnglishGrades}) {
      for (int of = 1; Node * word : words->Children()) word->SetActive(of++ == grade);
    }
  }

  // The buttons rest until the echo. Without one the cast ends.
  void Send(int type) {
    constexpr double patience = 15;
    network::GameEventTriggered step;
    step.set_type(type);
    step.set_player_id(MyPlayer::Get()->ID());
    step.set_unit_id(MyPlayerUnit::id);
    step.set_item_data_id(resRod->id);
    step.set_ticket_item_data_id(resTicket->id);
    seed = RoomSeed();
    canButtonAction = false;
    SendPacketToEdge(step);
    awaitedEcho = After(this, patience, [this] {
      clientHooks.showFailure(StatusCode::FAILED);
      Hide();
    });
  }

  Routine ShowWaiting() {
    for (size_t step = 0; fishingState == Wait; step++) {
      txtWait->SetText(L("Popup_Event_Fishing_Wait", std::string(step % 3 + 1, '.')));
      co_await Seconds(0.5);
    }
  }

  Routine AwaitBite() {
    SeededRandom random(RoomSeed());
    const float wait = Utility::GetRandomRange(random, GameData::Get().GetFloat("EventFishingWaitTimeMin", 0),
                                               GameData::Get().GetFloat("EventFishingWaitTimeMax", 0));
    LogInfo("Popup_Event_Fishing::Wait {} sec.", wait);
    co_await Seconds(wait);
    canButtonAction = true;
    fishingState = Doing;
    grade = DrawFishGrade(*resRod, seed);
    Refresh();
  }

  void OnHold() {
    if (canButtonAction) Send(EVENT_FISH_ACTION_UPGRADE);
  }
  void OnSnatch() {
    if (canButtonAction) Send(EVENT_FISH_ACTION_SUCCESS);
  }

  void HandleHold() {
    canButtonAction = true;
    Pose(SkillIDs::ATTACK_ANIMATION);
    ShakeCamera(5);
    if (GameManager::Get().scene) GameManager::Get().scene->Vibrate();
    PlaySound(tapSound);
    holds.push_back(DrawHoldRaises(*resRod, grade, seed));
    grade += holds.back();
    if (holds.back()) LogInfo("Popup_Event_Fishing::Upgrade Success {}", grade);
    if (!holds.back() && !resTicket->ContainsTag(Tag::PREMIUM)) return Send(EVENT_FISH_ACTION_FAILED);
    if (int(holds.size()) >= MostHolds(*MyPlayer::Get(), *resRod) || grade >= highestFishGrade) OnSnatch();
    Refresh();
  }

  Routine Lose() {
    co_await Seconds(gameResultDelayTime);
    fishingState = Failed;
    Refresh();
    Pose(SkillIDs::STUN_ANIMATION);
    co_await Seconds(0.5);
    Ref<UIPopup> talk = ShowConversation(DialogIDs::EVENT_FISHING_FAILED);
    co_await Until([talk] { return !talk || !talk->IsOpen(); });
    OnCancel();
  }

  // In this echo an item's `id` is its data id.
  Routine Land(network::GameEventTriggered echo) {
    auto kindOf = [](const network::TItem& item) { return ResourceItem::Get(Saturate<int>(item.id())); };
    auto fish = std::ranges::find_if(echo.items(),
                                     [&](auto& item) { return kindOf(item) && kindOf(item)->type == ItemType::FISH; });
    if (fish == echo.items().end()) co_return void(Run(Lose()));
    const ResourceItem& kind = *kindOf(*fish);
    const int size = LandedSize(*fish);
    const bool isBig = size >= kind.sizeThreshold;
    After(this, 0.1, [] { ShakeCamera(20); });
    if (!hasRank) card->ShowRank(L("Popup_Event_Fishing_Ranking"), "-");
    PlaySound(successSound);
    co_await Seconds(gameResultDelayTime);

    fishingState = Done;
    Refresh();
    isFirst = MyPlayer::Get()->GetItemCount(kind.id) <= 1;  // the bag may hear of it later
    PlaySound(resultSound);
    card->Show(kind, isBig, resPoint,
               isFirst ? L("Popup_Event_Fishing_TouchToWikiOpen") : L("Popup_Event_Fishing_TouchToClose"));
    auto bands = std::ranges::find(resMap->addItemGroups, grade, &AddItemGroup::id);
    const float share = bands == resMap->addItemGroups.end() ? 0.5f : GetShareOfBand(bands->addItems, kind.id, size);
    co_await card->RunUp(
        size, isBig ? std::lerp(sizeThreadHoldRatio, 1.0f, share) : std::lerp(0.2f, sizeThreadHoldRatio, share), 2,
        isBig, 0.3456f);
    co_await card->ShowRewards(isBig);
    co_await Seconds(0.9);
    cancelable = true;
  }

  void AskRank() {
    const ResourceItem* event = GetEventItem(*resPoint);
    AskMyRank(this, event ? GetEventRankingItem(*event) : nullptr, RankingIDs::EVENT_FISH, [this](int rank) {
      hasRank = true;
      card->ShowRank(L("Popup_Event_Fishing_Ranking"), GetRankText(rank));
    });
  }

  void OnResult() {
    if (!cancelable) return;
    Hide();
    const ResourceItem* event = GetEventItem(*resPoint);
    if (isFirst && event) ::ShowPopup(*event, ContentsPopupType::COLLECTION);
  }

  float sizeThreadHoldRatio = 0.658f, gameResultDelayTime = 1;
  std::vector<const Picture*> spriteSnatchStates;  // raised, failed, not tried
  Ref<Node> goPond, panelWait, panelDoing, panelResult, goShadow, goPremiumDesc, goBackgroundHero,
      goBackgroundLegendary, goKoreanGrades, goEnglishGrades, goSnatchMark;
  Ref<Label> txtWait, txtUpgradeProb;
  Ref<CatchCard> card;

  const ResourceItem *resPoint = nullptr, *resTicket = nullptr, *resRod = nullptr;
  const ResourceMap* resMap = nullptr;  // null unless the cast has begun
  FishingState fishingState = Wait;
  int grade = 0, seed = 0;  // the room's, when the last step was sent
  std::vector<bool> holds;  // whether each has raised the grade
  RoutineHandle awaitedEcho;
  bool canButtonAction = false, isFirst = false, hasRank = false;
};
REGISTER(Popup_Event_Fishing)
