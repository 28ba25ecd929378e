/*
 * Puts the player into the state a script asks for: chosen song, song scores, owned songs, venue
 * rank and currencies. Setup stores the script's values, and RunAction looks up the matching
 * configuration entry and applies the change. Most changes go through GameTrialwickUtils, whose
 * cheats throw when refused and so fail the step. Songs are found with FindBeatmap, which throws
 * on an unknown label.
 */
using Kestrine.Screens.Home;

namespace Kestrine.Automation.GameSteps;

/// <summary>Chooses a song on the home tab.</summary>
public sealed class SetSongStep : GameTrialwickStep<Set_song_stepContext>
{
    ITrialwickValue beatmapIdLabelValue = null!;

    protected override void Setup(Set_song_stepContext context) => beatmapIdLabelValue = ReadValue(context.value());

    protected override void RunAction()
    {
        var beatmap = FindBeatmap(beatmapIdLabelValue.GetStringValue());
        Log($"Setting active song: {beatmap.idLabel}.");
        resolver.Need<PlaySongScreenController>().SetSong(beatmap, SongSelectSourceType.SongCollection, playAudio: true);
    }
}

public sealed class SetSongGradeStep : GameTrialwickStep<Set_song_grade_stepContext>
{
    /// <summary>
    /// Holds the song's idLabel, in spite of the name, since FindBeatmap compares with that.
    /// </summary>
    ITrialwickValue songIdValue = null!;
    GradeContext gradeContext = null!;

    protected override void Setup(Set_song_grade_stepContext context)
    {
        songIdValue = ReadValue(context.value());
        gradeContext = context.grade();
    }

    protected override void RunAction()
    {
        var beatmap = FindBeatmap(songIdValue.GetStringValue());
        // The grade is turned into the score it requires on this very song, and that score is set.
        // A song without a positive score for the grade throws before anything is changed.
        gameUtils.SetSongScore(beatmap, gameUtils.GetRequiredScoreForGrade(gradeContext, beatmap));
    }
}

public sealed class SetAllSongsGradeStep : GameTrialwickStep<Set_all_songs_grade_stepContext>
{
    GradeContext gradeContext = null!;

    protected override void Setup(Set_all_songs_grade_stepContext context) => gradeContext = context.grade();

    protected override void RunAction()
    {
        // Loops over a copy, so that setting a score may change the collection meanwhile. Songs
        // without a template are skipped; an exception for one song ends the loop, and the earlier
        // ones keep their new score.
        foreach (var owned in resolver.Need<UserBeatmaps>().Songs.ToArray())
            if (owned.template is { } beatmap) gameUtils.SetSongScore(beatmap, gameUtils.GetRequiredScoreForGrade(gradeContext, beatmap));
    }
}

public sealed class UnlockSongStep : GameTrialwickStep<Unlock_song_stepContext>
{
    ITrialwickValue beatmapIdValue = null!;

    protected override void Setup(Unlock_song_stepContext context) => beatmapIdValue = ReadValue(context.value());

    protected override void RunAction()
    {
        var beatmap = FindBeatmap(beatmapIdValue.GetStringValue());
        // An owned song is left as it is, including its legal state.
        if (resolver.Need<UserBeatmaps>().IsOwned(beatmap))
        {
            Log(beatmap.idLabel + " is already owned");
            return;
        }
        Log($"Unlocking song: {beatmap.idLabel}.");
        // The song is passed as the long value; the int value is unused here and therefore 0. A
        // refusal throws, so the signal below is sent only after a successful unlock.
        gameUtils.Cheat(CheatType.UnlockSong, 0, beatmap.id);
        resolver.Need<Signal<SongCollectionDataChanged>>().Dispatch(default);
        // Approved only for this scenario, since the configuration is read anew before the next one.
        beatmap.Song?.LegalState = LegalState.Approved;
    }
}

/// <summary>Gives the player the stars that a venue requires. Rank 0 is the second venue.</summary>
public sealed class SetRankStep : GameTrialwickStep<Set_rank_stepContext>
{
    ITrialwickValue rankValue = null!;

    protected override void Setup(Set_rank_stepContext context) => rankValue = ReadValue(context.value());

    protected override void RunAction()
    {
        var config = resolver.Need<GameConfig>();
        // The ranks are only those milestones that reward a venue, sorted by stars, so that the
        // index follows the order in which a player reaches them.
        StarMilestoneTemplate[] ranks = [.. config.StarMilestones.Where(static milestone => milestone.reward is VenueRewardTemplate)
            .OrderBy(static milestone => milestone.starsRequired)];
        var rank = rankValue.GetIntValue();
        // With venues at 0, 10 and 30 stars, rank 0 takes index 1 and needs 10 stars, rank 1 needs
        // 30, and rank 2 asks for index 3, which doesn't exist and is reported.
        if (ranks.ElementAtOrDefault(rank + 1) is not { } milestone)
        {
            LogError($"Can't set rank index: {rank + 1} as there are only {ranks.Length} valid ranks");
            return;
        }
        var stars = config.CommonCurrencies.StarsCurrency!;
        var required = milestone.starsRequired;
        // Stars are only ever raised: a player with 30 stars keeps them when the rank needs 10.
        if (resolver.Need<UserCurrencies>().GetActualValue(stars) >= required) return;
        Log($"Setting rank to {rank} - {milestone.idLabel}.");
        gameUtils.SetCurrency(stars, required);
    }
}

public sealed class SetCurrencyStep : GameTrialwickStep<Set_currency_stepContext>
{
    /// <summary>
    /// The currency is given by its idLabel, not by its numeric id.
    /// </summary>
    ITrialwickValue currencyIdValue = null!, amountValue = null!;

    protected override void Setup(Set_currency_stepContext context)
    {
        currencyIdValue = ReadValue(context.value(0));
        amountValue = ReadValue(context.value(1));
    }

    protected override void RunAction()
    {
        var id = currencyIdValue.GetStringValue();
        // The amount is the new balance, not an addition: with 120 owned and 100 asked for,
        // SetCurrency applies a change of -20.
        if (FindCurrency(id) is { } currency) gameUtils.SetCurrency(currency, amountValue.GetIntValue());
        else LogError(id + " is not a valid currency");
    }
}
