using System.Collections;

namespace Kestrine.Game.UI.Objects;

public enum eLoadState { NotLoading, Loading, Loaded }

/// <summary>
/// An asset that is loaded once and shared by several users. A failed load isn't repeated until all users have released the asset.
/// </summary>
sealed class ObjectWrapperHolder<T>(TesselAssetLoader assetLoader, VantorAsset asset) : IDisposable where T : Asset
{
    readonly List<Action<T?>> loadCallbacks = [];
    TesselAssetObjectWrapper<T>? objectWrapper;
    int referenceCount;
    bool isDisposed;

    public eLoadState LoadState { get; private set; }

    public void Load(Action<T?>? callback)
    {
        referenceCount++;
        if (LoadState == eLoadState.Loaded)
        {
            callback?.Invoke(objectWrapper?.Object);
            return;
        }
        if (callback is not null)
            loadCallbacks.Add(callback);
        if (LoadState == eLoadState.Loading) return;
        LoadState = eLoadState.Loading;
        assetLoader.LoadObjectAsync<T>(asset, OnLoaded);
    }

    public IEnumerator LoadCoroutine(Action<T?>? callback)
    {
        Load(callback);
        while (LoadState != eLoadState.Loaded)
            yield return null;
    }

    void OnLoaded(ObjectLoadResult<TesselAssetObjectWrapper<T>> result)
    {
        // Set before the callbacks, since one of them may request the asset again.
        LoadState = eLoadState.Loaded;
        if (isDisposed)
        {
            result.Object?.Dispose();
            return;
        }
        if (result.IsError)
            Logger.ErrorCh("Loading", Logger.CreateErrorHash(result.Error), "Failed to load asset " + asset.id + ": " + result.Error);
        objectWrapper = result.Object;
        Action<T?>[] waiting = [.. loadCallbacks];
        loadCallbacks.Clear();
        foreach (var callback in waiting)
            callback(objectWrapper?.Object);
    }

    public bool IsWrapperForObject(T loaded) => objectWrapper?.Object is { } own && ReferenceEquals(own, loaded);

    /// <summary>Releases one reference. Returns true if it was the last one.</summary>
    public bool Release() => --referenceCount <= 0;

    public void Dispose()
    {
        isDisposed = true;
        objectWrapper?.Dispose();
        loadCallbacks.Clear();
    }
}
