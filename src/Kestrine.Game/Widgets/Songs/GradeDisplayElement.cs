namespace Kestrine.Game.Widgets.Songs;

/// <summary>Shows the best grade that was reached in a song: its stars, and its medal if it has one.</summary>
public sealed class GradeDisplayElement : UIElement
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly GradingSystem gradingSystem = null!;

    [Authored] StarElements? starsDisplay = null;
    [Authored] TotalStarsElement? starsTotal = null;
    [Authored] GradeElement? medalDisplay = null;

    public void Setup(BeatmapTO? song) => Setup(song?.HighestGrade, song?.HighestScore?.absoluteScore ?? 0, song?.template.GetDifficulty());

    public void Setup(Grade? grade, int score, SongDifficulty? difficulty)
    {
        if (starsDisplay) starsDisplay.Setup(grade);
        if (starsTotal) starsTotal.Setup(grade?.starsForAchievingGrade ?? 0);
        SetMedal(grade, difficulty != null && score == GradingSystem.GetAbsoluteMaxScoreForDifficulty(gameConfig, difficulty));
    }

    public void SetMedal(Grade? grade, bool isPerfectScore)
    {
        if (!medalDisplay) return;
        var isMedal = gradingSystem.IsMedalGrade(grade);
        medalDisplay.Setup(isMedal ? grade : null, isPerfectScore: isPerfectScore);
        medalDisplay.Object.Active = isMedal;
    }
}
