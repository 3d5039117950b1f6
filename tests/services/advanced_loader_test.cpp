/*
 * Checks that a loader which is given neither a preset nor a saved state makes usable ones itself.
 * The preset gets its size from SetupAsDefault, the state takes it over in SetupAsInitial, and
 * OnLoadImmediately records the 3 that arrives.
 */
#include "services/progress/advanced_loader.h"

namespace Vadirivu::AdvancedLoaderTest {

struct Preset {
  // Refused by ValidatePreset, which wants more than 0.
  int size = -1;
  void SetupAsDefault() { size = 3; }
  FIELDS(size)
};
SAVED_AS(Preset, "Test.Preset")
struct State {
  // More than the default preset allows, 9 against 3, so a state that was never set up does not
  // pass ValidateState.
  int left = 9;
  void SetupAsInitial(const Preset& preset) { left = preset.size; }
  FIELDS(left)
};
SAVED_AS(State, "Test.State")

class Loader final : public AdvancedLoaderProcessorBase<ILoaderProcessor<>, Preset, State> {
 public:
  int loaded = 0;

 private:
  bool ValidatePreset(const Preset& preset) const override { return preset.size > 0; }
  bool ValidateState(const Preset& preset, const State& state) const override {
    return state.left <= preset.size;
  }
  void OnLoadImmediately() override { loaded = state.left; }
  Task<> OnAsyncLoad(AsyncTokenEXT) override { co_return; }
  void OnUnloadImmediately() override {}
  Task<> OnAsyncUnload(AsyncTokenEXT) override { co_return; }
};

TEST(AdvancedLoader, MakesGoodWhatIsNotCorrect) {
  SharedData::Reset();
  Engine::Scene scene;
  auto& loader = scene.Root().Add<Loader>();
  loader.Init();
  loader.LoadImmediately();
  EXPECT_EQ(loader.loaded, 3);
}

}  // namespace Vadirivu::AdvancedLoaderTest
