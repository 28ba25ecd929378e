namespace Kestrine.Rules.Songs;

/// <summary>Finds songs in rewards that the player may no longer get, before the rewards are given.</summary>
public sealed class SongLegalStatusUtils
{
    /// <param name="SanitisedRewardList">What may still be given of templates.</param>
    /// <param name="SanitisedRewardTOList">What may still be given of stored rewards.</param>
    public sealed record LegalStateResult(
        List<uint> InvalidBeatmapIds, List<BaseRewardTemplate?>? SanitisedRewardList, List<BaseRewardTO?>? SanitisedRewardTOList, string ErrorMessage)
    {
        public int ErrorCode => 1900;
    }

    // empty yet: both. They answer null when all is well.
    public LegalStateResult? CheckRewardsLegalState(BaseRewardCollectionTemplate? rewards) => null;
    public LegalStateResult? CheckRewardsTOLegalState(BaseRewardCollectionTO? rewards) => null;
}
