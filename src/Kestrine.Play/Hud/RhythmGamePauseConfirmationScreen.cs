using System.Collections;
using Kestrine.Game.Widgets;

namespace Kestrine.Play.Hud;

/// <summary>Asks players whether they really want to restart or end the song.</summary>
public sealed class RhythmGamePauseConfirmationScreen : UIAnimationScreen, IBackButtonHandler
{
    public enum ConfirmationType { Restart, End }

    public sealed class ConfirmationText
    {
        [Authored] public ConfirmationType ConfirmationType;
        [Authored] public string TextLoc = "";
    }

    [Authored] TamberText textLabel = null!;
    [Authored] List<ConfirmationText> confirmationTexts = [];
    [Authored] UIButton yesButton = null!;
    [Authored] UIButton noButton = null!;
    /// <summary>The elements that show what the player would lose by ending the song early.</summary>
    [Authored] BasicRefreshAddon[] addons = [];
    /// <summary>Animations with several steps, which replace the screen's own animations. Null if the screen uses its own.</summary>
    [Authored] FlowChain? appearChain = null, hideChain = null;

    Action? onYes, onNo;

    public override string AnalayticsTrackingName => "RhythmGamePauseConfirmationScreen";

    protected override void OnCreated()
    {
        yesButton.AddListener(() => TryClose(onYes));
        noButton.AddListener(() => TryClose(onNo));
    }

    public void Setup(ConfirmationType type, Action? onYes, Action? onNo)
    {
        this.onYes = onYes;
        this.onNo = onNo;
        if (confirmationTexts.FindLast(text => text.ConfirmationType == type) is { } found) textLabel.SetLoc(found.TextLoc);
        else textLabel.ClearLoc();
        BasicRefreshAddon.RefreshAll(addons);
    }

    protected override IEnumerator TransitionIn() => appearChain ? appearChain.PlayCoroutine() : base.TransitionIn();
    protected override IEnumerator TransitionOut() => hideChain ? hideChain.PlayCoroutine() : base.TransitionOut();

    /// <summary>Answers "no", since the caller waits for an answer.</summary>
    public bool OnBackButton()
    {
        if (!CanClose()) return true;
        TryClose(onNo);
        return false;
    }
}
