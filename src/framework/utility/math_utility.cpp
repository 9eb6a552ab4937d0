/*
 * Computes rounded shares, converts and compares angles, and tests overlaps in the ground plane.
 * Two conventions for angles meet here: a yaw runs from +z towards +x and goes to
 * `GetVectorXZByAngle`, while an angle by XZ runs from +x towards +z and goes to
 * `GetVectorXZByAngle2`. The sector test is built from the circle, angle and segment tests.
 */
#include "framework/utility/math_utility.h"

#include "base/format.h"
#include "base/text.h"
#include "engine/loop/random.h"

#include <algorithm>
#include <cmath>

namespace Quor {
namespace {

constexpr int Percent = 100;
constexpr int PerMille = 1000;
constexpr float QuarterTurnDegrees = 90;

float Square(float value) {
    return value * value;
}

int ShareOf(std::int64_t numerator, std::int64_t denominator, int whole, bool isCapped) {
    if (numerator < 1 || denominator < 1) {
        return 0;
    }
    if (isCapped && numerator >= denominator) {
        return whole;
    }
    // Multiplies before dividing, and in decimal: 2 of 3 as a percentage is 200 / 3, cut to 66.
    // Without the cap, 3 of 2 gives 150.
    return (Decimal(numerator) * whole / denominator).ToInt();
}

float SnapToAxis(float component) {
    constexpr float Threshold = 0.5F;
    // 0.7 becomes 1, -0.6 becomes -1 and 0.4 becomes 0.
    return std::abs(component) >= Threshold ? Sign(component) : 0;
}

} // namespace

Vector3 MathUtility::RandomDirectionRotate() {
    return {0, Random::Range(0.0F, FullDeg), 0};
}

Vector3 MathUtility::RandomDirectionVector() {
    return GetVectorXZByAngle(RandomDirectionRotate().y);
}

int MathUtility::CalcPercentage(std::int64_t numerator, std::int64_t denominator, bool isUpTo100) {
    return ShareOf(numerator, denominator, Percent, isUpTo100);
}

int MathUtility::CalcPerMille(std::int64_t numerator, std::int64_t denominator, bool isUpTo1000) {
    return ShareOf(numerator, denominator, PerMille, isUpTo1000);
}

Decimal MathUtility::GetPerMilleCalcValue(Decimal value, Decimal perMille) {
    return value * perMille / PerMille;
}

Decimal MathUtility::RoundByAwayFromZero(Decimal value) {
    return value.RoundAwayFromZero();
}

float MathUtility::CalculateRoundHalfUp(float value, int digitsNum) {
    // Rounds by way of text: prints that many decimals and reads them back, or keeps the value if
    // that cannot be parsed.
    return TryParseFloat(ToText(value, "F" + ToText(digitsNum))).value_or(value);
}

float MathUtility::GetDegreeByXZ(Vector3 vector) {
    return RadiansToDegrees(std::atan2(vector.z, vector.x));
}

float MathUtility::GetDegreeByXZ(Vector3 from, Vector3 to) {
    return GetDegreeByXZ(to - from);
}

Vector3 MathUtility::GetPositionByXZ(Vector3 from, float deg, float distance) {
    return from + GetVectorXZByAngle2(deg) * distance;
}

bool MathUtility::IsHitCircleByXZ(Vector3 from, float fromRadius, Vector3 to, float toRadius) {
    return (to - from).XZ().LengthSquared() <= Square(fromRadius + toRadius);
}

bool MathUtility::IsHitDistance(Vector3 from, float fromRadius, Vector3 to, float toRadius) {
    return (to - from).LengthSquared() <= Square(fromRadius + toRadius);
}

bool MathUtility::IsInSectorByXZ(float frontDeg, Vector3 from, float fromRadius, float fromAngle, Vector3 to,
                                 float toRadius) {
    if (!IsHitCircleByXZ(from, fromRadius, to, toRadius)) {
        return false;
    }
    const float halfAngle = fromAngle / 2;
    // A full circle has no edges to test. Otherwise the centre's direction decides: facing 90 with
    // an opening of 60, directions from 60 to 120 pass.
    if (Approximately(fromAngle, FullDeg) || GetDegDiff(frontDeg, GetDegreeByXZ(from, to)) <= halfAngle) {
        return true;
    }
    // The centre is outside the opening, but the circle may still reach over one of the two
    // straight edges.
    return IsLineInCircleByXZ(frontDeg - halfAngle, from, fromRadius, to, toRadius) ||
           IsLineInCircleByXZ(frontDeg + halfAngle, from, fromRadius, to, toRadius);
}

bool MathUtility::IsLineInCircleByXZ(float deg, Vector3 from, float fromRadius, Vector3 to, float toRadius) {
    const Vector2 direction = GetVectorXZByAngle2(deg).XZ();
    const Vector2 centre = (to - from).XZ();
    // The clamp keeps the nearest point on the segment. With a length of 5, a centre 7 along the
    // line is measured from the end at 5, and one behind `from` is measured from `from`.
    const Vector2 nearest = direction * Clamp(Dot(centre, direction), 0.0F, fromRadius);
    return (centre - nearest).LengthSquared() <= Square(toRadius);
}

int MathUtility::GetDeg(int deg) {
    constexpr int FullTurn = FullDeg;
    // `%` keeps the sign of its left side, so -90 needs the added turn to become 270. The second
    // `%` takes that turn off again where it was not needed: 10 becomes 370, then 10.
    return (deg % FullTurn + FullTurn) % FullTurn;
}

float MathUtility::GetDeg(float deg) {
    return Repeat(deg, FullDeg);
}

float MathUtility::GetDegWithin180Range(float deg) {
    // The shift by half a turn puts the wrap on the far side: 270 becomes 450, wraps to 90 and
    // ends as -90.
    return GetDeg(deg + HalfTurnDegrees) - HalfTurnDegrees;
}

float MathUtility::GetDegDiff(float fromDeg, float toDeg) {
    const float difference = std::abs(GetDegWithin180Range(fromDeg) - GetDegWithin180Range(toDeg));
    // Takes the shorter way round: 170 and -170 differ by 340, which makes 20.
    return std::min(difference, FullDeg - difference);
}

float MathUtility::InvertDeg(float deg) {
    // 90 becomes -270 and -90 becomes 270; zero has no sense to reverse and stays.
    return deg == 0 ? 0 : deg - Sign(deg) * FullDeg;
}

float MathUtility::ConvertClockwiseDegToVectorDeg(float clockwiseDeg) {
    // Yaw 0 becomes 90, which is +z, and yaw 90 becomes 0, which is +x.
    return GetDeg(QuarterTurnDegrees - clockwiseDeg);
}

bool MathUtility::IsFacingDirection(float fromDeg, float targetDeg, float degRange, bool isReverse) {
    return GetDegDiff(isReverse ? fromDeg + HalfTurnDegrees : fromDeg, targetDeg) <= degRange / 2;
}

Vector3 MathUtility::GetVectorXZByAngle(float angle) {
    const float radians = DegreesToRadians(angle);
    return {std::sin(radians), 0, std::cos(radians)};
}

Vector3 MathUtility::GetVectorXZByAngle2(float angle) {
    const float radians = DegreesToRadians(angle);
    return {std::cos(radians), 0, std::sin(radians)};
}

Vector3 MathUtility::GetSurfaceNormal(Vector3 normal) {
    // On a tie z is taken.
    if (std::abs(normal.x) > std::abs(normal.z)) {
        return {SnapToAxis(normal.x), 0, 0};
    }
    return {0, 0, SnapToAxis(normal.z)};
}

bool MathUtils::IsInsideOfSector(Vector3 targetPos, Vector3 startPos, Vector3 forward, float fanAngle) {
    const Vector3 direction = (targetPos - startPos).WithY(0).Normalized();
    // The cosine falls as the angle grows, hence `>=`: an opening of 90 asks for at least cos 45,
    // about 0.71.
    return Dot(forward, direction) >= std::cos(DegreesToRadians(fanAngle / 2));
}

} // namespace Quor
