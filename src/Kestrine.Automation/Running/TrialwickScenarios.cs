using System.Collections;
using System.IO.Compression;
using System.Text;
using System.Text.Json;
using System.Text.RegularExpressions;
using Kestrine.Online;

namespace Kestrine.Automation.Running;

/// <summary>All the tests and configurations that there are: the repository's, or others from the storage.</summary>
public sealed class TrialwickScenarios
{
    const long LongestData = 64 << 20;
    static readonly TimeSpan Patience = TimeSpan.FromMinutes(2);

    [Inject] readonly TrialwickLogger logger = null!;
    [Inject] readonly TrialwickDefines trialwickDefines = null!;
    [Inject] readonly Trialwick trialwick = null!;

    public IReadOnlyList<ScenarioData> Scenarios { get; private set; } = [];
    public IReadOnlyList<TrialwickTestrunConfig> Configs { get; private set; } = [];
    /// <summary>The time when the newest of the tests' files was last changed.</summary>
    public DateTimeOffset DataCreationTime { get; private set; }

    /// <summary>
    /// Reads the tests, after downloading them if there is a storage. The old ones are kept until the download is complete.
    /// </summary>
    public IEnumerator DownloadAndCacheTests()
    {
        if (trialwickDefines.StorageProxy != "") yield return Download();
        Refresh();
    }

    IEnumerator Download()
    {
        var url = trialwickDefines.TrialwickAwsDataDownloadUrl;
        Logger.LogCh(TrialwickDefines.LogChannel, "Downloading Trialwick Data from -", url);
        var asking = Web.Send(HttpMethod.Get, url, Patience, authorization: trialwickDefines.AUTOMATED_TESTING_QWG_TOKEN);
        yield return asking;
        if (!asking.Result.IsOk)
        {
            logger.LogError("Failed Trialwick Data Url Request - \n" + TrialwickResultUploader.Describe(asking.Result));
            yield break;
        }

        var address = Encoding.UTF8.GetString(asking.Result.Body).Trim();
        if (!Web.IsPrivateAddress(address))
        {
            logger.LogError("Failed Trialwick Data Redirect Url Request - \nThe storage gave no address");
            yield break;
        }

        // The address is logged without its query, which contains a signature.
        Logger.LogCh(TrialwickDefines.LogChannel, "Downloading Trialwick Data from redirect URL -", address.Split('?')[0]);
        var loading = Web.Get(address, Patience, LongestData);
        yield return loading;
        if (loading.Result.IsOk) Unpack(loading.Result.Body);
        else logger.LogError("Failed Trialwick Data Redirect Url Request - \n" + TrialwickResultUploader.Describe(loading.Result));
    }

    void Unpack(byte[] archive)
    {
        var place = Path.Combine(TrialwickDefines.TrialwickDeviceAssetsDirectory, "data");
        var fresh = place + ".new";
        try
        {
            if (Directory.Exists(fresh)) Directory.Delete(fresh, recursive: true);
            using ZipArchive zip = new(new MemoryStream(archive));
            // ExtractToDirectory refuses entries that lead out of the folder.
            zip.ExtractToDirectory(fresh);

            if (!File.Exists(Path.Combine(fresh, "configs", "config.feature")))
                logger.LogError("Failed to extract Trialwick Configs definition to: " + place);
            if (!Directory.Exists(Path.Combine(fresh, "features")))
                throw new InvalidDataException("Failed to extract Trialwick feature zip to feature directory: " + place);

            if (Directory.Exists(place)) Directory.Delete(place, recursive: true);
            Directory.Move(fresh, place);
            DataCreationTime = zip.Entries.Max(static entry => entry.LastWriteTime);
            trialwickDefines.TrialwickDirectory = place;
            ValidateGameId();
        }
        catch (Exception e) when (e is IOException or InvalidDataException or UnauthorizedAccessException)
        {
            logger.LogError("Failed to extract Trialwick feature zip to data directory: " + e.Message);
        }
    }

    void ValidateGameId()
    {
        var theirs = "";
        var ours = TrialwickConfig.Load().GameID;
        try
        {
            using var json = JsonDocument.Parse(File.ReadAllBytes(Path.Combine(trialwickDefines.GetDataDirectory(), "metadata.json")));
            theirs = json.RootElement.EnumerateObject()
                .FirstOrDefault(static member => member.Name.Equals("GameId", StringComparison.OrdinalIgnoreCase)).Value.ToString();
        }
        catch (Exception e) when (e is IOException or JsonException or InvalidOperationException)
        {
            logger.LogWarning("The test data doesn't say which game it is for: " + e.Message);
            return;
        }

        if (theirs != ours)
            logger.LogError($"The game id saved in the metadata file of the test data repository ({theirs}), "
                + $"does not match the game id in the Trialwick config of the project ({ours})");
    }

    /// <summary>Reads the tests from the disk again. Throws if a configuration or a constant has an error.</summary>
    public void Refresh()
    {
        Scenarios = [.. Trialwick.ListTests(trialwickDefines.GetDataDirectory())];
        if (DataCreationTime == default && Scenarios.Count > 0)
            DataCreationTime = Directory.EnumerateFiles(trialwickDefines.GetFeaturesDirectory(), "*.feature", SearchOption.AllDirectories)
                .Max(File.GetLastWriteTimeUtc);
        Configs = [.. Trialwick.ReadConfigs(trialwickDefines.GetConfigPath())];
        trialwick.LoadDefines();
    }

    /// <summary>Returns the tests that match a filter, and all files that can't be parsed, since these may contain such tests.</summary>
    /// <param name="filter">"@tag", or a part of the name; empty for all.</param>
    public IEnumerable<ScenarioData> GetFilteredScenarios(string filter) => filter switch
    {
        "" => Scenarios,
        ['@', .. var tag] =>
            Scenarios.Where(scenario => scenario.IsUnread || scenario.Tags.Contains(tag, StringComparer.OrdinalIgnoreCase)),
        _ => Scenarios.Where(scenario => scenario.IsUnread || Regex.IsMatch(scenario.ScenarioName, filter, RegexOptions.IgnoreCase)),
    };
}
