#pragma once

// A member of a description that has to name its type: `.stored = Stored{…}`. A bare `{…}` in its place,
// where members with a destructor stand beside plain ones, is destroyed twice by g++ 12 when a later member
// of the description can't be read.
template<class T>
struct Named : T {
    Named(const T& value) : T(value) {}
};
