// Web requests whose answer arrives as a result, on the main thread. For progress, files and headers of the answer use
// engine::WebRequest itself.
#pragma once

#include "game/base/async_result.h"

#include <map>
#include <string>
#include <string_view>

class HttpUtility {
public:
    using Headers = std::map<std::string, std::string>;
    using Reply = AsyncResult<std::string>::Ptr; // the body; a status of 400 and above is a failure

    // `timeout` in whole seconds; 0 waits for ever.
    static Reply AsyncGet(std::string_view url, const Headers& headers = {}, int timeout = 0);
    // The text as it is. Name its kind in "Content-Type".
    static Reply AsyncPost(std::string_view url, std::string_view json, const Headers& headers = {}, int timeout = 0);
    // One field of a form.
    static Reply AsyncPostForm(std::string_view url, std::string_view bytes, std::string_view fieldName,
                               const Headers& headers = {}, int timeout = 0);
    // One file of a form, in the field "file".
    static Reply AsyncPostFile(std::string_view url, std::string_view bytes, std::string_view fileName,
                               std::string_view contentType, const Headers& headers = {}, int timeout = 0);
};
