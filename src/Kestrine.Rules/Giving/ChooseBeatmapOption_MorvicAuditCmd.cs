/*
 * Completes a box whose songs are options, by giving the one that the player picked. Execute finds
 * the box's transaction step, checks that it is still open and really offers the song, and then
 * gives the song in a new transaction. If the song is no longer available to the player, the box
 * is redrawn instead and stays open. After a song is given, the player's other open boxes go
 * through Redraw as well, because they may offer the same song.
 */
namespace Kestrine.Rules.Giving;

/// <summary>Gives the song that the player has chosen from a box.</summary>
sealed class ChooseBeatmapOption_MorvicAuditCmd(
    UserTransactions userTransactions, UnlockSongProcess unlockSongProcess, BeatmapPickerSystem beatmapPickerSystem,
    GachaBoxSystem gachaBoxSystem, IRewardSystem rewardSystem)
    : AuditCommand<ChooseBeatmapOption_MorvicAudit>
{
    public override MorvicResult Execute(ChooseBeatmapOption_MorvicAudit audit)
    {
        if (userTransactions.FindStepByUid(audit.transactionId) is not { } found)
            return MorvicResult.CreateFail(ErrorCodes.ChooseBeatmapOptionCouldNotFindTransaction, "Couldn't find transaction");
        if (found is not GachaBoxTransactionStep step)
            return MorvicResult.CreateFail(ErrorCodes.ChooseBeatmapOptionStepWasNotGachaBox, "Step wasn't a gacha box step");
        // The seen mark is what closes a box. It is set once a song or a replacement has been
        // given, so the same box can't be used twice.
        if (step.Seen)
            return MorvicResult.CreateFail(ErrorCodes.ChooseBeatmapOptionStepAlreadySeen,
                "Step was seen already - shouldn't be trying to choose a beatmap option again");
        if (step.GachaBox is not { box: { } box, beatmapSelection: { } selection })
            return MorvicResult.CreateFail(
                ErrorCodes.ChooseBeatmapOptionNoGachaBoxInsideTO, "No gacha box TO, box template or beatmap selection inside");
        if (!selection.beatmapsAreOptions)
            return MorvicResult.CreateFail(
                ErrorCodes.ChooseBeatmapOptionNotBeatmapOptions, "This isn't a gacha box with beatmap options inside");
        // The id comes with the audit, so it is looked up among the songs of this box, and one
        // that wasn't offered is refused. The list may contain null entries.
        if (selection.beatmaps.Find(beatmap => beatmap?.id == audit.beatmapId) is not { } chosen)
            return MorvicResult.CreateFail(
                ErrorCodes.ChooseBeatmapOptionNull, "Couldn't find beatmap to give in beatmapSelection.beatmaps");
        if (beatmapPickerSystem.IsOwnedOrDisabledOrPendingIAP(chosen))
        {
            // The player has got the song elsewhere meanwhile. The box stays, with other songs to choose from.
            Redraw(step);
            return MorvicResult.SuccessfulResult;
        }
        Logger.LogCh("BeatMap", "Beatmap option chosen. Giving beatmap id:", chosen.id, ", for transaction uid:", audit.transactionId,
            ", beatmap:", chosen.idLabel);

        // The new transaction takes over the box's source, so that the song is attributed to where
        // the box came from.
        var transaction = rewardSystem.CreateTransaction(step.Source);
        unlockSongProcess.Cmd_UnlockSong(chosen, BeatmapRewardSource.CardCase, transaction, null);
        transaction.Complete();
        userTransactions.MarkAllTransactionStepsSeen(transaction);
        // The box's step was found before the new transaction was created and isn't part of it, so
        // it has to be marked separately. This must precede the loop below, which would otherwise
        // redraw the box just used.
        userTransactions.MarkTransactionStepSeen(step);
        // The list is copied first, because Redraw may mark steps as seen and create transactions
        // while the loop runs.
        foreach (var other in userTransactions.GetUnseenSteps<GachaBoxTransactionStep>().ToList())
            if (other.GachaBox?.beatmapSelection is { beatmapsAreOptions: true }) Redraw(other);
        return MorvicResult.SuccessfulResult;
    }

    /// <summary>
    /// Draws other songs for a box if the player has got the offered ones elsewhere. If none are left, the player gets a replacement for
    /// the box.
    /// </summary>
    void Redraw(GachaBoxTransactionStep step)
    {
        if (step.GachaBox is not { box.BeatmapPicker: { } picker, beatmapSelection: { } selection }) return;
        // Changes the selection inside the step, so the box shows the new songs without a new
        // step.
        beatmapPickerSystem.ReEvaluate(selection, picker, evaluator: null, reEvaluateIfEmptyBeatmapList: false);
        // A selection that is still valid leaves the box open for the player to choose from.
        if (selection.IsValid()) return;
        var transaction = rewardSystem.CreateTransaction(step.Source);
        rewardSystem.AddRewardFromTemplate(gachaBoxSystem.TryFindSongReplacementReward(), transaction, null);
        if (transaction.HasTransactionSteps()) transaction.Complete();
        // Closes the box, which has no songs left to offer, so that it can't be chosen from later.
        userTransactions.MarkTransactionStepSeen(step);
    }
}
