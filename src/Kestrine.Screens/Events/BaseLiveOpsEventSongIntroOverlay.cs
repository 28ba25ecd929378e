using System.Collections;

namespace Kestrine.Screens.Events;

/// <summary>Tells what a play is for while its song begins, and makes way when the notes come.</summary>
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

        // An event without a name of its own is called by its kind, as the label says already.
        if (evtNameTxt && template.nameTxt != "") evtNameTxt.TrySetUnlocalisedText(template.nameTxt);
        eventBus.AddListener<GameControllerStateChangedEvent>(OnStateChanged, Object);
        // Otherwise the overlay would lie on the loading screen.
        eventBus.AddListener<GameControllerAboutToQuitBeforeEnd>(_ => Object.Destroy(), Object);
        Populate(game);

        if (!fadeInAni) return;
        // Nothing may be visible before the animation plays, since the loading screen is still shown below.
        if (!fadeInAni.IsCreated) fadeInAni.Create(true);
        fadeInAni.Prepare();
    }

    /// <summary>Hides the overlay while a dialog is open: it lies above all dialogs, which would be unreadable.</summary>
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
