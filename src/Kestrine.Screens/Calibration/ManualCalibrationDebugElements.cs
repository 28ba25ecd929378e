using Kestrine.Game.Widgets;

namespace Kestrine.Screens.Calibration;

/// <summary>
/// Shows developers the state of the calibration: the song's clock, a bar along which a marker moves with the song, and the results of the
/// player's taps. Its texts are in English only.
/// </summary>
public sealed class ManualCalibrationDebugElements : Component
{
    const float GoodOffset = 0.1f, HistogramStep = 0.1f;

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly BeatmapPlayer beatmapPlayer = null!;
    [Inject] readonly DeviceProfile deviceProfile = null!;
    [Inject] readonly Signal<ManualCalibrationNextStepEvent> nextStepSignal = null!;
    [Inject] readonly Signal<ManualCalibrationSetCalibrationEvent> setCalibrationSignal = null!;
    [Inject] readonly Signal<ManualCalibrationToggleDebugEvent> toggleDebugSignal = null!;

    [Authored] SceneObject? debugElementsRoot = null;
    [Authored] UIButton? showDebugElementsButton = null;
    [Authored] UIButton? applyCalibrationOffsetButton = null;
    [Authored] UIButton? nextCalibrationSongButton = null;

    [Authored] TamberText? songTime = null;
    [Authored] TamberText? beatIndex = null;
    [Authored] TamberText? beatIndexMod4 = null;
    [Authored] TamberText? currentCalibrationOffset = null;
    [Authored] TamberText? preAdjustedLastTappedOffset = null;
    [Authored] TamberText? lastTappedOffsetText = null;
    [Authored] TamberText? feedbackText = null;
    [Authored] TamberText? barDescriptionText = null;
    [Authored] TamberText? offsetHistoryMeanText = null;
    [Authored] TamberText? offsetHistoryMedianText = null;
    [Authored] TamberText? offsetHistoryModeText = null;
    [Authored] TamberText? offsetMostRecentRangeText = null;
    [Authored] TamberText? offsetMostRecentStatsText = null;
    [Authored] TamberText? offsetMostRecentFeedbackText = null;
    [Authored] TamberText? fullSummaryText = null;

    [Authored] Image? lastTappedFeedbackIcon = null;
    [Authored] Sprite? lastTappedFeedbackIconGood = null;
    [Authored] Sprite? lastTappedFeedbackIconBad = null;

    [Authored] UIRect? timeBarContainer = null;
    [Authored] UIRect? timeBarMarker = null;
    [Authored] UIRect? timeBarTappedMarker = null;
    /// <summary>The length of the bar in beats.</summary>
    [Authored] int timeBarBars = 4;

    [Authored] HistogramElement? offsetHistogram = null;
    [Authored] float offsetHistogramMaxValue = 1;

    readonly List<float> offsetHistogramData = new(32);
    ManualCalibrationStep? currentStep;
    float? lastTappedSongTime, lastTappedOffset, preAdjustedTappedOffset;

    bool HasBeatmap => beatmapPlayer.BeatmapTemplate != null;
    float HistogramBarWidth => offsetHistogram ? beatmapPlayer.BeatIndexToSeconds / offsetHistogram.GetNumBars() : 0;

    public ManualCalibrationCommonSettings? GetSettings() => gameConfig.Calibration.ManualCalibrationCommonSettings;

    protected override void OnCreated()
    {
        if (showDebugElementsButton)
        {
            showDebugElementsButton.AddListener(ToggleShow);
            // The button is invisible, but players who use the keyboard could reach it.
            showDebugElementsButton.Object.Active = DeveloperRun.IsOn;
        }
        if (applyCalibrationOffsetButton) applyCalibrationOffsetButton.AddListener(() => setCalibrationSignal.Dispatch(new(0, 0)));
        if (nextCalibrationSongButton) nextCalibrationSongButton.AddListener(() => nextStepSignal.Dispatch(default));
        toggleDebugSignal.Add(_ => ToggleShow(), this);
    }

    public void ToggleShow()
    {
        if (debugElementsRoot) debugElementsRoot.Active = !debugElementsRoot.Active;
    }

    public void ResetStateVariables()
    {
        lastTappedSongTime = null;
        lastTappedOffset = null;
        preAdjustedTappedOffset = null;
        offsetHistogramData.Clear();
    }

    // Updates in every frame

    protected override void OnUpdate()
    {
        if (!debugElementsRoot || debugElementsRoot.ActiveInHierarchy) UpdateNow();
    }

    public void UpdateNow()
    {
        Show(songTime, "SongTime: ", beatmapPlayer.SongTime);
        if (beatIndex) beatIndex.SetLoc(CharArray.CleanShared.Write("Beat index: ").Write(beatmapPlayer.BeatIndex));
        if (beatIndexMod4) beatIndexMod4.SetLoc(CharArray.CleanShared.Write("Beat index mod4: ").Write(beatmapPlayer.BeatIndex % 4));
        Show(currentCalibrationOffset, "Current offset: ", deviceProfile.AudioCalibration);
        Show(preAdjustedLastTappedOffset, "Pre-adjusted last tap offset: ", preAdjustedTappedOffset);
        Show(lastTappedOffsetText, "Last tap offset: ", lastTappedOffset);
        if (barDescriptionText)
            barDescriptionText.SetLocalisedText(
                deviceProfile.AudioCalibration == 0 ? "Bar should show latency" : "Bar should be exactly on the lines");
        ShowFeedbackIcon();
        DebugShowTimeOnTimeBar(timeBarMarker, beatmapPlayer.SongTime);
        if (timeBarTappedMarker) timeBarTappedMarker.Object.Active = lastTappedSongTime >= 0;
        if (lastTappedSongTime is >= 0 and var tapped) DebugShowTimeOnTimeBar(timeBarTappedMarker, tapped);
        UpdateModeValue();
    }

    static void Show(TamberText? text, string label, double? seconds)
    {
        if (!text) return;
        var line = CharArray.CleanShared.Write(label);
        text.SetLoc(seconds is { } value ? line.WriteRaw((float)value, 2, 2).Write('s') : line);
    }

    void ShowFeedbackIcon()
    {
        if (!lastTappedFeedbackIcon) return;
        var isShown = GetSettings() != null && lastTappedOffset != null && currentStep is { ConsiderPercentToNextBeat: false };
        lastTappedFeedbackIcon.Object.Active = isShown;
        if (isShown)
            lastTappedFeedbackIcon.Sprite = Math.Abs(lastTappedOffset!.Value) <= GoodOffset
                ? lastTappedFeedbackIconGood : lastTappedFeedbackIconBad;
    }

    public void DebugShowTimeOnTimeBar(UIRect? marker, double time)
    {
        if (!marker || !timeBarContainer || !timeBarMarker || !HasBeatmap) return;
        double beatLength = beatmapPlayer.BeatIndexToSeconds;
        var start = beatmapPlayer.BeatIndex / timeBarBars * timeBarBars;
        marker.AnchoredPosition = new(
            (float)(timeBarContainer.Width * (time - start * beatLength) / (beatLength * timeBarBars)), timeBarMarker.AnchoredPosition.Y);
    }

    /// <summary>Shows the offset that occurred most often.</summary>
    public void UpdateModeValue()
    {
        if (!offsetHistoryModeText || !HasBeatmap) return;
        var mode = -1;
        for (var i = 0; i < offsetHistogramData.Count; i++)
            if (offsetHistogramData[i] > (mode < 0 ? 0 : offsetHistogramData[mode])) mode = i;
        Show(offsetHistoryModeText, "Offset history mode (most freq): ", HistogramBarWidth * mode);
    }

    // For calibrations by taps

    public void StartCurrentStep(ManualCalibrationStep? step)
    {
        currentStep = step;
        if (!offsetHistogram) return;
        while (offsetHistogramData.Count < offsetHistogram.GetNumBars()) offsetHistogramData.Add(0);
        offsetHistogram.Setup();
        offsetHistogram.SetupLabels("0.0s", FormattableString.Invariant($"{beatmapPlayer.BeatIndexToSeconds:0.00}s"));
        offsetHistogram.UpdateValues(offsetHistogramData, offsetHistogramMaxValue);
    }

    public void AddToHistogram(float value)
    {
        if (!offsetHistogram || HistogramBarWidth <= 0) return;
        var bar = (int)MathF.Floor(value / HistogramBarWidth);
        if (bar < 0 || bar >= offsetHistogramData.Count) return;
        offsetHistogramData[bar] += HistogramStep;
        offsetHistogram.UpdateValues(offsetHistogramData, offsetHistogramMaxValue);
    }

    public void SetLastTappedSongTime(float seconds) => lastTappedSongTime = seconds;
    public void SetLastTappedOffset(float seconds) => lastTappedOffset = seconds;
    public void SetPreAdjustedTappedOffset(float seconds) => preAdjustedTappedOffset = seconds;

    public void SetDebugFeedbackText(string text)
    {
        if (feedbackText) feedbackText.SetLocalisedText(text);
    }

    public void SetRecentFeedback(string text, Color? color = null)
    {
        if (!offsetMostRecentFeedbackText) return;
        offsetMostRecentFeedbackText.SetLocalisedText(text);
        if (color is { } shown) offsetMostRecentFeedbackText.Color = shown;
    }

    public void SetStatistics(
        float mean, float median, int mostRecentCount, float mostRecentMin, float mostRecentMax, float mostRecentRange,
        float mostRecentTotal)
    {
        Show(offsetHistoryMeanText, "Offset history mean (average): ", mean);
        Show(offsetHistoryMedianText, "Offset history median (middle): ", median);
        if (offsetMostRecentRangeText)
            offsetMostRecentRangeText.SetLocalisedText(FormattableString.Invariant(
                $"Recent {mostRecentCount} taps. Min: {mostRecentMin:0.00}s Max: {mostRecentMax:0.00}s Range: {mostRecentRange:0.00}"));
        Show(offsetMostRecentStatsText, "Recent total: ", mostRecentTotal);
        if (fullSummaryText)
            fullSummaryText.SetLocalisedText(GetSettings() is not { } settings ? "No settings." : settings.ValueToSetCalibrationWith switch
            {
                ManualCalibrationValueToUse.Mean => FormattableString.Invariant($"Going to set offset to mean:\n{mean:0.00}s"),
                ManualCalibrationValueToUse.Median => FormattableString.Invariant($"Going to set offset to median: \n{median:0.00}s"),
                _ => "No 'value to use' set.",
            });
    }
}
