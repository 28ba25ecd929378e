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
    /// <summary>The present comes on the second day.</summary>
    public FreeSongTests()
    {
        ClimbTo("milestone-2");
        SkipTime(TimeSpan.FromHours(25));
    }

    [Fact]
    public void A_song_of_the_players_choice_is_given_once()
    {
        var other = Menus<VantorFactory>().Instantiate<FreeSongChoice>();
        Assert.NotNull(other.TryShow());
        // The first offer was never shown. It isn't repeated in the same visit, so that home can go on.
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
            GoOn();
            return IsHome();
        });
        Assert.Equal(songs + 1, Session<UserBeatmaps>().Songs.Count);
        Assert.Null(Menus<VantorFactory>().Instantiate<FreeSongChoice>().TryShow());
    }

    [Fact]
    public void The_screen_fades_in_without_flicker_after_waiting_for_a_download()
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
    public void One_song_alone_needs_no_choice()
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
    public void An_announcement_that_stays_open_does_not_hold_up_the_free_song(bool leadsToAccountService)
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
    public void A_promotion_that_is_gone_when_the_player_has_chosen_leads_home()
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
            GoOn();
            return IsHome();
        });
    }
}
