#pragma once
#include <cstdint>
#include <memory>

namespace Orvane {

class BaseEntity;

// Creates the views of entities. Each kind has a line in EntityFactory.cpp.
class EntityFactory {
public:
    static std::shared_ptr<BaseEntity> Create(int32_t etype);    // an EntityType; null: it has no view
};

}
