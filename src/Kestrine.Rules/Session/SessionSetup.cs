/*
 * Brings a profile up to date in one long sequence. Run first deals with removed content, then
 * refreshes the shop, creates missing records, lets the features start their session, and ends
 * with cleanups, several of them behind feature flags. Get fetches systems that the container has
 * bound, while New creates a helper for a single use.
 */
namespace Kestrine.Rules.Session;

/// <summary>
/// Runs each feature's part of a session start. The order must stay: each step uses the profile as the previous one left it, and a server
/// runs the same steps.
/// </summary>
sealed class SessionSetup(
    MyProfileTO profileTO, FeatureFlags featureFlags, FriendBragSettings brags, SubProfilesInstaller subProfiles,
    IMorvicDiContainer container)
{
    public void Run(DateTime timestamp, bool campaignChanged)
    {
        Get<CampaignGachaBoxesSystem>().Cmd_SanitiseGachaBoxesIfNecessary();
        // Removed beatmaps and cosmetics are resolved before the shop is refreshed, so that the
        // refresh works on a profile already rid of them.
        New<BeatmapAndSongRemovalResolver>().ResolveBeatmapsRemoved();
        New<CosmeticRemovalResolver>().ResolveCosmeticsRemoved();
        Get<UserTransactions>().Cmd_SanitiseVenueUnlockedTransactions();
        Get<UserStarMilestones>().Cmd_OnSessionStarted();
        Get<UserStarMilestoneGachaBoxes>().Cmd_OnSessionStarted();
        // Must come before the refresh, which would otherwise start from the items of the previous
        // campaign.
        if (campaignChanged) Get<UserShopItems>().Cmd_ClearShopItemsDueToLocalisedCampaignChange();
        Get<ShopSystem>().Cmd_RefreshShop(timestamp);
        Get<UserShopIAPState>().Cmd_SanitisePendingIAPs();
        Get<UserPurchasingV2>().Cmd_SanitisePendingIAPs();
        // From here on, the records exist. A new step that relies on one of them belongs below
        // this line, as an older profile may still lack it above.
        CreateMissingRecords();

        Get<ProfileIconsSystem>().Cmd_OnSessionStarted();
        Get<UserActiveRhythmGame>().OnSessionStarted();
        Get<CampaignGachaBoxesSystem>().OnSessionStarted();
        Get<StarMilestoneGachaBoxSystem>().Cmd_OnSessionStarted();
        Get<UserCases>().OnSessionStarted();
        Get<CasesSystem>().OnSessionStarted();
        Get<UserDeeplinkRewards>().OnSessionStarted();
        Get<CallingCardSystem>().Cmd_OnSessionStarted();
        Get<EmojiSystem>().Cmd_OnSessionStarted();
        Get<TrackSkinSystem>().Cmd_OnSessionStarted();
        Get<PromoInterstitialSystem>().Cmd_OnSessionStarted();
        Get<Season_SeasonCmds>().TryMigratePointsThresholdChanges();
        Get<ShopSubSystems>().Cmd_OnSessionStarted();
        Get<LiveOpsEventHandlers>().Cmd_OnSessionStarted();
        Get<UserVideoAds>().Cmd_OnSessionStarted();
        Get<VideoAdsProfileSystem>().Cmd_OnSessionStarted();
        Get<AdTotaliserSystem>().Cmd_OnSessionStarted();
        Get<ReactivationBundleSystem>().Cmd_OnSessionStarted();
        // The second part of a campaign change waits until the features have started their
        // session. The boxes are made valid before the venue boxes among them are refreshed.
        if (campaignChanged)
        {
            Get<GlobalLeaderboards>().UploadAll();
            Get<CampaignGachaBoxesSystem>().Cmd_EnsureGachaBoxesAreValid();
            Get<CampaignGachaBoxesSystem>().Cmd_RefreshAnyVenueBoxes();
        }
        New<InterruptedVideoAd>().Recover();

        if (featureFlags.RemoveBeatenBrags) Get<UserFriendBrags>().Cmd_RemoveBeatenBrags();
        if (featureFlags.SanitiseBrags)
            Get<UserFriendBrags>().Cmd_SanitiseBragsOnSessionStart(brags.TriggerRemovalAfterBrags, brags.ExpireBragsAfterDays);
        if (featureFlags.SanitiseRoostersOnStartup)
        {
            Get<LiveOpsEventHandlers>().Cmd_SanitiseRoosters();
            Get<LegacyShopSystemRoosters>().Cmd_SanitiseRoosters();
        }
        // These three cleanups run whatever the flags say, unlike those around them.
        Get<CallingCardSystem>().Cmd_SanitiseCallingCards();
        Get<EmojiSystem>().Cmd_SanitiseEmojis();
        Get<TrackSkinSystem>().Cmd_SanitiseTrackSkins();
        if (featureFlags.SanitiseCompleteTransactions) Get<UserTransactions>().Cmd_SanitiseCompleteTransactions();
    }

    /// <summary>
    /// Fills in only what is null, so existing records keep their data and a repeated run changes
    /// nothing in them.
    /// </summary>
    void CreateMissingRecords()
    {
        var root = profileTO.Root;
        profileTO.friendBrags ??= new(root);
        profileTO.hardGates ??= new(root);
        profileTO.freeSongChoicePromos ??= new(root);
        profileTO.playerCustomisations ??= new(root);
        profileTO.adTotaliser ??= new(root);
        profileTO.playerNameChangeInfo ??= new(root);
        // Follows the order of BindSubProfiles, which thereby sets the order of the records in a
        // new profile. Each listed type must be resolvable from the container and implement
        // IBaseSubProfile, or the session's start fails here.
        foreach (var type in subProfiles.SubTypes) ((IBaseSubProfile)container.Resolve(type)).EnsureDataExists();
    }

    T Get<T>() where T : class => container.Resolve<T>();
    T New<T>() where T : class => container.CreateInstance<T>();
}
