/*
 * Applies RECORD to the types of an attack plan, from the parameters of single actions up to the
 * weighted wrapper.
 */
#include "app/data/action_group_config.h"

RECORD(Tessar::PlayEffectParam)
RECORD(Tessar::FlyFallParam)
RECORD(Tessar::ChargeParam)
RECORD(Tessar::BomberParam)
RECORD(Tessar::MaterialParam)
RECORD(Tessar::CameraFieldViewParam)
RECORD(Tessar::SingleAction)
RECORD(Tessar::MoveInWaitAttack)
RECORD(Tessar::InPreAttack)
RECORD(Tessar::InAttack)
RECORD(Tessar::ActionGroupConfig)
RECORD(Tessar::ActionGroupWrapper)
