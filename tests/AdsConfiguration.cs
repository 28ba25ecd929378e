namespace Kestrine.Tests;

/// <summary>The places of the game that show ads, all of them open.</summary>
public static class AdsConfiguration
{
    public static void Add(GameConfig game)
    {
        var root = game.Root;
        game.FeatureFlags.VideoAdsEnabled = game.FeatureFlags.AdTotaliserEnabled = game.FeatureFlags.bonusCardAdsInEventsTab =
            game.FeatureFlagGroups.First(static group => group.id == "on");

        CounterIntervalTemplate always = new(root) { maxNumPerInterval = -1, maxNumPerSession = -1 };
        VideoAdsProfileTemplate profile = new(root)
        {
            id = "every-place",
            continueGameplaySettings = new(root) { enabled = true, cooldownSettings = always },
        };
        game.VideoAdsProfiles = [profile];
        game.VideoAdsProfilePickers = [new(root) { id = "everybody", enabled = true, profile = profile }];

        game.VideoAdsSettings.numberOfDaysToSaveWatchedAdData = 30;
        // So long does one run that pays. Without it, every ad that ends with the game would.
        game.VideoAdsSettings.TimeToPassAfterAdStartToRewardOnNewSession = TimeSpan.FromSeconds(15);
        // The others are asked for their age at home, once they know what they are asked for.
        game.VideoAdsSettings.newInitialiseNoConsentRequirement = new(root)
        {
            requirements = [new RequireVideoAdsInitialisation(root) { trackingConsent = VideoAdsConsentRequirementType.NoConsentPopup }],
        };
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
                        new RequireBeatmapsPlayedCount(root)
                        {
                            numPlays = 1, numPlaysComparer = ComparisonOperator.GreaterThanOrEqual, ignoreTutorialSongs = true,
                        },
                    ],
                },
                actions = [new InitialiseVideoAdsAction(root)],
            },
        ];
    }
}
