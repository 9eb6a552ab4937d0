#pragma once

#include "base/bytes.h"

/// The encrypted file format. An empty password stands for the pass phrase of the framework settings.
namespace Quor::Kestrel::CryptoFileStream {

/// The bytes of a file that holds `payload`.
Bytes Write(ByteView payload, std::string_view password = {});

/// The payload of a file. Throws `CryptoError` when it is damaged or the password is wrong.
Bytes Read(ByteView file, std::string_view password = {});

} // namespace Quor::Kestrel::CryptoFileStream
