using System.Runtime.InteropServices;
using System.Text.Json;
using Quillon.Base.Logging.Remote;
using Quillon.Hosting.Performance;

namespace Kestrine.Game.App;

/// <summary>Adds the player, the game's version and the state of the machine to each entry of the remote log.</summary>
public sealed class GameLogstashLogger
{
    const string ClideKey = "l_clide", ConfigVersionKey = "l_configv";

    /// <summary>The home folder, as JSON writes it. It is removed from the log, since it often contains the player's name.</summary>
    static readonly string Home = JsonEncodedText.Encode(Environment.GetFolderPath(Environment.SpecialFolder.UserProfile)).Value;

    public GameLogstashLogger(string host, int port)
    {
        LogstashLoggerSettings.DataFolder = Engine.Platform.DataFolder;
        LogstashLogger = new(new LogstashLoggerSettings
        {
            Host = host, Port = port, JsonSerializer = WriteWithoutHomeFolder, LogHistoryLength = 50, CollaterConfig = null,
            ExtraFieldsPopulator = PopulateFields,
        });
    }

    public LogstashLogger LogstashLogger { get; }

    public string? PlayerId { get; set; }
    public string? PlayerName { get; set; }
    public string? ServerHostName { get; set; }
    public string? EndPointName { get; set; }
    public int PlayerHubStatus { get; set; } = -1;
    /// <summary>Returns the player's campaign. Called on any thread that logs. Null outside of sessions.</summary>
    public Func<LocalisedCampaignTemplate?>? GetCampaign { get; set; }

    // These values are saved, since log entries before the next session are most likely about the same player.

    public string PlayerClide
    {
        get => Prefs.GetString(ClideKey);
        set => Prefs.SetString(ClideKey, value);
    }

    public string GameConfigVersion
    {
        get => Prefs.GetString(ConfigVersionKey);
        set => Prefs.SetString(ConfigVersionKey, value);
    }

    static string WriteWithoutHomeFolder(Dictionary<string, object?> fields)
    {
        var json = JsonSerializer.Serialize(fields);
        return Home.Length > 1 ? json.Replace(Home, "~") : json;
    }

    public void PopulateFields(Dictionary<string, object?> fields)
    {
        Add("game", static () => "Lumora");
        Add("id", () => PlayerId);
        Add("clide", () => PlayerClide);
        Add("profileName", () => PlayerName);
        Add("buildEnvironment", static () => AppConfig.EndPointName);
        Add("environment", () => EndPointName);
        Add("gameConfig", () => GameConfigVersion);
        Add("serverHostname", () => ServerHostName);
        Add("playerHubStatus", () => PlayerHubStatus);
        Add("clientVersion", static () => AppConfig.AppVersion);
        Add("deviceType", static () => "Desktop");
        Add("deviceModel", static () => DeviceProfile.Model);
        Add("deviceOS", static () => Engine.Platform.Facts.OperatingSystem);
        Add("platform", static () => DeviceProfile.Platform.ToString());
        Add("graphicsDeviceName", static () => Engine.Platform.Facts.GraphicsName);
        Add("systemMemorySize", static () => Engine.Platform.Facts.MemoryMegabytes);
        Add("graphicsMemorySize", static () => Engine.Platform.Facts.GraphicsMemoryMegabytes);
        Add("processorCount", static () => Environment.ProcessorCount);
        Add("processorFrequency", static () => HostProcessor.Megahertz);
        Add("processorType", static () =>
            HostProcessor.Name is { Length: > 0 } name ? name : RuntimeInformation.ProcessArchitecture.ToString());
        Add("usedHeapSize", static () => GC.GetTotalMemory(false));
        Add("totalAllocatedMemory", static () => Environment.WorkingSet);
        if (GetCampaign != null) Add("localisedCampaignId", () => GetCampaign?.Invoke()?.id);

        // A value that can't be read is left out. All other values are still sent.
        void Add(string key, Func<object?> read)
        {
            try { fields[key] = read(); }
            catch (Exception) { }
        }
    }
}
