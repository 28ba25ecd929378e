using System.Collections;
using Kestrine.Model.RemoteConfiguration;

namespace Kestrine.Online.RemoteConfiguration;

/// <summary>
/// Keeps the configuration up to date, with one request to the service and a download for each database that has changed.
/// </summary>
public sealed class CMSManager
{
    public const string LOG_CH = "cms";

    public static class ErrorCodes
    {
        public const int DownloadFailed = 60100;
        public const int CheckSumFailed = 60101;
        public const int FetchFailed = 60102;
        public const int PatchFailed = 60103;
        public const int UnhandledException = 60104;
    }

    public sealed class DownloadSettings
    {
        public int Attempts { get; init; } = 3;
        /// <summary>The wait before another attempt. It is multiplied by the attempt's number.</summary>
        public float RetrySecs { get; init; } = 1;
        /// <summary>The time limit for all attempts together.</summary>
        public int TimeoutSecs { get; init; } = 30;
    }

    public sealed class Settings
    {
        public DownloadSettings Download { get; init; } = new();
        public string ABTestStorageDir { get; init; } = Path.Combine(Engine.Platform.DataFolder, "abtesting");
    }

    readonly Settings settings;

    public CMSManager(CMSService cmsService) : this(cmsService, new()) { }

    public CMSManager(CMSService cmsService, Settings settings)
    {
        Service = cmsService;
        this.settings = settings;
        ABTesting = new(this, new(settings.ABTestStorageDir));
    }

    public CMSService Service { get; }
    public CMSABTesting ABTesting { get; }
    /// <summary>The versions of the databases on this device. Empty before the first <see cref="Fetch"/>.</summary>
    public CMSMetaInfo[] CMSMetaInfos { get; private set; } = [];
    public Func<long>? GetPlayerRegistrationDate { get; set; }
    public Func<bool>? IsNewPlayer { get; set; }

    /// <param name="runner">Runs the downloads, all at the same time.</param>
    /// <param name="applyImmediate">
    /// Whether new configuration takes effect at once, or only when its loader's <see cref="ConfigLoader.Apply"/> is called.
    /// </param>
    /// <param name="onReadyToApply">Called when a database has been downloaded, checked and stored.</param>
    public IEnumerator Fetch(
        ICoroutineRunner runner, IReadOnlyList<ConfigHandleBase> configHandles, bool applyImmediate,
        Action<ConfigLoader>? onReadyToApply = null, Action<CMSError>? onError = null)
    {
        ConfigLoader[] loaders = [.. configHandles.Select(handle => new ConfigLoader(handle, settings.Download))];
        foreach (var loader in loaders) loader.onError += onError;
        CMSMetaInfos = [.. loaders.Select(static loader => loader.ClientInfo)];
        GetCMSMetaInfoCommand command = new(CMSMetaInfos)
        {
            PlayerRegistrationDate = GetPlayerRegistrationDate?.Invoke() ?? 0, IsNewUser = IsNewPlayer?.Invoke(),
        };
        yield return Service.ExecuteTask(command);
        if (command.Response is not { } response || !command.WasSuccess) yield break;

        foreach (var loader in loaders)
            runner.StartCoroutine(loader.Refresh(response.serverCmsMetaInfos, applyImmediate, onReadyToApply));
        while (loaders.Any(static loader => loader.Refreshing)) yield return null;

        var clide = Service.Parent.Authentication?.Clide ?? "";
        var saving = ABTesting.SaveAllocationsAsync(clide, response.abTestUserAllocation, default);
        while (!saving.IsCompleted) yield return null;
        // A failure is harmless: the next session receives the allocations again. An exception that is never read would be reported as an
        // error of the game.
        _ = saving.Exception;
    }
}

public sealed record CMSError(int Code, string Message);
