namespace Kestrine.Rules.Giving;

/// <summary>Checks the rewards that links may promise. Links can reach any player, so only few kinds of rewards are allowed.</summary>
public static class LiveOpsDeeplinkValidation
{
    public static LiveOpsValidationResult CreateResult() => LiveOpsValidationResult.Create("LiveOpsDeeplinkTester");

    public static LiveOpsValidationResult ValidateLiveDeeplinks(
        IEnumerable<LiveOpsDeeplinkRewardTemplate?> templates, GameConfig gameConfig, BeatmapUsageData? allBeatmapsInGame,
        LiveOpsValidationResult? validationResult = null)
    {
        validationResult ??= CreateResult();
        foreach (var template in templates) ValidateLiveOpsDeeplink(template, gameConfig, allBeatmapsInGame, validationResult);
        return validationResult;
    }

    public static void ValidateLiveOpsDeeplink(
        LiveOpsDeeplinkRewardTemplate? template, GameConfig gameConfig, BeatmapUsageData? allBeatmapsInGame, LiveOpsValidationResult result)
    {
        if (template == null)
        {
            Fail("Null LiveOpsDeeplinkRewardTemplate");
            return;
        }
        if (string.IsNullOrEmpty(template.id)) Fail("liveOpsDeeplinkRewardTemplate.id is NULL");
        else if (string.IsNullOrEmpty(template.idLabel)) Fail(template.id + " has NULL idLabel");
        else if (template.endTimeMsecs == 0) Fail(template.idLabel + " has default endTime");
        else if (template.viewerStatus == DeeplinkViewerStatus.Unknown) Fail(template.idLabel + " unknown viewer status");
        if (template.endTimeMsecs <= template.startTimeMsecs) Fail(template.idLabel + " endTime is not after startTime");

        var hardCurrency = gameConfig.CommonCurrencies.HardCurrency?.id;
        int hardCurrencies = 0, passes = 0, others = 0;
        foreach (var reward in template.rewards?.Rewards ?? [])
        {
            switch (reward)
            {
                case BeatmapRewardTemplate song:
                    var validity = BeatmapTemplateExtensions.CheckCuratedBeatmapValidity(song.Beatmap, allBeatmapsInGame);
                    if (validity.IsError) Fail(validity.GetError($"LiveOpsDeepLinkRewardTemplate [{template.idLabel}]"));
                    break;
                case CurrencyRewardTemplate currency when currency.Currency_id == hardCurrency: hardCurrencies++; break;
                case HardGatePassRewardTemplate: passes++; break;
                case GachaBoxRewardTemplate box:
                    if (!gameConfig.DeeplinkRewardSettings.allowedGachaBoxes_id.Contains(box.GachaBox_id ?? 0))
                        Fail(
                            $"{template.idLabel} gachabox :{box.GachaBox?.idLabel} is not in the DeeplinkRewardSettings.allowedGachaBoxes");
                    break;
                case CosmeticGachaBoxRewardTemplate: break;
                default: others++; break;
            }
        }
        if (hardCurrencies > 1) Fail(template.idLabel + " has more than 1 Hard Currency Rewards");
        if (passes > 1) Fail(template.idLabel + " has more than 1 Hard gate Rewards");
        if (others > 0) Fail(template.idLabel + " has other rewards to Beatmaps/Hard Currency/Hard gate");

        void Fail(string text) => result.AddFail(LiveOpsValidationResult.ResultType.FailFatal, text);
    }
}
