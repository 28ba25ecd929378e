using Kestrine.Model.Scaling;

namespace Kestrine.Baker.Checks;

/// <summary>Says where somebody would wait in vain for a setting to change anything.</summary>
sealed class UnusedSettingCheck : ContentCheck
{
    public override void Run(ContentSet content)
    {
        foreach (var record in content.Records)
            if (FindUnused(record) is { } setting) content.Warn(record, setting + " changes nothing here");
        var flags = content.Game.FeatureFlags;
        foreach (var (name, group) in ((string, FeatureFlagGroup?)[])
            [
                // Without them, a compensation is paid again and again, a box has nothing to give, and a ranking is out of date.
                (nameof(flags.ClaimRemovedSongValidation), flags.ClaimRemovedSongValidation),
                (nameof(flags.NextCampaignGachaBoxContributeBugfix), flags.NextCampaignGachaBoxContributeBugfix),
                (nameof(flags.FriendLeaderboardRefreshBugfix), flags.FriendLeaderboardRefreshBugfix),
            ])
            if (group is null) content.Warn(flags, name + " can't be switched off");
    }

    /// <summary>Bones, lights, rays of particles and levels of shaders don't exist here. The engine packs its atlases by itself.</summary>
    static string? FindUnused(ProtoItem record) => record switch
    {
        GeometryScalingModule or ParticleScalingModule or PbrShaderScalingModule or AtlasAssetTemplate => record.GetType().Name,
        ShaderScalingModule { LOD: not 0 } => nameof(ShaderScalingModule.LOD),
        ShaderScalingModule { MaxLights: not 0 } => nameof(ShaderScalingModule.MaxLights),
        GpuRequirement { graphicsApi: not GraphicsApi.OpenGlEs20 } => nameof(GpuRequirement.graphicsApi),
        GpuRequirement { minimumShaderLevel: not ShaderLevel.None } => nameof(GpuRequirement.minimumShaderLevel),
        _ => null,
    };
}
