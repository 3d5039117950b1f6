#include "puzzle/level/gameplay.h"

namespace Vadirivu::Older {

/// A level builds its board itself. This announces when its play begins and ends.
class Loader final : public LoaderProcessorBase<VodavaVozazu::Gameplay::Loader::IProcessor> {
  void OnLoadImmediately(int) override {}
  void OnUnloadImmediately() override {}
  Task<> OnAsyncLoad(int, AsyncTokenEXT) override { co_return; }
  Task<> OnAsyncUnload(AsyncTokenEXT) override { co_return; }
};
static const NamedComponent<Loader> loader("Older.Loader");

}  // namespace Vadirivu::Older
