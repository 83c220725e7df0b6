/*
 * Keeps the chosen index within the options, shows that option in the caption and opens a list
 * with a copy of `row` for each one. Open puts a cover over the canvas, one order below the list;
 * a press on it closes the list, and IsOpen asks only whether the cover exists. Choosing an option
 * closes the list before the value is set, so listeners to `onValueChanged` run after Close.
 */
#include "engine/controls/CustomDropdown.h"

#include <algorithm>

#include "engine/controls/TouchArea.h"
#include "engine/controls/Turned.h"
#include "engine/stage/Stage.h"

REGISTER(CustomDropdown)

constexpr int listOrder = 30000;

// The ancestor right below the root; the node itself when it has no parent or its parent is the
// root.
static Node* CanvasOf(Node* node) {
  while (node->Parent() && node->Parent()->Parent()) node = node->Parent();
  return node;
}

static void ShowOption(const CustomDropdown::Option& option, TextHolder* text, PictureHolder* picture) {
  if (text) text->SetText(option.text);
  if (!picture) return;
  picture->SetPicture(option.picture);
  picture->node->SetActive(option.picture);
}

void CustomDropdown::Created() {
  if (list) list->SetActive(false);
  if (row) row->node->SetActive(false);
  // A file may name an index beyond its options. Assigned directly, so that nothing is raised.
  value = Fitting(value);
  ValueControl::Created();
}

void CustomDropdown::SetOptions(std::vector<Option> newOptions) {
  options = std::move(newOptions);
  value = Fitting(value);
  Refresh();
  if (IsOpen()) FillList();
}

void CustomDropdown::SetOptions(const std::vector<std::string>& texts) {
  std::vector<Option> all;
  for (const std::string& text : texts) all.push_back({text});
  SetOptions(std::move(all));
}

// With three options 7 becomes 2. The inner max keeps the upper bound at 0 when there are none, as
// clamp needs ordered bounds; Refresh then checks for an empty list before it uses the index.
int CustomDropdown::Fitting(int wanted) const { return std::clamp(wanted, 0, std::max(int(options.size()) - 1, 0)); }

void CustomDropdown::Refresh() {
  Control::Refresh();
  ShowOption(options.empty() ? Option{} : options[size_t(value)], caption.Get(), captionPicture.Get());
}

void CustomDropdown::OnClick(const Touch& touch) {
  if (!IsInteractable()) return;
  controlTurned();
  IsOpen() ? Close() : Open();
}

void CustomDropdown::Open() {
  if (IsOpen() || !IsActive() || !list || !row) return;
  cover = CanvasOf(node)->Add("Cover");
  cover->Stretch();
  cover->Add<TouchArea>()->pressed.Add(this, [this] { Close(); });
  Lift(cover.Get(), Layer::UI, listOrder - 1);
  Lift(list.Get(), Layer::UI, listOrder);
  list->SetActive(true);
  FillList();
  // Near the lower edge of the screen it moves up as far as it has to.
  list->SetY(list->Position().y - raised);
  // The last shift has just been taken back, so this measures from the list's own place. Lower
  // edges of -300 for the cover and -340 for the list raise it by 40; a list that already fits
  // gives a negative number, hence 0.
  raised = std::max(SeenFrom(*list->Parent(), cover->GlobalRect()).y - SeenFrom(*list->Parent(), list->GlobalRect()).y,
                    0.0f);
  list->SetY(list->Position().y + raised);
}

void CustomDropdown::Close() {
  if (!IsOpen()) return;
  cover->Destroy();
  list->SetActive(false);
}

void CustomDropdown::FillList() {
  for (Ref<Node> old : row->node->Parent()->ChildrenNow()) {
    // Removes only earlier copies. Other children of the list stay, and so does `row`, even if it
    // bears the same name.
    if (old && old->name == "Option" && old.Get() != row->node) old->Destroy();
  }
  for (int i = 0; i < int(options.size()); i++) {
    Node* made = row->node->Clone();
    made->name = "Option";
    ShowOption(options[size_t(i)], made->Find<TextHolder>("Label"), made->Find<PictureHolder>("Icon"));
    if (Node* mark = made->Find("Chosen")) mark->SetActive(i == value);
    // The captured index stays right because SetOptions fills an open list anew, and Open fills it
    // each time.
    made->Get<Button>()->onClick.Add(this, [this, i] {
      controlTurned();
      Close();
      Set(i);
    });
  }
}
