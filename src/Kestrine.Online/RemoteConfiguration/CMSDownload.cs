using System.Collections;
using Kestrine.Online.Gateway;

namespace Kestrine.Online.RemoteConfiguration;

/// <summary>Downloads a file, with several attempts if necessary.</summary>
public sealed class CMSDownload(string? url, CMSManager.DownloadSettings settings)
{
    /// <summary>Varies the wait before another attempt, so that devices that failed together don't retry together.</summary>
    static readonly Random jitter = new();

    byte[]? downloaded;

    public string Url => url ?? "";

    /// <summary>The downloaded file, decompressed if its URL ends with .gz. Null if nothing usable was received.</summary>
    public byte[]? Bytes
    {
        get
        {
            if (downloaded is not { Length: > 0 } || !new Uri(Url).AbsolutePath.EndsWith(".gz", StringComparison.Ordinal))
                return downloaded;
            try { return Frames.Decompress(downloaded); }
            catch (Exception e) when (e is InvalidDataException or IOException)
            {
                Logger.InfoCh(CMSManager.LOG_CH, "decompression failed", e.Message);
                return null;
            }
        }
    }

    public IEnumerator Fetch()
    {
        var deadline = DateTime.UtcNow.AddSeconds(settings.TimeoutSecs);
        for (var attempt = 1; downloaded is null && Url.Length > 0 && attempt <= settings.Attempts; attempt++)
        {
            if (attempt > 1) yield return new WaitSeconds(settings.RetrySecs * attempt + jitter.NextSingle());
            var remaining = (int)(deadline - DateTime.UtcNow).TotalSeconds;
            if (deadline < DateTime.UtcNow) yield break;

            var request = Web.Get(Url, TimeSpan.FromSeconds(Math.Max(1, remaining)));
            while (!request.IsCompleted) yield return null;
            var answer = request.Result;

            // With other success codes, the answer contains only a part of the file, or nothing.
            if (answer is not { IsOk: true, Status: 200 })
                Logger.InfoCh(CMSManager.LOG_CH, "download failed", Url, answer.Status, answer.Error);
            else if (answer.Body.Length == 0) Logger.InfoCh(CMSManager.LOG_CH, "download failed", Url, "No bytes");
            else downloaded = answer.Body;
        }
    }
}
