#include "lobby/display/ContentsButtons.h"

#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "engine/elements/Rows.h"
#include "engine/template/Template.h"
#include "shell/player/Conditions.h"
#include "ui/OpenScreen.h"
#include "ui/badges/NoticeSystem.h"

REGISTER(ContentsButtons)
REGISTER(HUDContentsButton)

static void ApplyLayoutGroup(Grid& grid, const LayoutGroupParams& layout) {
  grid.cell = layout.cellSize.value_or(grid.cell);
  grid.gap = layout.spacing.value_or(grid.gap);
  if (auto edges = layout.padding) {
    grid.padding = {float(edges->left), float(edges->top), float(edges->right), float(edges->bottom)};
  }
  if (layout.alignment) grid.align = Align(int(*layout.alignment) % 3);  // left, middle or right
  if (layout.constraint) {
    grid.columns = layout.constraint == GridConstraint::FixedColumnCount ? layout.constraintCount : 0;
    grid.rows = layout.constraint == GridConstraint::FixedRowCount ? layout.constraintCount : 0;
  }
  grid.node->LayoutChanged();
}

void ContentsButtons::Refresh() {
  const ResourceItem* item = ResourceItem::Get(ItemIDs::HUD_CONTENTS_BUTTON_GROUP);
  const HUDContentsButtonGroup* found = item ? item->HUDContentsButtonGroups.Find(group) : nullptr;
  if (!found) return;
  if (found->layoutGroupParams) ApplyLayoutGroup(*node->GetOrAdd<Grid>(), *found->layoutGroupParams);
  for (const HUDContentsButtonParam* param : found->GetButtonParams()) {
    const Node* file = param->prefab.Get();
    Node* added = param->id == "PAD" ? node->Add("PAD")
                  : file             ? file->Clone(node)
                                     : Instantiate("ContentsButton", node);
    if (auto* button = added->Get<HUDContentsButton>()) button->Initialize(*param);
  }
}

void HUDContentsButton::Initialize(const HUDContentsButtonParam& given) {
  param = &given;
  imgIcon->SetPicture(param->iconSprite.Get());
  SetName(param->name);
  button = node->Get<AnimatedButton>();
  button->click.Set(this, [this] { OnClick(); });
  button->clickDisabled.Set(this, [this] { OnClickDisabled(); });
  NoticeSystem::AddListener(button.Get(), GetNoticeTargetResources(*param));
  Initialize();
}

void HUDContentsButton::OnClick() { OpenScreen(param->args); }

bool HUDContentsButton::IsValid() const {
  return param && IsVisible(*param) && (param->args.empty() || HasScreen(param->args));
}

void HUDContentsButton::Refresh() { node->SetActive(IsValid()); }

void HUDContentsButton::HandleEvent(const GameEvent& event) {
  if (event.type == GameEventType::MY_PLAYER_UPDATED || event.type == GameEventType::MY_PLAYER_ITEM_UPDATED ||
      event.type == GameEventType::MY_ACHIEVEMENT_UPDATED || event.type == GameEventType::MAP_LOADED) {
    Refresh();
  }
}
