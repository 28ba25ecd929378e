using System.Collections;
using Kestrine.Game.Play.Hud;
using Kestrine.Game.Tutorials;
using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Results;

/// <summary>What a play came to. The player goes on from here, or tries again.</summary>
public sealed class SongResultsScreen : UIScreen, IBackButtonHandler
{
    [Inject(Optional = true)] readonly Signal<FtueTriggerEvent>? triggers = null;

    [Authored] SongInfoElement[] songInfoElements = [];
    [Authored] ResultsScoreSequenceElement scoreSequence = null!;
    [Authored] TamberText? reachedStageInSongLabel = null;
    [Authored] SceneObject? unsavedNote = null;
    [Authored] UIButton[] continueButtons = [];
    [Authored] UIButton[] retryButtons = [];
    [Authored] FlowMotion? animateIn = null;
    /// <summary>Brings in counters and buttons, when the score has had its moment.</summary>
    [Authored] FlowMotion? revealRest = null;
    [Authored] FlowMotion? transitionOut = null;

    Action? onContinue, onRetry;

    public override string AnalayticsTrackingName => "SongResultsScreen";

    protected override void OnCreated()
    {
        continueButtons.TryAddListener(OnContinuePressed);
        retryButtons.TryAddListener(OnRetryPressed);
    }

    /// <summary>Each callback is called once this screen has gone.</summary>
    public void Setup(GameResultPlayerData result, Action? onContinue, Action? onRetry)
    {
        (this.onContinue, this.onRetry) = (onContinue, onRetry);
        foreach (var button in retryButtons) button.Object.Active = result.Setup.CanRetry;
        var beatmap = result.GameResult.Beatmap;
        if (beatmap is not null)
            foreach (var info in songInfoElements) info.Setup(beatmap);
        scoreSequence.Setup(result);
        if (reachedStageInSongLabel)
            reachedStageInSongLabel.SetLoc(RhythmGameHUDUtils.GetCheckpointSongResultNameLoc(result.GameResult.CheckpointReached, beatmap, gameConfig!.TopOfFunnelConfig));
        if (unsavedNote) unsavedNote.Active = result.IsUnsaved;
    }

    protected override IEnumerator TransitionIn()
    {
        if (revealRest)
        {
            revealRest.Create(false);
            revealRest.Prepare();
        }
        if (animateIn) yield return animateIn.PlayCoroutine(SequenceEventActions.PlayFromStart);
        yield return scoreSequence.Play();
        if (revealRest) yield return revealRest.PlayCoroutine(SequenceEventActions.PlayFromStart);
        triggers?.Dispatch(new(FtueTriggerEventType.OnRhythmGameResultFinished));
    }

    protected override IEnumerator TransitionOut()
    {
        if (transitionOut) yield return transitionOut.PlayCoroutine(SequenceEventActions.PlayFromStart);
    }

    // Closing ends the active state, so that one press counts.
    void OnContinuePressed() => Leave(onContinue);
    void OnRetryPressed() => Leave(onRetry);

    void Leave(Action? next)
    {
        if (CanClose()) Close(next);
    }

    public bool OnBackButton()
    {
        OnContinuePressed();
        return true;
    }
}
