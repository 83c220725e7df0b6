#pragma once
// The banners and notices of the event board, as the world server last told them.
#include <string>
#include <vector>

#include "net/messages/Names.h"
#include "net/records/Records.h"

struct EventNotices {
  enum NoticeType { NONE, UPDATE, EVENT };
  static EventNotices& Get();

  void HandleGetNotices(const network::GetNotices_Result& result);
  bool HasNewNotices() const;
  static bool HasNewEvents();  // a reward waits on an event's screen
  void MarkRead();

  std::vector<RecordPtr<network::TNotice>> notices, events;
  int64_t lastNoticeID = -1;
};

bool IsNewBadge(const network::TNotice& banner);  // the same for the screen to which it leads

std::vector<std::string> SplitTokens(const std::string& list);  // at ";"; there is at least one
bool IsWebAddress(std::string_view url);                        // http or https
