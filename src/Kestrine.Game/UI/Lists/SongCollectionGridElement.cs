using System.Collections;

namespace Kestrine.Game.UI.Lists;

/// <summary>Fills a layout with an element for each item: all at once, or one per frame if there are many.</summary>
/// <typeparam name="T">Type of the elements.</typeparam>
/// <typeparam name="Y">Type of the items that they show.</typeparam>
/// <param name="vantorFactory">Creates the elements. If null, they aren't injected.</param>
public sealed class SongCollectionGridElement<T, Y>(VantorFactory? vantorFactory, ICoroutineRunner runner) where T : Component
{
    readonly List<T> elements = [];
    Routine? filling;

    public IReadOnlyList<T> Elements => elements;

    /// <param name="elementPrefab">The template of the elements, which is a hidden child of the layout.</param>
    /// <param name="onElementCreated">Sets up a new element.</param>
    public void Setup(IEnumerable<Y> beatmaps, T elementPrefab, Action<T, Y> onElementCreated, bool staggerCreationOverFrames = false)
    {
        Clear();
        elementPrefab.Object.Active = false;
        var creation = Create(beatmaps, elementPrefab, onElementCreated);
        if (staggerCreationOverFrames) filling = runner.StartCoroutine(creation);
        else
            while (creation.MoveNext()) { }
    }

    public void Clear()
    {
        runner.StopCoroutine(filling);
        foreach (var element in elements)
            if (element) element.Object.Destroy();
        elements.Clear();
    }

    IEnumerator Create(IEnumerable<Y> beatmaps, T elementPrefab, Action<T, Y> onElementCreated)
    {
        foreach (var beatmap in beatmaps)
        {
            if (!elementPrefab) yield break;
            var layout = elementPrefab.Object.Parent;
            var element = vantorFactory is null
                ? elementPrefab.Object.Instantiate(layout).Get<T>()! : vantorFactory.InstantiateFromPrefab(elementPrefab, layout)!;
            element.Object.Active = true;
            onElementCreated(element, beatmap);
            elements.Add(element);
            yield return null;
        }
    }
}
