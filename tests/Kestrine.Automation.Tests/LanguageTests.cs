/*
 * Tests the script language and its runner by writing small scripts into a temporary folder and
 * playing them on a headless engine. Most tests go through Write and then Play, PlayFile or Run,
 * which drive Engine.Frame until the runner is done, and then compare the runner's report, its
 * tests' states or the results file. Play and PlayFile start scenarios of a.feature, while Run
 * takes a test's path, a tag or a configuration's name and leaves the runner to the caller.
 * Expected places such as a.feature(2) are a file and a line, so moving a line in a script changes
 * the expected text.
 */
using System.Globalization;
using System.Text.RegularExpressions;
using System.Xml.Linq;
using Kestrine.Automation.Language;
using Vantor;
using Vantor.Platforms;

namespace Kestrine.Automation.Tests;

/// <summary>Scripts that need no game.</summary>
public sealed class LanguageTests : IDisposable
{
    readonly HeadlessPlatform platform = new();
    readonly string folder = Directory.CreateTempSubdirectory().FullName;

    /// <summary>
    /// xUnit creates an instance for each test case, so each case has its own engine and folder,
    /// and no script or result is left over from another.
    /// </summary>
    public LanguageTests()
    {
        Engine.Start(platform);
        // Each frame advances the time by a whole second, so that long waits end within the 3000
        // frames that the helpers allow: 28 minutes take 1680 frames.
        Time.Step = 1;
        // File.WriteAllText doesn't create folders. Tests that need the configs folder add it
        // themselves.
        Directory.CreateDirectory(Path.Combine(folder, "features"));
        Directory.CreateDirectory(Path.Combine(folder, "defines"));
    }

    public void Dispose()
    {
        // The engine runs on the platform, so it is shut down first. The folder goes last,
        // together with the output that the runners wrote into it.
        Engine.Shutdown();
        platform.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>
    /// Replaces the file if it exists, which lets a test play several versions of a script in turn.
    /// The path is relative to the temporary folder.
    /// </summary>
    void Write(string text, string file = "features/a.feature") => File.WriteAllText(Path.Combine(folder, file), text);

    /// <summary>Returns what went wrong, or an empty text.</summary>
    string Play(string steps)
    {
        Write($"Test Scenario: \"S\"\n{steps}");
        return PlayFile();
    }

    /// <summary>
    /// Plays one scenario of a.feature and returns the report. The action is called once, before
    /// the first frame in which a step of the test is already waiting, so whatever it does happens
    /// in the middle of that step.
    /// </summary>
    string PlayFile(string name = "S", Action? meanwhile = null)
    {
        using var runner = CreateRunner();
        runner.Start("a." + name);
        // The limit turns a script that never ends into a failed assertion below, instead of a
        // test that hangs.
        for (var i = 0; i < 3000 && !runner.IsDone; i++)
        {
            if (runner.ActiveTest?.ScenarioYield != null)
            {
                meanwhile?.Invoke();
                // Without this, the action would run again in each later frame of the wait.
                meanwhile = null;
            }
            Engine.Frame();
        }
        Assert.True(runner.IsDone);
        // A run passes exactly if it has nothing to report. Checking it here covers each test that
        // uses this helper.
        Assert.Equal(runner.HasPassed, runner.Report == "");
        return runner.Report;
    }

    TrialwickTestRunner CreateRunner()
    {
        var container = Trialwick.CreateTrialwickDiContainer(folder, Path.Combine(folder, "output"));
        // The binding has to be replaced before the runner receives the container. The output
        // folder lies within the temporary one, so Dispose removes it too.
        container.Rebind<TrialwickBootstrapper>().From<NoGame>();
        return new(container);
    }

    /// <summary>
    /// Several rows pin down rules that are easy to break. A define is evaluated when it's read, so
    /// [b] follows the later value of [a] and is 2. Division drops the fraction, 7 / 2 being 3, and
    /// dividing by 0 gives 0. List positions start at 0, so [l#1] is "y". True counts as 1, so
    /// [t]++ makes 2.
    /// </summary>
    [Theory]
    [InlineData("define [a] as 1 define [b] as [a] define [a] as 2 test [b] is 2")]
    [InlineData("define [n] as \"Ann\" define [hi] as \"Hi [n] [x]\" test [hi] is \"hi ann .x.\"")]
    [InlineData("[a] = 7 / 2 test [a] is equal to 3 [a] = [a] / 0 test [a] is 0")]
    [InlineData("[a] = 1 - 3 test [a] is less than \"-1\"")]
    [InlineData("define [l] as \"x\" \"y\" \"z\" test [l.length] is 3 test [l#1] is \"y\" define [s] as \"\" foreach [e] in [l] define [last] as [e] end test [last] is \"z\"")]
    [InlineData("define [i] as 0 while [i] is less than 5 [i]++ end test [i] is 5 repeat 3 [i]-- end test [i] is 2")]
    [InlineData("define [i] as 2 if [i] is 1 log error \"if\" else if [i] is 2 define [i] as 9 else log error \"else\" end test [i] is 9")]
    [InlineData("define [t] as true [t]++ test [t] is 2")]
    [InlineData("test \"Gone\" is not active if \"Gone\" is inactive log error \"It isn't there\" end")]
    [InlineData("wait 2 minutes 3 seconds wait 3 frames")]
    // A callback may play the same scenario that it interrupts.
    [InlineData("define [n] as 0 register callback \"Answer\" when [n] is 1 scenario \"Part\" test [n] is 2\n"
        + "Scenario: \"Part\" [n]++ wait 3 frames\nScenario: \"Answer\" scenario \"Part\"")]
    public void A_scenario_without_a_failing_step_passes(string steps) => Assert.Equal("", Play(steps));

    /// <summary>
    /// Numbers that are read from the screen have the player's format. Numbers in a script have the same format in every language.
    /// </summary>
    [Theory]
    [InlineData("en", "1,234,567", "1.5")]
    [InlineData("de", "1.234.567", "1,5")]
    [InlineData("fr", "1\u202F234\u202F567", "1,5")]
    [InlineData("ar-SA", "1\u066C234\u066C567", "1\u066B5")]
    public void Scripts_can_read_numbers_in_the_players_format(string language, string score, string half)
    {
        // The culture belongs to the thread, which may run other tests afterwards, so it is put
        // back even if an assertion fails.
        var before = CultureInfo.CurrentCulture;
        CultureInfo.CurrentCulture = CultureInfo.GetCultureInfo(language);
        try
        {
            // The score is text in the player's format, yet [score]++ has to turn it into 1234568.
            // The bare 1.5 and the quoted "-1.5" keep the script's own format in each language.
            // With two dollar signs, only double braces insert values, so the braces after touch
            // stay part of the script.
            Assert.Equal("", Play($$"""
                define [score] as "{{score}}" and [score]++ and test [score] is 1234568 and test [score] is greater than "-1"
                and define [half] as 1.5 and test "{{half}}" is [half] and define [place] as "-1.5" and touch { [place] [half] }
                """));
            // A fraction can't be incremented, and the complaint shows it in the player's format:
            // 1,5 in German.
            Assert.Equal("a.feature(2): String cannot return numerical values: " + half, Play("define [half] as 1.5 and [half]++"));
        }
        finally { CultureInfo.CurrentCulture = before; }
    }

    [Theory]
    [InlineData("test 1 is 2 >> \"One\"", "a.feature(2): One")]
    [InlineData("log \"fine\"\nrepeat 2\nlog error \"[x]\"\nend\nlog error \"never\"", "a.feature(4): [x]")]
    [InlineData("define [a] as \"x[a]\" test [a] is 1", "a.feature(2): Cycling dependency found in define with Key: a - x[a]")]
    [InlineData("define [a] as [a] 2 log [a]", "a.feature(2): Cycling dependency found in define with Key: a - ")]
    [InlineData("scenario \"Part\"\nScenario: \"Part\" define [a] as 1\nrepeat 2 log 1\nif [a.Title] is 1 log 1 end end", "a.feature(5): Define using Title extension")]
    [InlineData("while 1 is 1 end", "a.feature(2): While loop exceeded maximum loop count of 1000")]
    [InlineData("[a] = \"one\" + 1", "a.feature(2): String cannot return numerical values: one")]
    [InlineData("press button \"A/B\"", "a.feature(2): Can't find button: A/B\nDebug Info\nNo valid object found for path: A/B\nNo part of the path returns a valid game object")]
    [InlineData("wait until \"A\" interactive", "a.feature(2): Step timed out - 30s")]
    [InlineData("log 1\ntouch { 1 2 3 }", "a.feature(3): 3 has no second number beside it")]
    [InlineData("define 1 as 2", "a.feature(2): Cannot create ReferenceValue from context type")]
    [InlineData("scenario \"Gone\"", "a.feature(2): No scenario found: a.Gone")]
    [InlineData("log 1\nscenario \"Next\" log 2", "a.feature(3): No scenario found: a.Next. If one begins here, its header needs a colon")]
    [InlineData("scenario \"S\"", "a.feature(2): \"S\" would play itself")]
    [InlineData("register callback \"Again\" when 1 is 1 wait 9 frames\nScenario: \"Again\" scenario \"Again\"", "a.feature(3): \"Again\" would play itself")]
    [InlineData("wait 1\nand log 2", "a.feature(3): \"and\" isn't understood after \"1\"")]
    public void A_failing_step_is_reported_with_its_line_and_the_reason(string steps, string complaint) =>
        Assert.StartsWith(complaint, Play(steps));

    /// <summary>
    /// An error is reported once even if a later step reads the wrong value again, if the value is read while another step runs, or if the
    /// error is in another file.
    /// </summary>
    [Theory]
    [InlineData("define [a] as 1\ntest [a.Title] is 1", "a.feature(3)")]
    [InlineData("define [a] as 1\nwhile [a.Title] is 1\nend", "a.feature(3)")]
    [InlineData("define [a] as 1\nif [a] is 2\nelse if [a.Title] is 1\nelse if [a.Name] is 1\nend", "a.feature(4)")]
    [InlineData("if 1 is 2\nelse if \"x\" is greater than 1\nend", "a.feature(3)")]
    [InlineData("define [a] as 1\nregister callback \"Part\" when [a.Title] is 1\nlog 1\nScenario: \"Part\" log 1", "a.feature(3)")]
    [InlineData("define [a] as 1\nregister callback \"Part\" when [a] is greater than 1\ndefine [a] as \"x\"\nwait 2 frames\n"
        + "Scenario: \"Part\" log 1", "a.feature(3)")]
    [InlineData("define [a] as 1\ndefine [b] as [a.Title] [a.Name]\nlog [b]", "a.feature(4) a.feature(4)")]
    [InlineData("define 1 as 2\nlog 1\ndefine 3 as 4", "a.feature(2) a.feature(4)")]
    [InlineData("log 1\nscenario \"slips.Part\"", "slips.feature(2) slips.feature(3)")]
    [InlineData("log 1\nregister callback \"slips.Part\" when 1 is 1", "slips.feature(2) slips.feature(3)")]
    [InlineData("log 1\nscenario \"typo.Part\"", "typo.feature(2)")]
    public void Each_error_is_reported_once_with_only_its_own_line(string steps, string places)
    {
        // This file can be parsed, and both of its defines fail when played, so two places are
        // expected. The file below can't be parsed, so only its misspelt line is.
        Write("Scenario: \"Part\"\ndefine 1 as 2\ndefine 3 as 4", "features/slips.feature");
        Write("Scenario: \"Part\"\nlgo 1", "features/typo.feature");
        Assert.Equal(places, FindPlaces(Play(steps)));
        // In the results file, a failure begins with the step's place, unless the step's script can't be parsed.
        var failure = Regex.Replace((string)ReadResults().Descendants("failure").First(), @"\[(\d+)\]: ", ".feature($1): ");
        // A failure's text holds the step's place and then the report, so the same place can occur
        // twice. Distinct keeps the order of first occurrence, so the order of the places is still
        // compared.
        Assert.Equal(places.Split(' ').Distinct(), FindPlaces(failure).Split(' ').Distinct());
    }

    /// <summary>
    /// Joins places in the order of the report, with repetitions, so that an error reported twice
    /// makes a test fail. Slashes and dots belong to the place, as in ../defines/names.feature(1).
    /// A report without places gives an empty text.
    /// </summary>
    static string FindPlaces(string report) => string.Join(' ', Regex.Matches(report, @"[\w./]+\(\d+\)"));

    /// <summary>
    /// These texts are written without Play's extra header, so lines count from the text's own
    /// first line.
    /// </summary>
    [Theory]
    [InlineData("Tset Scenario: \"A\"\nlog 1\n", 1)]
    [InlineData("Test Scenario: \"A\"\nlog 1\nprss button \"x\"\nTest Scenario: \"B\" log 2", 3)]
    [InlineData("Test Scenario: \"A\"\nlog 1\npress buton \"x\"", 3)]
    [InlineData("Feature: \"F\"\nTest Scenario: \"A\" log 1", 1)]
    [InlineData("Test Scenario: \"A\"\nwait -3 frames", 2)]
    [InlineData("Test Scenario: \"A\"\nlog 1 %", 2)]
    public void A_misspelt_word_fails_all_tests_of_its_file(string text, int line)
    {
        Write(text);
        // A file that can't be parsed is listed as a single test with an empty name. That is why
        // the path ends in a dot and the file is played by an empty name.
        Assert.Equal("a.", Assert.Single(Trialwick.ListTests(folder)).ScenarioPath);
        var complaint = PlayFile("");
        Assert.StartsWith($"a.feature({line}): ", complaint);
        // The report names the tests whose headers could still be read. In the row with "Tset"
        // there is none, so no list is expected.
        if (!text.StartsWith("Tset")) Assert.EndsWith(text.Contains("\"B\"") ? "\nNot played: A, B" : "\nNot played: A", complaint);
    }

    /// <summary>
    /// The rows choose tests by a tag, by a dot and by a configuration. The tags in a broken file
    /// can't be relied on, so the file takes part in each of these runs as a failed test.
    /// </summary>
    [Theory]
    [InlineData("@x")]
    [InlineData(".")]
    [InlineData("some")]
    public void An_unreadable_file_fails_every_run_that_might_include_its_tests(string name)
    {
        Write("@x Test Scenario: \"Good\" log 1", "features/good.feature");
        Write("@x Test Scenario: \"Bad\"\nlgo 1");
        Directory.CreateDirectory(Path.Combine(folder, "configs"));
        Write("Testrun Config: \"some\" tags @x", "configs/config.feature");
        using (var runner = Run(name))
        {
            // The broken file's entry comes first, and the readable file's test is still played
            // and passes.
            Assert.Equal([TrialwickStepState.Failed, TrialwickStepState.Passed], runner.Tests.Select(static test => test.State));
            Assert.StartsWith("a.feature(2): ", runner.Report);
        }
        // A run that names a test in another file can't include the broken one, so it passes.
        using (var runner = Run("good.Good")) Assert.True(runner.HasPassed);
    }

    /// <summary>A step's class names its grammar rule as a type argument, and nothing else connects the two.</summary>
    [Theory]
    [InlineData(typeof(GameGrammarParser.Trialwick_stepContext))]
    [InlineData(typeof(GameGrammarParser.Game_stepContext))]
    [InlineData(typeof(GameGrammarParser.Trialwick_conditionalContext))]
    [InlineData(typeof(GameGrammarParser.Game_conditionalContext))]
    public void Every_step_and_condition_of_the_grammar_has_a_class_that_runs_it(Type rule) => Assert.All(rule.GetMethods()
        .Select(static method => method.ReturnType).Where(static type => type.DeclaringType == typeof(GameGrammarParser)),
        static type => Assert.True(TrialwickVisitor.Knows(type), type.Name));

    /// <summary>The configuration also names a set-up scenario. It is played before each test, and if it fails, the test fails.</summary>
    [Fact]
    public void A_run_configuration_selects_tests_by_their_tags()
    {
        // "One" only passes if the constant from the defines folder is loaded and the set-up has
        // run before it, since [ready] comes from there and takes its value from [x].
        Write("@a Test Scenario: \"One\" test [x] is 1 test [ready] is 1\n@a Test Scenario: \"Two\" log error \"no\"\n@b Test Scenario: \"Three\" log 3\n"
            + "Scenario: \"Ready\" define [ready] as [x]");
        Write("define [x] as 1", "defines/x.feature");
        Directory.CreateDirectory(Path.Combine(folder, "configs"));
        Write("Testrun Config: \"a.*\" tags @a @c SPECIFICATION \"a.Ready\"", "configs/config.feature");
        using (var runner = Run("All"))
        {
            Assert.Equal(["One [a]", "Two [a]"], runner.Tests.Select(static test => test.Name));
            Assert.Equal([TrialwickStepState.Passed, TrialwickStepState.Failed], runner.Tests.Select(static test => test.State));
            Assert.Equal("a.feature(2): no", runner.Report);
        }
        var suite = ReadResults().Element("testsuite")!;
        Assert.Equal(("2", "1"), ((string)suite.Attribute("tests")!, (string)suite.Attribute("failures")!));
        Assert.Contains("a[2]: log error \"no\"\na.feature(2): no", (string)suite.Descendants("failure").Single());
        // A set-up that can't be found doesn't fail the run, whether the name lacks its file, the
        // file doesn't exist or the file has no such scenario.
        foreach (var missing in (string[])["Ready", "gone.Ready", "a.Gone"])
        {
            Write($"Testrun Config: \"all\" tags @b SPECIFICATION \"{missing}\"", "configs/config.feature");
            using var runner = Run("all");
            Assert.True(runner.HasPassed, missing);
        }
        // The chosen test "Three" has no failing step of its own, so its failure can only come
        // from the set-up.
        Write("Testrun Config: \"all\" tags @b SPECIFICATION \"a.Two\"", "configs/config.feature");
        using (var runner = Run("all")) Assert.Equal(TrialwickStepState.Failed, Assert.Single(runner.Tests).State);
        Write("Testrun Cnofig: \"all\" tags @b", "configs/config.feature");
        using (var runner = Run("all")) Assert.StartsWith("../configs/config.feature(1)", runner.Report);
        // Even a run that found no tests writes a results file, so the earlier run's results don't
        // remain.
        Assert.Equal("0", ReadResults().Attribute("tests")!.Value);
        Write("Testrun Config: \"all\" tags @gone @old", "configs/config.feature");
        // Tags that match nothing are reported. Otherwise a misspelt tag would look like a passed
        // run.
        using (var runner = Run("all")) Assert.Equal("No test has a tag of all: @gone @old", runner.Report);
        Write("Scenario: \"Ready\"\nlgo 1", "features/typo.feature");
        Write("Testrun Config: \"all\" tags @a SPECIFICATION \"typo.Ready\"", "configs/config.feature");
        using (var runner = Run("all")) Assert.Equal("typo.feature(2)", FindPlaces(runner.Report));
        Assert.All(ReadResults().Descendants("failure"), static failure => Assert.StartsWith("typo.feature(2)", (string)failure));
    }

    /// <summary>
    /// Reads the file anew at each call, so it shows the latest run that has ended.
    /// </summary>
    XElement ReadResults() => XElement.Load(Path.Combine(folder, "output", "results.xml"));

    /// <summary>Other programs only read the results file, and would take the earlier run's results for this run's.</summary>
    [Fact]
    public void A_run_fails_if_it_cannot_replace_the_results_of_an_earlier_run()
    {
        Write("Test Scenario: \"S\" log 1");
        using (var runner = Run("a.S")) Assert.True(runner.HasPassed);
        // The first run has left a results file, and FileShare.None keeps others from opening it.
        // The runner is disposed before the file is released, so the file stays locked for the
        // whole second run.
        using (File.Open(Path.Combine(folder, "output", "results.xml"), FileMode.Open, FileAccess.Read, FileShare.None))
        using (var runner = Run("a.S"))
        {
            Assert.Equal("results.xml is an earlier run's, and can't be replaced", runner.Report);
            Assert.False(runner.HasPassed);
        }
    }

    [Fact]
    public void Callbacks_registered_by_the_set_up_scenario_stay_active_until_the_test_ends()
    {
        // In "One", [n] goes from 1 to 2 only if the set-up's callback is still active after the
        // set-up has ended. "One" then registers a callback for 3. In "Two", [n] must stay 3,
        // which shows that this callback ended with its test.
        Write("""
            @x Test Scenario: "One" define [n] as 1 wait 2 frames test [n] is 2 register callback "Answer" when [n] is 3
            @x Test Scenario: "Two" define [n] as 3 wait 2 frames test [n] is 3
            Scenario: "Ready" define [n] as 1 register callback "Answer" when [n] is 1 wait 2 frames test [n] is 2
            Scenario: "Answer" define [n] as 2
            """);
        Directory.CreateDirectory(Path.Combine(folder, "configs"));
        Write("Testrun Config: \"all\" tags @x SPECIFICATION \"a.Ready\"", "configs/config.feature");
        using var runner = Run("all");
        Assert.Equal("", runner.Report);
    }

    [Fact]
    public void An_error_while_the_game_starts_fails_the_first_test()
    {
        Write("@x Test Scenario: \"First\" log 1\n@x Test Scenario: \"Second\" log 1");
        using var runner = CreateRunner();
        runner.Start("@x");
        // The error comes after Start but before the first frame, when no step is running yet. It
        // counts against "First", although that test's own step succeeds.
        EngineLog.Error("broken");
        while (!runner.IsDone) Engine.Frame();
        Assert.Equal([TrialwickStepState.Failed, TrialwickStepState.Passed], runner.Tests.Select(static test => test.State));
    }

    /// <summary>If the run didn't end by itself, the machine that runs the tests would end it, and there would be no results.</summary>
    [Fact]
    public void A_run_that_takes_too_long_skips_the_remaining_tests()
    {
        Write("@x Test Scenario: \"Slow\" wait 28 minutes\n@x Test Scenario: \"Late\" log 1");
        using var runner = Run("@x");
        // The slow test may finish and passes. Only the test that hasn't begun is skipped, and
        // that alone is enough to make the run fail.
        Assert.Equal([TrialwickStepState.Passed, TrialwickStepState.Skipped], runner.Tests.Select(static test => test.State));
        Assert.False(runner.HasPassed);
        Assert.Equal("The run took too long: 1 of 2 tests were left out", runner.Report);
        Assert.Contains("<waived message=\"Test was skipped\"", File.ReadAllText(Path.Combine(folder, "output", "results.xml")));
    }

    [Theory]
    [InlineData(9, "a.feature(2): The run was broken off")]
    [InlineData(0, "The run was broken off")]
    public void An_interrupted_run_reports_the_interruption_and_saves_its_log(int frames, string report)
    {
        Write("Test Scenario: \"S\" log \"begun\"\nwait 28 minutes");
        // There is no using here, because the report is read after Dispose, and disposing the
        // runner early is the interruption itself.
        var runner = CreateRunner();
        runner.Start("a.S", TestCompleteAction.QuitApp);
        if (frames > 0) for (var i = 0; runner.ActiveTest?.ScenarioYield == null || i < frames; i++) Engine.Frame();
        runner.Dispose();
        Assert.Equal(report, runner.Report);
        if (frames > 0) Assert.Contains("a[1]: begun", File.ReadAllText(Path.Combine(folder, "output", "logs.txt")));
    }

    /// <summary>The callback may have been registered by the test, by a scenario that the test played, or by the set-up.</summary>
    [Theory]
    [InlineData("register callback \"Answer\" when [n] is 1", "")]
    [InlineData("scenario \"Ready\"", "")]
    [InlineData("", "SPECIFICATION \"a.Ready\"")]
    public void The_results_file_names_the_step_that_failed_in_a_callback(string begin, string setup)
    {
        Write($"""
            @x Test Scenario: "S" {begin} define [n] as 1 wait 9 frames
            Scenario: "Ready" register callback "Answer" when [n] is 1
            Scenario: "Answer" log error "here"
            """);
        Directory.CreateDirectory(Path.Combine(folder, "configs"));
        Write($"Testrun Config: \"all\" tags @x {setup}", "configs/config.feature");
        using var runner = Run("all");
        Assert.StartsWith("a[3]: log error \"here\"", (string)ReadResults().Descendants("failure").Single());
    }

    [Fact]
    public void A_token_that_is_assigned_to_itself_is_reported_even_in_a_skipped_branch()
    {
        // The condition is false, so the define is never played. The warning must therefore come
        // from checking the script, and it goes to the test's log.
        Write("Test Scenario: \"S\" if 1 is 2 define [x] as [x] end");
        using var runner = Run("a.S");
        Assert.Contains(runner.Tests[0].Logs, static entry => entry is { IsWarning: true, Log: "Cannot assign token x to itself" });
    }

    /// <summary>
    /// Unlike PlayFile, this accepts whatever Start does, and checks only that the run ends. The
    /// caller disposes the runner.
    /// </summary>
    TrialwickTestRunner Run(string name)
    {
        var runner = CreateRunner();
        runner.Start(name);
        for (var i = 0; i < 3000 && !runner.IsDone; i++) Engine.Frame();
        Assert.True(runner.IsDone);
        return runner;
    }

    [Fact]
    public void Scenarios_can_play_other_scenarios_and_use_constants()
    {
        // Constants are read from .feature and .txt files alike, so one of each is written.
        Write("define [who] as \"Ann\"", "defines/names.feature");
        Write("define [where] as \"Here\"", "defines/places.txt");
        // "Part" changes [who], and the scenario that played it must see the new value. Only "S"
        // is listed as a test, because "Part" lacks the word Test.
        Write("Scenario: \"Part\" test [who] is \"Ann\" test [where] is \"Here\" define [who] as \"Bob\"\n@x @y Test Scenario: \"S\" scenario \"Part\" test [who] is \"Bob\"");
        Assert.Equal("a.S", Assert.Single(Trialwick.ListTests(folder)).ScenarioPath);
        Assert.Equal("", PlayFile());
        Write("define [who] sa \"Ann\"", "defines/names.feature");
        Assert.Equal("../defines/names.feature(1)", FindPlaces(PlayFile()));
        // With the first broken file gone, the places below can only come from places.txt.
        File.Delete(Path.Combine(folder, "defines/names.feature"));
        // The first mistake can't be parsed, the second defines something that isn't a token, and
        // the third refers to itself. Each must be reported at the constant's own file and line.
        foreach (var mistake in (string[])["define [where] sa 1", "define 1 as 2", "define [where] as [where]"])
        {
            Write(mistake, "defines/places.txt");
            Assert.Equal("../defines/places.txt(1)", FindPlaces(PlayFile()));
        }
    }

    [Fact]
    public void Each_test_plays_its_own_steps_even_if_other_scenarios_have_the_same_name()
    {
        Write("""
            @x Test Scenario: "Part" scenario "Part" log error "own " [n]
            Scenario: "Part" define [n] as 1
            @x Test Scenario: "Same" log 1
            @x Test Scenario: "Same" log error "second"
            @x Test Scenario: "Level 1.5" log 1
            """);
        using var runner = Run("@x");
        Assert.Equal("a.feature(1): own 1\na.feature(4): second", runner.Report);
        Assert.Equal(TrialwickStepState.Passed, runner.Tests[^1].State);
    }

    [Fact]
    public void A_script_can_be_played_from_memory_without_a_file()
    {
        // The bytes begin with a byte order mark, which the parser must skip, and the umlaut shows
        // that they are decoded as UTF-8. Without a file, the report uses the name Bytes.
        var test = Trialwick.CreateFeatureCommandFromBytes(
            "\uFEFFTest Scenario: \"S\" scenario \"Part\" log error [n]\nScenario: \"Part\" define [n] as \"Grün\""u8.ToArray()).Single();
        using var runner = CreateRunner();
        runner.InputRecorderRun(test);
        while (!runner.IsDone) Engine.Frame();
        Assert.Equal("Bytes.feature(1): Grün", runner.Report);
    }

    /// <summary>
    /// Such a file is valid and yields nothing, whereas a file that can't be parsed yields one
    /// failing test.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("// Nothing yet")]
    public void A_file_without_scenarios_contains_no_tests(string text)
    {
        Write(text);
        Assert.Empty(Trialwick.ListTests(folder));
    }

    [Fact]
    public void An_error_in_the_game_fails_the_running_scenario_but_not_the_next()
    {
        Write("Test Scenario: \"S\" wait 5 frames");
        Assert.Equal("a.feature(1): broken", PlayFile(meanwhile: static () => EngineLog.Error("broken")));
        // The second run has a new runner, and the error logged during the first must not reach
        // it.
        Assert.Equal("", PlayFile());
    }

    /// <summary>An error in a step's last frame is attributed to that step, although the test only receives it in the next frame.</summary>
    [Fact]
    public void The_report_of_an_error_in_the_game_names_the_step_that_was_running()
    {
        Write("Test Scenario: \"S\" wait 2 frames\nwait 2 frames");
        for (var frame = 1; frame <= 4; frame++)
        {
            var left = frame;
            Assert.Equal(
                $"a.feature({(frame + 1) / 2}): broken", PlayFile(meanwhile: () => new SceneObject("Broken").Add<Breaks>().In = left));
        }
    }

    sealed class Breaks : Component
    {
        /// <summary>
        /// Frames left until the error. It has to be set to at least 1 before the first update, and
        /// the error is logged once, since the count then goes on below zero.
        /// </summary>
        public int In;
        protected override void OnUpdate()
        {
            if (--In == 0) EngineLog.Error("broken");
        }
    }
}
