using System.Collections;
using Kestrine.Game.Widgets;

namespace Kestrine.Play.Hud;

/// <summary>Asks before a play is begun anew or ended.</summary>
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
    /// <summary>Show what the player would lose, if there is anything.</summary>
    [Authored] BasicRefreshAddon[] addons = [];
    /// <summary>Replace the screen's own animations if it appears or hides in several steps.</summary>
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

    /// <summary>Counts as "no", since the caller waits for an answer.</summary>
    public bool OnBackButton()
    {
        if (!CanClose()) return true;
        TryClose(onNo);
        return false;
    }
}
