/*
 * Plays each bot as a small state machine. ProgressTill calls Act for each bot whose time has
 * come, and the action then plans the bot's next one: Idle leads to a song or another idle step,
 * StartSong to EndSong, and EndSong back to Idle. Choices come from the bot's own random numbers,
 * so adding, removing or reordering a draw changes what the bot does afterwards. Changes are
 * written to the bot's entry and reported through the callbacks from Setup.
 */
namespace Kestrine.Rules.LiveOps;

// The actions of a single bot
public sealed partial class ShowdownBotSimulation
{
    public enum BotActionEnum { Emote = 0, StartSong = 1, EndSong = 2 }

    public sealed class BotData(ShowdownBot template, ShowdownPlayerEntry entry, MorvicRandom random)
    {
        public ShowdownBot Template => template;
        public ShowdownPlayerEntry Entry => entry;
        /// <summary>The bot's own random numbers.</summary>
        public MorvicRandom Random => random;
        /// <summary>
        /// Songs started so far. Once the maximum is reached, Idle also counts its waiting rounds
        /// here.
        /// </summary>
        public int AttemptCount { get; set; }
        public BotActionEnum NextAction { get; set; }
        /// <summary>In seconds since the room opened.</summary>
        public int NextActionTime { get; set; }
    }

    EmojiTemplate[]? previousSeasonEmotes;

    public IReadOnlyList<BotData> Debug_Bots => bots;

    void Act(BotData bot)
    {
        // Emote really means an idle step: Idle plans what comes next and shows an emote only by
        // chance.
        switch (bot.NextAction)
        {
            case BotActionEnum.Emote: Idle(bot); break;
            case BotActionEnum.StartSong: StartSong(bot); break;
            case BotActionEnum.EndSong: EndSong(bot); break;
        }
    }

    /// <summary>
    /// Chooses the bot's next action. A bot uses all its attempts first, and may then buy a few more. Soon after its last attempt, it
    /// stops.
    /// </summary>
    void Idle(BotData bot)
    {
        var template = bot.Template;
        // A tenth of the usual emote chance leads to another idle step within seconds, whatever
        // attempts are left.
        if (FixedNumberUtils.Chance3dp(bot.Random, template.emoteChance3dp * 100 / 1000)) SetNextAction(bot, BotActionEnum.Emote, 3, 10);
        else if (bot.AttemptCount >= settings.botMaxAttempts)
        {
            // Not a real attempt, but a way to count the last rounds. With a maximum of 5, the
            // count goes to 6 and 7 with a long wait each, and at 8 the bot stops.
            bot.AttemptCount++;
            if (bot.AttemptCount > settings.botMaxAttempts + 2) Stop(bot);
            else SetNextAction(bot, BotActionEnum.Emote, 90, 360);
        }
        else if (bot.AttemptCount < eventTemplate!.numAttempts) SetNextAction(bot, BotActionEnum.StartSong, 7, 20);
        else if (FixedNumberUtils.Chance3dp(bot.Random, template.extraAttemptChance3dp))
            SetNextAction(bot, BotActionEnum.StartSong, 30, 75);
        else SetNextAction(bot, BotActionEnum.Emote, 120, 300);
        if (FixedNumberUtils.Chance3dp(bot.Random, template.emoteChance3dp)) ShowEmote(bot);
    }

    void StartSong(BotData bot)
    {
        var left = durationSecs - progressedSecs;
        var shortest = (int)settings.botMinSongDuration.TotalSeconds;
        // Too little time for even the shortest song. With a shortest song of 60 seconds, a bot
        // with 65 left stops, and one with 66 still plays.
        if (left <= shortest + 5)
        {
            Stop(bot);
            return;
        }
        bot.AttemptCount++;
        SetNextAction(bot, BotActionEnum.EndSong, shortest, Math.Min(left, (int)settings.botMaxSongDuration.TotalSeconds));
        bot.Entry.status!.gameStartedTime = ProgressedTime;
        playerStatusChanged?.Invoke(bot.Entry);
    }

    void EndSong(BotData bot)
    {
        SetNextAction(bot, BotActionEnum.Emote, 20, 45);
        // MinValue marks that no song is being played.
        bot.Entry.status!.gameStartedTime = DateTime.MinValue;
        var score = DrawScore(bot);
        // GetScore gives 0 for a song without a score, so a first score of 0 is neither stored nor
        // reported.
        if (Beatmap != null && ShowdownUtils.GetScore(bot.Entry.scores, Beatmap) < score)
        {
            ShowdownUtils.SetScore(bot.Entry.scores, Beatmap, score, keepHighest: true);
            playerScoreChanged?.Invoke(bot.Entry, Beatmap);
        }
        playerStatusChanged?.Invoke(bot.Entry);
    }

    /// <summary>
    /// Draws a score from the bot's part of the difficulty's score curve. For some bots, this part becomes smaller with time.
    /// </summary>
    int DrawScore(BotData bot)
    {
        var template = bot.Template;
        var start = template.scoreCurveStartPercent;
        if (template.scoreCurveStartLerpToPercent > start)
            start = MorvicMath.Lerp(start, template.scoreCurveStartLerpToPercent, (float)progressedSecs / durationSecs);
        var part = MorvicMath.Clamp01(template.scoreCurveStartPercent + bot.Random.GetFloat() * (template.scoreCurveEndPercent - start));
        var difficulty = Beatmap.GetDifficulty();
        var curve = difficulty.GetGameDifficultyTemplate()?.botScoreCurve;
        // Without a curve, the drawn part is itself the fraction of the highest possible score:
        // 0.6 of 1,000,000 gives 600,000.
        var fraction = curve == null ? part : MorvicMath.Clamp01(curveWeights.Get(curve).EvaluateArea(part));
        return (int)(fraction * GradingSystem.GetAbsoluteMaxScoreForDifficulty(gameConfig, difficulty));
    }

    void ShowEmote(BotData bot)
    {
        var emotes = FixedNumberUtils.Chance3dp(bot.Random, bot.Template.seasonEmoteChance3dp) ? PreviousSeasonEmotes
            : gameConfig.EmojiSettings.StartingEmojis;
        // There must be at least one emote to draw an index from.
        if (emotes.Length == 0) return;
        var status = bot.Entry.status!;
        status.emote = emotes[bot.Random.Range(0, emotes.Length)];
        status.emotedTime = ProgressedTime;
        playerStatusChanged?.Invoke(bot.Entry);
    }

    /// <summary>The emotes that could be won in earlier seasons.</summary>
    EmojiTemplate[] PreviousSeasonEmotes
    {
        get
        {
            // Built once and kept, which relies on EndTime staying the same after Setup.
            if (previousSeasonEmotes != null) return previousSeasonEmotes;
            var levels = seasonConfig.Seasons.Where(season => season.enabled && season.endTime < EndTime)
                .SelectMany(season => season.levels);
            // OfType drops the rewards that aren't emotes. An emote found on several levels stays
            // in the list several times and is drawn more often.
            previousSeasonEmotes = [.. levels.SelectMany(level => new[] { level.premiumReward.GetEmojiRewarded(),
                level.freeReward.GetEmojiRewarded() }).OfType<EmojiTemplate>()];
            if (previousSeasonEmotes.Length == 0) previousSeasonEmotes = gameConfig.EmojiSettings.StartingEmojis;
            return previousSeasonEmotes;
        }
    }

    /// <summary>Plans the bot's next action. Active bots wait less, but never less than the minimum.</summary>
    void SetNextAction(BotData bot, BotActionEnum action, int minSecs, int maxSecs)
    {
        var wait = bot.Random.Range(minSecs, maxSecs);
        // A speed of 2000 turns a wait of 200 into 100, and 500 turns it into 400. Values below 1
        // leave the wait alone, which also avoids dividing by 0.
        if (bot.Template.activitySpeedMulti3dp >= 1) wait = wait * 1000 / bot.Template.activitySpeedMulti3dp;
        bot.NextAction = action;
        bot.NextActionTime = progressedSecs + Math.Max(minSecs, wait);
    }

    /// <summary>
    /// A time past the end of the room is never reached, since ProgressTill only acts before the
    /// room closes.
    /// </summary>
    void Stop(BotData bot) => bot.NextActionTime = durationSecs + 10000;
}
