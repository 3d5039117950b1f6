/*
 * Checks that labels, plural forms and the text files themselves agree in all languages. The
 * current language sits in the OmbKit singleton, from which labels and lookups take it, so a test
 * first sets it and then makes a label come into view or asks the wrapper for a text. The last
 * test goes past both and compares each text file with the English one.
 */
#include "ui/views/localization.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/text/font.h"
#include "engine/ui/theme.h"
#include "fixture.h"
#include "services/publisher/omb_kit.h"
#include "services/publisher/omb_kit_wrapper.h"

namespace Vadirivu::LocalizationTest {

using Sprocklet::LocalizatorText::LocalizationComponent;

struct Localization : UiTest {
  // The singleton outlives the test, so a language left set would reach the tests that follow.
  ~Localization() override { OmbKit::Get().setLanguage(OmbKitLanguage::English); }
  // The fields are pasted as they are into the braces of the Localized component. The label begins
  // as "?", which shows whether anything has written to it.
  LocalizationComponent& Make(const std::string& fields) {
    return Clone<LocalizationComponent>(
        R"({ "components": { "Rectangle": {}, "Label": { "text": "?" }, "Localized": {)" + fields + "} } }");
  }
  static std::string TextOf(const LocalizationComponent& localized) { return localized.TextComponent().text; }
};

TEST_F(Localization, ALabelIsWrittenInThePlayersLanguageWhenItIsSeen) {
  auto& play = Make(R"("key": "play", "prefix": "<", "postfix": ">")");
  EXPECT_EQ(TextOf(play), "<Play>");
  OmbKit::Get().setLanguage(OmbKitLanguage::German);
  EXPECT_EQ(TextOf(play), "<Play>");
  play.Object().SetActive(false);
  play.Object().SetActive(true);
  EXPECT_EQ(TextOf(play), "<Spielen>");

  play.SetTextByKey("continue", "", "!");
  EXPECT_EQ(TextOf(play), "Weiter!");
  // The affixes given to SetTextByKey hold for that call, but the key stays: "continue" now stands
  // between the label's own "<" and ">".
  play.TryLocalize();
  EXPECT_EQ(TextOf(play), "<Weiter>");
  EXPECT_EQ(TextOf(Make(R"("key": "play", "isAuto": false)")), "?");
}

TEST_F(Localization, OneThatKeepsUpToDateDoesSoOnlyWhileItIsSeen) {
  auto& play = Make(R"("key": "play", "isAutoUpdate": true)");
  auto change = [&] {
    play.TextComponent().text = "changed";
    Pass(1.1f);
    return TextOf(play);
  };
  for (int i = 0; i < 3; ++i) {
    play.SetEnabled(false);
    EXPECT_EQ(change(), "changed");
    play.SetEnabled(true);
    EXPECT_EQ(change(), "Play");
  }
  // A loop left over from an earlier round would run out of step with the last one and could write
  // within this half second.
  play.TextComponent().text = "changed";
  Pass(0.5f);
  EXPECT_EQ(TextOf(play), "changed");  // the earlier loops have ended
}

TEST_F(Localization, EveryLanguageIsFoundByItsNumber) {
  EXPECT_GE(Language::All().size(), 11u);
  for (auto& language : Language::All()) {
    OmbKit::Get().setLanguage(language.number);
    // Each language has its own name under this key, so a wrong number shows up as another name.
    EXPECT_EQ(OmbKit::Get().getLocalizedString("language"), language.name) << language.code;
  }
}

TEST_F(Localization, WordsGoWithTheirNumber) {
  // The numbers are picked where the forms part: French counts 0 as singular, English does not.
  // The Cyrillic texts have three forms, one for 1 and 21, one for 3, and one for 5, 12 and 40; 12
  // shows that the last digit does not decide alone.
  struct {
    OmbKitLanguage language;
    const char* key;
    std::vector<std::pair<int, const char*>> texts;
  } cases[] = {
      {OmbKitLanguage::English,
       "quest_red",
       {{1, "Let 1 red band fly"}, {0, "Let 0 red bands fly"}, {21, "Let 21 red bands fly"}}},
      {OmbKitLanguage::French,
       "quest_gems",
       {{0, "Récolte 0 gemme"}, {1, "Récolte 1 gemme"}, {2, "Récolte 2 gemmes"}}},
      {static_cast<OmbKitLanguage>(30),
       "quest_levels",
       {{1, "Пройди 1 уровень"},
        {3, "Пройди 3 уровня"},
        {5, "Пройди 5 уровней"},
        {12, "Пройди 12 уровней"},
        {21, "Пройди 21 уровень"},
        {40, "Пройди 40 уровней"}}},
      {static_cast<OmbKitLanguage>(6), "quest_levels", {{1, "闯过1关"}}},
  };
  for (auto& [language, key, texts] : cases) {
    OmbKit::Get().setLanguage(language);
    for (auto& [number, text] : texts) EXPECT_EQ(OmbKitWrapper::GetLocalizedString(key, number), text);
  }
}

/// Whoever adds a text in a new language or with a new letter learns here what is missing.
TEST_F(Localization, AllLanguagesSayTheSameInLettersThatThereAre) {
  using Texts = Engine::ListedDictionary<std::string, std::string>;
  Texts english;
  Engine::ReadData("services/texts/en.json", english);
  Engine::Theme::Get();
  auto& font = Engine::Font::Load("fonts/Quicksand-Bold.ttf");
  // A new file in this folder is checked without a change here. ReadData takes the path without
  // "assets", the iterator needs it.
  for (auto& file : std::filesystem::directory_iterator("assets/services/texts")) {
    auto name = file.path().filename().string();
    Texts texts;
    Engine::ReadData("services/texts/" + name, texts);
    for (auto& [key, text] : english) {
      auto* translated = texts.Find(key);
      EXPECT_TRUE(translated) << name << " lacks " << key;
      if (translated)
        EXPECT_EQ(std::ranges::count(*translated, '^'), std::ranges::count(text, '^')) << name << ": " << key;
    }
    for (auto& [key, text] : texts)
      for (auto letter : Engine::FromUtf8(text))
        EXPECT_TRUE(font.For(letter).Has(letter))
            << name << ", " << key << ": no font has a letter of " << text;
    if (name == "fr.json")  // or a line could begin with the sign
      for (auto& [key, text] : texts)
        for (auto* sign : {" !", " ?", " :"})
          EXPECT_EQ(text.find(sign), text.npos) << key << " needs a no-break space: " << text;
  }
}

}  // namespace Vadirivu::LocalizationTest
