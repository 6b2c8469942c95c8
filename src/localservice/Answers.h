#pragma once
#include "localservice/ServiceRoutes.h"
#include "online/backend/CallFields.h"
#include "online/backend/OBAppState.h"

// On<Credit>() turns the function "QV_Wallet Credit(State& state, const CreditWallet& call)" into a route. The function
// returns the record that the client reads, or that record as Json.
namespace localservice {

template <class T>
T ValueOf(const std::string& name, const std::string& text) {
    if constexpr (std::is_same_v<T, std::string>) return text;
    else if constexpr (engine::json::IsOptional<T>::value) return ValueOf<typename T::value_type>(name, text);
    else if constexpr (std::is_arithmetic_v<T>) {
        if (auto value = engine::ReadDouble(text)) return T(*value);
    } else if (auto value = engine::FromJson<T>(text)) {
        // A longer list would make the requests of all other players wait.
        constexpr std::size_t Longest = 1000;
        if constexpr (requires { value->push_back({}); })
            if (value->size() > Longest) throw Refusal{-40, "E_BAD_FIELD", name + " is too long"};
        return *std::move(value);
    }
    throw Refusal{-40, "E_BAD_FIELD", name + " can't be read"};
}

inline std::vector<OBAppStateEntry> EntriesOf(const OBAppState& sent) {
    if (!sent.IsWhole()) throw Refusal{-130004, "E_STORAGE_CHECKSUM", "the data arrived damaged"};
    auto entries = ValueOf<std::vector<OBAppStateEntry>>("states", sent.states);
    if (std::ranges::any_of(entries, [](auto& entry) { return entry.key.empty(); }))
        throw Refusal{-40, "E_BAD_FIELD", "states has an entry without a key"};
    return entries;
}

template <class Asked>
Asked Read(const Call& call) {
    Asked asked{};
    HttpFields rest = call.fields;
    callfields::ForEach(asked, [&]<class T>(std::string_view field, T& value) {
        std::string name(field);
        if constexpr (callfields::Map<T>) {
            const std::string prefix = callfields::PrefixOf<T>();
            std::erase_if(rest, [&](auto& sent) {
                if (!sent.first.starts_with(prefix)) return false;
                value[sent.first.substr(prefix.size())] = ValueOf<typename T::mapped_type>(sent.first, sent.second);
                return true;
            });
        } else if constexpr (std::is_same_v<T, Repeated>) {
            static_cast<std::vector<std::string>&>(value) = call.All(name);
            std::erase_if(rest, [&](auto& sent) { return sent.first == name; });
        } else if (int place = callfields::PlaceOf(name, Asked::Way.path); place >= 0) {
            value = ValueOf<T>(name, call.parts.at(std::size_t(place)));
        } else if (auto sent = std::ranges::find(rest, name, &HttpFields::value_type::first); sent != rest.end()) {
            value = ValueOf<T>(name, sent->second);
            rest.erase(sent);
        }
    });
    return asked;
}

template <auto Answer, class Reply, class Asked>
Route On(Reply (*)(State&, const Asked&)) {
    static const std::string path = [] {  // "wallet/{mode}/{id}" becomes "wallet/*/*"
        std::string open;
        for (const std::string& part : Split(Asked::Way.path, '/'))
            open += (open.empty() ? "" : "/") + (part.starts_with('{') ? "*" : part);
        return open;
    }();
    return {Asked::Way.type == GET ? "GET" : "POST", path, [](State& state, const Call& call) {
                const Asked asked = Read<Asked>(call);
                if constexpr (!requires { Asked::IsPublic; }) {
                    if constexpr (requires { UserId(asked.user); }) state.RequireCaller(asked.user);
                    else if constexpr (requires { UserId(asked.owner); }) state.RequireCaller(asked.owner);
                    else if constexpr (requires { asked.mode, asked.id; }) state.RequireCaller({asked.mode, asked.id});
                }
                Json answer;
                if constexpr (std::is_same_v<Reply, Json>) answer = Answer(state, asked);
                else answer = engine::ToJson(Answer(state, asked));
                return Asked::Way.answer.empty() ? answer : Json::Object({{std::string(Asked::Way.answer), answer}});
            }};
}
template <auto Answer>
Route On() {
    return On<Answer>(Answer);
}

}  // namespace localservice
