/*
 * Fills the container for one player in a single pass through Register. Objects from the context
 * come first, then the databases with their settings, the sub-profiles and the shop's offers;
 * after that, each feature's Bind adds its own classes. The container is the state that all these
 * steps share. Some classes are entered in a second list besides the container, an installer that
 * is itself bound, so that other code can walk that list or look a class up in it.
 */
namespace Kestrine.Rules.Session;

/// <summary>Binds everything that the rules of one player need: the context, the configuration and every feature's systems.</summary>
sealed class MorvicDiBindingsInstaller : IMorvicDiBindingsRegistra
{
    /// <summary>
    /// Requires a context whose GameSetup is a MorvicGameSetup and whose BaseProfileTO is a
    /// MyProfileTO; another type ends in an InvalidCastException here, before the features are
    /// bound. The casts also matter for lookup: the instances are bound under these concrete types,
    /// which MorvicHeaderProcessor and SessionSetup name in their constructors.
    /// </summary>
    public void Register(IMorvicDiBindings container, MorvicContext context)
    {
        container.BindInstance((MorvicGameSetup)context.GameSetup);
        container.BindInstance(context.Time);
        container.BindInstance(context.MorvicPlayerData);
        container.BindInstance(context.TesselRoot);
        container.BindInstance((MyProfileTO)context.BaseProfileTO);
        BindConfiguration(container, context.TesselRoot);
        BindSubProfiles(container);
        BindOffers(container);

        SessionRules.Bind(container);
        RewardsRules.Bind(container);
        GivingRules.Bind(container);
        ConditionsRules.Bind(container);
        FeaturesRules.Bind(container);
        SongsRules.Bind(container);
        PlayRules.Bind(container);
        PlayerRules.Bind(container);
        CosmeticsRules.Bind(container);
        BoxesRules.Bind(container);
        ShopRules.Bind(container);
        SeasonsRules.Bind(container);
        LiveOpsRules.Bind(container);
        AdsRules.Bind(container);
    }

    /// <summary>
    /// Binds the databases whole, and then the parts of GameConfig one by one, so that a class can
    /// ask for just the part it uses. SessionSetup, for example, takes FeatureFlags and
    /// FriendBragSettings without GameConfig.
    /// </summary>
    static void BindConfiguration(IMorvicDiBindings container, TesselRoot root)
    {
        var game = BindDatabase<GameConfig>(container, root);
        BindDatabase<SongConfig>(container, root);
        BindDatabase<LiveOpsBundleConfig>(container, root);
        BindDatabase<LiveOpsEventConfig>(container, root);
        BindDatabase<LiveOpsDeeplinkRewardConfig>(container, root);
        BindDatabase<LiveOpsSeasonConfig>(container, root);
        // The name only replaces the type's name in the exception's text; the lookup still goes by
        // the type.
        BindDatabase<LiveOpsCallingCardsConfig>(container, root, "CallingCardsConfig");
        BindDatabase<LiveOpsProfileIconConfig>(container, root);
        var trackSkins = BindDatabase<LiveOpsTrackSkinConfig>(container, root);
        BindDatabase<LiveOpsEmojiConfig>(container, root);

        // A configuration that wasn't loaded from a file may lack settings.
        game.AddMissing();
        // These properties are read once, here, so they must come after AddMissing. Moved above
        // it, a binding would get whatever the property held before the gaps were filled.
        container.BindInstance(game.Config);
        container.BindInstance(game.FeatureFlags);
        container.BindInstance(game.SeasonSettings);
        container.BindInstance(game.LiveOpsEventSettings);
        // When the setting is null, an object on the same root is bound in its place. It isn't
        // written back, so code that reads shuffleEvt through LiveOpsEventSettings still finds
        // null and must handle that. The same holds for the other fallbacks below.
        container.BindInstance(game.LiveOpsEventSettings.shuffleEvt ?? new(root));
        container.BindInstance(game.LiveOpsLeaderboardEventSettings);
        container.BindInstance(game.LiveOpsTotaliserEventSettings);
        container.BindInstance(game.LiveOpsBundleSettings);
        container.BindInstance(game.FriendBragSettings);
        container.BindInstance(game.CampaignSongsConfig);
        container.BindInstance(game.CampaignGachaBoxesSettings);
        container.BindInstance(game.ShopSettings);
        container.BindInstance(game.ShopSettings.ThemeBoxSettings ?? new(root));
        container.BindInstance(game.ShopSettings.FeaturedSongSettings ?? new(root));
        container.BindInstance(game.ShopSettings.LeaderboardEventBundleSettings ?? new(root));
        container.BindInstance(trackSkins.TrackSkinSettings ?? new(root));
    }

    /// <summary>
    /// Looks the database up by its type and stops the whole registration if the root has none, so
    /// a missing database shows up here and not at its first use. Without SongConfig, the message
    /// is "SongConfig is not registered to tessel root". The database is also returned, for callers
    /// that bind parts of it.
    /// </summary>
    static T BindDatabase<T>(IMorvicDiBindings container, TesselRoot root, string? name = null) where T : TesselDatabase
    {
        var database = root.GetDb<T>()
            ?? throw new InvalidOperationException((name ?? typeof(T).Name) + " is not registered to tessel root");
        container.BindInstance(database);
        return database;
    }

    /// <summary>New profiles store their records in this order, so it must not change.</summary>
    static void BindSubProfiles(IMorvicDiBindings container)
    {
        // Bound itself, because SessionSetup goes through its SubTypes to create the records that
        // a profile lacks. A sub-profile left out of this list would be skipped there.
        SubProfilesInstaller subProfiles = new();
        container.BindInstance(subProfiles);
        // No container is passed, as BindBoth on the next line binds this class, together with the
        // interface IPromisedSongs.
        subProfiles.Bind<UserPurchasingV2>(null);
        container.BindBoth<IPromisedSongs, UserPurchasingV2>();
        subProfiles.Bind<UserLiveOpsEvents>(container);
        subProfiles.Bind<UserCampaignSongsProfile>(container);
        subProfiles.Bind<UserThemedBoxProfile>(container);
        subProfiles.Bind<UserFeaturedSongProfile>(container);
        subProfiles.Bind<UserLiveOpsBundlesProfile>(container);
        subProfiles.Bind<UserAttributionProfile>(container);
        subProfiles.Bind<UserIAPs>(container);
        subProfiles.Bind<UserTrackSkins>(container);
        subProfiles.Bind<UserProfileIcons>(container);
        subProfiles.Bind<UserPromoIntersitials>(container);
        subProfiles.Bind<UserReactivationBundles>(container);
    }

    /// <summary>The shop processes the kinds of offers in this order.</summary>
    static void BindOffers(IMorvicDiBindings container)
    {
        SystemsInstaller<IShopSubSystem> offers = new();
        container.BindInstance(offers);
        offers.BindAsSystem<ThemedBoxesShopSystem>(container);
        offers.BindAsSystem<LiveOpsBundlesSystem>(container);
        offers.BindAsSystem<FeaturedSongSystem>(container);
        offers.BindAsSystem<LeaderboardEventShopSystem>(container);
        offers.BindAsSystem<TotaliserEvtBoosterShopSystem>(container);
        offers.BindAsSystem<PremiumSeasonPassShopSystem>(container);
        offers.BindAsSystem<PlayerNameChangeShopSystem>(container);

        // Finds the system for a purchase by the type of its payload. The systems are already
        // bound as offers above, hence the null in place of the container. A new offer with its
        // own payload needs an entry in both lists; ThemedBoxesShopSystem has one only in the
        // first.
        MappedSystemsInstaller<BasePurchaseDataPayload, IPurchasingSubsystem> purchases = new();
        container.BindInstance(purchases);
        purchases.BindSystem<LiveOpsBundlePurchaseDataPayload, LiveOpsBundlesSystem>(null);
        purchases.BindSystem<FeaturedSongPurchaseDataPayload, FeaturedSongSystem>(null);
        purchases.BindSystem<LeaderboardEventShopPurchaseDataPayload, LeaderboardEventShopSystem>(null);
        purchases.BindSystem<TotaliserEventBoosterPurchaseDataPayload, TotaliserEvtBoosterShopSystem>(null);
        purchases.BindSystem<PremiumSeasonPassPurchaseDataPayload, PremiumSeasonPassShopSystem>(null);
        purchases.BindSystem<PlayerNameChangePurchaseDataPayload, PlayerNameChangeShopSystem>(null);
    }
}
