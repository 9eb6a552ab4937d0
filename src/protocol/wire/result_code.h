/*
 * Names the result codes as compile-time integers in two layers. The game's struct inherits the
 * framework's, so code that uses the game's set reaches the shared codes through the same name.
 * The framework's codes run from -1 to 10 and the game's own start at 100, which keeps the two
 * layers from colliding. The values are plain ints, so the compiler does not by itself object to
 * two names with one number.
 */
#pragma once

namespace Quor::Kestrel::Network {

/// The result codes that the framework itself knows.
struct ResultCode {
    /// Made on the client, when no usable answer came.
    static constexpr int NoAnswer = -1;

    // These run from 0 to 10 without a gap, and the next block starts at 100. A new framework code
    // has to stay below that to remain distinct from the game's codes.
    static constexpr int Success = 0;
    static constexpr int UnknownError = 1;
    static constexpr int InvalidConfiguration = 2;
    static constexpr int InvalidArgument = 3;
    static constexpr int DatabaseError = 4;
    static constexpr int InvalidEnvironment = 5;
    static constexpr int FileNotFound = 6;
    static constexpr int FileNotOpen = 7;
    static constexpr int InvalidTransaction = 8;
    static constexpr int ProhibitedMethod = 9;
    static constexpr int DecryptFailure = 10;
};

} // namespace Quor::Kestrel::Network

namespace Quor::Server {

/// The game server's result codes, which key the error table.
struct AppResultCode : Kestrel::Network::ResultCode {
    // The run from 100 to 110 is unbroken, then the numbers jump to 120, 130 and 180. Each value
    // is written out rather than counted up, so inserting or moving a line changes no other code.
    static constexpr int InvalidJson = 100;
    static constexpr int SessionError = 101;
    static constexpr int InvalidRequestHash = 102;
    static constexpr int InvalidMasterdata = 103;
    static constexpr int UnsupportedLanguage = 104;
    static constexpr int UpdateClientVersion = 105;
    static constexpr int EmptyArgument = 106;
    static constexpr int InvalidMasterDataVersionHash = 107;
    static constexpr int MasterDataNotFound = 108;
    static constexpr int SessionMultiplexRequest = 109;
    static constexpr int InvalidRequestObject = 110;
    static constexpr int InvalidAssetbundleVersionHash = 120;
    static constexpr int ChangedSeason = 130;
    static constexpr int UpdateSlaveDatabase = 180;

    // Continuous from 205 to 211.
    static constexpr int UuidCreationError = 205;
    static constexpr int UserIdentificationError = 206;
    static constexpr int ViewidCreationError = 207;
    static constexpr int TakeOverIdCreationError = 208;
    static constexpr int TakeOverPasswordInvalid = 209;
    static constexpr int UserSessionUpdateError = 210;
    static constexpr int TakeOverAuthenticationError = 211;

    // This block has many gaps: 304 is followed by 309, 311 by 313, and 364 by 399. Look at the
    // neighbouring numbers before choosing a new one, since the position in the list does not give
    // the value.
    static constexpr int UserNotFound = 300;
    static constexpr int UserAlreadyExists = 301;
    static constexpr int WrongUuid = 302;
    static constexpr int UserDuplicated = 303;
    static constexpr int WrongUserid = 304;
    static constexpr int UserAccountProtect = 309;
    static constexpr int UserBanned = 310;
    static constexpr int IncludeNgWord = 311;
    static constexpr int IncorrectPlatform = 313;
    static constexpr int InvalidNameString = 314;
    static constexpr int UserOverflowParameter = 320;
    static constexpr int UserShortenParameter = 321;
    static constexpr int UserActionPointShorten = 322;
    static constexpr int UserActionPointOverflow = 323;
    static constexpr int ActionPointAdCountShorten = 324;
    static constexpr int UserTransactionNotFound = 330;
    static constexpr int InvalidUserTransaction = 331;
    // Its counterpart UserBirthDateNotSet is not in this block but at 1201.
    static constexpr int UserBirthDateAlreadySet = 340;
    static constexpr int TutorialAlreadyCompleted = 361;
    static constexpr int UserTutorialInvalidState = 362;
    static constexpr int UserTutorialInvalidSequence = 363;
    static constexpr int UserTutorialNotFound = 364;
    static constexpr int UserDataNotFound = 399;

    // ItemNotFound and UserItemNotFound are separate codes, 400 and 401, so a handler for one does
    // not cover the other. After 405 the numbers resume at 420.
    static constexpr int ItemNotFound = 400;
    static constexpr int UserItemNotFound = 401;
    static constexpr int UserItemCountShorten = 402;
    static constexpr int UserItemOverflow = 403;
    static constexpr int UserItemCountOverflow = 404;
    static constexpr int UserItemTypeOverflow = 405;
    static constexpr int ItemCategoryDifferent = 420;
    static constexpr int ItemUsageDifferent = 421;

    // The CantPurchase codes are spread over two blocks: 501 and 502 here, and CantPurchaseItem at
    // 1200.
    static constexpr int VeyraCannotReinforce = 500;
    static constexpr int CantPurchaseVeyra = 501;
    static constexpr int CantPurchaseCostume = 502;

    // Four consecutive codes, 600 to 603.
    static constexpr int EquipmentCannotReinforce = 600;
    static constexpr int EquipmentCannotCompose = 601;
    static constexpr int EquipmentCanNotAttributeAssignment = 602;
    static constexpr int EquipmentSameAttributeAssignment = 603;

    static constexpr int CantReceiveTimeBonus = 700;
    // The AdCountShorten codes have no common number: 324 for action points, 701 here and 4005 for
    // the roulette. Handling them alike means naming all three.
    static constexpr int TimeBonusAdCountShorten = 701;

    static constexpr int CantReceiveLoginBonus = 800;

    static constexpr int CantReceiveAchievementReward = 900;

    static constexpr int MailNotFound = 1000;
    static constexpr int MailAlreadyConfirmed = 1001;

    // The two codes of this block lie 50 apart, at 1100 and 1150.
    static constexpr int AbilityCannotReinforce = 1100;
    static constexpr int RuneCannotApplyForged = 1150;

    // Three runs share this block: 1200 to 1202, 1220 to 1223, and 1240 to 1241.
    static constexpr int CantPurchaseItem = 1200;
    static constexpr int UserBirthDateNotSet = 1201;
    static constexpr int AgePurchaseLimitOver = 1202;
    static constexpr int HttpRequestError = 1220;
    static constexpr int AppstorePurchaseInfoNotFound = 1221;
    static constexpr int AppstoreConnectionError = 1222;
    static constexpr int AppstoreReceiptNotFound = 1223;
    // Error and Failed are two codes here, 1240 and 1241, and have to be matched separately.
    static constexpr int SignatureVerificationError = 1240;
    static constexpr int SignatureVerificationFailed = 1241;

    static constexpr int EventNotOpen = 1300;
    static constexpr int CantRecoverChallengeCount = 1301;

    // The block starts at 1500; no code here uses the 1400s.
    static constexpr int SeasonNotOpen = 1500;
    static constexpr int SeasonCannotStepUp = 1501;
    static constexpr int BattlePassAlreadyPurchased = 1502;

    // Continuous from 2000 to 2012. FriendNotFound and FriendInvalidArgment are distinct from
    // UserNotFound at 300 and the framework's InvalidArgument at 3.
    static constexpr int FriendRequestExists = 2000;
    static constexpr int FriendAlreadyFriend = 2001;
    static constexpr int FriendMaxSendRequestCount = 2002;
    static constexpr int FriendCodeNotEntered = 2003;
    static constexpr int FriendNotFound = 2004;
    static constexpr int FriendMaxFriend = 2005;
    static constexpr int FriendTargetMaxFriend = 2006;
    static constexpr int FriendAlreadyApplied = 2007;
    static constexpr int FriendInvalidArgment = 2008;
    static constexpr int FriendAlreadyResponsed = 2009;
    static constexpr int FriendInstanceNotFound = 2010;
    static constexpr int FriendIllegalHandler = 2011;
    static constexpr int FriendResponseNotFound = 2012;

    // Continuous from 4000 to 4006. InvalidBattleTransactionId is separate from InvalidTransaction
    // at 8 and InvalidUserTransaction at 331.
    static constexpr int InvalidBattleTransactionId = 4000;
    static constexpr int BattleAlreadyFinished = 4001;
    static constexpr int ChapterCannotPlay = 4002;
    static constexpr int InvalidBattleLog = 4003;
    static constexpr int NotExistRouletteItem = 4004;
    static constexpr int RouletteAdCountShorten = 4005;
    static constexpr int CantRebirth = 4006;

    // The run from 5000 to 5004 is followed by a single code at 5050.
    static constexpr int RoomRegistrationError = 5000;
    static constexpr int RoomNotFound = 5001;
    static constexpr int RoomParticipationError = 5002;
    static constexpr int RoomUserOverflow = 5003;
    static constexpr int RoomGetLockTimeOut = 5004;
    static constexpr int MatchingInvalidParticipateCondition = 5050;

    // AdminUserNotFound and AdminSessionError have their own numbers, so checks for UserNotFound
    // or SessionError do not match them.
    static constexpr int AdminUserNotFound = 8000;
    static constexpr int AdminAuthenticationError = 8001;
    static constexpr int AdminAuthorizationError = 8002;
    static constexpr int AdminOperationNotAllowed = 8003;
    static constexpr int AdminSessionError = 8004;
    static constexpr int AdminNotCreatedSession = 8005;

    // The highest codes in the set. Both have to be tested where either kind of maintenance
    // matters.
    static constexpr int MaintenanceAll = 9000;
    static constexpr int MaintenanceAllEmergency = 9001;
};

} // namespace Quor::Server
