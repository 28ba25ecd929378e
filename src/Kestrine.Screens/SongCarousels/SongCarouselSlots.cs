using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.SongCarousels;

/// <summary>Shows one song at a time, either in a single element, or in two elements that are used alternately.</summary>
public sealed class SongCarouselSlots
{
    [Authored] SongInfoElement? elementA = null, elementB = null;
    /// <summary>Its first state is on while <see cref="elementA"/> is visible, and off while <see cref="elementB"/> is visible.</summary>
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

    /// <summary>Resets both elements, since an interrupted animation may have left them half transparent.</summary>
    public void InitialiseState()
    {
        if (!showElementA) return;
        foreach (var slot in new[] { elementA, elementB })
            if (slot && slot.Get<CanvasGroup>() is { } group) group.Alpha = 1;
        showElementA.Validate();
        showElementA.Setup();
    }
}
