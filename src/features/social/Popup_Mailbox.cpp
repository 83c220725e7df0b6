// What the server keeps for the player until it is taken: gifts, rewards and messages.
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "features/social/MailRules.h"
#include "items/received/Received.h"
#include "net/StatusCode.h"
#include "net/messages/account.pb.h"
#include "net/messages/social.pb.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/Connections.h"
#include "ui/controls/AnimatedButton.h"
#include "ui/lists/UITableView.h"

class Cell_Mail : public Component {
  FIELDS(Component, imgRewardIcon, txtText, txtRewardName, goExpiry, txtUntilAt, btComplete)
 public:
  void Show(const network::TMail& mail) {
    const ResourceItem* reward = mail.has_item() ? GetData(mail.item()) : nullptr;
    imgRewardIcon->SetPicture(reward ? reward->sprite.Get() : nullptr);
    txtText->SetLiteralText(mail.text());
    txtRewardName->SetText(reward ? Utility::SFormat("{0} x {1}", reward->name, GetItemCount(mail.item())) : "");
    goExpiry->SetActive(mail.until_at() > 0);
    txtUntilAt->SetText(GetExpiryText(mail, worldClock.ServerTime()));
  }

  Ref<AnimatedButton> btComplete;

 private:
  Ref<Image> imgRewardIcon;
  Ref<Node> goExpiry;
  Ref<Label> txtText, txtRewardName, txtUntilAt;
};
REGISTER(Cell_Mail)

static void NoteWaitingMails(bool areWaiting) {
  RecordPtr<network::LoginResult>& login = Connections::Get().loginResult;
  if (!login) return;
  auto changed = std::make_shared<network::LoginResult>(*login);
  changed->set_badge_new_mails(areWaiting);
  login = changed;
}

class Popup_Mailbox : public UIPopup {
  FIELDS(UIPopup, table, btDecomposeAll, btReceiveAll)
  ACTIONS(OnReadAll, OnDecomposeAll)
 public:
  void Started() override {
    UIPopup::Started();
    SetContentActive(false);
    RequestGet(true);
    UseCashItemByDataID(nullptr, ItemIDs::BADGE_MAILS, {}, {},
                        {.withLoading = false, .notice = GameManager::Notice::None});  // no longer new
  }

  void Refresh() override {
    table->Initialize(this, mails, [this](int row, Cell_Mail& cell) {
      cell.Show(At(mails, row));
      cell.btComplete->SetOnClick(this, [this, id = At(mails, row).id()] {
        if (!MyPlayer::Get()->SkipRefreshEdge()) ReadMail(id);
      });
    });
    btReceiveAll->SetInteractable(!isLoading && !mails.empty());
    btDecomposeAll->SetInteractable(!isLoading && std::ranges::any_of(mails, CanDecompose));
  }

 private:
  static constexpr int64_t allMails = -1;

  void RequestGet(bool withLoading, std::function<void()> then = {}) {
    isLoading = true;
    auto worked = [this, then](const network::GetMailbox::Result& result) {
      isLoading = false;
      mails.assign(result.mails().begin(), result.mails().end());
      NoteWaitingMails(!mails.empty());
      gameEvents.DispatchEvent(GameEventType::MY_PLAYER_UPDATED);
      SetContentActive(true);
      if (then) then();
    };
    Ask(this, network::GetMailbox(), worked,
        {.failed = [this] { Hide(); }, .tellsLoss = bool(then), .withLoading = withLoading});
  }

  void OnReadAll() { ReadMail(allMails); }

  void OnDecomposeAll() {
    Confirm(this, L("Popup_Mailbox_DecomposeAll_Desc"), [this] {
      DecomposeListed();
    })->SetTitle(L("Popup_Mailbox_DecomposeAll_Title"));
  }

  // The servers take apart all that waits. What has come since the list did is shown first, and asked about.
  void DecomposeListed() {
    RequestGet(true, [this, listed = mails] {
      const bool isListed = std::ranges::all_of(mails, [&](const network::TMail& mail) {
        return !CanDecompose(mail) || std::ranges::count(listed, mail.id(), &network::TMail::id) > 0;
      });
      isListed ? ReadMail(allMails, true) : OnDecomposeAll();
    });
  }

  void ReadMail(int64_t id, bool decompose = false) {
    network::ReadMail request;
    request.set_mail_id(id);
    if (decompose) request.set_decompose(true);
    auto taken = [this, id](const network::ReadMail::Result& result) {
      if (id == allMails) NoteWaitingMails(false);
      ShowReceived(result.add_items());
      if (IsOpen()) RequestGet(false);
    };
    // When the bag runs full, some have gone in before. And what has come is shown even if the mailbox has closed.
    Ask(this, request, taken, {.partly = StatusCode::INVENTORY_FULL, .outlives = true});
  }

  Ref<UITableView> table;
  Ref<AnimatedButton> btDecomposeAll, btReceiveAll;

  std::vector<network::TMail> mails;
  bool isLoading = false;  // the list
};
REGISTER(Popup_Mailbox)
