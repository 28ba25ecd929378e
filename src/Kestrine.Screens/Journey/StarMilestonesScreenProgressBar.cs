namespace Kestrine.Screens.Journey;

/// <summary>
/// A line behind all places, lit as far as the player has come. For templates whose places don't draw the road themselves.
/// </summary>
public sealed class StarMilestonesScreenProgressBar : UIElement
{
    /// <summary>The ends of a line that continues beyond the window, as fractions of the window's height.</summary>
    const float Below = -0.2f, Above = 1.1f;

    [Inject] readonly StarMilestonesScreenModel model = null!;

    [Authored] StarMilestonesScreenListElement listElement = null!;
    /// <summary>
    /// The parent of the line's two images, as large as the list's window. This class only sets the height of the images.
    /// </summary>
    [Authored] UIRect progressParentTransform = null!;
    [Authored] UIRect? progressBackgroundImage = null, progressBarImage = null;

    // The bar is updated after the list has scrolled. Otherwise it would lag a frame behind the road.
    [Inject]
    void Listen() => listElement.GetFlowList().AddLateUpdateCompleteCallback(UpdateProgressBar);

    void UpdateProgressBar()
    {
        if (listElement.Configs.Count == 0) return;
        var height = Math.Max(1, progressParentTransform.Area.Size.Y);
        var offset = listElement.GetScrollOffset();
        var entries = model.EntryData;
        var last = (int)MathF.Floor(model.ShownProgress);
        var begin = GetShare(0, ElementYPositionType.Center);
        if (begin < 0) begin = Below;
        var isAtEnd = last == entries.Count - 1;
        var lit = isAtEnd ? GetShare(last, ElementYPositionType.Bottom) : float.Lerp(
            GetShare(last, ElementYPositionType.Top), GetShare(last + 1, ElementYPositionType.Bottom), model.ShownProgress - last);
        Stretch(progressBarImage, Math.Clamp(lit, 0, Above));
        Stretch(progressBackgroundImage, isAtEnd ? Math.Clamp(GetShare(last, ElementYPositionType.Center), 0, 1) : 1);

        // A negative index stands for the beginning of the road.
        float GetShare(int index, ElementYPositionType point) =>
            ((index < 0 ? 0 : listElement.GetYPositionOfMilestone(entries[index].MilestoneGroup, point)) + offset) / height;

        void Stretch(UIRect? line, float end)
        {
            if (line)
            {
                line.AnchorMin = line.AnchorMin with { Y = Math.Min(begin, Above) };
                line.AnchorMax = line.AnchorMax with { Y = end };
            }
        }
    }
}
