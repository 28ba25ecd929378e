/*
 * Keeps one analysis of a mesh's shape per CacheName, made by the element itself on the first
 * request and shared by later ones until it is removed or dependency injection is torn down.
 */
namespace Kestrine.Play.Drawing;

/// <summary>Caches the data about a mesh's shape for all notes of the same kind.</summary>
public sealed class RhythmGameMeshElementCache : IDiDestroyedHandler
{
    readonly Dictionary<string, RhythmGameMeshElementCacheData> cache = [];

    public RhythmGameMeshElementCache(IDiDestroyer destroyer) => destroyer.AddDestroyable(this);

    public void OnDiDestroyed() => ClearAll();

    public RhythmGameMeshElementCacheData GetOrCreateCache(RhythmGameMeshElement element)
    {
        // Elements without a name are analysed on each call and never stored.
        if (element.CacheName.Length == 0) return element.Analyse();
        if (!cache.TryGetValue(element.CacheName, out var data))
            cache[element.CacheName] = data = element.Analyse();
        return data;
    }

    public void RemoveCache(RhythmGameMeshElement element) => cache.Remove(element.CacheName);
    public void ClearAll() => cache.Clear();
}
