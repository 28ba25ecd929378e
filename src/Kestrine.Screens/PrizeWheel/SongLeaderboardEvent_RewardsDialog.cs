/*
 * Fills a fixed set of sections with a wheel's tiers and keeps track of the song preview chosen in
 * them. Setup passes this dialog on to the sections it uses. Their slots report clicks to
 * SongPreviewClicked and ask GetCurrentBeatmapPlaying whether to appear as playing, so a click
 * refreshes all sections to clear the former slot too.
 */
using System.Collections;
using Kestrine.Game.Sound;

namespace Kestrine.Screens.PrizeWheel;

/// <summary>Lists all rewards that can be won on a wheel, tier by tier, with their probabilities.</summary>
public sealed class SongLeaderboardEvent_RewardsDialog : UIDialog
{
    [Inject] readonly AppMusicSelector appMusicSelector = null!;

    [Authored] SongLeaderboardEvent_RewardsSection[] sections = [];
    [Authored] UIButton[] closeBtns = [];
    [Authored] TamberText? uniquesCollectedTxt = null;
    [Authored] SongLeaderboardEvent_RewardsCycleUi? rewardsCycleUi = null;

    BeatmapTemplate? playingBeatmap;

    [Inject]
    void Listen() => AddExits(closeBtns);

    public void Setup(LiveOpsLeaderboardEvent leaderboardEvent)
    {
        // Must come before the sections are set up, since their slots ask at once which beatmap is
        // playing.
        playingBeatmap = null;
        if (rewardsCycleUi) rewardsCycleUi.Setup(leaderboardEvent);
        var next = 0;
        if (leaderboardEvent.Template.gachaRewards is { } rewards)
        {
            Add(rewards.uniqueTier, 0);
            for (var tier = 0; tier < rewards.repeatableTiers.Length; tier++) Add(rewards.repeatableTiers[tier], tier + 1);
        }
        for (var unused = next; unused < sections.Length; unused++) sections[unused].Object.Active = false;
        WriteCollectedCount(uniquesCollectedTxt, leaderboardEvent);

        void Add(TieredGachaRewardTier? tier, int tierIndex)
        {
            // A skipped tier takes up no section, but the others keep their numbers: without a
            // unique tier, the first section can show tier 1. Tiers that find no section left are
            // dropped.
            if (tier is not { weight: >= 1, rewards.Length: > 0 } || next >= sections.Length) return;
            sections[next].Object.Active = true;
            sections[next++].Setup(leaderboardEvent, tier, tierIndex, this);
        }
    }

    public static void WriteCollectedCount(TamberText? text, LiveOpsLeaderboardEvent leaderboardEvent)
    {
        if (!text) return;
        var total = leaderboardEvent.Template.gachaRewards?.uniqueTier?.rewards.Length ?? 0;
        // Without unique rewards, the text gets null instead of a count of 0 out of 0.
        text.SetLoc(total == 0 ? null : TamberLang.GetTranslator("songleaderboard-rewardscollected")
            .Bind("claimed", leaderboardEvent.CalculateUniqueClaimedOrUnavailableCount()).Bind("total", total));
    }

    // Listening to songs

    public void SongPreviewClicked(BeatmapTemplate? beatmap)
    {
        playingBeatmap = beatmap;
        if (beatmap?.Song is { } song) appMusicSelector.ToggleMusic(song);
        else appMusicSelector.StopMusic();
        foreach (var section in sections) section.UpdatePlayingState();
    }

    /// <summary>Returns the song whose preview is playing. Null if its music was stopped elsewhere.</summary>
    public BeatmapTemplate? GetCurrentBeatmapPlaying() =>
        playingBeatmap?.Song is { } song && song == appMusicSelector.SongTemplate ? playingBeatmap : null;

    protected override IEnumerator TransitionOut()
    {
        // Leaves the music alone if no preview was chosen here. This method isn't an iterator, so
        // the music stops at the call, not at the transition's first step.
        if (playingBeatmap != null) appMusicSelector.StopMusic();
        playingBeatmap = null;
        return base.TransitionOut();
    }
}
