using Kestrine.Rules.LiveOps;

namespace Kestrine.Baker.Checks;

/// <summary>
/// Finds seasons and events that would leave gaps, or never work. The rows of each kind form rounds, which the game repeats, except for
/// those that come only once.
/// </summary>
sealed class EventsCheck : ContentCheck
{
    /// <summary>
    /// The number of ids that are reserved for each kind of event, beginning with the id of its first row. Whenever the game repeats the
    /// events, they get new ids. With one event a week, there are enough for a lifetime.
    /// </summary>
    const uint NumbersOfOneKind = 5000;

    public override void Run(ContentSet content)
    {
        CheckSeasons(content, content.Get<LiveOpsSeasonConfig>().Seasons);

        var rows = content.Get<LiveOpsEventConfig>().LiveOpsEvents;
        var kinds = rows.Where(row => !row.once).GroupBy(row => row.GetType()).Select(kind => kind.ToArray())
            .OrderBy(kind => kind[0].id).ToList();
        foreach (var row in rows.Where(row => row.once))
            if (kinds.Find(kind => IsTaken(row.id, kind[0].id)) is [var first, ..])
                content.Error(row, NeedsOtherNumber(row.idLabel, first.id, first.idLabel));
        foreach (var (kind, next) in kinds.Zip(kinds.Skip(1)))
            if (kind[0] is not LiveOpsSongShuffleEventTemplate && next[0].id < kind[0].id + NumbersOfOneKind)
                content.Error(
                    next[0],
                    $"{next[0].idLabel} needs an id of {kind[0].id + NumbersOfOneKind} or more:"
                        + $" those before are for {kind[0].idLabel} in later weeks");

        foreach (var row in rows) CheckEvent(content, row);
        if (kinds.Exists(kind => kind[0] is LiveOpsLeaderboardEventTemplate)) CheckBots(content);
    }

    static bool IsTaken(uint id, uint firstOfKind) => firstOfKind <= id && id < firstOfKind + NumbersOfOneKind;

    static string NeedsOtherNumber(string label, uint first, string firstLabel) =>
        $"{label} comes once, and needs an id outside of {first} to {first + NumbersOfOneKind - 1}:"
            + $" those are for {firstLabel} in later weeks";

    /// <summary>Without a start, a season or event would have run since 1970, and would displace all others.</summary>
    static string NeedsStart(string label) => $"{label} needs a startTime";

    static void CheckSeasons(ContentSet content, LiveOpsSeasonTemplate[] seasons)
    {
        var regular = Array.FindAll(seasons, static season => !season.once);
        for (int first = 0, i = 1; i <= regular.Length; i++)
        {
            if (i < regular.Length && !regular[i].beginsRound)
            {
                // If the third of three seasons begins when the first one ends, the second is wrong, and has been reported already.
                if (regular[i].startTime > DateTime.UnixEpoch && regular[i].startTime != regular[i - 1].endTime
                    && (i < first + 2 || regular[i].startTime != regular[i - 2].endTime))
                    content.Error(regular[i], $"{regular[i].idLabel} must begin when {regular[i - 1].idLabel} ends, or say once=\"true\""
                        + " if it isn't to come again");
                continue;
            }

            if ((regular[i - 1].endTime - regular[first].startTime).TotalDays is var days && (days <= 0 || days % 7 != 0))
                content.Error(
                    regular[i - 1], "All seasons of a round must last whole weeks together, or there is a gap before they begin again");
            first = i;
        }

        foreach (var once in seasons.Where(static season => season.once))
        {
            if (regular.Length > 0 && IsTaken(once.id, regular[0].id))
                content.Error(once, NeedsOtherNumber(once.idLabel, regular[0].id, regular[0].idLabel));
            if (once.endTime <= once.startTime) content.Error(once, $"{once.idLabel} never runs: endTime must lie after startTime");
            foreach (var around in LiveOpsRounds.Find(regular, once.endTime)
                .Where(run => run.Start < once.startTime && once.endTime < run.End))
                content.Error(once, $"No season would run from {once.endTime:yyyy-MM-dd} to {around.End:yyyy-MM-dd}: {once.idLabel} must"
                    + $" begin on {around.Start:yyyy-MM-dd} or end on {around.End:yyyy-MM-dd}, when the season of the round does");
        }

        var comeOnce = seasons.Where(static season => season.once).OrderBy(static season => season.startTime).ToList();
        foreach (var (before, once) in comeOnce.Zip(comeOnce.Skip(1)).Where(static pair => pair.Second.startTime < pair.First.endTime))
            content.Error(once, $"{once.idLabel} must begin when {before.idLabel} is over, on {before.endTime:yyyy-MM-dd}, or later:"
                + " only one season runs at a time");

        foreach (var season in seasons)
        {
            if (season.startTime <= DateTime.UnixEpoch) content.Error(season, NeedsStart(season.idLabel));
            if (!season.enabled) content.Error(season, $"{season.idLabel} would be a time without any season: it isn't enabled");
            if (season.firstBonusLevel == 1)
                content.Error(season, $"{season.idLabel} has no regular level: firstBonusLevel must be 2 or more");
            CheckRising(content, season.levels, nameof(LiveOpsSeasonLevel.pointsRequired), $"Each level of {season.idLabel}");
        }
    }

    static void CheckEvent(ContentSet content, BaseLiveOpsEventTemplate row)
    {
        if (row.startTime <= DateTime.UnixEpoch) content.Error(row, NeedsStart(row.idLabel));
        if (row.endTime <= row.startTime) content.Error(row, $"{row.idLabel} never runs: endTime must lie after startTime");

        switch (row)
        {
            case LiveOpsSongShuffleEventTemplate shuffle when shuffle.repeatDuration <= TimeSpan.FromMinutes(1)
                || shuffle.endTime.Year < 2100:
                content.Error(row, $"{row.idLabel} runs out: it needs a repeatDuration, and an endTime in 2100 or later");
                break;
            case LiveOpsLeaderboardEventTemplate showdown when showdown.playActiveDuration <= TimeSpan.Zero
                || showdown.segments.Length == 0 || showdown.numAttempts <= 0:
                content.Error(row, $"{row.idLabel} can't be played: it needs a playActiveDuration, segments and numAttempts");
                break;
            case LiveOpsLeaderboardEventTemplate showdown
                when showdown.eventEndedCooloffDuration <= showdown.playActiveDuration
                    + content.Game.LiveOpsLeaderboardEventSettings.wrapUpDuration:
                content.Error(
                    row, $"{row.idLabel} would end before its last rooms: eventEndedCooloffDuration must be longer than a room is open");
                break;
            case LiveOpsLeaderboardEventTemplate { gachaRewards: { } wheel } when Array.Exists(
                wheel.repeatableTiers, static tier => tier.fallbackReward == null):
                content.Error(row, $"The wheel of {row.idLabel} could give nothing: each repeatable tier needs a fallbackReward");
                break;
            case LiveOpsLeaderboardEventTemplate { gachaRewards.uniqueTier.fallbackReward: not null }:
                content.Error(row, $"The wheel of {row.idLabel} could draw special prizes that the player has while others are missing:"
                    + " its uniqueTier must have no fallbackReward");
                break;
            case LiveOpsTotaliserEventTemplate totaliser: CheckTotaliser(content, totaliser); break;
        }
    }

    static void CheckTotaliser(ContentSet content, LiveOpsTotaliserEventTemplate totaliser)
    {
        var settings = content.Game.LiveOpsTotaliserEventSettings;
        if (totaliser.refreshDuration <= TimeSpan.Zero)
            content.Error(totaliser, $"{totaliser.idLabel} keeps its first songs: refreshDuration must be above 0");
        if (totaliser.refreshAllSongsGemCost > 0 && settings.ftueFirstSongRefreshFreeFlagUsed == null)
            content.Error(totaliser, "Every refresh would be free: LiveOpsTotaliserEventSettings needs ftueFirstSongRefreshFreeFlagUsed");
        if (settings.tileCountsByStage.Length == 0 || settings.tapScores.Length == 0)
            content.Error(totaliser, "No play would earn points: LiveOpsTotaliserEventSettings needs tileCountsByStage and tapScores");
        CheckRising(content, totaliser.rewards, nameof(TotaliserReward.countRequired), $"Each reward of {totaliser.idLabel}");
    }

    static void CheckRising(ContentSet content, ProtoItem[] steps, string points, string each)
    {
        foreach (var (before, step) in steps.Zip(steps.Skip(1)).Where(pair => GetPoints(pair.Second) <= GetPoints(pair.First)
            && !content.IsUnread(pair.Second, points)))
            content.Error(step, $"{each} must ask for more points than the one before:"
                + $" this asks for {GetPoints(step)}, and that for {GetPoints(before)}");

        int GetPoints(ProtoItem step) => (int)RecordSchema.Of(step.GetType())[points].Get(step)!;
    }

    static void CheckBots(ContentSet content)
    {
        for (var skill = 0; skill <= 1000; skill++)
            if (!content.Game.ShowdownBots.Any(bot => bot.skillSearchStart3dp <= skill && skill <= bot.skillSearchEnd3dp))
            {
                content.Error(
                    content.Game.LiveOpsLeaderboardEventSettings,
                    $"Players with a skill of {skill} would be alone: no row of ShowdownBots looks for them");
                return;
            }
    }
}
