namespace Kestrine.Game.Widgets.Songs;

/// <summary>Shows the player's best score in a song, with its stars and its medal.</summary>
public sealed class SongBestScoreElement : UIElement
{
    [Authored] TamberText? bestScoreText = null;
    [Authored] GradeDisplayElement? gradeDisplayElement = null;
    [Authored] StarElements? starElements = null;

    BeatmapTemplate? beatmap;
    int score;
    Grade? grade;

    public void SetBeatmap(BeatmapTemplate? beatmap, int score, Grade? grade)
    {
        this.beatmap = beatmap;
        this.score = score;
        this.grade = grade;
        Draw();
    }

    public void Draw()
    {
        if (gradeDisplayElement) gradeDisplayElement.Setup(grade, score, beatmap.GetDifficulty());
        if (starElements) starElements.Setup(grade);
        if (!bestScoreText) return;
        if (score < 1) bestScoreText.SetLoc("playsongscreen-no-score-for-song");
        else bestScoreText.SetLoc(score);
    }

    public StarElement? GetStar(int starIndex) => starElements ? starElements.GetStar(starIndex) : null;

    public void SetMedal(Grade? grade, bool isPerfectScore)
    {
        if (gradeDisplayElement) gradeDisplayElement.SetMedal(grade, isPerfectScore);
    }

    /// <summary>Shows this number of stars until <see cref="Draw"/>, without the new ones that are still flying in.</summary>
    public void TemporarilyShowStarCount(int starCount)
    {
        if (starElements) starElements.Setup(starCount);
    }
}
