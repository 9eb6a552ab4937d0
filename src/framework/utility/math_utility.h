#pragma once

#include "base/decimal.h"
#include "engine/math/vector.h"

/// Angles are in degrees. An angle "by XZ" lies in the ground plane and runs from +x towards +z.
namespace Quor::MathUtility {

inline constexpr float FullDeg = 360;

/// Euler angles.
inline constexpr Vector3 UpDirectionRotate{0, 0, 0};
inline constexpr Vector3 UnderDirectionRotate{0, 180, 0};
inline constexpr Vector3 RightDirectionRotate{0, 90, 0};
inline constexpr Vector3 LeftDirectionRotate{0, 270, 0};
Vector3 RandomDirectionRotate();

inline constexpr Vector3 UpDirectionVector = Vector3::Forward;
inline constexpr Vector3 UnderDirectionVector = Vector3::Back;
inline constexpr Vector3 RightDirectionVector = Vector3::Right;
inline constexpr Vector3 LeftDirectionVector = Vector3::Left;
Vector3 RandomDirectionVector();

/// Rounded down; 0 unless both numbers are positive.
int CalcPercentage(std::int64_t numerator, std::int64_t denominator, bool isUpTo100);
int CalcPerMille(std::int64_t numerator, std::int64_t denominator, bool isUpTo1000);
Decimal GetPerMilleCalcValue(Decimal value, Decimal perMille);

Decimal RoundByAwayFromZero(Decimal value);
float CalculateRoundHalfUp(float value, int digitsNum);

float GetDegreeByXZ(Vector3 vector);
float GetDegreeByXZ(Vector3 from, Vector3 to);
Vector3 GetPositionByXZ(Vector3 from, float deg, float distance);

/// Touching counts as a hit in all of these.
bool IsHitCircleByXZ(Vector3 from, float fromRadius, Vector3 to, float toRadius);
bool IsHitDistance(Vector3 from, float fromRadius, Vector3 to, float toRadius);
/// Whether the circle at `to` meets the sector that opens by `fromAngle` around `frontDeg`.
bool IsInSectorByXZ(float frontDeg, Vector3 from, float fromRadius, float fromAngle, Vector3 to, float toRadius);
/// Whether the circle at `to` meets the segment of length `fromRadius` that leaves `from` towards `deg`.
bool IsLineInCircleByXZ(float deg, Vector3 from, float fromRadius, Vector3 to, float toRadius);

/// Wraps into 0 to 360.
int GetDeg(int deg);
float GetDeg(float deg);
float GetDegWithin180Range(float deg);
/// From 0 to 180.
float GetDegDiff(float fromDeg, float toDeg);
/// An equivalent angle that turns in the opposite sense.
float InvertDeg(float deg);
/// Turns a yaw into an angle by XZ.
float ConvertClockwiseDegToVectorDeg(float clockwiseDeg);
/// Whether `fromDeg`, or its opposite when `isReverse`, lies in the arc of `degRange` centred on `targetDeg`.
bool IsFacingDirection(float fromDeg, float targetDeg, float degRange, bool isReverse = false);

/// The unit vector of a yaw.
Vector3 GetVectorXZByAngle(float angle);
/// The unit vector of an angle by XZ.
Vector3 GetVectorXZByAngle2(float angle);

/// Snaps a hit's normal to x or z; zero when it follows neither.
Vector3 GetSurfaceNormal(Vector3 normal);

} // namespace Quor::MathUtility

namespace Quor::MathUtils {

/// Ignores height and distance. `forward` is a unit vector.
bool IsInsideOfSector(Vector3 targetPos, Vector3 startPos, Vector3 forward, float fanAngle);

} // namespace Quor::MathUtils
