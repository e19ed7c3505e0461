#include "entities/BaseEntity.h"

#include "base/Text.h"
#include "components/VxAnimation.h"
#include "components/VxAudio.h"
#include "components/VxEffect.h"
#include "components/VxHud.h"
#include "components/VxMaterial.h"
#include "components/VxModel.h"
#include "components/VxMove.h"
#include "components/VxName.h"
#include "components/VxState.h"
#include "components/VxTrack.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/SceneHelper.h"
#include "core/DataBehaviour.h"
#include "core/LogHelper.h"
#include "core/PositionTween.h"
#include "data/BaseCoreData.h"
#include "data/EntityData.h"
#include "data/OutLookData.h"
#include "data/PropData.h"
#include "data/StateData.h"
#include "engine/objects/Fetch.h"
#include "engine/system/App.h"
#include "hud/HUDTitleRender.h"
#include "resources/ConfigHelper.h"

namespace Orvane {

BaseEntity::BaseEntity() = default;
BaseEntity::~BaseEntity() = default;

void BaseEntity::Construct() {
    InitComponent();
    InitListener();
}

void BaseEntity::InitComponent() {
    mMaterial = AddCom(Make<VxMaterial>());
    mListener = AddCom(Make<VxListener>());
    mAudio = AddCom(Make<VxAudio>());
    mAnimation = AddCom(Make<VxAnimation>());
    mMove = AddCom(Make<VxMove>());
    mTrack = AddCom(Make<VxTrack>());
    mHud = AddCom(Make<VxHud>());
    mModel = AddCom(CreateModel());
    mEffect = AddCom(Make<VxEffect>());
}

std::shared_ptr<VxModel> BaseEntity::CreateModel() { return Make<VxModel>(); }

void BaseEntity::InitListener() {
    for (auto& com : mComList) com->AddEventListener(mListener);
}

void BaseEntity::set_id(int64_t id) {
    mId = id;
    SceneObject* object = GetGameObject();
    if (auto* data = object ? object->GetComponent<DataBehaviour>() : nullptr) data->id = id;
}

void BaseEntity::UpdateComponentId() {
    for (auto& com : mComList) com->SetID(id());
}

EntityMode BaseEntity::mode() const { return mEntityData ? mEntityData->GetMode() : EntityMode::NONE; }
bool BaseEntity::mIsNetwork() const { return !mEntityData || !mEntityData->IsSingleMode(); }
SceneObject* BaseEntity::GetGameObject() const { return mModel ? mModel->gameobject() : nullptr; }
Transform* BaseEntity::transform() const { return mModel ? mModel->transform() : nullptr; }
Vector3 BaseEntity::forward() const { return mModel ? mModel->forward() : Vector3(); }
Vector3 BaseEntity::position() const { return mModel ? mModel->position() : Vector3(); }

VxComponent* BaseEntity::GetComponent(std::string_view comp) const {
    for (auto& com : mComList)
        if (com->name() == comp) return com.get();
    return nullptr;
}

void BaseEntity::InitData(std::shared_ptr<EntityData> data) {
    mEntityData = std::move(data);
    GenEntityConfig();
    mType = mEntityData->coreData->etype;
    mEntityData->config = mConfigData.config;
    if (mModel) mModel->SetIntialTransform(mEntityData->coreData->position(), mEntityData->coreData->rotation);
}

void BaseEntity::Init() {
    PropData& prop = *mEntityData->coreProp;
    VxObject::Init();
    UpdateShadow();
    PauseSM(false);
    prop.SetProp("visibleFlag", true);
    mJumpProp = prop.GetProp("jumpId");
    AddData(DataDefine::Root, Value(Ref<EntityData>(mEntityData.get())));
    for (auto& com : mComList) {
        com->SetID(id());
        com->Create();
    }
    if (mAnimation && prop.GetIntProp("isStory") == 1) mAnimation->set_alwaysActive(true);

    // Bound after the components exist: these listeners may be called at once, and load the model.
    prop.GetProp("isInHade")->Bind(Bind<&BaseEntity::OnInHideChange>(this));
    mEntityData->coreData->behitBox->Bind(Bind<&BaseEntity::OnBehit>(this));
    mEntityData->outlook->Bind(Bind<&BaseEntity::OnChangeOutLook>(this));
    mEntityData->rotateHandler->Bind(Bind<&BaseEntity::OnRotateChange>(this));
    mEntityData->moveHandler->Bind(Bind<&BaseEntity::OnMove>(this));
    mEntityData->flyHandler->Bind(Bind<&BaseEntity::OnFly>(this));
    mEntityData->effect->Bind(Bind<&BaseEntity::OnEffectChange>(this));

    // The components have registered in Create, so they are called before the entity. The bus drops all listeners in
    // its UnInit.
    mListener->AddEvent(ComEvent::MODEL_CHANGE_EVENT, Bind<&BaseEntity::OnGameObjectChanged>(this));
    mListener->AddEvent(ComEvent::MODEL_RELEASE_EVENT, Bind<&BaseEntity::OnModelRelease>(this));
    mListener->AddEvent(ComEvent::MATERIALS_READ_EVENT, Bind<&BaseEntity::OnMaterialsRead>(this));
    mListener->AddEvent(ComEvent::MOTION_KEY_EVENT, Bind<&BaseEntity::OnMotionKey>(this));
    mListener->AddEvent(ComEvent::MOTION_PLAY_END_EVENT, Bind<&BaseEntity::OnMotionPlayOver>(this));
    mListener->AddEvent(ComEvent::MOTION_BREAK_EVENT, Bind<&BaseEntity::OnMotionBreak>(this));
    mListener->AddEvent(ComEvent::STATE_CHANGE_EVENT, Bind<&BaseEntity::OnStateChange>(this));
    mListener->AddEvent(ComEvent::MOVE_POINT_END_EVENT, Bind<&BaseEntity::OnMovePointEnd>(this));
    mListener->AddEvent(ComEvent::MOVE_DIR_END_EVENT, Bind<&BaseEntity::OnMoveDirEnd>(this));
    mListener->AddEvent(ComEvent::TRACK_ON_FORWARD, Bind<&BaseEntity::OnForward>(this));
    mListener->AddEvent(ComEvent::EFFECT_CREATE_EVENT, Bind<&BaseEntity::OnCreateBehitEffect>(this));
    mListener->AddEvent(ComEvent::SPECIAL_EFFECT_CREATE_EVENT, Bind<&BaseEntity::OnCreattSpecialEffect>(this));
    mListener->AddEvent(ComEvent::FADED_EVENT, Bind<&BaseEntity::OnFaded>(this));
    mListener->AddEvent(ComEvent::MOTION_LOAD_COMPELTE, Bind<&BaseEntity::OnMotionLoadCompelte>(this));

    // Kept alive, since a listener of its nodes may remove the entity.
    std::shared_ptr<EntityData> data = mEntityData;
    data->Init();
}

void BaseEntity::Uninit() {
    if (!mEntityData) return;
    std::shared_ptr<EntityData> data = mEntityData;
    VxObject::Uninit();
    OnDelFollowEntity();
    if (data != mEntityData) return;    // a listener has given the entity other data

    mEntityData->coreProp->GetProp("isInHade")->UnBind(Bind<&BaseEntity::OnInHideChange>(this));
    mEntityData->coreData->behitBox->UnBind(Bind<&BaseEntity::OnBehit>(this));
    mEntityData->outlook->UnBind(Bind<&BaseEntity::OnChangeOutLook>(this));
    mEntityData->rotateHandler->UnBind(Bind<&BaseEntity::OnRotateChange>(this));
    mEntityData->moveHandler->UnBind(Bind<&BaseEntity::OnMove>(this));
    mEntityData->flyHandler->UnBind(Bind<&BaseEntity::OnFly>(this));
    mEntityData->effect->UnBind(Bind<&BaseEntity::OnEffectChange>(this));
    // The bus is destroyed last: the other components still remove their listeners from it.
    for (auto& com : mComList)
        if (com.get() != mListener) com->Destroy();
    mListener->Destroy();

    StopMoveTween();
    mEntityData = nullptr;
    mJumpProp = nullptr;
    mStateMotion.clear();
    mConfigData = {};
    mModelConfig = mMotionConfig = {};
    mActionListConfig = mExtraActionListConfig = {};
    mActionModel = 0;
    mExtraNamePos = mTweenEndPos = {};
    mMoveData = {};
    mInView = mMotionReady = mIsTranslucent = false;
    mBodyEffect.clear();
    mBodyEffectRecord.clear();
    followMoveEffectId = 0;
    mFollowinterval = 0;
    mFollowMaxInterval = 10;
    EndLife();
}

void BaseEntity::FetchParts() const {
    for (auto& com : mComList) Fetch(com.get());
    Fetch(mEntityData.get());
}

void BaseEntity::Loop() {
    if (EntityData* data = mEntityData.get()) {
        set_inView(data->isInView || data->IsSingleMode() || data->IsHideState() || data->IsSoulState());
        for (size_t i = 0; i < mComList.size(); ++i) {
            VxComponent& com = *mComList[i];
            com.set_inView(inView());
            com.set_inHide(data->isInHide());
            com.Step();
            if (mEntityData.get() != data) return;    // a listener has removed the entity
        }
        if (mModel) {
            data->coreData->set_position(mModel->position());
            data->coreData->set_forward(mModel->forward());
            data->coreData->rotation = mModel->rotation();
        }
    }
    TweenLoop(mMoveTween.get());
    TweenLoop(mPosTween.get());
    if (!mMove || !mMove->IsMove() || !SceneHelper::GetIsShowFollow()) {
        mFollowinterval = 0;
    } else if (followMoveEffectId != 0 && (mFollowinterval += App::frameWeight()) >= float(mFollowMaxInterval)) {
        mFollowinterval = 0;
        SceneHelper::PlaySceneEffect(followMoveEffectId, position(), 0, false, false, mModel->rotation());
    }
}

void BaseEntity::LateLoop() { UpdateName(); }

bool BaseEntity::IsShowName() {
    return mJumpProp && mEntityData->isInView && mJumpProp->GetIntValue() == 0 && transform() &&
           !IsStateOn(EntityState::Appear);
}

Vector3 BaseEntity::GetNamePos() const { return position(); }

void BaseEntity::UpdateName() {
    if (!mModel || !mJumpProp) return;
    bool isShown = IsShowName();
    if (mName) {
        mName->SetVisible(isShown);
        if (isShown) mName->UpdatePos(GetNamePos());
    }
    if (GlobalContext::hudTitleRender) GlobalContext::hudTitleRender->SetTitleActive(id(), isShown);
    mModel->SetShadowVisible(isShown && mIsActive);
}

void BaseEntity::AddHudRelation(int32_t hudInstanceId) {
    if (mHud) mHud->AddRelation(hudInstanceId);
}
void BaseEntity::ClearHudRelations() {
    if (mHud) mHud->ClearRelations();
}
void BaseEntity::ChangeNameRelation(bool addOrRemove) {
    if (mName) mName->ChangeRelation(addOrRemove);
}

int32_t BaseEntity::GetCurState() const { return mState ? mState->GetCurState() : int32_t(EntityState::Stand); }
// Listeners may have removed the entity in the middle of a call. Without data nothing is set, or the next entity that
// reuses this object would begin with it.
void BaseEntity::SetCurState(int32_t state) {
    if (mState && mEntityData) mState->SetCurState(state);
}
bool BaseEntity::IsStateOn(int32_t state) const { return mState && mState->GetCurState() == state; }
void BaseEntity::SetParamValue(int32_t name, FuncParamHandler value) {
    if (mState && mEntityData) mState->SetParamValue(name, std::move(value));
}
void BaseEntity::SetLongParam(int32_t name, int64_t value) {
    if (mState && mEntityData) mState->SetParamValue(name, value);
}
void BaseEntity::SetBoolParam(int32_t name, bool value) {
    if (mState && mEntityData) mState->SetParamValue(name, value);
}
bool BaseEntity::GetBoolValue(int32_t name) const { return mState && mState->GetBoolValue(name); }
void BaseEntity::AddData(std::string name, Value value) {
    if (mState) mState->AddData(std::move(name), std::move(value));
}
void BaseEntity::PauseSM(bool enable) {
    if (mState) mState->Pause(enable);
}

}
