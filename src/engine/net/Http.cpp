#include "engine/net/Http.h"
#include "engine/net/Certificates.h"
#include <curl/curl.h>
#include <mutex>
#include <openssl/ssl.h>
#include <thread>

namespace {

constexpr size_t kLargestReply = 16 << 20;  // bytes
constexpr long kMostRedirects = 8;

// One request. The worker thread has it from the asking until it has ended; `reply` and `ending` are the main thread's.
struct Transfer {
    std::string url, form, trustedFile;
    bool post;
    double timeout;                    // seconds; 0 = none
    HttpReply received;                // moved to `reply` by Http::frame

    std::shared_ptr<HttpReply> reply = std::make_shared<HttpReply>();
    Pending ending = Pending::open();
};
using Transfers = std::vector<std::unique_ptr<Transfer>>;

std::string encoded(const std::vector<std::pair<std::string, std::string>>& form) {
    std::string text;
    const auto add = [&](std::string_view part) {
        for (const unsigned char c : part) {
            if (c < 128 && (std::isalnum(c) || std::string_view("-._~").find(char(c)) != std::string_view::npos)) text += char(c);
            else text += {'%', "0123456789ABCDEF"[c >> 4], "0123456789ABCDEF"[c & 15]};
        }
    };
    for (const auto& [name, value] : form) {
        if (!text.empty()) text += '&';
        add(name);
        text += '=';
        add(value);
    }
    return text;
}

size_t receive(const char* bytes, size_t /*always 1*/, size_t count, void* transfer) {
    std::string& body = static_cast<Transfer*>(transfer)->received.body;
    if (body.size() + count > kLargestReply) return 0;  // ends the transfer
    body.append(bytes, count);
    return count;
}

CURLcode trustMore(CURL*, void* context, void* file) {
    const bool read = SSL_CTX_load_verify_locations(static_cast<SSL_CTX*>(context), static_cast<const char*>(file), nullptr);
    return read ? CURLE_OK : CURLE_SSL_CACERT_BADFILE;
}

CURL* prepared(Transfer& transfer) {
    CURL* curl = curl_easy_init();
    if (!curl) return nullptr;
    const auto set = [&](CURLoption option, auto value) { curl_easy_setopt(curl, option, value); };
    set(CURLOPT_URL, transfer.url.c_str());
    set(CURLOPT_PROXY, "");  // nor one that the environment names: it can't reach this machine's server, and would hear account and saves
    if (transfer.post) {
        set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(transfer.form.size()));
        set(CURLOPT_POSTFIELDS, transfer.form.c_str());
        static curl_slist noPause{const_cast<char*>("Expect:"), nullptr};  // else large forms wait for a go-ahead
        set(CURLOPT_HTTPHEADER, &noPause);
        // Each form has a connection to itself: when a used one closes without an answer, curl would send the form again.
        set(CURLOPT_FRESH_CONNECT, 1L);
        set(CURLOPT_FORBID_REUSE, 1L);
    }
    set(CURLOPT_TIMEOUT_MS, long(std::ceil(transfer.timeout * 1000)));
    set(CURLOPT_WRITEFUNCTION, receive);
    set(CURLOPT_WRITEDATA, &transfer);
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, kMostRedirects);
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_REDIR_PROTOCOLS_STR, transfer.url.starts_with("http:") ? "http,https" : "https");  // never back into the clear
    if (!transfer.trustedFile.empty()) {
        set(CURLOPT_SSL_CTX_FUNCTION, trustMore);
        set(CURLOPT_SSL_CTX_DATA, transfer.trustedFile.c_str());
    }
    set(CURLOPT_NOSIGNAL, 1L);    // signals and threads don't go together
    set(CURLOPT_QUICK_EXIT, 1L);  // a host name that is still being looked up does not delay the program's end
    return curl;
}

// The error texts are curl's fixed ones: they never carry an address or a body.
void conclude(Transfer& transfer, CURLcode code, long status) {
    HttpReply& reply = transfer.received;
    if (code != CURLE_OK) {
        reply.body.clear();  // a part of an answer is none
        reply.error = code == CURLE_WRITE_ERROR ? "the reply is too large" : curl_easy_strerror(code);
        return;
    }
    reply.status = int(status);
    reply.ok = status >= 200 && status < 300;
    if (!reply.ok) reply.error = "HTTP status " + std::to_string(status);
}

// Runs all transfers on one thread.
class Worker {
public:
    Worker() : multi(curl_multi_init()), thread([this] { work(); }) {}
    ~Worker() {
        {
            const std::lock_guard held(lock);
            stopping = true;
        }
        curl_multi_wakeup(multi);
        thread.join();
        for (auto& [curl, transfer] : running) {
            curl_multi_remove_handle(multi, curl);
            curl_easy_cleanup(curl);
            asked.push_back(std::move(transfer));
        }
        curl_multi_cleanup(multi);
        for (const Transfers* unanswered : {&asked, &ended})
            for (const auto& transfer : *unanswered) {
                transfer->reply->error = "closed";
                transfer->ending.cut();
            }
    }
    void add(std::unique_ptr<Transfer> transfer) {
        {
            const std::lock_guard held(lock);
            asked.push_back(std::move(transfer));
        }
        ++open;
        curl_multi_wakeup(multi);
    }
    Transfers takeEnded() {
        const std::lock_guard held(lock);
        open -= int(ended.size());
        return std::exchange(ended, {});
    }
    int open = 0;  // asked, and not yet taken by takeEnded(); the main thread's

private:
    void work() {
        for (;;) {
            {
                const std::lock_guard held(lock);
                if (stopping) return;
                for (auto& transfer : std::exchange(asked, {})) begin(std::move(transfer));
            }
            int stillRunning = 0, left = 0;  // curl wants to tell them; nobody needs them
            curl_multi_perform(multi, &stillRunning);
            while (const CURLMsg* message = curl_multi_info_read(multi, &left))
                if (message->msg == CURLMSG_DONE) end(message->easy_handle, message->data.result);
            curl_multi_poll(multi, nullptr, 0, 60000, nullptr);  // ends early with news, or by curl_multi_wakeup()
        }
    }
    void begin(std::unique_ptr<Transfer> transfer) {  // called with the lock held
        CURL* curl = prepared(*transfer);
        if (!curl) {
            conclude(*transfer, CURLE_OUT_OF_MEMORY, 0);
            ended.push_back(std::move(transfer));
            return;
        }
        curl_multi_add_handle(multi, curl);
        running.emplace_back(curl, std::move(transfer));
    }
    void end(CURL* curl, CURLcode code) {
        const auto at = std::find_if(running.begin(), running.end(), [&](const auto& entry) { return entry.first == curl; });
        long status = 0;
        curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
        conclude(*at->second, code, status);
        curl_multi_remove_handle(multi, curl);
        curl_easy_cleanup(curl);
        const std::lock_guard held(lock);
        ended.push_back(std::move(at->second));
        running.erase(at);
    }

    CURLM* multi;
    std::vector<std::pair<CURL*, std::unique_ptr<Transfer>>> running;  // only the worker thread's
    std::mutex lock;                                                   // guards the three below
    Transfers asked, ended;
    bool stopping = false;
    std::thread thread;
};

std::unique_ptr<Worker> worker;

// A task ends when its owner is switched off: then the action is never called.
Task answer(Component&, HttpRequest request, std::function<void(const HttpReply&)> action) {
    const HttpReply reply = co_await Http::ask(std::move(request));
    action(reply);
}

}  // namespace

void Http::send(Component& owner, HttpRequest request, std::function<void(const HttpReply&)> action) {
    answer(owner, std::move(request), std::move(action));
}

Http::Asked Http::ask(HttpRequest request) {
    static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    (void)ready;
    auto transfer = std::make_unique<Transfer>();
    transfer->url = std::move(request.url);
    transfer->form = encoded(request.form);
    transfer->post = request.post;
    transfer->timeout = request.timeout;
    transfer->trustedFile = Certificates::trustedFile();

    Asked asked{transfer->reply, operator co_await(transfer->ending)};
    if (!worker) worker = std::make_unique<Worker>();
    worker->add(std::move(transfer));
    return asked;
}

void Http::frame() {
    if (!worker) return;
    for (const auto& transfer : worker->takeEnded()) {
        *transfer->reply = std::move(transfer->received);
        transfer->ending.finish();
    }
}

int Http::open() { return worker ? worker->open : 0; }

void Http::close() { worker.reset(); }
