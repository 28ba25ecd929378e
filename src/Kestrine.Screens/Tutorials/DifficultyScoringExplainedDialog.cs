/*
 * Explains scoring with a dialog and an element that pairs a difficulty with its maximum score.
 * The element sets itself up in OnStarted: it finds the difficulty by its authored label, then the
 * score entry for it, and passes both to the last Setup. The dialog only handles its exit and
 * opening animation.
 */
using System.Collections;
using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Tutorials;

/// <summary>Shows the score of a perfect play in each difficulty.</summary>
public sealed class DifficultyScoringExplainedDialog : UIDialog
{
    [Authored] UIButton continueButton = null!;
    /// <summary>Replaces the opening animation, in templates that need several animations in a row.</summary>
    [Authored] FlowChain? animateIn = null;

    [Inject]
    void Listen() => AddExits(continueButton);

    protected override IEnumerator TransitionIn() => animateIn ? animateIn.PlayCoroutine() : base.TransitionIn();
}

public sealed class DifficultyScoringExplainedDialogElement : Component
{
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] SongDifficultyElement songDifficultyElement = null!;
    [Authored] TamberText maxScoreValueLabel = null!;
    [Authored] string difficultyString = "";

    public SongDifficulty? Difficulty => Array.Find(Config.SongConfig.SongDifficulties, row => row.idLabel == difficultyString);

    protected override void OnStarted() => Setup(Difficulty);

    public void Setup(SongDifficulty? difficulty)
    {
        // An unknown label only logs a warning, and the element keeps what its template shows.
        if (difficulty is not { } shown)
        {
            Logger.WarnCh("Ftue", "Invalid difficulty for DifficultyScoringExplainedDialogElement");
            return;
        }
        Setup(shown, Array.Find(gameConfig.TopOfFunnelConfig.DisplayScoresForDifficulty, entry => entry.Difficulty == shown));
    }

    public void Setup(SongDifficulty difficulty, DisplayScoreMaxValueForDifficulty? difficultyScore)
    {
        songDifficultyElement.Setup(difficulty, forceShow: true);
        // A difficulty without an entry in DisplayScoresForDifficulty arrives with a null score
        // and is shown as 0.
        maxScoreValueLabel.SetLoc(difficultyScore?.MaxScore ?? 0);
    }
}
