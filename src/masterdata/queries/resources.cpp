/*
 * Looks up presentation data in the loaded tables, such as languages, sounds, effects, prefabs,
 * scenarios and comics. Rows are found by id, by a text key or by a column that several rows
 * share. Only `GetPrefabConfiguration` keeps its answers in a memo. The two
 * `SystemVoiceWrapperData` lookups touch no table at all.
 */
#include "masterdata/queries/resources.h"

#include "masterdata/queries/memo.h"
#include "masterdata/queries/tables.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/adv_characters.h"
#include "protocol/schema/clear_rank_infos.h"
#include "protocol/schema/comic_texts.h"
#include "protocol/schema/comics.h"
#include "protocol/schema/effects.h"
#include "protocol/schema/items.h"
#include "protocol/schema/languages.h"
#include "protocol/schema/prefab_configurations.h"
#include "protocol/schema/resource_bgms.h"
#include "protocol/schema/resource_ses.h"
#include "protocol/schema/resource_voices.h"
#include "protocol/schema/scenarios.h"
#include "protocol/schema/trigger_helps.h"

namespace Quor::MasterUtility {

using namespace MasterData;

std::vector<Language> GetLanguageList() {
    return GetTable<Languages>().ToList();
}

Language GetLanguage(std::string_view language) {
    // An unknown code gives the empty row, not a fallback language.
    return GetTable<Languages>().First(&Language::GetLanguageCodeBytes, language);
}

ResourceBgm GetResourceBgm(int id) {
    return GetTable<ResourceBgms>().Find(id);
}

ResourceSe GetResourceSe(int id) {
    return GetTable<ResourceSes>().Find(id);
}

ResourceVoice GetResourceVoice(int id) {
    return GetTable<ResourceVoices>().Find(id);
}

Effect GetEffect(int id) {
    return GetTable<Effects>().Find(id);
}

PrefabConfiguration GetPrefabConfiguration(std::string_view prefab) {
    static Memo<std::string, PrefabConfiguration> memo;
    // The scan runs only the first time a prefab is asked for. The empty row of an unknown prefab
    // is remembered as well and stays until `ClearCache`.
    return memo.Get(
        prefab, [&] { return GetTable<PrefabConfigurations>().First(&PrefabConfiguration::GetPrefabBytes, prefab); });
}

PrefabConfiguration GetPrefabConfigurationByKeyname(std::string_view keyname) {
    // Searches another column than `GetPrefabConfiguration`, so it must not share that memo: the
    // same text could name different rows.
    return GetTable<PrefabConfigurations>().First(&PrefabConfiguration::GetKeynameBytes, keyname);
}

Scenario GetScenario(int id) {
    return GetTable<Scenarios>().Find(id);
}

AdvCharacter GetAdvCharacterByKeyName(std::string_view keyName) {
    return GetTable<AdvCharacters>().First(&AdvCharacter::GetKeynameBytes, keyName);
}

std::vector<Comic> GetComics() {
    return GetTable<Comics>().ToList();
}

Comic GetComic(int id) {
    return GetTable<Comics>().Find(id);
}

std::vector<ComicText> GetComicTextList(int comicId) {
    return GetTable<ComicTexts>().Where(&ComicText::ComicId, comicId);
}

std::vector<TriggerHelp> GetTriggerHelperData(LocalAppConst::TriggerHelpScene scene) {
    return GetTable<TriggerHelps>().Where(&TriggerHelp::Scene, scene);
}

ClearRankInfo GetClearRankInfo(int id) {
    return GetTable<ClearRankInfos>().Find(id);
}

std::vector<Item> GetSystemVoiceItems() {
    // System voices are ordinary items told apart by category alone, so the answer is a list of
    // items, not of wrapper objects.
    return GetTable<Items>().Where(&Item::Category, LocalAppConst::ItemCategory::SystemVoiceId);
}

Shared<Wrapper::SystemVoiceWrapperData> GetSystemVoiceById(int) {
    // Null for every id, so callers have to test the pointer before use.
    return nullptr;
}

Shared<Wrapper::SystemVoiceWrapperData> GetSystemVoiceByVeyraId(int) {
    return nullptr;
}

} // namespace Quor::MasterUtility
