#pragma once

#include "api/ApiOptions.h"

namespace Dravelin {

/// A text for the common notice; without one nothing is shown.
struct Notice {
    const char* text = nullptr;
    float seconds = 3;
    bool blocksTaps = false;

    void Show() const;
    /// For a text with "%1" in it.
    void Show(int number) const;
};

/// What sets one legacy call apart from the others, besides its address and its reply.
struct CallKind {
    Notice noToken;
    /// Also shown for a reply that does not parse.
    Notice noAnswer;
    EndpointId endpoint = EndpointId::Main;
    /// A service token is fetched first, and the request carries one.
    bool needsToken = true;
    /// Posts run without the loader.
    bool isPost = false;

    /// A call on the main endpoint that tells of both failures in the same words.
    static constexpr CallKind Telling(Notice notice) { return {notice, notice}; }
};

/// The failure notices that calls of several subjects share.
namespace Notices {
constexpr Notice Offline{"خطا در ارتباط اینترنتی شما! مجددا اقدام نمایید."};
constexpr Notice OfflineBlocking{"خطا در ارتباط اینترنتی! مجدد اقدام نمایید!", 3, true};
constexpr Notice ConnectionTrouble{"اشکال در ارتباط اینترنتی شما؛ مجددا اقدام نمایید!", 2};
} // namespace Notices

} // namespace Dravelin
