/*
 * Holds what the tutorials share: the injected services, the overlay's lock token and the
 * countdown until it is hidden. Subclasses override the events they need, call ShowOverlay and add
 * up overlayCountdown in their own Tick; HideOverlay gives the token back and resets the countdown
 * for the next use.
 */
namespace Kestrine.Play.Flow.Tutorials;

/// <summary>A tutorial that shows its texts on the tutorial overlay, and hides the overlay after a while.</summary>
public abstract class TutorialBehaviour : IGameBehaviour
{
    [Inject] protected readonly GameConfig gameConfig = null!;
    [Inject] protected readonly RhythmGameTutorialOverlay overlay = null!;
    [Inject] protected readonly GameBehaviourOptions gameBehaviourOptions = null!;
    [Inject] protected readonly KestrineRhythmGameAnalytics analytics = null!;

    /// <summary>
    /// Null while this tutorial isn't showing the overlay.
    /// </summary>
    QLLocker.LockToken? overlayToken;
    protected float overlayCountdown;

    protected FtueConfig Ftue => gameConfig.FtueConfig;

    public virtual void Initialise(bool softFailEnabled) { }
    public virtual void StateChanged(GameControllerStateChangedEvent evt, bool isBlockedByOtherBehaviour) { }
    public virtual void ScoreRecorded(ScoreRecordedEvent evt, bool isBlockedByOtherBehaviour) { }
    public virtual void Tick(InteractionSnapshotData evt, bool isBlockedByOtherBehaviour) { }
    public virtual bool BlockOtherBehaviours() => false;
    public abstract void Debug_PrintOutState();

    protected string OverlayState =>
        FormattableString.Invariant(
            $"overlayToken.IsReleased: {overlayToken?.IsReleased.ToString() ?? "{token is null}"}, overlayCountdown: {overlayCountdown}");

    /// <summary>
    /// A second call while the token is held keeps that token and ignores fast, so one HideOverlay
    /// is enough.
    /// </summary>
    protected void ShowOverlay(bool fast) => overlayToken ??= overlay.Show(fast);

    protected void HideOverlay()
    {
        if (overlayToken != null) overlay.Hide(overlayToken);
        overlayToken = null;
        overlayCountdown = 0;
    }

    public void End()
    {
        // Without a token the texts are left alone, as they may belong to another tutorial.
        if (!overlay || overlayToken == null) return;
        HideOverlay();
        overlay.HideTextInstructions();
    }
}
