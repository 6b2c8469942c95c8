#pragma once
// Includes the widgets that screens use most. A screen's header usually includes this file, and ui/PanelBase.h or
// ui/PopUpBase.h.
#include "engine/widgets/UIButton.h"
#include "engine/widgets/UIGrid.h"
#include "engine/widgets/UIInput.h"
#include "engine/widgets/UILabel.h"
#include "engine/widgets/UIPanel.h"
#include "engine/widgets/UIProgressBar.h"
#include "engine/widgets/UIScrollView.h"
#include "engine/widgets/UISprite.h"
#include "engine/widgets/UITable.h"
#include "engine/widgets/UITexture.h"
#include "engine/widgets/UIToggle.h"
#include "engine/widgets/UITouch.h"
#include "engine/widgets/UITween.h"
#include "engine/widgets/UIView.h"
