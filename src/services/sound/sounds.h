#pragma once

#include "framework/module.h"

// All sounds of the game are played by their kind:
//
//   Sound::PlaySound(SoundType::RubberRemove);

namespace Vadirivu::ToolKit::Runtime::Sounds {

NAMED_ENUM(SoundType, RubberRemove, PinDestroy, RubberPull, RubberCollision, LockerOn, LockerOff, StickerWin,
           RedadeRubber, RedadeWin, ChestOpen, Congrats, RubberCollideBlackHole, RubberCollideColorZone,
           RubberCollideGatePositive, RubberCollideGateNegative, RubberCollideGem, ShopOpenTab, ShopUnlock,
           ShopSlot, GetGems, StackJump, SystemClickButton, RedadeShow, RedadeBuyRubbers, LevelCompleteRise,
           LevelCompleteRiseFull, LevelMenuNewLevel, LevelStartClick, RedadeGetClick, RankUp,
           ClickNextItemRubberChallenge, ClickPrevItemRubberChallenge, ShowRubberChallengeItemSlide,
           ShowRubberChallengeItem, RubberCollideCollectable, UiGemCollect, FortuneWheelOnSlot,
           BackgroundMusic, ZipOpen, IdlerStackingItem, IdlerPlaceItem, IdlerThrowHammers, IdlerThrowDollars,
           IdlerBoxSpawn, IdlerCustomerPayOnCashRegister, IdlerDollarsCollect, IdlerThrowItemIntoTrashBin,
           IdlerUnlockBuilding, IdlerUnlockRubberSpawner, IdlerBonusItemPopupShow, IdlerBonusItemButtonClick,
           IdlerBonusItemCollect, IdlerBonusItemBonusExpired, Pop)

class AudioSwitcher;

/// The sounds that the game has. As a component it brings those below it; a mode that comes with its own,
/// registers them while it is loaded.
class Sound final : public Engine::Component {
 public:
  // What is switched off. Music only depends on its own switch.
  static inline bool Mute = false, SystemMute = true, MusicMute = false;

  /// All but music. Off silences also what is heard just then.
  static void SwitchOn(bool isOn);

  /// 2 is an octave up.
  static void PlaySound(SoundType kind, float pitch = 1);
  /// Also while all is silent.
  static void StopSound(SoundType kind);
  static void SetSoundVolume(SoundType kind, float volume);
  static float GetSoundVolume(SoundType kind);  // 0 while all is silent

  /// Starts a loop unheard, for a caller that fades it in.
  static void PlaySoundAndTurnOffVolume(SoundType kind);
  static void StopSoundAndTurnOffVolume(SoundType kind);

  static void PlayMusic(SoundType kind, float pitch = 1);
  static void PauseMusic(SoundType kind);

  /// Chooses among the versions of a sound.
  static void Switch(SoundType kind, int version);
  static int GetVersion(SoundType kind);
  /// Adds sounds until the token is cancelled.
  static void RegisterSwitchers(const std::vector<Ref<AudioSwitcher>>& sounds,
                                const CancellationToken& until);

  std::vector<Ref<AudioSwitcher>> sounds;
  void VisitFields(Engine::FieldVisitor& visitor);

 protected:
  void OnCreate() override;

 private:
  Task<> Prepare();
};

}  // namespace Vadirivu::ToolKit::Runtime::Sounds

namespace Vadirivu {
using ToolKit::Runtime::Sounds::Sound, ToolKit::Runtime::Sounds::SoundType;
}
