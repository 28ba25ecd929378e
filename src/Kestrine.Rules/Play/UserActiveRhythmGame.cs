namespace Kestrine.Rules.Play;

/// <summary>
/// The play that is under way. It is stored in the profile, so that each play is started and ended once, even if the game was closed in
/// between. Also calculates the price of continuing after a fail.
/// </summary>
public sealed class UserActiveRhythmGame(GameConfig gameConfig, MyProfileTO profileTO, Requirements requirements, IMorvicTime time)
{
    /// <summary>The play that the last session left open. It can't be ended any more.</summary>
    public ActiveRhythmGameTO? LastSessionActiveRhythmGame { get; set; }

    public ActiveRhythmGameTO? ActiveGame => profileTO.activeRhythmGame;
    /// <summary>Whether a play has started. While a song is only being introduced, there is none yet.</summary>
    public bool HasActiveGame => !string.IsNullOrEmpty(ActiveGameUniqueId);
    public string? ActiveGameUniqueId => ActiveGame?.uniqueId;
    public BeatmapTemplate? ActiveBeatmapTemplate => ActiveGame?.song;
    public BeatmapTemplate? IntroedSong => ActiveGame?.song;
    public uint ActiveBeatmapTemplateId => ActiveGame?.song_id ?? 0;
    public BaseLiveOpsEventTemplate? AssociatedEvent => ActiveGame?.associatedLiveOpsEvent;

    public void OnSessionStarted()
    {
        LastSessionActiveRhythmGame = ActiveGame;
        profileTO.activeRhythmGame = null;
    }

    public void OnFtueSkipped() => profileTO.activeRhythmGame = null;

    public MorvicResult OnRhythmGameIntro(RhythmGameIntro_MorvicAudit audit)
    {
        if (HasActiveGame) return AlreadyActive();
        profileTO.activeRhythmGame = new(audit.Root) { song = audit.song, startedTime = time.ExecutionTimestamp };
        return MorvicResult.CreateSuccess();
    }

    public MorvicResult CheckStart(RhythmGameStarted_MorvicAudit audit)
    {
        if (HasActiveGame) return AlreadyActive();
        return string.IsNullOrEmpty(audit.uniqueId)
            ? MorvicResult.CreateFail(ErrorCodes.RhythmGameSongUniqueIdMissing, "Rhytham game start requires uniqueID.")
            : MorvicResult.SuccessfulResult;
    }

    public MorvicResult OnRhythmGameStarted(RhythmGameStarted_MorvicAudit audit)
    {
        var check = CheckStart(audit);
        if (check.IsSuccessful)
            profileTO.activeRhythmGame = new(audit.Root)
            {
                song = audit.song,
                uniqueId = audit.uniqueId,
                associatedLiveOpsEvent = audit.associatedLiveOpsEvent,
                startedTime = time.ExecutionTimestamp,
            };
        return check;
    }

    /// <summary>Checks whether the play can end, for callers that have more to check before they end it.</summary>
    public MorvicResult CheckEnd(RhythmGameEnded_MorvicAudit audit)
    {
        if (!HasActiveGame) return MorvicResult.CreateFail(ErrorCodes.RhythmGameNotActive, "Rhytham game not active...");
        return ActiveBeatmapTemplateId == audit.song?.id
            ? MorvicResult.SuccessfulResult
            : MorvicResult.CreateFail(
                ErrorCodes.RhythmGameSongMissmatch, $"Expecting to end {ActiveBeatmapTemplate?.idLabel} but it was {audit.song?.idLabel}");
    }

    public MorvicResult OnRhythamGameEnded(RhythmGameEnded_MorvicAudit audit)
    {
        var check = CheckEnd(audit);
        if (check.IsSuccessful) profileTO.activeRhythmGame = null;
        return check;
    }

    /// <summary>Returns the price of a continue. For the first one, <paramref name="retryCount"/> is 1.</summary>
    public CurrencyAmountTO CalculateRetryCost(BeatmapVariantType variantType, int starIndex, int retryCount) => new(profileTO.Root)
    {
        currency = gameConfig.CommonCurrencies.HardCurrency,
        amount = GetPrice(variantType, starIndex, retryCount)?.HardCurrencyCost ?? 0,
    };

    public bool CanUseVideoAdForRetry(BeatmapVariantType variantType, int starIndex, int retryCount) =>
        GetPrice(variantType, starIndex, retryCount) is { CanUseVideoAd: true };

    /// <summary>Whether a fail is counted. Fails are only counted if continuing costs something.</summary>
    public bool ShouldIncreaseFailCount(BeatmapVariantType variantType, int numStars) =>
        GetOption(variantType)?.StarCountBeforeRetryCost <= numStars;

    public RetryGameplayTemplate? GetOption(BeatmapVariantType variantType) =>
        gameConfig.TopOfFunnelConfig.RetryGameplayOptions.FirstOrDefault(option => option.VariantType == variantType);

    public bool RequiresRetryCost(RetryGameplayTemplate? optionTemplate, int starIndex) => optionTemplate != null
        && starIndex >= optionTemplate.StarCountBeforeRetryCost
        && !requirements.IsRequirementsMet(gameConfig.FtueConfig.freeGemSkipRequirement);

    /// <summary>
    /// Returns the price of a continue. After the last entry, each continue costs as much as that entry. A count below 1 is treated as 1,
    /// so that it isn't free.
    /// </summary>
    public static RetryGameplayOptionEntry? GetOptionForRetryCount(RetryGameplayTemplate? optionTemplate, int retryCount) =>
        optionTemplate is { Entries.Length: > 0 }
        ? optionTemplate.Entries[Math.Clamp(retryCount, 1, optionTemplate.Entries.Length) - 1]
        : null;

    RetryGameplayOptionEntry? GetPrice(BeatmapVariantType variantType, int starIndex, int retryCount)
    {
        var option = GetOption(variantType);
        return RequiresRetryCost(option, starIndex) ? GetOptionForRetryCount(option, retryCount) : null;
    }

    static MorvicResult AlreadyActive() =>
        MorvicResult.CreateFail(ErrorCodes.RhythmGameAlreadyActive, "Rhytham game already active, that game needs to be 'resolved' first.");
}
