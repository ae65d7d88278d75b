#pragma once

#include "engine/DateTime.h"
#include "engine/platform/PlatformService.h"

// The time as others have it, since players set their clocks to get gifts early.
class TimeService : public PlatformService {
public:
    TimeService() : PlatformService("TimeService") {}
    virtual Task<DateTime> Ask() = 0;  // in UTC, to the second

    static std::shared_ptr<TimeService> Online(std::string address);  // the date of any web server's answer
    static std::shared_ptr<TimeService> Device();                     // believes the device: for tests and scripted runs
};

DateTime ParseHttpDate(const std::string& text);  // "Sun, 06 Nov 1994 08:49:37 GMT"; throws a FormatError
