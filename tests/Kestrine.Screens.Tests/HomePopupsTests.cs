using System.Collections;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Rules.Player;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Tests;

public sealed class HomePopupsTests : IDisposable
{
    /// <summary>A popup that asks to be shown a given number of times, for one frame each. Its routine may fail.</summary>
    sealed class Waiting(HomePopupOrder order, List<HomePopupOrder> shown, int times, bool fails = false) : IHomePopup
    {
        public HomePopupOrder Order => order;

        public IEnumerator? TryShow() => times-- > 0 ? Show() : null;

        IEnumerator Show()
        {
            shown.Add(order);
            yield return null;
            if (fails) throw new InvalidOperationException("broken");
        }
    }

    readonly List<HomePopupOrder> shown = [];
    readonly GameConfig config = new();
    readonly MainMenuModel menu = new() { ActiveTab = MainMenuModel.Tab.Main };
    readonly Stage stage;

    public HomePopupsTests() => stage = new(container =>
    {
        config.AddMissing();
        container.Bind<GameConfig>().FromInstance(config);
        container.Bind<UserFtueFlags>().FromInstance(new UserFtueFlags(new(), config));
        container.Bind<KestrinePooling>();
        container.Bind<FlyingCurrencies>();
        container.Bind<AppStateMonitor>();
        container.Bind<Signal<FtueTriggerEvent>>();
        container.BindCollection<IHomePopup>().FromInstance(new Waiting(HomePopupOrder.ShopAlert, shown, 1));
        container.BindCollection<IHomePopup>().FromInstance(new Waiting(HomePopupOrder.VenueUnlocked, shown, 1, fails: true));
        container.BindCollection<IHomePopup>().FromInstance(new Waiting(HomePopupOrder.Rewards, shown, 2));
        container.BindCollection<IHomePopup>().FromInstance(new Waiting(HomePopupOrder.News, shown, 1));
        container.Bind<MainMenuModel>().FromInstance(menu);
        container.Bind<HomePopups>();
    });

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Popups_are_shown_in_their_order_even_if_one_fails()
    {
        var (popups, finished, homes) = (stage.Get<HomePopups>(), 0, 0);
        popups.Finished += () => finished++;
        stage.Get<Signal<FtueTriggerEvent>>().Add(trigger => homes += trigger.EventType == FtueTriggerEventType.OnMainMenuActive ? 1 : 0);
        popups.ShowIfNotAlready();
        popups.ShowIfNotAlready();
        Assert.True(popups.IsShowing);
        // The first popup leads to another tab. The other popups wait until the player returns.
        menu.ActiveTab = MainMenuModel.Tab.Shop;
        stage.Frames(10);
        Assert.Equal([HomePopupOrder.Rewards], shown);
        menu.ActiveTab = MainMenuModel.Tab.Main;
        popups.ShowIfNotAlready(new Waiting(HomePopupOrder.VenueUnlocked, [], 1, fails: true).TryShow());
        stage.Frames(30);
        Assert.Equal([HomePopupOrder.Rewards, HomePopupOrder.Rewards, HomePopupOrder.VenueUnlocked, HomePopupOrder.News,
            HomePopupOrder.ShopAlert], shown);
        Assert.Equal((false, 2, 1), (popups.IsShowing, finished, homes));
    }

    /// <summary>A tutorial would cover the screen to which the player is being led.</summary>
    [Fact]
    public void No_tutorial_begins_if_home_is_only_open_for_a_moment()
    {
        var (popups, lessons) = (stage.Get<HomePopups>(), 0);
        stage.Get<Signal<FtueTriggerEvent>>().Add(_ => lessons++);
        popups.TriggersNothing = true;
        popups.ShowIfNotAlready();
        stage.Frames(30);
        Assert.Equal((false, 5, 0), (popups.IsShowing, shown.Count, lessons));
    }

    [Fact]
    public void Postponed_popups_are_shown_on_the_next_visit()
    {
        var popups = stage.Get<HomePopups>();
        popups.ShowIfNotAlready();
        popups.PostponeRest();
        stage.Frames(30);
        Assert.Equal((false, HomePopupOrder.Rewards), (popups.IsShowing, Assert.Single(shown)));
        popups.ShowIfNotAlready();
        stage.Frames(30);
        Assert.Equal(5, shown.Count);
    }

    [Fact]
    public void A_due_tutorial_postpones_low_priority_popups_until_the_next_visit_to_home()
    {
        FtueFlag lessonFirst = new() { id = 1, idLabel = "lesson-first", PerSessionClientOnly = true };
        config.FtueConfig.songScreenPrioritizeFtueBubbleFlag = lessonFirst;
        stage.Get<UserFtueFlags>().SetLocalClientFlag(lessonFirst, true);
        stage.Get<HomePopups>().ShowIfNotAlready();
        stage.Frames(30);
        Assert.Equal(4, shown.Count);
        Assert.DoesNotContain(HomePopupOrder.News, shown);
        stage.Get<HomePopups>().ShowIfNotAlready();
        stage.Frames(30);
        Assert.Equal(HomePopupOrder.News, shown[^1]);
    }

    [Fact]
    public void A_popup_requested_while_another_is_shown_comes_next()
    {
        List<string> handed = [];
        IEnumerator Show(string name)
        {
            handed.Add(name);
            yield return null;
            yield return null;
        }
        var popups = stage.Get<HomePopups>();
        popups.ShowIfNotAlready(Show("first"));
        popups.ShowIfNotAlready(Show("second"));
        popups.ShowIfNotAlready();
        Assert.Equal(["first"], handed);
        stage.Frames(30);
        Assert.Equal(["first", "second"], handed);
    }
}
