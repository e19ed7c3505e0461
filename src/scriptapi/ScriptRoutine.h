#pragma once
#include <memory>

namespace Orvane {

class ScriptTable;

struct IEnumeratorHolder {    // hands a routine on
    std::shared_ptr<ScriptTable> routine;
};

// A routine of the scripts is a table. In each frame routine:MoveNext() does the next step, and says whether there is
// another; `Current` is nil then, or an EndOfFrame() for a step once everything is drawn.
class ScriptRoutine {
public:
    static void Start(const std::shared_ptr<ScriptTable>& routine);    // its first step is done at once
    static void Stop(const std::shared_ptr<ScriptTable>& routine);
    static void StartHeld(const IEnumeratorHolder& holder) { Start(holder.routine); }
    static void StopHeld(const IEnumeratorHolder& holder) { Stop(holder.routine); }
};

struct ScriptEndOfFrame {};

}
