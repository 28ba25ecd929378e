using System.Collections;
using System.Text;
using Kestrine.Online;

namespace Kestrine.Automation.Reports;

/// <summary>
/// Uploads files to the run's folder in the storage. A proxy, which requires our token, returns the address for each file. Without a proxy
/// nothing is sent.
/// </summary>
public sealed class TrialwickResultUploader
{
    static readonly TimeSpan Patience = TimeSpan.FromMinutes(2);

    [Inject] readonly TrialwickDefines defines = null!;

    /// <summary>Uploads a file. If that fails, it is only logged, and the run goes on.</summary>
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
        // The address isn't logged, since it contains a signature.
        var sending = Web.Send(HttpMethod.Put, Encoding.UTF8.GetString(asking.Result.Body).Trim(), Patience, bytes);
        yield return sending;
        if (!sending.Result.IsOk) Warn($"Failed to upload trialwick file to s3 - {filename}: {Describe(sending.Result)}");
    }

    public static string Describe(WebAnswer answer) => answer.Error != "" ? answer.Error : $"status {answer.Status}";

    static void Warn(string message) => Logger.WarnCh(TrialwickDefines.LogChannel, message);
}
