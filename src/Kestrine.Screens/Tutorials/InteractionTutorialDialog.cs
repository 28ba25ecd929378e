using System.Collections;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Tutorials;

/// <summary>Shows how something is played. It can be closed once the player has had time to look.</summary>
public sealed class InteractionTutorialDialog : UIDialog
{
    [Authored] UIButton? closeButton = null;
    [Authored] FlowMotion? closeButtonAni = null;
    /// <summary>What it shows, if that is a film.</summary>
    [Authored] VideoPlayer? videoPlayer = null;

    [Inject]
    void Listen(Signal<ExitingGameEvent> exitingGame)
    {
        AddExits(closeButton);
        exitingGame.Add(_ => Close(), this);
        // Without a way in, it is there from the start.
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
        // A part of the film, however long that is.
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
