#include "outgame/equipment/equip_presenter.h"

#include "outgame/equipment/equip_model.h"

namespace Quor {

REGISTER_COMPONENT(EquipPresenter);

void EquipPresenter::Initialize() {
    GetComponent<EquipModel>()->Initialize();
    IsInitialized = true;
}

void EquipPresenter::UpdateVeyraStatus() {
    GetComponent<EquipModel>()->SetVeyraStatus();
}

} // namespace Quor
