#pragma once

#include "framework/core/singleton.h"
#include "protocol/local_app_const.h"

namespace Quor {

class Camera;

/// Shows the numbers of hits, heals and changes of maximum health over the field. It belongs in a canvas.
class DamageManager final : public SingletonComponent<DamageManager> {
public:
    /// A damage number is dropped when more than this many are showing.
    static constexpr int ViewDamageMax = 30;

    void MakePool();
    void ViewDamage(Vector3 targetWorldPosition, int damageValue, bool isCritical,
                    LocalAppConst::WeakSystemType weakSystemType, bool isAvoidance, bool isPlayer);
    void ViewRecovery(Vector3 targetWorldPosition, int recoveryValue);
    void ViewMaxHpUp(Vector3 targetWorldPosition, int value);
    void ViewMaxHpDown(Vector3 targetWorldPosition, int valueAbs);

private:
    Ref<Camera> MainCamera();
    Task<> ViewMaxHp(Ref<Node> original, Vector3 targetWorldPosition, std::string text);

    /// The main camera, unless another is given.
    OptionalRef<Camera> _mainCamera;
    Ref<Node> _damagePrefab;
    Ref<Node> _playerDamagePrefab;
    Ref<Node> _recoveryPrefab;
    Ref<Node> _maxHpUpPrefab;
    Ref<Node> _maxHpDownPrefab;
    FIELDS(_mainCamera, _damagePrefab, _playerDamagePrefab, _recoveryPrefab, _maxHpUpPrefab, _maxHpDownPrefab)

    int _shownDamageCount = 0;
};

} // namespace Quor
