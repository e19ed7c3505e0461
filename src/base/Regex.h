#pragma once
#include <memory>
#include <span>
#include <string_view>

namespace Orvane {

// A regular expression over UTF-8, compiled once; a dot also stands for a line break.
class Regex {
public:
    explicit Regex(std::string_view pattern);    // throws when the pattern is faulty
    ~Regex();

    // The first match that begins at byte `from` or later. groups[0] becomes the whole match, the others its groups,
    // empty when they took no part. False as well for a text on which the search would take too long.
    bool Find(std::string_view text, size_t from, std::span<std::string_view> groups) const;

private:
    struct Code;
    std::unique_ptr<Code> mCode;
};

}
