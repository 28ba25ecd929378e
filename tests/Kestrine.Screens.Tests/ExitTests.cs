using Kestrine.Game.Start;
using Kestrine.Screens.Events;
using Kestrine.Screens.Home;
using Kestrine.Screens.Popups;
using Kestrine.Screens.PrizeWheel;
using Kestrine.Screens.Season;
using Kestrine.Screens.Shop;
using Kestrine.Screens.Showdown;
using Kestrine.Screens.Totaliser;

namespace Kestrine.Screens.Tests;

/// <summary>However players leave a screen, they return to a home that responds.</summary>
public sealed class ExitTests : EveryScreen
{
    [Fact]
    public void Every_screen_can_be_closed_with_the_back_key_or_a_tap_even_after_premature_presses()
    {
        // Each screen must either be closed below, or be listed as one that can't be opened from home.
        Assert.Equal(Screens.ToHashSet(), [.. Ways.Keys, .. Elsewhere]);
        ComeHomeFrom(Ways.Keys, GoBack, TapExits, LeaveInHurry);
    }

    void GoBack(Type screen)
    {
        Open(screen);
        PressBack();
    }

    /// <summary>
    /// Taps each button that closes the screen, one per visit. If several were tapped in one visit, a broken one would go unnoticed.
    /// </summary>
    void TapExits(Type screen)
    {
        Open(screen);
        var count = FindExits(screen).Length;
        if (count == 0) TapUntilGone(screen);
        for (var i = 0; i < count; i++)
        {
            if (i > 0)
            {
                ComeHome();
                Open(screen);
            }
            if (FindExits(screen).ElementAtOrDefault(i) is not { } exit) break;
            var (name, place) = (exit.Name, exit.Rect.ScreenArea);
            Finger.TapNow(exit);
            Assert.True(Eventually.Comes(() => !IsActive(screen), Engine.Frame), $"{screen.Name} stays when {name} is pressed at {place}. "
                + $"A finger touches {Finger.FindHit(place.Center)} there now. Open are {DescribeOpen()}.");
        }
    }

    UIButton[] FindExits(Type screen) =>
        [.. OpenScreens.Where(open => open.GetType() == screen).SelectMany(static open => open.Exits).Where(Finger.IsInReach)];

    bool IsActive(Type screen) => OpenScreens.Any(open => open.GetType() == screen && open.State == ScreenState.Active);

    /// <summary>Taps until the screen has closed, for screens that close with a choice or by opening another tab.</summary>
    void TapUntilGone(Type screen)
    {
        Assert.True(Eventually.Comes(() =>
        {
            if (Finger.FindExit() is { } exit) Finger.TapNow(exit);
            return !IsOpen(screen);
        }, Engine.Frame), $"{screen.Name} has no way out for a finger.");
    }

    /// <summary>Presses the back key and taps while the screen opens and closes. Neither may have an effect.</summary>
    void LeaveInHurry(Type screen)
    {
        Ways[screen]();
        Hurry();
        Assert.True(screen == typeof(PopupScreen) || !IsOpen(typeof(PopupScreen)), $"The key was for home while {screen.Name} came.");
        if (Finger.FindExit() is { } exit) Finger.TapNow(exit);
        Hurry();
    }

    void Hurry()
    {
        var isDown = false;
        Eventually.Comes(() => !isDown && !Session<InteractionLocker>().Locked, () =>
        {
            isDown = !isDown;
            Input.Inject(Key.Escape, isDown);
            Input.Inject(1, isDown ? TouchPhase.Began : TouchPhase.Ended, new(540, 960));
            Engine.Frame();
        });
    }

    /// <summary>A week later, other events and offers are running.</summary>
    [Theory]
    [InlineData(typeof(EventsScreen)), InlineData(typeof(ShopScreen)), InlineData(typeof(SeasonDialog))]
    [InlineData(typeof(TotaliserEvent_MainDialog)), InlineData(typeof(SongLeaderboardEvent_InfoDialog))]
    [InlineData(typeof(SongLeaderboardEvent_RewardsDialog))]
    public void Screens_can_be_closed_even_if_their_event_or_offer_ends_while_they_are_open(Type feature) =>
        ComeHomeFrom(Ways.Keys.Where(screen => screen.Namespace == feature.Namespace), screen =>
        {
            Open(screen);
            SkipTime(TimeSpan.FromDays(7));
            Frames(30);
            ComeHome();
            ShowAndCloseWaitingPopups();
        });

    void ComeHomeFrom(IEnumerable<Type> screens, params Action<Type>[] visits)
    {
        foreach (var screen in screens)
            foreach (var visit in visits)
            {
                visit(screen);
                ComeHome();
                Assert.True(Finger.IsInReach(Play), $"After {screen.Name}, nobody can play.");
                Assert.True(loggedErrors.Count == 0, $"{screen.Name}: {string.Join('\n', loggedErrors)}");
            }
        Finger.TapNow(Play);
        Until(() => DiSceneContext.Current is { } play && play && play != Session<ContextHolder>().FrontendContext);
    }

    UIButton Play => Find<PlaySongScreen>().GetAllInChildren<UIButton>().First(static button => button.Name == "Play");
}
