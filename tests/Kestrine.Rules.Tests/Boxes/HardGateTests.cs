/*
 * Tests the gate that keeps a player from starting songs while every slot holds a box. Earn fills
 * the slots, and then an ad or a timed pass lifts the gate. Time passes only when a test moves
 * Now, and Reload follows each such step before the gate is read again.
 */
namespace Kestrine.Rules.Tests.Boxes;

public class HardGateTests : BoxesTest
{
    public HardGateTests()
    {
        Config.Config.HardGateEnabled = true;
        // Two ads are allowed within one day.
        Config.CampaignGachaBoxesSettings.hardGateAdToPlayMaxCount = 2;
        Config.CampaignGachaBoxesSettings.hardGateAdToPlayMaxCountDuration = TimeSpan.FromDays(1);
        Config.VideoAdsProfiles = [new(Root) { id = "ads", hardGateSettings = new(Root) { enabled = true } }];
    }

    /// <summary>
    /// Looked up on each use, so no test holds on to an instance from before a Reload.
    /// </summary>
    HardGates Gates => Get<HardGates>();

    [Fact]
    public void The_player_must_watch_an_ad_before_each_song_while_all_box_slots_are_full()
    {
        Begin();
        Profile.videoAds!.ActiveVideoAdsProfile = Config.VideoAdsProfiles[0];
        // One coin short of filling the third slot.
        Earn(299);
        Assert.False(Gates.IsUserHardGated());
        Earn(1);
        Assert.True(Gates.IsUserHardGated());

        // A watched ad allows one song.
        Gates.Cmd_WatchedAdToUnblock();
        Assert.False(Gates.IsUserHardGated());
        Gates.Cmd_OnPlayerStartedSong();
        Assert.True(Gates.IsUserHardGated());
        Gates.Cmd_WatchedAdToUnblock();
        // This uses up the second and last ad of the day. The ad watched after it is ignored, so
        // the player stays gated.
        Gates.Cmd_OnPlayerStartedSong();
        Assert.False(Gates.CanWatchAdToUnblockNow());
        Gates.Cmd_WatchedAdToUnblock();
        Assert.True(Gates.IsUserHardGated());
        // Longer than the one day that the limit covers, so ads are available again.
        Now += TimeSpan.FromHours(25);
        Reload();
        Assert.True(Gates.CanWatchAdToUnblockNow());

        // Slots that are full but have no box don't keep the player from playing.
        foreach (var slot in SlotState.slots) slot.gachaBox = null;
        Assert.False(Gates.IsUserHardGated());
    }

    [Fact]
    public void A_second_hard_gate_pass_extends_the_first()
    {
        Begin();
        Earn(300);
        var transaction = Get<IRewardSystem>().CreateTransaction(RewardSource.ShopItemList);
        // Time stands still between the two passes, so the second finds the full 10 minutes left
        // and raises them to 40.
        Gates.Cmd_ConsumeHardGatePassReward(new(Root) { duration = TimeSpan.FromMinutes(10) }, transaction, null);
        Gates.Cmd_ConsumeHardGatePassReward(new(Root) { duration = TimeSpan.FromMinutes(30) }, transaction, null);
        Assert.Equal(
            (TimeSpan.FromMinutes(10), TimeSpan.FromMinutes(40)),
            Events.OfType<HardGatePassTimeAddedEvent>().Select(e => (e.oldPassTimeLeft, e.newPassTimeLeft)).Last());
        Assert.False(Gates.IsUserHardGated());

        // A song that was loading when the pass ended may still be played.
        Now += TimeSpan.FromMinutes(41.5);
        Reload();
        // The 40 minutes ended 1.5 minutes ago. The gate is closed again and the time left stops
        // at zero instead of going negative, but the allowance still covers the song.
        Assert.Equal(
            (true, false, TimeSpan.Zero),
            (Gates.IsUserHardGated(), Gates.IsUserHardGated_WithStartTimeAllowance(), Gates.HardGatePassTimeLeft));
    }
}
