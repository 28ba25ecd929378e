/*
 * Creates the audits that describe adding or removing one liked song, and answers the other
 * questions with fixed values. The class keeps no state, so creating an audit doesn't change which
 * songs are liked.
 */
namespace Kestrine.Rules.Songs;

/// <summary>Liked songs that the player doesn't own are their wishlist. Enough of them open a wishlist box.</summary>
public sealed class LikedBeatmapsSystem
{
    /// <summary>
    /// Adding and removing have separate results, so one can succeed while the other doesn't.
    /// Callers must check both.
    /// </summary>
    public readonly record struct UpdateResult(UserLikedBeatmaps.AddResult Add, UserLikedBeatmaps.RemoveResult Remove)
    {
        public bool AddWasSuccess => Add == UserLikedBeatmaps.AddResult.Success;
        public bool RemoveWasSuccess => Remove == UserLikedBeatmaps.RemoveResult.Success;
    }

    // empty yet: all of these
    public UpdateResult Cmd_UpdateLikedBeatmaps(IReadOnlyCollection<BeatmapTemplate> toAdd, IReadOnlyCollection<BeatmapTemplate> toRemove) => default;
    /// <summary>
    /// The audit lists just this song. Ownership isn't checked here.
    /// </summary>
    public UpdateLikedBeatmaps_MorvicAudit GetAuditLikeBeatmap(BeatmapTemplate beatmap) => new() { toAdd = [beatmap] };
    public UpdateLikedBeatmaps_MorvicAudit GetAuditRemoveLikedBeatmap(BeatmapTemplate beatmap) => new() { toRemove = [beatmap] };
    public UpdateLikedBeatmaps_MorvicAudit GetAuditToggleBeatmap(BeatmapTemplate beatmap) => GetAuditLikeBeatmap(beatmap);
    public bool IsLikedBeatmap(BeatmapTemplate? beatmap) => false;
    public int GetTotalNumLikedBeatmaps() => 0;
    public int GetTotalNumLikedAndUnownedBeatmaps() => 0;
    public int GetTotalRequiredLikedBeatmapsForBoxSlot() => 0;
    public bool HasEnoughLikedSongsToOpen() => false;
    public bool CanShowShowWishlistBoxDisplay() => false;
    /// <summary>
    /// Null means that there is nothing to fill in, so callers must check for it before they use
    /// the audit.
    /// </summary>
    public UpdateLikedBeatmaps_MorvicAudit? CreateAuditToAutoFillWishlistSongs(MorvicRandom random) => null;
}
