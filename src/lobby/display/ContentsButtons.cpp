#include "lobby/display/ContentsButtons.h"

#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "engine/elements/Rows.h"
#include "engine/template/Template.h"
#include "prefs/GameSettings.h"
#include "shell/player/Conditions.h"
#include "ui/Nodes.h"
#include "ui/OpenScreen.h"
#include "ui/badges/NoticeSystem.h"

REGISTER(ContentsButtons)
REGISTER(HUDContentsButton)

void ContentsButtons::InitContentsButtons() {
  const ResourceItem* item = ResourceItem::Get(ItemIDs::HUD_CONTENTS_BUTTON_GROUP);
  const HUDContentsButtonGroup* found = item ? item->HUDContentsButtonGroups.Find(group) : nullptr;
  if (!found) return;
  if (found->layoutGroupParams) Utility::ApplyLayoutGroup(*node->GetOrAdd<Grid>(), *found->layoutGroupParams);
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
  button->SetOnClick(this, [this] { OnClick(); });
  button->SetOnClickDisabled(this, [this] { OnClickDisabled(); });
  NoticeSystem::AddListener(button.Get(), GetNoticeTargetResources(*param));
  Initialize();
}

void HUDContentsButton::OnClick() { OpenScreen(param->args); }

bool HUDContentsButton::IsValid() const { return param && IsVisible(*param); }

void HUDContentsButton::Refresh() { node->SetActive(IsValid()); }

// The player can switch the dots of all upper buttons off.
void HUDContentsButton::LateUpdate() {
  if (button && button->badge) button->badge->node->SetActive(gameSettings.topBadge.Get());
}
