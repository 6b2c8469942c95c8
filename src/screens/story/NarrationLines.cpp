#include <algorithm>

#include "config/Localization.h"
#include "core/MatchTypes.h"
#include "engine/base/Random.h"
#include "progression/EpisodeData.h"
#include "progression/MapPosition.h"
#include "progression/PlayedMap.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/StoryNarration.h"
#include "robots/CharMasterCollection.h"
#include "robots/MessageTypes.h"
#include "screens/story/NextStoryFight.h"
#include "screens/story/PanelMenuNarration.h"

namespace {

struct Speaker {
    eSpeakerType type = eSpeakerType::NONE;  // the speaker under whom the lines are stored
    std::string icon, name;
    bool IsThere() const { return !icon.empty(); }
};

class Scene {
public:
    explicit Scene(const NodeFight& fight) : fight_(fight), story_(*StoryModeProgressionData::Current()) {
        if (auto episode = PlayedMap::Episode()) line_ = episode->m_storyLine;
        if (line_ == eStoryLineTypes::NONE || line_ == eStoryLineTypes::MAX) line_ = eStoryLineTypes::STORY_1;
        eGameMode mode = MapPosition::Mode();
        isGenerated_ = mode != eGameMode::PVE_EVENT && mode != eGameMode::ALLIANCE_EVENT &&
                       !StoryModeManager::Instance().IsExtendedStory() && story_.IsDynamicEpisodeGenerationStarted();
    }

    std::vector<NarrationDataDisplay> Lines() const {
        std::vector<NarrationDataDisplay> lines;
        std::string rule = Rule();
        // If the announcer (Vesper_Lux) explains a rule, her other lines are left out, except for the greeting at the
        // beginning of a season.
        for (const NarrationNode& node : fight_.m_narrationNodeList)
            if (Speaker host = Find(node); !rule.empty() && story_.m_currentEpisodeIndex == 0 && host.IsThere() &&
                                           host.type == eSpeakerType::Vesper_Lux)
                Add(lines, host, OfSeason(host.type, node));
        if (!rule.empty()) Add(lines, Find({eSpeakerType::Vesper_Lux}), rule);
        for (const NarrationNode& node : fight_.m_narrationNodeList) {
            Speaker speaker = Find(node);
            if (!speaker.IsThere() || (!rule.empty() && speaker.type == eSpeakerType::Vesper_Lux)) continue;
            if (!isGenerated_) Add(lines, speaker, Written(speaker.type, node.m_messageType));
            else if (story_.m_currentNodeIndex == 0) Add(lines, speaker, OfSeason(speaker.type, node));
            else {
                if (node.m_speakerType == eSpeakerType::OPPONENT)
                    Add(lines, speaker, OfEpisode(eSpeakerType::OPPONENT, node));
                Add(lines, speaker, OfEpisode(speaker.type, node));
            }
        }
        return lines;
    }

private:
    const NodeFight& fight_;
    StoryModeProgressionData& story_;
    eStoryLineTypes line_ = eStoryLineTypes::STORY_1;
    bool isGenerated_ = false;

    // The announcer explains the special rule of an episode before the first fight.
    std::string Rule() const {
        auto episode = PlayedMap::Episode();
        if (!isGenerated_ || !episode || story_.m_currentNodeIndex > 0) return {};
        std::string key = "k_STORY_RULE_" + ToUpper(episode->m_episodeName);
        return Localization::Has(key) ? key : std::string();
    }

    static void Add(std::vector<NarrationDataDisplay>& lines, const Speaker& speaker, const std::string& text) {
        if (!text.empty()) lines.push_back({speaker.icon, text, speaker.name});
    }

    // A robot speaks under its own name. If it stands in the ring, its portrait has the outfit that it wears there.
    Speaker Robot(Ptr<CharacterDetails> robot) const {
        if (!robot) return {};
        auto stands = std::ranges::find_if(fight_.m_opponentList, [&](auto& opponent) {
            return opponent->m_eName == robot->m_eNames && opponent->m_characterDetails;
        });
        if (stands != fight_.m_opponentList.end()) robot = (*stands)->m_characterDetails;
        return {ParseEnum(NameOf(robot->m_eNames), eSpeakerType::NONE), robot->GetCharacterIcon(),
                robot->GetNameDisplay()};
    }

    Speaker Find(const NarrationNode& node) const {
        const CharMasterCollection& robots = CharMasterCollection::Instance();
        switch (node.m_speakerType) {
            case eSpeakerType::Vesper_Lux:
                return {node.m_speakerType, "HostVesper", Localize("k_STORY_HOST_VESPER")};
            case eSpeakerType::Bruno_Volt:
                return {node.m_speakerType, "HostBruno", Localize("k_STORY_HOST_BRUNO")};
            case eSpeakerType::RIVAL: {
                Speaker rival = Robot(NextStoryFight().Rival());
                // Written lines of the generic kind are stored under RIVAL, because they fit every rival.
                if (!isGenerated_ && node.m_messageType >= eMessageType::GENERIC_1) rival.type = eSpeakerType::RIVAL;
                return rival;
            }
            case eSpeakerType::OPPONENT: {
                if (fight_.m_opponentList.empty()) return {};
                const OpponentData& opponent = *fight_.m_opponentList.front();
                return Robot(robots.GetCharacter(opponent.m_eName, opponent.m_eRarityType));
            }
            default: {
                bool surprise = fight_.m_fightType == eFightType::FIGHT_SURPRISE;
                Speaker guest = Robot(surprise ? robots.GetCharacter(fight_.m_surpriseID, fight_.m_surpriseRarity)
                                               : robots.GetCharacterByCharacterName(
                                                     ParseEnum(NameOf(node.m_speakerType), eCharacterNames::None)));
                guest.type = node.m_speakerType;
                return guest;
            }
        }
    }

    std::string Written(eSpeakerType speaker, eMessageType message) const {
        auto data = NarrationData::Shipped();
        const StoryLineData* story = data->GetStoryLineData(line_);
        std::string text;
        for (std::size_t i = 0; story && i < story->m_characterList.size(); ++i) {
            const CharacterNarrationData& character = story->m_characterList[i];
            for (const MessageData& said : character.m_messageData)
                if (character.m_speakerType == speaker && said.m_messageType == message &&
                    !said.m_listofMessageList.empty())
                    text = Random::Show.Pick(said.m_listofMessageList);
        }
        // Some lines have another text for tours (the extended stories).
        const std::string again = text + "_TOUR";
        return StoryModeManager::Instance().IsExtendedStory() && Localization::Has(again) ? again : text;
    }

    // The line of a speaker, or an empty text. `find` chooses one of the speaker's sets of lines.
    template <class Stories, class Find>
    std::string Drawn(const Stories& stories, eSpeakerType speaker, const NarrationNode& node, Find find) const {
        std::string text;
        if (stories.empty()) return text;
        std::size_t story = std::min(std::size_t(Number(line_)), stories.size() - 1);
        for (const auto& entry : stories[story].m_Details) {
            bool isRival = entry.m_SpeakerType == eSpeakerType::RIVAL && node.m_speakerType == eSpeakerType::RIVAL;
            if (entry.m_SpeakerType != speaker && !isRival) continue;
            auto lines = find(entry.m_Attributes);
            std::size_t number = std::size_t(Number(node.m_messageType));
            if (lines != entry.m_Attributes.end() && number < lines->m_MessageList.size())
                text = lines->m_MessageList[number];
        }
        return text;
    }

    std::string OfSeason(eSpeakerType speaker, const NarrationNode& node) const {
        int episode = story_.m_currentEpisodeIndex;
        auto category = episode == 0                                  ? NarrationCategory::Season_Intro
                        : episode == story_.m_currentSeasonLength - 1 ? NarrationCategory::Season_Outro
                                                                      : NarrationCategory::Season_Generic;
        return Drawn(SeasonNarrationData::Shipped()->m_Stories, speaker, node, [category](const auto& all) {
            return std::ranges::find(all, category, &SeasonNarrationAttributes::m_Category);
        });
    }

    std::string OfEpisode(eSpeakerType speaker, const NarrationNode& node) const {
        auto fits = [this](const EpisodeNarrationAttributes& lines) {
            return lines.m_FightType == fight_.m_fightType && lines.m_MatchType == fight_.m_matchType;
        };
        return Drawn(EpisodeNarrationData::Shipped()->m_Stories, speaker, node, [fits](const auto& all) {
            auto last = std::find_if(all.rbegin(), all.rend(), fits);  // later lines replace earlier ones
            return last == all.rend() ? all.end() : std::prev(last.base());
        });
    }
};

}  // namespace

std::vector<NarrationDataDisplay> PanelMenuNarration::GetNarrationData(const NodeFight& fight) {
    const StoryModeProgressionData* story = StoryModeProgressionData::Current();
    bool isWritten = ToLower(Localization::CurrentLanguage()).find("english") != std::string::npos;
    if (!story || !isWritten || story->m_currentLosingStreak > 0) return {};
    return Scene(fight).Lines();
}
