namespace PlayerYear;

/// <summary>A kind of player: how often and how well they play.</summary>
/// <param name="SongsADay">The average number of songs on a day on which they play.</param>
/// <param name="DaysOff">The fraction of days on which they don't play.</param>
/// <param name="FirstSkill">Their score in an easy song at first, as a fraction of the best possible one.</param>
/// <param name="LastSkill">Their score in an easy song after hundreds of plays, as a fraction of the best possible one.</param>
/// <param name="PlaysForGrade">The higher this is, the more often they repeat a song for a better grade.</param>
/// <param name="WeeksOfSongs">They must not win their last song before this week.</param>
public sealed record PlayStyle(
    string Name, int SongsADay, double DaysOff, double FirstSkill, double LastSkill, int PlaysForGrade, int WeeksOfSongs)
{
    public static readonly IReadOnlyList<PlayStyle> All =
    [
        new("a song a day", 1, 0.1, 0.4, 0.7, 1, 20),
        new("an hour a day", 18, 0.15, 0.45, 0.85, 1, 4),
        new("a perfectionist", 10, 0.1, 0.55, 1, 5, 6),
    ];
}
