namespace Kestrine.Rules.LiveOps;

/// <summary>Looks for faults in events before players get them.</summary>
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
        var fault = template switch
        {
            null => "Null liveOpsEventTemplate",
            LiveOpsSongShuffleEventTemplate or LiveOpsLeaderboardEventTemplate or LiveOpsTotaliserEventTemplate => null,
            _ => "BaseLiveOpsEventTemplate not allowed.",
        };
        if (fault != null) validationResult.AddFail(LiveOpsValidationResult.ResultType.FailFatal, fault);
        return validationResult;
    }

    public static string GetLiveOpsEventTitle(BaseLiveOpsEventTemplate? template) =>
        template == null ? "" : $"LiveOpsEvent id:{template.id} ({template.idLabel})";
}
