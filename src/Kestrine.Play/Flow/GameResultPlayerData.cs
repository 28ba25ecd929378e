namespace Kestrine.Play.Flow;

/// <summary>A finished play as its player sees it: graded, beside what they had reached before.</summary>
public sealed class GameResultPlayerData(RhythmGameResult gameResult)
{
    public RhythmGameResult GameResult { get; } = gameResult;
    public GameSetup Setup => GameResult.GameSetup;
    public required BeatmapScore Score { get; init; }
    /// <summary>The song's best before this play.</summary>
    public BeatmapScore? PreviousScore { get; init; }
    public Grade? PreviousGrade { get; init; }
    /// <summary>The number of songs that counted towards bonus cards for an ad, before this play.</summary>
    public int PreviousBonusCardsSongProgressCount { get; init; }
    public bool DeluxeSongNowAvailableInGachaBox { get; init; }
    /// <summary>What the rules made of the play; nothing where it doesn't count.</summary>
    public SongCompletedData? SongCompletedData { get; init; }
    /// <summary>What the play has earned.</summary>
    public Transaction? Transaction { get => field ?? SongCompletedData?.Transaction; init; }

    /// <summary>What the play has earned of a currency.</summary>
    public int GetAmountGained(uint currency) => Transaction?.FindUnseenStepsOfType<CurrencyTransactionStep>()
        .Where(step => step.Currency?.id == currency).Sum(static step => step.AmountGained) ?? 0;

    public bool IsNewHighScore() => PreviousScore == null || Score.IsGreaterThan(PreviousScore);
}
