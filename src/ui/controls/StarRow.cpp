/*
 * Adds star nodes as needed and hides surplus ones instead of removing them.
 */
#include "ui/controls/StarRow.h"

#include <algorithm>

REGISTER(StarRow)

void StarRow::SetMarks(int won, int all) {
  constexpr int most = 12;  // whatever a table says
  count = won;
  of = all;
  // 2 of 3 shows three stars, two enabled; 20 with no `of` shows twelve.
  int shown = std::clamp(of > 0 ? of : count, 0, most);
  while (int(node->Children().size()) < shown) node->Add("Star")->Add<Image>();
  int index = 0;
  for (Node* star : node->Children()) {
    star->SetActive(index < shown);
    star->SetSize({starSize, starSize});
    star->Get<Image>()->SetPicture(index++ < count ? enabledSprite : disabledSprite);
  }
}
