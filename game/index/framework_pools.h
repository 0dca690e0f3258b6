// The tables that the framework reads before anything else, in their order.
#pragma once

#include <vector>

class IDataPool;
class RecordType;

class FrameworkSettingDataPoolsInfo {
public:
    static const std::vector<IDataPool*>& GetDataPools();
    static const std::vector<const RecordType*>& GetDataTypes();
};
