using System.Collections;
using System.Text;
using Kestrine.Online;

namespace Kestrine.Automation.Reports;

/// <summary>
/// Brings files into the run's folder in the storage. The proxy there, which knows us by our token, hands out an address for each of them.
/// Without a proxy nothing is sent.
/// </summary>
public sealed class TrialwickResultUploader
{
    static readonly TimeSpan Patience = TimeSpan.FromMinutes(2);

    [Inject] readonly TrialwickDefines defines = null!;

    /// <summary>Whatever becomes of it, the run goes on.</summary>
    public IEnumerator UploadBytes(string filename, byte[] bytes)
    {
        if (defines.StorageProxy == "") yield break;
        var url = defines.GetTrialwickAwsResultsUploadUrl(filename);
        Logger.LogCh(TrialwickDefines.LogChannel, "Uploading trialwick file to s3 -", url);
        var asking = Web.Send(HttpMethod.Put, url, Patience, authorization: defines.AUTOMATED_TESTING_QWG_TOKEN);
        yield return asking;
        if (!asking.Result.IsOk)
        {
            Warn($"Failed to download auth request - {Describe(asking.Result)}\nUrl: {url}");
            yield break;
        }
        // It is signed, and so stands in no log.
        var sending = Web.Send(HttpMethod.Put, Encoding.UTF8.GetString(asking.Result.Body).Trim(), Patience, bytes);
        yield return sending;
        if (!sending.Result.IsOk) Warn($"Failed to upload trialwick file to s3 - {filename}: {Describe(sending.Result)}");
    }

    public static string Describe(WebAnswer answer) => answer.Error != "" ? answer.Error : $"status {answer.Status}";

    static void Warn(string message) => Logger.WarnCh(TrialwickDefines.LogChannel, message);
}
