using Kestrine.Game.Commands;
using Kestrine.Game.Sound;
using Kestrine.Rules.Cosmetics;
using Kestrine.Rules.Seasons;
using Kestrine.Rules.Tools;
using Kestrine.Screens.Customisations;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Shell;
using Kestrine.Screens.Tutorials;
using static Kestrine.Screens.Customisations.CustomisationsScreen;

namespace Kestrine.Screens.Tests;

/// <summary>The screen where the player chooses a picture, a banner, a track's look and emotes.</summary>
public sealed class CustomisationsTests : MenusTest
{
    CustomisationsScreen Open()
    {
        Menus<ICoroutineRunner>().StartCoroutine(Menus<MainMenuController>().StartFlow(MainMenuModel.Tab.Customisations));
        Until(IsOpen<CustomisationsScreen>);
        return Find<CustomisationsScreen>();
    }

    void GoHome()
    {
        Find<CustomisationsScreen>().OnBackButton();
        Until(IsHome);
    }

    [Fact]
    public void Every_track_has_a_name_in_the_players_language() =>
        Assert.All(Config.LiveOpsTrackSkinConfig.LiveOpsTrackSkins, static skin => Assert.True(Lang.HasTran(skin.name), skin.name));

    [Fact]
    public void A_tap_selects_an_owned_profile_picture_but_not_a_locked_one()
    {
        var icons = Session<ProfileIconsSystem>();
        var (worn, other) =
            (icons.CurrentIcon!, Session<UserProfileIcons>().UnlockedProfileIconTemplates.First(icon => icon != icons.CurrentIcon));
        var screen = Open();
        screen.GotoTab(CustomisationsScreenTab.Avatars);
        Tap(screen, "panda");
        Assert.Equal(worn, icons.CurrentIcon);
        Tap(screen, other.idLabel);
        // A second tap doesn't take the picture off.
        Tap(screen, other.idLabel);
        Assert.Equal(other, icons.CurrentIcon);
        Assert.Single(screen.GetAllInChildren<CosmeticElement>(), static element => element.Get<UIToggle>()!.IsOn);
    }

    void Tap(CustomisationsScreen screen, string icon)
    {
        Until(() => !Session<InteractionLocker>().Locked);
        var place = screen.GetAllInChildren<CosmeticElement>().First(element => element.Label == icon);
        place.Get<UIToggle>()!.OnTapped();
        Engine.Frame();
    }

    [Fact]
    public void New_cosmetics_stay_marked_until_the_player_has_left_their_page()
    {
        var (roosters, emojis) = (Session<UserRoosters>(), UserEmojis.GetAnyNewRoosterWildcardQuery());
        roosters.Cmd_Add(UserEmojis.GetNewRoosterQueryFor(Config.GameConfig.Emojis[0]));
        // Until the player has seen the page with the track skins, the screen opens on that page.
        Assert.True(Open().GetInChildren<ProfileScreenTrackSkinsUI>());
        GoHome();
        Assert.True(roosters.Contains(emojis));
        Open().GotoTab(CustomisationsScreenTab.Emotes);
        Assert.True(roosters.Contains(emojis));
        GoHome();
        Assert.True(Open().GetInChildren<ProfileScreenEmotesElements>());
        Assert.False(roosters.Contains(emojis));
    }

    [Fact]
    public void New_cosmetics_lose_their_mark_if_the_game_is_closed_while_their_page_is_open()
    {
        var (emoji, card) = (UserEmojis.GetNewRoosterQueryFor(Config.GameConfig.Emojis[0]),
            UserCallingCards.GetNewRoosterQueryFor(Session<LiveOpsCallingCardsConfig>().CallingCards[0]));
        var before = Session<UserRoosters>();
        before.Cmd_Add(emoji);
        before.Cmd_Add(card);
        Open().GotoTab(CustomisationsScreenTab.Emotes);
        Engine.Quit();
        Engine.Frame();
        Engine.Restart();
        GameStart.Begin();
        Assert.NotSame(before, Session<UserRoosters>());
        Assert.Equal((false, true), (Session<UserRoosters>().Contains(emoji), Session<UserRoosters>().Contains(card)));
    }

    [Fact]
    public void A_selected_banner_is_no_longer_marked_as_new()
    {
        var (roosters, cards) = (Session<UserRoosters>(), Session<UserCallingCards>());
        var card = Session<LiveOpsCallingCardsConfig>().CallingCards.First(card => !cards.IsCallingCardUnlocked(card));
        cards.Cmd_AddUnlockedCallingCard(card);
        roosters.Cmd_Add(UserCallingCards.GetNewRoosterQueryFor(card));
        var screen = Open();
        screen.GotoTab(CustomisationsScreenTab.Banners);
        Tap(screen, card.idLabel);
        Assert.False(roosters.Contains(UserCallingCards.GetNewRoosterQueryFor(card)));
    }

    [Fact]
    public void Only_the_banner_that_was_just_won_is_highlighted()
    {
        var cards = Session<UserCallingCards>();
        var (worn, won) = (Session<LiveOpsCallingCardsConfig>().CallingCards[0], Session<LiveOpsCallingCardsConfig>().CallingCards[1]);
        foreach (var card in new[] { worn, won })
            if (!cards.IsCallingCardUnlocked(card)) cards.Cmd_AddUnlockedCallingCard(card);
        Session<IMorvicClient>().Execute(new SetCallingCard_MorvicAudit(worn.Root) { callingCard = worn });
        Menus<ScreenManager>().RequestDialog<CallingCardUnlockedDialog>(dialog => dialog.Setup(won));
        Until(IsOpen<CallingCardUnlockedDialog>);
        var marked = Assert.Single(
            Find<CallingCardUnlockedDialog>().GetAllInChildren<CosmeticElement>(), static element => element.Get<UIToggle>()!.IsOn);
        Assert.Equal(won.idLabel, marked.Label);
    }

    [Fact]
    public void The_dialog_for_a_won_emote_does_not_flash_before_it_fades_in()
    {
        Menus<ScreenManager>().RequestDialog<EmoteUnlockedDialog>(static dialog => dialog.Setup(Config.GameConfig.Emojis[0]));
        AssertFadesIn<EmoteUnlockedDialog>();
    }

    [Fact]
    public void An_emote_that_was_just_won_can_be_tried_at_once()
    {
        var won = Config.GameConfig.Emojis[0];
        Menus<ScreenManager>().RequestDialog<EmoteUnlockedDialog>(dialog => dialog.Setup(won));
        Until(() => IsOpen<EmoteUnlockedDialog>() && !Session<InteractionLocker>().Locked);
        var place = Find<EmoteUnlockedDialog>().GetInChildren<ProfileScreenEmotesElements>()!.GetElement(won)!.Get<UIToggle>()!;
        place.OnTapped();
        Engine.Frame();
        Assert.True(place.IsOn);
        Assert.False(place.Locked);
    }

    /// <summary>
    /// Pages are only rebuilt when something has changed. The end of a season counts as a change, even if the player has done nothing.
    /// </summary>
    [Fact]
    public void The_list_of_banners_to_win_changes_with_the_season()
    {
        var settings = Session<SeasonSettingsTemplate>();
        var requirement = settings.requirement;
        try
        {
            settings.requirement = null;
            var seasons = Session<UserSeasons>();
            var screen = Open();
            IEnumerable<string> ShownIn(LiveOpsSeasonTemplate season)
            {
                seasons.Data.season = season;
                screen.GotoTab(CustomisationsScreenTab.Avatars);
                screen.GotoTab(CustomisationsScreenTab.Banners);
                return screen.GetAllInChildren<CosmeticElement>().Select(element => element.Label);
            }
            var offers = seasons.Seasons.DistinctBy(season => string.Join(' ', Banners(season))).Take(2).ToList();
            foreach (var season in offers) Assert.Empty(Banners(season).Except(ShownIn(season)));
        }
        // Other tests share the configuration.
        finally { settings.requirement = requirement; }

        static IEnumerable<string> Banners(LiveOpsSeasonTemplate season) =>
            season.levels.SelectMany(level => level.GetAllRewards()).OfType<CallingCardRewardTemplate>()
                .Select(reward => reward.callingCard!.idLabel).Order();
    }

    [Fact]
    public void A_tap_on_a_locked_cosmetic_shows_where_players_can_get_it()
    {
        var screen = Open();
        screen.GotoTab(CustomisationsScreenTab.Avatars);
        List<string> heard = [];
        Session<EventBus>().AddListener<PostAudioEvent>(posted => heard.Add(posted.AudioEvent!.idLabel));
        Tap(screen, "mouse");
        Assert.Equal(["UIRefuse"], heard);
        Until(() => FindOpen<TutorialPopupBubbleUi>());
        AssertSays(FindOpen<TutorialPopupBubbleUi>()!);

        screen.GotoTab(CustomisationsScreenTab.Skins);
        screen.GetAllInChildren<TrackSkinElement>().First(static element => element.TrackSkinTemplate?.idLabel == "stardust")
            .Get<UIButton>()!.OnTapped();
        Until(IsOpen<TrackSkinPreviewDialog>);
        AssertSays(Find<TrackSkinPreviewDialog>());

        static void AssertSays(Component shown) => Assert.Contains(
            shown.Object.GetAllInChildren<TamberText>(),
            static label => label.Object.ActiveInHierarchy && label.Text == Lang.Tran("cosmetic-locked"));
    }

    [Fact]
    public void A_track_skin_can_be_previewed_before_it_is_selected()
    {
        var skins = Session<UserTrackSkins>();
        var skin = Session<LiveOpsTrackSkinConfig>().LiveOpsTrackSkins.First(skin => skin.idLabel == "neon");
        (skin.topCircleTexture, skin.topBgImage) = (new() { id = "cosmetics/icons/owl" }, new() { id = "journey/theatre" });
        skin.topBgAlignsToCircle = true;
        skins.Cmd_AddUnlockedTrackSkin(skin);
        var screen = Open();
        screen.GotoTab(CustomisationsScreenTab.Skins);
        screen.GetAllInChildren<TrackSkinElement>().First(element => element.TrackSkinTemplate == skin).Get<UIButton>()!.OnTapped();
        Until(IsOpen<TrackSkinPreviewDialog>);
        var preview = Find<TrackSkinPreviewDialog>().GetInChildren<TrackSkinPreviewUI>()!.Object;
        var (sky, circle) = (preview.Find("TopImage")!, preview.Find("Circle")!);
        Until(() => sky.Get<RawImage>()!.Texture && circle.Get<RawImage>()!.Texture);
        Assert.Equal(0, Vector2.Distance(circle.Rect!.ScreenArea.Center, sky.Rect!.ScreenArea.Center), 0.01f);
        Assert.Equal(Color.FromRgba((uint)skin.vfxColor), preview.Find("Light")!.Get<Image>()!.Color);

        // The other skin has the same picture at the top, but it isn't aligned with the circle.
        var other = Session<LiveOpsTrackSkinConfig>().LiveOpsTrackSkins.First(known => known != skin);
        (other.topBgImage, other.topBgAlignsToCircle) = (skin.topBgImage, false);
        Find<TrackSkinPreviewDialog>().Setup(TrackSkinPreviewDialog.PreviewSource.customisationsScreen, null, other);
        Frames(2);
        Assert.Equal(preview.Rect!.ScreenArea.Max.Y, sky.Rect.ScreenArea.Max.Y, 0.01f);
        preview.Get<TrackSkinPreviewUI>()!.AddItemLoading();
        Until(() => preview.Find("Spinner")!.Active);
        preview.Get<TrackSkinPreviewUI>()!.DoneItemLoading();
        Until(() => !preview.Find("Spinner")!.Active);
        Find<TrackSkinPreviewDialog>().Setup(TrackSkinPreviewDialog.PreviewSource.customisationsScreen, null, skin);

        Press(Find<TrackSkinPreviewDialog>().Object, "Equip");
        Until(IsOpen<CustomisationsScreen>);
        Assert.Equal(skin, skins.GetSelectedTrackSkinForGenre(null));
        // The preview's track only exists while the preview is open.
        Assert.Empty(SceneObject.FindAll<TrackSkinPreviewTrack>());
    }
}
