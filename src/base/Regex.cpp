#define PCRE2_CODE_UNIT_WIDTH 8
#include "base/Regex.h"

#include <stdexcept>
#include <string>

#include <pcre2.h>

namespace Orvane {

struct Regex::Code {
    pcre2_code* pattern = nullptr;
    pcre2_match_data* match = nullptr;
    pcre2_match_context* limits = nullptr;
    ~Code() {
        pcre2_match_context_free(limits);
        pcre2_match_data_free(match);
        pcre2_code_free(pattern);
    }
};

Regex::Regex(std::string_view pattern) : mCode(std::make_unique<Code>()) {
    int error = 0;
    size_t place = 0;
    mCode->pattern = pcre2_compile(reinterpret_cast<PCRE2_SPTR>(pattern.data()), pattern.size(),
                                   PCRE2_DOTALL | PCRE2_UTF | PCRE2_MATCH_INVALID_UTF, &error, &place, nullptr);
    if (!mCode->pattern) throw std::invalid_argument("faulty expression " + std::string(pattern));
    pcre2_jit_compile(mCode->pattern, PCRE2_JIT_COMPLETE);
    mCode->match = pcre2_match_data_create_from_pattern(mCode->pattern, nullptr);
    mCode->limits = pcre2_match_context_create(nullptr);
    pcre2_set_match_limit(mCode->limits, 1'000'000);
}

Regex::~Regex() = default;

bool Regex::Find(std::string_view text, size_t from, std::span<std::string_view> groups) const {
    if (from > text.size()) return false;
    int count = pcre2_match(mCode->pattern, reinterpret_cast<PCRE2_SPTR>(text.data()), text.size(), from, 0,
                            mCode->match, mCode->limits);
    if (count <= 0) return false;
    const size_t* places = pcre2_get_ovector_pointer(mCode->match);
    for (size_t i = 0; i < groups.size(); ++i) {
        bool isIn = i < size_t(count) && places[2 * i] != PCRE2_UNSET;
        groups[i] = isIn ? text.substr(places[2 * i], places[2 * i + 1] - places[2 * i]) : std::string_view();
    }
    return true;
}

}
