/*
 * Drives a simulated person through the game: Play moves the device's clock from evening to
 * evening and decides on which days to call Visit. A visit starts the game, collects rewards,
 * shops once, and then alternates between playing a song and collecting. What happens is sent as
 * commands through Device, which throws if one is refused, so the methods check the game's
 * services first. The results go to Diary, mostly as differences between two calls of Count.
 * Methods that read services need a game that was started before.
 */
using Kestrine.Game.Alone;
using Quillon.Serialisation;

namespace PlayerYear;

/// <summary>A simulated player, who plays songs for a year, opens boxes, collects rewards, and spends coins and gems.</summary>
public sealed partial class Player
{
    /// <summary>
    /// The clock moves by this much between a song's start and end. With the pauses in PlaySong, a
    /// song takes 205 seconds, plus one second for each command.
    /// </summary>
    static readonly TimeSpan song = TimeSpan.FromSeconds(160);

    readonly PlayStyle style;
    /// <summary>
    /// The player's random choices come from this one generator. Adding, removing or reordering a
    /// draw changes all later ones for the same seed, and with them the device's fingerprint.
    /// </summary>
    readonly Random chance;
    /// <summary>
    /// Counts started songs across visits. It numbers the plays and makes the skill grow in Score.
    /// </summary>
    int plays;
    /// <summary>
    /// Created by the first CountPlace, since it needs a service of the started game.
    /// </summary>
    RivalScores? rivals;

    public Player(PlayStyle style, int seed, Server? server = null)
    {
        Device = new(server);
        this.style = style;
        chance = new(seed);
        // The seed also shifts the clock: with seed 250, the player starts 250 milliseconds later.
        Device.Now += TimeSpan.FromMilliseconds(seed);
    }

    public Device Device { get; }
    public Diary Diary { get; } = new();

    static TesselRoot Root => Config.Root;
    /// <summary>
    /// Looked up at each use, because StartGame replaces the client that holds the services.
    /// </summary>
    IReadOnlyList<BeatmapTO> Songs => Device.Get<UserBeatmaps>().Songs;

    public void Play(int days)
    {
        for (var day = 0; day < days; day++)
        {
            // The first day stays on the clock's date, later ones move to the next. The time lies
            // between 17:00 and 21:00: a draw of 0.5 gives 19:00.
            var evening = Device.Now.Date.AddDays(day == 0 ? 0 : 1).AddHours(17 + 4 * chance.NextDouble());
            // Keeps the clock from going back, for example if it shows 18:00 on the first day and
            // the draw gives 17:30.
            Device.Now = evening > Device.Now ? evening : Device.Now;
            // The first day is never a day off, so a game has been started before EndDay reads its
            // state. The number of songs varies from 60 to 140 percent of the average: 18 gives 10
            // to 25, while 1 gives 1, since at least one song is played.
            if (day == 0 || chance.NextDouble() >= style.DaysOff)
                Visit(Math.Max(1, (int)(style.SongsADay * (0.6 + 0.8 * chance.NextDouble()))));
            // Runs on days off too, otherwise a week whose last day is one would not be recorded.
            Diary.EndDay(day, this);
        }
    }

    public void Visit(int songs)
    {
        Device.StartGame();
        // Counted before ChooseTaste and the first rewards, so that what they bring counts as new
        // in this visit.
        var before = Count();
        // A new profile has no songs, but ChooseSong needs at least one.
        if (Songs.Count == 0) ChooseTaste();
        FollowEvents();
        TakeWhatIsReady();
        GoShopping();
        for (; songs > 0; songs--)
        {
            PlaySong();
            FollowEvents();
            TakeWhatIsReady();
        }
        Diary.EndVisit(before, Count());
    }

    /// <summary>
    /// Marks all tutorials as done. The simulation has no screens that could show them, so a game that continues with this save would show
    /// them all.
    /// </summary>
    public void KnowLessons()
    {
        // Takes the flags that triggers set to true, without those marked PerSessionClientOnly.
        // Distinct avoids a second command for a flag that several triggers set.
        var flags = Config.GameConfig.FtueTriggers.SelectMany(trigger => trigger.actions).OfType<SetFtueFlagAction>()
            .Where(action => action is { Value: true, Flag.PerSessionClientOnly: false }).Select(action => action.Flag!).Distinct();
        foreach (var flag in flags) Device.Do(new SetFtueFlag_MorvicAudit(Root) { Flag = flag, Value = true });
        Device.Do(new SetPlayerName_MorvicAudit(Root) { name = "Robin" });
    }

    void ChooseTaste()
    {
        var questionnaire = Config.GameConfig.Questionnaires[0];
        var question = questionnaire.firstQuestion!;
        Device.Do(new AnswerQuestionnaire_MorvicAudit(Root)
        {
            questionnaire = questionnaire,
            answers = [new(Root) { question = question, answerIndexes = [chance.Next(question.answers.Length)] }],
        });
    }

    /// <summary>
    /// Returns a song that was never played, if there is one, or else the one with the lowest grade. Every fourth time, returns any song.
    /// </summary>
    BeatmapTO ChooseSong()
    {
        if (chance.Next(4) == 0) return Songs[chance.Next(Songs.Count)];
        // Never played songs come first, since false sorts before true. Among the others, plays
        // count against a song by integer division: with rank 3 and 4 plays, the key is 3 + 4 / 2
        // = 5 if PlaysForGrade is 1, but 3 + 4 / 10 = 3 if it is 5. So a perfectionist returns to
        // it sooner. Equal keys keep the order of Songs.
        return Songs.OrderBy(song => song.PlayedCount > 0).ThenBy(
            song => (song.HighestGrade?.rank ?? 0) + song.PlayedCount / (2 * style.PlaysForGrade)).First();
    }

    void PlaySong()
    {
        Device.Now += TimeSpan.FromSeconds(20);
        // Events are only asked in about half of the plays, so a showdown is only joined in those.
        // If no event needs a song, ChooseSong decides.
        var (beatmap, liveOpsEvent) = chance.Next(2) == 0 && ChooseEventSong() is { } chosen
            ? (chosen.Song, chosen.Event) : (ChooseSong().template!, null);
        var owned = Device.Get<UserBeatmaps>().GetOwnedBeatmap(beatmap)!;
        // The increment comes before Score, so the very first song is scored with plays = 1.
        Device.Do(
            new RhythmGameStarted_MorvicAudit(Root) { song = beatmap, uniqueId = $"play{plays++}", associatedLiveOpsEvent = liveOpsEvent });
        Device.Now += song;
        var score = Score(owned);
        // Scores up to 0.25 report a random checkpoint from 1 to 4, better ones report 5. Points
        // are only sent for the weekend's tour: a score of 0.755 gives 45, as the fraction is cut
        // off.
        Device.Do(new RhythmGameEnded_MorvicAudit(Root)
        {
            song = beatmap, resultType = SongResultType.TotallyComplete, checkpointReached = score > 0.25 ? 5 : 1 + chance.Next(4),
            score = new(Root)
            {
                normalizedScore = score, absoluteScore = BeatmapScoreExtensions.ConvertNormalizedScoreToAbsoluteScore(
                    score, beatmap.GetDifficulty()!, Config.GameConfig),
            }, eventPoints = liveOpsEvent is LiveOpsTotaliserEventTemplate ? (int)(60 * score) : 0,
        });
        // Must come before the next TakeWhatIsReady, which records new songs together with this
        // number.
        Diary.Plays++;
        // The time in which the player looks at the results.
        Device.Now += TimeSpan.FromSeconds(25);
    }

    /// <summary>
    /// Returns a random score. On average, it rises over the months and with each play of the song, and is lower in harder charts.
    /// </summary>
    double Score(BeatmapTO owned)
    {
        // Approaches LastSkill ever more slowly. From 0.4 towards 0.7, it reaches about 0.59 after
        // 150 plays.
        var skill = style.LastSkill - (style.LastSkill - style.FirstSkill) * Math.Exp(-plays / 150.0);
        var difficulty = owned.template!.BeatmapVariantReference!.Difficulty!.difficulty;
        // The sum of two draws makes small deviations likelier than large ones, up to 0.12 either
        // way.
        var luck = (chance.NextDouble() + chance.NextDouble() - 1) * 0.12;
        // For example, skill 0.59, difficulty 3, 4 plays and no luck give 0.59 - 0.2 + 0.06 =
        // 0.45. Practice adds at most 0.12, from 8 plays on.
        return Math.Clamp(skill - 0.1 * (difficulty - 1) + 0.015 * Math.Min(owned.PlayedCount, 8) + luck, 0.05, 1);
    }

    void TakeWhatIsReady()
    {
        // Handles rewards that earlier commands left unseen, before new ones are claimed. Songs
        // are noted last, so that those from milestones, boxes and events are included.
        LookAtRewards();
        ClaimMilestones();
        OpenBoxes();
        CollectFromEvents();
        Diary.NoteSongs(CountSongs(), Device.Now);
    }

    void ClaimMilestones()
    {
        // One song can reach several milestones, so this asks again after each claim, until none
        // is left.
        while (Device.Get<StarMilestonesSystem>()
            .GetFirstClaimableMilestone(Device.Get<UserCurrencies>().ActualStarCurrencyAmount) is { } milestone)
        {
            Device.Do(new ClaimStarMilestone_MorvicAudit(Root) { milestone = milestone });
            LookAtRewards();
        }
    }

    void OpenBoxes()
    {
        var boxes = Device.Get<CampaignGachaBoxesSystem>();
        foreach (var slot in Config.GameConfig.CampaignGachaBoxesSettings.slots)
        {
            if (!CampaignGachaBoxesSystem.SlotHasGachaBox(boxes.GetActiveSlots().Find(active => active.template == slot)!)) continue;
            // The wishlist must be filled before the checks below. The result isn't needed, since
            // they ask the system themselves.
            if (boxes.HasWishlistBoxWithoutEnoughLikes(slot)) MakeWishes();
            if (boxes.CanCountdownBegin(slot, Device.GameTime))
                Device.Do(new StartCountdownOnCampaignGachaBox_MorvicAudit(Root) { slotTemplate = slot });
            // Checked after the countdown may have begun. A box that isn't ready yet stays in its
            // slot until a later call.
            if (!boxes.CanBeClaimed(slot, Device.GameTime)) continue;
            Device.Do(new OpenCampaignGachaBox_MorvicAudit(Root) { slotTemplate = slot });
            Diary.Boxes++;
            LookAtRewards();
        }
    }

    /// <summary>Adds songs to the wishlist if it needs more. Returns whether a wishlist box can be opened now.</summary>
    bool MakeWishes()
    {
        var wishlist = Device.Get<LikedBeatmapsSystem>();
        if (!wishlist.HasEnoughLikedSongsToOpen() && wishlist.CreateAuditToAutoFillWishlistSongs(new(chance.Next())) is { } likes)
            Device.Do(likes);
        // Asked again, since filling may have been impossible or may not have added enough songs.
        return wishlist.HasEnoughLikedSongsToOpen();
    }

    /// <summary>Marks all new rewards as seen. Where a box offers a choice, chooses at random.</summary>
    void LookAtRewards()
    {
        // The order matters: boxes are counted and choices made while their steps are still
        // unseen, and only then is everything marked as seen. Marking also keeps a box from being
        // counted again by the next call. The lists are copied because the commands change the
        // transactions.
        var transactions = Device.Get<UserTransactions>();
        if (Device.Get<GachaBoxSystem>().GetNumCampaignSongsLeft() > 0)
            Diary.BoxesWithoutCards += transactions.GetUnseenSteps<GachaBoxTransactionStep>().Count(static step =>
                step.GachaBox is { box.DropCards.fixedCards.Length: 0, cardSelection.cardOptions: var options }
                    && options.TrueForAll(static option => option.card?.currency != null));
        foreach (var step in transactions.GetUnseenSteps<GachaBoxTransactionStep>().ToList())
            if (step.GachaBox.PopulatedRewardHasUserInteraction())
                Device.Do(new ClaimCards_MorvicAudit(
                    Root) { transactionId = step.Uid, claimOption = chance.Next(step.GachaBox!.cardSelection!.cardOptions.Count) });
        foreach (var step in transactions.GetUnseenSteps<GachaBoxTransactionStep>().ToList())
            if (step.GachaBox?.beatmapSelection is { beatmapsAreOptions: true, beatmaps: { Count: > 0 } options })
                Device.Do(new ChooseBeatmapOption_MorvicAudit(
                    Root) { transactionId = step.Uid, beatmapId = options[chance.Next(options.Count)].id });
        foreach (var transaction in transactions.UnSeenTransactions.ToList())
            Device.Do(new MarkTransactionSeen_MorvicAudit(Root) { uid = transaction.TransactionTo.uid });
    }

    /// <summary>Counts each song once, however many of its difficulties the player owns.</summary>
    int CountSongs() => Songs.DistinctBy(song => song.template!.Song_id).Count();

    int CountCosmetics() =>
        Device.Get<UserTrackSkins>().GetTotalOwnedCount() + Config.GameConfig.Emojis.Count(Device.Get<UserEmojis>().IsEmojiUnlocked)
        + Config.LiveOpsProfileIconConfigHandle.Data.LiveOpsProfileIcons.Count(Device.Get<UserProfileIcons>().IsProfileIconUnlocked)
        + Config.CallingCardsConfigHandle.Data.CallingCards.Count(Device.Get<UserCallingCards>().IsCallingCardUnlocked);

    public Belongings Count()
    {
        var currencies = Device.Get<UserCurrencies>();
        // Opening a box moves it from waiting to opened, so BoxesWon only grows when a box is won:
        // 12 opened and 3 waiting make 15.
        var waiting = Device.Get<CampaignGachaBoxesSystem>().GetActiveSlots().Count(CampaignGachaBoxesSystem.SlotHasGachaBox);
        return new(
            CountSongs(), Songs.Count, currencies.ActualStarCurrencyAmount,
            Device.Get<UserStarMilestones>().CurrentVenue?.idLabel ?? "", currencies.ActualSoftCurrencyAmount,
            currencies.ActualHardCurrencyAmount, Device.Get<UserSeasons>().LevelIndex + 1, CountCosmetics(), Diary.Boxes,
            Diary.Boxes + waiting, CountPlace());
    }

    int CountPlace()
    {
        rivals ??= new(Config.GameConfig, Config.SongConfig, new(), Device.Get<GradingSystem>());
        var own = Device.Get<UserBeatmaps>().CalculateTotalSongsScore(BeatmapVariantType.Regular).absoluteScore;
        // Only higher totals count, so a tie gives the better place: with 3 rivals ahead, the
        // player is fourth.
        return rivals.GetTotals(BeatmapVariantType.Regular).Count(total => total > own) + 1;
    }
}
