// Received items by grade, out of a chest. See Received.h.
#include "data/ResourceItem.h"
#include "engine/elements/Entrance.h"
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "engine/elements/OnItsSide.h"
#include "engine/figures/Clips.h"
#include "engine/input/Input.h"
#include "items/received/ReceivedGrid.h"
#include "net/messages/items.pb.h"

class Popup_GotItems : public ReceivedScreen {
  FIELDS(ReceivedScreen, panelBox, boxA, boxB, goPrizes, txtHeader, grid, goArrow, groupBtOK)
 public:
  void Update() override {
    wasAtEnd |= goArrow->IsActiveSelf() && !grid->HasMoreBelow();
    goArrow->SetActive(!wasAtEnd && grid->HasMoreBelow());
  }

 private:
  void Present() override { Run(Open()); }

  // Few items draw the chest and the button towards the middle. Without a chest they take its place.
  void Arrange() override {
    if (!goPrizes->IsActiveSelf()) return;  // the chest is still closed
    float crowding = std::max(float(items.size()) / 9, 1.0f);
    grid->Show(items, std::max(250 / crowding, 150.0f), 24 / crowding);
    const float spare = grid->SpareHeight(), roomOfBox = options.form == ReceivedForm::Box ? 0 : 400;
    const bool isBelowBox = panelBox->IsActiveSelf() && LiesOnItsSide();  // there is no room between them
    txtHeader->node->Parent()->SetY(isBelowBox ? 620 : 400);
    goPrizes->SetY((roomOfBox - spare) / 2);
    const float more = spare - std::exchange(raised, spare);
    for (Node* below : {goArrow.Get(), groupBtOK.Get()}) below->SetY(below->Position().y + more);
    MoveYTo(panelBox->Parent(), -spare / 2, 0.2f);
  }

  Routine Open() {
    bool isSkipped = false;
    if (options.form == ReceivedForm::Box) {
      ShowBox();
      Ref<Clips> opening = panelBox->Get<Clips>();
      co_await Frames{1};
      co_await Until{[opening] { return !opening->IsPlaying() || PointerWentDown(); }};
      isSkipped = opening->IsPlaying();
      opening->Hold("Open", 1);
      panelBox->SetActive(!isSkipped);
    }
    ShowItems();
    if (isSkipped) {
      for (Entrance* one : goPrizes->AllInChildren<Entrance>()) StopTweens(one->node, true);
    } else {
      co_await Seconds(0.5f);
    }
    groupBtOK->touchable = true;
    FadeTo(groupBtOK.Get(), 1, isSkipped ? 0 : 0.3f);
  }

  void ShowBox() {
    auto show = [](Image& image, const Picture* own, const Picture* given) {
      if (own || given) image.SetPicture(own ? own : given);
    };
    const ResourceItem* source = ResourceItem::Get(options.source);
    show(*boxA, source ? source->spriteAni1.Get() : nullptr, options.boxAImage);
    show(*boxB, source ? source->spriteAni2.Get() : nullptr, options.boxBImage);
    panelBox->SetActive(true);
    PlayFX("ui_box_open");
  }

  void ShowItems() {
    std::ranges::stable_sort(items, std::greater(), [](const ReceivedItem& one) { return one.item->grade(); });
    txtHeader->SetText(options.title);
    txtHeader->node->Parent()->SetActive(!options.title.empty());
    goPrizes->SetActive(true);
    Arrange();
  }

  Ref<Node> panelBox, goPrizes, goArrow, groupBtOK;
  Ref<Image> boxA, boxB;  // closed and open
  Ref<Label> txtHeader;
  Ref<ReceivedGrid> grid;
  bool wasAtEnd = false;
  float raised = 0;  // what stands below the items, since they are few
};
REGISTER(Popup_GotItems)
