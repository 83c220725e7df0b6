#include "engine/controls/DragDrop.h"

#include "engine/frame/Time.h"
#include "engine/frame/Tween.h"
#include "engine/input/ScreenChange.h"
#include "engine/stage/DrawList.h"
#include "engine/stage/Drawable.h"

REGISTER(DragDropParent)
REGISTER(DragDropObject)

constexpr int floatingOrder = 30000;
constexpr float scrollBand = 150;  // canvas units from the edge inwards
constexpr float scrollSpeed = 3;   // whole contents a second, at the edge

// The cell of this list on which a finger is; null between them.
static DragDropObject* CellAt(Vec2 finger, const Ref<DragDropParent>& list) {
  Node* under = TouchedAt(finger);
  auto* cell = under ? under->GetInParents<DragDropObject>() : nullptr;
  return cell && cell->parent == list ? cell : nullptr;
}

void DragDropObject::Activated() {
  if (!parent) parent = node->GetInParents<DragDropParent>();
}

bool DragDropObject::TakesDrag(const Touch& touch, bool isLeftOver) {
  bool isLongEnough = Time().real - touch.since >= dragThreshHold;
  if (isLeftOver || !isLongEnough || dropOnly || !parent || parent->floatingObject) return false;
  const DragDropObject* entered = CellAt(touch.at, parent);
  return !entered || entered->index == index;
}

void DragDropObject::OnBeginDrag(const Touch& touch) {
  Node* copy = node->Clone(parent->node, false);
  copy->Get<DragDropObject>()->Destroy();
  parent->OnPointerEnter(this);
  parent->OnBeginDrag(copy->Add<DragDropFloatingObject>());
  parent->floatingObject->Initialize(index, parent.Get(), touch);
  if (DragDropParent::anyLifted) DragDropParent::anyLifted();
}

void DragDropFloatingObject::Initialize(int dragged, DragDropParent* from, const Touch& touch) {
  const DragDropObject& lifted = *from->pointerEnterObject;
  index = dragged;
  parent = from;
  finger = touch.finger;
  offset = touch.at - lifted.node->GlobalPosition();
  node->SetLayoutShare({.ignored = true});
  node->SetAnchor({0.5f, 0.5f});
  node->SetSize(lifted.node->Size());
  node->touchable = node->interactable = false;
  Lift(node, Layer::UI, floatingOrder);
  node->SetActive(true);
  node->SetGlobalPosition(touch.at - offset);
  node->SetScale(0);
  ScaleTo(node, 1.1f, 0.3f).SetEase(Ease::OutCirc);
}

void DragDropFloatingObject::Update() {
  const Touch* touch = FindTouch(finger);
  const bool isTaken = !touch || touch->phase == TouchPhase::Cancelled;
  if (isTaken || CameTooEarly(*touch)) return node->Destroy();  // what lies under the finger now was not meant
  node->SetGlobalPosition(touch->at - offset);
  if (DragDropObject* target = CellAt(touch->at, parent)) parent->OnPointerEnter(target);
  if (!touch->IsDown()) return parent->OnEndDrag(this);
  if (parent->scroll) ScrollNearEdges(touch->at);
}

void DragDropFloatingObject::ScrollNearEdges(Vec2 finger) {
  Node& view = *parent->RectScroll();
  Rect area = view.LocalRect();
  float y = (view.GlobalMatrix().Inverse() * finger).y;
  float above = y - (area.Max().y - scrollBand), below = area.y + scrollBand - y;
  float way = Clamp01(above / scrollBand) - Clamp01(below / scrollBand);
  if (way == 0) return;
  float position = parent->scroll->Position().y + way * scrollSpeed * Time().realDelta;
  parent->scroll->SetVerticalPosition(Clamp01(position));
}

void DragDropParent::OnEndDrag(DragDropFloatingObject* copy) {
  const int dragged = copy->index;
  copy->node->Destroy();
  Ref<DragDropObject> target = std::exchange(pointerEnterObject, nullptr);
  if (!target || target->index == dragged) return;
  if (target->dropOnly) {
    target->onDrop(dragged);
  } else {
    onSwapIndex(target->index, dragged);
  }
}
