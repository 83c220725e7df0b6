#pragma once
// Conversations with choices, from the table of dialogs:
//
//   ShowConversation(dialogID, {.ended = {this, [this](const DialogAnswers& answers) { ... }}});
//
// Files and lower folders open one by the link "Popup_Dialog2:DIALOG" and hear DIALOG_ENDED. The plain lines in a
// unit's own row are "Popup_Dialog:UNIT".
#include <map>

#include "engine/object/OwnedCall.h"
#include "ui/UIPopup.h"

namespace DialogIDs {
constexpr int EVENT_FISHING_FAILED = 12853;
}

using DialogAnswers = std::map<int, int>;  // the action that the player chose, by the id of its line

struct ConversationOptions {
  OwnedCall<const DialogAnswers&> ended;   // the script has run out; not when the screen is closed before that
  OwnedCall<const DialogAnswers&> hidden;  // the screen closes, for whatever reason
  bool maskVisible = true;                 // what lies behind is dimmed
  bool maskClickable = true;               // a tap anywhere goes on; else taps beside the words reach what is there
  bool hideOnComplete = true;
  Ref<Node> explained = {};  // what the words are about: they stand beside it where that has more room than below it
};
Ref<UIPopup> ShowConversation(int dialogID, ConversationOptions options = {});
