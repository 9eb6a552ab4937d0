/*
 * Adds newly opened ids to the offer record's lists and drops the oldest; nothing is stored until
 * SaveResumeData.
 */
#include "persistence/records/small_records.h"

#include "masterdata/queries/constants.h"

namespace Quor {
namespace {

// With limit 3, adding 4 to 1, 2, 3 leaves 2, 3, 4. A repeated id is added again and uses up a
// place.
void Remember(std::vector<int>& known, const std::vector<int>& ids, int limit) {
    for (const int id : ids) {
        known.push_back(id);
        if (std::ssize(known) > limit) {
            known.erase(known.begin());
        }
    }
}

} // namespace

void LocalOfferData::SetOfferData(const std::vector<int>& newsIds, const std::vector<int>& mailIds, DateTime time) {
    const int limit = MasterUtility::GetConstInt("offerwall_limit_count");
    Remember(NewsOffewallIdList, newsIds, limit);
    Remember(MailOffewallIdList, mailIds, limit);
    OffewallTime = time;
}

} // namespace Quor
