#pragma once
// What the pages of the book and the wiki draw alike.
#include <fmt/format.h>

#include "core/Parse.h"
#include "data/Localizer.h"
#include "data/ResourceItem.h"
#include "engine/controls/CustomDropdown.h"
#include "engine/elements/Bar.h"
#include "engine/object/OwnedCall.h"
#include "features/progression/collections/CollectionRules.h"
#include "items/cells/Cell_Item.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "ui/OpenScreen.h"
#include "ui/lists/GameObjectGenerator.h"

// A heading that opens and closes its cells: <Fold>, with the template of a cell as its child.
class Fold : public Component {
  FIELDS(Component, btHeader, imgSign, txtHeading, txtTally, goFresh, goOpened, goClosed, cells)
 public:
  void Show(const Picture* sign, std::string_view heading, std::string_view tally = {}, bool isNew = false) {
    imgSign->SetPicture(sign);
    txtHeading->SetText(heading);
    txtTally->SetText(tally);
    goFresh->SetActive(isNew);
  }
  // They are made once it opens, some in each frame, since there may be hundreds. Those that are there are filled anew.
  void SetCells(Component* owner, int newCount, FillCell<int> newFill) {
    fill = {owner, std::move(newFill)};
    count = newCount;
    made = cells->node->IsActive() ? std::min(made, count) : 0;
    if (made > 0) cells->Initialize(made, [&](int i, Node& cell) { fill(i, cell); }, made == count);
  }
  void SetOpen(bool isOpen) {
    cells->node->SetActive(isOpen);
    goOpened->SetActive(isOpen);
    goClosed->SetActive(!isOpen);
    Update();
  }
  void Update() override {
    constexpr int aFrame = 12;
    if (made == count || !cells->node->IsActiveSelf()) return;
    const int first = std::exchange(made, std::min(made + aFrame, count));
    auto fillNew = [&](int i, Node& cell) {
      if (i >= first) fill(i, cell);
    };
    cells->Initialize(made, fillNew, made == count);
  }

  Ref<AnimatedButton> btHeader;

 private:
  OwnedCall<int, Node&> fill;
  int count = 0, made = 0;
  Ref<GameObjectGenerator> cells;
  Ref<Image> imgSign;
  Ref<Label> txtHeading, txtTally;
  Ref<Node> goFresh, goOpened, goClosed;
};

// Of its folds at most one is open. It is a member of `owner`.
class Accordion {
 public:
  void Add(Component* owner, Fold& fold, bool isOpen) {
    fold.SetOpen(isOpen);
    if (isOpen) opened = &fold;
    fold.btHeader->SetOnClick(owner, [this, tapped = Ref<Fold>(&fold)] {
      if (opened) opened->SetOpen(false);
      opened = opened.Get() == tapped.Get() ? Ref<Fold>() : tapped;
      if (opened) opened->SetOpen(true);
    });
  }

 private:
  Ref<Fold> opened;
};

inline void ShowKeyAndValue(Node& row, std::string_view key, std::string_view value) {
  row.Find<Label>("Key")->SetText(key);
  row.Find<Label>("Value")->SetText(value);
}

inline void ShowProgress(Bar& bar, StepProgress progress) {
  bar.Set(progress.Share());
  bar.node->Find<Label>("Label")->SetText(Utility::SFormat("{0}/{1}", progress.done, progress.needed));
}

inline void ShowWikiItem(const ItemRows& family) {
  std::string link = "Popup_WikiItem";
  for (const ResourceItem* form : family) link += fmt::format(":{}", int(form->id));
  OpenScreen(link);
}

inline const ResourceItem* LinkedItem(const std::string& token) {
  return ResourceItem::Get(Utility::TryParse<int>(token).value_or(0));
}
