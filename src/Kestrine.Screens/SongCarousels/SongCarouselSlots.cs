using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.SongCarousels;

/// <summary>Shows one song at a time, in a single slot, or in two that take turns.</summary>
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

    /// <summary>Resets both slots, since an interrupted change may have left them half faded.</summary>
    public void InitialiseState()
    {
        if (!showElementA) return;
        foreach (var slot in new[] { elementA, elementB })
            if (slot && slot.Get<CanvasGroup>() is { } group) group.Alpha = 1;
        showElementA.Validate();
        showElementA.Setup();
    }
}
