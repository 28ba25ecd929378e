using Kestrine.Game.Sound;
using Kestrine.Game.Tutorials;
using Kestrine.Model.Tutorials;
using Kestrine.Rules.Cosmetics;
using Kestrine.Rules.Tools;
using Kestrine.Screens.Customisations;
using Kestrine.Screens.Events;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Settings;
using Kestrine.Screens.Shop;
using static Kestrine.Screens.Menu.MainMenuModel;

namespace Kestrine.Screens.Tests;

/// <summary>The bar of tabs at the bottom of the menus.</summary>
public sealed class MainMenuTests : MenusTest
{
    string Badge(Tab tab) =>
        Find<MainMenu>().FindTab(tab)!.GetAllInChildren<Rooster>(true)[0] is { Roostering: true } badge
            ? badge.GetInChildren<TamberText>()!.Text : "";

    [Fact]
    public void A_tabs_badge_counts_new_items_unless_the_tab_is_open_or_rewards_are_flying()
    {
        foreach (var emoji in Config.GameConfig.Emojis.Take(2)) Session<UserRoosters>().Cmd_Add(UserEmojis.GetNewRoosterQueryFor(emoji));
        var controller = Menus<MainMenuController>();
        controller.RefreshRoostering();
        Assert.Equal("2", Badge(Tab.Customisations));
        Menus<Signal<PlaySongScreenAnimationStart>>().Dispatch(default);
        Assert.Equal("", Badge(Tab.Customisations));
        Menus<Signal<PlaySongScreenAnimationEnd>>().Dispatch(default);
        Assert.Equal("2", Badge(Tab.Customisations));
        controller.Open(Tab.Customisations);
        Until(IsOpen<CustomisationsScreen>);
        Assert.Equal("", Badge(Tab.Customisations));
    }

    [Fact]
    public void The_only_track_skin_of_a_new_player_is_not_marked_as_new()
    {
        Session<Signal<FtueTriggerEvent>>().Dispatch(new(FtueTriggerEventType.OnAfterSessionStarted));
        Menus<MainMenuController>().RefreshRoostering();
        Assert.Equal("", Badge(Tab.Customisations));
    }

    [Fact]
    public void The_music_resumes_when_the_window_is_restored()
    {
        var audio = Config.GameConfig.Audio;
        audio.PlayerTimeoutSeconds = 1;
        List<AudioTrigger?> told = [];
        Session<EventBus>().AddListener<PostAudioTrigger>(posted => told.Add(posted.AudioTrigger));
        Minimise();
        Until(() => told.Contains(audio.PlayerActivityIdle));
        Assert.DoesNotContain(audio.PlayerActivityResume, told);
        Restore();
        Frames(1);
        Assert.Contains(audio.PlayerActivityResume, told);
    }

    [Fact]
    public void Tabs_and_switches_make_a_sound_when_pressed()
    {
        List<string> heard = [];
        Session<EventBus>().AddListener<PostAudioEvent>(posted => heard.Add(posted.AudioEvent!.idLabel));
        Press(Find<MainMenu>().Object, "Style");
        Session<ScreenManager>().RequestDialog<SettingsDialog>();
        Until(IsOpen<SettingsDialog>);
        Press(Find<SettingsDialog>().Object, "Toggle");
        Assert.Equal(["UITab", "UITap"], heard);
    }

    [Fact]
    public void The_menu_bar_can_start_hidden_and_slide_in_later()
    {
        var menu = Find<MainMenu>();
        var bar = menu.Object.Find("Bar")!;
        Frames(30);
        var shown = bar.LocalPosition.Y;
        menu.Debug_CloseImmediate();
        menu.Setup(visible: false);
        menu.Enter();
        Assert.True(bar.LocalPosition.Y < shown - bar.Rect!.Height);
        menu.IsVisible = true;
        Frames(30);
        Assert.Equal(shown, bar.LocalPosition.Y, 0.1f);
    }

    [Fact]
    public void The_mark_on_the_events_tab_does_not_change_while_rewards_fly()
    {
        var marker = Find<MainMenu>().Object.GetAllInChildren<EventsTabMarker>(true)[0].Object.Find("Face/Icon/Special")!;
        var before = marker.Active;
        Menus<Signal<PlaySongScreenAnimationStart>>().Dispatch(default);
        // Gives the mark the wrong state, as if an event had just begun or ended.
        marker.Active = !before;
        Menus<MainMenuController>().RefreshRoostering();
        Assert.Equal(!before, marker.Active);
        Menus<Signal<PlaySongScreenAnimationEnd>>().Dispatch(default);
        Assert.Equal(before, marker.Active);
    }

    [Fact]
    public void Only_one_tab_is_open_at_a_time_and_repeated_requests_open_a_tab_only_once()
    {
        List<MainMenuState> opened = [];
        Session<EventBus>().AddListener<MainMenuControllerStateChangedEvent>(change => opened.Add(change.State), Find<MainMenu>().Object);
        var controller = Menus<MainMenuController>();
        controller.Open(Tab.Shop);
        controller.Open(Tab.Shop);
        // The player leaves this tab before it has opened.
        controller.Open(Tab.Customisations);
        controller.Open(Tab.Shop);
        Until(IsOpen<ShopScreen>);
        controller.Open(Tab.Shop);
        Frames(30);
        Assert.Equal([MainMenuState.Shop, MainMenuState.Customisations, MainMenuState.Shop], opened);
        Assert.Equal(ScreenState.Inactive, Find<CustomisationsScreen>().State);
        controller.Open(Tab.Main);
        Until(IsHome);
        Assert.Equal(ScreenState.Inactive, Find<ShopScreen>().State);
    }
}
