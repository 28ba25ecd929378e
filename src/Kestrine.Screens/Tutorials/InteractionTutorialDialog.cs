using System.Collections;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Tutorials;

/// <summary>Shows how something is played. It can be closed once the player has had time to look.</summary>
public sealed class InteractionTutorialDialog : UIDialog
{
    [Authored] UIButton? closeButton = null;
    [Authored] FlowMotion? closeButtonAni = null;
    /// <summary>Plays the tutorial's video, if there is one.</summary>
    [Authored] VideoPlayer? videoPlayer = null;

    [Inject]
    void Listen(Signal<ExitingGameEvent> exitingGame)
    {
        AddExits(closeButton);
        exitingGame.Add(_ => Close(), this);
        // A button without an animation is visible from the start.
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
        // With a video, the delay is a share of its length.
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
