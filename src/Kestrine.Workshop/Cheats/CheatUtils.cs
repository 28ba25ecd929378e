/*
 * Carries out cheats by packing each request into the values of a CheatType and passing it to
 * CheatRunner, which executes it and reports the result. The methods that must wait between steps
 * are coroutines and do nothing until they are run. Milestone rewards take another path: each
 * claim is a command of its own, and its transaction is then marked as seen directly through the
 * client.
 */
using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Developer;
using Kestrine.Game.Start;
using Kestrine.Game.Tutorials;

namespace Kestrine.Workshop.Cheats;

public sealed class CheatUtils(
    CheatRunner cheats, IMorvicClient morvicClient, GameConfig gameConfig, SongConfig songConfig, UserBeatmaps userBeatmaps,
    UserCurrencies userCurrencies, CampaignGachaBoxesSystem boxes, StarMilestonesSystem starMilestones, DeluxeBeatmaps deluxeBeatmaps,
    ActionsSystem actions, Signal<GotoMainMenu_Event> gotoMainMenu) : ICheatUtils
{
    /// <summary>
    /// Keeps a missing answer from holding up the waiting coroutine for good.
    /// </summary>
    static readonly TimeSpan longestFlush = TimeSpan.FromSeconds(10);

    /// <summary>
    /// The flag is inverted on its way to the cheat: 0 unlocks the songs, 1 doesn't. The configured
    /// follow-up action starts a frame after the cheat.
    /// </summary>
    public IEnumerator SkipTutorialCoroutine(bool unlockSongs, int targetStars, int minSongs)
    {
        cheats.Run(CheatType.SkipTutorial, unlockSongs ? 0 : 1, targetStars, longValue1: minSongs);
        yield return null;
        yield return actions.Run(ActionRequest.FromActions(gameConfig.FtueConfig.ftueSkippedAction));
    }

    public IEnumerator SkipTutorialThenMainMenuCoroutine(bool unlockSongs, int targetStars, int minSongs)
    {
        yield return SkipTutorialCoroutine(unlockSongs, targetStars, minSongs);
        gotoMainMenu.Dispatch(default);
    }

    /// <summary>
    /// Skips the tutorial first, then unlocks songs with songsLeftFromEnd as the number of
    /// exclusions.
    /// </summary>
    public IEnumerator NearEndOfCampaignCoroutine(int songsLeftFromEnd)
    {
        yield return SkipTutorialCoroutine(true, -1, -1);
        UnlockAllSongs(songsLeftFromEnd);
    }

    /// <summary>Waits for the server's answer if one is outstanding, but no longer than ten seconds.</summary>
    public IEnumerator FlushAuditsAndRpcs() =>
        Routine.WaitUntil(() => !morvicClient.WaitingForRpcResult, longestFlush.TotalSeconds);

    /// <summary>
    /// The amount travels as value1 and the currency's id as longValue1, which is 0 if the boxes
    /// have no currency.
    /// </summary>
    public void GiveCurrencyForCampaignBox(int amount) =>
        cheats.Run(CheatType.Currency, amount, longValue1: boxes.CurrencyForCampaignGachaBoxes()?.id ?? 0);

    public void UnlockAllSongs(int exclusions) => cheats.Run(CheatType.UnlockAllSongs, exclusions);

    /// <summary>
    /// Here 1 means that the flag is set, unlike in SkipTutorialCoroutine.
    /// </summary>
    public void UnlockAllSongsOfGenre(uint songGenreTemplateId, bool availableOnly) =>
        cheats.Run(CheatType.UnlockAllSongsOfGenre, availableOnly ? 1 : 0, longValue1: songGenreTemplateId);

    /// <summary>
    /// The cast drops the fraction: 1.9 minutes skip 1, and 0.5 skips 0.
    /// </summary>
    public void UnlockCampaignSet(int amount) => cheats.Run(CheatType.UnlockCurrentRecordBoxSongs, amount);
    public void SkipTime(float minutes) => cheats.Run(CheatType.SkipTime, (int)minutes);

    public void CollectJourneyRewards()
    {
        // Searched again after each claim, since a reward can make further milestones claimable.
        while (starMilestones.GetFirstClaimableMilestone(userCurrencies.ActualStarCurrencyAmount) is { } milestone)
        {
            ClaimStarMilestone_MorvicAudit claim = new(milestone.Root) { milestone = milestone };
            // Null means that the claim was refused or gave nothing. The same milestone could then
            // be found again, so going on might never end.
            if (cheats.Run(claim, milestone.idLabel) is not { } transaction) return;
            CompleteTransactionAndMarkAsSeen(transaction);
        }
    }

    /// <summary>
    /// Bypasses CheatRunner, so this step reports nothing and leaves Refusal as the claim set it.
    /// </summary>
    public void CompleteTransactionAndMarkAsSeen(Transaction transaction) =>
        morvicClient.Execute(new MarkTransactionSeen_MorvicAudit(gameConfig.Root) { uid = transaction.TransactionTo.uid });

    public void SetCardCaseForceAmount(int amountOfCards) => cheats.Run(CheatType.CardCaseForceAmount, amountOfCards);

    public void ForceGachaBoxes(string gachaBoxId, int amount)
    {
        // The label must match exactly, including case. An unknown one is only reported, and no
        // command is executed.
        if (Array.Find(gameConfig.GachaBoxTemplates, box => box.idLabel == gachaBoxId) is not { } template)
        {
            cheats.Say($"There is no box called \"{gachaBoxId}\".");
            return;
        }
        // Forces one box per slot, from slot 0, and never more than there are active slots: an
        // amount of 5 with 4 slots fills 0 to 3.
        for (var slot = 0; slot < Math.Min(amount, boxes.GetActiveSlots().Count); slot++)
            cheats.Run(CheatType.ForceGachaBox, (int)template.id, longValue1: slot);
    }

    /// <summary>Gives the player the stars that unlock deluxe mode.</summary>
    public void DeluxeUnlockFeature()
    {
        // With 100 stars required and 70 owned, 30 are missing. Without a configured milestone the
        // result isn't positive, so no stars are given, but claimable rewards are still collected.
        var missing = (gameConfig.DeluxeModeSettings.FeatureUnlocksAtStarMilestone?.starsRequired ?? 0)
            - userCurrencies.ActualStarCurrencyAmount;
        if (missing > 0) cheats.Run(CheatType.Currency, missing, longValue1: gameConfig.CommonCurrencies.StarsCurrency?.id ?? 0);
        CollectJourneyRewards();
    }

    public void DeluxeGetGradesForSongs(int numSongsForDeluxeBox)
    {
        var rank = deluxeBeatmaps.GradeToAddSongToBox?.rank ?? 0;
        // The array fixes the selection before the first cheat runs, since completing a song can
        // change the collection that is being enumerated.
        foreach (var owned in userBeatmaps.Songs.Where(owned => deluxeBeatmaps.CanEarnDeluxeVersionOf(owned.template))
            .Take(numSongsForDeluxeBox).ToArray())
            cheats.Run(CheatType.CompleteSongWithStars, rank, longValue1: owned.template!.id);
    }

    public void DeluxeGetNormalVersionsOfDeluxeSongs(int numNormalSongs)
    {
        // Chosen in full before any unlock, so that the ownership test sees the state from before
        // the cheats.
        foreach (var beatmap in songConfig.Beatmaps
            .Where(beatmap => deluxeBeatmaps.GetDeluxeVersion(beatmap) != null && !userBeatmaps.IsOwned(beatmap))
            .Take(numNormalSongs).ToArray())
            cheats.Run(CheatType.UnlockSong, longValue1: beatmap.id);
    }

    public void SetNextSpinAsGrandPrize() => cheats.Run(CheatType.SetNextSpinAsGrandPrize);
}
