using Gallery;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Boxes;
using Vantor.Platforms;
using static Kestrine.Screens.Boxes.SwitchToPlaySongOptionsType;

namespace Kestrine.Screens.Tests;

/// <summary>A box whose songs come one after the other.</summary>
public sealed class OpenRecordBoxDialogTests : IDisposable
{
    readonly PlayerInterface player;
    readonly OpenRecordBoxDialog dialog;
    readonly List<BeatmapTemplate> songs;

    public OpenRecordBoxDialogTests()
    {
        Engine.Start(new HeadlessPlatform(1080, 1920));
        Time.Step = 1 / 60.0;
        player = new();
        songs = [.. player.Get<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().Take(3)];
        dialog = player.AddDialog<OpenRecordBoxDialog>("screens/boxes/open_record_box_dialog");
    }

    public void Dispose() => Engine.Shutdown();

    [Fact]
    public void Says_how_many_songs_are_left_and_goes_with_the_last()
    {
        List<string> told = [];
        dialog.Setup(new()
        {
            Beatmaps = songs,
            OnRecordBoxWillTransitionOut = () => told.Add("leaves"), OnRecordBoxTransitionOutComplete = () => told.Add("gone"),
        });
        dialog.Enter();
        foreach (var (song, counter, button) in new (BeatmapTemplate, string[], string)[]
        {
            (songs[0], ["2"], "open-record-box-open-next"), (songs[1], ["1"], "open-record-box-open-next"),
            (songs[2], [], "open-record-box-continue"),
        })
        {
            var accept = WaitForButton();
            Assert.Equal(song, dialog.CurrentBeatmap);
            Assert.Equal(Lang.Tran(button), accept.GetInChildren<TamberText>()!.Text);
            Assert.Equal(
                counter, dialog.GetAllInChildren<TamberText>().Where(static text => text.Name == "Count").Select(static text => text.Text));
            Assert.Empty(told);
            dialog.HandleAcceptSelected();
            dialog.HandleAcceptSelected();
        }
        Eventually.Await(() => dialog.State == ScreenState.Inactive, Engine.Frame);
        Assert.Equal(["leaves", "gone"], told);
        Assert.False(dialog.IsAnimating);
    }

    [Fact]
    public void A_box_of_wishes_says_so_and_takes_them_off_the_list()
    {
        List<LikedBeatmapsUpdatedEvent> updates = [];
        player.Get<Signal<LikedBeatmapsUpdatedEvent>>().Add(updates.Add, dialog);
        dialog.Setup(new()
        {
            GachaBox = new(player.Root) { box = Config.GameConfig.GachaBoxTemplates.First(static box => box.idLabel == "wishlist") },
            Beatmaps = songs[..1],
        });
        dialog.Enter();
        WaitForButton();
        Assert.True(dialog.Object.Find("Song/Wish")!.Active);
        Assert.Empty(updates);
        dialog.HandleAcceptSelected();
        Eventually.Await(() => dialog.State == ScreenState.Inactive, Engine.Frame);
        Assert.Equal([new(-1, -1)], updates);
    }

    [Theory]
    [InlineData(SwitchToPlaySongScreen, true, true)]
    [InlineData(SwitchToPlaySongScreenIfSongsRewarded, false, true)]
    [InlineData(DontSwitchToPlayScreen, false, false)]
    public void Leads_home_as_it_was_asked_to(SwitchToPlaySongOptionsType options, bool withoutSongs, bool withSongs)
    {
        OpenRecordBoxDialog.OpenRecordBoxSetup setup = new() { SwitchToPlaySongOptions = options };
        Assert.Equal(withoutSongs, (setup with { Beatmaps = [] }).ShouldSwitchToPlaySongScreen);
        Assert.Equal(withSongs, (setup with { Beatmaps = songs }).ShouldSwitchToPlaySongScreen);
    }

    UIButtonText WaitForButton()
    {
        UIButtonText? button = null;
        Eventually.Await(() => dialog.State == ScreenState.Active
            && (button = dialog.GetAllInChildren<UIButtonText>().FirstOrDefault(static one => one.Name == "Accept")) != null, Engine.Frame);
        return button!;
    }
}
