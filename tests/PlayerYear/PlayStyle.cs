namespace PlayerYear;

/// <summary>A kind of player: how often and how well they play.</summary>
/// <param name="SongsADay">On an ordinary day.</param>
/// <param name="DaysOff">The part of all days on which they don't come.</param>
/// <param name="FirstSkill">What part of the best score they reach in an easy song at first.</param>
/// <param name="LastSkill">The same after hundreds of plays.</param>
/// <param name="PlaysForGrade">How often they play a song in a row for a better grade.</param>
/// <param name="WeeksOfSongs">For how many weeks there must be songs that are new to them, even with bad luck.</param>
public sealed record PlayStyle(string Name, int SongsADay, double DaysOff, double FirstSkill, double LastSkill, int PlaysForGrade, int WeeksOfSongs)
{
    public static readonly IReadOnlyList<PlayStyle> All =
    [
        new("a song a day", 1, 0.1, 0.4, 0.7, 1, 20),
        new("an hour a day", 18, 0.15, 0.45, 0.85, 1, 4),
        new("a perfectionist", 10, 0.1, 0.55, 1, 5, 6),
    ];
}
