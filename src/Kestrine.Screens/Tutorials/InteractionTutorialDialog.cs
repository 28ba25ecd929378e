using System.Collections;
using Kestrine.Screens.Shell;

namespace Kestrine.Screens.Tutorials;

/// <summary>Shows how something is played. It can be closed once the player has had time to look.</summary>
public sealed class InteractionTutorialDialog : UIDialog
{
    [Authored] UIButton closeButton = null!;
    [Authored] FlowMotion closeButtonAni = null!;

    [Inject]
    void Listen(Signal<ExitingGameEvent> exitingGame)
    {
        AddExits(closeButton);
        exitingGame.Add(_ => Close(), this);
        closeButton.Object.Active = false;
    }

    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        if (AppProfile.IsMarketingBuild) Close();
        else StartRoutine(ShowButton());
    }

    IEnumerator ShowButton()
    {
        yield return new WaitSeconds(gameConfig!.FtueConfig.interactionDialogCloseBtnDelaySecs);
        closeButton.Object.Active = true;
        closeButtonAni.PlayFromStart();
    }

    public override void Close(Action? onComplete = null)
    {
        if (CanClose()) base.Close(onComplete);
    }
}
