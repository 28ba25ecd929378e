using System.Globalization;
using System.Security.Cryptography.X509Certificates;
using Kestrine.Peer;
using Kestrine.Peer.IntegrationTests;
using Kestrine.Tests;
using Vantor;
using Vantor.Platforms;
using LogEntry = Quillon.Base.Logging.LogEntry;
using Quillon.Base.Logging;

var options = args;
string? After(string option) => Array.IndexOf(options, option) is >= 0 and var at && at + 1 < options.Length ? options[at + 1] : null;
int PortAfter(string option) => int.Parse(After(option) ?? "0", CultureInfo.InvariantCulture);

if (args.Contains("--help"))
{
    Console.WriteLine("""
        Peer [OPTION…]: a small server for the game, on this machine only. It goes on until its input ends or says "quit".
        --port N            where games connect; any free port without it
        --web-port N        where files are fetched; any free port without it
        --data FOLDER       the players, and what games download in its folder "bundles"; without it, both end with the process
        --content FOLDER    another library than the game's own, baked elsewhere: players are sent what differs
        --certificate FILE  speaks TLS with this PKCS #12 file
        --their-time        the time is that of the player's last command: for lives that are lived fast
        --account-service   players can sign in with the parent firm's account service
        --debug             allows cheats
        --as-shipped        sells nothing for money and shows no ads, like the game without a server
        http://…            nothing of all that: runs one command of a test of the rules, sent to this address
        """);
    Console.WriteLine(FaultInjection.Help);
    Console.WriteLine("""
        leave             ends the server, but not the process; after it,
        anew              begins another here. Tabs stand before options: --data, --debug and --their-time
        """);
    return 0;
}

// The process that started this one reads only the answers, so the log goes to standard error.
var answers = Console.Out;
Console.SetOut(Console.Error);

// Files that are deleted after a test needn't be flushed to the disk.
SafeFile.OutlivesPowerCuts = false;
using HeadlessPlatform platform = new();
Engine.Start(platform);
Logger.Init([new WarningLogger()]);
if (After("--content") is { } content) Assets.ContentFolder = Path.GetFullPath(content);
// This must run before any database is read.
if (!args.Contains("--as-shipped")) MoneyConfiguration.Apply();
MorvicEnvironment.IsOnServer = true;
if (args.Contains("--account-service")) AccountService.Offer();
// Loads all databases before several threads ask for them at once.
foreach (var handle in Config.AllConfigHandles) handle.GetData();

if (args is [['h', 't', 't', 'p', ':', ..] address])
{
    Console.SetOut(answers);
    new MorvicRemoteIntegrationTestServer<KestrineIntegrationTestState>(new KestrineIntegrationTest(new())).StartServer(address);
    return 0;
}

PeerHost host;
Gateway gateway;
Begin();
// Tests write UTF-8, but Windows would decode it with an old terminal's code page.
if (Console.IsInputRedirected) Console.SetIn(new StreamReader(Console.OpenStandardInput()));
while (Console.ReadLine() is { } line && line != "quit")
    try
    {
        if (line.Split('\t') is ["anew", .. var more])
        {
            options = more;
            Begin();
            continue;
        }
        if (line == "leave") Leave();
        answers.WriteLine(line == "leave" || host.FaultInjection.TryRead(line) ? "ok" : $"unknown: {line}");
    }
    catch (Exception e) { answers.WriteLine($"{line}: {e.Message.ReplaceLineEndings(" ")}"); }
return 0;

void Begin()
{
    MorvicEnvironment.IsDebug = options.Contains("--debug");
    host = new(Path.GetFullPath(After("--data") ?? platform.DataFolder), PortAfter("--web-port"), options.Contains("--their-time"));
    host.FaultInjection.Say = answers.WriteLine;
    Downloads.Offer(host);
    gateway = new(host, PortAfter("--port"),
        After("--certificate") is { } file ? X509CertificateLoader.LoadPkcs12FromFile(file, null) : null);
    // The tests read these numbers.
    answers.WriteLine($"port {gateway.Port}");
    answers.WriteLine($"web {host.Web.Port}");
}

void Leave()
{
    gateway.Dispose();
    host.Dispose();
    Downloads.Withdraw();
}

/// <summary>Prints only warnings and errors, since the rules log a lot.</summary>
sealed class WarningLogger : ILogHandler
{
    public void Init() { }
    public void Destroy() { }

    public void HandleLog(int entryIndex, LogEntry entry)
    {
        if (entry.level >= LogLevel.Warn) Console.Error.WriteLine($"{entry.level} {entry.channel} {entry.message}");
    }
}
