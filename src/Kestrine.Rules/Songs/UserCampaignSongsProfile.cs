namespace Kestrine.Rules.Songs;

/// <summary>The player's taste in music, according to their answers.</summary>
public sealed class UserCampaignSongsProfile(MyProfileTO profileTO) : BaseSubProfile<CampaignSongsProfileTO>(profileTO)
{
    [Inject] readonly CampaignSongsConfig campaignSongsConfig = null!;

    public bool HasAnyWeightingScores => WeightingScores.Count > 0;
    public List<SongWeightingScore> WeightingScores => Data.weightingTags;
    public int TaggingVersion => Data.taggingVersion;

    /// <summary>
    /// Whether the answers fit the songs' current tags. After songs are tagged anew, the player may answer again for free.
    /// </summary>
    public bool IsOnLatestTaggingVersion() => TaggingVersion == campaignSongsConfig.taggingVersion;

    public bool CanChangePreference(int musicPreferenceChangeCurrencyAmount) =>
        GetNumberOfChangesLeftForDisplay(musicPreferenceChangeCurrencyAmount) > 0;

    public int GetNumberOfChangesLeftForDisplay(int musicPreferenceChangeCurrencyAmount) =>
        musicPreferenceChangeCurrencyAmount < 1 && !IsOnLatestTaggingVersion() ? 1 : musicPreferenceChangeCurrencyAmount;

    protected override CampaignSongsProfileTO CreateInitialData(TesselRoot root) => new(root);
}
