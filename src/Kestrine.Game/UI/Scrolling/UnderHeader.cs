namespace Kestrine.Game.UI.Scrolling;

/// <summary>The dark at an end of a list, there only while something lies beyond that end.</summary>
public sealed class UnderHeader : Component
{
    /// <summary>Scrolled so far, it is as dark as it gets.</summary>
    const float Distance = 60;

    [Authored] CanvasGroup group = null!;
    /// <summary>It lies at the list's lower end; if not, at its upper one.</summary>
    [Authored] bool isLowerEnd;

    ScrollView? view;

    protected override void OnCreated() => view = Object.GetInParents<ScrollView>(true);

    protected override void OnLateUpdate() => group.Alpha = Math.Clamp(GetHidden() / Distance, 0, 1);

    float GetHidden()
    {
        if (!view || view.Content is not { } content || !content) return 0;
        // What fits into its window is whole, wherever it lies there.
        var hidden = Math.Max(0, content.Height - view.Window.Height);
        return hidden * (isLowerEnd ? view.NormalizedPosition.Y : 1 - view.NormalizedPosition.Y);
    }
}
