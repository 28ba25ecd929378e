namespace Kestrine.Play.Lanes;

/// <summary>Functions for the position of the HUD's circle, around which the stage is arranged, and for the names of checkpoints.</summary>
public static class RhythmGameHUDUtils
{
    /// <summary>
    /// Moves a rectangle to the centre of the HUD's circle, and makes it as wide as the circle. The rectangle keeps its proportions.
    /// </summary>
    public static void SetupCentralHUDArea(SceneObject? objectToMove, TopOfFunnelConfigTemplate config)
    {
        if (!objectToMove || objectToMove.Parent is not { } parent || parent.Rect is not { } outer) return;
        var rect = objectToMove.Rect!;
        float screenHeight = outer.Height, width = screenHeight * GetCircleHeightToScreenHeight(config);
        var height = rect.Width > 0 ? width * rect.Height / rect.Width : width;
        rect.SetSize(0, width);
        rect.SetSize(1, height);
        rect.AnchoredPosition = new(0, screenHeight * (GetCircleCenterYScreenHeightFraction(config) - 0.5f));
    }

    public static float GetCircleHeightToScreenHeight(TopOfFunnelConfigTemplate config) => config.HUDCircleHeightToScreenHeight;
    public static float GetCircleCenterYScreenHeightFractionRaw(TopOfFunnelConfigTemplate config) =>
        config.HUDCircleCenterYScreenHeightFraction;
    public static float GetCircleCenterYScreenHeightFraction(TopOfFunnelConfigTemplate config) =>
        AdjustScreenYPositionBasedOnSafeRegions(GetCircleCenterYScreenHeightFractionRaw(config));

    /// <summary>Moves a point down by the height of the screen's notch. All values are fractions of the screen's height.</summary>
    public static float AdjustScreenYPositionBasedOnSafeRegions(float fractionY) => fractionY - SafeRegions.ViewportSafeRegionInsets.W;

    public static void PositionToCircleCenter(Camera camera, SceneObject transform, TopOfFunnelConfigTemplate config) =>
        PositionFromFractionOfScreen(camera, transform, 0.5f, GetCircleCenterYScreenHeightFractionRaw(config), 10);

    public static void PositionFromFractionOfScreen(
        Camera camera, SceneObject transform, float fractionX, float fractionY, float distanceFromCamera)
    {
        var size = camera.PixelRect.Size;
        transform.Position = camera.ScreenToWorld(
            new(size.X * fractionX, size.Y * AdjustScreenYPositionBasedOnSafeRegions(fractionY), distanceFromCamera));
    }

    /// <summary>Returns the name of the stage that the player has reached.</summary>
    public static Translation? GetCheckpointNameLoc(int checkpointIndex, BeatmapTemplate? beatmap, TopOfFunnelConfigTemplate config) =>
        Choose(
            checkpointIndex, checkpointIndex - beatmap.GetStars().Length + 1, config.CheckpointTitlesLoc, config.CheckpointTitlesEndingLoc);

    /// <summary>Returns the text that is shown when a stage is complete.</summary>
    public static Translation? GetCheckpointTitleLoc(int stage, BeatmapTemplate? beatmap, TopOfFunnelConfigTemplate config) =>
        Choose(stage, stage - beatmap.GetStars().Length + 2, config.CheckpointCompleteNamesLoc, config.CheckpointCompleteNamesEndingLoc);

    /// <summary>Returns the results screen's text about the checkpoint that was reached.</summary>
    public static Translation? GetCheckpointSongResultNameLoc(
        int checkpointIndex, BeatmapTemplate? beatmap, TopOfFunnelConfigTemplate config) =>
        Choose(checkpointIndex, checkpointIndex - beatmap.GetStars().Length + 1,
            config.SongResultsCheckpointDescriptionTitleLoc, config.SongResultsCheckpointDescriptionTitleEndingLoc);

    /// <summary>
    /// Chooses the title for a star. If there are fewer titles than stars, the last title is used again. The final star has its own titles.
    /// </summary>
    static Translation? Choose(int index, int endingIndex, Translation[] titles, Translation[] endings)
    {
        if (endingIndex >= 0 && endings.Length > 0) return endings[Math.Min(endingIndex, endings.Length - 1)];
        return titles.Length > 0 ? titles[Math.Clamp(index, 0, titles.Length - 1)] : null;
    }
}
