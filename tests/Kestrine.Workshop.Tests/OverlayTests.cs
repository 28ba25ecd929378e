using System.Numerics;
using Kestrine.Game.Attribution;
using Kestrine.Game.Commands;
using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Rules.Execution;
using Kestrine.Rules.Player;
using Kestrine.Rules.Rewards;
using Kestrine.Workshop.Overlay;
using Vantor;

namespace Kestrine.Workshop.Tests;

public sealed class OverlayTests : ToolsTest
{
    public OverlayTests() => Until(() => Overlay is { State: ScreenState.Active });

    QAOverlayDialog Overlay => Session<GameCanvas>().DebugLayer.Object.GetInChildren<QAOverlayDialog>()!;
    SceneObject Panels => Overlay.Object.Find("Panels")!;

    [Fact]
    public void The_round_button_opens_panels_with_a_cheat_for_coins()
    {
        Assert.False(Panels.Active);
        Touch(Overlay.Widget.Rect);
        Assert.True(Panels.Active);

        var coins = Config.GameConfig.Currencies.First(static currency => !currency.deprecated);
        var before = Session<UserCurrencies>().GetActualValue(coins);
        Touch(ButtonCalled("+1000"));
        Assert.Equal(before + 1000, Session<UserCurrencies>().GetActualValue(coins));
        Until(() => ShownOnBar(coins) == $"{before + 1000:N0}");
    }

    [Fact]
    public void The_round_button_follows_the_finger_but_never_leaves_the_screen()
    {
        var start = Overlay.Widget.Rect.ScreenArea.Center;
        Drag(start + new Vector2(10, 5), start + new Vector2(300, 100), start + new Vector2(310, 90));
        Assert.Equal(start + new Vector2(310, 90), Overlay.Widget.Rect.ScreenArea.Center);
        Drag(new Vector2(-500, 900));
        Assert.Equal(0, Overlay.Widget.Rect.ScreenArea.X, 1);

        void Drag(params Vector2[] way)
        {
            Input.Inject(1, TouchPhase.Began, Overlay.Widget.Rect.ScreenArea.Center);
            foreach (var place in way)
            {
                Engine.Frame();
                Input.Inject(1, TouchPhase.Moved, place);
            }
            Engine.Frame();
            Input.Inject(1, TouchPhase.Ended, way[^1]);
            Frames(2);
        }
    }

    [Fact]
    public void A_refused_cheat_shows_the_reason()
    {
        MorvicEnvironment.IsDebug = false;
        try
        {
            Overlay.Widget.HideVisuals(false);
            Frames(2);
            Touch(ButtonCalled("+1000"));
            Assert.Contains("Cheating not allowed. (1509)", Overlay.Object.Find("Panels/Report")!.Get<TamberText>()!.Text);
        }
        finally { MorvicEnvironment.IsDebug = true; }
    }

    [Fact]
    public void An_install_from_an_ad_campaign_can_be_simulated()
    {
        Session<Cheats.AppAttributionDebug>().SendAttribution(
            AppAttribututionEventSource.ConversionData, """the "big" one""", creative: null, adset: "b");
        var known = Session<UserAttributionProfile>();
        Assert.Equal(("""the "big" one""", "", "b"), (known.Campaign, known.Creative, known.AdSet));
    }

    public static TheoryData<string> Tabs => ["Coins", "Boxes", "Songs", "Looks", "Events", "Play", "Ads", "Game"];

    /// <summary>No button causes an error, which would restart the game. Each shows an answer, or changes what is on the screen.</summary>
    [Theory]
    [MemberData(nameof(Tabs))]
    public void Every_button_can_be_pressed(string tab) => PressAll(tab);

    /// <summary>During a song, the overlay stays open, but the home screen doesn't exist.</summary>
    [Theory]
    [MemberData(nameof(Tabs))]
    public void Every_button_can_be_pressed_during_a_song(string tab)
    {
        var setup = Session<Kestrine.Screens.Play.PlaySetups>().Create(Config.SongConfig.Beatmaps[0]);
        setup.Behaviour = Kestrine.Rules.Play.GameSetup.GameBehaviour.AutoStart;
        Session<Signal<Kestrine.Game.Start.GotoRhythmGame_Event>>().Dispatch(new(setup));
        Until(static () =>
            GameAutoRunner.ResolveFromRhythmGameContext<Kestrine.Play.Flow.GameController>() is { } game && game && game.SongTime > 1);
        PressAll(tab);
    }

    void OpenTab(string tab)
    {
        Overlay.Widget.HideVisuals(false);
        Frames(2);
        Overlay.Object.Find("Panels/Tabs/" + tab)!.Get<Screens.Menu.MenuTabButton>()!.IsOn = true;
        Frames(2);
    }

    void PressAll(string tab)
    {
        OpenTab(tab);
        var page = Overlay.Object.Find($"Panels/Page/{tab}Page")!;
        Assert.True(page.Active);
        var answers = 0;
        Session<Cheats.CheatRunner>().Reported += _ => answers++;
        foreach (var button in page.GetAllInChildren<UIButtonText>())
        {
            if (!button || !button.Interactable) continue;
            // A song that ends locks everything for a moment.
            Until(() => !Session<InteractionLocker>().Locked);
            var (before, seen, name) = (answers, Read(), button.GetInChildren<TamberText>()!.Text);
            button.OnTapped();
            Frames(5);
            // Waits, since a dialog's template may still be loading. Buttons that start a new session close the overlay.
            Assert.True(Eventually.Comes(() => !Overlay || answers > before || Read() != seen, Engine.Frame), $"\"{name}\" says nothing.");
            if (!Overlay) return;
        }

        string Read() => string.Join('|', page.GetAllInChildren<TamberText>().Select(static text => text.Text))
            + string.Join('|', Finger.OpenScreens.Select(static screen => screen.GetType()));
    }

    [Fact]
    public void Graphics_settings_can_be_reset_to_the_configured_ones()
    {
        OpenTab("Game");
        var features = Session<Kestrine.Game.Configuration.KestrineFeatureScaling>();
        UIToggle[] switches = [.. ((string[])["Track's effects", "No cap on the frame rate"]).Select(name =>
            Panels.GetAllInChildren<TamberText>().Single(text => text.Text == name).Object.Parent!.GetInChildren<UIToggle>()!)];
        var configured = Look();
        foreach (var one in switches) one.OnTapped();
        foreach (var name in (string[])["Textures ÷8", "Edges ×2"]) Press(name);
        Assert.All(configured.Zip(Look()), static pair => Assert.NotEqual(pair.First, pair.Second));
        Press("As configured");
        Assert.Equal(configured, Look());

        object[] Look() => [features.GameTrackVFXActive, features.TextureQuality, Vantor.Graphics.Drawing.Samples, Time.TargetFrameRate,
            .. switches.Select(static one => (object)one.IsOn)];

        void Press(string name) => Panels.GetAllInChildren<UIButtonText>().Single(
            button => button.GetInChildren<TamberText>()!.Text == name).OnTapped();
    }

    [Fact]
    public void The_save_file_stays_unchanged_while_saving_is_off()
    {
        OpenTab("Game");
        var toggle = Panels.GetAllInChildren<TamberText>().Single(static text => text.Text == "The game is saved")
            .Object.Parent!.GetInChildren<UIToggle>()!;
        Assert.True(toggle.IsOn);
        var file = Path.Combine(
            Engine.Platform.DataFolder, LocalSaves.GetSavePath(AppConfig.AppStartupType.Default, AppConfig.EndPointName));
        var before = File.ReadAllBytes(file);
        toggle.OnTapped();
        SkipADay();
        Assert.Equal(before, File.ReadAllBytes(file));
        toggle.OnTapped();
        SkipADay();
        Assert.NotEqual(before, File.ReadAllBytes(file));

        void SkipADay() => Session<Kestrine.Game.Developer.ICheatUtils>().SkipTime(1440);
    }

    [Fact]
    public void A_visible_countdown_changes_when_a_cheat_skips_time()
    {
        var countdown = Session<VantorFactory>().InstantiateFromPrefab<TimeElement>(Vantor.Templates.Template.Parse("countdown", """
            <Template id="countdown"><TimeElement timeText="#."/><TamberText/></Template>
            """).Original, Panels)!;
        countdown.InitialiseWithDebugOffset(Session<KestrineTime>().Timestamp.AddHours(10.5));
        Session<Kestrine.Game.Developer.ICheatUtils>().SkipTime(180);
        Assert.Equal("7h", countdown.Get<TamberText>()!.Text);
    }

    [Fact]
    public void Cheats_can_change_the_time_and_the_players_boxes_and_songs()
    {
        var cheats = Session<Kestrine.Game.Developer.ICheatUtils>();
        cheats.SkipTime(1440);
        Assert.Equal(TimeSpan.FromDays(1), Session<UserDebugData>().GetDebugCheatSkipTimespan());
        cheats.ForceGachaBoxes("song", 2);
        Assert.Equal(
            2, Session<Kestrine.Rules.Boxes.CampaignGachaBoxesSystem>().GetActiveSlots().Count(static slot => slot.gachaBox != null));
        var songs = Session<Kestrine.Rules.Songs.UserBeatmaps>().Songs.Count;
        cheats.UnlockCampaignSet(1);
        Assert.Equal(songs + 1, Session<Kestrine.Rules.Songs.UserBeatmaps>().Songs.Count);
        cheats.DeluxeUnlockFeature();
        Assert.True(Session<Kestrine.Rules.Boxes.DeluxeBeatmaps>().IsDeluxeFeatureUnlocked());
    }

    [Fact]
    public void No_currency_is_changed_if_one_of_the_entered_balances_is_invalid()
    {
        Session<ScreenManager>().RequestDialog<Cheats.CheatCurrenciesScreen>(static screen => screen.Setup());
        Until(() => IsOpen<Cheats.CheatCurrenciesScreen>());
        var screen = Find<Cheats.CheatCurrenciesScreen>();
        var fields = screen.GetAllInChildren<Controls.ToolNumberField>();
        var currencies = Config.GameConfig.Currencies.Where(static currency => !currency.deprecated).ToArray();
        (fields[0].Text, fields[1].Text) = ("777", "many");
        screen.OnSubmit();
        Assert.NotEqual(777, Session<UserCurrencies>().GetActualValue(currencies[0]));
        fields[1].Text = "40";
        screen.OnSubmit();
        Assert.Equal([777, 40], currencies.Take(2).Select(Session<UserCurrencies>().GetActualValue));
    }

    [Fact]
    public void Each_touch_is_marked_where_the_game_receives_it()
    {
        Quillon.UI.Console.ZephConsole.ActivateMenu("Touches");
        Until(() => SceneObject.FindAll<TouchDebuggingScreen>() is [{ State: ScreenState.Active }]);
        var screen = SceneObject.FindAll<TouchDebuggingScreen>()[0];
        Input.Inject(1, TouchPhase.Began, new(500, 700));
        Frames(2);
        var marker = Assert.Single(screen.GetAllInChildren<TouchDebuggingTouchElement>());
        Assert.Equal(new(500, 700), marker.Rect.ScreenArea.Center);
        Assert.Contains("Began", marker.Object.Find("Events")!.Get<TamberText>()!.Text);
        Input.Inject(1, TouchPhase.Ended, new(500, 700));
        Frames(2);
        Assert.Equal(2, screen.GetAllInChildren<TouchDebuggingTouchElement>().Length);
        Frames(30);
        Assert.Empty(screen.GetAllInChildren<TouchDebuggingTouchElement>());
    }

    string ShownOnBar(CurrencyDefinition currency) =>
        Find<CurrencyHUD>().GetFirstTotalizerElement(currency)!.GetInChildren<TamberText>()!.Text;

    UIRect ButtonCalled(string text) => Panels.GetAllInChildren<TamberText>().First(label => label.Text == text)
        .Object.GetInParents<UIButton>()!.Rect;

    static void Touch(UIRect rect)
    {
        var place = rect.ScreenArea.Center;
        Input.Inject(1, TouchPhase.Began, place);
        Engine.Frame();
        Input.Inject(1, TouchPhase.Ended, place);
        Frames(3);
    }
}
