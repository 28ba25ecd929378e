namespace Kestrine.Automation.Setup;

/// <summary>Settings of automation: where scripts come from, where results go, and how long a run waits.</summary>
public abstract class TrialwickDefines
{
    /// <summary>Seconds for which a test's name is shown before the test starts.</summary>
    public const float SecondsDelayBeforeStartingTest = 4;
    public const float MaxStepTimeoutTenMinutes = 600;
    /// <summary>A run is ended after this many seconds, since a farm of devices would soon end it without its results.</summary>
    public const float AppiumTimeoutDurationSeconds = 1620;
    public const string NewLine = "\n";
    public static readonly string Repository = Path.Combine("tests", "Scenarios"), Results = Path.Combine("tests", "bin", "scenarios");
    public const string LogChannel = "Trialwick";
    /// <summary>
    /// The source path of a file with constants begins with this. Like all source paths, it is relative to the folder "features". The
    /// file's name follows, with its extension.
    /// </summary>
    public const string ConstDefinesSource = "../defines/";

    [Inject] readonly TrialwickSession session = null!;

    public abstract string APP_VERSION { get; }
    public abstract string ENVIRONMENT_ENDPOINT { get; }
    /// <summary>The secret token for the storage's proxy and the account service.</summary>
    public abstract string AUTOMATED_TESTING_QWG_TOKEN { get; }
    /// <summary>The secret token for the test-management service.</summary>
    public abstract string TESTMO_TOKEN { get; }
    public abstract string TESTMO_PROJECT_ID { get; }
    public abstract string AWS_PROJECT_NAME { get; }

    /// <summary>The URL of the proxy that returns addresses in the storage. If it is empty, nothing is downloaded or uploaded.</summary>
    public abstract string StorageProxy { get; }
    /// <summary>
    /// The URL of the service that restores players' accounts on the server. If it is empty, they come from saves beside the scripts.
    /// </summary>
    public virtual string AccountService => "";
    /// <summary>Where uploaded results can be read, with a slash at its end.</summary>
    public abstract string PublicResults { get; }
    /// <summary>The test-management service, up to its "/api/v1/". Empty without one.</summary>
    public abstract string TestmoUrl { get; }

    public string TRIALWICK_AWS_DATA_DOWNLOAD_URL => $"{StorageProxy}/s3/qwg-shared-automated-test-data/{AWS_PROJECT_NAME}/";
    public string TRIALWICK_AWS_RESULTS_UPLOAD_URL => $"{StorageProxy}/s3/qwg-device-automation-testmo-prod/{AWS_PROJECT_NAME}/";
    public string TRIALWICK_AWS_RESULTS_DOWNLOAD_URL => $"{PublicResults}{AWS_PROJECT_NAME}/";

    public string AccountRestoreUrl => $"{AccountService}/token/{ENVIRONMENT_ENDPOINT}/game-service/443/backups/restore";

    // These URLs have two slashes in a row, since the names of the storage's files contain them.
    public string TrialwickAwsDataDownloadUrl => $"{TRIALWICK_AWS_DATA_DOWNLOAD_URL}/{ENVIRONMENT_ENDPOINT}/data.zip?redirect=false";
    public string GetTrialwickAwsResultsUploadUrl(string filename) =>
        $"{TRIALWICK_AWS_RESULTS_UPLOAD_URL}{session.SessionId}/{filename}?redirect=false";
    public string GetTrialwickAwsResultsDownloadUrl(string filename) =>
        $"{TRIALWICK_AWS_RESULTS_DOWNLOAD_URL}{session.SessionId}/{filename}";

    /// <summary>The folder of the scripts: the repository's, until others have been downloaded.</summary>
    public string TrialwickDirectory { get; set; } = Repository;
    /// <summary>The folder for downloaded scripts, in the run's own data folder.</summary>
    public static string TrialwickDeviceAssetsDirectory => Path.Combine(Engine.Platform.DataFolder, "Trialwick");
    public string OutputDirectory { get; set; } = Results;

    public string GetDataDirectory() => TrialwickDirectory;
    public string GetFeaturesDirectory() => Path.Combine(TrialwickDirectory, "features");
    public string GetConstDefinesPath() => Path.Combine(TrialwickDirectory, "defines");
    public string GetConfigPath() => Path.Combine(TrialwickDirectory, "configs", "config.feature");
    public string GetOutputDirectory() => OutputDirectory;

    public static string GetFileName(string sourcePath) =>
        sourcePath.StartsWith(ConstDefinesSource, StringComparison.Ordinal) ? sourcePath : sourcePath + ".feature";

    /// <summary>Saves a result file. If that fails, it is only logged, and the run goes on.</summary>
    /// <returns>Whether the file was saved.</returns>
    public bool Write(string filename, byte[] bytes)
    {
        try
        {
            Directory.CreateDirectory(OutputDirectory);
            File.WriteAllBytes(Path.Combine(OutputDirectory, filename), bytes);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Logger.WarnCh(LogChannel, $"{filename} can't be kept: {e.Message}");
            return false;
        }
    }

    /// <summary>
    /// Returns the name under which the test-management service lists a run's results: the operating system's, such as "linux".
    /// </summary>
    public static string GetTestmoSource(bool clientUpload) =>
        PlatformName.ToLowerInvariant().Replace(' ', '-') + (clientUpload ? "-client" : "");

    static string PlatformName =>
        OperatingSystem.IsWindows() ? "Windows"
        : OperatingSystem.IsMacOS() ? "macOS" : "Linux";

    /// <summary>Describes the device and the game's version for reports, in HTML.</summary>
    public string DescribeDevice(Guid sessionId) =>
        $"SessionId = {sessionId}<br>AppVersion = {APP_VERSION}<br>Platform = {PlatformName}<br>Model = {Engine.Platform.Facts.Model}";
}
