#pragma once

#include "base/bytes.h"

namespace Quor::Kestrel::EncryptUtility {

/// The cipher that turns a save key into a file name. One text always gives the same name.
std::string Encrypt(std::string_view text);
std::string Decrypt(std::string_view text);

/// 64 lower-case hexadecimal digits.
std::string CalcSha256(ByteView bytes);
std::string CalcSha256(std::string_view text);

} // namespace Quor::Kestrel::EncryptUtility
