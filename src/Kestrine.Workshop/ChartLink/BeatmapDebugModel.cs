using System.Collections;

namespace Kestrine.Workshop.ChartLink;

/// <summary>The data and actions of the overlay <see cref="BeatmapDebug"/>, such as the chart's name and jumps through its song.</summary>
public sealed class BeatmapDebugModel : IDiDestroyedHandler
{
    /// <summary>The id of a silent sound bank, used for songs whose music isn't there yet.</summary>
    const string DefaultAudioBank = "6ee7f6190f26c4119a3ce668a1012e16";
    const float Jump = 5;
    /// <summary>Seconds. If the song is closer to a checkpoint than this, a jump back leads to the checkpoint before that one.</summary>
    const double SameCheckpoint = 1;

    [Inject] readonly BeatmapInstance beatmapInstance = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;
    [Inject] readonly GameController gameController = null!;
    [Inject] readonly GameInteractionController gameInteractionController = null!;
    [Inject] readonly GameInteractionData gameInteractionData = null!;
    [Inject] readonly AudioInfoDataProvider audioInfoDataProvider = null!;
    [Inject] readonly BeatmapUpdatedSignal beatmapUpdatedSignal = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;

    readonly List<double> checkPoints = [];
    bool? flawlessBefore;
    Routine? restoring;

    public Action<float>? BeatsPerMinuteChanged { get; set; }
    public Action<float>? CalibrationChanged { get; set; }
    public Action<bool>? AllFlawlessChanged { get; set; }

    BeatmapTemplate? Beatmap => beatmapInstance.BeatmapTemplate;
    public string Id => $"{Beatmap?.Song?.id} : {Beatmap?.idLabel}";
    public string? Description => Beatmap?.BeatmapVariantReference?.Description;
    public bool IsDefaultBank => Beatmap?.Song?.audioAsset?.id == DefaultAudioBank;
    bool IsFlawless => gameInteractionData.GradingType == InteractionGradingType.AllFlawless;

    PlayerPrefKeyItem<float> Calibration => audioInfoDataProvider.AudioInfoData.IsBluetooth
        ? deviceSettings.BluetoothAudioCalibrationSeconds : deviceSettings.SpeakerAudioCalibrationSeconds;

    public void ViewEnabled()
    {
        beatmapUpdatedSignal.AddUnique(HandleBeatmapUpdated);
        HandleBeatmapUpdated();
        UpdateCalibrationDisplayValue();
        AllFlawlessChanged?.Invoke(IsFlawless);
    }

    void HandleBeatmapUpdated()
    {
        UpdateBpm();
        checkPoints.Clear();
        checkPoints.Add(0);
        checkPoints.AddRange(gameInteractionController.Interactions.Where(static note => note.IsCheckpoint)
            .Select(static note => note.Info.StartExecuteTime));
    }

    public void UpdateBpm() => BeatsPerMinuteChanged?.Invoke(Beatmap?.Song?.BPM ?? 0);
    public void UpdateCalibrationDisplayValue() => CalibrationChanged?.Invoke(Calibration.Value);

    public void ChangeCalibration(float step)
    {
        Calibration.Value += step;
        (audioInfoDataProvider.AudioInfoData.IsBluetooth
            ? deviceSettings.BluetoothAudioCalibrationChangedByUser : deviceSettings.SpeakerAudioCalibrationChangedByUser).Value = true;
        UpdateCalibrationDisplayValue();
    }

    public void SwitchFlawless()
    {
        var isOn = !(flawlessBefore ?? IsFlawless);
        flawlessBefore = null;
        deviceSettings.Developer.DebugSettings_RhythmGameAllFlawless.Value = isOn;
        AllFlawlessChanged?.Invoke(isOn);
    }

    public void FastForward() => SkipTo(gameController.SongTime + Jump);
    public void Rewind() => SkipTo(gameController.SongTime - Jump);

    public void SkipToNextCheckpoint()
    {
        var songTime = gameController.SongTime;
        if (checkPoints.FindIndex(time => time > songTime) is >= 0 and var next) SkipTo(checkPoints[next]);
    }

    public void SkipToPreviousCheckpoint()
    {
        var songTime = gameController.SongTime;
        for (var i = checkPoints.Count - 1; i >= 0; i--)
        {
            var isHere = i > 0 && Math.Abs(checkPoints[i] - songTime) < SameCheckpoint;
            if (!isHere && checkPoints[i] >= songTime) continue;
            SkipTo(checkPoints[isHere ? i - 1 : i]);
            return;
        }
    }

    void SkipTo(double songTime) => SkipTimeFlawless(() => gameController.SkipToTimeForBeatmapEditor((float)Math.Max(0, songTime)));

    /// <summary>
    /// Jumps, and counts all notes as perfect for a second, since the player's fingers aren't in place right after a jump.
    /// </summary>
    void SkipTimeFlawless(Action jump)
    {
        flawlessBefore ??= IsFlawless;
        restoring?.Stop();
        gameInteractionData.OverrideInteractionGradingType(InteractionGradingType.AllFlawless);
        jump();
        restoring = coroutineRunner.StartCoroutine(TurnFlawlessBackToPreviousState());
    }

    IEnumerator TurnFlawlessBackToPreviousState()
    {
        yield return new WaitSeconds(1);
        if (flawlessBefore == false) gameInteractionData.OverrideInteractionGradingType(InteractionGradingType.Normal);
        flawlessBefore = null;
    }

    public void OnDiDestroyed()
    {
        restoring?.Stop();
        beatmapUpdatedSignal.Remove(HandleBeatmapUpdated);
    }
}
