namespace Kestrine.Rules.LiveOps;

/// <summary>Finds errors in the configuration of events before players get it.</summary>
public static class LiveOpsEventValidation
{
    public static LiveOpsValidationResult Create() => LiveOpsValidationResult.Create("LiveOpsEventValidation");

    public static LiveOpsValidationResult ValidateLiveOpsEvents(
        IEnumerable<BaseLiveOpsEventTemplate?>? templates, GameConfig gameConfig, LiveOpsValidationResult? validationResult = null)
    {
        validationResult ??= Create();
        foreach (var template in templates ?? []) ValidateLiveOpsEvent(template, gameConfig, validationResult);
        return validationResult;
    }

    public static LiveOpsValidationResult ValidateLiveOpsEvent(
        BaseLiveOpsEventTemplate? template, GameConfig gameConfig, LiveOpsValidationResult? validationResult = null)
    {
        validationResult ??= Create();
        return template switch
        {
            null => Fail("Null liveOpsEventTemplate", validationResult),
            LiveOpsSongShuffleEventTemplate shuffle => TestSongChoiceEvent(shuffle, gameConfig, validationResult),
            LiveOpsLeaderboardEventTemplate leaderboard => TestLeaderboardEvent(leaderboard, gameConfig, validationResult),
            LiveOpsTotaliserEventTemplate => validationResult,
            _ => Fail("BaseLiveOpsEventTemplate not allowed.", validationResult),
        };
    }

    public static LiveOpsValidationResult TestSongChoiceEvent(
        LiveOpsSongShuffleEventTemplate? template, GameConfig gameConfig, LiveOpsValidationResult? validationResult = null) =>
        template == null ? Fail("Null SongChoiceEventTemplate", validationResult) : validationResult ?? Create();

    public static LiveOpsValidationResult TestLeaderboardEvent(
        LiveOpsLeaderboardEventTemplate? template, GameConfig gameConfig, LiveOpsValidationResult? validationResult = null) =>
        template == null ? Fail("Null LeaderboardEventTemplate", validationResult) : validationResult ?? Create();

    static LiveOpsValidationResult Fail(string fault, LiveOpsValidationResult? validationResult)
    {
        validationResult ??= Create();
        validationResult.AddFail(LiveOpsValidationResult.ResultType.FailFatal, fault);
        return validationResult;
    }

    public static string GetLiveOpsEventTitle(BaseLiveOpsEventTemplate? template) =>
        template == null ? "" : $"LiveOpsEvent id:{template.id} ({template.idLabel})";
}
