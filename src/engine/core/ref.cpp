/*
 * Gives an object a life token, made on first request, that weak references watch until the object
 * is destroyed or ends its life earlier.
 */
#include "engine/core/ref.h"

namespace Engine {

Referable::Referable() = default;
Referable::~Referable() = default;

std::weak_ptr<void> Referable::Life() const {
  // Once ended, no new token is made, so later refs start out expired.
  if (!_life && !_hasEnded) _life = std::make_shared<char>();
  return _life;
}
void Referable::EndLife() {
  _hasEnded = true;
  _life.reset();
}

AnyRef::AnyRef(const Referable& target) : _life(target.Life()) {}
AnyRef::AnyRef(const AnyRef& other) = default;
AnyRef::AnyRef(AnyRef&& other) noexcept = default;
AnyRef& AnyRef::operator=(const AnyRef& other) = default;
AnyRef& AnyRef::operator=(AnyRef&& other) noexcept = default;
AnyRef::~AnyRef() = default;

}  // namespace Engine
