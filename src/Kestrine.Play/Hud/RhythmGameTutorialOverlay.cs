namespace Kestrine.Play.Hud;

/// <summary>
/// Darkens the track, and shows what a new player has to do. Several tutorials can show the overlay at the same time: it stays visible as
/// long as one of them holds a token.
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
    /// <summary>Whether the overlay appears and disappears quickly. Null while it is hidden.</summary>
    bool? transitionFastShow;

    /// <summary>
    /// The token that all animations share, since one animation may hide the overlay that another one has shown. Null while no animation
    /// shows the overlay.
    /// </summary>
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

    // The overlay mustn't cover the results, even if a tutorial has forgotten to release its token.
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
        // At the results the overlay disappears quickly, even if it appeared slowly. So both states are reset.
        stateToggle["OnFast"] = false;
        stateToggle["On"] = false;
        transitionFastShow = null;
    }
}
