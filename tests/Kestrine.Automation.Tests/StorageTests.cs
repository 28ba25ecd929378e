using System.Collections;
using System.Collections.Concurrent;
using System.IO.Compression;
using System.Net;
using System.Text;
using Vantor;
using Vantor.Platforms;

namespace Kestrine.Automation.Tests;

/// <summary>A run whose tests come from a storage, and whose results go there, and to a service that lists them.</summary>
public sealed class StorageTests : IDisposable
{
    readonly HeadlessPlatform platform = new();
    readonly string folder = Directory.CreateTempSubdirectory().FullName;
    readonly HttpListener listener;
    readonly string address;
    readonly ConcurrentQueue<(string Asked, string Authorization, string Body)> heard = new();
    byte[] data = [];
    bool refuses;

    public StorageTests()
    {
        listener = FreePort.Listen(out address);
        address = address.TrimEnd('/');
        BackgroundServer.Run(Serve);
        Engine.Start(platform);
        Time.Step = 1;
    }

    public void Dispose()
    {
        Engine.Shutdown();
        platform.Dispose();
        listener.Close();
        Directory.Delete(folder, recursive: true);
    }

    async Task Serve()
    {
        while (true)
        {
            var context = await listener.GetContextAsync();
            var (request, path) = (context.Request, context.Request.Url!.PathAndQuery);
            using StreamReader body = new(request.InputStream);
            heard.Enqueue(($"{request.HttpMethod} {path}", request.Headers["Authorization"] ?? "", await body.ReadToEndAsync()));
            if (refuses) context.Response.StatusCode = 500;
            context.Response.Close(path.StartsWith("/signed/data") ? data
                : Encoding.UTF8.GetBytes(path.StartsWith("/s3/")
                    ? $"{address}/signed/{path.Split('?')[0].Split('/')[^1]}?key=secret"
                    : "{\"id\": 7}"), willBlock: false);
        }
    }

    sealed class Defines : TrialwickDefines
    {
        public string Address = "";
        public override string APP_VERSION => "1";
        public override string ENVIRONMENT_ENDPOINT => "prod";
        public override string AUTOMATED_TESTING_QWG_TOKEN => "storage token";
        public override string TESTMO_TOKEN => "service token";
        public override string TESTMO_PROJECT_ID => "1";
        public override string AWS_PROJECT_NAME => "kestrine";
        public override string StorageProxy => Address;
        public override string PublicResults => "";
        public override string TestmoUrl => Address + "/api/v1/";
    }

    TrialwickTestRunner Run(string name = "all")
    {
        var container = Trialwick.CreateTrialwickDiContainer(folder, Path.Combine(folder, "output"));
        container.Rebind<TrialwickBootstrapper>().From<NoGame>();
        container.Rebind<TrialwickDefines>().FromInstanceInjected(
            new Defines { Address = address, TrialwickDirectory = folder, OutputDirectory = Path.Combine(folder, "output") });
        TrialwickTestRunner runner = new(container);
        runner.Start(name);
        while (!runner.IsDone) Engine.Frame();
        return runner;
    }

    static byte[] Pack(params (string Name, string Text)[] files)
    {
        using MemoryStream stream = new();
        using (ZipArchive zip = new(stream, ZipArchiveMode.Create))
            foreach (var (name, text) in files)
            {
                using StreamWriter writer = new(zip.CreateEntry(name).Open());
                writer.Write(text);
            }
        return stream.ToArray();
    }

    static readonly (string, string) config = ("configs/config.feature", "Testrun Config: \"all\" tags @x");

    [Fact]
    public void Tests_are_downloaded_from_the_storage_and_results_are_uploaded_to_it()
    {
        data = Pack(config, ("metadata.json", "{\"gameid\": \"trialwick\"}"),
            ("features/a.feature", "@x Test Scenario: \"One\" log \"Grün\"\n@x Test Scenario: \"Two\" log error \"<no>\u0001\""));
        using var runner = Run();
        Assert.Equal(2, runner.Tests.Count);
        Assert.Equal("a.feature(2): <no>\u0001", runner.Report);
        var session = heard.First(static each => each.Asked.EndsWith("metadata.json?redirect=false")).Asked.Split('/')[^2];
        string[] expected =
        [
            "GET /s3/qwg-shared-automated-test-data/kestrine//prod/data.zip?redirect=false", "GET /signed/data.zip?key=secret",
            Upload("metadata.json"), "PUT /signed/metadata.json?key=secret",
            "POST /api/v1/projects/1/automation/runs", "POST /api/v1/automation/runs/7/threads",
            "POST /api/v1/automation/runs/threads/7/append", "POST /api/v1/automation/runs/threads/7/append",
            "POST /api/v1/automation/runs/threads/7/complete", "POST /api/v1/automation/runs/7/complete",
            Upload("results.xml"), "PUT /signed/results.xml?key=secret", Upload("logs.txt"), "PUT /signed/logs.txt?key=secret",
        ];
        Assert.Equal(expected, heard.Select(static each => each.Asked));
        Assert.All(heard, static each => Assert.Equal(
            each.Asked.Contains("/s3/") ? "storage token" : each.Asked.Contains("/api/") ? "Bearer service token" : "",
            each.Authorization));
        Assert.Equal(["passed", "failed"], heard.Where(static each => each.Asked.EndsWith("append"))
            .Select(static each => System.Text.Json.JsonDocument.Parse(each.Body)
                .RootElement.GetProperty("tests")[0].GetProperty("status").GetString()));
        System.Xml.Linq.XElement.Parse(heard.First(static each => each.Asked.StartsWith("PUT /signed/results")).Body);
        var log = heard.First(static each => each.Asked.StartsWith("PUT /signed/logs")).Body;
        Assert.Contains("Grün", log);
        Assert.DoesNotContain("token", log);
        Assert.DoesNotContain("secret", log);

        string Upload(string file) => $"PUT /s3/qwg-device-automation-testmo-prod/kestrine/{session}/{file}?redirect=false";
    }

    /// <summary>A person who starts a run by hand must see the tests that the storage holds.</summary>
    [Fact]
    public void The_tests_of_a_configured_storage_are_listed()
    {
        data = Pack(config, ("features/a.feature", "@x Test Scenario: \"One\" log 1"));
        var app = DiContext.Create<DiContext>("app").Container;
        new AutomationFeature().BindApp(app);
        var runs = app.Resolve<Game.Developer.ITestRuns>()!;
        Environment.SetEnvironmentVariable("TRIALWICK_STORAGE", address);
        try
        {
            for (var reading = Routine.Start(runs.Refresh()); !reading.IsDone;) Engine.Frame();
        }
        finally { Environment.SetEnvironmentVariable("TRIALWICK_STORAGE", null); }
        Assert.Equal(["all", "a.One"], runs.Names);
        Assert.InRange(runs.CreationTime, DateTime.UtcNow.AddMinutes(-5), DateTime.UtcNow.AddMinutes(1));
    }

    /// <summary>The local tests stay unchanged, and nothing is written outside the folder for downloads.</summary>
    [Theory]
    [InlineData("refused")]
    [InlineData("damaged")]
    [InlineData("leading out")]
    public void A_run_plays_only_local_tests_and_fails_if_the_downloaded_data_is_unusable(string trouble)
    {
        foreach (var (name, text) in ((string, string)[])[config, ("features/a.feature", "@x Test Scenario: \"Here\" log 1")])
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Path.Combine(folder, name))!);
            File.WriteAllText(Path.Combine(folder, name), text);
        }
        refuses = trouble == "refused";
        data = trouble == "leading out" ? Pack(config, ("../../escaped", "x")) : [1, 2, 3];
        using var runner = Run();
        Assert.Equal(("Here [x]", TrialwickStepState.Passed), (Assert.Single(runner.Tests).Name, runner.Tests[0].State));
        Assert.False(runner.HasPassed);
        Assert.Contains("Failed", runner.Report);
        Assert.False(File.Exists(Path.Combine(platform.DataFolder, "escaped")));
    }

    [Fact]
    public void A_typo_in_a_scenarios_file_is_reported_with_its_line()
    {
        data = Pack(config, ("features/a.feature", "Test Scenario: \"One\"\n  log 1\n  lgo 2"));
        using var runner = Run("a.One");
        Assert.False(runner.HasPassed);
        Assert.Contains("a.feature(3)", runner.Report);
    }

    [Theory]
    [InlineData("abc", "1099313834")]
    public void The_key_that_identifies_a_test_in_reports_never_changes(string text, string key) =>
        Assert.Equal(key, TrialwickTestmoReporter.GetKey(text));
}

/// <summary>Starts no game, for scripts that need none.</summary>
sealed class NoGame : TrialwickBootstrapper
{
    protected override bool HasCanvas => true;
    protected override IEnumerator EnsureGameBootstrapped() { yield break; }
    protected override IEnumerator EnsureGameRestartedForTest() { yield break; }
}
