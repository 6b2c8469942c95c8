#include "online/backend/OBLeague.h"

#include "online/backend/Reply.h"

OBLeague OBLeague::Read(const Json& league) {
    OBLeague read;
    read.league_id = Need(league, "league_id").Text();
    read.name = league["name"].Text(), read.description = league["description"].Text();
    read.start_time = DateTime::Parse(league["start_time"].Text()).value_or(DateTime());
    read.end_time = DateTime::Parse(league["end_time"].Text()).value_or(DateTime());
    read.start_time_timestamp = Need(league, "start_time_timestamp").Long();
    read.end_time_timestamp = league["end_time_timestamp"].Long();
    read.remaining_time = league["time_remaining"]["total_seconds"].Long(-1);
    for (const Json& block : league["config"].Items())
        if (block["config_data"].IsList())
            read.configs.push_back({block["config_type"].Text(), std::make_shared<const Json>(block["config_data"])});
    return read;
}
