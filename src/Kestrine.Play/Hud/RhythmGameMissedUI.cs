namespace Kestrine.Play.Hud;

/// <summary>Explains how missed notes should have been played, if they have ended the song.</summary>
public sealed class RhythmGameMissedUI : UIScreen, IBackButtonHandler
{
    [Inject] readonly MissedFeedbackController missedFeedbackController = null!;

    [Authored] SceneObject interactionLeftScreenRoot = null!;
    [Authored] TamberText interactionLeftScreenText = null!;

    /// <summary>Shown if a touch hit no note, for example because it was on the wrong lane.</summary>
    [Authored] SceneObject interactionFailedRoot = null!;
    [Authored] TamberText interactionFailedText = null!;

    public override string AnalayticsTrackingName => "RhythmGameMissed";
    public override bool ShouldLockInteractionDuringTransition => false;

    public void Setup() => Reset();

    public void Reset()
    {
        interactionFailedRoot.Active = false;
        interactionLeftScreenRoot.Active = false;
    }

    public void ShowInteractionsLeftScreen(IReadOnlyList<Interaction> notes)
    {
        ShowLeftScreenText(missedFeedbackController.GetTextLoc(missedFeedbackController.CreateMissedFeedbackData(notes)));
        if (CanEnter()) Enter();
    }

    public void ShowLeftScreenText(string key) => Show(interactionLeftScreenRoot, interactionLeftScreenText, key);
    public void ShowInteractionMissedText(string key) => Show(interactionFailedRoot, interactionFailedText, key);

    static void Show(SceneObject root, TamberText text, string key)
    {
        text.SetLoc(key);
        root.Active = true;
    }

    /// <summary>Handles the back button without doing anything, since the song is over in a moment.</summary>
    public bool OnBackButton() => true;
}
