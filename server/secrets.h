#pragma once

#include <string>

// Everything here comes from the secure random source, whatever seed the game's draws have.
namespace Quor::LocalServer {

/// 128 bits in hexadecimal.
std::string NewToken();

/// A key for the request envelope, which uses sixteen characters.
std::string NewCipherKey();

/// A code that a person can read out and type: capitals and digits without look-alikes.
std::string NewCode(std::size_t length);

/// Makes a folder that is closed to other users. One that exists already is left as it is.
void MakePrivateFolder(const std::string& path);

/// The token kept in a file, which is made on first use.
std::string ReadOrCreateToken(const std::string& path);

} // namespace Quor::LocalServer
