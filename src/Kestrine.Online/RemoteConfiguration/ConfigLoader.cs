/*
 * Brings the data of one config handle in line with the server's entry for it, in coroutines that
 * CMSManager.Fetch starts, one loader for each handle. Refresh compares versions and checksums,
 * then DoFetch leaves verified bytes in pendingCMS, the field that hands them on to SaveCache and
 * Apply. They are stored before the callback hears of them, and reach the handle's live data in
 * Apply, which Refresh calls itself or leaves to the caller. A failed patch is only logged, since
 * the whole download follows; when that fails too, the error goes to onError.
 */
using System.Collections;
using Kestrine.Model.RemoteConfiguration;

namespace Kestrine.Online.RemoteConfiguration;

/// <summary>
/// Updates one database to the server's version: by a patch of the local one, or else by a full download. Data with a wrong checksum is
/// rejected.
/// </summary>
public sealed class ConfigLoader
{
    /// <summary>The maximum size of a database, which is more than any needs.</summary>
    const int MaxLength = 32 << 20;
    /// <summary>Timeout for patching. By then, the whole database could have been downloaded.</summary>
    static readonly TimeSpan LongestPatching = TimeSpan.FromSeconds(5);

    readonly ConfigHandleBase configHandle;
    readonly CMSManager.DownloadSettings settings;
    /// <summary>
    /// Set only to bytes whose checksum matched the server's, and cleared by Apply. Null therefore
    /// means that there is nothing to save or apply.
    /// </summary>
    byte[]? pendingCMS;

    public ConfigLoader(ConfigHandleBase configHandle, CMSManager.DownloadSettings settings)
    {
        this.configHandle = configHandle;
        this.settings = settings;
        // Needed this early because CMSManager.Fetch sends ClientInfo to the server before it
        // calls Refresh.
        ReloadClientInfo();
    }

    /// <summary>Called on errors. If null, errors are logged.</summary>
    public Action<CMSError>? onError;
    public CMSMetaInfo ClientInfo { get; } = new();
    public CMSMetaInfo? ServerInfo { get; private set; }
    public bool Refreshing { get; private set; }

    string Name => configHandle.Name;

    public IEnumerator Refresh(CMSMetaInfo[] serverInfos, bool applyImmediate, Action<ConfigLoader>? onReadyToApply)
    {
        ServerInfo = Array.Find(serverInfos, info => info.type == Name);
        // Any difference counts, not just a higher version: with local version 8 and server
        // version 7, the older database is fetched. The same version with another checksum is
        // fetched too. Without an entry for this name, the local data stays.
        if (ServerInfo is not { } server || server.version == ClientInfo.version && server.checksum == ClientInfo.checksum) yield break;

        Logger.DebugCh(CMSManager.LOG_CH,
            $"Fetching CMS Version {Name} localVersion={ClientInfo.version} serverVersion={server.version}"
            + $" localCheckSum={ClientInfo.checksum} serverCheckSum={server.checksum}");

        // CMSManager.Fetch polls this flag to wait for all loaders, so the finally block must
        // clear it on every way out, including the early exit after a failed download.
        Refreshing = true;
        try
        {
            yield return DoFetch(server);
            if (pendingCMS == null) yield break;
            try
            {
                SaveCache();
                onReadyToApply?.Invoke(this);
                // Does nothing if the callback has already called Apply, since pendingCMS is null
                // by then.
                if (applyImmediate) Apply();
            }
            catch (Exception e) { HandleError(CMSManager.ErrorCodes.UnhandledException, $"{Name} {e.Message}"); }
        }
        finally { Refreshing = false; }
    }

    IEnumerator DoFetch(CMSMetaInfo server)
    {
        if (server.patchUrl.Length > 0) yield return DownloadPatch(server);
        if (pendingCMS == null) yield return DownloadWhole(server);
    }

    IEnumerator DownloadPatch(CMSMetaInfo server)
    {
        // A patch only describes changes, so it needs the local bytes as its base.
        if (configHandle.DataBytes() is not { Length: > 0 } old)
        {
            Logger.WarnWithCode(CMSManager.LOG_CH, CMSManager.ErrorCodes.PatchFailed, "No existing config bytes cannot patch");
            yield break;
        }

        CMSDownload download = new(server.patchUrl, settings);
        yield return download.Fetch();
        // Bytes is read only once, because each access to a .gz download decompresses it again.
        if (download.Bytes is not { } patch)
        {
            Logger.WarnWithCode(CMSManager.LOG_CH, CMSManager.ErrorCodes.PatchFailed, "Download failed. Can't patch");
            yield break;
        }

        // In the background, since patching megabytes takes longer than a frame.
        using CancellationTokenSource end = new(LongestPatching);
        var patching = Background.Run(() => BinaryPatch.Apply(old, patch, MaxLength, end.Token));
        while (!patching.IsCompleted) yield return null;
        if (!patching.IsCompletedSuccessfully)
        {
            // A cancelled task has no exception, hence the fallback text for the timeout.
            Logger.WarnCh(CMSManager.LOG_CH, $"Patch failed {Name} {patching.Exception?.InnerException!.Message ?? "It took too long"}");
            yield break;
        }

        var bytes = patching.Result;
        // Checks the patched result, not the patch, so a patch made for a different base is caught
        // here. pendingCMS then stays null, which makes DoFetch download the whole database.
        var checksum = ChecksumCalculator.Calc(bytes);
        if (checksum == server.checksum) pendingCMS = bytes;
        else Logger.WarnWithCode(CMSManager.LOG_CH, CMSManager.ErrorCodes.CheckSumFailed,
            $"Checksum invalid {Name} Hash {checksum} Expecting {server.checksum} Patch Size {patch.Length}"
            + $" Config Hash {ChecksumCalculator.Calc(old)} Patch Hash {ChecksumCalculator.Calc(patch)}");
    }

    IEnumerator DownloadWhole(CMSMetaInfo server)
    {
        CMSDownload download = new(server.contentUrl, settings);
        yield return download.Fetch();
        if (download.Bytes is not { } bytes)
        {
            HandleError(CMSManager.ErrorCodes.DownloadFailed, $"No bytes downloaded {Name} {server.contentUrl}");
            yield break;
        }
        var checksum = ChecksumCalculator.Calc(bytes);
        if (checksum == server.checksum) pendingCMS = bytes;
        else HandleError(
            CMSManager.ErrorCodes.CheckSumFailed, $"Checksum invalid {Name} {checksum}Expecting {server.checksum} patching False");
    }

    void SaveCache()
    {
        configHandle.Save(pendingCMS!);
        Logger.InfoCh(CMSManager.LOG_CH, "checksum", configHandle.Checksum);
    }

    /// <summary>Applies the downloaded configuration. Further calls do nothing.</summary>
    public void Apply()
    {
        if (pendingCMS is not { } bytes) return;
        configHandle.Set(bytes);
        // Cleared only after Set has returned: if Set throws, the bytes are kept and Apply can be
        // called again.
        pendingCMS = null;
        ReloadClientInfo();
        if (configHandle.Checksum != ServerInfo!.checksum)
            HandleError(CMSManager.ErrorCodes.CheckSumFailed, "Checksum post apply not correct " + Name);
        else Logger.InfoCh(CMSManager.LOG_CH, "New CMS Applied", Name, configHandle.Version, configHandle.Checksum);
    }

    void HandleError(int code, string message)
    {
        if (onError is { } tell) tell(new(code, message));
        else Logger.ErrorCh(CMSManager.LOG_CH, code, message);
    }

    void ReloadClientInfo()
    {
        // Changes the existing object instead of replacing it, so CMSManager.CMSMetaInfos, which
        // holds the same instance, shows the new version after Apply.
        ClientInfo.type = Name;
        ClientInfo.version = configHandle.Version;
        ClientInfo.checksum = configHandle.Checksum ?? "";
        ClientInfo.variant = configHandle.PreferredVariant ?? "";
    }
}
