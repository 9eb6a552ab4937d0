/*
 * Carries out HTTP exchanges with libcurl. A request goes through the installed line, by default
 * `SendDirectly`, which builds a new `Transfer` for every hop and follows redirects itself, so
 * that each target is checked before it is asked. Within a hop, libcurl's callbacks judge the
 * connection, the headers and the body as they arrive, and stop the transfer by leaving a reason
 * in `_refusal`. The count of abort scopes is shared by all threads and ends running transfers
 * too.
 */
#include "platform/http/http.h"

#include "base/scope_guard.h"
#include "base/text.h"
#include "engine/async/background.h"
#include "platform/http/abort_scope.h"
#include "platform/http/address.h"
#include "platform/http/boundary.h"
#include "platform/http/line.h"

#include <curl/curl.h>

#include <algorithm>
#include <array>

namespace Quor::Http {
namespace {

constexpr int FirstErrorStatus = 400;
constexpr int MaxRedirects = 5;
/// Leads to something to be fetched. Every other redirect says where to send the same request.
constexpr int SeeOther = 303;
constexpr const char* Protocols = "http,https";
/// A transfer that stays below this for its idle time has stalled.
constexpr long SlowestBytesPerSecond = 256;
constexpr int AbortCheckMilliseconds = 100;

// A count and not a flag, so that scopes may overlap and end in any order.
std::atomic<int> abortScopes = 0;

// The static inside a function is set up at first use, whatever the order in which other globals
// start. No lock guards later changes, so the line must not be replaced while a request may be
// reading it.
Line& TheLine() {
    static Line line = SendDirectly;
    return line;
}

// Turns a C clean-up function into a deleter type, so that the pointer need not carry a function
// pointer along.
template <class T, void (*Free)(T*)>
struct FreeWith {
    void operator()(T* pointer) const { Free(pointer); }
};

using Handle = std::unique_ptr<CURL, FreeWith<CURL, curl_easy_cleanup>>;
using HeaderList = std::unique_ptr<curl_slist, FreeWith<curl_slist, curl_slist_free_all>>;

/// One exchange, from set-up to response.
class Transfer {
public:
    explicit Transfer(const Request& request) : _request(request) {}

    // Good for one call, as it moves the response out. `RedirectTarget` still works afterwards
    // because it asks the handle. When a header is refused nothing has been sent, so there is no
    // redirect target either.
    Response Run() {
        _response.Url = _request.Url;
        if (!SetHeaders()) {
            _response.Error = "A request header holds a line break";
            return std::move(_response);
        }
        SetConnection();
        SetMethod();
        SetReceiver();
        Finish(Perform());
        return std::move(_response);
    }

    /// Where the reply sends the client; empty when it does not.
    std::string RedirectTarget() const {
        // libcurl works this out because it has not been told to follow redirects itself. The text
        // belongs to the handle, hence the copy.
        const char* target = Info<char*>(CURLINFO_REDIRECT_URL);
        return target ? target : "";
    }

private:
    static CURL* NewHandle() {
        // A function's static is initialized once even when several threads arrive together, so
        // libcurl is started before the first handle exists.
        [[maybe_unused]] static const CURLcode started = curl_global_init(CURL_GLOBAL_DEFAULT);
        return curl_easy_init();
    }

    /// As `curl_easy_perform`, which could not be interrupted promptly.
    CURLcode Perform() {
        CURLM* const runner = curl_multi_init();
        // Runs on either way out. The handle has to leave the runner before the runner is freed.
        const ScopeGuard cleanUp([&] {
            curl_multi_remove_handle(runner, _handle.get());
            curl_multi_cleanup(runner);
        });
        curl_multi_add_handle(runner, _handle.get());
        int count = 0;
        while (abortScopes == 0 && curl_multi_perform(runner, &count) == CURLM_OK) {
            if (const CURLMsg* end = curl_multi_info_read(runner, &count)) {
                // The message lives in the runner's memory, so the result is copied out before the
                // guard frees it.
                return end->data.result;
            }
            curl_multi_poll(runner, nullptr, 0, AbortCheckMilliseconds, nullptr);
        }
        // Not even a name that is being looked up is waited for.
        Set(CURLOPT_QUICK_EXIT, 1L);
        // Also reached when the runner itself fails, not just on an abort.
        return CURLE_ABORTED_BY_CALLBACK;
    }

    // `curl_easy_setopt` is variadic and converts nothing: a numeric option must be given a `long`
    // or `curl_off_t` exactly, hence the `1L` and the casts at the calls.
    template <class T>
    void Set(CURLoption option, T value) {
        curl_easy_setopt(_handle.get(), option, value);
    }

    // Appending returns the head of the list, usually the pointer already held. Without the
    // release, `reset` would free the list it is about to keep.
    void AddHeaderLine(const std::string& line) { _headers.reset(curl_slist_append(_headers.release(), line.c_str())); }

    // A line break inside a name or value would begin another header, so the whole request fails
    // instead.
    bool SetHeaders() {
        for (const Header& header : _request.Headers) {
            const std::string line = header.Name + ": " + header.Value;
            if (line.find_first_of("\r\n") != std::string::npos) {
                return false;
            }
            AddHeaderLine(line);
        }
        // Send a large body at once, without asking first.
        AddHeaderLine("Expect:");
        Set(CURLOPT_HTTPHEADER, _headers.get());
        return true;
    }

    void SetConnection() {
        Set(CURLOPT_URL, _request.Url.c_str());
        Set(CURLOPT_PROTOCOLS_STR, Protocols);
        Set(CURLOPT_SSL_VERIFYPEER, 1L);
        Set(CURLOPT_SSL_VERIFYHOST, 2L);
        Set(CURLOPT_NOSIGNAL, 1L);
        Set(CURLOPT_TIMEOUT, static_cast<long>(_request.TimeoutSeconds));
        // Zero does not mean endless here, as it does for the whole exchange: libcurl then takes
        // its own default limit for connecting.
        Set(CURLOPT_CONNECTTIMEOUT, static_cast<long>(_request.IdleTimeoutSeconds));
        Set(CURLOPT_LOW_SPEED_LIMIT, SlowestBytesPerSecond);
        Set(CURLOPT_LOW_SPEED_TIME, static_cast<long>(_request.IdleTimeoutSeconds));
        // An empty proxy overrides those set in the environment, which could not reach this
        // machine's own loopback address.
        if (NearnessOf(HostOf(_request.Url)) == Nearness::ThisMachine) {
            Set(CURLOPT_PROXY, "");
        }
    }

    // Get is a new handle's default, and a body is ignored then. The explicit size lets a body
    // contain zero bytes. libcurl does not copy the body, so the request must stay unchanged until
    // the transfer ends.
    void SetMethod() {
        if (_request.Method == Method::Post) {
            Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(_request.Body.size()));
            Set(CURLOPT_POSTFIELDS, _request.Body.data());
        }
    }

    void SetReceiver() {
        // Without this a server may compress as it likes. If it does so all the same, the reply is unpacked.
        Set(CURLOPT_ACCEPT_ENCODING, "identity");
        // The handle now holds plain pointers to this object, which therefore must not be moved.
        Set(CURLOPT_HEADERDATA, this);
        Set(CURLOPT_HEADERFUNCTION, &OnHeader);
        Set(CURLOPT_ERRORBUFFER, _errorText.data());
        Set(CURLOPT_WRITEDATA, this);
        Set(CURLOPT_WRITEFUNCTION, &OnData);
        Set(CURLOPT_PREREQDATA, this);
        Set(CURLOPT_PREREQFUNCTION, &OnConnected);
    }

    /// Runs before anything is sent.
    static int OnConnected(void* transfer, char* ip, char*, int, int) {
        // `ip` is the address really connected to, so a host name is judged by what it led to. As
        // every hop has its own transfer, redirects are judged here too.
        auto& self = *static_cast<Transfer*>(transfer);
        if (Boundary::AllowsConnection(self._request.Url, ip)) {
            return CURL_PREREQFUNC_OK;
        }
        self._refusal = "A server may not lead to this private address";
        return CURL_PREREQFUNC_ABORT;
    }

    // Returning another number than that of the bytes offered makes libcurl fail the transfer.
    // `OnData` refuses in the same way.
    static std::size_t OnHeader(char* bytes, std::size_t size, std::size_t count, void* transfer) {
        return static_cast<Transfer*>(transfer)->ReceiveHeader({bytes, size * count}) ? size * count : 0;
    }

    /// Some kilobytes that were packed several times over would be unpacked for hours, and give nothing.
    bool ReceiveHeader(std::string_view line) {
        // The count runs over all header lines. "Content-Encoding: gzip" adds 1 and "gzip, br"
        // adds 2, which is refused. "Transfer-Encoding: chunked" adds 0, for it packs nothing, and
        // "gzip, chunked" adds 1.
        const std::string header = ToLower(line);
        if (header.starts_with("content-encoding:") || header.starts_with("transfer-encoding:")) {
            _packings += std::ranges::count(header, ',') + (Contains(header, "chunked") ? 0 : 1);
        }
        if (_packings > 1) {
            _refusal = "The reply is packed more than once";
            return false;
        }
        return true;
    }

    static std::size_t OnData(char* bytes, std::size_t size, std::size_t count, void* transfer) {
        return static_cast<Transfer*>(transfer)->Receive({bytes, size * count}) ? size * count : 0;
    }

    bool Receive(std::string_view bytes) {
        // Checked before the bytes are kept, and after unpacking, so the limit bounds the memory
        // used. A body of exactly `MaxBytes` passes. The comparison respects signs, so a negative
        // limit refuses instead of becoming huge.
        if (std::cmp_greater(_response.Body.size() + bytes.size(), _request.MaxBytes)) {
            _refusal = "The reply is too long";
            return false;
        }
        _response.Body += bytes;
        if (_request.Progress) {
            const auto announced = Info<curl_off_t>(CURLINFO_CONTENT_LENGTH_DOWNLOAD_T);
            // libcurl reports -1 for an unknown length.
            _request.Progress->ExpectedBytes = announced > 0 ? announced : 0;
            _request.Progress->ReceivedBytes = static_cast<std::int64_t>(_response.Body.size());
        }
        return true;
    }

    // `T` must be the very type that libcurl writes for `which`, as it writes through an untyped
    // pointer. If it writes nothing, the result is zero or null.
    template <class T>
    T Info(CURLINFO which) const {
        T value{};
        curl_easy_getinfo(_handle.get(), which, &value);
        return value;
    }

    // On failure the status stays zero and the partial body is dropped. A refusal comes before
    // libcurl's text, which would only say that a callback stopped the transfer. A status of 400
    // or above is an error too, but keeps its body.
    void Finish(CURLcode outcome) {
        if (outcome != CURLE_OK) {
            const char* cause = _errorText.front() != '\0' ? _errorText.data() : curl_easy_strerror(outcome);
            _response.Error = _refusal ? _refusal : cause;
            _response.Body.clear();
            return;
        }
        _response.Status = static_cast<int>(Info<long>(CURLINFO_RESPONSE_CODE));
        _response.FinalUrl = Info<char*>(CURLINFO_EFFECTIVE_URL);
        if (const char* type = Info<char*>(CURLINFO_CONTENT_TYPE)) {
            _response.ContentType = type;
        }
        if (_response.Status >= FirstErrorStatus) {
            _response.Error = "HTTP " + std::to_string(_response.Status);
        }
    }

    const Request& _request;
    Response _response;
    const char* _refusal = nullptr;
    std::ptrdiff_t _packings = 0;
    std::array<char, CURL_ERROR_SIZE> _errorText{};
    HeaderList _headers;
    // Declared last and so destroyed first, while the header list and error buffer it points to
    // still exist.
    Handle _handle{NewHandle()};
};

} // namespace

void SetLine(Line line) {
    TheLine() = std::move(line);
}

// While a scope lives, new transfers fail before their first step, and running ones at their next
// check, which a wait delays by at most 100 milliseconds.
AbortScope::AbortScope() {
    ++abortScopes;
}

AbortScope::~AbortScope() {
    --abortScopes;
}

Task<Response> Send(Request request) {
    // The lambda owns the request, so the caller's copy may go before the exchange ends.
    return RunInBackground([request = std::move(request)] { return SendBlocking(request); });
}

Task<Response> Get(std::string url) {
    return Send({.Url = std::move(url)});
}

Response SendBlocking(const Request& request) {
    return TheLine()(request);
}

/// Follows redirects to any server, but none from https to http, and with secrets none to another host.
Response SendDirectly(const Request& request) {
    Request next = request;
    for (int redirects = 0;; ++redirects) {
        Transfer transfer(next);
        Response response = transfer.Run();
        response.Url = request.Url;
        const std::string target = transfer.RedirectTarget();
        if (target.empty()) {
            return response;
        }
        // Has to come before the check below: once the headers are gone, no secret is left in
        // them, and another host is allowed. The body stays in `next`, but a Get does not send it.
        if (response.Status == SeeOther) {
            next.Method = Method::Get;
            next.Headers.clear();
            next.HoldsSecrets = false;
        }
        const bool isUnsafe = !PathOf(target) || (IsSecure(next.Url) && !IsSecure(target)) ||
                              (next.HoldsSecrets && HostOf(next.Url) != HostOf(target));
        // `redirects` counts those already followed. With a limit of 5, the sixth request is the
        // last, and a redirect in its reply is refused. The response then keeps that reply's
        // status and body beside the error.
        if (redirects == MaxRedirects || isUnsafe) {
            response.Error = "Refused a redirect that is unsafe, or one too many";
            return response;
        }
        next.Url = target;
    }
}

} // namespace Quor::Http
