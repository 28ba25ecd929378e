/*
 * Builds the controls for the player's progress: a venue to reach, songs to unlock, a play count
 * and the prompt for a name. Each drop-down belongs to an array, and the selected index is looked
 * up there, so both must be filled together and in the same order. Setup fills the venues once,
 * while ListSongs fills the songs again after each unlock. The buttons for the venue and the name
 * restart the game.
 */
using Kestrine.Game.Developer;

namespace Kestrine.Workshop.Overlay;

/// <summary>Shows how far the player has come: venues, songs and plays.</summary>
public sealed class QAOverlayCampaignElement : QAOverlayElement
{
    [Inject] readonly UserCurrencies userCurrencies = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly CampaignSongsSystem campaignSongsSystem = null!;
    [Inject] readonly DeluxeBeatmaps deluxeBeatmaps = null!;

    StarMilestoneTemplate[] ranks = [];
    BeatmapTemplate[] regular = [], deluxe = [];
    ToolDropDown rankChoice = null!, regularChoice = null!, deluxeChoice = null!;
    TamberText played = null!;
    ToolNumberField playedCount = null!;

    CurrencyDefinition? Stars => gameConfig.CommonCurrencies.StarsCurrency;

    protected override void Setup(ToolList controls)
    {
        var stars = userCurrencies.GetActualValue(Stars);
        // Keeps the milestones that reward a venue and need more stars than the player has, lowest
        // first. With 120 stars and thresholds of 100, 150 and 200, the list offers 150 and 200.
        ranks = [.. gameConfig.StarMilestones
            .Where(milestone => milestone.reward is VenueRewardTemplate && milestone.starsRequired > stars)
            .OrderBy(static milestone => milestone.starsRequired)];
        rankChoice = controls.DropDown([.. ranks.Select(static rank => rank.idLabel)]);
        controls.Button("Reach this venue (the game restarts)", SetRank);

        var search = controls.TextField("Search songs");
        regularChoice = controls.DropDown([]);
        controls.Button("Unlock the song", UnlockSong);
        deluxeChoice = controls.DropDown([]);
        controls.Button("Unlock the deluxe song", UnlockDeluxeSong);
        search.Changed += regularChoice.Search;
        search.Changed += deluxeChoice.Search;
        // Has to follow the creation of both song drop-downs, since it fills them.
        ListSongs();

        played = controls.Status();
        playedCount = controls.NumberField("Plays of the first song");
        controls.Button("Set plays", SetPlayedCount);

        controls.Button("Ask for a name first (the game restarts)", AskForName);
    }

    protected override void Refresh()
    {
        // Plays of songs that came from FTUETempSong are left out, so the total can be lower than
        // the sum over all owned songs.
        var plays = userBeatmaps.Songs.Where(static owned => owned.RewardedSource != BeatmapRewardSource.FTUETempSong)
            .Sum(static owned => owned.PlayedCount);
        played.SetLocalisedText($"Songs played: {plays}");
    }

    void ListSongs()
    {
        // Songs without a readable title are dropped. FindAll keeps the order, so both arrays stay
        // sorted by title, just as their drop-downs are.
        var missing = campaignSongsSystem.AllUserPlayableBeatmaps.Beatmaps.Distinct()
            .Where(beatmap => GetTitle(beatmap) != "" && !userBeatmaps.IsOwned(beatmap))
            .OrderBy(GetTitle, StringComparer.Ordinal).ToArray();
        regular = Array.FindAll(missing, static beatmap => beatmap.GetBeatmapType() == BeatmapVariantType.Regular);
        deluxe = Array.FindAll(missing, static beatmap => beatmap.GetBeatmapType() == BeatmapVariantType.Promode);
        regularChoice.Setup([.. regular.Select(GetTitle)]);
        deluxeChoice.Setup([.. deluxe.Select(GetTitle)]);
    }

    /// <summary>
    /// Gives an empty string if the song, its title or the translation is missing; ListSongs
    /// filters by that.
    /// </summary>
    static string GetTitle(BeatmapTemplate beatmap) => beatmap.Song?.SongTitleLoc is { } title ? Lang.Tran(title) ?? "" : "";

    void SetRank()
    {
        if (!CheckChoice(rankChoice)) return;
        // The cheat adds to the balance, so only the difference is given: 200 required and 120
        // owned make 80. The balance is read again because the list dates from Setup, and the
        // player may have passed the milestone since.
        var missing = ranks[rankChoice.Selected].starsRequired - userCurrencies.GetActualValue(Stars);
        if (missing <= 0)
        {
            cheats.Say("The player has been there.");
            return;
        }
        Cheat(CheatType.Currency, missing, longValue1: Stars?.id ?? 0);
        // Comes after the stars were added, and before the restart, which flushes first.
        cheatUtils.CollectJourneyRewards();
        FlushAndRestart();
    }

    void AskForName()
    {
        CheatUtilsAppLevel.SetNeedToSetName(true);
        FlushAndRestart();
    }

    void UnlockSong()
    {
        if (!CheckChoice(regularChoice)) return;
        Cheat(CheatType.UnlockSong, longValue1: regular[regularChoice.Selected].id);
        // Takes the unlocked song out of the list and keeps indexes and array in step.
        ListSongs();
    }

    /// <summary>
    /// Unlocks a deluxe song. Also gives the player its regular version, with the grade that normally unlocks the deluxe one.
    /// </summary>
    void UnlockDeluxeSong()
    {
        if (!CheckChoice(deluxeChoice)) return;
        var beatmap = deluxe[deluxeChoice.Selected];
        Cheat(CheatType.UnlockSong, longValue1: beatmap.id);
        if (deluxeBeatmaps.GetCampaignVersion(beatmap) is { } campaignBeatmap)
        {
            // Must run before the grade is checked, since GetOwnedBeatmap is asked for this
            // version next.
            if (!userBeatmaps.IsOwned(campaignBeatmap)) Cheat(CheatType.UnlockSong, longValue1: campaignBeatmap.id);
            // A song without a grade counts as rank -1, below rank 0. If rank 4 is needed, a best
            // rank of 3 is raised, while 5 is left alone.
            if (deluxeBeatmaps.GradeToAddSongToBox is { } grade && userBeatmaps.GetOwnedBeatmap(campaignBeatmap) is { } owned
                && (owned.HighestGrade?.rank ?? -1) < grade.rank)
                Cheat(CheatType.CompleteSongWithStars, grade.rank, longValue1: campaignBeatmap.id);
        }
        ListSongs();
    }

    void SetPlayedCount()
    {
        // Input that can't be read changes nothing. The cheat gets the count, but no song id.
        if (!playedCount.TryRead(out var count)) return;
        Cheat(CheatType.SetBeatmapPlayCount, count);
        Refresh();
    }
}
