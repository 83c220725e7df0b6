// Over the field of a ranked match: the choice of a skill, then both sides, the time, the score and who holds the
// point.
#include "core/Constants.h"
#include "data/MapType.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "data/ResourceUnit.h"
#include "engine/figures/Clips.h"
#include "features/ranking/ladder/LadderParts.h"
#include "items/cells/Cell_Item.h"
#include "items/cells/Cell_Player.h"
#include "lobby/display/LobbyHud.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/social.pb.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/scenes/AccountWatch.h"
#include "shell/scenes/Connections.h"
#include "ui/lists/GameObjectGenerator.h"
#include "ui/texts/GameTexts.h"
#include "units/controls/FieldButtons.h"
#include "world/GameContainer.h"
#include "world/MapObjects.h"
#include "world/Room.h"

// Nothing else starts the match. Who comes back to it has in hand what was chosen before.
class Popup_RankHonor_SelectSkill : public Component {
  FIELDS(Component, goChoice, cellSkills, txtTimeLeft, btShotSkill, waitSeconds)
  ACTIONS(OnStart, OnShot)
 public:
  void Started() override {
    constexpr int withoutChoice = 3;
    // The match is already under way: skip the choice and go straight to Begin, which sends
    // nothing. The skill is restored only if lastRoom is this very room; a choice from another
    // match must not carry over.
    if (Room::Get() && Room::Get()->State() != RoomState::IDLE) {
      selected = *lastRoom == Room::Get()->TRoom().id() ? ResourceItem::Get(inHand) : nullptr;
      return Begin();
    }
    const bool hasAny = std::ranges::any_of(
        Skills(), [](auto* skill) { return skill->type == ItemType::POTION && CountOf(skill) > 0; });
    // The end of the countdown does the same as the start button. It is set before the target
    // time, so a countdown that ends early still finds it.
    txtTimeLeft->SetEndAction(this, [this] { OnStart(); });
    // With at least one usable skill the player gets waitSeconds, 10 by default; with none there
    // is nothing to choose, and 3 seconds are enough.
    txtTimeLeft->SetTargetTimeAt({edgeClock, edgeClock.ServerTime() + (hasAny ? waitSeconds : withoutChoice)});
    Refresh();
  }

 private:
  static const RecordList<ResourceItem>& Skills() {
    return ResourceManager::Get().GetItemsByTag(Tag::RANK_HONOR_SKILL_ITEM);
  }
  static int CountOf(const ResourceItem* skill) { return MyPlayer::Get()->GetOrCreateItem(skill->id)->count(); }

  void Refresh() {
    cellSkills->Initialize(Skills(), [this](const ResourceItem* const& skill, Node& cell) {
      cell.Find("Selected")->SetActive(skill == selected);
      cell.Find<Image>("Icon")->SetPicture(GetIcon(*skill));
      // A skill the player has none of is greyed, and its interactor is disabled with a message
      // below.
      cell.Find("Icon")->grey = CountOf(skill) > 0 ? 0 : 1;
      cell.Find<Label>("Count")->SetText(Utility::SFormat("x{0}", CountOf(skill)));
      AnimatedButton& button = *cell.Get<AnimatedButton>();
      button.GetInteractor()
          .Update(CountOf(skill) > 0, "Popup_RankHonor_SelectSkill_Content_SelectSkillDisabled")
          .Apply();
      button.SetOnClick(this, [this, skill] {
        // A second tap on the chosen skill clears the choice. Refresh then redraws all cells, as
        // the mark may have to move from one to another.
        selected = selected == skill ? nullptr : skill;
        Refresh();
      });
    });
  }

  void OnStart() {
    // Button and countdown can both get here; only the first sends the packet.
    if (isStarted) return;
    Begin();
    // Sent here and not in Begin, because Begin also serves a return to a running match, which
    // must not be started again.
    EdgeClient::Get().SendPacket(network::StartGame());
  }

  void Begin() {
    isStarted = true;
    *lastRoom = Room::Get() ? Room::Get()->TRoom().id() : 0;
    // Together with lastRoom this outlives the component, both being static, so a new instance in
    // the same room can pick up the choice. 0 stands for no skill.
    inHand = selected ? int(selected->id) : 0;
    goChoice->SetActive(false);
    // Without a chosen skill there is no button to shoot with, so OnShot can count on selected
    // being set.
    btShotSkill->node->SetActive(selected);
    if (selected) btShotSkill->node->Find<Image>("Icon")->SetPicture(GetIcon(*selected));
  }

  void OnShot() {
    // Disabled before the item is used, so that a second tap can't use another one.
    btShotSkill->GetInteractor().Update(false, "Popup_RankHonor_SelectSkill_Content_ShotSkillDisabled").Apply();
    btShotSkill->node->grey = 1;
    // Cleared so that a return to this match doesn't offer the used skill again. The selected
    // pointer stays, as the next lines still need it.
    inHand = 0;
    UseItemButton::UseItem(selected, {.checkCondition = false});
    GameManager::Get().ShowToast(L("Popup_RankHonor_SelectSkill_Content_ShotSkill", selected->name));
  }

  Ref<Node> goChoice;
  Ref<GameObjectGenerator> cellSkills;
  Ref<TextTimeLeft> txtTimeLeft;
  Ref<AnimatedButton> btShotSkill;
  int waitSeconds = 10;

  const ResourceItem* selected = nullptr;
  bool isStarted = false;
  static inline OfAccount<int64_t> lastRoom;
  static inline int inHand = 0;  // in that room, until it is used
};
REGISTER(Popup_RankHonor_SelectSkill)

class Popup_RoomMode_RankHonor : public UIPopup {
  FIELDS(UIPopup, txtTimer, imgSliderRage, goHandle, awayFill, homeFill, txtState, groupAway, groupHome, animStart,
         gageSpeed)
  REDRAWS_ON(MY_MODE_VARIABLES_UPDATED)
 public:
  void Started() override {
    // Has to be set first: MyRoom compares the room's map with it and gives null as long as it is
    // unset.
    resMap = playState.map;
    const bool isCourt = resMap && resMap->type == MapType::RANK_HONOR;
    // On the right map but without its room, the edge line is renewed, and the next line hides the
    // overlay.
    if (isCourt && !MyRoom()) Connections::Get().RenewEdgeLine();
    if (!isCourt || !MyRoom() || MyRoom()->state() == RoomState::ENDED) return Hide();
    GameManager::Get().HideAllPopups("Popup_RoomMode_RankHonor");
    LobbyHud::Get()->LeaveOnlyChat();
    // Looks up "Conquest_State_None", "Conquest_State_Close" and so on. An object the map doesn't
    // have leaves an empty reference, which ShowConquest tests for.
    for (int i = 0; i < COUNT; i++) stateObjects[i] = MapObject::Find(std::string("Conquest_State_") + stateNames[i]);
    ShowPlayers();
    // Puts the handle in the middle and both fills at no width until the first score arrives.
    ShowScore(0);
    UIPopup::Started();
  }

  void HandleEvent(const GameEvent& event) override {
    if (event.type == GameEventType::MY_ROOM_UPDATED && MyRoom()) HandleRoomState(MyRoom()->state());
  }

  void LateUpdate() override {
    const network::TRoom* room = MyRoom();
    // Runs before the match too, to show its full length. Past PLAYING the text is no longer
    // touched here, so HandleRoomState can leave a final one.
    if (room && room->state() <= RoomState::PLAYING) ShowTimer(*room);
    // Outside of play COUNT clears the text and hides all four objects. Running this in each frame
    // costs little, as ShowConquest returns at once when nothing has changed.
    ShowConquest(room && room->state() == RoomState::PLAYING ? WhoHolds() : COUNT);
  }

  void Refresh() override {
    if (!MyRoom()) return;
    // The sign is turned so that a positive score leans to the player's side: 50 of a threshold of
    // 200 gives -0.25. The max keeps a threshold of 0 from dividing by zero.
    const float target = -float(MyRoom()->mode_variables().score()) / float(std::max(resMap->scoreThreshold, 1));
    // Two animations would both write the score. The old one stops first, and the new one starts
    // from the value now on screen, so the handle doesn't jump.
    scoring.Stop();
    scoring =
        Animate(this, score, std::clamp(target, -1.0f, 1.0f), gageSpeed, [this](float value) { ShowScore(value); });
  }

 private:
  // COUNT has two uses: the size of the arrays, and the state in which no object shows. The order
  // must match stateNames, which is indexed by it.
  enum ConquestState { NONE, CLOSE, HOME, AWAY, COUNT };
  static constexpr const char* stateNames[COUNT] = {"None", "Close", "Home", "Away"};

  // Null unless it is on the map of this overlay
  const network::TRoom* MyRoom() const {
    return Room::Get() && resMap && Room::Get()->TRoom().map_id() == resMap->id ? &Room::Get()->TRoom() : nullptr;
  }

  void ShowPlayers() {
    // Used now for the player and again when the opponent's data arrives. The answer outlives
    // ShowPlayers, so it captures this function by value.
    auto show = [](Node& side, const network::TPlayerPublic& player) {
      Cell_Player& cell = *side.GetInChildren<Cell_Player>();
      cell.Refresh(player);
      cell.txtLevel->SetText(Utility::GetPlayerLevelText(player));
      if (!player.has_avatar()) side.Find<Image>("Avatar")->SetPicture(GetCharacterIcon({}));
      side.Find<Image>("Rank")->SetPicture(GetTierSprite(player.rank_point()));
      side.Find<Label>("RankPoint")->SetLiteralText(std::to_string(player.rank_point()));
    };
    show(*groupAway, Room::Get()->MyTRoomPlayer().public_());
    // The opponent stays invisible until the answer fades the group in, and remains so if the
    // request fails.
    groupHome->opacity = 0;
    auto worked = [this, show](const network::GetPlayerInfo::Result& result) {
      show(*groupHome, result.player().public_());
      FadeTo(groupHome.Get(), 1, 0.33f);
    };
    Load(this, About<network::GetPlayerInfo>(MyRoom()->opponent_player_id()), worked,
         {.withLoading = false, .notice = GameManager::Notice::None});
  }

  void HandleRoomState(int state) {
    // Room updates come for other reasons too; effects start only when the state has changed.
    // oldRoomState begins at -1 so that the first state counts as a change.
    if (std::exchange(oldRoomState, state) == state) return;
    if (state == RoomState::PLAYING) animStart->Play("GameReady");
    if (state == RoomState::PLAYING || state == RoomState::ENDED) PlayFX("roomMode_rankhonor_startend");
    if (state != RoomState::WILL_ENDED) return;
    // The pulse must stop before opacity and colour are reset, or its next step would overwrite
    // them.
    pulsing.Stop();
    imgSliderRage->opacity = 0;
    txtTimer->color = {1, 1, 1, 1};
    // Only a match that ended short of either end of the gauge is shown as out of time. At a score
    // of -0.97 the last time stays, as the match was decided by points.
    if (std::abs(score) < 0.96f) txtTimer->SetText("00:00");
  }

  // --- Time

  void ShowTimer(const network::TRoom& room) {
    const bool isPlaying = room.state() == RoomState::PLAYING;
    const bool runs = room.timer_until_at() > 0;  // before the match all of its time shows
    const int left = runs ? std::max(SecondsUntil({edgeClock, room.timer_until_at()}), 0) : int(resMap->timer);
    // 125 seconds read "2:05". The label is written only when the number of seconds changes, not
    // in each frame.
    if (std::exchange(oldTime, left) != left) txtTimer->SetText(Utility::SFormat("{0:0}:{1:00}", left / 60, left % 60));
    // With a rage time of 29.5 the pulse starts at 30 seconds left. The IsRunning test keeps it
    // from starting anew in each frame after that.
    if (isPlaying && !pulsing.IsRunning() && float(left) <= std::ceil(resMap->conquestRageTime)) BeginRage();
  }

  void BeginRage() {
    // Fades the overlay up to 0.45 and takes green and blue down to 0.3, so white turns red, then
    // back again, until HandleRoomState stops it.
    pulsing = Animate(this, 0, 1, 0.3f, [this](float share) {
                imgSliderRage->opacity = 0.45f * share;
                txtTimer->color = {1, 1 - 0.7f * share, 1 - 0.7f * share, 1};
              }).BackAndForth();
  }

  // --- The score

  // Each fill grows from the middle to the handle.
  void ShowScore(float value) {
    // Kept so that the next Refresh can start from what is shown.
    score = value;
    const float place = (value + 1) / 2;
    goHandle->SetAnchor({place, 0.5f});
    // A value of -0.5 gives place 0.25: this fill covers 0.25 to 0.5 while the other shrinks to
    // nothing at 0.5. For a positive value the roles are swapped.
    awayFill->SetAnchors({std::min(place, 0.5f), 0}, {0.5f, 1});
    homeFill->SetAnchors({0.5f, 0}, {std::max(place, 0.5f), 1});
  }

  // --- The point

  ConquestState WhoHolds() const {
    bool isHome = false, isAway = false;
    for (MovableUnit* unit : GameContainer::Get()->Units()) {
      if (unit->IsDead() || unit->resUnit->ContainsTag(Tag::PET)) continue;
      // A unit counts as on the point if it carries the map's conquest buff; no distance is
      // measured. Dead units and pets have been passed over above.
      if (std::ranges::count(unit->TUnit().buffs().buffs(), int(resMap->conquestBuffID), &network::TBuff::data_id) == 0)
        continue;
      isHome |= unit->TUnit().team_tag() == Constants::TeamTag::TEAM_HOME;
      isAway |= unit->TUnit().team_tag() == Constants::TeamTag::TEAM_AWAY;
    }
    // Units of both teams on the point give CLOSE, whatever their numbers.
    return isHome && isAway ? CLOSE : isHome ? HOME : isAway ? AWAY : NONE;
  }

  // COUNT for none
  void ShowConquest(ConquestState state) {
    if (std::exchange(shownState, state) == state) return;
    // COUNT has no entry in stateNames, so it must be caught before the name is read.
    txtState->SetText(state == COUNT ? ""
                                     : L(std::string("Popup_RoomMode_RankHonor_Content_State_") + stateNames[state]));
    for (int i = 0; i < COUNT; i++) {
      // For COUNT no index matches, so all objects go dark.
      if (stateObjects[i]) stateObjects[i]->node->SetActive(i == state);
    }
  }

  Ref<Label> txtTimer, txtState;
  Ref<Node> imgSliderRage, goHandle, awayFill, homeFill, groupAway, groupHome;
  Ref<Clips> animStart;
  float gageSpeed = 1;

  const ResourceMap* resMap = nullptr;
  Ref<MapObject> stateObjects[COUNT];
  // Empty at first, so even a first call with COUNT gets past the early return and hides what the
  // map shows by default.
  std::optional<ConquestState> shownState;
  int oldTime = -1, oldRoomState = -1;
  float score = 0;  // from -1, the player's side, to 1
  Tween scoring, pulsing;
};
REGISTER(Popup_RoomMode_RankHonor)
