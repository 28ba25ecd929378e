namespace Kestrine.Play.Flow;

/// <summary>A finished play with its grade, its rewards and the player's previous results.</summary>
public sealed class GameResultPlayerData(RhythmGameResult gameResult)
{
    public RhythmGameResult GameResult { get; } = gameResult;
    public GameSetup Setup => GameResult.GameSetup;
    public required BeatmapScore Score { get; init; }
    /// <summary>The best score in this song before this play.</summary>
    public BeatmapScore? PreviousScore { get; init; }
    public Grade? PreviousGrade { get; init; }
    /// <summary>
    /// The number of songs that had counted towards the bonus cards before this play. The player gets these cards by watching an ad.
    /// </summary>
    public int PreviousBonusCardsSongProgressCount { get; init; }
    public bool DeluxeSongNowAvailableInGachaBox { get; init; }
    /// <summary>The play with its grade and rewards, as the game's rules recorded it. Null if the play doesn't count.</summary>
    public SongCompletedData? SongCompletedData { get; init; }
    /// <summary>Everything that the player has earned with the play.</summary>
    public Transaction? Transaction { get => field ?? SongCompletedData?.Transaction; init; }

    /// <summary>Returns the amount of a currency that the player has earned with the play.</summary>
    public int GetAmountGained(uint currency) => Transaction?.FindUnseenStepsOfType<CurrencyTransactionStep>()
        .Where(step => step.Currency?.id == currency).Sum(static step => step.AmountGained) ?? 0;

    public bool IsNewHighScore() => PreviousScore == null || Score.IsGreaterThan(PreviousScore);
}
