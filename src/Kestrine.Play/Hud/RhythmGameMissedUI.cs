namespace Kestrine.Play.Hud;

/// <summary>When notes that went by end the song, it says what they had asked for.</summary>
public sealed class RhythmGameMissedUI : UIScreen, IBackButtonHandler
{
    [Inject] readonly MissedFeedbackController missedFeedbackController = null!;

    [Authored] SceneObject interactionLeftScreenRoot = null!;
    [Authored] TamberText interactionLeftScreenText = null!;

    public override string AnalayticsTrackingName => "RhythmGameMissed";
    public override bool ShouldLockInteractionDuringTransition => false;

    public void Setup() => Reset();

    public void Reset() => interactionLeftScreenRoot.Active = false;

    public void ShowInteractionsLeftScreen(IReadOnlyList<Interaction> notes)
    {
        interactionLeftScreenText.SetLoc(missedFeedbackController.GetTextLoc(missedFeedbackController.CreateMissedFeedbackData(notes)));
        interactionLeftScreenRoot.Active = true;
        if (CanEnter()) Enter();
    }

    /// <summary>The song is over in a moment; nothing is to come between.</summary>
    public bool OnBackButton() => true;
}
