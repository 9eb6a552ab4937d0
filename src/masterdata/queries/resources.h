/*
 * Declares lookups for languages, sounds, effects, prefabs, comics and other presentation rows.
 * The types are only named here, so code that reads a row's columns also includes the header of
 * its table.
 */
#pragma once

#include "base/shared.h"
#include "protocol/schema/fwd.h"

#include <string_view>
#include <vector>

namespace Quor::LocalAppConst {
// An enum class without a stated base uses int, so it can be passed by value here before its
// values are known. The definition must keep that base.
enum class TriggerHelpScene;
}

namespace Quor::MasterData::Wrapper {
// An incomplete type is enough to declare functions that return a `Shared` of it.
class SystemVoiceWrapperData;
}

namespace Quor::MasterUtility {

std::vector<MasterData::Language> GetLanguageList();
MasterData::Language GetLanguage(std::string_view language);
MasterData::ResourceBgm GetResourceBgm(int id);
MasterData::ResourceSe GetResourceSe(int id);
MasterData::ResourceVoice GetResourceVoice(int id);
MasterData::Effect GetEffect(int id);
MasterData::PrefabConfiguration GetPrefabConfiguration(std::string_view prefab);
MasterData::PrefabConfiguration GetPrefabConfigurationByKeyname(std::string_view keyname);
MasterData::Scenario GetScenario(int id);
MasterData::AdvCharacter GetAdvCharacterByKeyName(std::string_view keyName);
std::vector<MasterData::Comic> GetComics();
MasterData::Comic GetComic(int id);
std::vector<MasterData::ComicText> GetComicTextList(int comicId);
std::vector<MasterData::TriggerHelp> GetTriggerHelperData(LocalAppConst::TriggerHelpScene scene);
MasterData::ClearRankInfo GetClearRankInfo(int id);
std::vector<MasterData::Item> GetSystemVoiceItems();
/// Agents' system voices are not offered: both lookups answer with no record.
Shared<MasterData::Wrapper::SystemVoiceWrapperData> GetSystemVoiceById(int id);
Shared<MasterData::Wrapper::SystemVoiceWrapperData> GetSystemVoiceByVeyraId(int veyraId);

} // namespace Quor::MasterUtility
