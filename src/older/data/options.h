#pragma once

namespace Vadirivu::Older {

/// Options that no player ever sees: the developers' panel switches them on, and they are saved.
class Option {
 public:
  constexpr explicit Option(const char* key) : _key(key) {}
  bool Get() const;
  void Set(bool isOn) const;

 private:
  const char* _key;
};

namespace Options {
inline constexpr Option Crowd("CROWD_CHALLENGE");
inline constexpr Option NoChallenge("SKIP_RUBBER_CHALLENGE");
inline constexpr Option Cracks("RUBBER_FISSURES");
inline constexpr Option FreeGrips("FREE_GRIPS");
}  // namespace Options

}  // namespace Vadirivu::Older
