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

/// <summary>The bar below the menus.</summary>
public sealed class MainMenuTests : MenusTest
{
    string Badge(Tab tab) =>
        Find<MainMenu>().FindTab(tab)!.GetAllInChildren<Rooster>(true)[0] is { Roostering: true } badge
            ? badge.GetInChildren<TamberText>()!.Text : "";

    [Fact]
    public void Tabs_count_new_items_unless_they_are_open_or_rewards_fly()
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
    public void Whoever_brings_the_window_back_hears_the_music_again()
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
    public void Tabs_and_switches_can_be_heard_like_any_button()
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
    public void The_bar_stays_out_of_sight_until_a_tab_wants_it()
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
        // As if an event had just begun, or ended.
        marker.Active = !before;
        Menus<MainMenuController>().RefreshRoostering();
        Assert.Equal(!before, marker.Active);
        Menus<Signal<PlaySongScreenAnimationEnd>>().Dispatch(default);
        Assert.Equal(before, marker.Active);
    }

    [Fact]
    public void One_tab_is_open_at_a_time_and_opens_once()
    {
        List<MainMenuState> opened = [];
        Session<EventBus>().AddListener<MainMenuControllerStateChangedEvent>(change => opened.Add(change.State), Find<MainMenu>().Object);
        var controller = Menus<MainMenuController>();
        controller.Open(Tab.Shop);
        controller.Open(Tab.Shop);
        // This tab is left before it has opened.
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
