#pragma once

#include "protocol/models/fwd.h"
#include "protocol/models/gacha.h"

namespace Quor {

/// What a play consumes: crystals, another item, or a free play.
enum class TreasureBoxConsumType { Normal, Item, AD };

enum class TreasureBoxGachaID {
    Normal = 0,
    Spechial = 1,
    SpecialTenShot = 2,
    PaidStone = 5,
    PaidStoneTenShot = 6,
    FirstGacha = 9,
};

/// One gacha offer as the screens see it. It keeps the values of the moment when it was made.
class TreasureBoxData {
public:
    /// The record may be null.
    explicit TreasureBoxData(Shared<Models::Gacha> gacha);

    /// The player's latest record of a gacha, or null.
    static Shared<Models::UserGacha> GetUserGacha(int gachaId);

    int Category() const { return Data->Category; }
    TreasureBoxConsumType GetConsumType(bool isUseAd) const;
    bool IsExistsAd() const { return Data && Data->AdsenseTimes > 0 && ADCount > 0; }
    bool IsFirstGacha() const;

    /// Whether some of the free plays have yet to come back.
    bool IsRecovering() const;
    /// These two go by the server's clock as it is now.
    int CountFreePlays() const;
    TimeSpan TimeToNextFreePlay() const;

    Shared<Models::Gacha> Data;
    Shared<Models::UserGacha> UserGacha;
    int PayItemId = 0;
    int PayItemNum = 0;
    int ADCount = 0;
};

} // namespace Quor
