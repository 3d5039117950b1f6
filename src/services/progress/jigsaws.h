#pragma once

#include "engine/ui/sprite.h"
#include "framework/module.h"
#include "services/progress/shop_items.h"

// The album: pictures that are found part by part, on boards and for films. A full one pays gems.
//
//   auto& album = JigsawCollectionData::I();
//   album.Refresh();                                            // a level begins
//   if (auto* part = album.UnlockNextPart()) Show(*part);       // a piece was found on the board
//   album.RevertLastUnlockedPart();                             // that was undone
//
// All is saved at once.

namespace Vadirivu::VodavaVozazu::UI {

NAMED_ENUM(JigsawTitle, Ocean = 1, GirlWithBlackHair, GirlWithBrightHair, RollerCoaster, Picnic, Cosmos,
           Racing)

NAMED_ENUM(JigsawRewardState, Locked, ReadyToClaim, Claimed)

struct JigsawItemData {
  int partId = 0;  // the same in the screens
  Engine::Sprite jigImage;
  FIELDS(partId, jigImage)
};

struct JigsawPictureData {
  JigsawTitle jigsawTitle{};
  std::vector<JigsawItemData> jigsawParts;
  Engine::Sprite jigsawPattern, fullPicture;
  std::string jigNameCode;  // the key of its name
  int reward = 300;         // gems
  FIELDS(jigsawTitle, jigsawParts, jigsawPattern, fullPicture, jigNameCode, reward)
};

struct JigsawState {
  JigsawTitle Title{};
  int ID = 0;
  Tornquil::Shop::ShopItemState State{};  // locked or unlocked
  bool IsUnlocked() const { return State == Tornquil::Shop::ShopItemState::Unlocked; }
};

class JigsawCollectionData {
 public:
  static JigsawCollectionData& I();

  std::vector<JigsawPictureData> jigsaws;
  FIELDS(jigsaws)

  /// Reads the saved state. The first use does this by itself; call it again after another save was loaded.
  void Init();
  /// Before a level: what was found last can't be undone any more, and each picture gives another part for a film.
  void Refresh();
  void ForgetFoundPart();

  // The part that was unlocked, or nothing when there is none left.
  const JigsawState* UnlockNextPart();
  const JigsawState* UnlockPartByRewarded(JigsawTitle title);
  static inline Signal<> PartUnlocked;
  /// Of those that were found, and not twice: parts for films stay. False when there is none.
  bool RevertLastUnlockedPart();

  bool HasLockedParts() const;
  const JigsawPictureData& GetPictureData(JigsawTitle title) const;
  std::vector<JigsawState> GetPartsState(JigsawTitle title) const;
  JigsawRewardState GetRewardState(JigsawTitle title) const;
  /// The next save keeps it, so pay right after it.
  void MarkAsClaimed(JigsawTitle title);

  /// Also after a refresh.
  const JigsawItemData* GetUnlockedPart() const { return _lastUnlockedPart; }
  const JigsawState* GetUnlockedPartData() const { return _lastUnlockedPartData; }
  /// It got a part for a film since the last refresh.
  bool IsUnlockedPartRecently(JigsawTitle title) const;

 private:
  JigsawState* Find(const std::string& key);
  const JigsawState* Unlock(JigsawState* part);
  bool IsJigsawUnlocked(JigsawTitle title) const;
  void WriteRewardState(JigsawTitle title, JigsawRewardState state);

  std::vector<JigsawState> _states;  // picture by picture
  std::vector<JigsawTitle> _unlockedByRewarded;
  std::map<JigsawTitle, JigsawRewardState> _rewardStates;
  const JigsawItemData* _lastUnlockedPart = nullptr;
  const JigsawState* _lastUnlockedPartData = nullptr;
};

}  // namespace Vadirivu::VodavaVozazu::UI
