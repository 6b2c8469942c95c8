#pragma once
#include "engine/base/Enum.h"

ENUM(eCharOutFitIDs, None, OutFit_1, OutFit_2, OutFit_3, OutFit_4, OutFit_5, OutFit_6, OutFit_7, OutFit_8, OutFit_9,
     OutFit_10, OutFit_11, OutFit_12, OutFit_13, OutFit_14, OutFit_15, OutFit_16, OutFit_17, OutFit_18, OutFit_19,
     OutFit_20, OutFit_21, OutFit_22, OutFit_23, OutFit_24, OutFit_25, OutFit_26, OutFit_27, OutFit_28, OutFit_29,
     OutFit_30, OutFit_31, OutFit_32, Max)
