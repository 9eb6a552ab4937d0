/*
 * Runs the remote asset code against a small HTTP server in the same process, from fetching a
 * catalogue to reading an asset out of a downloaded bundle. The fixture points RemoteAssetUtility
 * at that server and the data folder at a temporary one, and serves a hash, a catalogue and a
 * bundle that agree with one another. Tests then change what is announced, served or stored,
 * usually call Boot to go through startup again, and check the result, the requests that arrived
 * and the files on disk. A new catalogue is taken only if the announced and the served hash change
 * with it.
 */
#include "app/assets/disposable_asset.h"
#include "base/crypto.h"
#include "base/files.h"
#include "base/text.h"
#include "engine/assets/content.h"
#include "engine/render/pictures/sprite.h"
#include "engine/scene/node.h"
#include "framework/assets/asset_bundle.h"
#include "framework/assets/remote_asset_utility.h"
#include "network/api.h"
#include "tests/support/engine_test.h"
#include "tests/support/wrong_bytes.h"

#include <arpa/inet.h>
#include <ctime>
#include <fmt/format.h>
#include <map>
#include <mutex>
#include <thread>
#include <unistd.h>

namespace Quor::Kestrel {
namespace {

using Network::Api;
using Assets = RemoteAssetUtility;

// Holds two assets back to back: "first" is bytes 0 to 4 and "second" bytes 5 to 10, as the
// offsets in Catalog say.
const std::string Bundle = "firstsecond";

/// Serves one file per ending, and can hang up half-way through one.
class AssetHost {
public:
    // Binds to port 0, so the system picks a free port, which getsockname then reads back for the
    // Url. The thread starts last, when the socket already listens, and answers one client at a
    // time until accept fails.
    AssetHost() {
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        EXPECT_EQ(bind(_socket, reinterpret_cast<sockaddr*>(&address), size), 0);
        listen(_socket, SOMAXCONN);
        getsockname(_socket, reinterpret_cast<sockaddr*>(&address), &size);
        Url = fmt::format("http://127.0.0.1:{}", ntohs(address.sin_port));
        _thread = std::thread([this] {
            for (int client = 0; (client = accept(_socket, nullptr, nullptr)) >= 0; close(client)) {
                Answer(client);
            }
        });
    }

    ~AssetHost() {
        // Shutting the socket down makes the blocked accept fail and so ends the thread's loop.
        // The descriptor is closed only after the join, as the thread uses it until then.
        shutdown(_socket, SHUT_RDWR);
        _thread.join();
        close(_socket);
    }

    void Serve(const std::string& ending, std::string body, bool isCut = false) {
        const std::lock_guard lock(_lock);
        // The length is that of the whole body even when the reply is cut. For the 11 bytes of
        // Bundle, a cut reply promises 11, sends 5 and hangs up, which lets the client notice the
        // loss.
        const std::string head = fmt::format("HTTP/1.0 200 OK\r\nContent-Length: {}\r\n\r\n", body.size());
        _replies[ending] = head + body.substr(0, isCut ? body.size() / 2 : body.size());
    }

    // Empties the list as it returns it, so each call yields just the requests since the one
    // before.
    std::vector<std::string> TakeRequests() {
        const std::lock_guard lock(_lock);
        return std::exchange(_requests, {});
    }

    std::string Url;

private:
    // Takes the path from the first slash up to the next space and picks the reply by what follows
    // the last dot, so "/a/b.hash" gets the ".hash" reply. An ending that was never served gets an
    // empty reply, then the connection closes.
    void Answer(int client) {
        std::string request(4096, '\0');
        recv(client, request.data(), request.size(), 0);
        const auto start = request.find('/');
        const std::string path = request.substr(start, request.find(' ', start) - start);

        const std::lock_guard lock(_lock);
        _requests.push_back(path);
        const std::string& reply = _replies[path.substr(path.rfind('.'))];
        // Without MSG_NOSIGNAL, a client that has already hung up would end the whole test process
        // with SIGPIPE. The lock is still held, so Serve cannot replace the reply while it is
        // being sent.
        send(client, reply.data(), reply.size(), MSG_NOSIGNAL);
    }

    int _socket = socket(AF_INET, SOCK_STREAM, 0);
    std::thread _thread;
    std::mutex _lock;
    std::map<std::string, std::string> _replies;
    std::vector<std::string> _requests;
};

// With the default sizes the second asset ends at 5 + 6 = 11, exactly the size of the bundle. The
// hash is the full SHA-256 of the bundle's bytes.
std::string Catalog(std::string_view bundleName = "late", int secondSize = 6) {
    return fmt::format(R"({{"bundles": [{{"name": "{}", "hash": "{}", "size": 11, "assets": [
        {{"path": "scenarios/one.txt", "labels": ["default"], "offset": 0, "size": 5}},
        {{"path": "scenarios/two.txt", "labels": ["default"], "offset": 5, "size": {}}}]}}]}})",
                       bundleName, Crypto::Sha256Hex(Bundle), secondSize);
}

// Catalogues go by the first 32 of the 64 hex digits, unlike bundles, which carry all of them.
std::string HashOf(std::string_view catalog) {
    return Crypto::Sha256Hex(catalog).substr(0, 32);
}

class RemoteAssetsTest : public EngineTest {
protected:
    RemoteAssetsTest() {
        SetDataFolder(_folder.Path());
        Assets::RuntimeUrl = Host.Url;
        Api::ClientVersion = "1.4.0";
        Api::AssetBundleVersion = 12;
        Api::ServerAssetBundleVersionHash = Hash;
        Api::ClientAssetBundleVersionHash = "";
        Host.Serve(".hash", Hash);
        Host.Serve(".json", Catalog());
        Host.Serve(".bundle", Bundle);
    }

    // Drives the loop for at most ten frames and then asks for the result, whether or not the task
    // is done.
    template <class T>
    static T Await(Task<T> task) {
        for (int frame = 0; frame < 10 && !task.IsDone(); ++frame) {
            Loop::RunFrames();
        }
        return task.Result();
    }

    static void Boot() {
        Await(Assets::Reinitialize());
        Await(Assets::LoadCatalogAsync());
    }

    /// Has the server announce one bundle, whose files all hold the text.
    void ServeFiles(const std::vector<std::string>& paths, const std::string& text, std::string_view label = "") {
        std::vector<std::string> assets;
        for (const std::string& path : paths) {
            // All assets cover the same bytes from offset 0, so even thousands of them need a
            // bundle no longer than the text.
            assets.push_back(fmt::format(R"({{"path": "{}", "labels": ["default", "{}"], "offset": 0, "size": {}}})",
                                         path, label, text.size()));
        }
        const std::string catalog =
            fmt::format(R"({{"bundles": [{{"name": "late", "hash": "{}", "size": {}, "assets": [{}]}}]}})",
                        Crypto::Sha256Hex(text), text.size(), Join(assets, ","));
        // The announced hash, the served hash and the catalogue have to change together; otherwise
        // the next Boot would not accept the new catalogue.
        Api::ServerAssetBundleVersionHash = HashOf(catalog);
        Host.Serve(".hash", HashOf(catalog));
        Host.Serve(".json", catalog);
        Host.Serve(".bundle", text);
    }

    static std::int64_t MissingBytes() { return Assets::CalculateDownloadSize(Assets::RemoteAssetKeys); }

    AssetHost Host;
    const std::string Hash = HashOf(Catalog());

private:
    TemporaryFolder _folder;
};

TEST_F(RemoteAssetsTest, TheCatalogueIsFetchedOncePerHash) {
    Boot();
    Boot();
    EXPECT_EQ(Api::ClientAssetBundleVersionHash, Hash);
    const std::string address = "/AssetBundles/Android/catalog_1.4.0_12_" + Hash;
    // Two boots cause just one pair of requests: the second finds the catalogue of the announced
    // hash on disk.
    EXPECT_EQ(Host.TakeRequests(), (std::vector{address + ".hash", address + ".json"}));

    const std::string next = Catalog("next");
    Api::ServerAssetBundleVersionHash = HashOf(next);
    // A line break after the hash must not count as a difference.
    Host.Serve(".hash", HashOf(next) + "\n");
    Host.Serve(".json", next);
    Boot();
    EXPECT_EQ(Api::ClientAssetBundleVersionHash, HashOf(next));
    EXPECT_EQ(Host.TakeRequests().size(), 2U);
    // Only the new catalogue and its hash file remain; the previous pair has been removed.
    EXPECT_EQ(Files::List(Assets::GetLocalCatalogPath()).size(), 2U);
}

TEST_F(RemoteAssetsTest, ACutOrUnsoundCatalogueLeavesNothingBehind) {
    // In turn: a reply that breaks off, one that is no JSON, a bundle name that leads out of its
    // folder, an asset that ends at 5 + 7 = 12 in a bundle of 11 bytes, and an asset path of 300
    // spaces.
    const std::pair<std::string, bool> replies[] = {
        {Catalog(), true},
        {"<html>", false},
        {Catalog("../out"), false},
        {Catalog("late", 7), false},
        {fmt::format(R"({{"assets": [{{"path": "{:300}"}}]}})", ""), false}}; // Its labels could take all memory.
    for (const auto& [body, isCut] : replies) {
        Host.Serve(".json", body, isCut);
        Await(Assets::Reinitialize());
        EXPECT_EQ(Api::ClientAssetBundleVersionHash, "");
        EXPECT_TRUE(Files::List(Assets::GetLocalCatalogPath()).empty());
    }
    // A failed attempt must not stand in the way of a later good one.
    Host.Serve(".json", Catalog());
    Boot();
    EXPECT_EQ(MissingBytes(), 11);
}

TEST_F(RemoteAssetsTest, AWrongByteInADownloadCostsAnother) {
    const auto readAsset = [] {
        Boot();
        const auto asset = Await(Assets::GetAsset<TextAsset>("Scenarios/two.txt"));
        return asset ? asset->Text : "";
    };
    EXPECT_EQ(readAsset(), "second");
    const std::vector<std::string> files = Files::List(DataFolder(), Files::Depth::Recursive);
    // The three are the catalogue, its hash file and the bundle.
    ASSERT_EQ(files.size(), 3U);
    for (const std::string& file : files) {
        const Bytes sound = Files::ReadBytes(file);
        // Spoils one place at a time. The asset must still read correctly, and the file on disk
        // must be back to its sound bytes, which shows that it was replaced and not just passed
        // over.
        for (const std::size_t place : WrongBytes::PlacesIn(sound)) {
            Files::Write(file, WrongBytes::Spoil(sound, place));
            EXPECT_EQ(readAsset(), "second") << file << " at " << place;
            EXPECT_EQ(Files::ReadBytes(file), sound) << file << " at " << place;
        }
    }
}

TEST_F(RemoteAssetsTest, OnlyTheAnnouncedHashIsTakenAndSentOn) {
    for (const std::string hash : {"", "<html>\n</html>", "another"}) {
        Assets::DeleteCatalogFile();
        Host.Serve(".hash", hash);
        EXPECT_FALSE(Await(Assets::DownloadCatalog()));

        Host.Serve(".hash", Hash);
        Boot();
        // The same wrong hash now comes from the disk instead of the server. It must not end up in
        // ClientAssetBundleVersionHash either. The folder path already ends in a separator, so the
        // name is simply appended.
        Files::Write(Assets::GetLocalCatalogPath() + Assets::GetCatalogFileName() + ".hash", hash);
        Boot();
        EXPECT_EQ(Api::ClientAssetBundleVersionHash, Hash);
    }
}

TEST_F(RemoteAssetsTest, NamesFromOutsideNeverBecomePaths) {
    Api::ServerAssetBundleVersionHash = "/../../escape";
    EXPECT_FALSE(Await(Assets::DownloadCatalog()));
    // The announced hash is part of the address and the file name, so a malformed one is refused
    // before any request is made.
    EXPECT_TRUE(Host.TakeRequests().empty());
    EXPECT_FALSE(Await(Assets::GetAsset<TextAsset>("Scenarios/../framework_settings.json")));
    EXPECT_EQ(TakeErrors().size(), 2U);
}

TEST_F(RemoteAssetsTest, ABundleIsDownloadedOnDemandAndOnce) {
    Boot();
    // Drops the requests for the catalogue, so the count further down covers the bundle alone.
    Host.TakeRequests();
    const auto awaited = Assets::GetAsset<TextAsset>("Scenarios/one.txt");
    const auto blocked = Assets::GetAssetHandle<TextAsset>("Scenarios/two.txt");
    EXPECT_EQ(blocked.Status(), LoadStatus::None);
    // Waits without the test running a frame. Both assets lie in the same bundle, and the two
    // loads share one download.
    EXPECT_EQ(blocked.WaitForCompletion()->Text, "second");
    EXPECT_EQ(Await(awaited)->Text, "first");
    EXPECT_EQ(MissingBytes(), 0);

    Boot();
    EXPECT_EQ(Await(Assets::GetAsset<TextAsset>("Scenarios/two.txt"))->Text, "second");
    // Still one request, although there was another Boot and another read: catalogue and bundle
    // both came from disk.
    EXPECT_EQ(Host.TakeRequests().size(), 1U);

    Await(Assets::RemoteAssetCacheClear());
    EXPECT_EQ(MissingBytes(), 11);
    EXPECT_FALSE(blocked.IsValid());
}

TEST_F(RemoteAssetsTest, ThePlayersOwnFilesInTheFoldersStay) {
    const auto files = [] { return Files::List(DataFolder(), Files::Depth::Recursive); };
    // The names resemble those of the cache but differ in the folder, the hash or the ending, so
    // clearing by a loose pattern would delete them.
    for (const char* file : {"bundles/garden.bundle", "bundles/late/late_2024.bundle", "catalogs/catalog_2024.json",
                             "catalogs/catalog_2025_12_28.json", "catalogs/catalog_1.4.0_12_0.json.old",
                             "catalogs/plants/catalog_1.4.0_12_0.json"}) {
        Files::Write(DataFolder() + "/" + file, "mine");
    }
    // "2024" is not accepted as a bundle hash, so late_2024.bundle cannot be a file of the cache.
    EXPECT_THROW(AssetBundle("late", "2024", 1, {}), ContentError);
    const std::vector<std::string> others = files();
    // As a kill leaves them.
    Files::Write(Assets::GetLocalCatalogPath() + "catalog_1.4.0_11_0.json.1.partial", "");
    Files::Write(DataFolder() + "/bundles/late/late_" + Crypto::Sha256Hex(Bundle) + ".bundle.1.partial", "");

    Boot();
    EXPECT_TRUE(Await(Assets::GetAsset<TextAsset>("Scenarios/one.txt")));
    // The catalogue, its hash file and the bundle make three; the fourth is one of the two partial
    // files, the other being gone by now.
    EXPECT_EQ(files().size(), others.size() + 4);
    // Gives up the asset loaded above before its bundle is deleted. After the clearing, both
    // partial files must be gone too.
    Assets::ReleaseAll();
    EXPECT_TRUE(AssetBundle::ClearCache());
    Assets::DeleteCatalogFile();
    EXPECT_EQ(files(), others);
}

TEST_F(RemoteAssetsTest, SeveralKeysCanNarrowASearchAndTheFirstThatIsKnownGivesTheSize) {
    Boot();
    const auto count = [](const std::vector<std::string>& keys, MergeMode merge) {
        return Assets::GetResourceLocations(keys, merge).size();
    };
    // The label already covers one.txt, which a union counts once. An unknown key empties an
    // intersection instead of being ignored.
    EXPECT_EQ(count({"default", "Scenarios/one.txt"}, MergeMode::Union), 2U);
    EXPECT_EQ(count({"default", "Scenarios/one.txt"}, MergeMode::Intersection), 1U);
    EXPECT_EQ(count({"unknown", "default"}, MergeMode::Intersection), 0U);

    // An unknown key ahead of a known one is passed over without an error; only a list with no
    // known key logs one and gives 0.
    EXPECT_EQ(Await(Assets::CalculateDownloadSizeAsync({"unknown", "default"}, 0)), 11);
    EXPECT_EQ(Await(Assets::CalculateDownloadSizeAsync({"unknown"}, 0)), 0);
    EXPECT_EQ(TakeErrors().size(), 1U);
}

TEST_F(RemoteAssetsTest, OnlyABundleWithTheCataloguesHashIsUsed) {
    Boot();
    for (const bool isCut : {true, false}) {
        // The first reply is too short; the second has the right length but other bytes, so only
        // the hash tells it apart.
        Host.Serve(".bundle", isCut ? Bundle : "FIRSTsecond", isCut);
        EXPECT_FALSE(Await(Assets::GetAsset<TextAsset>("Scenarios/one.txt")));
        EXPECT_EQ(TakeErrors().size(), 1U);
        EXPECT_EQ(MissingBytes(), 11);
    }
    Host.Serve(".bundle", Bundle);
    EXPECT_EQ(Await(Assets::GetAsset<TextAsset>("Scenarios/one.txt"))->Text, "first");

    Boot();
    // Spoils the stored bundle after Boot, so a check made at startup alone would miss it.
    Files::Write(Files::List(DataFolder() + "/bundles", Files::Depth::Recursive).at(0), "FIRSTsecond");
    EXPECT_EQ(Await(Assets::GetAsset<TextAsset>("Scenarios/one.txt"))->Text, "first");
}

TEST_F(RemoteAssetsTest, ABundleStandsInForNothingThatShips) {
    const std::string coin = "pictures/icons/coin.png";
    // The bundle claims paths that ship with the game, near copies of them and the label
    // "icons/coin", with content that is neither a theme nor a picture.
    ServeFiles({"ui/theme.xml", "scenarios/late.txt", coin, "pictures/" + coin, "halves/" + coin}, "foreign",
               "icons/coin");
    Boot();
    EXPECT_TRUE(Assets::GetAssetHandle<Sprite>("icons/coin").Result()) << "it waits for the bundle";
    // Brings the bundle onto the disk, so the checks below run while its entries could really be
    // used.
    EXPECT_TRUE(Await(Assets::GetAsset<TextAsset>("scenarios/late.txt")));
    EXPECT_NE(Content::Read("ui/theme.xml"), "foreign");
    EXPECT_EQ(Assets::GetResourceLocations("icons/coin").front(), ResourceLocation{coin});
    EXPECT_TRUE(Sprite::Load(coin));
}

TEST_F(RemoteAssetsTest, ARenewedTemplateReplacesTheOldOne) {
    const auto load = [this](const std::string& tag) {
        ServeFiles({"ui/comics/late.xml"}, fmt::format(R"(<Node tag="{}"/>)", tag));
        Boot();
        // The address differs from the served path in both folder and ending:
        // ComicPrefab/late.prefab stands for ui/comics/late.xml.
        return Await(Assets::GetAsset<Node>("ComicPrefab/late.prefab"))->Tag();
    };
    EXPECT_EQ(load("first"), "first");
    const int objects = Object::LiveCount();
    EXPECT_EQ(load("second"), "second");
    // An unchanged count shows that the first template was destroyed when the second took its
    // place.
    EXPECT_EQ(Object::LiveCount(), objects);
}

TEST_F(RemoteAssetsTest, ALargeCatalogueIsMeasuredInNoTime) {
    std::vector<std::string> paths;
    for (int i = 0; i < 50'000; ++i) {
        paths.push_back(fmt::format("scenarios/{}.txt", i));
    }
    ServeFiles(paths, "text");
    Boot();
    const std::clock_t start = std::clock();
    // The 50,000 assets share one bundle, whose 4 bytes count once. Comparing each asset with each
    // other one would take 2.5 billion steps and break the limit below, which is in processor
    // time.
    EXPECT_EQ(MissingBytes(), 4);
    EXPECT_LT(std::clock() - start, 5 * CLOCKS_PER_SEC);
}

TEST_F(RemoteAssetsTest, ShippedAssetsNeedNoCatalogueAndEndWithTheirOwner) {
    // No Boot comes first, so these lookups work without a catalogue. The type matters as well as
    // the path: the picture exists as a Sprite but not as a Node.
    EXPECT_TRUE(Assets::Exists<Sprite>("icons/coin.png"));
    EXPECT_FALSE(Assets::Exists<Node>("icons/coin.png"));
    const auto handle = Assets::GetAssetHandle<Sprite>("Assets/Application/AssetBundles/Images/icons/coin.png");
    EXPECT_TRUE(handle.Result());

    const Ref<Node> owner = Node::Create();
    Assets::ReleaseHandleWith(owner, handle);
    owner->Destroy();
    Loop::RunFrames();
    EXPECT_FALSE(handle.IsValid());
    // A handle whose asset was released gives an empty result rather than throwing.
    EXPECT_FALSE(handle.Result());
}

TEST_F(RemoteAssetsTest, ADisposableAssetIsGivenBackOnce) {
    int releases = 0;
    const auto fallback = Share(TextAsset{"fallback"});
    const auto asset = Await(RemoteAsset<TextAsset>::LoadOrDefault("missing", fallback, [&](auto) { ++releases; }));
    EXPECT_EQ(TakeErrors().size(), 1U);
    EXPECT_EQ(asset->Asset(), fallback);
    // The fallback goes through the release callback like a loaded asset. The second Dispose does
    // nothing, and the asset is no longer reachable afterwards.
    asset->Dispose();
    asset->Dispose();
    EXPECT_EQ(releases, 1);
    EXPECT_FALSE(asset->Asset());

    EXPECT_TRUE(Await(RemoteAsset<Sprite>::Load("icons/coin.png"))->Asset());
    EXPECT_FALSE(Await(ResourcesAsset<Node>::Load("pictures/icons/coin"))->Asset());
}

} // namespace
} // namespace Quor::Kestrel
