#include "features/settings/developer/Commands.h"

#include <ranges>
#include <set>

#include "core/Config.h"
#include "core/Letters.h"
#include "core/Parse.h"
#include "data/ResourceManager.h"
#include "data/ResourceSkill.h"
#include "engine/base/Log.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/storage/PreferenceStore.h"
#include "features/settings/developer/DamageRecorder.h"
#include "features/social/chat/ChatManager.h"
#include "lobby/display/LobbyHud.h"
#include "net/Client.h"
#include "net/messages/field.pb.h"
#include "net/messages/rankings.pb.h"
#include "platform/SignIn.h"
#include "prefs/GamePrefs.h"
#include "shell/GameManager.h"
#include "shell/Sounds.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/Connections.h"
#include "shell/scenes/SceneLoader.h"
#include "ui/OpenScreen.h"
#include "units/MyPlayerUnit.h"
#include "units/body/UnitStarter.h"
#include "world/GameContainer.h"

namespace {

using Words = const std::vector<std::string>&;  // behind the command. Who finds them wanting throws.

const std::string& Word(Words words, size_t index) {
  if (index >= words.size()) throw std::invalid_argument("a word is missing");
  return words[index];
}
int Number(Words words, size_t index) { return Utility::Parse<int>(Word(words, index)); }

void Open(Words words) {
  if (!HasScreen(Word(words, 0))) throw std::invalid_argument("there is no such screen");
  Ref<UIPopup> screen = OpenScreen(words[0]);
  if (screen && words.size() > 1) screen->InitializeUsingToken({words.begin() + 1, words.end()});
}

void ShowRankTier(Words words) {
  const std::string flag = Utility::ToLowerFast(Word(words, 1));
  if (flag != "true" && flag != "false") throw std::invalid_argument("the flag is true or false");
  Open({"Popup_RankTierResult", std::to_string(Number(words, 0)), flag});
}

void AskForOpponent(Words words) {
  network::GetRankHonorOpponent request;
  if (!words.empty()) request.set_target_player_id(Utility::Parse<int64_t>(words[0]));
  WorldClient::Get().SendPacket(request);
}

void SignInAnew(Words) { SceneLoader::Get().GoToLogin(); }

template <bool isOn>
void SwitchDebugMode(Words words) {
  Utility::SetDebugMode(isOn);
  SignInAnew(words);
}

void ClearPrefs(Words words) {
  const bool wasDebugMode = Utility::IsDebugMode();
  Preferences().DeleteAll();
  Preferences().Flush();
  GamePrefs<>::ClearAll();
  ForgetAccount();
  ForgetGuest();
  if (wasDebugMode) Utility::SetDebugMode(true);
  SignInAnew(words);
}

MyPlayerUnit& MyUnit() {
  if (!MyPlayerUnit::Get()) throw std::invalid_argument("the player is not on a field");
  return *MyPlayerUnit::Get();
}

// For pictures of the bare field.
void HideDisplay(Words) {
  if (LobbyHud::Get()) LobbyHud::Get()->FadeContents(false, 0);
  if (!GameContainer::Get()) return;
  for (MovableUnit* unit : GameContainer::Get()->Units()) unit->starter->SetCanvasUIEnabled(false);
}

void LogSkillEffects(bool (*isFaulty)(const Node& effect)) {
  std::set<std::string> seen;
  for (const ResourceSkill* skill : ResourceManager::Get().Skills()) {
    const std::string name{std::string_view(skill->prefab.name)};
    if (!name.empty() && !seen.insert(name).second) continue;
    const Node* effect = skill->prefab.Get();
    if (effect && isFaulty(*effect)) LogInfo("{} {} {}", skill->id, std::string_view(skill->name), name);
  }
}
bool HasSolid(const Node& effect) { return std::ranges::any_of(effect.AllInChildren<Collider>(), &Collider::solid); }
bool LacksBody(const Node& effect) { return !effect.GetInChildren<Body>(); }

struct Command {
  void (*run)(Words);
  bool isForAll = false;  // also for players without any privilege
};

const std::map<std::string, Command> commands{
    {"/ranktierresult", {ShowRankTier}},
    {"/rankhonor", {AskForOpponent}},
    {"/ranking", {[](Words words) { OpenScreen("Popup_Ranking:" + std::to_string(Number(words, 0))); }}},
    {"/popup", {Open}},
    {"/loginedge", {[](Words) { Connections::Get().LoginEdgeServer(); }}},
    {"/login", {SignInAnew}},
    {"/clearprefs", {ClearPrefs}},
    {"/skill", {[](Words words) { MyUnit().UseSkill({.dataID = Number(words, 0), .forced = true}); }}},
    {"/helloworld", {SwitchDebugMode<false>}},
    {"/hellodevworld", {SwitchDebugMode<true>}},
    {"/audio", {[](Words words) { PlayFX(Word(words, 0)); }}},
    {"/blacksheepwall", {HideDisplay}},
    {"/clientdisconnect", {[](Words) { WorldClient::Get().CloseSilently(); }}},
    {"/clientdisconnectedge", {[](Words) { EdgeClient::Get().CloseSilently(); }}},
    {"/nolimit", {[](Words) { GameManager::debugModeNoLimit ^= Utility::IsDebugMode(); }}},
    {"/skilltrigger", {[](Words) { LogSkillEffects(HasSolid); }, true}},
    {"/skillrigid", {[](Words) { LogSkillEffects(LacksBody); }, true}},
    {"/boost", {[](Words) {}}},
    {"/debug", {[](Words) { ShowDamageRecorder(); }}},
    {"/noattack", {[](Words) { MyUnit().equipSkillDisabled ^= true; }}},
};

[[maybe_unused]] const bool isOffered = takeChatCommand.Fill(RunCheat);

}  // namespace

bool RunCheat(const std::string& line) {
  const bool isPrivileged = Utility::IsDebugMode() || (MyPlayer::Get() && MyPlayer::Get()->Public().is_gm());
  if (isPrivileged) SayToEdge(line);

  std::vector<std::string> words;
  for (auto word : std::views::split(line, ' ')) words.emplace_back(word.begin(), word.end());
  auto command = words.empty() ? commands.end() : commands.find(Utility::ToLowerFast(words[0]));
  if (command == commands.end()) return false;
  try {
    if (isPrivileged || command->second.isForAll) command->second.run({words.begin() + 1, words.end()});
  } catch (const std::invalid_argument& problem) {
    LogError("{}: {}", command->first, problem.what());
  }
  return true;
}

void SayToEdge(const std::string& line) {
  network::Say say;
  say.set_text(line);
  EdgeClient::Get().SendPacket(say);
}
