#pragma once
// The lines of a chat, with what the system says meanwhile. A tap on one opens the menu of who has written it.
#include "core/EventBehaviour.h"
#include "engine/elements/Label.h"
#include "features/social/chat/ChatRules.h"
#include "ui/lists/UITableView.h"

class ChatLines : public EventBehaviour, public UIAdvancedTableViewDelegate {
  FIELDS(EventBehaviour, table, txtForCalc, txtForCalc2, colorChat, colorMyChat)
 public:
  Event<> tapped;

  void Show(ChatPtr chat, ChatType type);  // the type also of one that is not there yet
  void Rebuild();
  ChatLine Last() const;  // null when there is none
  bool IsDragging() const { return table->IsDragging(); }

  void Started() override;
  void Refresh() override;
  void HandleEvent(const GameEvent& event) override;

 private:
  enum RowKind { Notice, Named, FollowOn, Theirs, Mine };  // the templates of the table

  int NumberOfRowsInSection(int section) override { return int(shown.rows.size()); }
  int PrefabIndexForRow(int section, int row) override;
  float GetHeightForRow(int section, int row) override;
  void RefreshCellForRow(int section, int row, Node& cell) override;
  void RowClicked(int section, int row) override;

  Ref<UITableView> table;
  Ref<Label> txtForCalc, txtForCalc2;
  Color colorChat{1, 1, 1, 0}, colorMyChat{0.489f, 1, 0.485f, 0.5f};

  ChatPtr chat = std::make_shared<Chat>();
  ChatType type = ChatType::Custom;
  ShownLines shown;
  ChatLine touched;  // the one that the finger meant; others may come under it
};
