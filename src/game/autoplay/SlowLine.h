#pragma once
// The line between a phone on a train and the servers in its program. All that is sent arrives late, whole and in
// order, by the clock of the session.
#include <deque>
#include <list>
#include <memory>
#include <random>
#include <string>

#include "engine/base/Enum.h"
#include "game/autoplay/PlainServers.h"

struct LineOptions {
  double delay = 0;      // seconds each way, and up to a third more
  double hole = 0;       // seconds without any news, again and again
  bool isPlain = false;  // the servers say no more than they have to: see PlainServers.h
  bool isCut = false;    // it breaks where somebody wants that: see CutAfter
  bool IsSlow() const { return delay > 0 || hole > 0; }
};

ENUM(Cut, World, Edge, Both);  // the lines to which server

class SlowLine {
 public:
  explicit SlowLine(const LineOptions& options) : options(options) {}
  ~SlowLine();
  SlowLine(const SlowLine&) = delete;

  int Lead(int server, bool isWorld);  // the client's end of a line to this socket
  void Pass(double seconds) { now += seconds; }
  bool Carry();  // hands over what is due; false when nothing has moved

  double AnswerSeconds() const;  // until what is asked now is answered, at most

  // Once as many more messages have arrived, whoever has sent them, nothing else does, and after that silence the line
  // ends.
  void CutAfter(int messages, Cut which, double silence);
  std::string cutAt;   // the last one of them; "" as long as the line holds
  bool IsCut() const;  // and the player still waits in that silence

 private:
  struct Piece {
    double due;
    std::string bytes;         // none: the end of the connection
    std::string message = {};  // its type, where these are a whole one
  };
  struct Way {
    int from, to;
    double last;  // when all that is under way will have arrived
    bool isOpen = true;
    std::deque<Piece> pieces = {};
    std::unique_ptr<PlainServers> plain = {};  // of the server's words
    FrameReader reader = {};
  };
  struct Wire {
    Way up, down;
    bool isWorld;
    double cutUntil = 0;  // 0: it isn't
    bool isOver = false;
  };

  double ArrivalOf(double sent, double lateness) const;
  bool TakeIn(Way& way);
  void Add(Way& way, std::string bytes);
  bool HandOver(Way& way, Wire& wire);
  void Count(const std::string& message);

  const LineOptions options;
  double now = 0;
  std::mt19937 random;
  std::list<Wire> wires;
  int untilCut = 0;
  Cut cut = Cut::Both;
  double silence = 0;
};
