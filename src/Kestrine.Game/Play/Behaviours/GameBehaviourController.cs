/*
 * Keeps the list of tutorials for the current play and passes on to them state changes and scores
 * from the event bus, and frames from Tick. SetupGameBehaviours rebuilds the list for each play
 * from the config's requirements, and fetches the overlay when the first tutorial needs it.
 * Listening starts on injection and ends in OnDiDestroyed, so it spans several plays.
 */
using Kestrine.Game.Play.Hud;
using Kestrine.Rules.Conditions;

namespace Kestrine.Game.Play.Behaviours;

/// <summary>Finds out which tutorials a play needs, and tells them what happens in it.</summary>
public sealed class GameBehaviourController : IDiDestroyedHandler
{
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly GameBehaviourOptions gameBehaviourOptions = null!;
    /// <summary>
    /// A function, so that the overlay isn't fetched before Add needs it.
    /// </summary>
    [Inject] readonly Func<RhythmGameTutorialOverlay> getOverlay = null!;

    readonly List<IGameBehaviour> behaviours = [];
    /// <summary>Most plays never need one.</summary>
    RhythmGameTutorialOverlay? overlay;

    /// <summary>Misses cost points and the streak, and the song goes on.</summary>
    public bool SoftFailEnabled => deviceSettings.DebugSettings_SoftFailOverride.Value switch
    {
        SoftFailOverride.ForceOn => true,
        SoftFailOverride.ForceOff => false,
        _ => gameConfig.Gameplay.softFailEnabled,
    };

    public bool IsOverlayVisible => overlay && overlay.IsOverlayVisible;

    [Inject]
    void Init(IDiDestroyer destroyer)
    {
        destroyer.AddDestroyable(this);
        eventBus.AddListener<GameControllerStateChangedEvent>(OnGameControllerStateChangedEvent);
        eventBus.AddListener<ScoreRecordedEvent>(OnScoreRecordedEvent);
    }

    public void OnDiDestroyed()
    {
        eventBus.RemoveListener<GameControllerStateChangedEvent>(OnGameControllerStateChangedEvent);
        eventBus.RemoveListener<ScoreRecordedEvent>(OnScoreRecordedEvent);
        // The overlay is kept from play to play, and goes with this controller.
        if (overlay) overlay.Object.Destroy();
    }

    /// <summary>For every play anew.</summary>
    public void SetupGameBehaviours()
    {
        // New instances are made below, so streaks and progress start afresh.
        behaviours.Clear();
        // A play that is begun again in the middle of a lesson has nobody left to end it.
        if (overlay) overlay.HideAll();
        // Other kinds of startup get no tutorials, but soft fail still applies to them.
        if (AppConfig.AppStartup == AppConfig.AppStartupType.Default)
        {
            FtueConfig ftue = gameConfig.FtueConfig;
            // The order counts: if several behaviours block, the first in the list wins.
            Add<FirstPlayGameBehaviour>(ftue.gameplayFirstSongInteractiveTutorialRequirement);
            Add<EarlyDetectionBehaviour>(ftue.gameplayEarlyTapTutorialRequirement);
            Add<RewindOnMissBehaviour>(ftue.gameplayNoMissRequirement);
        }
        foreach (IGameBehaviour behaviour in behaviours) behaviour.Initialise(SoftFailEnabled);
        // Comes after Initialise, so it overrides what a behaviour may have set there. Without
        // soft fail, both options are left as they are.
        if (SoftFailEnabled) gameBehaviourOptions.FailOnMiss = gameBehaviourOptions.FailOnWrongTap = false;
    }

    void Add<T>(RequirementTemplate? requirement) where T : IGameBehaviour
    {
        if (!requirements.IsRequirementsMet(requirement)) return;
        // Fetched once, then shared: each behaviour gets its own TutorialMessage around the same
        // overlay.
        if (!overlay) overlay = getOverlay();
        behaviours.Add(vantorFactory.Instantiate<T>(new TutorialMessage(overlay)));
    }

    /// <summary>
    /// Null if this play didn't need that tutorial.
    /// </summary>
    public T? GetGameBehaviour<T>() where T : class, IGameBehaviour => behaviours.OfType<T>().FirstOrDefault();

    public void Tick(InteractionSnapshotData frame)
    {
        foreach (IGameBehaviour behaviour in behaviours) behaviour.Tick(frame);
    }

    void OnGameControllerStateChangedEvent(GameControllerStateChangedEvent change)
    {
        // Blocking concerns scores alone; state changes and frames reach each behaviour
        // regardless.
        foreach (IGameBehaviour behaviour in behaviours) behaviour.StateChanged(change);
    }

    void OnScoreRecordedEvent(ScoreRecordedEvent score)
    {
        // Looked up once, so a behaviour that completes during this score doesn't change what the
        // later ones are told. If the first of three blocks, it gets false and the others true; if
        // none does, the index is -1 and all get false.
        int blocking = behaviours.FindIndex(static behaviour => behaviour.BlockOtherBehaviours);
        for (int i = 0; i < behaviours.Count; i++) behaviours[i].ScoreRecorded(score, blocking >= 0 && blocking != i);
    }
}
