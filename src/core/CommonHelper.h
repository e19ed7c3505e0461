#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Clock.h"
#include "base/Task.h"
#include "base/Value.h"
#include "base/Vector.h"

namespace Orvane {

class AnimationClip;
class Collider;
class Material;
class RectTransform;
class RenderTexture;
class SceneObject;
class Sprite;
class Texture2D;
class Transform;
enum class PixelFormat : uint8_t;
enum class Platform;
template <class T> class Asset;

enum class SetParentStyle { KeepWorldTransform, KeepLocalTransform, ResetLocal };

// Helpers for paths, files, archives, scene objects and the first dialogs. Paths are joined by "/"; one that contains
// "://" is a URL, as the package's path on a phone.
class CommonHelper {
public:
    static constexpr char separatorChar = '/';
    static constexpr const char* RESHOUSE = "Assets/ResHouse";
    static const int32_t SIMPLE_KEY;                  // the byte of VxSimpleEncrypt; a setting of the build
    static inline const DateTime START_DATETIME{};    // 1970

    // Paths, as texts.
    static std::string PathCombine(const std::vector<std::string>& strs);    // "/" between those that aren't empty
    static std::string CombinePath(std::string_view path1, std::string_view path2) {
        return ContactStr(path1, "/", path2);
    }
    static std::string CombinePath(std::string_view path1, std::string_view path2, std::string_view path3);
    static std::string CombinePath(std::string_view path1, std::string_view path2, std::string_view path3,
                                   std::string_view path4);
    static std::string CombineTwoPath(std::string_view path1, std::string_view path2) {
        return CombinePath(path1, path2);
    }
    static std::string Contact(std::string_view str1, std::string_view str2) { return ContactStr(str1, str2); }
    static std::string ContactStr(std::string_view str1, std::string_view str2, std::string_view str3 = {},
                                  std::string_view str4 = {});
    static std::string StandardizePath(std::string_view path);    // "/" for every "\"
    static std::string GetFileName(std::string_view filePath, bool includeExt);
    static std::string GetLocalFileWWWURL(const std::string& localFullURL);    // a file URL, unless it is a URL
    static bool IsAssetPath(std::string_view path) { return path.starts_with("Assets"); }
    static std::string AbsolutePathToAssetPath(const std::string& absolutePath);
    static std::string AssetPathToAbsolutePath(std::string_view assetPath);
    static bool IsImageExtension(std::string_view extension);

    // Folders of the package and of the device.
    static std::string GetPlatformFolderName(Platform platform);
    static std::string GetAppABPath(bool considerPlatform);
    static std::string GetExternalABPath(bool considerPlatform);
    static std::string GetExternalDataPath();
    // The file on the device, or, when there is none, that of the package.
    static std::string ReadAssetTxtFile(const std::string& relativePath, bool considerPlatform);

    // Files. What can't be read is logged, and gives an empty text or nothing. A URL is read at once, and blocks the
    // caller.
    static std::string ReadTxtFile(const std::string& path);
    static std::optional<Bytes> ReadBytesFile(const std::string& path);           // below the data folder
    static std::optional<Bytes> ReadBinFile(const std::string& path);             // a URL gives nothing
    static Task<> ReadBytes(std::string path, Delegate<void(Bytes)> callback);    // not called on failure
    static void WriteTxtFile(const std::string& path, std::string_view text);
    static std::string GetMD5Code(const Bytes& buffer, size_t count);    // upper-case
    static std::optional<std::string> GetFileMD5(const std::string& filePath);
    static float GetMB(int64_t size) { return float(size) / 1048576; }
    static float GetKB(int64_t size) { return float(size) / 1024; }

    // Folders. Failures are logged.
    // As "/sub/b.lua".
    static std::vector<std::string> GetAllFiles(const std::string& sPath, std::string_view sMatch);
    static std::vector<std::string> GetAllFileFullPaths(const std::string& sPath);
    static void CopyDir(const std::string& sourceDirPath, const std::string& destDirPath, bool clear = false);
    static bool DeleteDirectory(const std::string& dirPath, int32_t tryCount);
    static bool ClearDirectory(const std::string& dirPath, bool makeSureExists);
    static void DelectDir(const std::string& srcPath);    // empties it

    // XOR of each byte with SIMPLE_KEY, for the package's configuration files. It is no protection. Both do the same.
    static void VxSimpleEncrypt(Bytes& data, size_t len);
    static void VxSimpleDecrypt(Bytes& data, size_t len) { VxSimpleEncrypt(data, len); }

    // Archives. One with a path that leads out of the folder fails.
    static int32_t VxExtract7z(const std::string& inPath, const std::string& outDir);             // 0: done
    static int32_t VxExtract7ZIP(const std::string& inputPath, const std::string& outputPath);    // 1: done
    static int32_t DecompressBuffer7z(const Bytes& bytes, Bytes& unCompressByte);                 // 1: done
    static Bytes DecompressBuffer(const Bytes& bytes);                                            // empty on failure
    static Bytes CompressBuffer(const Bytes& bytes);

    // The web.
    static std::string GetUrlWithTimestamp(std::string_view url);    // another one each time, so that no cache answers
    static Task<> CheckInternetConnectionWithTimestamp(std::string url, int32_t timeoutSeconds,
                                                       Delegate<void(bool)> callback);

    static std::string GetStackTraceInfo();    // a line for each caller, the nearest first; LogHelper.cpp has it

    // Scene objects. A missing one does nothing and gives null.
    // Parents before their children.
    static void ForEachChildren(SceneObject* obj, const Delegate<void(SceneObject*)>& action, bool includeRoot);
    static void ForEachChildren(SceneObject* obj, const std::string& url,
                                const Delegate<void(SceneObject*, std::string)>& action, bool includeRoot);
    template <class T, class Object> static T* AddComponent(Object* go) { return go->template GetOrAddComponent<T>(); }
    static SceneObject* TransformFind(SceneObject* go, std::string_view childPath);    // the path begins with its name
    // Active ones.
    static void FindObjectsWithTag(SceneObject* go, std::vector<SceneObject*>& resultGOs, std::string_view tag);
    static Transform* FindChild(Transform* t, std::string_view childName);                     // at any depth
    static std::vector<Transform*> FindChildList(Transform* t, std::string_view childName);    // active ones
    static void SetParent(Transform* t, Transform* parent, SetParentStyle style);
    static void ResetTransform(Transform* t, bool changeScale);
    // With all below, but leaves out what is below an object that has this layer already.
    static void SetGOLayer(Transform* t, int32_t layer);
    static void DestroyChildren(Transform* t, bool immediate);
    // Of a class in the ClassRegistry; null for another, and when it doesn't take the parameters.
    static Value CreateInstance(const std::string& className, const ValueList* parameters,
                                const std::string& nameSpace);
    static std::vector<Asset<AnimationClip>> GetAnimationClips(const SceneObject& go);
    // The nearest point of the navigation mesh.
    static Vector3 GetGroundPosition(const Vector3& sourcePos, float maxDistance);
    // Whether another capsule stands in the way; then `fixPos` is where the object has to stop, or slides to.
    static bool IsRaycastOtherCollider(const Collider& centerCollider, const Vector3& direction, float distance,
                                       Vector3& fixPos, bool isSlide);

    // Drawing.
    enum class ShaderPropertyType { Texture, Color, Vector, Float };
    static Vector4 GetSpriteUVRect(const Sprite& sprite);    // x, y, width and height, from 0 to 1
    static void CopyMaterialProperty(Material& material, const Material& initialMaterial,
                                     const std::string& propertyName, ShaderPropertyType propertyType);
    static Asset<RenderTexture> GetTemporaryRenderTexture(int32_t width, int32_t height, int32_t depthBuffer,
                                                          PixelFormat format);    // at most 2560 wide

    // The interface, before there are scripts.
    static SceneObject* GetLoadingUICameraGO();
    static void DestroyScriptObj();
    static SceneObject* GetUIPopupParent();    // below the camera that draws last
    // Calls `action` on OK and `cancelAction` on Cancel; without a cancelAction there is no such button. The panel is
    // destroyed before the call, unless `dontDestroy`.
    static SceneObject* ShowMsgPanel(std::string text, Delegate<void()> action, Delegate<void()> cancelAction = {},
                                     bool dontDestroy = false, std::string okStr = {}, std::string cancelStr = {});
    static SceneObject* ShowClickableMask(Delegate<void()> action);    // invisible, over the whole screen
    static Task<> WaitForConfirm(std::string tips, Delegate<void()> sureFunc = {});
    static Task<> CountdownConfirm(std::string tips, int32_t seconds, Delegate<void()> sureFunc);
    static void SetEventSystemInputEnabled(bool enabled);

    static void SetSameRateScreenBg(RectTransform* rt);             // covers the loading background
    static void SetAssemblyLengthAdaptScreen(RectTransform* rt);    // sets only the width
    static void SetSizeFitScreen(RectTransform* rt, bool needHeight);
    static void SetSizeFullScreen(RectTransform* rt);

    // Pictures; null when there is none, or a damaged one.
    static Asset<Sprite> ReadSpriteFile(const std::string& path);    // also of a URL; blocks the caller
    static Asset<Texture2D> ReadTextureFile(const std::string& path);
    static Task<Asset<Texture2D>> ReadTextureFileAsync(std::string path);    // or of a URL
};

}
