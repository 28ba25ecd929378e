using System.Collections;
using Quillon.UI.Pools;

namespace Kestrine.Game.UI.Objects;

/// <summary>Called for every copy that the pool creates, after the copy has been injected.</summary>
public interface IKestrinePoolingListener
{
    void OnKestrinePoolInstanceCreated(PooledGameObject instance);
}

/// <summary>Keeps injected copies of templates for reuse. A template has to be preloaded before copies can be taken.</summary>
public sealed class KestrinePooling : GameObjectPool, IDiDestroyedHandler, IPooledObjectFactory
{
    const string Channel = "Pooling";

    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly TesselAssetLoader tesselAssetLoader = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;

    readonly List<IKestrinePoolingListener> kestrinePoolingListeners = [];
    readonly Dictionary<string, TesselAssetObjectWrapper<Template>> loadedAssets = [];

    [Inject]
    void Listen()
    {
        Factory = this;
        InstanceCreated.Add(instance =>
        {
            for (var i = 0; i < kestrinePoolingListeners.Count; i++)
                kestrinePoolingListeners[i].OnKestrinePoolInstanceCreated(instance);
        });
    }

    public void OnDiDestroyed() => Dispose();

    public override void Dispose()
    {
        kestrinePoolingListeners.Clear();
        foreach (var loaded in loadedAssets.Values)
            loaded.Dispose();
        loadedAssets.Clear();
        base.Dispose();
    }

    SceneObject IPooledObjectFactory.Instantiate(SceneObject template, Vector3 worldPos, Quaternion worldRotation, SceneObject? parent)
    {
        var made = vantorFactory.InstantiateFromPrefab(template, parent)!;
        made.Position = worldPos;
        made.Rotation = worldRotation;
        return made;
    }

    public void AddPoolingListener(IKestrinePoolingListener? listener)
    {
        if (listener is not null)
            kestrinePoolingListeners.Add(listener);
    }

    public void RemovePoolingListener(IKestrinePoolingListener? listener)
    {
        if (listener is not null)
            kestrinePoolingListeners.Remove(listener);
    }

    public void PrePool(VantorAsset asset, int amount) => coroutineRunner.StartCoroutine(PrePoolCoroutine(asset, amount));

    /// <summary>Loads the prefab, and fills the pool up to this number of instances.</summary>
    public IEnumerator PrePoolCoroutine(VantorAsset asset, int amount)
    {
        if (!loadedAssets.ContainsKey(asset.id))
            yield return tesselAssetLoader.LoadObjectAsyncCoroutine<Template>(asset, result =>
            {
                // Another caller may have loaded the same asset meanwhile, or the pool may be gone.
                if (result.Object is { } loaded && !(IsAcceptingReturnedObjects && loadedAssets.TryAdd(asset.id, loaded)))
                    loaded.Dispose();
            });
        if (loadedAssets.TryGetValue(asset.id, out var template))
            PrePool(template.Object!.Original, amount, PrePoolMode.EnsureCapacity);
    }

    public SceneObject? TryGet(VantorAsset asset, SceneObject? parent = null, bool worldPositionStays = false) =>
        Find(asset, "TryGet") is { } template && TryGet(template.Original, parent, worldPositionStays) is { } instance && instance
            ? instance.Object : null;

    public T? TryGetC<T>(VantorAsset asset, SceneObject? parent = null, bool worldPositionStays = false) where T : Component
    {
        if (Find(asset, "TryGetC<T>") is not { } template) return null;
        if (template.Get<T>() is { } component && component) return TryGet(component, parent, worldPositionStays);
        Logger.WarnCh(Channel, "TryGetC<T> Can't convert PrePooled game object to", typeof(T), "for", asset.name);
        return null;
    }

    Template? Find(VantorAsset asset, string asked)
    {
        if (loadedAssets.TryGetValue(asset.id, out var loaded)) return loaded.Object;
        Logger.ErrorCh(
            Channel, 0, asked + " Can't pull asset from pool as it hasn't been PrePooled - id:", asset.id, ", name:", asset.name);
        return null;
    }
}

public static class PoolingServices
{
    /// <summary>
    /// Binds a pool to a context. Its unused instances are children of the context's object, so they exist as long as the context,
    /// whichever scenes are loaded.
    /// </summary>
    public static void BindPooling(this DiVantorContainer container, string sleepers = "SleepingPooledGameObjects") =>
        container.Bind<KestrinePooling>()
            .FromMethodInjected(_ => new() { SleptContainer = new(sleepers, container.Context.Object, active: false) }).Lazy();
}
