// The life of a DTM.
#pragma once

#include <cstdint>

enum class DTMState : std::int32_t
{
    Up,
    NewCreated,
    NewEnabled,
    ExistingCreated,
    Running,
    Configured,
    GoingOffline,
    Online,
    GoingOnline,
    Destroyed,
    CommunicationSet,
    Zombie
};
