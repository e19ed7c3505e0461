#pragma once
#include "base/Task.h"

namespace Orvane {

// What a script gets of a load that it has begun.
class ScriptLoad {
public:
    template <class T> ScriptLoad(const Task<T>& load) : mRoutine(load.routine()) {}
    bool isDone() const { return !mRoutine; }

private:
    Ref<Routine> mRoutine;
};

}
