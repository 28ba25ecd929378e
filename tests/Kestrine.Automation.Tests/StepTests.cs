using System.Numerics;
using Kestrine.Automation.Dialogs;
using Kestrine.Game.Commands;
using Kestrine.Screens.Shell;
using Kestrine.Tests;
using Kestrine.Workshop.Bots;
using Vantor;
using Vantor.Platforms;

namespace Kestrine.Automation.Tests;

/// <summary>Steps for buttons, lists and pictures, one after another in the same open game.</summary>
public sealed class StepTests : IDisposable
{
    static readonly (string Steps, string Complaint)[] table =
    [
        ("press button \"Desk/Press/Face\" test \"Desk/Press\" is active", ""),
        ("press button \"Desk/Covered\"", "a.feature(2): Trying to select button game_canvas/Layers/Top/Desk/Covered but it is obstructed by object"),
        ("press button \"Desk/Covered\" ignore raycast", ""),
        // A button inside one of the game's buttons has its own action.
        ("press button \"Desk/Own/Inner\" test toggle \"Desk/Switch\" is on set toggle \"Desk/Switch\" to off", ""),
        ("press button \"Desk/Off\"", "a.feature(2): Can't press button Off as it's not interactable"),
        ("\"Desk/Press\" is tappable \"Desk/Covered\" is not tappable test button \"Desk/Press\" is interactive", ""),
        ("\"Desk/Covered\" is tappable", "a.feature(2): Expecting Covered to be tappable"),
        ("test button \"Desk/Covered\" is not interactive", "a.feature(2): Conditional Failed: button \"Desk/Covered\" is not interactive. Button is not in correct interactive state [True]"),
        ("test \"Desk/List/Rows/Row#2\" text is \"Row 3\"", "a.feature(2): Conditional Failed: \"Desk/List/Rows/Row#2\" text is \"Row 3\". "
            + "Desk/List/Rows/Row#2 text does not match. Couldn't find 'Row 3' in 'Row 2'"),
        ("touch { 0.25 0.75 } test toggle \"Desk/Switch\" is on touch { 0.25 0.75 0.9 0.1 } test toggle \"Desk/Switch\" is on", ""),
        ("toggle \"Desk/Switch\" test toggle \"Desk/Switch\" is off set toggle \"Desk/Switch\" to on "
            + "test toggle \"Desk/Switch\" is on", ""),
        ("toggle \"Desk/Press\"", "a.feature(2): Can't find object Desk/Press"),
        ("set slider \"Desk/Slider\" to 150 set slider \"Desk/Slider\" to normalized \"-1\"", ""),
        ("set slider \"Desk/Press\" to 1", "a.feature(2): Slider component missing from Desk/Press"),
        ("set dropdown \"Desk/Press\" to option 1", "a.feature(2): There are no dropdowns present at Desk/Press"),
        ("component \"Slider\" in \"Desk/Slider\" is enabled component \"Control\" in \"Desk/Slider\" is enabled", ""),
        ("component \"Slider\" in \"Desk/Slider\" is disabled", "a.feature(2): Failed then_object_state_step as Slider is active"),
        ("component \"Slider\" in \"Desk/Press\" is enabled", "a.feature(2): Can't find object Desk/Press with a Slider"),
        ("\"Desk/Press\" colour is \"F20000\" \"Desk/Press\" colour is \"80FF0000\"", ""),
        ("\"Desk/Press\" colour is \"F2F2F2\"", "a.feature(2): Desk/Press colour does not match. Expected [0.949, 0.949, 0.949, 1.000]"),
        ("\"Desk/Picture\" texture is \"some.*\" test \"Desk/Press\" texture is null test \"Desk/Picture\" texture is not \"else\"", ""),
        ("\"Desk/Picture\" texture is \"else\"", "a.feature(2): Desk/Picture shows some picture instead of else"),
        ("\"Desk/Press\" texture is not null", "a.feature(2): Desk/Press main texture is null"),
        ("snap to \"Desk/List/Rows/Row#30\" \"Desk/List/Rows/Row#30\" is tappable scroll to \"Desk/List/Rows/Row#0\"", ""),
        ("scroll \"Desk/List\" until text \"Row 3.\" under \"Row#35\" "
            + "define object with text \"Desk\" \"row 35\" as [row] test [row] is \".*/Rows/Row#35\" and [row] text is \"Row 35\"", ""),
        ("\"Desk/Own/...\" count is 2 \"Desk/Own\" count is 1", ""),
        ("scroll \"Desk/List\" until text \"Row 99\"", "a.feature(2): Scrolled to end of list and didn't find text - Row 99"),
        ("log \"fine\" define [score] as 120 log error \"Score:\" [score]", "a.feature(2): Score:120"),
        ("define [each] as \"List/Rows/row\" repeat 2 test \"Desk/[each]\" is inactive define [each] as \"Press\" end",
            "a.feature(2): Conditional Failed: \"Desk/[each]\" is inactive. Press is active"),
        ("find when path fails \"Desk/Rows/Press\"", "a.feature(2): Object path fails at this path: Desk/Rows"),
        ("test \"Desk/Press\" \"Desk/Switch\" \"Desk/Slider\" are only selectable objects",
            "a.feature(2): Found touchable object not specified in list"),
        ("test \"play_song_screen/Play/.../Label\" translation is \"pla\" "
            + "define object with translation \"play_song_screen\" \"playbutton-play\" as [label] "
            + "define [shown] as text at [label] test \"play_song_screen/Play/.../Label\" text is [shown]", ""),
        ("play test beatmap", "a.feature(2): This chart has no notes"),
        ("play test beatmap tap 2 8 hold 7 10 12", "a.feature(2): This chart can't be played: no hold can lie in lane 7 from beat 10 to 12"),
        ("play test beatmap hold 1 10 1000000000", "a.feature(2): This chart can't be played: no hold can lie in lane 1"),
        ("show touch debug show touch debug hide touch debug show touch debug test \"touch_debugging.*\" is active hide touch debug", ""),
        ("register callback \"Close\" when \"Desk/Switch\" is active wait 20 frames", "a.feature(2): Callback Close has been triggered 6 times"),
        ("register callback \"Close\" when \"Desk/Late\" is active and toggle \"Desk/Switch\" is off set toggle \"Desk/Switch\" to off "
            + "wait 2 frames test toggle \"Desk/Switch\" is on remove callback \"Close\" set toggle \"Desk/Switch\" to off wait 2 frames "
            + "test toggle \"Desk/Switch\" is off", ""),
    ];

    readonly HeadlessPlatform platform = new(1080, 1920);
    readonly string folder = Directory.CreateTempSubdirectory().FullName;

    public StepTests()
    {
        DeveloperRun.Begin(typeof(Bot).Assembly);
        Config.ResetConfigs();
        Engine.Start(platform);
        Time.Step = 1 / 60.0;
        Vantor.Graphics.Drawing.IsOn = false;
        Directory.CreateDirectory(Path.Combine(folder, "features"));
    }

    public void Dispose()
    {
        Engine.Shutdown();
        platform.Dispose();
        DeveloperRun.End();
        Directory.Delete(folder, recursive: true);
    }

    string Play(string steps, Action? meanwhile = null)
    {
        File.WriteAllText(Path.Combine(folder, "features", "a.feature"),
            $"Test Scenario: \"S\"\n{steps}\nScenario: \"Close\" set toggle \"Desk/Switch\" to on");
        using TrialwickTestRunner run = new(Trialwick.CreateTrialwickDiContainer(folder, Path.Combine(folder, "output")));
        run.Start("a.S");
        for (; !run.IsDone; Engine.Frame()) meanwhile?.Invoke();
        return run.Report;
    }

    [Fact]
    public void A_saved_account_can_be_restored()
    {
        GameStart.Open();
        Assert.Equal("", Play("default start set currency \"gems\" to 777"));
        var profile = GameAutoRunner.Resolve<MyProfileTO>()!;
        var accounts = Directory.CreateDirectory(Path.Combine(folder, "accounts")).FullName;
        GameAutoRunner.Resolve<LocalSaves>()!.SaveTo(profile, Path.Combine(accounts, "rich-12"));
        Assert.Equal("", Play("default start restore account \"rich\" 12 wait until \"play_song_screen\" interactive "
            + "define [gems] from actual currency \"gems\" test [gems] is 777"));
        Assert.StartsWith("a.feature(2): There is no account", Play("restore account \"../rich\" 12"));

        using WebFiles service = new();
        service.Files["token/prod/game-service/443/backups/restore"] = [];
        Environment.SetEnvironmentVariable("TRIALWICK_ACCOUNTS", service.Address.TrimEnd('/'));
        try { Assert.Equal("", Play("restore account \"rich\" 12")); }
        finally { Environment.SetEnvironmentVariable("TRIALWICK_ACCOUNTS", null); }
        Assert.EndsWith("\"backupTag\":\"rich\",\"month\":\"12\"}", Assert.Single(service.Told));
    }

    [Fact]
    public void The_social_tab_opens_with_its_hub_even_if_another_page_was_open_before()
    {
        GameStart.Open();
        Config.GameConfig.Config.FriendListEnabled = [new()];
        Assert.Equal("", Play("default start active tab is social in friends and \"social_screen/Friends\" is active "
            + "active tab is home active tab is social and \"social_screen/Hub\" is active"));
    }

    [Fact]
    public void Each_test_of_a_run_begins_with_a_new_player()
    {
        File.WriteAllText(Path.Combine(folder, "features", "a.feature"), """
            @all Test Scenario: "A" default start with 20 stars set currency "gems" to 777
            @all Test Scenario: "B" default start define [gems] from actual currency "gems" test [gems] is less than 777
              define [stars] from actual currency "stars" test [stars] is less than 6
            """);
        File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(folder, "configs")).FullName, "config.feature"),
            "Testrun Config: \"all\" Tags @all");
        GameStart.Open();
        using TrialwickTestRunner run = new(Trialwick.CreateTrialwickDiContainer(folder, Path.Combine(folder, "output")));
        run.Start("all");
        while (!run.IsDone) Engine.Frame();
        Assert.Equal("", run.Report);
        Assert.Equal(2, run.Tests.Count);
        Assert.True(run.HasPassed);
    }

    [Fact]
    public void Touches_planned_for_a_song_are_dropped_when_their_test_ends()
    {
        File.WriteAllText(Path.Combine(folder, "features", "a.feature"), """
            @x Test Scenario: "A" default start rhythm game touch 4 0.5 0.2
            @x Test Scenario: "B" default start scenario "Plan" play test beatmap tap 2 4 tap 2 8 tap 1 40
              start rhythm game and start rhythm game and wait until song beats 9
              and interaction 1 score is 0 and interaction 2 score is not 0
            Scenario: "Plan" rhythm game touch 8 0.5 0.2
            """);
        GameStart.Open();
        using TrialwickTestRunner run = new(Trialwick.CreateTrialwickDiContainer(folder, Path.Combine(folder, "output")));
        run.Start("@x");
        while (!run.IsDone) Engine.Frame();
        Assert.Equal("", run.Report);
    }

    [Fact]
    public void Steps_can_operate_and_check_the_objects_on_the_screen()
    {
        GameStart.Open();
        Assert.Equal("", Play("default start"));
        LayOut();
        Assert.All(table, each =>
        {
            var report = Play(each.Steps);
            if (each.Complaint == "") Assert.Equal("", report);
            else Assert.StartsWith(each.Complaint, report);
        });
        WriteDownTaps();
        SuggestSteps();
        Assert.Equal("", Play("requires user input \"Is it red?\"", () => Answer("Yes")));
        Assert.Equal("a.feature(2): Failed User Input Section: Is it red?", Play("requires user input \"Is it red?\"", () => Answer("No")));
    }

    /// <summary>Answers a question. Before that, hides it for a moment, as a person may do to see the game.</summary>
    static void Answer(string button)
    {
        if (GameAutoRunner.Resolve<GameCanvas>()!.Object.GetInChildren<TrialwickRequiresUserInputDialog>() is not { } question
            || !question) return;
        var (widget, surface) = (question.Object.Find("Widget")!, question.Object.Find("Surface")!);
        Tap(widget);
        Assert.False(surface.Active);
        Tap(widget);
        Assert.True(surface.Active);
        Tap(surface.Find(button)!);

        static void Tap(SceneObject target)
        {
            for (var tap = Finger.Tap(target.Rect!.ScreenArea.Center); tap.MoveNext();) Engine.Frame();
            Engine.Frame();
        }
    }

    static void WriteDownTaps()
    {
        GameTrialwickInputRecorder recorder = new();
        List<string> lines = [];
        recorder.StartRecording(lines);
        for (var i = 0; i < 90; i++) Engine.Frame();
        foreach (var place in (Vector2[])[new(0.75f, 0.75f), new(0.25f, 0.75f)])
            for (var tap = Finger.Tap(place * new Vector2(Display.Width, Display.Height)); tap.MoveNext(); recorder.RecordTouchInput(lines))
                Engine.Frame();
        Assert.Collection(lines,
            static line => Assert.StartsWith("and wait 1 seconds 5", line),
            static line => Assert.Matches("^and press button \".*Desk/Press\"$", line),
            static line => Assert.EndsWith(" milliseconds", line),
            static line => Assert.Matches("^and toggle \".*Desk/Switch\"$", line));
    }

    void SuggestSteps()
    {
        var desk = GameAutoRunner.Resolve<GameCanvas>()!.TopLayer.Object.Find("Desk")!;
        TrialwickStepSuggester suggester = new(TrialwickConfig.Load().CreateStepSuggestionDefinitionGenerator());
        Assert.Equal(["Test Object", "Press Button"], Suggest("Press/Face").Select(static each => each.Definition.Title));
        Assert.Equal(
            ["Test Object", "Test Text", "Scroll To Object", "Scroll To Text"],
            Suggest("List/Rows/Row").Select(static each => each.Definition.Title));
        Assert.EndsWith("/Desk/Press\"", TrialwickStepSuggester.GetSuggestionCode(Suggest("Press/Face")[1]));
        // The suggested lines can be played after their placeholders were replaced.
        Assert.Equal("", Play(string.Join('\n', ((string[])["Switch", "Slider", "List/Rows/Row"]).SelectMany(Suggest)
            .Select(TrialwickStepSuggester.GetSuggestionCode)
            .Select(static code => code.Replace("on_or_off", "on")
                .Replace("enter-text-here", "Row 0").Replace("enter-0-to-1-value-here", "0.5")))));

        List<Suggestion> Suggest(string path) => suggester.GetSuggestions(desk.Find(path)!);
    }

    /// <summary>For players, an error shows a message and restarts the game. While a test runs, it only fails that test.</summary>
    [Fact]
    public void The_next_test_runs_after_an_error_in_the_game()
    {
        File.WriteAllText(Path.Combine(folder, "features", "a.feature"), """
            @x Test Scenario: "Breaks" given default start and log "now" and wait 20 seconds and log "never"
            @x Test Scenario: "Runs" given default start and wait 20 seconds and "play_song_screen" is active
            """);
        using TrialwickTestRunner runner = new(Trialwick.CreateTrialwickDiContainer(folder, Path.Combine(folder, "output")));
        GameStart.Open();
        runner.Start("@x");
        for (var isBroken = false; !runner.IsDone; Engine.Frame())
        {
            if (isBroken || runner.ActiveTest?.Scenario.Scenario?.GetLogs().Any(static entry => entry.Log == "now") != true) continue;
            isBroken = true;
            new SceneObject("Broken").Add<Broken>();
        }
        Assert.Equal([TrialwickStepState.Failed, TrialwickStepState.Passed], runner.Tests.Select(static test => test.State));
        Assert.Contains("It breaks", runner.Report);
        Assert.DoesNotContain(runner.Tests[0].Logs, static entry => entry.Log == "never");
    }

    sealed class Broken : Component
    {
        protected override void OnStarted() => throw new InvalidOperationException("It breaks");
    }

    /// <summary>Adds an object of each kind above the home screen.</summary>
    static void LayOut()
    {
        var canvas = GameAutoRunner.Resolve<GameCanvas>()!;
        SceneObject desk = new("Desk", canvas.TopLayer.Object);
        desk.Add<UIRect>().Fill();
        Add<Button>("Press", 0.75f, 0.75f).Target!.Color = new(1, 0, 0);
        new SceneObject("Face", desk.Find("Press")!).Add<UIRect>().Fill();
        Add<Button>("Covered", 0.5f, 0.9f);
        Add<Button>("Cover", 0.5f, 0.9f);
        Add<Button>("Off", 0.1f, 0.9f).Interactable = false;
        var toggle = Add<Toggle>("Switch", 0.25f, 0.75f);
        Add<Slider>("Slider", 0.5f, 0.6f).Max = 100;
        Add<Button>("Late", 0.9f, 0.9f);
        var picture = Add<Button>("Picture", 0.1f, 0.6f);
        picture.Object.Get<Image>()!.Sprite = new(new(1, 1, new byte[4]), new(0, 0, 1, 1), default) { Name = "some picture" };
        var own = Place("Own", 0.9f, 0.6f, new(120, 120)).Object;
        own.Add<Image>();
        own.Add<UIButton>();
        var inner = new SceneObject("Inner", own).Add<UIRect>();
        inner.Fill();
        inner.Object.Add<Image>();
        inner.Object.Add<Button>().Clicked += () => toggle.IsOn = !toggle.IsOn;
        AddList(Place("List", 0.5f, 0.3f, new(400, 400)));

        T Add<T>(string name, float x, float y) where T : Control, new()
        {
            var place = Place(name, x, y, new(120, 120));
            var image = place.Object.Add<Image>();
            var control = place.Object.Add<T>();
            control.Target = image;
            return control;
        }

        UIRect Place(string name, float x, float y, Vector2 size)
        {
            var rect = new SceneObject(name, desk).Add<UIRect>();
            (rect.AnchorMin, rect.AnchorMax, rect.SizeDelta) = (new(x, y), new(x, y), size);
            return rect;
        }
    }

    static void AddList(UIRect window)
    {
        var rows = new SceneObject("Rows", window.Object).Add<UIRect>();
        rows.SizeDelta = new(400, 4000);
        // Real lists contain an inactive row, too, which they clone for their visible rows.
        new SceneObject("row", rows.Object).Active = false;
        for (var i = 0; i < 40; i++)
        {
            var row = new SceneObject("Row", rows.Object).Add<UIRect>();
            (row.AnchorMin, row.AnchorMax) = (new(0.5f, 1), new(0.5f, 1));
            (row.SizeDelta, row.AnchoredPosition) = (new(400, 100), new(0, -50 - 100 * i));
            row.Object.Add<TextLabel>().Text = $"Row {i}";
        }
        var list = window.Object.Add<ScrollView>();
        (list.Content, list.Horizontal) = (rows, false);
        list.NormalizedPosition = Vector2.UnitY;
    }
}
