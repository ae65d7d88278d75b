#include "meta/AlterBook.h"

COMPONENT(AlterBook);
