namespace Kestrine.Play.Score;

/// <summary>The results of one kind of notes in this play.</summary>
public sealed class TrackedInteractionData
{
    public const int MaxStreakMultiplier = 10;

    /// <summary>
    /// The number of notes that were judged at each streak multiplier. The index is the multiplier, rounded to a whole number.
    /// </summary>
    public int[] CountForMultiplier { get; } = new int[MaxStreakMultiplier];
    public int ConsideredLateCount { get; private set; }
    public ScoreTypeDictionary<int> ScoreTypeAndCounts { get; } = new();

    public TrackedInteractionData() => Clear();

    /// <param name="count">How often to count the judgement. -1 removes one that was counted before.</param>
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
