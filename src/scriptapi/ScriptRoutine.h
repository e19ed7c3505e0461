#pragma once
#include <memory>

namespace Orvane {

class ScriptTable;

struct IEnumeratorHolder {    // passes a routine to StartCoroutine and StopCoroutine
    std::shared_ptr<ScriptTable> routine;
};

// Runs a coroutine of the scripts, which is a table. In each frame routine:MoveNext() runs its next step and returns
// whether there is another one. `Current` is then nil, or an EndOfFrame() if the next step is to run after everything
// is drawn.
class ScriptRoutine {
public:
    static void Start(const std::shared_ptr<ScriptTable>& routine);    // runs the first step at once
    static void Stop(const std::shared_ptr<ScriptTable>& routine);
    static void StartHeld(const IEnumeratorHolder& holder) { Start(holder.routine); }
    static void StopHeld(const IEnumeratorHolder& holder) { Stop(holder.routine); }
};

struct ScriptEndOfFrame {};

}
