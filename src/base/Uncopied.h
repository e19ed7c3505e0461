#pragma once

namespace Orvane {

// A member that a copy of its object doesn't take over, but begins anew. With its state in such members, a class needs
// no copy constructor that names all its settings.
template <class T> struct Uncopied : T {
    Uncopied() : T() {}
    explicit Uncopied(const Uncopied&) : T() {}    // explicit: `auto list = mList;` would be empty, and is an error
    using T::operator=;
};

}
