// Received items one after the other, each out of a lantern in the light of its element. See Received.h.
#include "core/Localization.h"
#include "data/ResourceItem.h"
#include "engine/controls/CustomToggle.h"
#include "engine/figures/Clips.h"
#include "items/cells/Cell_Item.h"
#include "items/received/ReceivedScreen.h"
#include "net/messages/items.pb.h"
#include "ui/GlobalData.h"
#include "ui/texts/GameTexts.h"

namespace {

GamePrefs<bool> skipsLongReveal("Popup_GotItemsSpecial_Skip", false, {.autoSave = true, .eachChain = true});

}  // namespace

class Popup_GotItemsSpecial : public ReceivedScreen {
  FIELDS(ReceivedScreen, animation, lights, elementColors, imgEmblem, cellResult, imgAwaken, goUI, imgType, txtTitle,
         goSkip, toggleSkip)
 public:
  void OnOK() override {
    if (index < prizes.size()) {
      Run(Reveal());
      return;
    }
    if (!options.closed) showLastCraftTab();
    UIPopup::OnOK();
  }

 private:
  struct Prize {
    const ResourceItem* data;
    int64_t count = 0;
  };

  void Present() override {
    for (const ReceivedItem& one : items) {
      const ResourceItem* data = GetData(*one.item);
      auto same = std::ranges::find(prizes, data, &Prize::data);
      (same == prizes.end() ? prizes.emplace_back(data) : *same).count += GetItemCount(*one.item);
    }
    imgAwaken->SetPicture(options.awakenPicture);
    goSkip->SetActive(!options.skip);
    toggleSkip->SetIsOnWithoutNotify(options.skip || skipsLongReveal.Get());
    toggleSkip->onValueChanged.Add(this, [](bool skips) { skipsLongReveal.Set(skips); });
    Run(Reveal());
  }

  Routine Reveal() {
    goUI->SetActive(false);
    ShowPrize(prizes[index]);
    if (index++ == 0 && !toggleSkip->IsOn()) {
      animation->Play("Gather");
      PlayFX("ultimate_start");
      co_await animation->Ended();
    }
    animation->Play("Burst");
    PlayFX("ultimate_end");
    co_await animation->Ended();
    goUI->SetActive(true);
  }

  void ShowPrize(const Prize& prize) {
    Tag element = Utility::GetElementTag(*prize.data);
    std::span<const Tag> elements = Utility::GetElementTags();
    Color color = Utility::GetClamped(elementColors, std::ranges::find(elements, element) - elements.begin());
    for (const Ref<Node>& light : lights) light->Get<Drawable>()->color = color;
    imgEmblem->SetPicture(GlobalData::Get().GetElementSprite(element));
    imgType->SetPicture(imgEmblem->picture);

    cellResult->Refresh(prize.data);
    txtTitle->SetText(options.name.empty() ? L("Popup_GotItemsSpecial_F", prize.data->name, prize.count)
                                           : options.name);
  }

  Ref<Clips> animation;
  std::vector<Ref<Node>> lights;     // take the colour of the element
  std::vector<Color> elementColors;  // fire, water, wind, electric, earth, none
  Ref<Image> imgEmblem, imgAwaken, imgType;
  Ref<Cell_Item> cellResult;
  Ref<Node> goUI, goSkip;
  Ref<Label> txtTitle;
  Ref<CustomToggle> toggleSkip;

  std::vector<Prize> prizes;  // one for each kind
  size_t index = 0;           // of the next one
};
REGISTER(Popup_GotItemsSpecial)
