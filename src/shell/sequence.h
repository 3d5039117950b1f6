#pragma once

#include "shell/loops.h"

// A row of loops, described by data:
//
//   "elements": [{ "loop": "LoadEnvironment" }, { "loop": "PlayLevel" },
//                { "loop": "Hints", "blend": "Parallel" },
//                { "loop": "HideSplash", "flags": "Required" }]

namespace Vadirivu::Sprocklet::Game::Sequence {

/// When an element starts. The first never waits.
NAMED_ENUM(BlendType,  //
           AwaitLast,  // the one before has ended
           AwaitAll,   // all before have ended
           Parallel    // the one before has started
)

NAMED_FLAGS(PriorityFlags,  //
            None = 0,
            Save = 1,      // after the program was killed, the next run goes on here
            Required = 2,  // runs in any case, at the latest when the rest has ended
            Sensitive = 4)

struct Element {
  ID loop;
  BlendType blend = BlendType::AwaitLast;
  PriorityFlags flags = PriorityFlags::None;
  float patience = 0;  // seconds that this one and all before may still take when it begins; 0 is without end
  bool Has(PriorityFlags flag) const { return static_cast<int>(flags) & static_cast<int>(flag); }
  FIELDS(loop, blend, flags, patience)
};

struct Settings {
  std::vector<Element> elements;
  FIELDS(elements)
};

struct InData {
  ILoopDistributor& loops;
  Settings settings;
};

/// Runs a sequence. The first loop that fails or breaks ends all that still run.
class IProcessor : public IModuleProcessor<InData> {
 public:
  virtual bool IsActive() const { return false; }
  virtual Task<LoopResult> AsyncRun(CancellationToken) { co_return LoopResult::Failed; }
  /// Ends the run from outside; required loops still run.
  virtual Task<> AsyncFail(CancellationToken) { co_return; }

  // All sequences share one saved place, unless they have ids of their own.
  virtual void SetID(int) {}
};
IProcessor& Make(SceneObject& object, const InData& data);

}  // namespace Vadirivu::Sprocklet::Game::Sequence
