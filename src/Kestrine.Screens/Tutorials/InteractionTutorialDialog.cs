using System.Collections;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Tutorials;

/// <summary>Shows how to play a kind of note. The player can close it after they have had time to look at it.</summary>
public sealed class InteractionTutorialDialog : UIDialog
{
    [Authored] UIButton? closeButton = null;
    [Authored] FlowMotion? closeButtonAni = null;
    /// <summary>Plays the tutorial's video. Null if there is no video.</summary>
    [Authored] VideoPlayer? videoPlayer = null;

    [Inject]
    void Listen(Signal<ExitingGameEvent> exitingGame)
    {
        AddExits(closeButton);
        exitingGame.Add(_ => Close(), this);
        // If the button has no animation, it is visible from the start.
        GameObjectUtils.SetActiveIfExists(closeButton, !closeButtonAni);
    }

    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        if (AppProfile.IsMarketingBuild) Close();
        else StartRoutine(ShowButton());
    }

    IEnumerator ShowButton()
    {
        var config = gameConfig!.FtueConfig;
        // If there is a video, the delay depends on its length.
        yield return new WaitSeconds(videoPlayer && videoPlayer.IsPrepared && config.interactionDialogVdieoCloseBtnDelayLerpSecs >= 0
            ? config.interactionDialogVdieoCloseBtnDelayLerpSecs * videoPlayer.Length : config.interactionDialogCloseBtnDelaySecs);
        if (closeButton) closeButton.Object.Active = true;
        if (closeButtonAni) closeButtonAni.PlayFromStart();
    }

    public override void Close(Action? onComplete = null)
    {
        if (!CanClose()) return;
        SetDestroyOnTransitionOut(true);
        base.Close(onComplete);
    }
}
