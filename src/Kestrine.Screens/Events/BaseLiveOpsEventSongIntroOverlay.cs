using System.Collections;

namespace Kestrine.Screens.Events;

/// <summary>Says which event a play counts towards. Shown while the song begins, and removed when the notes arrive.</summary>
public abstract class BaseLiveOpsEventSongIntroOverlay<T> : Component where T : class, IBaseLiveOpsEvent
{
    [Inject] protected readonly GameSetup gameSetup = null!;
    [Inject] protected readonly UserLiveOpsEvents LiveOpsEvents = null!;
    [Inject] protected readonly EventBus eventBus = null!;
    [Inject] readonly GameCanvas gameCanvas = null!;

    [Authored] protected FlowMotion? fadeInAni = null, fadeOutAni = null;
    [Authored] protected TamberText? evtNameTxt = null;
    /// <summary>Hides the whole overlay, independently of the animations' fading.</summary>
    [Authored] CanvasGroup visibility = null!;

    protected override void OnStarted()
    {
        if (LiveOpsEvents.FindTyped<T>(gameSetup.AssociatedLiveOpsEvent) is not { BaseTemplate: { } template } game)
        {
            Object.Active = false;
            return;
        }

        // If the event has no name, the label keeps its text, which names the kind of event.
        if (evtNameTxt && template.nameTxt != "") evtNameTxt.TrySetUnlocalisedText(template.nameTxt);
        eventBus.AddListener<GameControllerStateChangedEvent>(OnStateChanged, Object);
        // If the player leaves early, the overlay is removed, so that it doesn't cover the loading screen.
        eventBus.AddListener<GameControllerAboutToQuitBeforeEnd>(_ => Object.Destroy(), Object);
        Populate(game);

        if (!fadeInAni) return;
        // Nothing may be visible before the animation plays, since the loading screen is still shown below.
        if (!fadeInAni.IsCreated) fadeInAni.Create(true);
        fadeInAni.Prepare();
    }

    /// <summary>Hides the overlay while a dialog is open, since the overlay would cover the dialog.</summary>
    protected override void OnUpdate() => visibility.Alpha = gameCanvas.ShowingDialogs ? 0 : 1;

    protected virtual void Populate(T game) { }
    protected virtual void OnFadeOut() { }

    void OnStateChanged(GameControllerStateChangedEvent change)
    {
        if (!this) return;
        if (change.NewState == GameControllerState.SongIntro && fadeInAni) fadeInAni.PlayFromStart();
        if (change.NewState != GameControllerState.WaitingForStart) return;
        OnFadeOut();
        if (fadeOutAni) StartRoutine(FadeOut());
        else Object.Destroy();
    }

    IEnumerator FadeOut()
    {
        yield return fadeOutAni!.PlayCoroutine(SequenceEventActions.PlayFromStart);
        if (this) Object.Destroy();
    }
}
