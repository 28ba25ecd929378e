/*
 * Reorders list items by sibling index, either at once or with the items sliding to their new
 * places. The animated move reorders first, then tweens each shifted item to the position its new
 * index held before. Callers count items without the template, and StartIndex converts that to a
 * child index.
 */
using System.Collections;
using Vantor.Animation;

namespace Kestrine.Game.UI.Scrolling;

/// <summary>Moves an item of a list to another place, and lets the others make room.</summary>
public sealed class ChildRearranger : Component
{
    /// <summary>The first child is a template and no item.</summary>
    [Authored] bool prefabIsFirstItem = false;

    public int StartIndex => prefabIsFirstItem ? 1 : 0;
    public int NumChildren => Object.Children.Count - StartIndex;

    /// <summary>
    /// Gives -1 for the template too, since its sibling index 0 minus 1 is -1.
    /// </summary>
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
        if (!IsItem(index) || !IsItem(destinationIndex) || index == destinationIndex)
            yield break;
        var layout = Get<LayoutGroup>();
        var places = Object.Children.Select(static child => child.Rect!.AnchoredPosition).ToArray();
        if (layout)
            layout.Enabled = false;
        try
        {
            MoveChildAtIndex(index, destinationIndex);
            // Only this span changes index. With a template, moving item 1 to 3 spans children 2
            // to 4: the moved one slides to places[4], the two it passed to places[2] and
            // places[3].
            var (first, last) = (Math.Min(index, destinationIndex) + StartIndex, Math.Max(index, destinationIndex) + StartIndex);
            Tween? move = null;
            for (var i = first; i <= last; i++)
            {
                var rect = Object.Children[i].Rect!;
                move = Tweens.To(
                    () => rect.AnchoredPosition, at => rect.AnchoredPosition = at, places[i],
                    moveTime).SetEase(Ease.OutQuad).SetOwner(rect);
            }
            // The tweens share one duration, so waiting for the last covers them all.
            yield return move;
        }
        finally
        {
            if (layout)
                layout.Enabled = true;
        }
    }
}
