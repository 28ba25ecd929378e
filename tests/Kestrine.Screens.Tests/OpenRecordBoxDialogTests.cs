/*
 * Opens the dialog for the songs of a box in a running session and taps through it as a player
 * would. The constructor names the dialog's screen in the configuration, goes home and picks three
 * songs the player doesn't own. Show merely starts the dialog's routine, so a test calls
 * WaitForButton before it looks at a song, and HandleAcceptSelected to go on. The last two tests
 * reach the dialog through won rewards instead of Show, to check what is marked as seen and how
 * long the input stays locked.
 */
using Kestrine.Game.Start;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Rewards;
using static Kestrine.Screens.Boxes.SwitchToPlaySongOptionsType;

namespace Kestrine.Screens.Tests;

/// <summary>A dialog that shows a box's songs one after the other. Only used if the configuration names it.</summary>
public sealed class OpenRecordBoxDialogTests : SessionTest
{
    readonly List<BeatmapTemplate> songs;

    /// <summary>
    /// Searched anew at each use, because some tests open one dialog after another.
    /// </summary>
    OpenRecordBoxDialog Dialog => Find<OpenRecordBoxDialog>();

    public OpenRecordBoxDialogTests()
    {
        // Set before any test opens a box, since the dialog is used only if the configuration
        // names it.
        Config.GameConfig.UIConfig.Screens.OpenRecordBoxDialog = new() { id = "screens/boxes/songs_of_box_dialog" };
        LeaveForHome();
        Until(IsHome);
        songs = [.. Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().Take(3)];
    }

    [Fact]
    public void The_dialog_shows_how_many_songs_are_left_and_closes_after_the_last_song()
    {
        List<string> told = [];
        Show(new()
        {
            Beatmaps = songs, SwitchToPlaySongOptions = DontSwitchToPlayScreen,
            OnRecordBoxWillTransitionOut = () => told.Add("leaves"), OnRecordBoxTransitionOutComplete = () => told.Add("gone"),
        });
        // The counter tells how many songs follow the shown one: 2, then 1, and for the last song
        // no counter at all. The button's text changes with the last song too.
        foreach (var (song, counter, button) in new (BeatmapTemplate, string[], string)[]
        {
            (songs[0], ["2"], "open-record-box-open-next"), (songs[1], ["1"], "open-record-box-open-next"),
            (songs[2], [], "open-record-box-continue"),
        })
        {
            var accept = WaitForButton();
            Assert.Equal(song, Dialog.CurrentBeatmap);
            Assert.Equal(Lang.Tran(button), accept.Object.GetInChildren<TamberText>()!.Text);
            Assert.Equal(
                counter,
                Dialog.Object.GetAllInChildren<TamberText>().Where(static text => text.Name == "Count").Select(static text => text.Text));
            // Holds in all three rounds, so neither callback may come before the last song has
            // been accepted.
            Assert.Empty(told);
            // The second tap of an impatient player must not skip a song.
            Dialog.HandleAcceptSelected();
            Dialog.HandleAcceptSelected();
        }
        Until(() => !Dialog.IsAnimating);
        // The last song was accepted twice as well, yet each callback came once and in this order.
        Assert.Equal(["leaves", "gone"], told);
        Until(IsHome);
    }

    [Fact]
    public void Another_difficulty_of_an_owned_song_is_announced_as_a_new_version()
    {
        // Charts with the same Song are difficulties of one song. The group needs at least two
        // charts and none that is owned, or the first one could not be announced as a new song.
        var all = Config.SongConfig.Beatmaps.Where(static chart => chart.availability == BeatmapAvailability.InCampaign)
            .GroupBy(static chart => chart.Song)
            .First(charts => charts.Count() > 1 && !charts.Any(Session<UserBeatmaps>().IsOwned)).Take(2).ToList();
        // Both songs come from one box, so the player already owns both when the first one is shown.
        foreach (var chart in all) Session<UserBeatmaps>().SubCmd_UnlockSong(chart, BeatmapRewardSource.VinylRecordBox, null, null);
        Show(new() { Beatmaps = all });
        // Ownership alone can't tell the two apart, as both charts are owned by now. The first
        // must count as the new song and the second as its new version.
        foreach (var text in (string[])["open-record-box-new-song", "open-record-box-new-version"])
        {
            WaitForButton();
            // Single also fails if both labels are found at once.
            Assert.Equal(Lang.Tran(text), Assert.Single(Dialog.Object.Find("Song/New")!.GetAllInChildren<TamberText>()).Text);
            Dialog.HandleAcceptSelected();
        }
    }

    [Fact]
    public void A_song_from_a_wishlist_box_is_marked_as_a_wish()
    {
        List<LikedBeatmapsUpdatedEvent> updates = [];
        Session<Signal<LikedBeatmapsUpdatedEvent>>().Add(updates.Add);
        Show(new()
        {
            GachaBox = new(Config.GameConfig.Root)
            {
                box = Config.GameConfig.GachaBoxTemplates.First(static box => box.idLabel == "wishlist"),
            },
            Beatmaps = songs[..1],
        });
        WaitForButton();
        Assert.True(Dialog.Object.Find("Song/Wish")!.Active);
        // The signal must not come while the song is still on show. After the tap and the
        // animation exactly one event is expected.
        Assert.Empty(updates);
        Dialog.HandleAcceptSelected();
        Until(() => !Dialog.IsAnimating);
        Assert.Equal([new(-1, -1)], updates);
    }

    /// <summary>
    /// The two flags are the expected results for an empty box and for a box with one song. With
    /// SwitchToPlaySongScreenIfSongsRewarded, for example, the empty box leaves the player in the
    /// shop and the song leads to the play screen.
    /// </summary>
    [Theory]
    [InlineData(SwitchToPlaySongScreen, true, true)]
    [InlineData(SwitchToPlaySongScreenIfSongsRewarded, false, true)]
    [InlineData(DontSwitchToPlayScreen, false, false)]
    public void The_dialog_leads_home_only_if_its_options_say_so(SwitchToPlaySongOptionsType options, bool withoutSongs, bool withSongs)
    {
        foreach (var (beatmaps, leadsHome) in new (List<BeatmapTemplate>, bool)[] { ([], withoutSongs), (songs[..1], withSongs) })
        {
            // Each round starts in the shop, because the round before may have ended on the play
            // screen, and the check at the end would then pass without the dialog's doing.
            Routine.Start(Menus<MainMenuController>().StartFlow(MainMenuModel.Tab.Shop));
            // Waits for the unlocked input too, so that the move to the shop is over before the
            // dialog opens.
            Until(() => !Menus<PlaySongScreenController>().Active && !Session<InteractionLocker>().Locked);
            Show(new() { Beatmaps = beatmaps, SwitchToPlaySongOptions = options });
            WaitForButton();
            Dialog.HandleAcceptSelected();
            Until(() => !Dialog.IsAnimating);
            Assert.Equal(leadsHome, Menus<PlaySongScreenController>().Active);
        }
    }

    [Fact]
    public void A_won_box_opens_in_the_record_box_dialog_and_counts_as_seen_afterwards()
    {
        var rewards = Session<IRewardSystem>();
        var song = Config.GameConfig.GachaBoxTemplates.First(static box => box.idLabel == "song");
        var won = rewards.AddRewardsFromTemplate(
            [new GachaBoxRewardTemplate(Config.GameConfig.Root) { GachaBox = song }],
            rewards.CreateTransaction(RewardSource.ClaimableReward), null)!;
        // The transaction is completed before the popups are asked for, as they are to show a
        // reward that has been won but not yet seen.
        won.Complete();
        Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
        WaitForButton();
        // An open dialog isn't enough: the box counts as seen only later, and once the player is
        // home no unseen step may be left.
        Assert.False(won.FindStepOfType<GachaBoxTransactionStep>(YesNoAny.Any)!.Seen);
        Dialog.HandleAcceptSelected();
        Until(IsHome);
        Assert.Equal(0, won.UnseenStepCount);
    }

    [Fact]
    public void Input_stays_locked_until_the_coins_of_an_opened_box_have_landed()
    {
        var (rewards, root) = (Session<IRewardSystem>(), Config.GameConfig.Root);
        var song = Config.GameConfig.GachaBoxTemplates.First(static box => box.idLabel == "song");
        // The box comes together with 40 coins, so that there is something to fly once the dialog
        // has closed.
        var won = rewards.AddRewardsFromTemplate(
            [new GachaBoxRewardTemplate(root) { GachaBox = song }, new CurrencyRewardTemplate(root)
            {
                Currency = Config.GameConfig.CommonCurrencies.SoftCurrency, Amount = 40,
            }],
            rewards.CreateTransaction(RewardSource.ClaimableReward), null)!;
        won.Complete();
        var (isOver, hasFlown) = (false, false);
        Menus<CampaignGachaBoxOpener>().ShowForUnseenTransaction(won, default, () => isOver = true);
        WaitForButton();
        Dialog.HandleAcceptSelected();
        // The check runs at each poll, not just at the end: while coins fly, the flow must not be
        // over and the input must be locked.
        Until(() =>
        {
            var isFlying = Menus<FlyingCurrencies>().AnimatingCurrencies;
            hasFlown |= isFlying;
            Assert.False(isFlying && (isOver || !Session<InteractionLocker>().Locked));
            return isOver;
        });
        // Without this the test would also pass if no coins had flown, since the check in the loop
        // would have had nothing to judge.
        Assert.True(hasFlown);
        Until(IsHome);
    }

    /// <summary>
    /// Returns as soon as the routine has started, so callers have to wait for the dialog
    /// themselves.
    /// </summary>
    void Show(OpenRecordBoxDialog.OpenRecordBoxSetup setup) => Routine.Start(Menus<GachaBoxOpener>().ShowOpenFor(setup));

    UIButtonText WaitForButton()
    {
        UIButtonText? button = null;
        // The dialog is searched only once it is open. The condition also stores the button it
        // finds, so it can't become true while the button is null.
        Until(() => IsOpen<OpenRecordBoxDialog>()
            && (button = Dialog.Object.GetAllInChildren<UIButtonText>().FirstOrDefault(static one => one.Name == "Accept")) != null);
        return button!;
    }
}
