using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.SongCarousels;

/// <summary>Where one song at a time is seen: one slot that changes by itself, or two that take turns.</summary>
public sealed class SongCarouselSlots
{
    [Authored] SongInfoElement? elementA = null, elementB = null;
    /// <summary>Its first state shows slot A while it is on, and slot B while it is off.</summary>
    [Authored] FlowMultiToggle? showElementA = null;

    BeatmapTemplate? shown;
    bool isShowingElementA = true;

    public void Show(BeatmapTemplate beatmap)
    {
        var takesTurn = elementA && elementB && shown != null && shown != beatmap;
        shown = beatmap;
        if (takesTurn) isShowingElementA = !isShowingElementA;
        var slot = isShowingElementA ? elementA : elementB;
        if (slot) slot.Setup(beatmap);
        if (showElementA) showElementA[0] = isShowingElementA;
    }

    /// <summary>A change that was broken off may have left both half faded.</summary>
    public void InitialiseState()
    {
        if (!showElementA) return;
        foreach (var slot in new[] { elementA, elementB })
            if (slot && slot.Get<CanvasGroup>() is { } group) group.Alpha = 1;
        showElementA.Validate();
        showElementA.Setup();
    }
}
