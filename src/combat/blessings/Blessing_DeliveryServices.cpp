#include "combat/Blessing.h"
#include "combat/BuffDebuffManager.h"

class Blessing_DeliveryServices : public Blessing {
    void Gained() override { services.Buffs->DeliveryServices(); }
};
COMPONENT(Blessing_DeliveryServices);
