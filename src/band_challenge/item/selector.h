#pragma once

#include "band_challenge/item/item.h"

namespace Vadirivu::RubberChallenge {

/// Things in a row, of which the player scrolls one to the middle. A position counts things: 0 is the first.
class ItemSelector : public ActivatableProcessorBase<IActivatableProcessor<>> {
 public:
  const std::vector<Ref<Item>>& Items() const { return _items; }
  /// How many things there are from the chosen one to that which is seen at this place of the screen.
  int ThingsAway(const Vector2& screenPoint) const;
  /// Puts it at the end of the row.
  void AddItem(Item& item);

  float Position() const { return _position; }
  int CurrentItemID() const { return _current; }
  Item& GetSelectedItem() const;

  /// Moves to the nearest thing, which bounces when it is there.
  void SetPosition(float position);
  /// A little beyond both ends it gives way, ever harder.
  void SetPositionImmediatly(float position);
  void NextItem() { Step(1); }
  void PreviousItem() { Step(-1); }
  virtual void Step(int items) { SetPosition(static_cast<float>(_current + items)); }
  Signal<> PositionChanged;
  /// Who flings it beyond an end comes back here.
  float home = 0;

  // The finger

  virtual void Drag(float distance);  // in the world, to the right
  /// It glides on, and then comes to rest at a thing.
  virtual void Release();

 protected:
  friend struct Engine::FieldAccess;
  void OnActivate() override;
  void OnDeactivate() override;
  void Select(float position);
  void Place(float position);
  float Last() const { return static_cast<float>(std::max<std::size_t>(_items.size(), 1) - 1); }

  Vector3 betweenVector{0, 0, -3.5f};
  float smoothAreaSize = 0.6f;
  FIELDS(betweenVector, smoothAreaSize)

  std::vector<Ref<Item>> _items;
  float _position = 0, _speed = 0;
  bool _isHeld = false;
  int _current = 0;
  Engine::OwnedTween _snap{Token()};
};

}  // namespace Vadirivu::RubberChallenge
