/*
 * Translates the numbers by which the game counts levels, challenges, environments and events into
 * gameplay IDs, environment IDs and colours, with answers drawn from remote values and settings
 * assets. One module starts the four others, which then work apart from each other. The level part
 * has a common base that divides the run of levels into settings of given lengths; its two
 * variants differ in where a gameplay ID comes from, a remote sequence or a built-in one. Numbers
 * out of range lead to a tutorial level, to 0 or to a fallback.
 */
#include "services/progress/converter.h"

#include "puzzle/level/level_store.h"
#include "services/progress/game_data.h"
#include "services/remote/remote_config.h"

namespace Vadirivu::VodavaVozazu::Game::Converter {

using Tornquil::RemoteConfig::LevelSettingsConfig, Tornquil::RemoteConfig::RemoteConfig,
    Tornquil::RemoteConfig::RemoteSequencesConfig;

namespace Default {

/// Starts its parts.
class Processor final : public ModuleProcessorBase<IProcessor> {
  FIELDS(level, challenge, environment, specialEvent)

  void OnInit() override {
    level->Init();
    challenge->Init();
    environment->Init();
    specialEvent->Init();
  }
};

static const NamedComponent<Processor> converter("Puzzle.Converter");

}  // namespace Default

namespace Level {

struct EnvironmentNameToID {
  std::string Name;
  int ID = 0;
  FIELDS(Name, ID)
};

struct SettingsBase {
  std::vector<EnvironmentNameToID> envConverters;
  int gemEnvId = 0, neonEnvId = 0;

  // The first entry of that name counts. An unknown name gives 0 and no failure.
  int ToEnvironmentID(const std::string& name) const {
    for (auto& environment : envConverters)
      if (environment.Name == name) return environment.ID;
    return 0;
  }
};

/// Finds the setting of a level. The lengths of the settings come from afar, and the last one repeats for
/// ever.
class ProcessorBase : public ModuleProcessorBase<IProcessor> {
 public:
  std::optional<LevelFlags> ToFlags(int level) const final {
    return LevelSettings::Load().GetFlags(this->ToGameplayID(level));
  }
  /// The environment of its setting, unless something in the level needs one of its own.
  int ToEnvironmentID(int level) const final {
    // Takes the flags that GameData holds, not those of `level`, so the answer fits only while the
    // two belong together. Neon goes before gem if both are set.
    if (Has(GameData::LevelFlags, LevelFlags::NeonRubbers)) return Settings().neonEnvId;
    if (Has(GameData::LevelFlags, LevelFlags::Gem)) return Settings().gemEnvId;
    return ToSettingEnvironmentID(level);
  }
  int ToSettingLength(int level) const final { return Find(level).length; }
  // Counts from 0, at the first level of the setting.
  int ToSettingAbsoluteProgress(int level) const final { return level - Find(level).firstLevel; }
  int ToSettingEnvironmentID(int level) const final { return EnvironmentOf(Find(level).index); }
  // The index may run past the list of names, as EnvironmentOf wraps it.
  int ToNextSettingEnvironmentID(int level) const final { return EnvironmentOf(Find(level).index + 1); }

 protected:
  virtual const SettingsBase& Settings() const = 0;

 private:
  // Only warns: levels with such a name still get an environment, that with the ID 0.
  void OnInit() final {
    for (auto& name : *RemoteConfig::GetConfig<LevelSettingsConfig>().Settings)
      if (std::ranges::find(Settings().envConverters, name, &EnvironmentNameToID::Name) ==
          Settings().envConverters.end())
        Engine::LogWarning("the remote value \"settings\" has an unknown name: \"{}\"", name);
  }

  struct Setting {
    int index = 0, firstLevel = 1, length = 1;
  };
  // Walks through the lengths to the setting that holds the level, then adds the repeats of the
  // last one. With lengths 5 and 10, level 27 stops at index 1, which begins at level 6; (27 - 6)
  // / 10 = 2 repeats lead to index 3, from level 26 on. Without any lengths each level is a
  // setting of its own, and a level below 1 falls into the first.
  Setting Find(int level) const {
    auto& lengths = *RemoteConfig::GetConfig<LevelSettingsConfig>().SettingsIntervals;
    Setting setting;
    for (int length : lengths) {
      // A length of 0 or less would keep the walk from advancing and divide by 0 below.
      setting.length = std::max(1, length);
      if (level < setting.firstLevel + setting.length || setting.index + 1 >= std::ssize(lengths)) break;
      ++setting.index;
      setting.firstLevel += setting.length;
    }
    int repeats = std::max(0, level - setting.firstLevel) / setting.length;
    return {setting.index + repeats, setting.firstLevel + repeats * setting.length, setting.length};
  }
  int EnvironmentOf(int setting) const {
    // The names repeat in turn, apart from the lengths: with two names, setting 3 takes the
    // second.
    auto& names = *RemoteConfig::GetConfig<LevelSettingsConfig>().Settings;
    return names.empty() ? 0 : Settings().ToEnvironmentID(names[setting % names.size()]);
  }
};

/// The server names the levels.
namespace Default {

struct Settings : SettingsBase {
  std::string tutorialLevel = TutorialLevel;
  FIELDS(tutorialLevel, envConverters, gemEnvId, neonEnvId)
};

class Processor final : public ProcessorBase {
 public:
  int ToGameplayID(int level) const override {
    // Levels count from 1 and the sequence repeats: of 10 levels, level 11 is the first again.
    // Below 1, or without a sequence, the tutorial level steps in.
    auto& levels = RemoteConfig::GetConfig<RemoteSequencesConfig>().LevelSequence;
    return VodavaVozazu::ToGameplayID(level < 1 || levels.empty() ? settings->tutorialLevel
                                                                  : levels[(level - 1) % levels.size()].Name);
  }

 private:
  const SettingsBase& Settings() const override { return *settings; }
  Asset<Default::Settings> settings;
  FIELDS(settings)
};

static const NamedComponent<Processor> converter("Puzzle.Converter.Level");

}  // namespace Default

/// The built-in levels.
namespace Internal {

struct Settings : SettingsBase {
  int tutorialGameplayId = 0;
  LevelSequenceSettings sequenceSettings;
  FIELDS(tutorialGameplayId, envConverters, sequenceSettings, gemEnvId, neonEnvId)
};

class Processor final : public ProcessorBase {
 public:
  int ToGameplayID(int level) const override {
    return level < 1 ? settings->tutorialGameplayId : settings->sequenceSettings.ToGameplayID(level);
  }

 private:
  const SettingsBase& Settings() const override { return *settings; }
  Asset<Internal::Settings> settings;
  FIELDS(settings)
};

static const NamedComponent<Processor> converter("Puzzle.Converter.Level.Internal");

}  // namespace Internal

}  // namespace Level

namespace Challenge::Default {

struct Settings {
  int challengeEnvId = 0;
  FIELDS(challengeEnvId)
};

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  // `number` counts from 1 but `challengeId` from 0. What lies outside gives 0.
  int ToGameplayID(int challengeId, int number) const override {
    auto levels = LevelsOf(challengeId);
    return number < 1 || number > std::ssize(levels) ? 0 : VodavaVozazu::ToGameplayID(levels[number - 1]);
  }
  int ToEnvironmentID(int, int) const override { return settings->challengeEnvId; }
  int ToCount(int challengeId) const override { return static_cast<int>(LevelsOf(challengeId).size()); }

 private:
  // A view into the config and no copy, so it must not outlive the list there. An unknown
  // challenge gives an empty one, which makes its count 0 and each number out of range.
  static std::span<const std::string> LevelsOf(int challengeId) {
    auto& challenges = RemoteConfig::GetConfig<RemoteSequencesConfig>().ChallengeSequence;
    if (challengeId < 0 || challengeId >= std::ssize(challenges)) return {};
    return challenges[challengeId].Levels;
  }
  Asset<Settings> settings;
  FIELDS(settings)
};

static const NamedComponent<Processor> converter("Puzzle.Converter.Challenge");

}  // namespace Challenge::Default

namespace Environment::Default {

struct ColorToID {
  Engine::Color Color;
  int ID = 0;
  FIELDS(Color, ID)
};

struct Settings {
  std::vector<ColorToID> envConverters;
  Color fallbackVignetteColor{0, 0, 0, 0};
  FIELDS(envConverters, fallbackVignetteColor)
};

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  // The first entry with that ID wins.
  Color ToVignetteColor(int environmentId) const override {
    for (auto& environment : settings->envConverters)
      if (environment.ID == environmentId) return environment.Color;
    return settings->fallbackVignetteColor;
  }

 private:
  Asset<Settings> settings;
  FIELDS(settings)
};

static const NamedComponent<Processor> converter("Puzzle.Converter.Environment");

}  // namespace Environment::Default

namespace SpecialEvent::Default {

struct Settings {
  std::vector<std::string> levels;
  FIELDS(levels)
};

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  int ToGameplayID(int eventId) const override {
    // Events count from 0, unlike levels. For an unknown event 0 comes back.
    if (eventId < 0 || eventId >= std::ssize(settings->levels)) return 0;
    return VodavaVozazu::ToGameplayID(settings->levels[eventId]);
  }

 private:
  Asset<Settings> settings;
  FIELDS(settings)
};

static const NamedComponent<Processor> converter("Puzzle.Converter.SpecialEvent");

}  // namespace SpecialEvent::Default

}  // namespace Vadirivu::VodavaVozazu::Game::Converter
