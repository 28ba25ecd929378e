namespace Kestrine.Play.Score;

/// <summary>How one kind of note went in this play.</summary>
public sealed class TrackedInteractionData
{
    public const int MaxStreakMultiplier = 10;

    /// <summary>How many notes were judged at each streak multiplier, rounded.</summary>
    public int[] CountForMultiplier { get; } = new int[MaxStreakMultiplier];
    public int ConsideredLateCount { get; private set; }
    public ScoreTypeDictionary<int> ScoreTypeAndCounts { get; } = new();

    public TrackedInteractionData() => Clear();

    /// <param name="count">-1 takes one back.</param>
    public void Record(ScoreType type, float multiplier, bool isLate, int count = 1)
    {
        CountForMultiplier[Math.Clamp((int)MathF.Round(multiplier), 0, MaxStreakMultiplier - 1)] += count;
        if (isLate) ConsideredLateCount += count;
        ScoreTypeAndCounts[type] += count;
    }

    public void Clear()
    {
        Array.Clear(CountForMultiplier);
        ConsideredLateCount = 0;
        foreach (var type in GameScoring.AllScoreTypes) ScoreTypeAndCounts[type] = 0;
    }
}
