/*
 * Brings a profile to the state after the tutorial in one call to Skip. The order matters:
 * tutorial songs are removed before UnlockSongs counts what is missing, and play counts are raised
 * after it, so that new songs are included. Flags, counters and emojis follow, and then the
 * systems that keep their own tutorial state are told. Rewards go through the caller's
 * transaction.
 */
namespace Kestrine.Rules.Cheats;

/// <summary>Skips the tutorial, and gives a new player the songs, stars and flags of an experienced one.</summary>
sealed class TutorialCheat(
    GameConfig gameConfig, LiveOpsSeasonConfig seasons, MyProfileTO profileTO, UserBeatmaps beatmaps, CampaignSongsSystem campaignSongs,
    UserCampaignSongsProfile campaignProfile, UserCurrencies currencies, UserFtueFlags flags, UserFtueCounters counters, UserEmojis emojis,
    UserActiveRhythmGame activeGame, AdTotaliserSystem adTotaliser, CampaignGachaBoxesSystem boxes, ShopSystem shop,
    FrontendStateData frontendState, IRewardSystem rewards)
{
    public void Skip(SongCheats songs, DateTime timeNow, bool unlockSongs, int targetStars, int minimumSongs, Transaction transaction)
    {
        // Runs backwards, because removing a song shifts the ones after it.
        for (var i = beatmaps.Songs.Count - 1; i >= 0; i--)
            if (beatmaps.Songs[i].template.IsTutorial()) beatmaps.SubCmd_RemoveSongAt(i);

        // Gives just the difference to the target. A target below 1 means 500, so a player with
        // 120 stars gets 380.
        if (unlockSongs) songs.GiveStars((targetStars < 1 ? 500 : targetStars) - currencies.ActualStarCurrencyAmount, transaction);
        Give(gameConfig.CommonCurrencies.HardCurrency, 200, RewardSystemOptions.Create(true, false));
        var wanted = minimumSongs < 1 ? 16 : minimumSongs;
        UnlockSongs(songs, unlockSongs ? wanted : gameConfig.CampaignSongsConfig.startingBeatmapsCount);
        foreach (var owned in beatmaps.Songs) owned.PlayedCount = Math.Max(1, owned.PlayedCount);
        // The totals are summed from the songs so that they agree with them. Songs played 0 and 3
        // times now count 1 and 3, which gives 4.
        beatmaps.Data.totalStartedCount = beatmaps.Songs.Sum(owned => owned.PlayedCount);
        beatmaps.Data.totalPlayedCount = beatmaps.Data.totalStartedCount;

        SkipFlags();
        GiveEmojisOfEarlierSeasons(timeNow);
        activeGame.OnFtueSkipped();
        campaignProfile.Data.taggingVersion = gameConfig.CampaignSongsConfig.taggingVersion;
        adTotaliser.Cmd_OnFtueSkipped();
        // Matches only if there is at least one active slot, and pays what the first one requires.
        if (boxes.GetActiveSlots() is [var slot, ..])
            Give(boxes.CurrencyForCampaignGachaBoxes(), slot.requiredAmount, RewardSystemOptions.Create(false, false));
        shop.Cmd_RefreshShop(timeNow);

        void Give(CurrencyDefinition? currency, int amount, RewardSystemOptions options) =>
            rewards.AddRewardFromTemplate(
                new CurrencyRewardTemplate(profileTO.Root) { Currency = currency, Amount = amount }, transaction, null, options);
    }

    void UnlockSongs(SongCheats songs, int wanted)
    {
        // With 16 wanted and 3 owned, 13 are missing. A player who already has enough keeps their
        // songs and their selection.
        var missing = wanted - beatmaps.Songs.Count;
        if (missing <= 0) return;
        BeatmapTemplate[] candidates = [.. campaignSongs.GetUnownedBeatmapsInUserRankEnumerable()];
        // The wider list replaces the first one instead of adding to it, so no song is unlocked
        // twice.
        if (candidates.Length < missing) candidates = [.. campaignSongs.GetUnownedBeatmapsInUserCampaignEnumerable()];
        foreach (var beatmap in candidates.Take(missing)) songs.Unlock(beatmap);
        if (candidates.Length > 0) frontendState.SelectedBeatmap = candidates[0];
    }

    void SkipFlags()
    {
        foreach (var flag in gameConfig.FtueFlags)
        {
            if (flag.PerSessionClientOnly) flags.SetLocalClientFlag(flag, flag.FtueSkippedValue);
            else if (flag.FtueSkippedValue) flags.SetFlag(flag);
            else flags.ClearFlag(flag);
        }
        foreach (var counter in gameConfig.FtueCounters)
        {
            // Cleared first, so that the old count plays no part in the new value.
            counters.ClearCounter(counter);
            counters.ModifyCounter(counter, counter.ftueSkippedValue);
        }
    }

    void GiveEmojisOfEarlierSeasons(DateTime timeNow)
    {
        // A season that is still running is left out. Premium and free rewards are both given,
        // whether or not the player had the pass.
        foreach (var level in seasons.Seasons.Where(season => season.enabled && season.endTime < timeNow)
            .SelectMany(season => season.levels))
            foreach (var reward in new[] { level.premiumReward, level.freeReward })
                if (reward is EmojiRewardTemplate { emoji: { } emoji }) emojis.Cmd_AddUnlockedEmoji(emoji);
    }
}
