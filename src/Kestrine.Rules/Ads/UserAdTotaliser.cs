/*
 * Reads and changes the ladder saved in the player's profile, and finds its template in the config
 * by the saved ads profile id and index. Null data means that there is no ladder. Whether to show
 * it and what state it is in are separate questions: ShouldShowAdTotaliser looks at the feature
 * flag, settings, requirements and content, while GetAdTotaliserState compares the current time
 * with the saved start and end. Nothing here moves on to another ladder, so a caller must do that
 * with Cmd_SetTotaliser.
 */
namespace Kestrine.Rules.Ads;

public enum AdTotaliserState { Disabled, Active, Expired, OnCooldown }

/// <summary>The player's progress on a ladder of rewards for watching ads.</summary>
public sealed class UserAdTotaliser(MyProfileTO profileTO)
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly KestrineTime time = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly IRewardSystem rewardSystem = null!;
    [Inject] readonly UserVideoAds userVideoAds = null!;

    public AdTotaliserTO? Data => profileTO.adTotaliser;
    public TotaliserTemplate? CurrentTotaliser => GetTotaliserTemplate(Data?.activeVideoAdsProfileId, Data?.profileTotaliserIndex ?? 0);
    public int NumberOfAdsWatchedInCurrentTotaliser => Data?.numberOfAdsWatchedInCurrentTotaliser ?? 0;
    public int TotalAdCountRequired => CurrentTotaliser?.totalCountRequired ?? 0;
    public List<TotaliserRewardTO>? CurrentTotaliserRewards => Data?.currentTotaliserRewards;
    public TotaliserRewardTO? TopReward => CurrentTotaliserRewards?.FirstOrDefault();
    public BeatmapTemplate? TopRewardBeatmap =>
        (TopReward?.reward as GachaBoxRewardTO)?.GachaBox?.beatmapSelection?.beatmaps.FirstOrDefault();

    public string? GetCurrentVideoAdProfileId() => userVideoAds.ActiveVideoAdsProfile?.id;
    /// <summary>
    /// A ladder saved without a profile id counts as belonging to the active profile.
    /// CurrentTotaliser has no such fallback and looks up the saved id as it is.
    /// </summary>
    public string? GetSavedTotaliserVideoAdProfileId() =>
        string.IsNullOrWhiteSpace(Data?.activeVideoAdsProfileId) ? GetCurrentVideoAdProfileId() : Data.activeVideoAdsProfileId;

    /// <summary>
    /// An index past the last ladder gives null and no exception, and GetAdTotaliserState then
    /// reports Disabled.
    /// </summary>
    public TotaliserTemplate? GetTotaliserTemplate(string? profileId, int index) =>
        FindSettings(profileId) is { } settings ? settings.totalisers.ElementAtOrDefault(index) : null;

    /// <summary>
    /// Whether the ladder may be shown. This depends on the ads profile that the ladder came from, not on the active one.
    /// </summary>
    public bool AdTotaliserEnabled() => featureFlags.AdTotaliserEnabled
        && FindSettings(GetSavedTotaliserVideoAdProfileId()) is { enabled: true } settings
        && requirements.IsRequirementsMet(settings.canShowRequirement);

    public AdTotaliserState GetAdTotaliserState()
    {
        if (Data is not { } data || CurrentTotaliser == null) return AdTotaliserState.Disabled;
        // Both ends belong to the active time. With a start at 10:00 and an end at 12:00, 09:59 is
        // OnCooldown, 10:00 and 12:00 are Active, and anything later is Expired.
        if (time.Timestamp < data.totaliserStartTime) return AdTotaliserState.OnCooldown;
        return time.Timestamp > data.totaliserEndTime ? AdTotaliserState.Expired : AdTotaliserState.Active;
    }

    public bool IsActive() => GetAdTotaliserState() == AdTotaliserState.Active;
    public bool HasTotaliserExpired() => GetAdTotaliserState() == AdTotaliserState.Expired;
    public bool IsOnCooldown() => GetAdTotaliserState() == AdTotaliserState.OnCooldown;

    public DateTime GetAdTotaliserCooldownEndTime()
    {
        // Only warns. The saved start time is still returned, or the default date if there is no
        // ladder.
        if (!IsOnCooldown()) Logger.WarnCh("VideoAds", "Ad totaliser is not on cooldown - cannot get cooldown end time.");
        return Data?.totaliserStartTime ?? default;
    }

    public bool IsContentValidToShowTotaliser() => TopReward?.reward is { } reward && rewardSystem.HasContentToBeRewarded(reward);
    /// <summary>
    /// The start and end times play no part here, so this can be true during a cooldown or after
    /// the ladder has expired.
    /// </summary>
    public bool ShouldShowAdTotaliser() => AdTotaliserEnabled() && CurrentTotaliser != null && IsContentValidToShowTotaliser();

    public void Cmd_IncrementAdsWatchedCount()
    {
        if (Data != null) Data.numberOfAdsWatchedInCurrentTotaliser++;
    }

    public void Cmd_SetTotaliser(AdTotaliserTO? totaliser) => profileTO.adTotaliser = totaliser;
    public void Cmd_ClearTotaliser() => Cmd_SetTotaliser(null);

    VideoAdsAdTotaliserSettings? FindSettings(string? profileId) => gameConfig.GetVideoAdsProfileById(profileId)?.AdTotaliserSettings;
}
