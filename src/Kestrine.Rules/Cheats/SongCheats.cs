namespace Kestrine.Rules.Cheats;

/// <summary>Gives and takes songs, and sets scores and grades without a play.</summary>
sealed class SongCheats(
    GameConfig gameConfig, SongConfig songConfig, UserBeatmaps beatmaps, CampaignSongsSystem campaignSongs,
    UnlockSongProcess unlockSongProcess, GradingSystem grading, UserGrades grades, UserStarMilestones starMilestones,
    ShopSystem shop, DeluxeBeatmaps deluxeBeatmaps, FrontendStateData frontendState, UserLocalisedCampaigns campaigns,
    UserDebugData debugData, CasesSystem cases, IMorvicEventDispatcher events)
{
    public void Unlock(uint beatmapId) => Unlock(songConfig.GetBeatmapById(beatmapId));

    public void Unlock(BeatmapTemplate? beatmap)
    {
        if (beatmap != null && !beatmaps.IsOwned(beatmap)) unlockSongProcess.Cmd_UnlockSong(beatmap, BeatmapRewardSource.Cheat, null, null);
    }

    /// <summary>Takes the song from the player. The shop may sell it again.</summary>
    public void Lock(uint beatmapId, DateTime timeNow)
    {
        beatmaps.SubCmd_LockSong(beatmapId);
        cases.ClearCaches();
        shop.Cmd_RefreshShop(timeNow);
        events.Dispatch(new SongCollectionDataChanged(OwnedListChanged: true, SongDetailChanged: false));
    }

    /// <summary>Gives the next songs of the venue, or all of them if the count is below 1.</summary>
    public void UnlockInRank(int count)
    {
        foreach (var beatmap in campaignSongs.GetUnownedBeatmapsInUserRankEnumerable().Take(count < 1 ? int.MaxValue : count).ToArray())
            Unlock(beatmap);
    }

    /// <param name="campaignIds">
    /// The ids of campaigns, separated by commas. If another campaign than the player's own is among them, the next start keeps songs from
    /// outside the player's campaign, instead of removing them.
    /// </param>
    public void UnlockAll(string? campaignIds, int songsToLeaveOut, SongGenreTemplate? genre = null, bool availableOnly = false)
    {
        var ids = (campaignIds ?? "").Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);
        LocalisedCampaignTemplate[] named = [.. gameConfig.LocalisedCampaigns.Where(campaign => ids.Contains(campaign.id))];
        if (ids.Length == 0 || named.Length > 0)
        {
            var eligible = campaignSongs.AllUserPlayableBeatmaps.Beatmaps.Where(beatmap => !beatmap.IsTutorial()
                && !beatmaps.IsOwned(beatmap)
                && (genre == null || beatmap.Song?.GenreTags.Any(tag => tag.GetGenreTemplate(gameConfig) == genre) == true)
                && (!availableOnly || campaignSongs.IsSongAvailableInUserRank(beatmap)));
            foreach (var beatmap in eligible.Skip(songsToLeaveOut).ToArray()) Unlock(beatmap);
            if (beatmaps.Songs.Count > 0) frontendState.SelectedBeatmap = beatmaps.Songs[^1].template;
        }
        if (named.Any(campaign => campaign != campaigns.GetCurrentCampaign())) debugData.Cmd_Cheat_SetKeepSongsNotInCampaign(true);
    }

    public void SetPlayCount(int count)
    {
        if (beatmaps.Songs.Count > 0) beatmaps.Songs[0].PlayedCount = count;
    }

    /// <summary>
    /// Gives stars by raising the grades of owned songs, since stars come from songs only. When all songs have their highest grade, more
    /// are unlocked. These can be songs of later venues: a venue's own songs may have fewer stars than the next venue needs.
    /// </summary>
    public void GiveStars(int amount, Transaction transaction)
    {
        var highest = gameConfig.Grades.Select(grade => grade.starsForAchievingGrade).DefaultIfEmpty().Max();
        for (var i = 0; amount > 0; i++)
        {
            if (i == beatmaps.Songs.Count) Unlock(campaignSongs.GetUnownedBeatmapsInUserCampaignEnumerable().FirstOrDefault());
            if (i == beatmaps.Songs.Count) return;
            if (beatmaps.Songs[i] is not { template: { } template } owned || template.IsTutorial()) continue;
            for (var stars = owned.HighestGrade?.starsForAchievingGrade ?? 0; amount > 0 && stars < highest; stars++, amount--)
            {
                if (Array.Find(gameConfig.Grades, grade => grade.starsForAchievingGrade == stars + 1) is not { } next) break;
                Complete(template.id, next.rank, perfect: false, transaction);
            }
        }
    }

    public void Complete(uint beatmapId, int gradeRank, bool perfect, Transaction transaction)
    {
        transaction.Setup(RewardSource.SongEnd);
        var beatmap = songConfig.GetBeatmapById(beatmapId);
        if (beatmaps.GetOwnedBeatmap(beatmap) is not { } owned || beatmap?.GetDifficulty() is not { } difficulty) return;
        var type = beatmap.GetBeatmapType();
        var grade = Array.Find(
            gameConfig.Grades, grade => grade.rank == gradeRank && (grade.beatmapTypes.Length == 0 || grade.beatmapTypes.Contains(type)));
        var couldBeBetter = perfect && owned.HighestScore is not { normalizedScore: >= 1 };
        if (grade == null || owned.HighestGrade?.rank >= gradeRank && !couldBeBetter) return;

        var score = grading.GetRequiredScoreForGrade(grade, difficulty);
        if (perfect)
            score = new(owned.Root)
            {
                normalizedScore = 1,
                absoluteScore = BeatmapScoreExtensions.ConvertNormalizedScoreToAbsoluteScore(1, difficulty, gameConfig),
            };
        owned.HighestScore = score;
        owned.HighestGrade = grade;
        owned.HighestCheckpoint = beatmap.GetNumStars();
        owned.PlayedCount++;
        owned.AbsoluteLifetimeScore += score.absoluteScore;
        owned.NormalizedLifetimeScore += score.normalizedScore;

        var starsBefore = grades.TotalStarsEarned;
        grades.Recalculate(transaction);
        starMilestones.Cmd_CalculateMilestoneChanges(transaction, starsBefore, grades.TotalStarsEarned);
        deluxeBeatmaps.Cmd_HandleRhythmGameEnded(default(RhythmGameEndedEvent) with { BeatmapTemplate = beatmap });
        AnnounceNewScore();
    }

    /// <param name="beatmapId">The song's id. 0 or a negative number for the song that is selected on the screen.</param>
    public void SetScore(int beatmapId, int score)
    {
        var beatmap = beatmapId < 1 ? frontendState.SelectedBeatmap : songConfig.GetBeatmapById((uint)beatmapId);
        if (beatmap == null || beatmaps.GetOwnedBeatmap(beatmap) is not { } owned || score <= (owned.HighestScore?.absoluteScore ?? 0))
            return;
        owned.HighestScore = BeatmapScoreExtensions.CreateFromAbsoluteScore(score, beatmap, gameConfig);
        owned.HighestGrade = grading.CalculateGradeFromScore(owned.HighestScore, beatmap);
        grades.Recalculate(null);
        AnnounceNewScore();
    }

    void AnnounceNewScore()
    {
        events.Dispatch(new SongCollectionDataChanged(OwnedListChanged: false, SongDetailChanged: true));
        events.Dispatch(new BasicProfileInfoChangedEvent());
    }
}
