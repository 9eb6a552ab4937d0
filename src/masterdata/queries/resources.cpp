#include "masterdata/master_utility.h"

#include "masterdata/queries/memo.h"
#include "masterdata/schema/adv_characters.h"
#include "masterdata/schema/clear_rank_infos.h"
#include "masterdata/schema/comic_texts.h"
#include "masterdata/schema/comics.h"
#include "masterdata/schema/effects.h"
#include "masterdata/schema/items.h"
#include "masterdata/schema/languages.h"
#include "masterdata/schema/prefab_configurations.h"
#include "masterdata/schema/resource_bgms.h"
#include "masterdata/schema/resource_ses.h"
#include "masterdata/schema/resource_voices.h"
#include "masterdata/schema/scenarios.h"
#include "masterdata/schema/trigger_helps.h"
#include "persistence/local_app_const.h"

namespace Quor::MasterUtility {

using namespace MasterData;

std::vector<Language> GetLanguageList() {
    return GetTable<Languages>().ToList();
}

Language GetLanguage(std::string_view language) {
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
    return memo.Get(
        prefab, [&] { return GetTable<PrefabConfigurations>().First(&PrefabConfiguration::GetPrefabBytes, prefab); });
}

PrefabConfiguration GetPrefabConfigurationByKeyname(std::string_view keyname) {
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
    return GetTable<TriggerHelps>().Where(&TriggerHelp::Scene, static_cast<int>(scene));
}

ClearRankInfo GetClearRankInfo(int id) {
    return GetTable<ClearRankInfos>().Find(id);
}

std::vector<Item> GetSystemVoiceItems() {
    return GetTable<Items>().Where(&Item::Category, LocalAppConst::ItemCategory::SystemVoiceId);
}

Shared<Wrapper::SystemVoiceWrapperData> GetSystemVoiceById(int) {
    return nullptr;
}

Shared<Wrapper::SystemVoiceWrapperData> GetSystemVoiceByVeyraId(int) {
    return nullptr;
}

} // namespace Quor::MasterUtility
