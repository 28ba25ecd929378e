namespace Kestrine.Rules.Songs;

/// <summary>
/// The player's own campaign: the songs that they can play, their order, and the venues that make them available. Each venue makes all
/// songs up to a certain position available.
/// </summary>
public sealed partial class CampaignSongsSystem
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly SongConfig songConfig = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly UserLocalisedCampaigns userLocalisedCampaigns = null!;
    [Inject] readonly UserCampaignSongsProfile campaignSongsProfile = null!;
    [Inject] readonly IStarRoad starMilestones = null!;
    [Inject] readonly DeluxeBeatmaps deluxeBeatmaps = null!;

    BeatmapUsageData? allUserPlayableBeatmaps, allDisabledBeatmaps, allRemovedBeatmaps;
    BeatmapTemplate[]? userBeatmapsInCampaign;
    BeatmapWeightingProcessor? weightingProcessor;

    string BaseLocation => userLocalisedCampaigns.GetBaseLocation();

    public BeatmapUsageData AllUserPlayableBeatmaps =>
        allUserPlayableBeatmaps ??= BeatmapWeightingProcessor.GetAllPlayableBeatmaps(gameConfig, songConfig, BaseLocation);
    public BeatmapUsageData AllDisabledBeatmaps =>
        allDisabledBeatmaps ??= BeatmapWeightingProcessor.GetAllDisabledBeatmaps(gameConfig, songConfig, BaseLocation);
    public BeatmapUsageData AllRemovedBeatmaps =>
        allRemovedBeatmaps ??= BeatmapWeightingProcessor.GetAllRemovedBeatmaps(gameConfig, songConfig, BaseLocation);

    public BeatmapWeightingProcessor WeightingProcessor => weightingProcessor ??= new(gameConfig, starMilestones.SortedVenues);

    /// <summary>The songs of the campaign, in their order. If no venues are configured, these are all songs.</summary>
    public BeatmapTemplate[] AllBeatmapsInUserCampaign => userBeatmapsInCampaign ??=
        FindWeightedBeatmapsOrdered(
            GetAllUserPlayableCampaignBeatmapsEnumerable(), starMilestones.HighestVenueInGame?.numCampaignSongs ?? int.MaxValue);

    public bool IsUserPlayable(BeatmapTemplate? beatmap) =>
        AllUserPlayableBeatmaps.HasBeatmap(beatmap) || deluxeBeatmaps.IsValidDeluxeBeatmap(beatmap);

    /// <summary>Whether the player must be compensated for losing the song, since it can't be played any more.</summary>
    public bool ShouldCompensate(BeatmapTemplate? beatmap) => !beatmap.IsApproved() || !IsUserPlayable(beatmap);

    public IEnumerable<BeatmapTemplate> GetAllUserPlayableCampaignBeatmapsEnumerable() =>
        AllUserPlayableBeatmaps.Beatmaps.Where(beatmap => beatmap.IsInCampaign());

    public BeatmapTemplate[] FindWeightedBeatmapsOrdered(IEnumerable<BeatmapTemplate> beatmaps, int maxSongs) =>
        [.. WeightingProcessor.FindAllBeatmapsOrdered(beatmaps, CreateWeightingProfile()).Take(maxSongs)];

    public BeatmapWeightingProcessor.Profile CreateWeightingProfile() => BeatmapWeightingProcessor.CreateWeightingProfile(
        gameConfig, campaignSongsProfile.WeightingScores, userLocalisedCampaigns.GetCurrentCampaign(), BaseLocation);

    /// <summary>Returns the songs that a new player needs for the tutorial.</summary>
    public BeatmapTemplate[] CalculateUserTempTutorialBeatmaps()
    {
        var behaviour = BeatmapWeightingProcessor.GetBehaviourSet(gameConfig, BaseLocation);
        var count = behaviour is { tutorialBeatmapCount: > 0 }
            ? behaviour.tutorialBeatmapCount
            : gameConfig.CampaignSongsConfig.tutorialBeatmapCount;
        return FindWeightedBeatmapsOrdered(AllUserPlayableBeatmaps.Beatmaps.Where(beatmap => beatmap.IsTutorial()), count);
    }

    public bool FindIfAnyUnownedBeatmapsInUserCampaign() => GetUnownedBeatmapsInUserCampaignEnumerable().Any();
    public IEnumerable<BeatmapTemplate> GetUnownedBeatmapsInUserCampaignEnumerable() =>
        AllBeatmapsInUserCampaign.Where(beatmap => !userBeatmaps.IsOwned(beatmap));
    public IEnumerable<BeatmapTemplate> GetOwnedBeatmapsInUserCampaignEnumerable() => AllBeatmapsInUserCampaign.Where(userBeatmaps.IsOwned);

    /// <summary>Clears the cached campaign, since its order depends on the player's taste.</summary>
    public void Cmd_ProfileWeightsChanged() => userBeatmapsInCampaign = null;

    public void ClearAllCachingForTests()
    {
        weightingProcessor = null;
        userBeatmapsInCampaign = null;
        allUserPlayableBeatmaps = null;
        allDisabledBeatmaps = null;
        allRemovedBeatmaps = null;
    }
}
