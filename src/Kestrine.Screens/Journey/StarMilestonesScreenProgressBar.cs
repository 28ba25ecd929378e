namespace Kestrine.Screens.Journey;

/// <summary>For a road whose places have no stretch of their own: one line behind all of them, lit as far as the player has come.</summary>
public sealed class StarMilestonesScreenProgressBar : UIElement
{
    /// <summary>Shares of the window's height. A line that goes on beyond the window ends there.</summary>
    const float Below = -0.2f, Above = 1.1f;

    [Inject] readonly StarMilestonesScreenModel model = null!;

    [Authored] StarMilestonesScreenListElement listElement = null!;
    /// <summary>The parent of the two images below, as large as the list's window. Only the images' heights are set here.</summary>
    [Authored] UIRect progressParentTransform = null!;
    [Authored] UIRect? progressBackgroundImage = null, progressBarImage = null;

    // If it moved any earlier, the bar would lag a frame behind the road.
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
