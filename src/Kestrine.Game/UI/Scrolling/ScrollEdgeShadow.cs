namespace Kestrine.Game.UI.Scrolling;

/// <summary>The shadow at one end of a list, visible only while there is more content beyond that end.</summary>
public sealed class ScrollEdgeShadow : Component
{
    /// <summary>The length of hidden content at which the shadow is darkest.</summary>
    const float Distance = 60;

    [Authored] CanvasGroup group = null!;
    /// <summary>Whether the shadow lies at the list's lower end rather than its upper one.</summary>
    [Authored] bool isLowerEnd;

    ScrollView? view;

    protected override void OnCreated() => view = Object.GetInParents<ScrollView>(true);

    protected override void OnLateUpdate() => group.Alpha = Math.Clamp(GetHidden() / Distance, 0, 1);

    float GetHidden()
    {
        if (!view || view.Content is not { } content || !content) return 0;
        // Content that fits into the window is never hidden, whatever the scroll position says.
        var hidden = Math.Max(0, content.Height - view.Window.Height);
        return hidden * (isLowerEnd ? view.NormalizedPosition.Y : 1 - view.NormalizedPosition.Y);
    }
}
