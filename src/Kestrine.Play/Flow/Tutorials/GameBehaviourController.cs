namespace Kestrine.Play.Flow.Tutorials;

/// <summary>Starts the tutorials that are due in a play, and notifies them of what happens during the song.</summary>
public sealed class GameBehaviourController
    : EventBusCommand<GameControllerStateChangedEvent, ScoreRecordedEvent>, iPlayerPrefChangedListener<SoftFailOverride>
{
    public const string Channel = "GameBehaviours";

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly GameSetup gameSetup = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly GameBehaviourOptions gameBehaviourOptions = null!;
    [Inject] readonly TrackSplineBeatmapData lanes = null!;
    [Inject] readonly RhythmGameTutorialOverlay overlay = null!;

    readonly List<IGameBehaviour> behaviours = [];

    /// <summary>Whether the song goes on after a miss, which only costs points and the streak.</summary>
    public bool SoftFailEnabled => deviceSettings.Developer.DebugSettings_SoftFailOverride.Value switch
    {
        SoftFailOverride.ForceOn => true,
        SoftFailOverride.ForceOff => false,
        _ => gameConfig.Gameplay.softFailEnabled,
    };

    /// <summary>Whether the tutorial overlay is visible. Besides tutorials, animations can show it.</summary>
    public bool IsOverlayVisible => overlay && overlay.IsOverlayVisible;

    /// <summary>Whether the tutorial overlay still covers the note. Such a note can't be hit yet.</summary>
    public bool IsInteractionBlockedByOverlay(Interaction note, double songTime) => IsOverlayVisible && note.HasVisual
        && note.Visual!.GetVisibleStartTime(songTime) > songTime + lanes.DefaultTimeBetweenPerfectAndSplineProgressForOverlayEnd;

    public bool IsSplinePositionBlockedByOverlay(float splineProgress) =>
        IsOverlayVisible && splineProgress <= lanes.SplineProgressForOverlayEnd;

    [Inject]
    void Listen() => deviceSettings.Developer.DebugSettings_SoftFailOverride.AddListener(this, fireImmediately: false);

    public override void OnDiDestroyed()
    {
        base.OnDiDestroyed();
        deviceSettings.Developer.DebugSettings_SoftFailOverride.RemoveListener(this);
    }

    public void PlayerPrefChanged(PlayerPrefKeyItem<SoftFailOverride> item) => SetupGameBehaviours();

    /// <summary>Creates the tutorials that are due. Called when a play begins, and when a developer switches soft fail on or off.</summary>
    public void SetupGameBehaviours()
    {
        foreach (var old in behaviours) old.End();
        behaviours.Clear();
        var softFailEnabled = SoftFailEnabled;
        var isBeatmapping = gameSetup.IsBeingWritten || deviceSettings.Developer.DebugSettings_BeatmappingMode.Value;
        var canFail = !isBeatmapping && !softFailEnabled;
        gameBehaviourOptions.Set(new() { FailOnMiss = canFail, FailOnWrongTap = canFail });
        // Tools that play songs by themselves have no tutorials.
        if (isBeatmapping || AppConfig.AppStartup != AppConfig.AppStartupType.Default) return;
        var ftue = gameConfig.FtueConfig;
        AddIfDue<FirstPlayGameBehaviour>(ftue.gameplayFirstSongInteractiveTutorialRequirement);
        AddIfDue<EarlyDetectionBehaviour>(ftue.gameplayEarlyTapTutorialRequirement);
        AddIfDue<RewindOnMissBehaviour>(ftue.gameplayNoMissRequirement);
        foreach (var behaviour in behaviours) behaviour.Initialise(softFailEnabled);
        if (softFailEnabled)
        {
            gameBehaviourOptions.FailOnMiss = false;
            gameBehaviourOptions.FailOnWrongTap = false;
        }
    }

    void AddIfDue<T>(RequirementTemplate? requirement) where T : IGameBehaviour
    {
        if (requirements.IsRequirementsMet(requirement)) behaviours.Add(vantorFactory.Instantiate<T>());
    }

    public T? GetGameBehaviour<T>() where T : class, IGameBehaviour
    {
        foreach (var behaviour in behaviours)
            if (behaviour is T found) return found;
        return null;
    }

    public void Tick(InteractionSnapshotData data)
    {
        var blocking = GetBlockedBehaviourIdx();
        for (var i = 0; i < behaviours.Count; i++) behaviours[i].Tick(data, ShouldBeBlocked(blocking, i));
    }

    protected override void Execute(GameControllerStateChangedEvent evt)
    {
        var blocking = GetBlockedBehaviourIdx();
        for (var i = 0; i < behaviours.Count; i++) behaviours[i].StateChanged(evt, ShouldBeBlocked(blocking, i));
    }

    protected override void Execute(ScoreRecordedEvent evt)
    {
        var blocking = GetBlockedBehaviourIdx();
        for (var i = 0; i < behaviours.Count; i++) behaviours[i].ScoreRecorded(evt, ShouldBeBlocked(blocking, i));
    }

    /// <summary>Returns the index of the tutorial that blocks all others, or -1 if there is none.</summary>
    int GetBlockedBehaviourIdx()
    {
        for (var i = 0; i < behaviours.Count; i++)
            if (behaviours[i].BlockOtherBehaviours()) return i;
        return -1;
    }

    static bool ShouldBeBlocked(int blockedBehaviourIdx, int bIdx) => blockedBehaviourIdx >= 0 && blockedBehaviourIdx != bIdx;

    /// <summary>Logs the tutorials' states, for developers who want to know why the song stops.</summary>
    public void Debug_PrintOutStates()
    {
        var options = gameBehaviourOptions;
        foreach (var line in (string[])
        [
            "GameBehaviourController behaviour options:", $"BlockAndStop: {options.BlockAndStop}", $"FailOnMiss: {options.FailOnMiss}",
            $"RewindOnMiss: {options.RewindOnMiss}", $"FailOnWrongTap: {options.FailOnWrongTap}", "-",
            "GameBehaviourController behaviour states:",
        ]) Logger.InfoCh(Channel, line);
        foreach (var behaviour in behaviours)
        {
            Logger.InfoCh(Channel, behaviour.GetType().Name);
            behaviour.Debug_PrintOutState();
        }
    }
}
