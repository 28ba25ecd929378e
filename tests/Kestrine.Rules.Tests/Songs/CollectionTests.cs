/*
 * Checks what happens to songs that leave the game, in a player's collection and in rewards. The
 * first two tests set legal states, bans or replacements on the shared song templates, then let
 * ResolveBeatmapAndSongRemoval move songs between the profile's three lists of owned, removed and
 * disabled ones. The last test passes reward lists through CheckRewardsTOLegalState, which edits
 * boxes and bundles in place.
 */
using Kestrine.Rules.Songs;
using Kestrine.Rules.Tests.Boxes;

namespace Kestrine.Rules.Tests.Songs;

public class CollectionTests : BoxesTest
{
    /// <summary>
    /// These are template ids and start at 1, while Beatmaps starts at 0: Banned = 2 is
    /// Beatmaps[1], and Temporary = 8 is Beatmaps[7].
    /// </summary>
    const uint Kept = 1, Banned = 2, SwitchedOff = 3, Withdrawn = 4, Back = 5, OnAgain = 6, Recharted = 7, Temporary = 8;

    [Fact]
    public void Songs_removed_from_the_game_keep_their_scores_until_they_return()
    {
        Beatmaps[1].Song!.banGroup = new(Root) { id = "gone", blanketBanned = true };
        Beatmaps[2].Song!.banGroup = new(Root) { id = "off", bannedCountries_id = ["gb"], removalType = SongRemovalType.Disable };
        Beatmaps[3].Song!.LegalState = LegalState.Internal;
        Beatmaps[7].Song!.LegalState = LegalState.Internal;
        // The game now has version 2 of this song, while Song(Recharted) below saves version 1, so
        // the stored score belongs to an older chart.
        Beatmaps[6].BeatmapVariantReference = new(Root) { id = 1, Version = 2 };
        Songs.BeatmapVariants = [Beatmaps[6].BeatmapVariantReference!];
        Profile.beatmaps = new(Root)
        {
            beatmaps = [Song(Kept), Song(Banned), Song(SwitchedOff), Song(Withdrawn), Song(Recharted), Song(Temporary)],
            removedBeatmaps = [Song(Back)], disabledBeatmaps = [Song(OnAgain)],
        };
        Profile.beatmaps.beatmaps[^1].RewardedSource = BeatmapRewardSource.FTUETempSong;

        var campaign = Get<CampaignSongsSystem>();
        var result = Get<UserBeatmaps>().ResolveBeatmapAndSongRemoval(campaign.AllUserPlayableBeatmaps, campaign.AllDisabledBeatmaps);

        // Back and OnAgain have nothing against them any more, so they return from the other two
        // lists and are added behind the songs that stayed.
        Assert.Equal([Kept, Recharted, Back, OnAgain], Ids(Profile.beatmaps.beatmaps));
        // The removed songs come out in the reverse of their order in the owned list.
        Assert.Equal([Temporary, Withdrawn, Banned], Ids(Profile.beatmaps.removedBeatmaps));
        Assert.Equal([SwitchedOff], Ids(Profile.beatmaps.disabledBeatmaps));
        // Only Recharted, second in the list, loses its score. The songs that return still have
        // the 5 points they left with.
        Assert.Equal([5, 0, 5, 5], Profile.beatmaps.beatmaps.Select(song => song.HighestScore!.absoluteScore));
        Assert.Equal((true, true, true, true, true),
            (result.BeatmapsRemoved, result.BeatmapsDisabled, result.BeatmapsReinstated, result.BeatmapsReenabled,
                result.ActiveBeatmapVersionChanged));

        // Transaction steps tell the player about each change. There is no step for the tutorial's temporary song, since the player never
        // owned it.
        Assert.Equal([Withdrawn, Banned], Get<UserTransactions>().GetSteps<SongRemovedTransactionStep>().Select(step => step.BeatmapId));
        Assert.Equal([SwitchedOff], Assert.Single(Get<UserTransactions>().GetSteps<SongsDisabledTransactionStep>()).BeatmapIds);
        Assert.Equal([OnAgain], Assert.Single(Get<UserTransactions>().GetSteps<SongsReenabledTransactionStep>()).BeatmapIds);
        // The temporary song does raise an event, so there are three events but two transaction
        // steps. The banned song counts as missing from the campaign, not as internal.
        Assert.Equal([BeatmapRemovedFromCampaignReason.SongIsInternal, BeatmapRemovedFromCampaignReason.SongIsInternal,
            BeatmapRemovedFromCampaignReason.NotInLocalisedCampaign],
            Events.OfType<BeatmapRemovedFromCampaignEvent>().Select(evt => evt.ReasonForRemoval));

        BeatmapTO Song(uint id) => new(Root)
        {
            template_id = id, Version = id == Recharted ? 1 : Beatmaps[id - 1].GetVersion(), HighestScore = new(Root) { absoluteScore = 5 },
        };
        static IEnumerable<uint> Ids(List<BeatmapTO> songs) => songs.Select(song => song.template_id!.Value);
    }

    [Fact]
    public void A_withdrawn_song_with_a_configured_replacement_is_replaced_without_a_notification()
    {
        Config.FeatureFlags.SilentBeatmapReplacementEnabled = new(Root) { matches = [new(Root)] };
        Config.CampaignSongsConfig.silentBeatmapReplacements = [new(Root) { OldBeatmap_id = 1, NewBeatmap = Beatmaps[1] }];
        // The song has to be won while it is still allowed. Reload then drops what the systems
        // have cached, so that the removal works with the changed legal state.
        Win([Beatmaps[0]]);
        Beatmaps[0].Song!.LegalState = LegalState.Internal;
        Reload();
        var result = Get<UserBeatmaps>().ResolveBeatmapAndSongRemoval(Get<CampaignSongsSystem>().AllUserPlayableBeatmaps, new());
        Assert.True(result.BeatmapReplacements);
        Assert.Equal([Beatmaps[1]], Profile.beatmaps!.beatmaps.Select(song => song.template));
        // A replaced song must not leave a transaction behind, or the player would be told about
        // it.
        Assert.Empty(Profile.transactions!.unseenTransactions);
    }

    [Fact]
    public void Withdrawn_songs_are_taken_out_of_rewards()
    {
        Beatmaps[0].Song!.LegalState = LegalState.Internal;
        GachaBoxRewardTO box = Box(Beatmaps[0], Beatmaps[1]), emptied = Box(Beatmaps[0]);
        BeatmapRewardTO allowed = new(Root) { Beatmap = Beatmaps[1] };
        var legal = Get<SongLegalStatusUtils>();
        // Null means that there was nothing to take out, so a result exists only for lists with
        // invalid songs.
        Assert.Null(legal.CheckRewardsTOLegalState(new(Root) { Rewards = [allowed] }));
        var result = legal.CheckRewardsTOLegalState(
            new(Root) { Rewards = [new BeatmapRewardTO(Root) { Beatmap_id = 40 }, box, emptied, allowed] })!;
        // The unknown song 40 and the box that lost its only song are dropped. The other box is
        // the same object as before, with its song list shortened.
        Assert.Equal([box, allowed], result.SanitisedRewardTOList);
        Assert.Equal([Beatmaps[1]], box.GachaBox!.beatmapSelection!.beatmaps);
        // Song 1 is listed twice because it was found in both boxes. The separator after the last
        // id is part of the message.
        Assert.Equal((ErrorCodes.SongLegalStateDisabled, "Reward list contains removed beatmaps: 40, 1, 1, "),
            (result.ErrorCode, result.ErrorMessage));

        // Invalid songs are listed in the order of the rewards. In a bundle, a box stays even if it has been emptied.
        LiveOpsBundleRewardTO bundle = new(Root) { rewards = [Box(Beatmaps[0]), new BeatmapRewardTO(Root) { Beatmap_id = 40 }] };
        Assert.Equal([1u, 40], legal.CheckRewardsTOLegalState(new(Root) { Rewards = [bundle] })!.InvalidBeatmapIds);
        Assert.Single(bundle.rewards);

        // Builds a new box with its own song list on each call, since the check changes the boxes
        // it is given.
        GachaBoxRewardTO Box(params List<BeatmapTemplate> songs) =>
            new(Root) { GachaBox = new(Root) { box = SongBox, beatmapSelection = new(Root) { beatmaps = songs } } };
    }
}
