/*
 * Puts an entity together from its core data and child nodes, and turns changes of its state into
 * properties and effect requests. OnCreate attaches the nodes, Init then dresses the entity from
 * its config and magical list, and later calls go through coreProp, outlook and effect. Mode,
 * position and magical list live in coreData, so replacing that object changes them all at once.
 */
#include "data/EntityData.h"

#include "data/BaseCoreData.h"
#include "data/EffectData.h"
#include "data/EntityHandlers.h"
#include "data/OutLookData.h"
#include "data/PropData.h"
#include "data/StateData.h"

namespace Orvane {

namespace {
    const std::string& Find(const std::unordered_map<int32_t, std::string>& texts, int32_t key) {
        // Static, so that the reference returned for a missing key stays valid after the call.
        static const std::string none;
        auto found = texts.find(key);
        return found == texts.end() ? none : found->second;
    }
}

EntityData::EntityData(std::shared_ptr<BaseCoreData> core)
    : VxData(DataDefine::Root, false, false), coreData(std::move(core)) {
    // The parameter core has been moved from by now, so the id comes from coreData, which must not
    // be null.
    mID = coreData->id();
}

void EntityData::OnCreate() {
    AddData(coreData);
    AddNode(fadeHandler);
    AddNode(dieHandler);
    AddNode(createHandler);
    AddNode(delHandler);
    AddNode(flyHandler);
    AddNode(moveHandler);
    AddNode(rollHandler);
    AddNode(rotateHandler);
    AddNode(outlook);
    AddNode(effect);
    AddNode(stateData);
    AddNode(modelData);
    AddNode(coreProp);
    mCurProp = coreProp;
    storyData = coreProp->SetProp("isStory", 0);
    // Starting at true makes a first set_isInHide(false) count as a change and set the property,
    // while a first set_isInHide(true) returns at once.
    mIsInHide = true;
    isDead = false;
}

void EntityData::Loop() {
    VxData::Loop();
    if (coreProp && coreProp->IsNeedAsyn()) coreProp->DirtyData();
}

void EntityData::Init() {
    if (config.length()) outlook->set_curModel(config["modelId"].AsInt());
    set_magicalList(coreData->magicalList);
}

void EntityData::set_magicalList(std::vector<int32_t> list) {
    coreData->magicalList = std::move(list);
    // The list was moved into coreData, so the stored copy is parsed; the parameter no longer
    // holds it.
    outlook->ParseMagic(coreData->magicalList, true, true);
}

void EntityData::UpdatePropData() { isDead = coreProp->GetLongProp("hp") == 0; }
void EntityData::ParseProp(const ValueMap& values) {
    if (coreProp) coreProp->Parse(values);
}

void EntityData::SetMode(EntityMode mode) { coreData->mode = mode; }
EntityMode EntityData::GetMode() const { return coreData->mode; }
bool EntityData::IsSingleMode() const { return coreData->IsSingleMode(); }

bool EntityData::isForbid() const {
    switch (stateData->mState) {
        case EntityState::Die:
        case EntityState::Appear:
        case EntityState::DisAppear:
        case EntityState::Jump: return true;
        default: return false;
    }
}

void EntityData::set_isInHide(bool isHidden) {
    if (mIsInHide == isHidden) return;
    mIsInHide = isHidden;
    coreProp->SetProp("isInHade", isHidden);
}

void EntityData::Hide(bool isHidden) {
    Ref<EntityData> self = this;    // listeners may remove it
    coreProp->SetProp("hadeState", isHidden);
    if (self) coreProp->SetProp("visibleFlag", !isHidden);
    // In EffectData::Trigger the second id becomes dataParams[0] and isHidden dataParams[1]. Fade
    // isn't filtered there, so it is told for entities other than the hero, too.
    if (self) effect->Trigger({int32_t(SpecialEffect::Fade), id(), id(), isHidden});
}

// The caller passes the flag to change; whichever it is, its new value goes to the same
// isShowEffect property.
void EntityData::ChangeShowEffect(bool& field, bool isShown) {
    if (field == isShown) return;
    field = isShown;
    coreProp->SetProp("isShowEffect", isShown);
}

bool EntityData::IsSoulState() { return coreProp->GetKnownProp("isSoul", mSoulProp).IntWithVariation() == 1; }
bool EntityData::IsHideState() { return coreProp->GetKnownProp("hadeState", mHadeProp).mBoolValue; }
bool EntityData::IsVisibleFlag() { return coreProp->GetKnownProp("visibleFlag", mVisibleProp).mBoolValue; }
PosData* EntityData::GetPosData() const { return coreData->posData.get(); }

void EntityData::ReplaceCoreData(std::shared_ptr<BaseCoreData> core) {
    if (core == coreData) return;
    // The old core is held here until RemoveData is done with it, while coreData already shows the
    // new one. Before creation the exchange is enough, since OnCreate adds whatever coreData holds
    // then. mID isn't set again here.
    auto old = std::exchange(coreData, std::move(core));
    if (!mIsCreate) return;
    RemoveData(old.get());
    AddData(coreData);
}

void EntityData::ChangeMotion(int32_t state, std::string motion, std::string path) {
    mMotionDic[state] = std::move(motion);
    // An empty path keeps the one set earlier for this state; only RevertMotion drops it, together
    // with the motion.
    if (!path.empty()) mMotionPathDic[state] = std::move(path);
}

const std::string& EntityData::GetMotion(int32_t state) const { return Find(mMotionDic, state); }
const std::string& EntityData::GetMotionPath(int32_t state) const { return Find(mMotionPathDic, state); }

void EntityData::RevertMotion(int32_t state) {
    mMotionDic.erase(state);
    mMotionPathDic.erase(state);
}

}
