namespace Kestrine.Play.Hud;

/// <summary>
/// Darkens the track and writes on it what a new player is to do. Several tutorials may want that at once: it stays for as long as any of
/// them holds a token.
/// </summary>
public sealed class RhythmGameTutorialOverlay : Component, IRhythmGameDataChangeListener
{
    public enum TextInstruction
    {
        FirstPlay_WaitForIt, Countdown_5, Countdown_4, Countdown_3, Countdown_2, Countdown_1, Countdown_TapNow,
        Instructions_PerfectZone, GenericText,
    }

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly QuillAudio quillAudio = null!;
    [Inject] readonly RhythmGameDataChangeNotifier rhythmGameDataChangeNotifier = null!;

    [Authored] FlowMultiToggle stateToggle = null!;
    [Authored] FlowMultiToggle textInstructionsToggle = null!;
    [Authored] TrackSplineUIPositioner? overlayPositioner = null;
    [Authored] TamberText? genericText = null;

    readonly QLLocker displayLocker = new();
    /// <summary>Whether it appeared quickly. It disappears in the same way.</summary>
    bool? transitionFastShow;

    /// <summary>The one token that all animations share, since one may hide what another has shown.</summary>
    internal QLLocker.LockToken? HeldByAnimations { get; set; }

    public bool IsOverlayVisible => !displayLocker.Unlocked;

    protected override void OnStarted()
    {
        eventBus.AddListener<GameControllerStateChangedEvent>(HandleStateChanged);
        rhythmGameDataChangeNotifier.AddChangeListener(this, notifyImmediately: true);
    }

    protected override void OnDestroyed()
    {
        eventBus.RemoveListener<GameControllerStateChangedEvent>(HandleStateChanged);
        rhythmGameDataChangeNotifier.RemoveChangeListener(this);
    }

    public void RhythmGameDataChanged(
        TrackSplineData? trackSplineData, TrackSplineBeatmapData? trackSplineBeatmapData, BeatmapInstance? beatmapInstance)
    {
        if (!overlayPositioner || trackSplineData == null) return;
        overlayPositioner.CalculatePositions();
        UpdatePerfectBarPos();
    }

    // The results must be visible, even if a tutorial forgot to remove its token.
    void HandleStateChanged(GameControllerStateChangedEvent change)
    {
        if (change.NewState != GameControllerState.Results) return;
        transitionFastShow = true;
        displayLocker.ReleaseAll();
        HeldByAnimations = null;
    }

    public QLLocker.LockToken Show(bool useFastShow)
    {
        transitionFastShow ??= useFastShow;
        return displayLocker.Retain();
    }

    public void Hide(QLLocker.LockToken token) => displayLocker.Release(token);

    public void ShowTextInstruction(TextInstruction text, bool hideAllOthers)
    {
        if (hideAllOthers) HideTextInstructions();
        textInstructionsToggle[text.ToString()] = true;
    }

    public void ShowGenericTextInstruction(string textLoc, bool hideAllOthers)
    {
        ShowTextInstruction(TextInstruction.GenericText, hideAllOthers);
        if (genericText) genericText.SetLoc(textLoc);
    }

    public void HideTextInstructions()
    {
        for (var i = 0; i < textInstructionsToggle.States.Count; i++) textInstructionsToggle[i] = false;
    }

    public void UpdatePerfectBarPos()
    {
        if (overlayPositioner) overlayPositioner.UpdatePositions();
    }

    protected override void OnUpdate()
    {
        if (IsOverlayVisible == (stateToggle["On"] || stateToggle["OnFast"])) return;
        var isFast = transitionFastShow == true;
        var audio = gameConfig.Audio;
        if (IsOverlayVisible)
        {
            quillAudio.PostEvent(isFast ? audio.FtueGameplayOverlayShowFast : audio.FtueGameplayOverlayShowSlow);
            stateToggle[isFast ? "OnFast" : "On"] = true;
            return;
        }
        quillAudio.PostEvent(isFast ? audio.FtueGameplayOverlayHideFast : audio.FtueGameplayOverlayHideSlow);
        // For the results it disappears quickly, however it appeared.
        stateToggle["On"] = stateToggle["OnFast"] = false;
        transitionFastShow = null;
    }
}
