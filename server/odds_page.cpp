/*
 * Writes an HTML page of the odds of a group of gachas. `OddsPage` takes the language and the
 * list's name from the path, finds the gachas with that `ProvideList` and hands them to
 * `OddsWriter`. That writes the ordinary odds by rarity, the bonus odds of the gachas that have a
 * bonus, and the chance of each prize. `ShareOf` turns weights into chances, and `Say` looks up
 * the texts and escapes them.
 */
#include "server/odds_page.h"

#include "base/text.h"
#include "protocol/schema/items.h"
#include "protocol/schema/rarities.h"
#include "protocol/schema/texts.h"
#include "server/rules/shop/gachas.h"

#include <fmt/format.h>

#include <numeric>

namespace Quor::LocalServer {
namespace {

constexpr std::string_view OddsRoute = "/webview/gacha/";

using TextColumn = decltype(&MasterData::Text::En);
const std::map<std::string, TextColumn> Languages{
    {"ja", &MasterData::Text::Ja}, {"en", &MasterData::Text::En}, {"cs", &MasterData::Text::Cs},
    {"ct", &MasterData::Text::Ct}, {"kr", &MasterData::Text::Kr}, {"es", &MasterData::Text::Es},
};

/// The chance of a row among those it is drawn from, as the dice see it.
template <class Row>
double ShareOf(const Row& row, const std::vector<Row>& rows) {
    const double total = std::transform_reduce(rows.begin(), rows.end(), 0, std::plus(), std::mem_fn(&Row::Weight));
    // A weight of 30 among a total of 120 gives 0.25. If all weights are zero the rows count as
    // equally likely, so each of five gets 0.2.
    return total > 0 ? row.Weight() / total : 1.0 / static_cast<double>(rows.size());
}

// The label goes in as it is, so it must already be HTML, as `Tag` and `NameOf` return it. A
// chance of 0.0125 is shown as 1.25%.
std::string Line(std::string_view label, double chance) {
    return fmt::format(R"(<tr><td>{}</td><td class="rate">{:.2f}%</td></tr>)", label, chance * 100);
}

std::string Table(std::string_view lines) {
    return fmt::format(R"(<table class="odds">{}</table>)", lines);
}

/// Writes the page in one language.
class OddsWriter {
public:
    OddsWriter(const GameData& data, TextColumn language) : _data(data), _language(language) {}

    /// The gachas of one page share their prizes and ordinary odds, and differ in their bonus.
    std::string Page(const std::vector<MasterData::Gacha>& gachas) const {
        // Needs at least one gacha. `OddsPage` returns early when it finds none.
        const MasterData::Gacha& first = gachas.front();
        std::string body = fmt::format("<h1>{}</h1><p>{}</p>", Say(first.Name()), Say(first.Description()));
        body += Heading(Say("odds_each_prize")) + RarityTable(first, /*isBonus=*/false);
        for (const MasterData::Gacha& gacha : gachas) {
            if (gacha.BonusDischargeQuantity() > 0) {
                body +=
                    Heading(Say(gacha.Name()) + ": " + Say("odds_bonus_prize")) + RarityTable(gacha, /*isBonus=*/true);
            }
        }
        body += Heading(Say("odds_all_prizes")) + PrizeTable(first);
        // The style sheet's path is relative to the page's own: from "/webview/gacha/en/list" it
        // leads to "/webview/style.css".
        return fmt::format(R"(<!DOCTYPE html><html><head><meta charset="utf-8">)"
                           R"(<link rel="stylesheet" href="../../style.css"></head><body>{}<p><small>{}</small></p>)"
                           "</body></html>",
                           body, Say("odds_rounding"));
    }

private:
    static std::string Heading(std::string_view text) { return fmt::format("<h2>{}</h2>", text); }

    std::string RarityTable(const MasterData::Gacha& gacha, bool isBonus) const {
        const std::vector<RarityWeight> weights = RarityWeights(gacha, isBonus);
        std::string lines;
        for (const RarityWeight& weight : weights) {
            lines += Line(Tag(weight.Rarity), ShareOf(weight, weights));
        }
        return Table(lines);
    }

    std::string PrizeTable(const MasterData::Gacha& gacha) const {
        const std::vector<RarityWeight> weights = RarityWeights(gacha, /*isBonus=*/false);
        std::string lines;
        for (const RarityWeight& weight : weights) {
            const auto prizes = PrizesOf(_data, gacha, weight.Rarity);
            for (const MasterData::GachaItemSet& prize : prizes) {
                // The rarity is drawn first and then a prize within it, so the chances multiply:
                // 0.05 for the rarity and 0.1 within it make 0.50%.
                lines += Line(Tag(weight.Rarity) + NameOf(prize), ShareOf(weight, weights) * ShareOf(prize, prizes));
            }
        }
        return Table(lines);
    }

    std::string NameOf(const MasterData::GachaItemSet& prize) const {
        const std::string name = Say(_data.Get<MasterData::Items>().Find(prize.ItemId()).Name());
        return prize.ItemQuantity() > 1 ? fmt::format("{} x{}", name, prize.ItemQuantity()) : name;
    }

    std::string Tag(int rarity) const {
        const auto row = _data.Get<MasterData::Rarities>().Find(rarity);
        // Each colour becomes two hex digits, so 255, 128 and 0 give "#ff8000".
        return fmt::format(R"(<span class="tag" style="background-color: #{:02x}{:02x}{:02x}">{}</span>)", row.Red(),
                           row.Green(), row.Blue(), Say(row.Name()));
    }

    /// A text of the tables, made safe for the page.
    std::string Say(std::string_view key) const {
        const auto row = _data.Get<MasterData::Texts>().First([&](const auto& text) { return text.TextKey() == key; });
        // The ampersand must be replaced first. Otherwise the one in "&lt;" would be escaped
        // again, and the page would show the entity instead of the sign. Quotes are left alone, so
        // the result belongs between tags, not in an attribute.
        return Replace(Replace((row.*_language)(), "&", "&amp;"), "<", "&lt;");
    }

    // Only a reference, so the tables must outlive the writer.
    const GameData& _data;
    TextColumn _language;
};

} // namespace

std::optional<std::string> OddsPage(const GameData& data, std::string_view path) {
    if (!path.starts_with(OddsRoute)) {
        return std::nullopt;
    }
    // Empty pieces are dropped, so "en//list/" is read like "en/list". More or fewer than two
    // names, or an unknown language, is no page.
    const std::vector<std::string> names = Split(path.substr(OddsRoute.size()), '/', EmptyPieces::Remove);
    if (names.size() != 2 || !Languages.contains(names[0])) {
        return std::nullopt;
    }
    const auto gachas =
        data.Get<MasterData::Gachas>().Where([&](const auto& row) { return row.ProvideList() == names[1]; });
    if (gachas.empty()) {
        return std::nullopt;
    }
    return OddsWriter(data, Languages.at(names[0])).Page(gachas);
}

} // namespace Quor::LocalServer
