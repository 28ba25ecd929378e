/*
 * Feeds one touch by hand into a GameInputLogger and compares the text and table files that it
 * writes below the bug report folder. The two verbose settings are turned on one after the other,
 * between the calls, so the order of the calls decides what ends up in the files. The files are
 * read back in path order and compared as a whole, which also proves that nothing else was logged.
 */
using System.Globalization;

namespace Kestrine.Play.Tests.Notes;

public sealed class GameInputLoggerTests : PlayTest
{
    // In German, numbers have a decimal comma, which would begin a new column in the log's table.
    public GameInputLoggerTests() => CultureInfo.CurrentCulture = CultureInfo.GetCultureInfo("de-DE");

    static string[] Shared(string name) =>
        [.. Directory.EnumerateFiles(BugReport.Folder, name + ".txt", SearchOption.AllDirectories).Order().Select(File.ReadAllText)];

    [Fact]
    public void The_log_shows_each_step_of_a_touch_from_the_device_to_the_note()
    {
        Load(Chart(Tap(4), Tap(8, lane: 3)));
        var logger = Get<DiInjector>().CreateInstance<GameInputLogger>();
        TouchInput touch = new(2);
        touch.Activate(new(0.7f * Display.Width, 20, 0), 0, 0);
        logger.TouchStartedAtImplementation(touch);
        logger.ShareOutput();
        // Neither the touch nor the request to share leaves a trace while verbose logging is off.
        // The same request writes "NO LOGS" once the setting is on.
        Assert.False(Directory.Exists(BugReport.Folder));

        Get<DeviceSettings>().Developer.DebugSettings_VerboseInputLogging.Value = true;
        logger.ShareOutput();
        logger.TouchReceivedAtImplementation(2, TouchPhase.Began, new(0, 5), 1.25);
        logger.TouchStartedAtImplementation(touch);
        logger.TouchMovedAtImplementation(touch, TouchPhase.Moved);
        Get<DeviceSettings>().Developer.DebugSettings_VerboseInputGameLogging.Value = true;
        logger.TouchTakenByInteraction(touch, 1, Notes.Interactions[1]);
        // The pause makes the logger write its second pair of files, without another call of
        // ShareOutput.
        Get<EventBus>().Fire(new GameControllerStateChangedEvent(GameControllerState.Paused, GameControllerState.Playing));

        string received = "IMP TouchReceived ID:2 phase:Began finger:2 pos(0.00 5.00) time:1.25",
            started = FormattableString.Invariant(
                $"IMP TouchStarted finger:2 phase:Began pos({0.7f * Display.Width:0.00} 20.00) startedOverUI:false"),
            taken = "Touch with Finger:2 on lane:1 taken by interaction:1 with Type:Tap with StartBeatIndex:8.00 on lane:2",
            changed = "GameState Changed to:Paused";
        Assert.Equal(["NO LOGS", $"{received} [0]\n{started} [2]\n{taken} [1]\n{changed}\n"], Shared("InputLogs"));
        // The number in brackets in the text file is the column in this table: [2] puts two commas
        // before the entry. The touch's movement appears in neither file.
        Assert.Equal(["NO LOGS", $"{received},,,\n,,{started},\n,{taken},,\n{changed},,,\n"], Shared("InputLogsCSV"));
    }
}
