using Kestrine.Model.Scaling;

namespace Kestrine.Baker.Checks;

/// <summary>Warns of settings that have no effect.</summary>
sealed class UnusedSettingCheck : ContentCheck
{
    /// <summary>Tutorials' conditions that the game never checks.</summary>
    public static readonly IReadOnlyList<string> Conditions =
    [
        nameof(FtueConfig.flyMedalToCurrencyHudRequirement), nameof(FtueConfig.forceShowRecordBoxProgressRequirement),
        nameof(FtueConfig.challengesUnlockedRequirement), nameof(FtueConfig.songCollectionMedalBubbleShowReq),
    ];

    static readonly string[] flagsWithoutEffect =
    [
        nameof(FeatureFlagsConfig.LiveConfigEnabled), nameof(FeatureFlagsConfig.KeepLocalBundlesWithSameHash),
        nameof(FeatureFlagsConfig.NewsFeedStreamableImages), nameof(FeatureFlagsConfig.ShopBundlesUseStreamingAssets),
        nameof(FeatureFlagsConfig.PendingIAPRepurchaseAttemptShowsPopup),
        nameof(FeatureFlagsConfig.DisableFreeSeasonPassLevelSkipAfterMaxContentLevel),
        nameof(FeatureFlagsConfig.DisablePremiumSeasonPassLevelSkipAfterMaxContentLevel),
        nameof(FeatureFlagsConfig.v26_unlimitedPlayCreateAnimation), nameof(FeatureFlagsConfig.LiveOpsSongShuffleEvent),
    ];

    public override void Run(ContentSet content)
    {
        foreach (var record in content.Records)
        {
            if (FindUnused(record) is { } setting) content.Warn(record, setting + " changes nothing here");
            foreach (var field in RecordSchema.Of(record.GetType()).Values)
                if (field.IsUnread && field.IsSet(record)) content.Warn(record, field.Name + " changes nothing here");
        }

        var flags = content.Game.FeatureFlags;
        WarnWhereSet(content, flags, flagsWithoutEffect);
        WarnWhereSet(content, content.Game.FtueConfig, Conditions);

        foreach (var (name, group) in ((string, FeatureFlagGroup?)[])
            [
                // If these were off, a compensation would be paid again and again, a box would have nothing to give, and a ranking would be
                // out of date.
                (nameof(flags.ClaimRemovedSongValidation), flags.ClaimRemovedSongValidation),
                (nameof(flags.NextCampaignGachaBoxContributeBugfix), flags.NextCampaignGachaBoxContributeBugfix),
                (nameof(flags.FriendLeaderboardRefreshBugfix), flags.FriendLeaderboardRefreshBugfix),
            ])
            if (group is null) content.Warn(flags, name + " can't be switched off");
    }

    static void WarnWhereSet(ContentSet content, ProtoItem record, IEnumerable<string> fields)
    {
        var schema = RecordSchema.Of(record.GetType());
        foreach (var field in fields)
            if (schema[field].Ids!.GetValue(record) is not "") content.Warn(record, field + " changes nothing here");
    }

    /// <summary>
    /// Returns the setting that has no effect, or null. The engine has no bones, lights, rays of particles or levels of shaders, and packs
    /// its atlases by itself.
    /// </summary>
    static string? FindUnused(ProtoItem record) => record switch
    {
        GeometryScalingModule or ParticleScalingModule or PbrShaderScalingModule or AtlasAssetTemplate => record.GetType().Name,
        ShaderScalingModule { LOD: not 0 } => nameof(ShaderScalingModule.LOD),
        ShaderScalingModule { MaxLights: not 0 } => nameof(ShaderScalingModule.MaxLights),
        _ => null,
    };
}
