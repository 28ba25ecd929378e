using Kestrine.Game.Commands;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Shop;
using Kestrine.Rules.Songs;
using Kestrine.Screens.FirstRun;
using Kestrine.Screens.Home;
using Kestrine.Screens.Promotions;

namespace Kestrine.Screens.Tests;

public sealed class FreeSongTests : MenusTest
{
    /// <summary>The free song is offered from the second day on.</summary>
    public FreeSongTests()
    {
        ClimbTo("milestone-2");
        SkipTime(TimeSpan.FromHours(25));
    }

    [Fact]
    public void The_player_can_take_a_free_song_only_once()
    {
        var other = Menus<VantorFactory>().Instantiate<FreeSongChoice>();
        Assert.NotNull(other.TryShow());
        // The first offer was never shown. It isn't repeated during the same visit, so that home can show its other popups.
        Assert.Null(other.TryShow());
        Menus<Signal<ContextEnabledEvent>>().Dispatch(default);
        Assert.NotNull(other.TryShow());

        var songs = Session<UserBeatmaps>().Songs.Count;
        Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
        Until(IsOpen<FreeSongChoicePromoScreen>);
        var present = Find<FreeSongChoicePromoScreen>();
        PressBack();
        Press(present.Object, "Take");
        Assert.True(IsOpen<FreeSongChoicePromoScreen>());
        var last = present.Object.GetAllInChildren<FtueSelectSongElement>().Last();
        last.Get<UIButton>()!.OnTapped();
        // The list scrolls until the button no longer covers the song.
        Until(() => last.Rect!.ScreenArea.Y > present.Object.Find("Panel/Take")!.Rect!.ScreenArea.Max.Y);
        Press(present.Object, "Take");
        Press(present.Object, "Take");
        Until(() =>
        {
            CloseHomePopup();
            return IsHome();
        });
        Assert.Equal(songs + 1, Session<UserBeatmaps>().Songs.Count);
        Assert.Null(Menus<VantorFactory>().Instantiate<FreeSongChoice>().TryShow());
    }

    [Fact]
    public void The_free_song_screen_fades_in_without_flicker_after_waiting_for_a_download()
    {
        var far = Session<UserFreeSongChoicePromos>().FindNextEligiblePromoToClaim()!.beatmapChoices
            .First(song => !Session<UserBeatmaps>().IsOwned(song)).Song!;
        Session<TesselAssetLoader>().ApplyAssetsPatch(new(new Quillon.Serialisation.TesselRoot())
        {
            downloadUrl = "http://127.0.0.1:9",
            assetBundles = [new() { id = "far", HashAndroid = "new", CRCAndroid = 1, SizeInBytesAndroid = 2_000_000 }],
            assets = [new() { id = far.audioAsset!.id, androidBundle = "far" }],
        });
        Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
        List<float> panel = [], song = [];
        Until(() =>
        {
            if (Find<FreeSongChoicePromoScreen>() is not { State: not ScreenState.Inactive } present || !present) return false;
            panel.Add(present.Object.Find("Panel")!.Get<CanvasGroup>()!.Alpha);
            song.Add(present.Object.GetAllInChildren<FtueSelectSongElement>().Last().Object.Find("Face")!.Get<CanvasGroup>()!.Alpha);
            return present.State == ScreenState.Active;
        });
        Assert.False(Find<FreeSongChoicePromoScreen>().Object.GetInChildren<SongSelectDataDownloadScreen>()!.DownloadComplete);
        Assert.Equal(panel.Order(), panel);
        Assert.Equal(song.Order(), song);
        Assert.Equal(1, panel[^1] * song[^1], 3);
    }

    [Fact]
    public void A_free_song_can_be_taken_without_a_choice_if_it_is_the_only_one()
    {
        var promo = Session<UserFreeSongChoicePromos>().FindNextEligiblePromoToClaim()!;
        var song = promo.beatmapChoices.First(song => !Session<UserBeatmaps>().IsOwned(song));
        promo.beatmapChoices = [song];
        Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
        Until(() => FindOpen<FreeSongChoicePromoScreen>() is { State: ScreenState.Active });
        var present = Find<FreeSongChoicePromoScreen>();
        Assert.False(present.Object.Find("Panel/Text")!.Active);
        Until(() => present.Object.Find("Panel/Take")!.Active);
        Press(present.Object, "Take");
        Assert.True(Session<UserBeatmaps>().IsOwned(song));
    }

    /// <summary>The player has followed the announcement's link, come back and closed the announcement.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void The_free_song_is_offered_after_an_announcement_even_if_the_player_opened_the_announcements_link(bool leadsToAccountService)
    {
        var announcement = Config.GameConfig.PromoInterstitialTemplates[0];
        Config.GameConfig.FeatureFlags.PromoInterstitialsEnabled = new FeatureFlagGroup { matches = [new DeviceFilter()] };
        announcement.showRequirement = null;
        announcement.interstitalActionTemplate = leadsToAccountService
            ? new HYIDInterstitialActionTemplate(announcement.Root) : new LinkInterstitialActionTemplate(announcement.Root);
        announcement.dontCloseAfterCTA = announcement.breakPopupsFlow = true;
        Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
        PromoInterstitialDialog? dialog = null;
        Until(() => dialog = FindOpen<PromoInterstitialDialog>());
        Press(dialog!.Object, "Go");
        Assert.Equal(ScreenState.Active, dialog.State);
        Press(dialog.Object, "Later");
        Until(IsOpen<FreeSongChoicePromoScreen>);
    }

    [Fact]
    public void The_free_song_screen_returns_home_if_the_free_song_was_already_claimed()
    {
        Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
        Until(IsOpen<FreeSongChoicePromoScreen>);
        var present = Find<FreeSongChoicePromoScreen>();
        present.Object.GetInChildren<FtueSelectSongElement>()!.Get<UIButton>()!.OnTapped();
        var promo = Session<UserFreeSongChoicePromos>().FindNextEligiblePromoToClaim()!;
        Session<IMorvicClient>().Execute(new ClaimFreeSongChoicePromo_MorvicAudit(promo.Root)
        {
            template = promo, beatmapChoice = promo.beatmapChoices.First(song => !Session<UserBeatmaps>().IsOwned(song)),
        });
        Press(present.Object, "Take");
        Until(() =>
        {
            CloseHomePopup();
            return IsHome();
        });
    }
}
