#pragma once
// For a button that stays on and says why not:
//   if (IsRefused(MayCraftSkin(me, skin))) return;
#include "rules/Verdict.h"
#include "ui/PopupHost.h"

inline bool IsRefused(const Verdict& verdict) {
  if (!verdict) PopupHost::Get().ShowToast(TextOf(verdict));
  return !verdict;
}
