// Writes a template of the engine's components with values that no author would give them, as a bundle may bring it,
// and lets it live for some frames.

#include "engine/assets/templates.h"
#include "base/log.h"
#include "base/text.h"
#include "engine/assets/shared_content.h"
#include "engine/loop/loop.h"
#include "engine/render/world/renderer.h"
#include "engine/render/world/world_canvas.h"
#include "engine/scene/lookup.h"
#include "engine/ui/display_list.h"

#include <fmt/format.h>
#include <fuzzer/FuzzedDataProvider.h>

#include <map>

namespace {

using namespace Quor;

// FieldsOf dereferences what ComponentType::Find returns for these names, so each has to be a
// known component type. Kits stay in a list of their own and are not looked up that way.
const auto Components =
    Split("Dropdown|Toggle|ToggleGroup|RecyclingList|TextInput|ScrollView|ScrollBar|Slider|Button|PointerTrigger|"
          "DragTrigger|Row|Column|Grid|RectTransform|Canvas|CanvasGroup|Clip|ParticleImage|Image|Box|Text|NavAgent|"
          "NavSurface|AudioSource|SphereCollider|BoxCollider|CapsuleCollider|RigidBody|Sun|LineRenderer|TrailRenderer|"
          "Particles|CameraVolume|CameraRig|Tint|MeshRenderer|Torus|Star|SpriteRenderer|TextRenderer|BlobShadow|Camera|"
          "SkeletalAnimation|TimelinePlayer|SpringBones|Animator",
          '|');
const auto Kits = Split("Dialog|Tabs|Scroll|Gauge|Stars|IconFrame|Input|slot|param|with|Include|Node", '|');
const auto Directions =
    Split("name|position|rotation|scale|active|enabled|layer|tag|repeat|if|unless|style|slot|size|"
          "width|maxHeight|margin|anchor|anchorMin|pivot|grow|alignSelf|template|default|node|count",
          '|');
// The list is split at '|' and Compose puts each value between single quotes, so a value must
// contain neither character.
const auto Values =
    Split("0|1|-1|3|0.5|100|1e9|-1e9|1e38|1e-38|2147483647|-2147483648|true|false|fit|auto|fill|center|a|b|a/b|.|..|"
          "/fuzzed|fuzzed|$a|$i$i|@ink|#f008|0 0|-1 5|1e9 1e9|0 0 0|90 0 0|1e9 -1e9 3|1 2 3 4|0 0 0, 1 1 1, 2 0 2|"
          "ui/timelines/dialog_open.xml|icons/coin|ui/disc|<b>word</b> word",
          '|');

// The range includes both ends, hence the minus one. An empty list would wrap that bound round to
// the largest size, so callers must pass a list with entries.
const std::string& Pick(FuzzedDataProvider& choices, const std::vector<std::string>& list) {
    return list[choices.ConsumeIntegralInRange<std::size_t>(0, list.size() - 1)];
}

std::vector<std::string> FieldsOf(const std::string& component) {
    const Ref<Node> node = Node::Create();
    std::vector<std::string> names;
    for (const Field& field : node->AddComponent(*ComponentType::Find(component))->Fields()) {
        names.emplace_back(field.Name);
    }
    return names;
}

// Builds one element and, by recursion, its children. Choices that run out yield the lower bound
// of their range, so an empty input becomes a bare Dialog without attributes or children, and the
// recursion ends. The static map keeps the field names of a component for later calls and inputs.
std::string Compose(FuzzedDataProvider& choices, int depth = 0) {
    static std::map<std::string, std::vector<std::string>> fields;
    const bool isKit = choices.ConsumeIntegralInRange(0, 3) == 0;
    const std::string& tag = Pick(choices, isKit ? Kits : Components);
    if (!isKit && !fields.contains(tag)) {
        fields[tag] = FieldsOf(tag);
    }
    // A map keeps attribute names unique: a name drawn twice keeps its last value, so the element
    // stays well-formed.
    std::map<std::string, std::string> attributes;
    for (int count = choices.ConsumeIntegralInRange(0, 5); count > 0; --count) {
        // The emptiness check comes before the coin toss, which keeps Pick away from an empty
        // list.
        const bool isOwn = !isKit && !fields[tag].empty() && choices.ConsumeBool();
        attributes[Pick(choices, isOwn ? fields[tag] : Directions)] = Pick(choices, Values);
    }
    std::string text = "<" + tag;
    for (const auto& [name, value] : attributes) {
        // A raw '<' is not allowed in an attribute value, and the markup among Values contains
        // some.
        text += fmt::format(" {}='{}'", name, Replace(value, "<", "&lt;"));
    }
    text += ">";
    constexpr int MostDepth = 6;
    // Elements at depth 6 get no children, which caps a template at 1 + 3 + 9 and so on up to 729,
    // or 1093 elements.
    for (int count = depth < MostDepth ? choices.ConsumeIntegralInRange(0, 3) : 0; count > 0; --count) {
        text += Compose(choices, depth + 1);
    }
    return text + "</" + tag + ">";
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    Log::SetHandler([](Log::Level, std::string_view) {});
    FuzzedDataProvider choices(data, size);
    // Values also holds "fuzzed", so an attribute may name the very template that is being
    // spawned.
    Content::AddDownloaded("fuzzed.xml", SharedBytes("<Canvas>" + Compose(choices) + "</Canvas>"));
    try {
        Templates::Spawn("fuzzed");
        Loop::RunFrames(3);
        DrawList list;
        DisplayList(DisplayList::Purpose::Drawing).Paint(list, nullptr);
        WorldCanvas world;
        world.Begin({.pixels = {540, 960}});
        for (const Ref<Renderer>& renderer : FindComponents<Renderer>()) {
            renderer->Draw(world);
        }
    } catch (const std::exception&) {
        // Refusing is the right answer to most inputs, and the frame survives whatever painting throws.
    }
    // Stands after the catch so that it also runs when spawning or painting threw, because all
    // inputs share one process.
    Loop::Reset();
    return 0;
}
