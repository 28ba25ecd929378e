using Quillon.Serialisation;

namespace Kestrine.Tests;

// Enables ads in all places of the game that can show them.
public static partial class MoneyConfiguration
{
    static void AddAds(GameConfig game)
    {
        var root = game.Root;
        game.FeatureFlags.VideoAdsEnabled = game.FeatureFlags.AdTotaliserEnabled = game.FeatureFlags.bonusCardAdsInEventsTab =
            game.FeatureFlagGroups.First(static group => group.id == "on");

        CounterIntervalTemplate always = new(root)
        {
            maxNumPerInterval = -1, maxNumPerSession = -1, resetType = CounterIntervalResetType.None,
        };
        // Ads that start by themselves are rare, and don't appear during a player's first songs.
        CounterIntervalTemplate seldom = new(root)
        {
            maxNumPerInterval = -1, maxNumPerSession = -1, resetType = CounterIntervalResetType.None, cooldown = TimeSpan.FromMinutes(10),
        };
        RequirementTemplate notNew = new(root) { requirements = [HasPlayed(root, 5)] };
        var gift = game.ShopItems.First(static item => item.idLabel == "daily-gift");
        gift.MaximumPurchaseCount = 2;
        VideoAdsProfileTemplate profile = new(root)
        {
            id = "every-place",
            continueGameplaySettings = new(root) { enabled = true, cooldownSettings = always },
            boxSpeedupSettings = new(root) { enabled = true, cooldownSettings = always },
            hardGateSettings = new(root) { enabled = true },
            shopSettings = new(root)
            {
                enabled = true, freeGemShopItemVisual = gift.ItemVisual, freeGemAdCancelOnSessionStart = true,
                freeGemAdSessionExpiry = TimeSpan.FromHours(12),
            },
            bonusCardSettings = new(root)
            {
                enabled = true, homeScreenWidgetEnabled = true, resultsScreenWidgetEnabled = true, numSongPlaysForBonusCards = 3,
                gachaBox = AddCardsForAds(game), cooldown = TimeSpan.FromHours(1), skippedCooldown = TimeSpan.FromHours(1),
                activationDuration = TimeSpan.FromHours(12), allowedPerDay = -1,
            },
            songChoiceEventSettings = new(root) { enabled = true, maxExtraTriesPerEvent = 2 },
            liveOpsLeaderboardExtraTurnSettings = new(root) { enabled = true, cooldownSettings = always },
            liveOpsLeaderboardBuyPrizeTokenSettings = new(root) { enabled = true, cooldownSettings = seldom, prizeTokenCount = 1 },
            liveOpsTotaliserEventSettings = new(root)
            {
                enabled = true,
                numBonusPointAdsPerSongRefresh = 3,
                numSongSwapAdsPerSongRefresh = 3,
            },
            AdTotaliserSettings = new(root) { enabled = true, totalisers = AddLadders(game), canShowRequirement = notNew },
            resultsSettings = new(root)
            {
                enabled = true, videoAdType = VideoAdType.Interstitial, cooldownSettings = seldom, canShowRequirement = notNew,
            },
            startSongSettings = new(root)
            {
                enabled = true, videoAdType = VideoAdType.Interstitial, cooldownSettings = seldom, canShowRequirement = notNew,
            },
        };
        game.VideoAdsSettings.campaignBoxSpeedupGlobalSettings = new(root)
        {
            amountOfTimeToSkip = TimeSpan.FromMinutes(30), boxDurationToShowOnComparer = ComparisonOperator.GreaterThan,
        };
        game.AdvertTotaliserSettings.placementDuration = TimeSpan.FromDays(3);
        game.AdvertTotaliserSettings.cooldownDuration = TimeSpan.FromHours(8);
        game.CampaignGachaBoxesSettings.hardGateAdToPlayMaxCount = 3;
        game.CampaignGachaBoxesSettings.hardGateAdToPlayMaxCountDuration = TimeSpan.FromDays(1);
        game.LiveOpsTotaliserEventSettings.adsPointsBoostMultiplier = 1.5f;
        // Players who have paid for something only see the ads that they ask for.
        var quiet = (VideoAdsProfileTemplate)profile.DeepCopy();
        (quiet.id, quiet.resultsSettings, quiet.startSongSettings) = ("when-asked", null, null);
        game.VideoAdsProfiles = [profile, quiet];
        game.VideoAdsProfilePickers =
        [
            new(root) { id = "everybody", enabled = true, profile = profile },
            new(root)
            {
                id = "buyers", priority = 1, enabled = true, profile = quiet,
                requirement = new(root)
                {
                    requirements =
                    [
                        new RequireAnyOf(root)
                        {
                            anyRequirements =
                            [
                                new RequireIAP(root) { hasMadePurchase = YesNoAny.Yes },
                                new RequireSeasonState(root) { premiumPassActive = YesNoAny.Yes },
                            ],
                        },
                    ],
                },
            },
        ];

        game.VideoAdsSettings.numberOfDaysToSaveWatchedAdData = 30;
        // If the game ends during an ad, the player still gets the reward if the ad has run for this long.
        game.VideoAdsSettings.TimeToPassAfterAdStartToRewardOnNewSession = TimeSpan.FromSeconds(15);
        OfferQuiet(game, notNew);
        // Asks for the player's age on the home screen, after their first song.
        game.FtueTriggers =
        [
            .. game.FtueTriggers,
            new(root)
            {
                id = 1000, idLabel = "ask-age", trigger = FtueTriggerEventType.OnMainMenuActive, priority = 15,
                requirement = new(root)
                {
                    requirements =
                    [
                        new RequireVideoAdsInitialisation(root) { trackingConsent = VideoAdsConsentRequirementType.ConsentPopup },
                        HasPlayed(root, 1),
                    ],
                },
                actions = [new InitialiseVideoAdsAction(root)],
            },
        ];
    }

    static RequireBeatmapsPlayedCount HasPlayed(TesselRoot root, int songs) => new(root)
    {
        numPlays = songs, numPlaysComparer = ComparisonOperator.GreaterThanOrEqual, ignoreTutorialSongs = true,
    };

    /// <summary>Adds an announcement to the home screen that offers to remove the ads that start by themselves.</summary>
    static void OfferQuiet(GameConfig game, RequirementTemplate requirement)
    {
        var (root, texts) = (game.Root, game.Root.GetDb<LangConfig>()!);
        game.FeatureFlags.PromoInterstitialsEnabled = game.FeatureFlags.VideoAdsEnabled;
        game.VideoAdsSettings.shopItemGroups =
        [
            new(root)
            {
                items =
                [
                    new DisableInterstitialAds_LegacyShopItemTemplate(root)
                    {
                        shopItemTemplate = game.ShopItems.First(static item => item.idLabel == "gems-pocket"),
                    },
                    new DisableInterstitialAds_SeasonShopItemTemplate(root),
                ],
            },
        ];
        game.PromoInterstitialTemplates =
        [
            .. game.PromoInterstitialTemplates,
            new(root)
            {
                id = 1000, idLabel = "quiet", enabled = true, sortOrder = 2, cooldown = TimeSpan.FromDays(7), maxShowCount = 3,
                title = texts.GetTranslationById("ad-quiet-title"), description = texts.GetTranslationById("ad-quiet-text"),
                callToActionText = texts.GetTranslationById("newsfeed-actionbutton-gotoshop"), showRequirement = requirement,
                interstitalActionTemplate = new GoToShopInterstitialActionTemplate(root),
                artwork = game.PromoInterstitialTemplates[0].artwork,
                prefab = root.GetDb<AssetsConfig>()!.assets
                    .First(static asset => asset.id == "screens/ads/disable_interstitial_ads_dialog"),
            },
        ];
    }

    /// <summary>Adds the box of cards that players get for watching an ad. If it has two kinds of cards, the player chooses one.</summary>
    static GachaBoxTemplate AddCardsForAds(GameConfig game)
    {
        var root = game.Root;
        var box = (GachaBoxTemplate)FindBox(game, "cards").DeepCopy();
        (box.id, box.idLabel, box.Cadence) = (1000, "cards-for-ads", []);
        box.DropCards = new(root) { fixedOptions = [game.CardPickers.First(static picker => picker.idLabel == "two-kinds")] };
        game.GachaBoxTemplates = [.. game.GachaBoxTemplates, box];
        return box;
    }

    static GachaBoxTemplate FindBox(GameConfig game, string label) => game.GachaBoxTemplates.First(box => box.idLabel == label);

    /// <summary>Adds the ladder of rewards for watching ads: a song after five ads, and smaller rewards before it.</summary>
    static TotaliserTemplate[] AddLadders(GameConfig game)
    {
        var root = game.Root;
        TotaliserTemplate[] ladders =
        [
            new(root)
            {
                id = 1000, idLabel = "song-ladder", totalCountRequired = 5,
                rewards =
                [
                    new(root) { countRequired = 5, reward = new GachaBoxRewardTemplate(root) { GachaBox = FindBox(game, "song") } },
                    new(root) { countRequired = 2, reward = Pay("coins", 40) },
                    new(root) { countRequired = 4, reward = Pay("gems", 10) },
                ],
            },
        ];
        game.TotaliserTemplates = [.. game.TotaliserTemplates, .. ladders];
        return ladders;

        CurrencyRewardTemplate Pay(string currency, int amount) =>
            new(root) { Currency = game.Currencies.First(one => one.idLabel == currency), Amount = amount };
    }
}
