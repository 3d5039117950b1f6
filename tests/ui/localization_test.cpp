#include "ui/views/localization.h"

#include <gtest/gtest.h>

#include "fixture.h"
#include "services/publisher/omb_kit.h"

namespace Vadirivu::LocalizationTest {

using Sprocklet::LocalizatorText::LocalizationComponent;

struct Localization : UiTest {
  ~Localization() override { OmbKit::Get().setLanguage(OmbKitLanguage::English); }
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
  play.TextComponent().text = "changed";
  Pass(0.5f);
  EXPECT_EQ(TextOf(play), "changed");  // the earlier loops have ended
}

TEST_F(Localization, EveryLanguageIsFoundByItsNumber) {
  EXPECT_GE(Language::All().size(), 11u);
  for (auto& language : Language::All()) {
    OmbKit::Get().setLanguage(language.number);
    EXPECT_EQ(OmbKit::Get().getLocalizedString("language"), language.name) << language.code;
  }
}

}  // namespace Vadirivu::LocalizationTest
