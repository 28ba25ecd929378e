using System.Numerics;
using Quillon.UI.Console;
using Quillon.UI.Console.Window;
using Vantor;

namespace Kestrine.Workshop.Tests;

public sealed class ConsoleTests : ToolsTest
{
    readonly ZephConsoleUI window;

    /// <summary>Installs the console's logger, which otherwise only the program does.</summary>
    public ConsoleTests()
    {
        Logger.Init([new ZephConsoleLogger()], 1000);
        window = SceneObject.FindAll<ZephConsoleUI>()[0];
        // Waits for the overlay, which opens after the home screen and writes to the log.
        Until(() => SceneObject.FindAll<Overlay.QAOverlayDialog>() is [{ State: ScreenState.Active }]);
    }

    SceneObject Root => window.Object.Find("Window")!;
    PooledList List => window.GetInChildren<PooledList>()!;
    string[] Shown => [.. List.VisibleItems.Select(row => row.GetRectTransform().GetInChildren<TextLabel>()!.Text.Split('-')[^1])];

    static void Press(Key key)
    {
        Input.Inject(key, true);
        Input.Inject(key, false);
        Frames(2);
    }

    void Tap(string label) => Tap(window.GetAllInChildren<TextLabel>().First(shown => shown.Text == label).Rect);

    static void Tap(UIRect rect)
    {
        Input.Inject(1, TouchPhase.Began, rect.ScreenArea.Center);
        Engine.Frame();
        Input.Inject(1, TouchPhase.Ended, rect.ScreenArea.Center);
        Frames(3);
    }

    static void Write(int count, string text = "Line ")
    {
        for (var i = 0; i < count; i++) Logger.Info(text + i);
    }

    [Fact]
    public void The_console_shows_the_newest_log_entries_until_somebody_scrolls()
    {
        Write(3000);
        Press(Key.Backquote);
        Assert.True(Root.Active);
        Assert.Equal("Line 2999", Shown[^1]);
        Write(30, "More ");
        Frames(2);
        Assert.Equal("More 29", Shown[^1]);

        var middle = List.Rect.ScreenArea.Center;
        Input.Inject(1, TouchPhase.Began, middle);
        Engine.Frame();
        for (var i = 1; i <= 20; i++)
        {
            Input.Inject(1, TouchPhase.Moved, middle - new System.Numerics.Vector2(0, 30 * i));
            Engine.Frame();
        }
        var seen = Shown;
        Assert.DoesNotContain("More 29", seen);
        Write(200, "Later ");
        Engine.Frame();
        Assert.Equal(seen, Shown);
        Input.Inject(1, TouchPhase.Ended, middle);
        Frames(30);

        // The list was scrolled far down. A search leaves only a few lines, and all of them are visible.
        window.RefreshLog(LogLevel.Debug, "Line 299", null);
        Engine.Frame();
        Assert.Equal(10, Shown.Length);
        Assert.Equal("Line 2999", Shown[^1]);
        window.RefreshLog(LogLevel.Debug, "", null);
        Engine.Frame();

        Tap("To the oldest");
        Assert.Equal(Logger.Ring.GetLogLine(Logger.Ring.GetEarliestIndex()).message!.ToString(), Shown[0]);
        Tap("Follow the newest");
        Assert.Equal("Later 199", Shown[^1]);
    }

    [Fact]
    public void The_log_can_be_filtered_by_a_text_or_a_level_or_a_channel()
    {
        Write(100);
        Logger.WarnCh("Sound", "A needle in it");
        Write(100);
        Press(Key.Backquote);
        Tap("SEARCH");
        var field = window.GetInChildren<InputField>()!;
        field.Focus();
        field.Text = "NEEDLE";
        Press(Key.Enter);
        Assert.Equal(["A needle in it"], Shown);

        field.Focus();
        field.Text = "";
        Press(Key.Enter);
        Assert.True(Shown.Length > 10);
        Tap("LEVELS");
        Tap("Warn");
        Assert.Equal(["A needle in it"], Shown);
        Tap("Debug");
        Tap("CHANNELS");
        Tap("Sound");
        Assert.Equal(["A needle in it"], Shown);

        Tap(List.VisibleItems[0].GetRectTransform());
        Tap("Copy");
        Assert.StartsWith("A needle in it\n", Clipboard.Text);
    }

    [Fact]
    public void The_open_console_runs_menu_entries_and_keeps_key_presses_from_the_game()
    {
        Assert.True(ZephConsole.ActivateMenu("Bot/Stop"));
        var done = 0;
        ZephConsole.AddMenu("Things/Do it", () => done++);
        Press(Key.Backquote);
        Tap("MENU");
        Tap("Things/");
        Tap("Do it");
        Assert.Equal(1, done);
        // If the game received Escape, it would ask in a dialog whether to quit.
        Press(Key.Escape);
        Assert.False(Session<GameCanvas>().ShowingDialogs);
        Tap("HIDE");
        Assert.False(Root.Active);
        ZephConsole.RemoveMenu("Things/Do it");
    }

    [Fact]
    public void The_console_can_send_its_log_and_ask_for_a_password()
    {
        Write(3);
        var email = ZephConsole.instance!.Object.Get<Kestrine.Workshop.Console.ZephCEmail>()!;
        Assert.Matches("""Line 0\n.*Line 1\n.*Info Line 2\n""", email.CollectLog());
        Assert.StartsWith($"Kestrine {Kestrine.Game.Configuration.AppConfig.AppVersion}, player ", email.CollectLog());
        email.SendEmail();
        Until(() => Directory.Exists(Kestrine.Game.App.BugReport.Folder));
        Until(() => Directory.GetFiles(Kestrine.Game.App.BugReport.Folder, "Console.txt", SearchOption.AllDirectories).Length == 1);

        var entry = Quillon.UI.Console.Plugins.ZephPasswordEntry.RegisterToConsole("open", "Who goes there?")!;
        Press(Key.Backquote);
        Frames(2);
        Assert.False(entry.Accepted);
        ZephConsole.instance.GetInChildren<InputField>()!.Text = "open";
        Frames(2);
        Assert.True(entry.Accepted);
        Assert.DoesNotContain("open", Prefs.GetString("Zeph_Last_Password"));
    }

    [Fact]
    public void Screenshots_have_the_requested_size_and_are_taken_one_at_a_time()
    {
        var helper = Kestrine.Game.App.ScreenshotHelper.Create();
        List<(int, int)> taken = [];
        helper.TakeScreenShot(null, 300, 200, picture => taken.Add((picture.Width, picture.Height)));
        helper.TakeScreenShot(null, 10, 10, picture => taken.Add((picture.Width, picture.Height)));
        Until(() => taken.Count > 0);
        helper.TakeScreenShot(Vantor.Graphics.Camera.Main, 0, 0, picture => taken.Add((picture.Width, picture.Height)));
        Until(() => taken.Count > 1);
        Assert.Equal([(300, 200), (1080, 1920)], taken);

        ZephConsole.ActivateMenu("Screenshot");
        var folder = Path.Combine(Engine.Platform.DataFolder, "Screenshots");
        Until(() => Directory.Exists(folder));
        Frames(2);
        Assert.Single(Directory.GetFiles(folder, "*.png"));
    }

    /// <summary>Every click counts, even if press and release come in one frame, or if the game unlocks its buttons between them.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_console_receives_every_click_even_while_the_game_locks_its_input(bool unlocksBetween)
    {
        Press(Key.Backquote);
        var menu = window.GetAllInChildren<TextLabel>().First(static shown => shown.Text == "MENU").Rect.ScreenArea.Center;
        var game = Session<EventDispatcher>();
        for (var i = 0; i < 6; i++)
        {
            Input.Inject(0, TouchPhase.Began, menu);
            for (var locks = 0; unlocksBetween && locks < 2; locks++)
            {
                game.Enabled = !game.Enabled;
                Engine.Frame();
            }
            Input.Inject(0, TouchPhase.Ended, menu);
            Engine.Frame();
            Assert.Equal(i % 2 == 0, ZephConsole.instance!.State.Menu != null);
        }
    }

    [Fact]
    public void Only_the_longest_of_several_matching_key_combinations_is_triggered()
    {
        List<string> done = [];
        Quillon.UI.Console.Plugins.ZephCKeyBinding.BindDown([Key.K], () => done.Add("K"), "one");
        Quillon.UI.Console.Plugins.ZephCKeyBinding.BindDown([Key.Control, Key.K], () => done.Add("Control K"), "two");
        Quillon.UI.Console.Plugins.ZephCKeyBinding.BindUp([Key.U], () => done.Add("U"), "three");
        Input.Inject(Key.Control, true);
        Input.Inject(Key.K, true);
        Frames(3);
        Assert.Equal(["Control K"], done);
        Input.Inject(Key.Control, false);
        Frames(2);
        Assert.Equal(["Control K"], done);
        Input.Inject(Key.U, true);
        Frames(2);
        Input.Inject(Key.U, false);
        Frames(2);
        Assert.Equal(["Control K", "U"], done);
    }

    [Fact]
    public void The_console_shows_a_simple_view_if_it_has_no_window()
    {
        ZephConsole.instance!.RemoveExternalUI(window);
        Write(500);
        Press(Key.Backquote);
        var labels = ZephConsole.instance.GetAllInChildren<TextLabel>();
        Assert.Contains(labels, static label => label.Text.EndsWith("Line 499"));
        Assert.True(labels.Length < 100);

        var middle = new Vector2(Display.Width / 2f, Display.Height / 2f);
        Input.Inject(0, TouchPhase.Began, middle);
        for (var i = 1; i <= 4; i++)
        {
            Frames(1);
            Input.Inject(0, TouchPhase.Moved, middle - new Vector2(0, 100 * i));
        }
        Frames(1);
        Input.Inject(0, TouchPhase.Ended, middle - new Vector2(0, 400));
        Frames(200);
        // The swipe has scrolled to older lines. The list stays at them, even if new lines arrive.
        var seen = GetLines();
        Assert.DoesNotContain("Line 470", seen);
        Write(1);
        Frames(2);
        Assert.Equal(seen, GetLines());
        Tap(ZephConsole.instance.GetAllInChildren<TextLabel>().First(static label => label.Text == "Scroll to bottom").Rect);
        Assert.Equal("Line 0", GetLines()[^1]);

        Write(1, string.Concat(Enumerable.Repeat("A long story. ", 40)));
        Frames(2);
        var story = ZephConsole.instance.GetAllInChildren<TextLabel>().Last(static label => label.Text.Contains("story"));
        Assert.True(story.Rect.Height > 4 * ImmediateGui.LineHeight);
        Assert.True(story.Rect.ScreenArea.Min.Y >= 0);

        Tap(labels.First(static label => label.Text == "Levels").Rect);
        Tap(ZephConsole.instance.GetAllInChildren<TextLabel>().First(static label => label.Text == "Error").Rect);
        Assert.DoesNotContain(ZephConsole.instance.GetAllInChildren<TextLabel>(), static label => label.Text.Contains("Line"));
    }
    static string[] GetLines() => [.. ZephConsole.instance!.GetAllInChildren<TextLabel>()
        .Where(static label => label.Text.Contains("-Line "))
        .Select(static label => label.Text[(label.Text.IndexOf('-') + 1)..])];
}
