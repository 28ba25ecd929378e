using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Kestrine;
using Kestrine.Game.App;
using Kestrine.Game.Configuration;
using Kestrine.Game.Delivery;
using Kestrine.Game.Server;
using Kestrine.Screens.DeepLinks;
using Kestrine.Screens.Shell;
using Quillon.Base.Logging;
using Quillon.Base.Signals;
using Vantor;
using Vantor.Desktop;
using Vantor.Platforms;

static int Explain(string fault)
{
    LogConsole.WriteLine(Console.Error, $"{fault} What there is, ./play --help tells.");
    return 2;
}

if (!Options.TryRead(args, out var options, out var mistake)) return Explain(mistake);
if (options["--help"])
{
    Console.WriteLine(Options.Help);
    return 0;
}
var song = options.ValueOf("--song");
var link = options.ValueOf("--link");
var data = options.ValueOf("--data");
// Test farms can name the scenario in an environment variable, and need no options.
var farmRun = Environment.GetEnvironmentVariable("TRIALWICK_CONFIG") is { Length: > 0 } wanted ? wanted : null;
var scenario = options.ValueOf("--scenario") ?? farmRun;
// A scenario plays as a new player, and would overwrite the saves in the --data folder.
if (scenario is not null && data is not null) return Explain("A scenario plays in a folder of its own: leave --data out.");
var server = options.ValueOf("--server");
var services = server is null ? null : ServerServices.TryUse(server);
if (server is not null && services is null) return Explain($"\"{server}\" isn't a HOST:PORT.");
if (link is not null && !RewardLinks.TryReceive(link)) return Explain($"\"{link}\" is no link to a reward.");
if (options["--charts"]) AppConfig.AppStartup = AppConfig.AppStartupType.Beatmapping;
// --until-drawn plays as a new player and ends at the home screen, which a link's rewards would cover.
if (options["--until-drawn"] && (data is not null || link is not null || scenario is not null || options["--charts"] || options["--bot"]))
    return Explain("--until-drawn starts in a folder of its own and ends at home: leave --data, --link, --scenario, --charts and --bot out.");
var isForDevelopers = options["--dev"] || options["--charts"] || options["--bot"] || scenario is not null;

Scaling.ForcedLevel = options.ValueOf("--quality");
if (services is not null) GameStart.Services = services;

#if DEBUG
SignalValidator.EnableLeakValidationLogging();
SignalValidator.EnableMultiAddValidationLogging();
#endif

// Prints why the game can't start, and shows it in a message box for players who started it without a terminal. Automatic runs have no
// message box, since it would wait to be closed.
int Refuse(string text, int code)
{
    LogConsole.WriteLine(Console.Error, text);
    if (farmRun is null && !options["--headless"] && !options["--until-drawn"]) DesktopPlatform.ShowError("Kestrine", text);
    return code;
}

if (song is null) GameStart.ReadAhead();
// Looks for missing or damaged files in the background, since the window would open too late otherwise.
var fault = Task.Factory.StartNew(ShippedFiles.FindFault, TaskCreationOptions.LongRunning);
int RefuseFault() => Refuse($"Kestrine can't start.\n{fault.Result}", 3);

var watch = options["--until-drawn"] ? new StartCheck(awaitsSong: song is not null) : null;

// The assemblies that a method uses are loaded when it is called. These methods keep the developer tools from being loaded for players.
[MethodImpl(MethodImplOptions.NoInlining)]
static void BeginWithTools() =>
    DeveloperRun.Begin(typeof(Kestrine.Workshop.Bots.Bot).Assembly, typeof(Kestrine.Automation.Running.Trialwick).Assembly);

[MethodImpl(MethodImplOptions.NoInlining)]
static void OpenChartsToNetwork() => Kestrine.Workshop.ChartLink.ReaperService.IsOpenToNetwork = true;

[MethodImpl(MethodImplOptions.NoInlining)]
static void BeginBot() => Kestrine.Workshop.Bots.BotsFeature.Start(new());

[MethodImpl(MethodImplOptions.NoInlining)]
static Func<bool> BeginScenario(string name, bool isWatched) =>
    Kestrine.Automation.Running.TrialwickTestRunnerStarter.Start(name, isWatched);

Func<bool>? hasPassed = null;
// Scenarios and --until-drawn play as a new player, in a temporary folder: the player's own saves stay untouched.
var scratch = scenario is not null || watch is not null ? Directory.CreateTempSubdirectory("kestrine").FullName : null;
data ??= scratch;

void Begin()
{
    // Overwrites the stored online mode, since the last run may have had another kind of server, or none.
    AppProfile.SetupStartup();
    if (isForDevelopers) BeginWithTools();
    if (isForDevelopers && options["--from-network"]) OpenChartsToNetwork();
    GameLogging.Initialise();
    if (scenario is not null) hasPassed = BeginScenario(scenario, isWatched: farmRun is null);
    watch?.Start();
    if (song is null) GameStart.Open();
    else GameStart.PlaySong(song);
    if (options["--bot"]) BeginBot();
}

// SIGINT, SIGTERM and SIGHUP quit the game normally, so everything is saved. If no game is running, they end the process at once, even
// while a message is open.
void End(PosixSignalContext signal)
{
    signal.Cancel = Engine.IsRunning;
    Engine.Quit();
}
using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, End);
using var terminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, End);
// The terminal was closed.
using var hangUp = PosixSignalRegistration.Create(PosixSignal.SIGHUP, End);

if (options["--headless"] && scenario is not null)
{
    // Draws without a window, since scenarios save screenshots.
    using DesktopPlatform platform = new(new() { Offscreen = true, Width = 1080, Height = 1920, DataFolder = data! });
    Engine.Run(platform, Begin);
}
else if (options["--headless"] && watch is null)
{
    if (fault.Result is not null) return RefuseFault();
    try { data = data is null ? null : Directory.CreateDirectory(data).FullName; }
    catch (Exception e) when (e is IOException or UnauthorizedAccessException)
    {
        return Explain($"--data {data} can't be used: {e.Message}");
    }
    using var platform = new HeadlessPlatform(dataFolder: data);
    Engine.Run(platform, Begin);
}
else
{
    var folder =
        data is not null ? Path.GetFullPath(data)
        : !isForDevelopers ? DesktopPlatform.UsualDataFolder
        : Path.Combine(Path.GetDirectoryName(Path.TrimEndingDirectorySeparator(DesktopPlatform.UsualDataFolder))!, "Kestrine-dev");
    using SingleInstance only = new(folder);
    switch (only.ClaimOrAskOther(link, out var cantSave))
    {
        case false: return Refuse($"Kestrine can't start: another program uses {folder}.", 1);
        case true:
            LogConsole.WriteLine("Kestrine is running already: here is its window.");
            return 0;
    }
    // Waits for calls of a second game even before there is a window, since an impatient player may start the game twice.
    Action bringForward = static () => { };
    _ = Task.Run(() => only.Listen(() => bringForward(), static link => RewardLinks.TryReceive(link)));
    if (cantSave is not null) LogConsole.WriteLine(Console.Error, $"You can play, but nothing will be saved: {cantSave}");
    // Prepares the code that the last run used. Developers' runs don't count, since players don't need the code of the tools.
    using var warm = isForDevelopers ? null : new WarmStart(folder);
    try
    {
        using var icon = typeof(Options).Assembly.GetManifestResourceStream("icon.png");
        var isAlone = scenario is not null || watch is not null || options["--bot"];
        DesktopPlatform.Run(new() { Offscreen = options["--headless"], DataFolder = folder, Icon = icon, Notices = !isAlone }, platform =>
        {
            if (!platform.HasScreen && watch is null)
                LogConsole.WriteLine(Console.Error, "This machine has no screen. The game runs, unseen and silent, until you stop it. "
                    + "To see it, start it on a desktop, or on a virtual screen: xvfb-run ./play");
            bringForward = platform.BringForward;
            if (fault.Result is null) Engine.Run(platform, Begin);
        }, options["--one-thread"]);
        if (fault.Result is not null) return RefuseFault();
    }
    catch (PlatformNotSupportedException e)
    {
        return Refuse($"Kestrine can't start.\n{e.Message}\nA newer driver for the graphics card may help.", 1);
    }
}
if (scratch is not null)
{
    // Closes the log first, since Windows can't delete a folder that contains an open file.
    Logger.Destroy();
    HeadlessPlatform.Remove(scratch);
}
if (GameStart.Mistake is { } mistaken) return Refuse($"Kestrine can't start because of one of its templates:\n{mistaken}", 3);
return watch?.Report() == false || hasPassed?.Invoke() == false ? 1 : 0;
