// What concerns the game rather than its world: settings, power saving, the server, the players' pages.
#include "core/Constants.h"
#include "data/MapType.h"
#include "data/ResourceMap.h"
#include "engine/storage/PreferenceStore.h"
#include "features/settings/PowerSavingManager.h"
#include "net/messages/account.pb.h"
#include "platform/PlatformManager.h"
#include "shell/player/PlayState.h"
#include "shell/scenes/Connections.h"
#include "ui/controls/AnimatedButton.h"

class Popup_MainMenu : public UIPopup {
  FIELDS(UIPopup, btTutorialSkip, btPowerSaving, btSelectServer)
  ACTIONS(OnSettings, OnFacebook, OnDiscord, OnCafe, OnTutorialSkip, OnPowerSaving, OnSelectServer)
 public:
  // Servers are changed in a lobby. Elsewhere the button only says on which one the player is.
  void Created() override {
    UIPopup::Created();
    // In a lobby the button keeps its own label and can be pressed.
    if (playState.map && playState.map->type == MapType::LOBBY) return;
    btSelectServer->SetInteractable(false);
    // The list of servers comes with the login result. Without it there is no name to show, and
    // the button is merely disabled.
    if (!Connections::Get().loginResult) return;
    // The server in use counts before the stored choice. An ID of -1 means that none is known, and
    // the preference gives the same value if nothing was stored.
    const int id = Connections::Get().edgeServerID != -1
                       ? Connections::Get().edgeServerID
                       : int(Preferences().GetInt(Constants::Key::SELECTED_SERVER_ID, -1));
    const auto& servers = Connections::Get().loginResult->edge_servers();
    auto server = std::ranges::find_if(servers, [id](auto& one) { return one.id() == id; });
    // If the list has no server with this ID, the label stays as it is.
    if (server != servers.end()) btSelectServer->node->Find<Label>("Label")->SetLiteralText(server->name());
  }

  // The two buttons take turns: power saving is offered only while skipping the tutorial is not.
  void Refresh() override { btPowerSaving->node->SetActive(!btTutorialSkip->IsActive()); }

  void Update() override {
    UIPopup::Update();
    HideIfClickedOutside(*contents);
  }

 private:
  void OnSettings() { GiveWayTo("Popup_Menu"); }
  void OnSelectServer() { GiveWayTo("Popup_SelectEdgeServer"); }
  void OnFacebook() { OpenPage("FacebookURL"); }
  void OnDiscord() { OpenPage("DiscordURL"); }
  void OnCafe() { OpenPage("CafeURL"); }
  void OnTutorialSkip() { Hide(); }

  void OnPowerSaving() {
    Hide();
    PowerSavingManager::Enable();
  }

  // This menu is hidden before the next screen opens, so the two do not lie on top of each other.
  void GiveWayTo(std::string_view screen) {
    Hide();
    ShowPopup(screen);
  }

  void OpenPage(std::string_view addressKey) {
    Hide();
    // The address is looked up by its key in the same way as a text.
    PlatformManager::OpenURL(L(addressKey));
  }

  Ref<AnimatedButton> btTutorialSkip, btPowerSaving, btSelectServer;
};
REGISTER(Popup_MainMenu)
