#pragma once

#include "base/files.h"
#include "protocol/wire/formatter.h"

namespace Quor::LocalServer {

/// Throws `FileError`, for bad JSON too, so that the message names the file.
template <class T>
T ReadJsonFile(const std::string& path) {
    try {
        return Json::Deserialize<T>(Files::ReadText(path));
    } catch (const Json::ParseError& error) {
        throw FileError(path + ": " + error.what());
    }
}

} // namespace Quor::LocalServer
