#pragma once
// Which boards there are, what each asks of the server, and how its scores read.
#include <string>
#include <vector>

#include "core/ServerMoment.h"
#include "data/ResourceItem.h"
#include "net/messages/Names.h"

// The first of the three that is set counts; without any, the general boards and those of clans are meant.
struct BoardChoice {
  int rankingID = 0;
  int group = 0;
  Tag tag = Tag::UNKNOWN;
  bool showClanRankings = false;  // begins with the clans' tab
};
// In the order of their tabs. That of clans, if there is one, is the last. `withPages` are boards that are general also
// without the tag.
std::vector<const ResourceItem*> ChooseBoards(const BoardChoice& choice, const std::vector<int>& withPages = {});

enum class BoardPage { NONE, GENERIC, WEEKLY, POWER, MOONLIGHT, RAID_GLOBAL, RANK_HONOR, CLAN };
BoardPage PageOf(const ResourceItem& board);

network::GetRankings RequestFor(const ResourceItem& board);
bool ComparesFloats(const ResourceItem& board);
bool ListsClans(const ResourceItem& board);

// What a row says of its score; either may be empty.
struct ScoreTexts {
  std::string type, value;
};
ScoreTexts DescribeScore(const ResourceItem& board, const network::TRanking& row, int rank);
int RankPointOf(const network::TRanking& row);  // on the board of the duel ladder

ServerMoment GetCountdownTarget(const ResourceItem& board);  // of its page, if that has one

namespace Utility {
ServerMoment GetRankingResetTargetTimeAt(const ResourceItem& board);  // when its period ends
}

// The places that one of a board's reward groups is for.
struct PlaceBand {
  int first, last;

  static PlaceBand Of(const ResourceItem& board, int group);
  bool Holds(int place) const { return place >= first && place <= last; }
  std::string Text() const;
};
