/*
 * Applies one batch of additions and removals to the player's liked songs. CheckToAdd and
 * CheckToRemove compare the batch with the current list, and Execute turns the first failure into
 * an error result, additions before removals. If both pass, the system applies the batch and an
 * event reports how many songs went each way.
 */
namespace Kestrine.Rules.Boxes;

/// <summary>Adds songs to the liked ones, or removes them.</summary>
sealed class UpdateLikedBeatmaps_MorvicAuditCmd(
    LikedBeatmapsSystem likedBeatmapsSystem, UserLikedBeatmaps likedBeatmaps, IMorvicEventDispatcher events)
    : AuditCommand<UpdateLikedBeatmaps_MorvicAudit>
{
    public override MorvicResult Execute(UpdateLikedBeatmaps_MorvicAudit audit)
    {
        if (audit.toAdd_id.Length + audit.toRemove_id.Length == 0)
            return MorvicResult.CreateFail(ErrorCodes.NullObject, "No entries to add or remove.");
        LikedBeatmapsSystem.UpdateResult result = new(CheckToAdd(audit.toAdd), CheckToRemove(audit));
        if (!result.AddWasSuccess) return MorvicResult.CreateFail(ErrorCodes.LikedBeatmapsAddingFailed, result.GetAddFailureMessage());
        if (!result.RemoveWasSuccess)
            return MorvicResult.CreateFail(ErrorCodes.LikedBeatmapsRemovingFailed, result.GetRemoveFailureMessage());
        likedBeatmapsSystem.Cmd_UpdateLikedBeatmaps(audit.toAdd, audit.toRemove);
        events.Dispatch(new LikedBeatmapsUpdatedEvent(audit.toAdd.Length, audit.toRemove.Length));
        return MorvicResult.SuccessfulResult;
    }

    // All songs are checked before the first is added or removed, since a refused command must not change anything.

    UserLikedBeatmaps.AddResult CheckToAdd(BeatmapTemplate?[] toAdd)
    {
        if (toAdd.Contains(null)) return UserLikedBeatmaps.AddResult.NullBeatmap;
        // Songs that are already liked fail, and so do repeats within the batch: [A, A] has one
        // distinct entry but length 2.
        return toAdd.Intersect(likedBeatmaps.GetLikedBeatmaps()).Any() || toAdd.Distinct().Count() < toAdd.Length
            ? UserLikedBeatmaps.AddResult.AlreadyInList : UserLikedBeatmaps.AddResult.Success;
    }

    UserLikedBeatmaps.RemoveResult CheckToRemove(UpdateLikedBeatmaps_MorvicAudit audit)
    {
        if (audit.toRemove.Contains(null)) return UserLikedBeatmaps.RemoveResult.NullBeatmap;
        // A song may be removed if it is liked or is added by the same batch. With A liked and B
        // in toAdd, removing [A, B] passes, while removing C leaves C over and fails.
        return audit.toRemove.Except(likedBeatmaps.GetLikedBeatmaps()).Except(audit.toAdd).Any()
            || audit.toRemove.Distinct().Count() < audit.toRemove.Length
            ? UserLikedBeatmaps.RemoveResult.WasNotRemoved : UserLikedBeatmaps.RemoveResult.Success;
    }
}
