using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Tutorials;

/// <summary>Says what a perfect play is worth in each difficulty.</summary>
public sealed class DifficultyScoringExplainedDialog : UIDialog
{
    [Authored] UIButton continueButton = null!;

    [Inject]
    void Listen() => AddExits(continueButton);
}

public sealed class DifficultyScoringExplainedDialogElement : Component
{
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] SongDifficultyElement songDifficultyElement = null!;
    [Authored] TamberText maxScoreValueLabel = null!;
    [Authored] string difficultyString = "";

    protected override void OnStarted()
    {
        if (Array.Find(Config.SongConfig.SongDifficulties, row => row.idLabel == difficultyString) is not { } shown)
        {
            Logger.WarnCh("Ftue", "Invalid difficulty for DifficultyScoringExplainedDialogElement");
            return;
        }
        songDifficultyElement.Setup(shown, forceShow: true);
        maxScoreValueLabel.SetLoc(
            Array.Find(gameConfig.TopOfFunnelConfig.DisplayScoresForDifficulty, entry => entry.Difficulty == shown)?.MaxScore ?? 0);
    }
}
