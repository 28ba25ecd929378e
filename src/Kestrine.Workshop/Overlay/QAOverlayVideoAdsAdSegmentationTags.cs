using Kestrine.Rules.Shop.Purchases;

namespace Kestrine.Workshop.Overlay;

/// <summary>Shows the facts that decide which ads the player gets.</summary>
public sealed class QAOverlayVideoAdsAdSegmentationTags : QAOverlayElement
{
    [Inject] readonly UserIAPs userIAPs = null!;
    [Inject] readonly CountryTierSystem countryTierSystem = null!;
    [Inject] readonly IMorvicPlayerData playerData = null!;
    [Inject] readonly IMorvicTime morvicTime = null!;
    [Inject] readonly UserDebugData userDebugData = null!;

    TamberText facts = null!, age = null!;
    TimeSpan shownAge;

    protected override void Setup(ToolList controls)
    {
        facts = controls.Status();
        age = controls.Status();
    }

    protected override void Refresh()
    {
        var bought = userIAPs.LastPurchaseTime;
        var country = countryTierSystem.GetCountry();
        facts.SetLocalisedText($"""
            Last purchase: {(bought <= DateTime.UnixEpoch ? "N/A" : $"{bought:T} {bought:d}")}
            Country and tiers: {string.Join(", ", [country?.id, .. country?.tiers.Select(static tier => tier.id) ?? []])}
            Platform: {DeviceProfile.Platform}
            Player since {playerData.ProfileCreationTime:T} {playerData.ProfileCreationTime:d}
            """);
    }

    protected override void OnUpdate()
    {
        var passed = morvicTime.ExecutionTimestamp + userDebugData.GetDebugCheatSkipTimespan() - playerData.ProfileCreationTime;
        if ((long)passed.TotalSeconds == (long)shownAge.TotalSeconds) return;
        shownAge = passed;
        age.SetLocalisedText($"{passed.Days} Days, {passed.Hours}:{passed.Minutes}:{passed.Seconds}");
    }
}
