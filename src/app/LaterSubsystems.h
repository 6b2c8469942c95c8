#pragma once
// The managers whose subsystems are still to be built. Each stands in its own header, under its own name, with what
// the hub and the model call on it today; where the save holds something of theirs, it is carried along untouched.
#include "alliance/AllianceManager.h"
#include "alliance/AllianceSeason.h"
#include "alliance/AllianceSquadManager.h"
#include "alliance/economy/AllianceBoostManager.h"
#include "alliance/war/AllianceWarManager.h"
#include "integrations/LocalPushNotificationManager.h"
#include "integrations/RateUsManager.h"
#include "progression/events/EventCommonData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/PromotionEvent.h"
#include "progression/quests/AchivementManager.h"
#include "progression/quests/QuestCallbackManager.h"
#include "progression/quests/QuestSystemManager.h"
#include "progression/versus/PvPProgressionData.h"
