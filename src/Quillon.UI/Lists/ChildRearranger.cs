using System.Collections;

namespace Quillon.UI.Lists;

/// <summary>Moves an item of a list to another position, and shifts the items in between.</summary>
public sealed class ChildRearranger : Component
{
    /// <summary>Whether the first child is a template, and not an item.</summary>
    [Authored] bool prefabIsFirstItem = false;

    public int StartIndex => prefabIsFirstItem ? 1 : 0;
    public int NumChildren => Object.Children.Count - StartIndex;

    public int IndexOfChild(SceneObject child) => child.Parent == Object ? Math.Max(-1, child.SiblingIndex - StartIndex) : -1;

    bool IsItem(int index) => index >= 0 && index < NumChildren;

    public void MoveChildAtIndex(int index, int destinationIndex)
    {
        if (!IsItem(index) || !IsItem(destinationIndex)) return;
        Logger.Log($"Moving Child at index {index + StartIndex} to {destinationIndex + StartIndex}");
        Object.Children[index + StartIndex].SiblingIndex = destinationIndex + StartIndex;
    }

    public IEnumerator MoveChildAtIndexCoroutine(int index, int destinationIndex, float moveTime)
    {
        if (!IsItem(index) || !IsItem(destinationIndex))
            yield break;

        var from = index + StartIndex;
        var to = destinationIndex + StartIndex;
        var layout = Get<LayoutGroup>();
        if (layout)
            layout.Enabled = false;

        try
        {
            yield return from == to ? null : Slide(from, to, moveTime);
        }
        finally
        {
            if (layout)
                layout.Enabled = true;
        }
    }

    IEnumerator Slide(int from, int to, float moveTime)
    {
        Logger.Log($"Moving {(from < to ? "down" : "up")} from {from} to {to}");
        var items = Object.Children.Select(static child => child.Rect!).ToArray();
        var places = Array.ConvertAll(items, static item => item.AnchoredPosition);
        // In both directions, the moved item is drawn over the items that it passes.
        if (from < to) items[from].Object.SiblingIndex = to;
        var step = Math.Sign(to - from);
        for (var i = from; i != to; i += step)
            Move(i + step, i);
        yield return Move(from, to);
        if (items[from]) items[from].Object.SiblingIndex = to;

        Tween Move(int item, int place)
        {
            Logger.Log($"  Tweening from {places[item]} to {places[place]}");
            var rect = items[item];
            return Tweens.To(() => rect.AnchoredPosition, at => rect.AnchoredPosition = at, places[place], moveTime)
                .SetEase(Ease.OutQuad).SetOwner(rect);
        }
    }
}
